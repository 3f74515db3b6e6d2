/*
 * Opens and closes a tool that holds the screen; the touch listener doubles as the mark that it is
 * registered, so opening twice adds only one.
 */
#include "corvel/toolkit/HTEdBase.h"

#include "corvel/toolkit/HTEdPanel.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

void HTEdBase::open() {
    if (!touchListener_) {
        touchListener_ = engine::TouchListener::create();
        touchListener_->setSwallowing(true);
        touchListener_->onBegan = [this](engine::Touch& touch, engine::Event& event) { return onTouchBegan(touch, event); };
        engine::Stage::get().events().add(touchListener_, *this);
    }
    onOpen();
}

void HTEdBase::close() {
    // The tool may lose its last outside reference in onClose, yet its members are still used
    // after that.
    const engine::RefPtr<Node> alive(this);
    if (touchListener_) engine::Stage::get().events().remove(std::exchange(touchListener_, nullptr).get());
    onClose();
    // Cleared before the child it points to goes.
    basePanel_ = nullptr;
    removeAllChildren();
}

void HTEdBase::createBasePanel(const engine::Size& size) {
    if (basePanel_) return;
    const auto panel = HTEdPanel::create("base", this, size);
    addChild(panel, 30);
    basePanel_ = panel.get();
}
