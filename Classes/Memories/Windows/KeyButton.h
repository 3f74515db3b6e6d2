#pragma once

#include "Classes/Inventory/PointsLblAnimator.h"
#include "engine/ui/Widget.h"

// Shows on the memories' map how many keys the player has.
class KeyButton : public engine::Widget, public PointsLblAnimator {};
