#pragma once

#include "engine/skeleton/SkeletonData.h"

#include <string>
#include <string_view>

namespace engine {

struct SkeletonFile {
    RefPtr<SkeletonData> skeleton; // null where there is an error
    std::string error;
};

// Both kinds of file hold the same tree; tools/skeletons.py writes them and describes it.
// The scale multiplies every length.
SkeletonFile readSkeletonJson(std::string_view text, RefPtr<SkeletonAtlas> atlas, float scale = 1);
SkeletonFile readSkeletonBinary(std::string_view bytes, RefPtr<SkeletonAtlas> atlas, float scale = 1);

} // namespace engine
