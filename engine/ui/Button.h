#pragma once

#include "engine/render/Scale9Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Widget.h"

#include <array>

namespace engine {

// Shows a picture for each of its states. Without one for being pressed it keeps the normal picture,
// and without one for being disabled it turns that grey.
class Button : public Widget {
public:
    enum Look { Normal, Pressed, Disabled };

    static RefPtr<Button> create() { return make<Button>(); }
    // Null where the normal picture is missing.
    static RefPtr<Button> create(const Picture& normal, const Picture& pressed = {}, const Picture& disabled = {});
    bool init() override;

    bool setPicture(Look look, const Picture& picture);
    bool hasPicture(Look look) const { return looks_[look].sprite->getTexture(); }
    // Its insets are set there.
    Scale9Sprite* getLook(Look look) const { return looks_[look].sprite.get(); }
    // Takes on a sprite, as large and scaled as it is, and leaves its parent without it.
    void replaceLook(Look look, RefPtr<Scale9Sprite> sprite);
    // Keeps the pictures' borders while they take the button's size.
    void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return scale9_; }

    void setTitle(const std::string& text);
    std::string getTitle() const;
    void setTitleFont(const std::string& name, float size);
    // Made when first asked for.
    Label& getTitleLabel();

    // Whether the button grows while it is pressed, and by how much of its size.
    void setPressedZoomEnabled(bool enabled) { zooms_ = enabled; }
    bool isPressedZoomEnabled() const { return zooms_; }
    void setZoomScale(float scale) { zoomScale_ = scale; }
    float getZoomScale() const { return zoomScale_; }

    void onExit() override;

protected:
    void onPressStateChangedToNormal() override;
    void onPressStateChangedToPressed() override;
    void onPressStateChangedToDisabled() override;

    Size getOwnSize() const override { return looks_[Normal].size; }
    void fitContent() override;
    RefPtr<Widget> createEmptyClone() const override { return create(); }
    void copyFrom(const Widget& other) override;

private:
    struct LookPart {
        RefPtr<Scale9Sprite> sprite;
        Size size; // as drawn or laid out, scale included
        Vec2 scale{1, 1};
    };
    void show(Look look);
    void zoomTo(float factor);

    std::array<LookPart, 3> looks_;
    RefPtr<Label> title_;
    float zoomScale_ = 0.1f;
    bool scale9_ = false, zooms_ = false;
};

} // namespace engine
