#pragma once

#include "engine/render/Scale9Sprite.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Widget.h"

#include <array>

namespace engine {

// The numbers are known to the game's lists.
enum class SliderEvent { PercentChanged, BallPressed };

// A ball on a bar, which the finger moves. The bar is filled up to the ball.
class Slider : public Widget {
public:
    enum Look { Bar, Progress, Ball, BallPressed, BallDisabled };

    static RefPtr<Slider> create() { return make<Slider>(); }
    bool init() override;

    bool setPicture(Look look, const Picture& picture);
    bool hasPicture(Look look) const { return looks_[look]->getTexture(); }
    Scale9Sprite* getLook(Look look) const { return looks_[look].get(); }
    // Whether the bars keep their borders while they take the slider's size. On at first.
    void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return looks_[Bar]->isScale9Enabled(); }

    // Tells nobody.
    void setPercent(int percent);
    int getPercent() const { return percent_; }
    void setMaxPercent(int percent);
    int getMaxPercent() const { return maxPercent_; }
    // What a place in the world stands for; beyond the bar's ends too.
    float getPercentAt(const Vec2& world) const;
    // By how much of its size the ball grows while it is pressed.
    void setZoomScale(float scale) { zoomScale_ = scale; }
    float getZoomScale() const { return zoomScale_; }

    using EventCallback = std::function<void(Slider&, SliderEvent)>;
    void setEventCallback(EventCallback callback) { callback_ = std::move(callback); }

    // The ball counts as a part of the slider where it reaches beyond.
    bool hitTest(const Vec2& world) const override;
    bool onTouchBegan(Touch& touch, Event& event) override;
    void onTouchMoved(Touch& touch, Event& event) override;

protected:
    void notifySlider(SliderEvent event);
    void onPressStateChangedToNormal() override { showBall(Ball, 1); }
    void onPressStateChangedToPressed() override { showBall(BallPressed, 1 + zoomScale_); }
    void onPressStateChangedToDisabled() override { showBall(BallDisabled, 1); }

    Size getOwnSize() const override { return looks_[Bar]->getUntrimmedSize(); }
    void fitContent() override;
    RefPtr<Widget> createEmptyClone() const override { return create(); }
    void copyFrom(const Widget& other) override;

private:
    void showBall(Look look, float zoom);
    void moveTo(const Vec2& world);

    std::array<RefPtr<Scale9Sprite>, 5> looks_;
    EventCallback callback_;
    int percent_ = 0, maxPercent_ = 100;
    float zoomScale_ = 0;
};

} // namespace engine
