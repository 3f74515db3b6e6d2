/*
 * Takes one component from New through optional preceding components to its own action, or to
 * surrogates that run in its place, and then reports its name to the listener. The state decides
 * what a finish callback from the two executors means, so it is set before they are started.
 * cleanup() may come in whatever state and takes down timers, the GUI listener and the parent
 * nodes.
 */
#include "Classes/Hints/HintVisualComponentBase.h"

#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"

using engine::Node;
using sessions::hud;

HintVisualComponentBase::~HintVisualComponentBase() {
    // Its own start may have ended it, and then set a timer.
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unscheduleAll(this);
    if (hud()) hud()->delMainGuiListener(this);
}

void HintVisualComponentBase::addPrecedingComponent(Ptr component) {
    if (state_ == State::New) preceding_.addExecutingComponent(std::move(component));
}

void HintVisualComponentBase::addSurrogateComponent(Ptr component) {
    if (state_ == State::New) surrogates_.addExecutingComponent(std::move(component));
}

// Works once: after the first call the state has left New, and later calls return at once.
void HintVisualComponentBase::execute() {
    if (state_ != State::New) return;
    if (!preceding_.isExecutingComponentsExist()) return start();
    // Set first, so that a finish reported from inside executeComponents() already finds Preceded;
    // under New it would be ignored.
    state_ = State::Preceded;
    preceding_.executeComponents();
}

void HintVisualComponentBase::start() {
    // onStartExecuting() may finish the component and make its owner drop it; this reference keeps
    // it alive until start() returns.
    const Ptr alive(this);
    state_ = surrogates_.isExecutingComponentsExist() ? State::Replaced : State::Running;
    if (state_ == State::Replaced) return surrogates_.executeComponents();
    if (hud()) hud()->addMainGuiListener(this);
    onStartExecuting();
}

void HintVisualComponentBase::onComponentsExecutingFinish() {
    if (state_ == State::Preceded) start();
    else if (state_ == State::Replaced) onFinishExecuting();
}

void HintVisualComponentBase::onFinishExecuting() {
    const Ptr alive(this);
    state_ = State::Finished;
    if (listener_) listener_->onComponentExecutingFinish(name_);
}

void HintVisualComponentBase::finishAfter(float seconds, const std::string& key) {
    engine::Stage::get().scheduler().schedule(this, key, [this](float) { onFinishExecuting(); }, {.times = 1, .delay = seconds});
}

void HintVisualComponentBase::cleanup() {
    // The subclass goes first, while the parent nodes that hold its own nodes are still there.
    onCleanup();
    preceding_.interruptComponentsExecuting();
    surrogates_.interruptComponentsExecuting();
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unscheduleAll(this);
    if (hud()) hud()->delMainGuiListener(this);
    if (hud() && overGui_) hud()->delSecondaryNode(name_);
    if (overSession_) overSession_->removeFromParent();
}

SessionLogic* HintVisualComponentBase::getSessionLogic() { return hud() ? hud()->getSessionLogic() : nullptr; }

GameSession* HintVisualComponentBase::getGameSession() { return getSessionLogic() ? getSessionLogic()->getSession() : nullptr; }

Node* HintVisualComponentBase::getComponentParentOverGUI() {
    // The pointer is weak, so a node that has gone with its scene reads as null and is made anew.
    if (overGui_ || !hud()) return overGui_.get();
    const auto node = Node::create();
    node->setLocalZ(INT_MAX);
    hud()->addSecondaryNode(node, name_);
    overGui_ = hud()->getSecondaryNode(name_);
    return overGui_.get();
}

Node* HintVisualComponentBase::getComponentParentOverSession() {
    GameSession* session = getGameSession();
    if (overSession_ || !session) return overSession_.get();
    const auto node = Node::create();
    node->setAnchorPoint(sessions::middle);
    session->getLastContainer()->getContainerNode()->addChild(node, INT_MAX, name_);
    overSession_ = node;
    return node.get();
}
