#include "Classes/Tutorials/TutorialBase.h"

#include "Classes/Gui/UIAdaptiveView.h"
#include "Classes/Hints/SceneAlignmentComp.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SpotlightSubstrate.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/scenes/BScene.h"
#include "engine/input/EventDispatcher.h"

using engine::call;
using engine::RefPtr;
using engine::sequence;
using sessions::views;

namespace {

// Tags 0 and 1 are left to the tutorials.
constexpr int fadeTag = 100, handTag = 101;

// The root of a tutorial's view.
class TutorialLayer : public UIAdaptiveView {};

const SessionView<TutorialLayer> tutorialView{ViewKey::RootCustomID, "TUTORIAL_LAYER"};
const SessionNode<TutorialLayer> tutorialNode{"TUTORIAL_LAYER"};

// In place of a fade that is under way.
void runFade(engine::Node& node, RefPtr<engine::FiniteTimeAction> fade, std::function<void()> then = {}) {
    const auto action = sequence(std::move(fade), call(then ? std::move(then) : [] {}));
    action->setTag(fadeTag);
    node.stopActionByTag(fadeTag);
    node.runAction(action);
}

} // namespace

// --- The layer and its elements

void TutorialBase::createLayer() {
    const engine::Size& screen = SceneHelper::getScreenSize();
    layer_ = SpotlightSubstrate::create(static_cast<int>(std::ceil(screen.width)), static_cast<int>(std::ceil(screen.height)));
    if (!layer_) return;
    layer_->setPosition(sessions::middleOf(screen));
    layer_->setOpacity(0);
    layerTouches_ = engine::TouchListener::create();
    layerTouches_->onBegan = [this](engine::Touch& touch, engine::Event& event) { return onTutorialLayerTouchBegan(&touch, &event); };
    layerTouches_->onEnded = [this](engine::Touch& touch, engine::Event& event) { onTutorialLayerTouchEnded(&touch, &event); };
    engine::Stage::get().events().add(layerTouches_, *layer_);
    BScene* scene = SceneHelper::getCurrentScene();
    if (!scene) return;
    scene->addChild(layer_, overHud, "tutorial_layer");
    processView();
}

void TutorialBase::processView() {
    const RefPtr<Node> view = viewID_.empty() ? nullptr : ViewsLoader::getInstance().createGUIView(viewID_);
    if (!view) return;
    view->setAnchorPoint(sessions::middle);
    view->setPosition(layer_->getPosition());
    layer_->getParent()->addChild(view, overHud);
    const std::string suffix = "_" + BStringManager::getLanguageCodeFromLanguageType(BGameManager::getInstance()->getStringManager()->getLanguageType());
    for (const auto& child : Node::Children(view->getChildren())) {
        if (child->getCustomID() != "LANGUAGE_CONTAINER") {
            adoptElement(*child);
            continue;
        }
        for (const auto& worded : Node::Children(child->getChildren())) {
            if (!worded->getName().ends_with(suffix)) continue;
            worded->setName(worded->getName().substr(0, worded->getName().size() - suffix.size()));
            adoptElement(*worded);
        }
    }
    view->removeFromParent();
}

void TutorialBase::adoptElement(Node& node) {
    node.setVisible(false);
    SceneHelper::changeParentNodeWithPositionRecalc(&node, layer_.get());
}

std::vector<engine::Node*> TutorialBase::elementsOf(int step) const {
    std::vector<Node*> elements;
    if (!steps_.contains(step)) return elements;
    for (const std::string& name : steps_.at(step).shownNodes)
        if (Node* element = getTutorialElement(name)) elements.push_back(element);
    return elements;
}

void TutorialBase::changeElements(const std::vector<Node*>& before, const std::vector<Node*>& now) {
    const float time = getFadeActionTime();
    for (Node* element : before)
        if (!std::ranges::count(now, element)) hideElement(*element);
    for (Node* element : now) {
        element->setVisible(true);
        element->setCascadeOpacity(true);
        if (!std::ranges::count(before, element)) element->setOpacity(0);
        runFade(*element, sequence(engine::fadeTo(time, 0), engine::fadeTo(time, 255)));
    }
}

void TutorialBase::hideElement(Node& element) {
    if (element.getCustomID() == "TAP_ANIM") {
        stopTrack(&element, "tutorial_action");
        stopCasualSound("TUTORIALS", "TAP_ONCE");
    }
    fadeOut(&element, getFadeActionTime());
}

void TutorialBase::fadeLayer(int opacity, std::function<void()> then) {
    runFade(*layer_, engine::fadeTo(getFadeActionTime(), static_cast<uint8_t>(opacity)), std::move(then));
}

void TutorialBase::setShown(Node* node, bool shown) {
    if (node) node->setVisible(shown);
}

void TutorialBase::fadeIn(Node* node, float seconds, std::function<void()> then) {
    if (!node) return;
    node->setOpacity(0);
    node->setVisible(true);
    runFade(*node, engine::fadeTo(seconds, 255), std::move(then));
}

void TutorialBase::fadeOut(Node* node, float seconds, std::function<void()> then) {
    if (node) runFade(*node, engine::fadeTo(seconds, 0), std::move(then));
}

void TutorialBase::moveElement(const std::string& name, const Vec2& place, std::initializer_list<const char*> followers) {
    Node* element = getTutorialElement(name);
    if (!element) return;
    const Vec2 way = layer_->convertToNodeSpace(place) - element->getPosition();
    element->setPosition(element->getPosition() + way);
    for (const char* other : followers)
        if (Node* follower = getTutorialElement(other)) follower->setPosition(follower->getPosition() + way);
}

void TutorialBase::alignSceneTo(const std::vector<Vec2>& points) {
    session_.stopParallaxer(); // it may still glide from a swipe, and carry them away
    const float shift = calcSceneAlignmentShift(points);
    std::abs(shift) > FLT_EPSILON ? session_.alignSessionParallaxer(shift) : onSessionParallaxerAlignFinish();
}

float TutorialBase::calcSceneAlignmentShift(const std::vector<Vec2>& points) const {
    const engine::Rect visible = session_.getSceneVisibleRect();
    if (points.empty() || visible.size.width <= 0) return 0;
    const auto [left, right] = std::ranges::minmax(points, {}, &Vec2::x);
    return SceneAlignmentComp::calcShift(visible, session_.convertToSessionPos(left).x, session_.convertToSessionPos(right).x);
}

// --- Tracks and hands

engine::Action* TutorialBase::playTrack(Node* node, const std::string& track) {
    engine::Action* action = node && notifier_ ? views().playActionTrack(node, track) : nullptr;
    if (!action) return nullptr;
    node->setNodeExtListener(this);
    std::erase_if(listenedNodes_, [&](const auto& known) { return !known || known == node; });
    listenedNodes_.emplace_back(node);
    return action;
}

void TutorialBase::stopTrack(Node* node, const std::string& track) {
    if (node) views().stopActionTrack(node, track);
}

void TutorialBase::onNodeExtCallStrAction(engine::NodeExt*, const std::string& text) {
    if (text == "PLAY_TAP_SOUND") playCasualSound("TUTORIALS", "TAP_ONCE");
}

void TutorialBase::playTouchAnim(Node* hand) {
    stopTrack(hand, "tutorial_action");
    playTrack(hand, "restore_action");
    if (engine::Action* action = playTrack(hand, "tutorial_action")) action->setTag(0);
}

void TutorialBase::stopTouchAnim(Node* hand) {
    stopCasualSound("TUTORIALS", "TAP_ONCE");
    stopTrack(hand, "tutorial_action");
    playTrack(hand, "restore_action");
}

void TutorialBase::showTouchAnim(const std::string& hand, float delay) {
    fadeIn(getTutorialElement(hand), 0.2f);
    runAfter(delay, [this, hand] { playTouchAnim(getTutorialElement(hand)); }, handTag);
}

void TutorialBase::hideTouchAnim(const std::string& name) {
    cancel(handTag);
    Node* hand = getTutorialElement(name);
    if (!hand) return;
    hand->stopActionByTag(fadeTag);
    hand->setOpacity(0);
    stopTouchAnim(hand);
}

// --- Time and touches

void TutorialBase::runAfter(float seconds, std::function<void()> function, int tag) {
    if (!layer_) return;
    if (tag != engine::Action::noTag) cancel(tag);
    layer_->runAction(sequence(engine::delay(seconds), call(std::move(function))))->setTag(tag);
}

void TutorialBase::cancel(int tag) {
    if (layer_) layer_->stopAllActionsByTag(tag);
}

void TutorialBase::setBackgroundTouchEnable(bool enabled) {
    if (layerTouches_) layerTouches_->setEnabled(enabled);
}

void TutorialBase::swallowTouches(Node* node, std::function<void(const engine::Touch&)> onEnded, std::function<bool(const Vec2&)> test) {
    if (!node) return;
    releaseTouches(node);
    const auto listener = engine::TouchListener::create();
    listener->setSwallowing(true);
    listener->onBegan = [this, test](engine::Touch& touch, engine::Event&) { return layer_->isVisible() && (!test || test(touch.location)); };
    if (onEnded) listener->onEnded = [onEnded](engine::Touch& touch, engine::Event&) { onEnded(touch); };
    engine::Stage::get().events().add(listener, *node);
}

void TutorialBase::releaseTouches(Node* node) {
    if (node) engine::Stage::get().events().removeAll(*node);
}
