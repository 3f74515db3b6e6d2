#include "Classes/Locations/Closeups/DoorSlider.h"

#include "Classes/SceneTools/Tapping.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Node.h"
#include "engine/scene/Stage.h"

using engine::Event;
using engine::Touch;

namespace {

// The list may have scrolled it out of sight.
bool showsAt(const engine::Node& slider, const engine::Vec2& world) {
    const engine::Node* above = slider.getParent();
    while (above && above->showsChildrenAt(world)) above = above->getParent();
    return !above && slider.isVisibleWithAncestors();
}

} // namespace

DoorSlider::DoorSlider() = default;

DoorSlider::~DoorSlider() { forget(); }

void DoorSlider::listen(engine::Node* slider, const std::function<void()>& onSwiped) {
    if (!slider || touches_) return;
    const auto placeOf = [slider](const Touch& touch) { return slider->getParent()->convertToNodeSpace(touch.location); };
    touches_ = engine::TouchListener::create();
    touches_->onBegan = [=, this](Touch& touch, Event&) {
        if (!slider->getBoundingBox().contains(placeOf(touch)) || !showsAt(*slider, touch.location)) return false;
        const engine::Node* knob = slider->getParent()->getChildByName("swipe_init_node");
        drag_ = {.startX = placeOf(touch).x, .isActive = knob && knob->getBoundingBox().contains(placeOf(touch))};
        return true;
    };
    touches_->onMoved = [=, this](Touch& touch, Event& event) {
        drag_.isTap = drag_.isTap && tapping::isTap(touch); // the list scrolls beyond
        if (!drag_.isActive) return;
        drag_.isActive = slider->getBoundingBox().contains(placeOf(touch));
        if (!drag_.isActive || placeOf(touch).x - drag_.startX <= slider->getBoundingBox().size.width / 4) return;
        drag_.isActive = false;
        event.stop();
        onSwiped();
    };
    touches_->onEnded = [=, this](Touch&, Event&) {
        if (drag_.isTap) onSwiped();
    };
    engine::Stage::get().events().add(touches_, *slider);
}

void DoorSlider::forget() {
    if (touches_) engine::Stage::get().events().remove(std::exchange(touches_, nullptr).get());
}
