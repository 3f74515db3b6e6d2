#include "Classes/Phone/Messenger/MsgBussyAnim.h"

#include "Classes/Phone/PhoneViews.h"
#include "Classes/Resources/SessionCreators.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

using namespace engine;
using namespace phone;

namespace {
constexpr float loadingPlace = 0.5f; // of the travel
constexpr uint8_t restingOpacity = 80;
const SessionNode<MsgBussyAnim> bussyAnim{"MSG_BUSSY_ANIM"};
}

void MsgBussyAnim::reset() {
    stopTrack(this, "rotate");
    stopAllActions();
    state_ = State::Idle;
    progress_ = 0;
    setPositionY(startY_);
    setRotation(0);
    setOpacity(restingOpacity);
}

void MsgBussyAnim::startAnim(float touchY) {
    reset();
    dragStart_ = touchY;
    state_ = State::Dragging;
}

void MsgBussyAnim::updateAnim(float touchY) {
    if (getTravel() <= 0) return;
    progress_ = std::min(0.5f * std::abs(std::abs(dragStart_) - std::abs(touchY)) / getTravel(), 1.0f);
    setPosition(placeAt(progress_));
    setRotation(360 * progress_);
    setOpacity(static_cast<uint8_t>(restingOpacity + (255 - restingOpacity) * progress_));
}

bool MsgBussyAnim::finishUpdateAnim() {
    if (state_ != State::Dragging) return false;
    if (progress_ <= loadingPlace) {
        state_ = State::Returning;
        runAction(sequence(moveTo(0.09, placeAt(0)), call([this] { reset(); })));
        return false;
    }
    state_ = State::Loading;
    playTrack(this, "rotate");
    runAction(moveTo(0.3 * (progress_ - loadingPlace), placeAt(loadingPlace)));
    after(*this, 2, [this] {
        reset();
        if (listener_) listener_->onBussyAnimFinishLoadAnim();
    });
    if (listener_) listener_->onBussyAnimStartLoadAnim();
    return true;
}
