#pragma once

#include "engine/ui/Slider.h"

class VerticalContentReplacementScrollview;

// The scroll bar of a long list. Its ball stays inside the bar, and glides to the finger while the list scrolls there.
// "Offset" percents are those of the ball's middle on the bar; the others run from 0 to 100 over the way that it can go.
class SliderWithMoveLimiter : public engine::Slider {
public:
    static engine::RefPtr<SliderWithMoveLimiter> create() { return engine::make<SliderWithMoveLimiter>(); }

    void setScrollView(VerticalContentReplacementScrollview* list);
    void setAsScrollMaster(bool master) { scrollMaster_ = master; }

    void setOffsetPercent(float percent) { setPercent(getOffsetPercent(percent)); }
    int getOffsetPercent(float percent) const;
    int getOriginalPercent() const;
    // After the ball's picture has changed.
    void updateCorrectPercentCoef();

    // --- Gliding to an offset percent
    void startAutoScroll(int target, float seconds);
    void processAutoScrolling(float seconds);
    bool isAutoScrolling() const { return gliding_; }
    void stopScrolling() { gliding_ = false; }

    // --- Creeping past an offset percent, never close to the ends
    void startAutoMoveSlider(float target, float seconds);
    void stopAutoMoveSlider();

    // Puts the ball at its start.
    void setContentSize(const engine::Size& size) override;
    bool onTouchBegan(engine::Touch& touch, engine::Event& event) override;
    void onTouchMoved(engine::Touch& touch, engine::Event& event) override;
    void onTouchEnded(engine::Touch& touch, engine::Event& event) override;
    void onTouchCancelled(engine::Touch& touch, engine::Event& event) override;
    void onEnter() override;
    void update(float seconds) override;

protected:
    void dropFinger() override;

private:
    void followFinger(const engine::Vec2& world);
    void updateSliderPosition(float start, float target, float share);

    engine::WeakPtr<VerticalContentReplacementScrollview> list_;
    float limit_ = 0; // the share of the bar that the ball's middle can reach; 0: all of it
    bool touched_ = false, gliding_ = false, scrollMaster_ = false;
    int glideStart_ = 0, glideTarget_ = 0;
    float glideSeconds_ = 0, glideElapsed_ = 0;
};
