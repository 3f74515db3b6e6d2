#pragma once

#include "engine/render/Sprite.h"
#include "engine/text/TextMesh.h"

namespace engine {

class Label;

// One letter of a label, free to move. It keeps the label's font, colours and effects.
class Letter : public Sprite {
public:
    static RefPtr<Letter> create(Label& label, int index);

    int getIndex() const { return index_; }
    void draw(Renderer& renderer, const Mat4& transform) override;

private:
    friend class Label;

    WeakPtr<Label> label_;
    int index_ = 0;
    TextMesh mesh_;
};

} // namespace engine
