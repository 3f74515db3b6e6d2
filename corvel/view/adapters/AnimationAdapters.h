#pragma once

#include "corvel/nodes/BAnimationIface.h"
#include "corvel/view/adapters/CreationResource.h"
#include "corvel/view/adapters/NANode.h"

// What the adapters of animated nodes share: where such a node is held.
inline std::map<int, std::map<int, BValue>> heldAt(float anchor) { return {{NT_NODE, {{NP_ANC_Y, anchor}, {NP_ANC_X, anchor}}}}; }
