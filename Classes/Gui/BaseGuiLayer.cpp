#include "Classes/Gui/BaseGuiLayer.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/IGuiManagerNotifier.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "engine/ui/Layout.h"

#include <algorithm>
#include <climits>

using engine::TouchPhase;
using engine::Widget;

BaseGuiLayer::BaseGuiLayer(const std::string& id) : AudioProvider(AudioManager::getInstance()), id_(id) {}

BaseGuiLayer::~BaseGuiLayer() {
    if (notifier_) notifier_->notifyGuiLayerRemoving(this);
}

engine::RefPtr<BaseGuiLayer> BaseGuiLayer::create(const std::string& id) { return GuiClasses::construct<BaseGuiLayer>(id); }

// --- Being built

void BaseGuiLayer::bgdFactoryNodeConstructed(engine::Node* node) {
    // Labels are so narrowed twice, which is what their views are drawn for.
    UIAdaptiveView::onNodeConstructed(node);
    onNodeConstructed(node);
}

void BaseGuiLayer::onNodeConstructed(engine::Node* node) {
    UIAdaptiveView::onNodeConstructed(node);
    const eNodeType type = BGDHelper::getNodeTypeID(node);
    if (type == NT_UI_BUTTON || type == NT_UI_CHECK_BOX || type == NT_UI_WIDGET) registerWidget(dynamic_cast<Widget*>(node));
}

void BaseGuiLayer::onNodeSetup() {
    UIAdaptiveView::onNodeSetup();
    onSetupCompleted();
}

// --- Widgets

void BaseGuiLayer::onWidgetEvent(Widget* sender, TouchPhase phase) {
    if (!sender) return;
    const engine::RefPtr<engine::Node> alive(this);
    switch (phase) {
    case TouchPhase::Began: return onWidgetClickDown(sender);
    case TouchPhase::Moved: return onWidgetClickMoved(sender);
    case TouchPhase::Ended: return onWidgetClickUp(sender);
    case TouchPhase::Cancelled: return onWidgetClickCanceled(sender);
    }
}

void BaseGuiLayer::registerWidget(Widget* widget) {
    std::erase(widgets_, nullptr);
    if (!widget || std::find(widgets_.begin(), widgets_.end(), widget) != widgets_.end()) return;
    widget->setEnabled(true);
    widget->setTouchCallback([layer = engine::WeakPtr(this)](Widget& sender, TouchPhase phase) {
        if (layer) layer->onWidgetEvent(&sender, phase);
    });
    widgets_.emplace_back(widget);
}

void BaseGuiLayer::deregisterWidget(Widget* widget) {
    if (widget && std::erase(widgets_, widget) > 0) widget->setTouchCallback(nullptr);
}

Widget* BaseGuiLayer::getRegisteredWidgetByName(const std::string& name) const {
    const auto found = std::ranges::find_if(widgets_, [&](const auto& widget) { return widget && widget->getName() == name; });
    return found == widgets_.end() ? nullptr : found->get();
}

void BaseGuiLayer::createTouchLockOverlay() {
    if (touchLockOverlay_) return;
    const auto overlay = engine::Layout::create();
    overlay->setAnchorPoint({0.5f, 0.5f});
    overlay->setPosition(getContentSize().toVec() / 2);
    overlay->setContentSize(BGameManager::getInstance()->getConfiguration()->getGLViewDesignSize());
    overlay->setTouchEnabled(true);
    addChild(overlay, INT_MAX, "touch_lock");
    touchLockOverlay_ = overlay.get();
}

void BaseGuiLayer::clearTouchLockOverlay() {
    if (engine::Node* overlay = std::exchange(touchLockOverlay_, nullptr).get()) overlay->removeFromParent(false);
}

// --- Requests

void BaseGuiLayer::closeThisWindow(const BValue& params) {
    if (notifier_) notifier_->notifyCloseWindow(id_, params);
}

void BaseGuiLayer::closeWindow(const std::string& id, const BValue&) {
    if (notifier_) notifier_->notifyCloseWindow(id, {});
}

void BaseGuiLayer::closeOverWindowsTogether(const std::string& id, const BValue& params) {
    if (notifier_) notifier_->notifyCloseAllOverWindowsTogether(params, id);
}

void BaseGuiLayer::closeOverWindowsByCascad(const std::string& id, const BValue& params) {
    if (notifier_) notifier_->notifyCloseOverWindowsByCascad(params, id);
}

void BaseGuiLayer::openWindow(const std::string& id, const BValue& params) {
    if (notifier_) notifier_->notifyOpenWindow(id, params);
}

void BaseGuiLayer::openWndWithCloseOverWindowsTogether(const std::string& id, const BValue& params, const std::string& belowID) {
    if (notifier_) notifier_->notifyOpenWndWithCloseOverWindowsTogether(id, params, belowID);
}

void BaseGuiLayer::openWndWithCloseWindowsTogetherAction(const std::vector<std::string>& closeIDs, const std::string& id, const BValue& params) {
    if (notifier_) notifier_->notifyOpenWndWithCloseWindowsTogetherAction(closeIDs, id, params);
}

void BaseGuiLayer::openWndsSimultaneouslyWithCloseTogetherAction(const std::vector<std::string>& closeIDs, const BValue::Map& windows) {
    if (notifier_) notifier_->notifyOpenWndsSimultaneouslyWithCloseTogetherAction(closeIDs, windows);
}

void BaseGuiLayer::openWindowsSimultaneously(const BValue::Map& windows) {
    if (notifier_) notifier_->notifyOpenWindowsSimultaneously(windows);
}

void BaseGuiLayer::openQuestionWindow(eQuestionDialogView view, const BValue& params) {
    if (notifier_) notifier_->notifyOpenQuestionDialog(this, view, params);
}

bool BaseGuiLayer::isWindowOpen(const std::string& id) const { return notifier_ && notifier_->isHasOpenWindow(id); }
