/*
 * Sets up a scene with a top node for overlays, passes keys and mouse events on to virtual hooks,
 * and takes nodes and listeners down in close(). The list of held keys is filled by the key
 * listener and feeds both key hooks and isKeyPressed(). The frame update of a scene drives the one
 * shared BGameManager.
 */
#include "corvel/scenes/BScene.h"

#include "corvel/game/BGameManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <limits>

using engine::Event;
using engine::KeyCode;
using engine::Node;

BScene::BScene() { scheduleUpdate(); }
BScene::~BScene() = default;

bool BScene::init(const BValue& params) {
    const bool sound = Scene::init();
    topNode_ = Node::create();
    // The largest z keeps this node above the other children.
    addChild(topNode_, std::numeric_limits<int>::max());
    params_ = params;
    registerListeners();
    // By now the top node, parameters and listeners are in place for the hook to use.
    if (sound) onSceneInit(params_);
    return sound;
}

void BScene::registerListeners() {
    auto& events = engine::Stage::get().events();
    // The guards keep a second call from adding a second listener; after deregisterListeners() a
    // call makes new ones.
    if (!keyListener_) {
        keyListener_ = engine::KeyListener::create();
        keyListener_->onPressed = [this](KeyCode key, Event& event) {
            onKeyPressed(key, event, Keys(pressed_));
            // Added after the hook, which hears the keys held before: holding A and pressing B
            // gives {A}.
            pressed_.push_back(key);
        };
        keyListener_->onReleased = [this](KeyCode key, Event& event) {
            const auto held = std::find(pressed_.begin(), pressed_.end(), key);
            // Erased before the hook; a key whose press was not heard here is not in the list.
            if (held != pressed_.end()) pressed_.erase(held);
            onKeyReleased(key, event, Keys(pressed_));
        };
        events.add(keyListener_, *this);
    }
    if (!touchListener_) {
        touchListener_ = engine::TouchListener::create();
        touchListener_->onBegan = [](engine::Touch&, Event&) { return false; };
        events.add(touchListener_, *this);
    }
    if (!mouseListener_) {
        mouseListener_ = engine::MouseListener::create();
        mouseListener_->onMove = [this](engine::MouseEvent& event) { onMouseMove(event); };
        mouseListener_->onUp = [this](engine::MouseEvent& event) { onMouseUp(event); };
        mouseListener_->onDown = [this](engine::MouseEvent& event) { onMouseDown(event); };
        mouseListener_->onScroll = [this](engine::MouseEvent& event) { onMouseScroll(event); };
        events.add(mouseListener_, *this);
    }
}

void BScene::deregisterListeners() {
    auto& events = engine::Stage::get().events();
    events.remove(std::exchange(keyListener_, nullptr).get());
    events.remove(std::exchange(mouseListener_, nullptr).get());
    events.remove(std::exchange(touchListener_, nullptr).get());
}

void BScene::close() {
    deregisterListeners();
    // From here on addToTopNode() and clearTopNode() do nothing, even when onSceneClose() calls
    // them.
    topNode_ = nullptr;
    removeAllChildren();
    onSceneClose();
}

bool BScene::isKeyPressed(KeyCode key) const { return std::find(pressed_.begin(), pressed_.end(), key) != pressed_.end(); }

void BScene::addToTopNode(engine::RefPtr<Node> node, int localZ) {
    if (topNode_) topNode_->addChild(std::move(node), localZ);
}

void BScene::clearTopNode() {
    if (topNode_) topNode_->removeAllChildren();
}

void BScene::update(float seconds) { BGameManager::getInstance()->update(seconds); }
