#pragma once

#include "engine/input/Events.h"
#include "engine/scene/Node.h"

#include <functional>
#include <optional>

namespace engine {

// A node that can be pressed. It takes no finger while it, or anything it hangs under, is invisible or disabled,
// nor where something clips it away.
class Widget : public Node {
public:
    // The phases' numbers, 0 began to 3 cancelled, are known to the game's views.
    using TouchCallback = std::function<void(Widget&, TouchPhase)>;
    using ClickCallback = std::function<void(Widget&)>;

    static RefPtr<Widget> create() { return make<Widget>(); }
    bool init() override;

    // --- State
    // A disabled widget takes no fingers, and looks like it.
    virtual void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }
    // The look alone: a widget that isn't bright shows as disabled.
    void setBright(bool bright);
    bool isBright() const { return bright_; }
    enum class BrightStyle { Normal, Highlight };
    void setBrightStyle(BrightStyle style);
    BrightStyle getBrightStyle() const { return style_; }
    // Whether it looks pressed, by a finger or by whoever asks for it.
    void setHighlighted(bool highlighted);
    bool isHighlighted() const { return highlighted_; }

    // --- Fingers
    virtual void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return touches_ != nullptr; }
    // Whether a finger that it takes stays away from what lies below.
    void setSwallowingTouches(bool swallowing);
    bool isSwallowingTouches() const { return swallowing_; }
    // Whether the widget it lies in is told as well, so that a list can scroll when a finger drags one of its buttons.
    void setPropagatingTouches(bool propagating) { propagating_ = propagating; }
    bool isPropagatingTouches() const { return propagating_; }

    // Lifting the finger elsewhere, or once a list has taken it over, counts as cancelled.
    void setTouchCallback(TouchCallback callback) { touchCallback_ = std::move(callback); }
    // Told when the finger is lifted where it belongs.
    void setClickCallback(ClickCallback callback) { clickCallback_ = std::move(callback); }

    // In the world.
    const Vec2& getTouchBeganPosition() const { return touchBegan_; }
    const Vec2& getTouchMovePosition() const { return touchMoved_; }
    const Vec2& getTouchEndPosition() const { return touchEnded_; }

    // Whether a place in the world lies on the widget.
    virtual bool hitTest(const Vec2& world) const;
    virtual bool onTouchBegan(Touch& touch, Event& event);
    virtual void onTouchMoved(Touch& touch, Event& event);
    virtual void onTouchEnded(Touch& touch, Event& event);
    virtual void onTouchCancelled(Touch& touch, Event& event);
    // A widget inside this one hears a finger. By default the next one up is told.
    virtual void onChildTouched(TouchPhase phase, Widget& child, Touch& touch);
    // A list scrolls with the finger: the press is over, though the finger is still heard.
    void loseFinger();

    // --- Size
    // As large as what it shows, where it shows anything; else as large as it is told.
    virtual void setSizeFromContent(bool fromContent);
    bool isSizeFromContent() const { return sizeFromContent_; }
    void setContentSize(const Size& size) override;
    // What it was told last, which shows once the size no longer comes from the content.
    const Size& getGivenSize() const { return givenSize_ == Size() ? getContentSize() : givenSize_; }

    // Goes for all that the widget is made of.
    void setProgramState(RefPtr<ProgramState> state) override;

    // A widget like this one with the widgets in it.
    RefPtr<Widget> clone() const;

    void pause() override;
    void onExit() override;

protected:
    // The look follows the state through these.
    virtual void onPressStateChangedToNormal() {}
    virtual void onPressStateChangedToPressed() {}
    virtual void onPressStateChangedToDisabled() {}
    // Calls the one for the present state again, for a look that has been replaced.
    void refreshPressState();

    // The size of what the widget shows; nothing where it shows nothing.
    virtual Size getOwnSize() const { return {}; }
    // What the widget shows has changed, or how its size is found.
    void refreshSize();
    // Fits what the widget shows to its size.
    virtual void fitContent() {}

    // The finger was lifted where it belongs; comes before the call-backs.
    virtual void onClicked() {}
    void notify(TouchPhase phase);
    // The rest of the touch will not be heard.
    virtual void dropFinger();
    void passToParent(TouchPhase phase, Widget& sender, Touch& touch);
    void noteTouchMoved(const Touch& touch) { touchMoved_ = touch.location; }
    // Whether it is there for fingers: enabled, visible, and not clipped away at a place in the world.
    bool canBeTouchedAt(const Vec2& world) const;
    // The place on the widget's plane; nothing where it can't be seen, being scaled to nothing or tipped to its edge.
    std::optional<Vec2> toOwnSpace(const Vec2& world) const;

    virtual RefPtr<Widget> createEmptyClone() const { return create(); }
    virtual void copyFrom(const Widget& other);

private:
    enum class PressState { Normal, Pressed, Disabled };
    PressState pressState() const;
    void updatePressState();
    void finishTouch(Touch& touch, bool lifted);

    RefPtr<TouchListener> touches_;
    TouchCallback touchCallback_;
    ClickCallback clickCallback_;
    Vec2 touchBegan_, touchMoved_, touchEnded_;
    Size givenSize_;
    PressState shownState_ = PressState::Normal;
    BrightStyle style_ = BrightStyle::Normal;
    bool enabled_ = true, bright_ = true, highlighted_ = false;
    bool swallowing_ = true, propagating_ = true, sizeFromContent_ = true;
    bool pressed_ = false, fingerLost_ = false;
};

} // namespace engine
