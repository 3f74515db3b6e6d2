#pragma once

#include "Classes/SceneTools/SceneHelper.h"
#include "engine/input/Events.h"

// A finger rolls by a millimetre or more as it taps. Whoever tells taps from drags goes by this.
namespace tapping {

inline float longestRoll() { return 0.02f * SceneHelper::getScreenSize().height; }
inline bool isTap(const engine::Touch& touch) { return touch.start.distance(touch.location) <= longestRoll(); }

} // namespace tapping
