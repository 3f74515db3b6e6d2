#pragma once

#include "engine/scene/Node.h"

class MsgBussyAnimListener {
public:
    virtual ~MsgBussyAnimListener() = default;
    virtual void onBussyAnimStartLoadAnim() = 0;
    virtual void onBussyAnimFinishLoadAnim() = 0;
};

// The spinner that follows a finger which pulls a list past its end. Pulled far enough, it loads for a while.
class MsgBussyAnim : public engine::Node {
public:
    enum eAnimDirection { DOWN, UP };

    void onNodeSetup() override { startY_ = getPositionY(); }
    void setAnimDirection(eAnimDirection direction) { direction_ = direction; }
    void setBussyAnimListener(MsgBussyAnimListener* listener) { listener_ = listener; }

    // The first pull starts the drag.
    void pull(float touchY) { isDragAnimInProgress() ? updateAnim(touchY) : startAnim(touchY); }
    // Whether it loads now.
    bool finishUpdateAnim();
    bool isDragAnimInProgress() const { return state_ == State::Dragging || state_ == State::Loading; }
    void reset();

private:
    enum class State { Idle, Dragging, Loading, Returning };

    void startAnim(float touchY);
    void updateAnim(float touchY);
    float getTravel() const { return 4 * getContentSize().height; }
    engine::Vec2 placeAt(float progress) const { return {getPositionX(), startY_ + getTravel() * (direction_ == UP ? progress : -progress)}; }

    State state_ = State::Idle;
    eAnimDirection direction_ = UP;
    float startY_ = 0, dragStart_ = 0, progress_ = 0;
    MsgBussyAnimListener* listener_ = nullptr;
};
