/*
 * Shows a window that explains a mini-game, built from a node description and a skin. create
 * supplies the description, and initWithInfo then builds the nodes, fills in the texts and places
 * the background. The close button and the shadow behind the window both lead to dismiss.
 */
#include "Classes/MiniGames/MGInfoWindow.h"

#include "Classes/Data/MinigameInfo.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/IGuiManagerNotifier.h"
#include "Classes/Gui/NodeHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "engine/text/Label.h"
#include "engine/ui/Layout.h"

using engine::Label;
using engine::Widget;

engine::RefPtr<MGInfoWindow> MGInfoWindow::create(const sWindowInfo& info, const sBGDNodeInfo& description) {
    const auto window = GuiClasses::construct<MGInfoWindow>(info);
    if (window) window->description_ = description;
    return window;
}

void MGInfoWindow::initWithInfo(const sMinigameInfo& info) {
    // Must come first, since it builds the children that the next two calls look up by name.
    setSkin(info.infoSkin);
    if (skin_ == "DEFAULT") setTextForDefaultSkin(info.infoHeaderID, info.infoDescriptionID);
    setBackgroundPosition(info.infoPosition);
}

void MGInfoWindow::setSkin(const std::string& skin) {
    skin_ = skin;
    applyCurrentSkin();
}

// Builds the content anew. The close button is deregistered while it still exists, before the
// children are removed. Without a notifier the window stays empty.
void MGInfoWindow::applyCurrentSkin() {
    deregisterButtonClose();
    removeAllChildren();
    if (!getNotifier()) return;
    BGDFactory& factory = *BGameManager::getInstance()->getBGDManager()->getFactory();
    getNotifier()->notifyLayerStartBuildNode(this);
    factory.buildWithAll([&] { factory.setupNodeInstanceFromInfo(this, description_, skin_); });
    getNotifier()->notifyLayerFinishBuildNode(this);
}

void MGInfoWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    if (getParent()) createShadowAndTouchUnderlay();
}

void MGInfoWindow::setTextForDefaultSkin(const std::string& headerID, const std::string& descriptionID) {
    auto* header = NodeHelper::getChild<Label>("background|lbl_header", this);
    auto* description = NodeHelper::getChild<Label>("background|lbl_description", this);
    if (!header || !description) return;
    const BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    header->setString(strings.getString(headerID));
    description->setString(strings.getString(descriptionID));
    // The layout has room for one line, so only further lines add height: four lines of 30 make
    // the panel 90 taller.
    adaptInfoWndByOffset(description->getLineHeight() * static_cast<float>(description->getLineCount() - 1));
}

void MGInfoWindow::adaptInfoWndByOffset(float offset) {
    auto* button = NodeHelper::getChild<Widget>("background|frame|btn_close", this);
    if (!button) return;
    Node* background = getChildByName("background");
    Node* frame = background->getChildByName("frame");
    for (Node* node : {background, frame}) node->setContentSize({node->getContentSize().width, node->getContentSize().height + offset});
    frame->setPositionY(frame->getContentSize().height / 2);
    // Raised by as much as the panel grew, which keeps their distance from its top edge.
    for (Node* node : {background->getChildByName("lbl_header"), background->getChildByName("lbl_description"), static_cast<Node*>(button)})
        node->setPositionY(node->getPositionY() + offset);
    closeButton_ = button;
    // Taken off before it is put on, so that the button isn't registered twice if it already was.
    deregisterWidget(button);
    registerWidget(button);
}

// With a window 800 wide, an x of 0.5 puts the background at 400.
void MGInfoWindow::setBackgroundPosition(const engine::Vec2& position) {
    Node* background = getChildByName("background");
    if (!background) return;
    if (position.x != 0) background->setPositionX(position.x * getContentSize().width);
    if (position.y != 0) background->setPositionY(position.y * getContentSize().height);
}

void MGInfoWindow::createShadowAndTouchUnderlay() {
    engine::Layout* shadow = addShadow();
    if (!shadow) return;
    shadow->setTouchEnabled(true);
    shadow->setTouchCallback([this](Widget&, engine::TouchPhase phase) {
        // Only the end of a touch closes the window, not its beginning.
        if (phase == engine::TouchPhase::Ended) dismiss();
    });
}

void MGInfoWindow::onWidgetClickUp(Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    if (widget->getName() == "btn_close") dismiss();
}

// closeButton_ is set only when the panel has been adapted to its text. Clearing it lets
// applyCurrentSkin and dismiss both call this without deregistering a button twice.
void MGInfoWindow::deregisterButtonClose() {
    if (closeButton_) deregisterWidget(static_cast<Widget*>(closeButton_.get()));
    closeButton_ = nullptr;
}

void MGInfoWindow::dismiss() {
    deregisterButtonClose();
    closeThisWindow();
}

const WindowClass<MGInfoWindow> mgInfoWindowClass{"WND_MG_INFO"};
