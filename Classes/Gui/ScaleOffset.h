#pragma once

#include "engine/actions/Changes.h"

// Adds to a node's scale over time, on top of whatever else scales it meanwhile.
class ScaleOffset {
public:
    static engine::RefPtr<engine::ChangeBy> create(double seconds, float offset) { return create(seconds, offset, offset); }
    static engine::RefPtr<engine::ChangeBy> create(double seconds, float x, float y) { return engine::ChangeBy::create(engine::Property::scale, seconds, {x, y, 0}); }
};
