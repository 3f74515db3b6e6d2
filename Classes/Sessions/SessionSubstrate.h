#pragma once

#include "engine/scene/Node.h"

// Close-ups lie just above the session, each one higher than the one it was opened from.
enum eSubstrateNodeZOrder { SZO_SESSION = 0, SZO_TOUCH_LOCK = 900, SZO_FREEZER = 1000, SZO_VISUAL_MODIFIER = 1001 };

// The layer of the game scene on which the session and what covers it lie.
class SessionSubstrate : public engine::Node {
public:
    static engine::RefPtr<SessionSubstrate> create() { return engine::make<SessionSubstrate>(); }

    void placeNodeOnSubstrate(engine::RefPtr<engine::Node> node, eSubstrateNodeZOrder order) { addChild(std::move(node), order); }
};
