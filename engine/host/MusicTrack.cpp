/*
 * Turns the bytes of a music file into interleaved stereo floats at the file's own rate. open()
 * chooses the decoder by the first four bytes and gives out a track only if it opened with a
 * usable rate. The Vorbis track decodes in pieces, reading its own bytes through callbacks; the
 * WAV track converts everything in its constructor and hands it over at once. After decode() has
 * answered false, rewind() makes it start again.
 */
#include "engine/host/MusicTrack.h"

#include <SDL.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

class VorbisTrack : public MusicTrack {
public:
    explicit VorbisTrack(std::string bytes) : bytes_(std::move(bytes)) {
        // There is no close callback, as the bytes belong to the track. The file keeps this as its
        // source, so the object must stay where it is.
        const ov_callbacks callbacks{read, seek, nullptr, tell};
        opened_ = ov_open_callbacks(this, &file_, nullptr, 0, callbacks) == 0;
    }
    ~VorbisTrack() override {
        if (opened_) ov_clear(&file_);
    }
    bool isOpen() const { return opened_; }

    bool decode(std::vector<float>& stereo) override {
        float** sides = nullptr;
        // A hole is a gap in the data, after which reading can go on. The end and real errors both
        // finish the track.
        long frames = OV_HOLE;
        while (frames == OV_HOLE) frames = ov_read_float(&file_, &sides, 4096, nullptr);
        if (frames <= 0) return false;
        // Asked anew for each piece, because a chained file may change its channels midway.
        const bool mono = ov_info(&file_, -1)->channels == 1;
        for (long i = 0; i < frames; ++i) {
            stereo.push_back(sides[0][i]);
            stereo.push_back(sides[mono ? 0 : 1][i]);
        }
        return true;
    }
    void rewind() override { ov_pcm_seek(&file_, 0); }
    int frequency() const override { return static_cast<int>(ov_info(const_cast<OggVorbis_File*>(&file_), -1)->rate); }

private:
    static size_t read(void* to, size_t size, size_t count, void* self) {
        auto& track = *static_cast<VorbisTrack*>(self);
        // Cut to what is left; at the end that is 0, which vorbisfile takes as the end of the
        // file.
        const size_t length = std::min(size * count, track.bytes_.size() - track.position_);
        std::memcpy(to, track.bytes_.data() + track.position_, length);
        track.position_ += length;
        return size ? length / size : 0;
    }
    static int seek(void* self, ogg_int64_t offset, int from) {
        auto& track = *static_cast<VorbisTrack*>(self);
        const auto size = static_cast<ogg_int64_t>(track.bytes_.size());
        const ogg_int64_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? static_cast<ogg_int64_t>(track.position_) : size;
        // The end itself is allowed, since vorbisfile seeks there to learn the length. A refused
        // seek leaves the position alone.
        if (base + offset < 0 || base + offset > size) return -1;
        track.position_ = static_cast<size_t>(base + offset);
        return 0;
    }
    static long tell(void* self) { return static_cast<long>(static_cast<VorbisTrack*>(self)->position_); }

    std::string bytes_;
    size_t position_ = 0;
    OggVorbis_File file_{};
    bool opened_ = false;
};

class WavTrack : public MusicTrack {
public:
    explicit WavTrack(const std::string& bytes) {
        SDL_AudioSpec spec{};
        Uint8* samples = nullptr;
        Uint32 length = 0;
        // The 1 has SDL close the reader. On failure stereo_ stays empty, so isOpen() is false.
        if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1, &spec, &samples, &length)) return;
        frequency_ = spec.freq;

        SDL_AudioCVT conversion{};
        if (SDL_BuildAudioCVT(&conversion, spec.format, spec.channels, spec.freq, AUDIO_F32SYS, 2, spec.freq) >= 0) {
            // SDL converts in place, so the buffer needs room for the largest stage: 8-bit mono
            // grows eightfold as stereo floats.
            std::vector<Uint8> buffer(static_cast<size_t>(length) * static_cast<size_t>(std::max(1, conversion.len_mult)));
            std::copy_n(samples, length, buffer.begin());
            conversion.buf = buffer.data();
            conversion.len = static_cast<int>(length);
            conversion.len_cvt = conversion.len; // what stands where nothing needs converting
            if (conversion.needed) SDL_ConvertAudio(&conversion);
            // Rounds down to whole pairs of 8 bytes: 803 bytes make 100 pairs, 200 floats.
            stereo_.resize(static_cast<size_t>(conversion.len_cvt) / (2 * sizeof(float)) * 2);
            if (isOpen()) std::memcpy(stereo_.data(), buffer.data(), stereo_.size() * sizeof(float));
        }
        SDL_FreeWAV(samples);
    }
    bool isOpen() const { return !stereo_.empty(); }

    bool decode(std::vector<float>& stereo) override {
        if (ended_) return false;
        stereo.insert(stereo.end(), stereo_.begin(), stereo_.end());
        return ended_ = true;
    }
    void rewind() override { ended_ = false; }
    int frequency() const override { return frequency_; }

private:
    std::vector<float> stereo_;
    int frequency_ = 0;
    bool ended_ = false;
};

template <class Track> std::unique_ptr<MusicTrack> openAs(std::string bytes) {
    auto track = std::make_unique<Track>(std::move(bytes));
    // At a rate of 0 the mixer's position would never advance.
    if (!track->isOpen() || track->frequency() <= 0) return nullptr;
    return track;
}

} // namespace

std::unique_ptr<MusicTrack> MusicTrack::open(std::string bytes) {
    return bytes.starts_with("RIFF") ? openAs<WavTrack>(std::move(bytes)) : openAs<VorbisTrack>(std::move(bytes));
}

} // namespace engine
