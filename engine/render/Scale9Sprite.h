#pragma once

#include "engine/render/Sprite.h"

namespace engine {

// A frame, button or bubble: a picture whose borders keep their width however large the node is made.
class Scale9Sprite : public Sprite {
public:
    static RefPtr<Scale9Sprite> create() { return make<Scale9Sprite>(); }
    static RefPtr<Scale9Sprite> create(std::string_view path);
    static RefPtr<Scale9Sprite> createWithTexture(RefPtr<Texture> texture);
    static RefPtr<Scale9Sprite> createWithFrame(RefPtr<SpriteFrame> frame);
    static RefPtr<Scale9Sprite> createWithFrameName(std::string_view name);

    // Off, the whole picture stretches.
    void setScale9Enabled(bool enabled) { setSlicing(enabled); }
    bool isScale9Enabled() const { return isSlicing(); }

    // The borders' widths in points of the untrimmed picture. Each may be set alone; where two together are wider
    // than the picture or the node, they share what there is.
    void setInsetLeft(float width);
    void setInsetRight(float width);
    void setInsetTop(float width);
    void setInsetBottom(float width);
    float getInsetLeft() const;
    float getInsetRight() const;
    float getInsetTop() const;
    float getInsetBottom() const;
    // The same as the rectangle between them, from the top left.
    void setCapInsets(const Rect& center) { setCenterRect(center); }
    Rect getCapInsets() const { return getCenterRect(); }

    enum class State { Normal, Grey };
    void setState(State state) { setGrey(state == State::Grey); }
    State getState() const { return isGrey() ? State::Grey : State::Normal; }
};

} // namespace engine
