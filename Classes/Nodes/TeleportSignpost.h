#pragma once

#include "engine/core/Geometry.h"

#include <optional>

// Where the arrow and the name of an exit stand while a room scrolls. As the edge of the screen comes near, the arrow
// turns towards it and the name swings round behind the arrow; then both stay at the edge. All in the session's space.
struct TeleportSignpost {
    struct Placement {
        engine::Vec2 arrow;
        float angle = 0;
        std::optional<engine::Vec2> name; // none: it stays where it is
        bool isArrowAtEdge = true;        // away from the exit
    };

    // As the view has them.
    engine::Vec2 arrow, name;
    float angle = 0;
    float arrowWidth = 1, tipDistance = 1;
    float nameLeft = 1, nameRight = 1; // from the name's position to its edges

    // Those of the way back keep near the middle of the screen.
    Placement place(const engine::Rect& visible, bool wayBack) const;
};
