#pragma once

#include "tools/synthesizer/OggVorbis.h"

// An Ogg Vorbis file with the same sound on all channels.
inline std::string ogg(std::span<const float> samples, int frequency, int channels) {
    const std::vector<std::vector<float>> same(static_cast<size_t>(channels), {samples.begin(), samples.end()});
    return oggVorbis(same, frequency, 0.6f);
}
