#pragma once

#include "engine/ui/Layout.h"
#include "engine/ui/ScrollBar.h"

#include <deque>

namespace engine {

enum class ScrollEvent {
    Scrolling,              // by a finger or by itself, with every step
    Began, Ended,           // by a finger
    AutoScrollEnded,        // it came to rest by itself
    BouncedTop, BouncedBottom, BouncedLeft, BouncedRight, // it springs back from there
    ContainerMoved = 9,     // for whatever reason; a number that the game's views rely on
};

// A window onto a larger container, which the finger drags and flings. What is added to the view lies in the container.
// With the container at y = view height - container height the top shows, at y = 0 the bottom.
class ScrollView : public Layout {
public:
    static RefPtr<ScrollView> create() { return make<ScrollView>(); }
    bool init() override;

    // The numbers are known to view files.
    enum class Direction { None, Vertical, Horizontal, Both };
    void setDirection(Direction direction);
    Direction getDirection() const { return direction_; }
    // Whether the container may be pulled past its ends, from where it springs back.
    void setBounceEnabled(bool enabled) { bounces_ = enabled; }
    bool isBounceEnabled() const { return bounces_; }
    // Whether it goes on when the finger lets go in motion.
    void setInertiaEnabled(bool enabled) { inertia_ = enabled; }
    void setScrollBarEnabled(bool enabled);
    bool isScrollBarEnabled() const { return barEnabled_; }
    // Whether the bars hide when nothing has moved for some time, in seconds.
    void setScrollBarAutoHide(bool hide) { barHides_ = hide; }
    bool isScrollBarAutoHide() const { return barHides_; }
    float getScrollBarAutoHideTime() const { return barHideTime_; }

    // --- The container. It is never smaller than the view; when either changes its size, the container's
    // top left corner stays where it is.
    Node* getInnerContainer() const { return inner_.get(); }
    void setInnerContainerSize(const Size& size);
    Size getInnerContainerSize() const { return inner_->getContentSize(); }
    void setInnerContainerPosition(const Vec2& position);
    const Vec2& getInnerContainerPosition() const { return inner_->getPosition(); }

    // --- Scrolling from code. Percent 0 shows the top or the left, 100 the bottom or the right.
    // Attenuated movement starts fast and slows down.
    void scrollToPercent(const Vec2& percent, float seconds, bool attenuated);
    void scrollToPercentVertical(float percent, float seconds, bool attenuated);
    void scrollToPercentHorizontal(float percent, float seconds, bool attenuated);
    void scrollToTop(float seconds, bool attenuated) { scrollToPercentVertical(0, seconds, attenuated); }
    void scrollToBottom(float seconds, bool attenuated) { scrollToPercentVertical(100, seconds, attenuated); }
    void jumpToPercent(const Vec2& percent) { scrollToPercent(percent, 0, false); }
    void jumpToPercentVertical(float percent) { scrollToPercentVertical(percent, 0, false); }
    void jumpToPercentHorizontal(float percent) { scrollToPercentHorizontal(percent, 0, false); }
    void jumpToTop() { jumpToPercentVertical(0); }
    void jumpToBottom() { jumpToPercentVertical(100); }
    Vec2 getScrolledPercent() const;
    void stopAutoScroll();
    bool isAutoScrolling() const { return autoScroll_.running; }

    using EventCallback = std::function<void(ScrollView&, ScrollEvent)>;
    void setEventCallback(EventCallback callback) { callback_ = std::move(callback); }

    // No finger holds quite still while it taps: whether it went far enough to scroll instead.
    static bool isScrolling(const Vec2& way);

    void setEnabled(bool enabled) override;
    bool onTouchBegan(Touch& touch, Event& event) override;
    void onTouchMoved(Touch& touch, Event& event) override;
    void onTouchEnded(Touch& touch, Event& event) override;
    void onTouchCancelled(Touch& touch, Event& event) override;
    void onChildTouched(TouchPhase phase, Widget& child, Touch& touch) override;

    // A touch that lasted longer, or rested longer before it ended, flings nothing.
    void setTouchTotalTimeThreshold(float seconds) { touchTimeThreshold_ = seconds; }

    // --- Its children are the container's.
    void addChild(RefPtr<Node> child) override;
    void addChild(RefPtr<Node> child, int localZ) override;
    void addChild(RefPtr<Node> child, int localZ, int tag) override;
    void addChild(RefPtr<Node> child, int localZ, const std::string& name) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildren(bool cleanup = true) override;
    Children& getChildren() override { return inner_ ? inner_->getChildren() : Layout::getChildren(); }
    const Children& getChildren() const override { return inner_ ? std::as_const(*inner_).getChildren() : Layout::getChildren(); }
    Node* getChildByName(const std::string& name) const override { return inner_->getChildByName(name); }
    Node* getChildByTag(int tag) const override { return inner_->getChildByTag(tag); }
    void setCascadeOpacity(bool cascade) override;
    void setCascadeColor(bool cascade) override;

    void onEnter() override;
    void update(float seconds) override;

protected:
    // --- The steps of scrolling, for lists that do some of them in their own way.
    // A finger that belongs to the view, or to a widget in it, is pressed, moves and is lifted.
    virtual void handlePressLogic(Touch& touch);
    virtual void handleMoveLogic(Touch& touch);
    virtual void handleReleaseLogic(Touch& touch);
    // Moves the container, within its bounds unless it bounces. One that comes to rest outside them may spring back.
    virtual void moveInnerContainer(const Vec2& delta, bool canStartBounceBack);
    // The finger let go: the container goes on by a distance, at first with the finger's speed, in points a second.
    virtual void startAttenuatingAutoScroll(const Vec2& delta, const Vec2& initialVelocity);
    virtual float calculateAutoScrollTimeByInitialSpeed(float speed) const;

    void startAutoScroll(const Vec2& delta, float seconds, bool attenuated);
    // Remembers a move of the finger; the latest ones give the speed it lets go with.
    void gatherTouchMove(const Vec2& delta);
    Vec2 calculateTouchMoveVelocity() const;
    // What would bring the container back into its bounds after it moved on by so much; none where it lies within.
    // Positive y when it is pulled down past its top.
    Vec2 getHowMuchOutOfBoundary(const Vec2& addition = {}) const;
    bool startBounceBackIfNeeded();

    bool isPressed() const { return pressed_; }
    void notifyScroll(ScrollEvent event);

    void dropFinger() override;
    void fitContent() override;
    RefPtr<Widget> createEmptyClone() const override { return create(); }
    void copyFrom(const Widget& other) override;

private:
    struct AutoScroll {
        bool running = false, attenuated = false, braked = false;
        Vec2 start, delta;
        float seconds = 0, elapsed = 0;
    };
    struct TouchMove {
        Vec2 delta;
        double seconds;
    };

    void resizeInnerContainer(float top);
    Vec2 range() const;
    bool scrollsHorizontally() const { return direction_ == Direction::Horizontal || direction_ == Direction::Both; }
    bool scrollsVertically() const { return direction_ == Direction::Vertical || direction_ == Direction::Both; }
    Vec2 alongDirection(const Vec2& move) const { return {scrollsHorizontally() ? move.x : 0, scrollsVertically() ? move.y : 0}; }
    void scrollTo(const Vec2& position, float seconds, bool attenuated);
    void processAutoScroll(float seconds);
    Vec2 withinBounds(const Vec2& position) const;
    void updateBars(float seconds);
    void onWheel(MouseEvent& event);

    RefPtr<Node> inner_;
    RefPtr<ScrollBar> verticalBar_, horizontalBar_;
    EventCallback callback_;
    Direction direction_ = Direction::Vertical;
    Size askedInnerSize_;
    float viewHeight_ = 0;
    AutoScroll autoScroll_;
    std::deque<TouchMove> moves_;
    double lastMoveTime_ = 0;
    float touchTimeThreshold_ = 0.5f, barHideTime_ = 0.2f, barIdle_ = 1e9f;
    bool bounces_ = false, inertia_ = true, barEnabled_ = true, barHides_ = true;
    bool pressed_ = false, intercepting_ = false, dragging_ = false;
};

} // namespace engine
