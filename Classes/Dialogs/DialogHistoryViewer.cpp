#include "Classes/Dialogs/DialogHistoryViewer.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogPortrait.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/Tapping.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

using engine::Label;
using engine::Node;

namespace {

const SessionView<DialogHistoryViewer> historyViewer{ViewKey::RootCustomID, "DIALOG_HISTORY_VIEWER"};

constexpr double fadeSeconds = 0.2;
constexpr float closeButtonMargin = 0.03f; // of the screen's height

sBGDNodeInfo* speechPanelInfo() {
    const std::string view = "DLG_HISTORY_VIEWER";
    return BGameManager::getInstance()->getBGDManager()->getNodeInfo({view, "background", "scroll_content", "scroll_panel"}, "speech_panel",
                                                                     ViewsLoader::getInstance().getUIViewSkin(view));
}

Label* labelOf(const Node& panel, const std::string& name) { return dynamic_cast<Label*>(panel.getChildByName(name)); }

void lower(Node* node, float by) {
    if (node) node->setPositionY(node->getPositionY() - by);
}

void grow(Node* node, engine::Vec2 by) {
    if (node) node->setContentSize(engine::Size(node->getContentSize().toVec() + by));
}

} // namespace

DialogHistoryViewer::~DialogHistoryViewer() {
    DialogHistory::getInstance().removeListener(this);
    if (list_) list_->setListener(nullptr);
}

// --- The view

void DialogHistoryViewer::onNodeSetup() {
    UIAdaptiveView::onNodeSetup();
    DialogHistory::getInstance().addListener(this);
    initCustomWidgets();
    initScrollPanelNodes();
    stretchScrollContentToDefaultPosition();
    initScrollViewContent();
    setClosed();
}

Node* DialogHistoryViewer::getContentPart(const std::string& name) { return NodeHelper::getChild("background|scroll_content|" + name, this); }

void DialogHistoryViewer::initCustomWidgets() {
    slider_ = dynamic_cast<SliderWithMoveLimiter*>(getContentPart("slider"));
    list_ = dynamic_cast<VerticalContentReplacementScrollview*>(getContentPart("scroll_panel"));
    if (!list_) return;
    defaultContentY_ = list_->getPositionY();
    list_->setScrollBarEnabled(false);
    list_->setListener(this);
    list_->setSlider(slider_.get());
    if (slider_) slider_->setScrollView(list_.get());

    // The list gets a finger only once it is clear that it isn't a tap.
    list_->setTouchEnabled(false);
    const auto touches = engine::TouchListener::create();
    touches->onBegan = [this](engine::Touch&, engine::Event&) {
        swipeActive_ = false;
        return state_ == DHVS_OPENED;
    };
    touches->onMoved = [this](engine::Touch& touch, engine::Event& event) { onScrollViewTouchMoved(touch, event); };
    touches->onEnded = touches->onCancelled = [this](engine::Touch& touch, engine::Event& event) { onScrollViewTouchEnded(touch, event); };
    engine::Stage::get().events().add(touches, *list_);
}

void DialogHistoryViewer::initScrollPanelNodes() {
    const sBGDNodeInfo* info = speechPanelInfo();
    if (info) measuringPanel_ = SceneHelper::createNodeWithInfo(*info, this);
    if (!measuringPanel_) return;
    measuringPanel_->setVisible(false);
    entry_.size = measuringPanel_->getContentSize();
    const Label *text = labelOf(*measuringPanel_, "lbl_speech"), *name = labelOf(*measuringPanel_, "lbl_char_name");
    if (text && name) {
        entry_.textX = text->getPositionX();
        entry_.nameGap = name->getBoundingBox().minY() - text->getBoundingBox().maxY();
    }
    if (const Node* portrait = measuringPanel_->getChildByName("avatar_box")) {
        entry_.portraitSize = portrait->getContentSize();
        entry_.portraitPosition = portrait->getPosition();
        entry_.portraitAnchor = portrait->getAnchorPoint();
    }
}

void DialogHistoryViewer::adjustHistoryViewHeight() {
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    const Node* energy = hud ? hud->getEnergyBtnNode() : nullptr;
    Node* closeButton = NodeHelper::getChild("background|btn_close", this);
    const float overlap = energy && closeButton ? closeButton->getBoundingBox().maxY() - energy->getBoundingBox().minY() : 0;
    if (overlap <= 0) return;

    const float shift = overlap + closeButtonMargin * BGameManager::getInstance()->getConfiguration()->getGLViewDesignSize().height;
    Node* back = getContentPart("background");
    lower(closeButton, shift);
    lower(getContentPart("gradient_top"), shift);
    grow(back, {0, -shift});
    grow(list_.get(), {0, -shift});
    grow(slider_.get(), {-shift, 0}); // it lies on its side
    if (slider_ && back) slider_->setPositionY(back->getBoundingBox().midY());
    jumpToNewest();
}

void DialogHistoryViewer::stretchScrollContentToYPosition(float y) {
    const float gain = list_ ? list_->getParent()->getNodeToParentTransform().apply(list_->getBoundingBox().origin).y - y : 0;
    lower(list_.get(), gain);
    grow(list_.get(), {0, gain});
    grow(slider_.get(), {gain, 0});
    if (list_ && slider_) slider_->setPositionY(list_->getPositionY() + list_->getContentSize().height / 2);
    jumpToNewest();

    Node* back = getContentPart("background");
    if (!back) return;
    lower(back, gain);
    grow(back, {0, gain});
    if (Node* shade = getContentPart("gradient_bottom")) shade->setPositionY(back->getPositionY());
    if (Node* shade = getContentPart("gradient_top")) shade->setPositionY(back->getPositionY() + back->getContentSize().height);
}

void DialogHistoryViewer::moveSlider(float contentHeight, float viewHeight, float y) {
    if (slider_) slider_->setOffsetPercent(std::trunc(VerticalContentReplacementScrollview::getSliderPercent(contentHeight, viewHeight, y)));
}

// The slider too, where the list is there already.
void DialogHistoryViewer::jumpToNewest() {
    if (!list_) return;
    list_->jumpToBottom();
    moveSlider(list_->getInnerContainerSize().height, list_->getContentSize().height, list_->getInnerContainerPosition().y);
}

// --- Opening and closing

void DialogHistoryViewer::open() {
    if (state_ == DHVS_CLOSED || state_ == DHVS_CLOSING) switchViewerState(DHVS_OPENING);
}

void DialogHistoryViewer::close() {
    if (state_ == DHVS_OPENING || state_ == DHVS_OPENED) switchViewerState(DHVS_CLOSING);
}

bool DialogHistoryViewer::handleBackButtonReleaseEvent() {
    close();
    return true;
}

void DialogHistoryViewer::switchViewerState(eDialogHistoryViewerState state) {
    if (!list_ || !slider_) return;
    state_ = state;
    getChildByName("background")->setVisible(state != DHVS_CLOSED);
    if (state == DHVS_OPENING) KeyboardManager::getInstance().addHandlerToChain(this);
    else if (state != DHVS_OPENED) KeyboardManager::getInstance().delHandlerFromChain(this);

    // The end of a fade that was overtaken must not come after all.
    stopAllActions();
    const auto fadeInto = [this](uint8_t opacity, eDialogHistoryViewerState next) {
        runAction(engine::sequence(engine::fadeTo(fadeSeconds, opacity), engine::call([this, next] { switchViewerState(next); })));
    };
    if (state == DHVS_OPENING) fadeInto(255, DHVS_OPENED);
    if (state == DHVS_CLOSING) fadeInto(0, DHVS_CLOSED);
    if (state == DHVS_CLOSED) setOpacity(0);

    if (pendingSpeeches_ > 0 && state != DHVS_CLOSING) initScrollViewContent();
    if (state == DHVS_OPENING) jumpToNewest();
    if (Node* word = getContentPart("lbl_empty")) word->setVisible(DialogHistory::getInstance().getViewedSpeechesCount() == 0);
    if (listener_) listener_->onViewerSwitchedState(state);
}

void DialogHistoryViewer::onScrollViewTouchMoved(engine::Touch& touch, engine::Event& event) {
    const float shortestSwipe = DataManager::getInstance().getGameMainInfo().dialogHistoryMinSwipeDistance;
    if (!swipeActive_ && !tapping::isTap(touch) && touch.start.distance(touch.location) > shortestSwipe) { // a tap closes the history
        list_->onTouchBegan(touch, event);
        swipeActive_ = true;
    }
    if (swipeActive_) list_->onTouchMoved(touch, event);
}

void DialogHistoryViewer::onScrollViewTouchEnded(engine::Touch& touch, engine::Event& event) {
    if (swipeActive_) list_->onTouchEnded(touch, event);
    else close();
}

// --- The entries

void DialogHistoryViewer::initScrollViewContent() {
    pendingSpeeches_ = 0;
    if (!list_ || !measuringPanel_) return;
    const DialogHistory& history = DialogHistory::getInstance();
    std::vector<float> heights;
    for (int number = history.getViewedSpeechesCount() - 1; number >= 0; --number)
        heights.push_back(calculateSpeechPanelHeight(history.getViewedSpeechInfo(number)->speech.text));
    list_->clearContent(true);
    list_->setupScrollWithPanelHeights(heights);
    jumpToNewest();
}

void DialogHistoryViewer::onSpeechPushedToViewedSpeeches(const sDialogHistorySpeechInfo& entry) {
    if (state_ == DHVS_CLOSED) return addNewSpeechToScrollPanel(entry.speech);
    ++pendingSpeeches_;
    close();
}

void DialogHistoryViewer::addNewSpeechToScrollPanel(const sDialogSpeechInfo& speech) {
    if (!list_ || !measuringPanel_) return;
    if (list_->getPanelCount() >= DialogHistory::getInstance().getViewedSpeechesCount()) list_->deletePanelTop();
    list_->insertPanelBottom(calculateSpeechPanelHeight(speech.text));
    jumpToNewest();
    list_->updateAllVisibleContent();
}

float DialogHistoryViewer::calculateSpeechPanelHeight(const std::string& text) const {
    Label* label = labelOf(*measuringPanel_, "lbl_speech");
    if (!label) return 0;
    label->setString(text);
    return std::max(entry_.size.height, label->getBoundingBox().size.height + label->getPositionY());
}

void DialogHistoryViewer::onPanelNodeSetup(Node* panel, int index, float height) {
    if (sBGDNodeInfo* info = panel->getName() == "speech_panel" ? nullptr : speechPanelInfo())
        BGameManager::getInstance()->getBGDManager()->getFactory()->setupNodeInstanceFromInfo(panel, *info, "");
    const int below = list_->getPanelCount() - 1 - index;
    if (const sDialogHistorySpeechInfo* entry = DialogHistory::getInstance().getViewedSpeechInfo(below + pendingSpeeches_))
        fillPanelNodeInfo(*panel, entry->speech, height);
    if (Node* separator = panel->getChildByName("dialogue_edge")) separator->setVisible(below > 0);
}

// Name and text stand as one block beside the portrait.
void DialogHistoryViewer::fillPanelNodeInfo(Node& panel, const sDialogSpeechInfo& speech, float height) const {
    if (Node* holder = panel.getChildByName("avatar_box")) setupCharAvatar(*holder, speech);
    Label *text = labelOf(panel, "lbl_speech"), *name = labelOf(panel, "lbl_char_name");
    if (!text || !name) return;
    text->setString(speech.text);
    name->setString(dialogPortrait::speakerName(speech));

    const float textHeight = text->getBoundingBox().size.height, block = textHeight + entry_.nameGap + name->getBoundingBox().size.height;
    float bottom = entry_.portraitPosition.y - block / 2;
    if (bottom < 0) bottom += (height - entry_.size.height) / 2; // into the room that a long text makes
    const float x = speech.isOnRight() ? 0 : entry_.textX;
    text->setPosition({x, bottom + textHeight / 2});
    name->setPosition({x, bottom + textHeight + entry_.nameGap});
}

void DialogHistoryViewer::setupCharAvatar(Node& holder, const sDialogSpeechInfo& speech) const {
    holder.removeAllChildren();
    holder.setContentSize(entry_.portraitSize);
    float anchorY = entry_.portraitAnchor.y;
    if (engine::Sprite* picture = dialogPortrait::showFromView(holder, speech)) {
        picture->setAnchorPoint({0.5f, 0.5f});
        anchorY = 0;
    } else if (const sCharacterAvatarInfo* character = dialogPortrait::findSpeaker(speech)) {
        dialogPortrait::showFromRecord(holder, *character, speech);
    }

    // As high as the view wants it, around the middle of its place.
    const engine::Size size = holder.getContentSize();
    holder.setScale(size.height > 0 ? entry_.portraitSize.height / size.height : 1);
    const float overhang = (size.width * holder.getScale() - entry_.portraitSize.width) / 2;
    holder.setAnchorPoint({speech.isOnRight() ? 1.0f : 0.0f, anchorY});
    holder.setPosition({speech.isOnRight() ? entry_.size.width + overhang : -overhang, entry_.portraitPosition.y});
}
