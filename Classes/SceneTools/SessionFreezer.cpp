#include "Classes/SceneTools/SessionFreezer.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionSnapshot.h"
#include "Classes/SceneTools/Tapping.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleGraphs.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Text.h"
#include "engine/ui/Layout.h"

using engine::Node;
using engine::RefPtr;

namespace {

constexpr int circleTag = 0, thawTag = 1;
constexpr int blurFrames = 30;
constexpr float thawTime = 0.35f, earlyThaw = 1; // it is over so long before its time is
constexpr float circleSpeed = 200;
constexpr std::string_view circlePrefix = "img_circle_";

const sGameMainInfo& freezeTuning() { return DataManager::getInstance().getGameMainInfo(); }

float freezingTime() {
    return MemoriesManager::getInstance().isCurrentlyInMemoriesHO() ? freezeTuning().hoMemFreezeFreezingTime : freezeTuning().hoFreezeFreezingTime;
}

// Whoever does that wants to be rid of it.
bool isTextBeingTapped() {
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    const auto* text = dynamic_cast<const BlackBarNode*>(hud ? hud->getGuiElement(MGE_BLACK_BAR) : nullptr);
    return text && text->isBeingTapped();
}

const SessionView<SessionFreezer> freezerView{ViewKey::ViewID, "FREEZE_CURTAIN"};

} // namespace

SessionFreezer::SessionFreezer() : circleTime_(0.75f * freezingTime()), blur_(std::make_unique<SessionSnapshot>(*this)) {}

SessionFreezer::~SessionFreezer() {
    if (!registrar_) return;
    registrar_->setTouchCallback(nullptr);
    registrar_->removeFromParent();
}

void SessionFreezer::setupSession(GameSession* session) {
    session_ = session;
    setVisible(false);
    if (!registrar_) {
        registrar_ = engine::Layout::create();
        registrar_->setName("mistouch_registrar");
        registrar_->setAnchorPoint({0.5f, 0.5f});
        registrar_->setTouchEnabled(false);
        registrar_->setSwallowingTouches(false);
        registrar_->setTouchCallback([this](engine::Widget& widget, engine::TouchPhase phase) {
            const bool isTap = widget.getTouchBeganPosition().distance(widget.getTouchEndPosition()) <= tapping::longestRoll();
            if (phase == engine::TouchPhase::Ended && isTap) receiveMistouch(); // a finger may also carry the light along
        });
        placeTouchRegistrarOnNode(session);
    }
    if (!lockLayer_) lockLayer_ = NodeHelper::getChild<engine::Layout>("lock_layer", this);
    scheduleUpdate();
}

// --- Counting

void SessionFreezer::placeTouchRegistrarOnNode(Node* node) {
    if (!node || !registrar_) return;
    const bool onSession = node == session_;
    registrar_->setContentSize(onSession ? SceneHelper::getScreenSize() / SceneHelper::getContentScaleFactor() : node->getContentSize());
    registrar_->setPosition(node->getContentSize().toVec() / 2);
    registrar_->setLocalZ(onSession ? -20 : 0);
    BCommonHelper::changeParentNode(registrar_.get(), node);
}

void SessionFreezer::setTouchRegistrarEnabled(bool enabled) {
    if (registrar_) registrar_->setTouchEnabled(enabled);
}

void SessionFreezer::receiveMistouch() {
    if (state_ == State::Frozen || isTextBeingTapped()) return;
    if (state_ == State::Counting && std::ssize(mistouchAges_) + 1 >= freezeTuning().hoFreezeMaxMisclickingCount) return freezeScene();
    state_ = State::Counting;
    mistouchAges_.push_back(0);
}

void SessionFreezer::clearMissclickingCount() {
    if (state_ == State::Frozen) return;
    state_ = State::Idle;
    mistouchAges_.clear();
}

void SessionFreezer::update(float seconds) {
    if (state_ == State::Counting) {
        for (float& age : mistouchAges_) age += seconds;
        std::erase_if(mistouchAges_, [](float age) { return age >= freezeTuning().hoFreezeTimeForMisclicking; });
        if (mistouchAges_.empty()) state_ = State::Idle;
    }
    if (blurFramesLeft_ > 0 && --blurFramesLeft_ == 0) blur_->stop();
}

// --- Freezing

void SessionFreezer::freezeScene() {
    const RefPtr<Node> alive(this);
    state_ = State::Frozen;
    mistouchAges_.clear();
    listeners_.each([](auto& listener) { listener.onSessionFreeze(); });

    stopAllActionsByTag(thawTag);
    const float frozenTime = std::max(freezingTime() - thawTime - earlyThaw, 0.0f);
    runAction(engine::sequence(engine::delay(frozenTime), engine::call([this] { removeBlurSprite(); })))->setTag(thawTag);
    setVisible(true);
    lockTouch();
    pulseLights();
    startCirclesMoving();
    renderGameSessionToTexture();

    const SessionLogic* logic = session_ ? session_->getSessionLogic() : nullptr;
    const bool free = MemoriesManager::getInstance().isCurrentlyInMemories() && logic && logic->getSceneType() == ST_HIDDEN;
    if (!free) InventorySystem::getInstance().payForHoFreeze();
}

void SessionFreezer::renderGameSessionToTexture() {
    if (!session_) return;
    blur_->startBlurring(*session_);
    blurFramesLeft_ = blurFrames;
}

// The freeze ends by the clock, whether or not there is a picture to fade.
void SessionFreezer::removeBlurSprite() {
    blur_->fadeOut(thawTime);
    const auto thaw = engine::call([this] {
        blur_->clear();
        unlockTouch();
    });
    runAction(engine::sequence(engine::delay(thawTime), thaw))->setTag(thawTag);
}

void SessionFreezer::unfreezeScene() {
    state_ = State::Idle;
    stopCirclesMoving();
    setVisible(false);
    listeners_.each([](auto& listener) { listener.onSessionUnfreeze(); });
}

void SessionFreezer::lockTouch() {
    if (lockLayer_) lockLayer_->setSwallowingTouches(true);
}

void SessionFreezer::unlockTouch() {
    if (lockLayer_) lockLayer_->setSwallowingTouches(false);
    unfreezeScene();
}

void SessionFreezer::blurBack() {
    setVisible(true);
    pulseLights();
    looping_ = true;
    renderGameSessionToTexture();
}

void SessionFreezer::unBlurBack() {
    removeBlurSprite();
    looping_ = false;
    setVisible(false);
}

// --- The frost

void SessionFreezer::pulseLights() {
    Node *light = getChildByName("img_light"), *shadow = getChildByName("img_shadow");
    if (!light || !shadow) return;
    for (Node* picture : {light, shadow}) {
        picture->setOpacity(0);
        picture->runAction(engine::sequence(engine::fadeIn(0.2f * circleTime_), engine::delay(0.6f * circleTime_), engine::fadeOut(0.2f * circleTime_)));
    }
}

std::vector<Node*> SessionFreezer::circles() const {
    std::vector<Node*> found;
    for (const auto& child : getChildren())
        if (child->getName().find(circlePrefix) != std::string::npos) found.push_back(child.get());
    return found;
}

void SessionFreezer::startCirclesMoving() {
    for (Node* circle : circles()) initCircle(*circle);
}

void SessionFreezer::stopCirclesMoving() {
    for (Node* circle : circles()) returnCircleToStart(*circle);
}

// They set out in fives.
float SessionFreezer::getCircleStartTime(const std::string& name) {
    const int wave = engine::toInt(std::string_view(name).substr(circlePrefix.size())) / 5;
    return static_cast<float>(wave) * 0.2f;
}

void SessionFreezer::initCircle(Node& circle) {
    NModuleGraphs* graphs = BGDHelper::getModuleGraphs(this, false);
    const sGraphInfo* graph = graphs ? graphs->getGraphInfo(NodeHelper::idFromName(circle.getName())) : nullptr;
    if (!graph || graph->nodes.empty()) return;
    const CircleStart start = circleStarts_.try_emplace(circle.getName(), circle.getPosition(), circle.getScale(), circle.getOpacity()).first->second;

    engine::Sequence::Actions path;
    engine::Vec2 from = start.position;
    for (const auto& [key, point] : graph->nodes) path.push_back(engine::moveTo(point.pos.distance(std::exchange(from, point.pos)) / circleSpeed, point.pos));
    path.push_back(engine::callWithNode([this](Node& arrived) { returnCircleToStart(arrived); }));

    // A late one shines for a shorter time, so as to be out before the freeze is.
    const float wait = getCircleStartTime(circle.getName()), turn = 0.3f * circleTime_, hold = 0.4f * circleTime_;
    const float lateness = std::clamp(wait + circleTime_ - freezingTime(), 0.0f, hold);
    const auto light = engine::sequence(engine::fadeTo(turn, start.opacity), engine::delay(hold - lateness), engine::fadeOut(turn));
    const auto swell = engine::sequence(engine::scaleTo(turn, 1.5f * start.scale), engine::delay(hold), engine::scaleTo(turn, start.scale));
    circle.setVisible(true);
    circle.setOpacity(0);
    circle.runAction(engine::sequence(engine::delay(wait), engine::spawn(light, swell, engine::Sequence::create(path))))->setTag(circleTag);
}

void SessionFreezer::returnCircleToStart(Node& circle) {
    const auto start = circleStarts_.find(circle.getName());
    if (start == circleStarts_.end()) return;
    circle.stopAllActionsByTag(circleTag);
    circle.setVisible(false);
    circle.setOpacity(0);
    circle.setPosition(start->second.position);
    circle.setScale(start->second.scale);
    if (looping_) initCircle(circle);
}
