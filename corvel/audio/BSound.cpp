#include "corvel/audio/BSound.h"

#include "engine/core/Text.h"
#include "engine/files/Files.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <array>
#include <cstdio>

namespace {

// Longer ones that play once are handed over while they begin.
constexpr size_t staticLimit = 102400;

unsigned number(std::string_view bytes, size_t at, size_t size) {
    unsigned value = 0;
    for (size_t i = 0; i < size; ++i) value |= static_cast<unsigned>(static_cast<unsigned char>(bytes[at + i])) << 8 * i;
    return value;
}

} // namespace

bool BSound::loadSample(const std::string& path, int voices) {
    stopSample();
    samples_.clear();
    voices_.resize(static_cast<size_t>(std::clamp(voices, 1, maxVoices)));
    next_ = 0;
    const std::string file = engine::Files::get().readBytesFromWorker(path), name = engine::lowerCase(path);
    const bool read = (name.ends_with(".wav") && readWav(file)) || (name.ends_with(".ogg") && readOgg(file));
    if (!read) samples_.clear();
    return read && isLoaded();
}

bool BSound::readWav(std::string_view file) {
    if (file.size() < 20 || !file.starts_with("RIFF") || file.substr(8, 4) != "WAVE") return false;
    file = file.substr(0, size_t{number(file, 4, 4)} + 8);
    bool hasFormat = false;
    for (size_t at = 12; at + 8 <= file.size() && !(hasFormat && isLoaded());) {
        const std::string_view name = file.substr(at, 4);
        const size_t length = number(file, at + 4, 4);
        at += 8;
        if (length > file.size() - at) return false;
        if (name == "fmt " && length >= 16) {
            constexpr unsigned plain = 1, extended = 0xFFFE;
            const unsigned kind = number(file, at, 2), bits = number(file, at + 14, 2);
            channels_ = static_cast<int>(number(file, at + 2, 2));
            frequency_ = static_cast<int>(number(file, at + 4, 4));
            bits_ = static_cast<int>(bits);
            hasFormat = (kind == plain || kind == extended) && (bits == 8 || bits == 16) && (channels_ == 1 || channels_ == 2) && frequency_ > 0;
            if (!hasFormat) return false;
        }
        if (name == "data") samples_ = file.substr(at, length);
        at += length + length % 2;
    }
    return hasFormat;
}

bool BSound::readOgg(std::string_view file) {
    std::FILE* const stream = file.empty() ? nullptr : fmemopen(const_cast<char*>(file.data()), file.size(), "rb");
    OggVorbis_File vorbis;
    if (!stream) return false;
    if (ov_open(stream, &vorbis, nullptr, 0) != 0) {
        std::fclose(stream);
        return false;
    }
    channels_ = ov_info(&vorbis, -1)->channels;
    frequency_ = static_cast<int>(ov_info(&vorbis, -1)->rate);
    bits_ = 16;
    samples_.reserve(static_cast<size_t>(std::clamp<ogg_int64_t>(ov_pcm_total(&vorbis, -1), 0, 1 << 24) * blockAlign()));
    std::array<char, 16384> part;
    long length = channels_ <= 2 ? 1 : OV_EIMPL;
    while (length > 0) {
        length = ov_read(&vorbis, part.data(), static_cast<int>(part.size()), 0, 2, 1, nullptr);
        if (length > 0) samples_.append(part.data(), static_cast<size_t>(length));
    }
    ov_clear(&vorbis);
    return length == 0;
}

bool BSound::playSample() {
    if (!isLoaded()) return true;
    std::unique_ptr<ObjectContainer>& place = voices_[next_];
    next_ = (next_ + 1) % voices_.size();
    if (place) {
        androidSoundStop(*place);
        androidSoundRelease(*place);
    }
    const bool staticMode = looped_ || samples_.size() < staticLimit;
    place = androidSoundCreate(frequency_, channels_, bits_, static_cast<int>(samples_.size()), looped_, staticMode);
    if (!place || begin(*place, staticMode)) return true;
    androidSoundRelease(*place);
    place = nullptr;
    return false;
}

bool BSound::begin(const ObjectContainer& voice, bool staticMode) const {
    const float gain = static_cast<float>(volume_) / 100;
    if (!androidSoundSetVolume(voice, gain, gain)) return false;
    if (staticMode) return androidSoundWriteSamples(voice, samples_) && androidSoundPlay(voice);
    return androidSoundPlay(voice) && androidSoundWriteSamples(voice, samples_);
}

void BSound::stopSample() {
    for (auto& voice : voices_) {
        if (!voice) continue;
        androidSoundStop(*voice);
        androidSoundRelease(*voice);
        voice = nullptr;
    }
}

void BSound::collectVoices() {
    for (auto& voice : voices_) {
        if (!voice || androidSoundIsPlaying(*voice)) continue;
        androidSoundRelease(*voice);
        voice = nullptr;
    }
}

void BSound::pause(bool paused) {
    for (const auto& voice : voices_) {
        // One that has ended would begin again.
        if (!voice || !androidSoundIsPlaying(*voice)) continue;
        if (paused) androidSoundPause(*voice);
        else androidSoundPlay(*voice);
    }
}

bool BSound::isPlaying() const {
    return std::ranges::any_of(voices_, [](const auto& voice) { return voice && androidSoundIsPlaying(*voice); });
}

void BSound::setVolume(long volume) {
    volume_ = std::clamp(volume, 0l, 100l);
    const float gain = static_cast<float>(volume_) / 100;
    for (const auto& voice : voices_)
        if (voice) androidSoundSetVolume(*voice, gain, gain);
}

void BSound::setIsLooped(bool looped) {
    looped_ = looped;
    for (const auto& voice : voices_)
        if (voice) androidSoundSetIsLooped(*voice, looped);
}

BValue BSound::getInfo() const {
    if (!isLoaded()) return BValue::Null;
    const int bytesPerSecond = blockAlign() * frequency_;
    return BValue::Map{{"BlockAlign", blockAlign()},
                       {"BitsPerSample", bits_},
                       {"AvgBytesPerSec", bytesPerSecond},
                       {"Channels", channels_},
                       {"Frequence", frequency_},
                       {"Duration", static_cast<float>(samples_.size()) / static_cast<float>(bytesPerSecond)}};
}
