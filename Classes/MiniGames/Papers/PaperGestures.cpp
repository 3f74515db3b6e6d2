#include "Classes/MiniGames/Papers/PaperGestures.h"

#include "Classes/SceneTools/SceneHelper.h"

using engine::Event;
using engine::Touch;
using engine::Touches;
using engine::Vec2;

namespace {

bool isFirstFinger(const Touches& touches) { return touches.size() == 1 && touches.front()->id == 0; }

} // namespace

Vec2 PaperGestures::stepIn(const engine::Node& space, const Touch& finger) {
    return space.convertToNodeSpace(finger.location) - space.convertToNodeSpace(finger.previous);
}

void PaperGestures::onEventListenerTouchesMasterTouchesBegan(Master*, const Touches& touches, Touch*, Event*) {
    if (isFirstFinger(touches)) onFingerDown(*touches.front());
}

// The master tells of one move once for each finger.
void PaperGestures::onEventListenerTouchesMasterTouchesMoved(Master*, const Touches& touches, Touch* touch, Event*) {
    if (isFirstFinger(touches)) return onFingerMoved(*touch);
    if (touches.size() != 2 || touch != touches.front()) return;
    const Touch &first = *touches[0], &second = *touches[1];
    if (first.delta() == Vec2() && second.delta() == Vec2()) return;
    onTwoFingersMoved(first, second, SceneHelper::getDegreeBetweenVecs({}, second.previous - first.previous, second.location - first.location));
}

void PaperGestures::onEventListenerTouchesMasterTouchesEnded(Master*, const Touches& touches, Touch*, Event*) {
    if (isFirstFinger(touches)) onFingerUp();
}
