#pragma once

#include "Classes/HiddenObjects/HiddenObject.h"
#include "engine/render/Sprite.h"

class BValue;

// A picture that can be found.
class HObjSprite : public engine::Sprite, public HiddenObject {
public:
    HObjSprite() : HiddenObject(this) {}
    // From the creation value of a view's node, or a file's name. Where that names no picture, it has none.
    static engine::RefPtr<HObjSprite> create(const BValue& creation);

    // The picture stays when the factory initialises the node again.
    bool init() override { return true; }
    void onNodeSetup() override { recalcPolies(); }
};
