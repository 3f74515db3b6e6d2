#pragma once

#include "Classes/Nodes/CUFrameListener.h"
#include "engine/render/Scale9Sprite.h"

// The border of a close-up, with the button that closes it.
class CloseupFrame : public engine::Scale9Sprite {
public:
    // Fetches the button from the view "CU_FRAME_BTN".
    void onNodeSetup() override;
    void alignCloseButton();
    // Around its parent.
    void alignSize();
    // The origin where there is no button.
    engine::Vec2 getCloseBtnWorldPos() const;

private:
    // From the top right corner to the button's middle.
    virtual engine::Vec2 closeButtonInset(const engine::Size& button) const = 0;
    virtual void onCloseButtonReleased() = 0;

    engine::WeakPtr<engine::Node> closeButton_;
};

class CUFrame : public CloseupFrame {
public:
    void setListener(CUFrameListener* listener) { listener_ = listener; }

private:
    engine::Vec2 closeButtonInset(const engine::Size&) const override { return {}; }
    void onCloseButtonReleased() override;

    CUFrameListener* listener_ = nullptr;
};

class CURoundFrame : public CloseupFrame {
public:
    void setListener(CURoundFrameListener* listener) { listener_ = listener; }

private:
    engine::Vec2 closeButtonInset(const engine::Size& button) const override { return button.toVec() / 2.7f; }
    void onCloseButtonReleased() override;

    CURoundFrameListener* listener_ = nullptr;
};
