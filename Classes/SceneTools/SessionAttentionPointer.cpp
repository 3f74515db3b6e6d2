#include "Classes/SceneTools/SessionAttentionPointer.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Story/StoryLine.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"

using engine::Node;
using engine::RefPtr;
using engine::Vec2;

namespace {

constexpr float attentionZoomTime = 1.3f;
const std::string attentionLock = "ATTENTION_POINTER";

// The end of anything else would be waited for for ever.
bool canBePlayed(const sStoryAction& action) {
    const DataManager& data = DataManager::getInstance();
    switch (action.type) {
    case SAT_BLACK_BAR_TEXT: return !action.id.empty();
    case SAT_PHOTO: return data.getPhoneCameraTemplateInfo(action.id);
    case SAT_DIALOG: return data.getDialogInfo(action.id);
    case SAT_UNKNOWN: break;
    }
    return false;
}

} // namespace

RefPtr<SessionAttentionPointer> SessionAttentionPointer::create(GameSession* session) {
    const auto pointer = engine::make<SessionAttentionPointer>();
    pointer->setGameSession(session);
    return pointer;
}

SessionAttentionPointer::~SessionAttentionPointer() {
    if (dialogs_) dialogs_->removeDialogElementsContainerListener(this);
    if (!hud()) return;
    hud()->delMainGuiListener(this);
    if (current_) hud()->unlockGuiElements();
}

IMainSessionGui* SessionAttentionPointer::hud() const { return dynamic_cast<IMainSessionGui*>(hud_.get()); }

std::string SessionAttentionPointer::getShowedKey(const std::string& name) const {
    return session_->getSessionLogic()->getSessionSaveKey() + "|" + name + "@SHOWED";
}

bool SessionAttentionPointer::isAttentionPointShowed(const std::string& name) const {
    return PlayerProfile::getInstance().getBoolFromTag("SESSION", getShowedKey(name), false);
}

void SessionAttentionPointer::setAttentionPointShowed(const std::string& name) const {
    PlayerProfile::getInstance().setBoolToTag("SESSION", getShowedKey(name), true);
}

bool SessionAttentionPointer::isStoryActionEnded(const sStoryAction& action) {
    return action.type != SAT_UNKNOWN && StoryLine::getInstance().isPointReached((action.type == SAT_PHOTO ? "CAMERA@" : "") + action.id + "@END");
}

// --- Waiting

void SessionAttentionPointer::setupAttentionPoints(const std::vector<sSceneAttentionPoint>& points) {
    if (!session_) return;
    const engine::Size& size = session_->getContentSize();
    for (const sSceneAttentionPoint& point : points) {
        if (isAttentionPointShowed(point.id)) continue;
        sAttentionPointData& data = pending_.emplace_back();
        data.name = point.id;
        data.nodeToScroll = point.nodeToScroll;
        data.actions.assign(std::ranges::find_if_not(point.actions, isStoryActionEnded), point.actions.end());
        data.condition.setConditionsChecker(&StoryLine::getInstance());
        data.condition.setupCheckedExpression(point.startCondition);
        data.zoomPoint = {size.width * std::clamp(point.relativePos.x, 0.0f, 1.0f), size.height * std::clamp(point.relativePos.y, 0.0f, 1.0f)};
        data.delay = point.delay;
        if (point.zoomScaleFactor > 0) data.zoomScale = point.zoomScaleFactor;
    }

    IMainSessionGui* gui = GuiManager::getInstance().getMainGui();
    if (pending_.empty() || !gui) return;
    hud_ = dynamic_cast<Node*>(gui);
    gui->addMainGuiListener(this);
    dialogs_ = gui->getDialogElementsContainer();
    if (dialogs_) dialogs_->addDialogElementsContainerListener(this);
    StoryLine::getInstance().addStoryLineListener(this);
}

void SessionAttentionPointer::onStoryPointReached(const std::string&) {
    if (hudReady_) checkAttentionPointsCondition();
}

void SessionAttentionPointer::onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState) {
    hudReady_ = current == MGVS_LOCATION;
    if (hudReady_) checkAttentionPointsCondition();
}

void SessionAttentionPointer::checkAttentionPointsCondition() {
    // While the HUD switches the point stays pending: the end of the switch asks again.
    if (current_ || !session_ || !hud() || hud()->isMainGuiSwitchingViewState()) return;
    const auto due = std::ranges::find_if(pending_, [](const sAttentionPointData& point) { return point.condition.isReached(); });
    if (due == pending_.end()) return;
    current_ = std::move(*due);
    pending_.erase(due);
    startPayAttentionToPoint();
}

// --- Going there

void SessionAttentionPointer::startPayAttentionToPoint() {
    stage_ = Stage::Scrolling;
    hud()->cancelInventoryItemDragging();
    hud()->lockGuiElements();
    lockMainGui();

    SessionParallaxerNode* parallaxer = session_->getSessionParallaxer();
    if (parallaxer) parallaxer->addLock(attentionLock);
    Node* node = current_->nodeToScroll.empty() ? nullptr : session_->getChildByName(current_->nodeToScroll);
    if (node && parallaxer) runScrollToNode(*node);
    else runZoomIn(true);
    if (listener_) listener_->onSessionAttentionPointerStarted();
}

void SessionAttentionPointer::runScrollToNode(Node& node) {
    SessionParallaxerNode& parallaxer = *session_->getSessionParallaxer();
    const auto mark = NodeHelper::getGraphPoint(&node, "ATTENTION_POINT");
    const Vec2 target = mark ? node.getNodeToParentTransform().apply(*mark) : node.getPosition();
    const engine::Rect visible = parallaxer.getSessionVisibleRect();
    if (visible.contains(target)) return runZoomIn(true);
    parallaxer.sessionParallaxMoveWithDelta((target.x > visible.maxX() ? visible.maxX() : visible.minX()) - target.x);
}

void SessionAttentionPointer::onParallaxerFinishedMove() {
    if (current_ && stage_ == Stage::Scrolling) runZoomIn(false);
}

void SessionAttentionPointer::runZoomIn(bool withDelay) {
    stage_ = Stage::ZoomingIn;
    const Vec2 center = session_->convertToWorldSpace(session_->getContentSize().toVec() / 2);
    // The point stays where it is on the screen.
    zoomMove_ = (session_->convertToWorldSpace(current_->zoomPoint) - center) * (1 - current_->zoomScale);
    zoomAmount_ = Vec2(session_->getScaleX(), session_->getScaleY()) * (current_->zoomScale - 1);
    runZoom(withDelay ? current_->delay : 0, zoomMove_, zoomAmount_, &SessionAttentionPointer::onAttentionZoomInEnded);
}

// By amounts, for a close-up that opens meanwhile leans the same node.
void SessionAttentionPointer::runZoom(float delay, const Vec2& move, const Vec2& amount, void (SessionAttentionPointer::*then)()) {
    const auto zoom = engine::spawn(engine::moveBy(attentionZoomTime, move),
                                    engine::ChangeBy::create(engine::Property::scale, attentionZoomTime, {amount.x, amount.y}));
    const auto arrive = engine::call([pointer = engine::WeakPtr(this), then] {
        if (const RefPtr<SessionAttentionPointer> alive = pointer.get()) (*alive.*then)();
    });
    session_->runAction(engine::sequence(engine::delay(delay), engine::eased({engine::Ease::PowerInOut, 3}, zoom), arrive));
}

// --- Being there

void SessionAttentionPointer::onAttentionZoomInEnded() {
    stage_ = Stage::Acting;
    unlockMainGui();
    runNextStoryAction();
}

void SessionAttentionPointer::runNextStoryAction() {
    auto& actions = current_->actions;
    for (; !actions.empty() && !canBePlayed(actions.front()); actions.pop_front())
        engine::logError("[SessionAttentionPointer] \"%s\" can't play \"%s\"", current_->name.c_str(), actions.front().id.c_str());
    if (actions.empty()) return runZoomOut();
    session_->handleStoryAction(sStoryAction(actions.front()));
}

void SessionAttentionPointer::onStoryActionEnded(const std::string& id) {
    if (!current_ || current_->actions.empty() || current_->actions.front().id != id) return;
    current_->actions.pop_front();
    // Somebody else may have played it while the camera was on its way.
    if (stage_ == Stage::Acting) runNextStoryAction();
}

// --- Coming back

void SessionAttentionPointer::runZoomOut() {
    stage_ = Stage::ZoomingOut;
    setAttentionPointShowed(current_->name);
    lockMainGui();
    runZoom(0, -zoomMove_, -zoomAmount_, &SessionAttentionPointer::onAttentionZoomOutEnded);
}

void SessionAttentionPointer::onAttentionZoomOutEnded() {
    unlockMainGui();
    if (hud()) hud()->unlockGuiElements();
    if (SessionParallaxerNode* parallaxer = session_->getSessionParallaxer()) parallaxer->delLock(attentionLock);
    current_.reset();
    if (listener_) listener_->onSessionAttentionPointerEnded();
}
