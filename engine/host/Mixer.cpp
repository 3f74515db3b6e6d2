/*
 * Sums voices and music into interleaved stereo floats, with one lock guarding voices_ and music_.
 * Time passes in one of two ways: SDL's audio callback calls mix() for the program's own mixer,
 * or, after followFrames(), frame() moves the sounds along into a buffer that is thrown away.
 * Voices are raw samples kept whole, while music is pulled from its MusicTrack piece by piece;
 * both are resampled to the mixer's rate. followFrames() has to come before the first voice or
 * music, because these open the device.
 */
#include "engine/host/Mixer.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/host/MusicTrack.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Only the fraction of the position counts: at 10.25, between 0.4 and 0.8, the result is 0.5.
float between(float a, float b, double position) {
    const auto part = static_cast<float>(position - std::floor(position));
    return a + (b - a) * part;
}

} // namespace

Mixer::Mixer() = default;

Mixer::~Mixer() {
    // This ends the callback before the members it works on are destroyed.
    if (device_) SDL_CloseAudioDevice(device_);
}

Mixer& Mixer::get() {
    static Mixer mixer;
    return mixer;
}

void Mixer::openDevice() {
    // Other instances get no device and sound only through whoever calls their mix().
    if (this != &get() || followsFrames_) return;
    // Any thread may be the first to play. A failed attempt counts as done too, so it isn't
    // repeated with each sound.
    std::call_once(opened_, [this] {
        // A device that nobody hears still keeps the time.
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 && SDL_AudioInit("dummy") != 0) return logError("Mixer: %s", SDL_GetError());
        SDL_AudioSpec spec{};
        spec.freq = frequency;
        spec.format = AUDIO_F32SYS;
        spec.channels = 2;
        spec.samples = 1024;
        spec.userdata = this;
        spec.callback = [](void* self, Uint8* bytes, int length) {
            // SDL gives the length in bytes: 1024 frames of two floats are 8192 bytes, so 2048
            // samples.
            static_cast<Mixer*>(self)->mix({reinterpret_cast<float*>(bytes), static_cast<size_t>(length) / sizeof(float)});
        };
        // With no changes allowed, SDL converts for the hardware itself, and mix() can rely on
        // stereo floats at the mixer's rate.
        device_ = SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
        if (!device_ && SDL_AudioInit("dummy") == 0) device_ = SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
        if (!device_) return logError("Mixer: %s", SDL_GetError());
        // SDL opens devices paused; the callback runs only from here on.
        SDL_PauseAudioDevice(device_, 0);
    });
}

void Mixer::frame(double seconds) {
    if (!followsFrames_) return;
    // The fraction is carried over so that rounding doesn't add up: 1/64 s is 689.0625 frames, of
    // which 689 are mixed now and 0.0625 waits for the next call.
    const double frames = seconds * frequency + frameRest_;
    frameRest_ = frames - std::floor(frames);
    std::vector<float> unheard(static_cast<size_t>(frames) * 2);
    const std::lock_guard guard(lock_);
    // Only what ends by itself matters.
    for (auto& [number, voice] : voices_)
        if (!voice.looped) voice.mix(unheard);
    for (Music& music : music_)
        if (!music.looped) music.mix(unheard);
}

void Mixer::playMusic(const std::string& name, int volume, bool loop, int channel) {
    if (!music(channel)) return;
    openDevice();
    // Reading takes its time: the others play on meanwhile.
    Music fresh{.track = MusicTrack::open(Files::get().readBytesFromWorker(name)), .looped = loop};
    if (!fresh.track) logError("Mixer::playMusic: %s is no music", name.c_str());
    fresh.volume = static_cast<float>(std::clamp(volume, 0, 100)) / 100;
    // The lock is held for the swap alone. As fresh is declared before the guard, the old track is
    // destroyed after unlocking. Bytes that are no music swap in an empty track, which silences
    // the channel.
    const std::lock_guard guard(lock_);
    std::swap(*music(channel), fresh);
}

void Mixer::pauseMusic(bool paused, int channel) {
    const std::lock_guard guard(lock_);
    if (Music* const playing = music(channel)) playing->paused = paused;
}

void Mixer::stopMusic(int channel) {
    const std::lock_guard guard(lock_);
    if (Music* const playing = music(channel)) playing->track = nullptr;
}

void Mixer::setMusicVolume(int volume, int channel) {
    const std::lock_guard guard(lock_);
    if (Music* const playing = music(channel)) playing->volume = static_cast<float>(std::clamp(volume, 0, 100)) / 100;
}

bool Mixer::isMusicPlaying(int channel) const {
    const std::lock_guard guard(lock_);
    const Music* const playing = const_cast<Mixer*>(this)->music(channel);
    return playing && playing->track && !playing->paused;
}

// Null for a channel out of range. What it points to may be touched only under lock_; the first
// call in playMusic() merely checks the number.
Mixer::Music* Mixer::music(int channel) {
    return channel >= 0 && channel < musicChannels ? &music_[static_cast<size_t>(channel)] : nullptr;
}

// A number that is unknown or already released is passed over silently. The action runs under
// lock_, which isn't recursive, so it must not call a public method that locks.
template <class Action> void Mixer::with(int voice, const Action& action) {
    const std::lock_guard guard(lock_);
    if (const auto found = voices_.find(voice); found != voices_.end()) action(found->second);
}

int Mixer::createVoice(const SoundFormat& format, bool looped, bool wholeBuffer) {
    openDevice();
    const std::lock_guard guard(lock_);
    voices_[++lastVoice_] = {.format = format, .looped = looped, .wholeBuffer = wholeBuffer};
    return lastVoice_;
}

void Mixer::write(int voice, std::string samples) {
    with(voice, [&](Voice& v) {
        // The position stays as it is in both cases, so a playing voice goes on from the same
        // frame in the new or lengthened samples.
        if (v.wholeBuffer || v.samples.empty()) std::swap(v.samples, samples);
        else v.samples += samples;
    });
}

void Mixer::setVolume(int voice, float left, float right) {
    with(voice, [&](Voice& v) {
        v.left = std::clamp(left, 0.f, 1.f);
        v.right = std::clamp(right, 0.f, 1.f);
    });
}

void Mixer::setLooped(int voice, bool looped) {
    with(voice, [&](Voice& v) { v.looped = looped; });
}

void Mixer::play(int voice) {
    with(voice, [](Voice& v) {
        // Only a stopped voice starts over; a paused one goes on from its position.
        if (v.state == State::Stopped) v.position = 0;
        v.state = State::Playing;
    });
}

void Mixer::pause(int voice) {
    with(voice, [](Voice& v) {
        // A stopped voice must stay stopped, or isPlaying() would report it as still under way.
        if (v.state == State::Playing) v.state = State::Paused;
    });
}

void Mixer::stop(int voice) {
    with(voice, [](Voice& v) { v.state = State::Stopped; });
}

void Mixer::release(int voice) {
    const std::lock_guard guard(lock_);
    voices_.erase(voice);
}

bool Mixer::isPlaying(int voice) const {
    const std::lock_guard guard(lock_);
    const auto found = voices_.find(voice);
    return found != voices_.end() && found->second.state != State::Stopped;
}

void Mixer::mix(std::span<float> stereo) {
    std::ranges::fill(stereo, 0.f);
    const std::lock_guard guard(lock_);
    for (auto& [number, voice] : voices_) voice.mix(stereo);
    for (Music& music : music_) music.mix(stereo);
    // Clamping waits until everything is added, so that opposite signs can still cancel out: 0.8 +
    // 0.6 - 0.5 gives 0.9, not 0.5.
    for (float& sample : stereo) sample = std::clamp(sample, -1.f, 1.f);
}

size_t Mixer::Voice::frames() const {
    // A frame is one sample for each channel, 4 bytes for 16-bit stereo. An incomplete frame at
    // the end isn't counted: 4098 bytes are 1024 frames.
    return samples.size() / static_cast<size_t>(format.channels * format.bits / 8);
}

// Gives -1 to just under 1. Unsigned 8-bit samples rest at 128, so 192 becomes 0.5. 16-bit ones
// are put together low byte first whatever the machine's order: 0x00 0xC0 is -16384, thus -0.5.
// Mono serves both sides.
float Mixer::Voice::sample(size_t frame, int side) const {
    const auto channels = static_cast<size_t>(format.channels);
    const size_t index = frame * channels + (channels == 1 ? 0 : static_cast<size_t>(side));
    const auto byte = [&](size_t at) { return static_cast<unsigned char>(samples[at]); };
    if (format.bits == 8) return static_cast<float>(byte(index) - 128) / 128;
    return static_cast<float>(static_cast<int16_t>(byte(2 * index) | byte(2 * index + 1) << 8)) / 32768;
}

void Mixer::Voice::mix(std::span<float> stereo) {
    const size_t count = frames();
    // Some voices begin before their samples come.
    if (state != State::Playing || count == 0) return;
    // A 22050 Hz voice advances half a frame for each frame of output.
    const double step = static_cast<double>(format.frequency) / Mixer::frequency;
    for (size_t i = 0; i + 1 < stereo.size(); i += 2, position += step) {
        if (position >= static_cast<double>(count)) {
            if (!looped) {
                state = State::Stopped;
                return;
            }
            // Keeps what went beyond the end, so that loops don't drift: of 100 frames, position
            // 100.5 goes on at 0.5.
            position = std::fmod(position, static_cast<double>(count));
        }
        const auto frame = static_cast<size_t>(position);
        // The last frame leads over to the first in a loop and otherwise to itself, so nothing is
        // read past the end.
        const size_t next = frame + 1 < count ? frame + 1 : looped ? 0 : frame;
        stereo[i] += left * between(sample(frame, 0), sample(next, 0), position);
        stereo[i + 1] += right * between(sample(frame, 1), sample(next, 1), position);
    }
}

// Keeps the last pair, from which the sound leads over to the new ones.
bool Mixer::Music::decodeMore() {
    // At position 2047.5 of 2048 pairs, 2047 are dropped and the position becomes 0.5 within the
    // one that is left.
    const size_t played = std::min(static_cast<size_t>(position), decoded.size() / 2);
    decoded.erase(decoded.begin(), decoded.begin() + static_cast<std::ptrdiff_t>(played * 2));
    position -= static_cast<double>(played);
    if (track->decode(decoded)) return true;
    if (!looped) return false;
    track->rewind();
    // The beginning is added right behind the kept pair, which makes the loop seamless. A track
    // that yields nothing even after rewinding ends here instead of being tried forever.
    return track->decode(decoded);
}

void Mixer::Music::mix(std::span<float> stereo) {
    if (!track || paused) return;
    const double step = static_cast<double>(track->frequency()) / Mixer::frequency;
    for (size_t i = 0; i + 1 < stereo.size(); i += 2, position += step) {
        // Blending needs the pair at the position and the one after it. One decode() may bring too
        // few, hence the loop.
        while ((static_cast<size_t>(position) + 2) * 2 > decoded.size()) {
            if (decodeMore()) continue;
            // Without its track the channel counts as not playing.
            track = nullptr;
            return;
        }
        const float* const pair = &decoded[static_cast<size_t>(position) * 2];
        stereo[i] += volume * between(pair[0], pair[2], position);
        stereo[i + 1] += volume * between(pair[1], pair[3], position);
    }
}

} // namespace engine
