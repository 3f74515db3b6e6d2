#include "Classes/Gui/BaseWindow.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Text.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"

#include <algorithm>

using engine::Layout;
using engine::Node;
using engine::RefPtr;
using engine::Widget;

namespace {

bool isSquareSkin() { return GuiManager::getUISkinAdaptive() == "SQUARE"; }

// Null where the node is no container of languages, or lacks the player's.
sBGDNodeInfo* elementOfCurrentLanguage(sBGDNodeInfo& info) {
    if (info.customId != "LANGUAGE_CONTAINER") return nullptr;
    const BStringManager* strings = BGameManager::getInstance()->getStringManager();
    const std::string suffix = strings ? "_" + BStringManager::getLanguageCodeFromLanguageType(strings->getLanguageType()) : "";
    for (auto& [name, child] : info.children.nodes)
        if (child.customId == "LANG_CONTAINER_ELEMENT" && name.ends_with(suffix)) return &child;
    return nullptr;
}

template <class Fits> const sWindowWidgetInfo* findWidgetInfo(const sWindowInfo& window, Fits&& fits) {
    const auto found = std::ranges::find_if(window.widgets, fits);
    return found == window.widgets.end() ? nullptr : &*found;
}

} // namespace

BaseWindow::BaseWindow(const sWindowInfo& info) : BaseGuiLayer(info.id), info_(info) { setVisible(false); }

BaseWindow::~BaseWindow() = default;

float BaseWindow::getWindowScale() const { return isSquareSkin() ? info_.scale : 1; }

void BaseWindow::getStringVectorFromWndParams(const std::string& key, std::vector<std::string>& strings) const {
    const BValue& list = info_.params.at(key);
    if (!list.checkType(BValue::VECTOR)) return;
    for (const BValue& element : list.getValueVector())
        if (element.checkType(BValue::STRING)) strings.push_back(element.getString());
}

// --- Building

Layout* BaseWindow::getContainer() const { return static_cast<Layout*>(container_.get()); }
Layout* BaseWindow::getBlackout() const { return static_cast<Layout*>(blackout_.get()); }
Node* BaseWindow::getContent() const { return container_ && !container_->getChildren().empty() ? container_->getChildren().front().get() : nullptr; }

void BaseWindow::onSetupStartState() {
    setCascadeOpacity(true);
    setupWindowView();
}

void BaseWindow::setupWindowView() {
    if (container_) return;
    const auto container = Layout::create();
    container_ = container.get();
    buildContent(*container);
    restingScale_ = container->getScale();

    // Windows lie in the corner of something as wide as the game is drawn, which overhangs narrower screens.
    const engine::Size screen = engine::Stage::get().screen().getDesignSize();
    const bool overhangs = GameDirector::getInstance().getNearestScreenRatio() == GameDirector::SR_16X9 || isSquareSkin();
    const bool spansWideScreen = !overhangs && getContentSize().width >= screen.width;
    const engine::Vec2 middle = spansWideScreen ? getContentSize().toVec() / 2 : BCommonHelper::absolutePos({0.5f, 0.5f}, screen, overhangs);
    container->setAnchorPoint({0.5f, 0.5f});
    container->setPosition(restingPlace_ = middle);
    addChild(container, 2, "container");
    if (info_.showBlackout) buildBlackout(middle, screen);

    setCascadeOpacity(true);
    for (const auto& child : getChildren()) child->setCascadeOpacity(true);
    checkAndRegisterWidgets(this);
}

void BaseWindow::buildContent(Layout& container) {
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    BGDFactory* factory = views.getFactory();
    if (info_.nodePath.empty() || info_.coreViewID.empty() || !factory) return;
    if (isSquareSkin() && info_.useScale) container.setScale(info_.scale);

    const std::string skin = GuiManager::getUISkinAdaptive();
    Path parents = engine::split(info_.coreViewID + "/" + info_.nodePath, '/');
    const std::string name = std::move(parents.back());
    parents.pop_back();
    sBGDNodeInfo* description = views.getNodeInfo(parents, name, skin);
    if (!description) return;

    sBGDNodeInfo* translated = elementOfCurrentLanguage(*description);
    const auto build = [&] { return factory->createNode({info_.coreViewID}, translated ? *translated : *description, skin, &container); };
    // The nodes are the window's, not those of the HUD that may be being built around it.
    if (getNotifier()) getNotifier()->notifyLayerStartBuildNode(this);
    const auto content = translated ? factory->buildWithAll(build) : build();
    if (getNotifier()) getNotifier()->notifyLayerFinishBuildNode(this);
    if (!content) return;

    content->setAnchorPoint({0.5f, 0.5f});
    content->setPosition(content->getContentSize().toVec() / 2);
    content->setVisible(true);
    container.setContentSize(content->getContentSize());
}

void BaseWindow::buildBlackout(const engine::Vec2& position, const engine::Size& screen) {
    const auto blackout = Layout::create();
    blackout->setContentSize(screen * 2);
    blackout->setAnchorPoint({0.5f, 0.5f});
    blackout->setPosition(position);
    blackout->setOpacity(static_cast<uint8_t>(info_.blackoutOpacity));
    blackout->setBackground(Layout::Background::Solid);
    blackout->setPropagatingTouches(false);
    blackout->setTouchEnabled(true);
    registerWidget(blackout.get());
    addChild(blackout, 0, "blackout");
    blackout_ = blackout.get();
}

Layout* BaseWindow::addShadow() {
    constexpr const char* name = "shadow_layout";
    if (getChildByName(name)) return nullptr;
    const auto shadow = Layout::create();
    shadow->setContentSize(engine::Stage::get().screen().getDesignSize());
    shadow->setAnchorPoint({0.5f, 0.5f});
    shadow->setPosition(getContentSize().toVec() / 2);
    shadow->setBackground(Layout::Background::Solid);
    shadow->setBackgroundOpacity(200);
    addChild(shadow, -10, name);
    return shadow.get();
}

void BaseWindow::checkAndRegisterWidgets(Node* node) {
    if (!node) return;
    registerWidget(dynamic_cast<Widget*>(node));
    for (const auto& child : node->getChildren())
        if (!dynamic_cast<BaseGuiLayer*>(child.get())) checkAndRegisterWidgets(child.get());
}

void BaseWindow::removeAllChildren(bool cleanup) {
    container_ = blackout_ = nullptr;
    removeRegisteredWidgets();
    BaseGuiLayer::removeAllChildren(cleanup);
}

// --- Opening and closing

void BaseWindow::open(const BValue& params) {
    const RefPtr<Node> alive(this);
    state_ = WS_OPENING;
    onStartOpening(params);
    if (getNotifier()) getNotifier()->notifyOnWindowStartOpen(this);
    // Before the animation: one that ends at once may let the window be closed again right away.
    KeyboardManager::getInstance().addHandlerToChain(this);
    runOpenAction();
}

void BaseWindow::close(const BValue& params) {
    const RefPtr<Node> alive(this);
    state_ = WS_CLOSING;
    onStartClosing(params);
    if (getNotifier()) getNotifier()->notifyOnWindowStartClose(this);
    KeyboardManager::getInstance().delHandlerFromChain(this);
    runCloseAction();
}

void BaseWindow::openActionFinish() {
    const RefPtr<Node> alive(this);
    state_ = WS_OPENED;
    onFinishOpening();
    if (getNotifier()) getNotifier()->notifyOnWindowOpened(this);
}

void BaseWindow::closeActionFinish() {
    const RefPtr<Node> alive(this);
    setVisible(false);
    if (container_) { // it may have shrunk, slid or turned away, and be opened in another way
        container_->setScale(restingScale_);
        container_->setRotation(0);
        container_->setPosition(restingPlace_);
    }
    state_ = WS_CLOSED;
    onFinishClosing();
    if (getNotifier()) getNotifier()->notifyOnWindowClosed(this);
}

Node& BaseWindow::animatedNode() { return container_ ? *container_ : *this; }

RefPtr<engine::FiniteTimeAction> BaseWindow::createTrack(const std::string& name) {
    Node* target = container_ ? getContent() : this;
    const auto track = engine::refCast<engine::FiniteTimeAction>(BGameManager::getInstance()->getBGDManager()->createActionTrack(target, name));
    return track && track->getDuration() < engine::FiniteTimeAction::endless ? track : nullptr;
}

// The end is always timed on the window itself: content that is rebuilt meanwhile would take it along, and the queue would wait for ever.
void BaseWindow::runOpenAction() {
    Node& animated = animatedNode();
    animated.setOpacity(255);
    animated.setVisible(true);
    setOpacity(255);
    setVisible(true);

    double seconds = info_.openTime;
    switch (info_.openAnimationType) {
    case WAT_BGD_ANIM: {
        const auto track = createTrack(info_.openAnimation);
        if (!track) {
            if (blackout_) blackout_->setOpacity(static_cast<uint8_t>(info_.blackoutOpacity));
            return openActionFinish();
        }
        seconds = track->getDuration();
        animated.runAction(track);
        break;
    }
    case WAT_SCALE:
        animated.setScale(0);
        animated.runAction(engine::scaleTo(seconds, 1));
        break;
    case WAT_FADE:
        if (container_ || getScale() == 0) animated.setScale(1);
        setOpacity(0);
        runAction(engine::fadeIn(seconds));
        break;
    }
    if (blackout_) {
        blackout_->setOpacity(0);
        blackout_->runAction(engine::fadeTo(seconds, static_cast<uint8_t>(info_.blackoutOpacity)));
    }
    runAction(engine::sequence(engine::delay(seconds), engine::call([this] { openActionFinish(); })));
}

void BaseWindow::runCloseAction() {
    Node& animated = animatedNode();
    double seconds = info_.closeTime;
    switch (info_.closeAnimationType) {
    case WAT_BGD_ANIM: {
        const auto track = createTrack(info_.closeAnimation);
        if (!track) {
            if (blackout_) blackout_->setOpacity(0);
            setOpacity(0);
            return closeActionFinish();
        }
        seconds = track->getDuration();
        animated.runAction(track);
        break;
    }
    case WAT_SCALE: {
        constexpr double lingering = 0.1; // the blackout outlasts the content
        animated.runAction(engine::scaleTo(std::max(0.0, seconds - lingering), 0));
        break;
    }
    case WAT_FADE:
        setOpacity(255);
        runAction(engine::fadeOut(seconds));
        if (!container_) break;
        container_->setOpacity(255);
        container_->setScale(1);
        container_->runAction(engine::fadeOut(seconds));
        break;
    }
    if (blackout_) {
        blackout_->setOpacity(static_cast<uint8_t>(info_.blackoutOpacity));
        blackout_->runAction(engine::fadeOut(seconds));
    }
    runAction(engine::sequence(engine::delay(seconds), engine::call([this] { closeActionFinish(); })));
}

// --- Widgets and the back key

bool BaseWindow::handleBackButtonReleaseEvent() {
    closeThisWindow();
    return true;
}

void BaseWindow::onWidgetClickUp(Widget* widget) {
    if (widget && widget->getName() == "blackout") onBlackoutTouched();
    playWidgetReleaseSound(widget);
    runWidgetDefaultAction(widget);
}

void BaseWindow::playWidgetPressSound(Widget* widget) {
    if (!widget) return;
    const auto* entry = findWidgetInfo(info_, [&](const auto& e) { return e.name == widget->getName() || checkNodePath(widget, e.widgetPath); });
    if (entry && !entry->pressSound.empty()) playSpecSound(SSG_GUI, entry->pressSound);
}

void BaseWindow::playWidgetReleaseSound(Widget* widget) {
    const auto* entry = findWidgetInfo(info_, [&](const auto& e) { return checkNodePath(widget, e.widgetPath); });
    if (entry && !entry->releaseSound.empty()) playSpecSound(SSG_GUI, entry->releaseSound);
}

void BaseWindow::runWidgetDefaultAction(Widget* widget) {
    if (!widget) return;
    const auto* entry = findWidgetInfo(info_, [&](const auto& e) { return e.name == widget->getName(); });
    if (entry && entry->commonAction == WWA_CLOSE) closeThisWindow();
}

bool BaseWindow::checkNodePath(const Node* node, std::string_view path) const {
    if (!node || !node->getParent()) return false;
    if (node->getParent() == this) return node->getName() == path;
    const size_t slash = path.rfind('/');
    return slash != path.npos && node->getName() == path.substr(slash + 1) && checkNodePath(node->getParent(), path.substr(0, slash));
}
