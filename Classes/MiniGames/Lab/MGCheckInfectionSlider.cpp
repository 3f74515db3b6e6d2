#include "Classes/MiniGames/Lab/MGCheckInfectionSlider.h"

#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Node.h"
#include "engine/scene/Stage.h"

using engine::Event;
using engine::Touch;

MGCheckInfectionSlider::MGCheckInfectionSlider(engine::Node* node, std::string name, MGCheckInfectionSliderListener& listener)
    : name_(std::move(name)), listener_(listener), handle_(node ? node->getChildByName("manip") : nullptr) {
    if (!handle_) return;
    handle_->setPosition(0, 0);
    travel_ = std::max(1.0f, node->getContentSize().height - handle_->getContentSize().height);
    touches_ = engine::TouchListener::create();
    touches_->setSwallowing(true);
    touches_->onBegan = [this](Touch& touch, Event&) { return onTouchBegan(touch); };
    touches_->onMoved = [this](Touch& touch, Event&) { setValue(getValue() + touch.delta().y / travel_); };
    touches_->onEnded = touches_->onCancelled = [this](Touch&, Event&) { listener_.onSliderTouchEnded(name_); };
    engine::Stage::get().events().add(touches_, *node);
}

MGCheckInfectionSlider::~MGCheckInfectionSlider() {
    if (handle_) handle_->stopAllActions();
    if (touches_ && touches_->isRegistered()) engine::Stage::get().events().remove(touches_.get());
}

float MGCheckInfectionSlider::getValue() const { return handle_ ? handle_->getPositionY() / travel_ : 0; }

void MGCheckInfectionSlider::setValue(float value) {
    if (!accepts(value)) return;
    handle_->setPositionY(travel_ * value);
    listener_.onSliderValueChanged(name_);
}

void MGCheckInfectionSlider::setValueAnimated(float value) {
    if (!accepts(value)) return;
    constexpr int steps = 10;
    constexpr double seconds = 0.1;
    const auto tell = [this] { return engine::call([this] { listener_.onSliderValueChanged(name_); }); };
    handle_->stopAllActions();
    handle_->runAction(engine::sequence(engine::spawn(engine::moveTo(seconds, {handle_->getPositionX(), travel_ * value}),
                                                      engine::repeat(steps, engine::sequence(engine::delay(seconds / steps), tell()))),
                                        tell(), engine::call([this] { listener_.onSliderAnimFinished(name_); })));
}

bool MGCheckInfectionSlider::onTouchBegan(const Touch& touch) {
    if (!enabled_ || !handle_ || handle_->getNumberOfRunningActions() > 0) return false;
    if (!handle_->getBoundingBox().contains(handle_->getParent()->convertToNodeSpace(touch.location))) return false;
    listener_.onSliderTouchBegan(name_);
    return true;
}
