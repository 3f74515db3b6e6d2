#pragma once

#include <memory>
#include <string>
#include <vector>

namespace engine {

// A piece of music that is decoded while it plays.
class MusicTrack {
public:
    // From the bytes of an Ogg Vorbis or WAV file; null where they are neither.
    static std::unique_ptr<MusicTrack> open(std::string bytes);
    virtual ~MusicTrack() = default;

    // Adds the next pairs of left and right; false at the end.
    virtual bool decode(std::vector<float>& stereo) = 0;
    virtual void rewind() = 0;
    virtual int frequency() const = 0;
};

} // namespace engine
