#include "corvel/audio/BSound.h"

#include "engine/core/Text.h"
#include "engine/core/Trace.h"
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

BList<BSound> BSound::g_lSounds;
int BSound::g_nGlobalSampleVolume = 100;
std::recursive_mutex BSound::g_lock;

BSound::BSound() {
    const std::lock_guard guard(g_lock);
    g_lSounds.add(this);
}

BSound::~BSound() {
    const std::lock_guard guard(g_lock);
    g_lSounds.remove(this);
    stopSample();
}

void BSound::setGlobalVolumes(int, int samples) {
    const std::lock_guard guard(g_lock);
    g_nGlobalSampleVolume = samples;
    g_lSounds.each([](const BSound& sound) { sound.applyVolume(); });
}

void BSound::collectSounds() {
    const std::lock_guard guard(g_lock);
    g_lSounds.each([](BSound& sound) { sound.collectVoices(); });
}

bool BSound::loadSample(const std::string& path, long volume, bool loop, int voices) {
    const std::string name = engine::lowerCase(path);
    if (name.ends_with(".wav")) return loadSampleFromPtr(engine::Files::get().readBytesFromWorker(path), WAV, volume, loop, voices);
    if (name.ends_with(".ogg")) return loadSampleFromPtr(engine::Files::get().readBytesFromWorker(path), OGG, volume, loop, voices);
    freeSound();
    return false;
}

bool BSound::loadSampleFromPtr(std::string_view file, eFormat format, long volume, bool loop, int voices) {
    freeSound();
    const bool read = format == WAV ? readWav(file) : readOgg(file);
    if (!read) freeSound();
    if (!isLoaded()) return false;
    const std::lock_guard guard(g_lock);
    voices_.resize(static_cast<size_t>(std::clamp(voices, 1, maxVoices)));
    next_ = 0;
    setIsLooped(loop);
    setVolume(volume);
    return true;
}

void BSound::freeSound() {
    stopSample();
    samples_ = {};
}

bool BSound::readWav(std::string_view file) {
    if (file.size() < 20 || !file.starts_with("RIFF") || file.substr(8, 4) != "WAVE") return false;
    const size_t end = std::min(file.size(), size_t{number(file, 4, 4)} + 8); // of the chunks' heads: samples may go on
    bool hasFormat = false;
    for (size_t at = 12; at + 8 <= end && !(hasFormat && isLoaded());) {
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
    const std::lock_guard guard(g_lock);
    collectSounds();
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
    androidSoundDestroy(place);
    return false;
}

bool BSound::begin(const ObjectContainer& voice, bool staticMode) const {
    if (!androidSoundSetVolume(voice, gain(), gain())) return false;
    if (staticMode) return androidSoundWriteSamples(voice, samples_) && androidSoundPlay(voice);
    return androidSoundPlay(voice) && androidSoundWriteSamples(voice, samples_);
}

void BSound::stopSample() {
    const std::lock_guard guard(g_lock);
    for (auto& voice : voices_) {
        if (!voice) continue;
        androidSoundStop(*voice);
        androidSoundRelease(*voice);
        androidSoundDestroy(voice);
    }
}

void BSound::collectVoices() {
    for (auto& voice : voices_) {
        if (!voice || androidSoundIsPlaying(*voice)) continue;
        androidSoundRelease(*voice);
        androidSoundDestroy(voice);
    }
}

void BSound::pause(bool paused) {
    const std::lock_guard guard(g_lock);
    for (const auto& voice : voices_) {
        // One that has ended would begin again.
        if (!voice || !androidSoundIsPlaying(*voice)) continue;
        if (paused) androidSoundPause(*voice);
        else androidSoundPlay(*voice);
    }
}

bool BSound::isPlaying() const {
    const std::lock_guard guard(g_lock);
    return std::ranges::any_of(voices_, [](const auto& voice) { return voice && androidSoundIsPlaying(*voice); });
}

void BSound::setVolume(long volume) {
    const std::lock_guard guard(g_lock);
    volume_ = std::clamp(volume, 0l, 100l);
    applyVolume();
}

void BSound::applyVolume() const {
    for (const auto& voice : voices_)
        if (voice) androidSoundSetVolume(*voice, gain(), gain());
}

void BSound::setIsLooped(bool looped) {
    const std::lock_guard guard(g_lock);
    looped_ = looped;
    for (const auto& voice : voices_) {
        if (!voice) continue;
        engine::trace("BSound::setIsLooped FOUND");
        androidSoundSetIsLooped(*voice, looped);
    }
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
