#pragma once

#include "engine/scene/Node.h"

// An area that a hint points at. Views leave it out; it is built when a hint needs it, and plays its track "show".
class QVHintZoneNode : public engine::Node {
public:
    static engine::RefPtr<QVHintZoneNode> create() { return engine::make<QVHintZoneNode>(); }
    void setContentSize(const engine::Size& size) override;
};
