#pragma once

#include "engine/render/Scale9Sprite.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Widget.h"

#include <array>

namespace engine {

// A box that a tap marks with a cross, or rids of it, as the buttons derived from it decide.
class AbstractCheckButton : public Widget {
public:
    enum Look { Background, BackgroundSelected, BackgroundDisabled, Cross, CrossDisabled };

    bool init() override;

    bool setPicture(Look look, const Picture& picture);
    bool hasPicture(Look look) const { return looks_[look]->getTexture(); }
    // Their centre rectangles keep the pictures' borders.
    Scale9Sprite* getLook(Look look) const { return looks_[look].get(); }

    void setSelected(bool selected);
    bool isSelected() const { return selected_; }

    // By how much of its size the button grows while it is pressed.
    void setZoomScale(float scale) { zoomScale_ = scale; }
    float getZoomScale() const { return zoomScale_; }

protected:
    void onPressStateChangedToNormal() override { showState(1); }
    void onPressStateChangedToPressed() override { showState(1 + zoomScale_); }
    void onPressStateChangedToDisabled() override { showState(1); }

    Size getOwnSize() const override { return looks_[Background]->getUntrimmedSize(); }
    void fitContent() override;
    void copyFrom(const Widget& other) override;

private:
    void showState(float zoom);

    std::array<RefPtr<Scale9Sprite>, 5> looks_;
    float zoomScale_ = 0.1f;
    bool selected_ = false;
};

} // namespace engine
