#include "Classes/Sessions/GameSession.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/SceneTools/SessionRandomGeneratorBase.h"
#include "Classes/SceneTools/SessionZoomerNode.h"
#include "Classes/Sessions/CharactersCreator.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/SessionSubstrate.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Layout.h"

#include <algorithm>
#include <climits>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::Rect;
using engine::RefPtr;
using engine::Size;
using engine::Vec2;

namespace {

constexpr int pauseDepth = 5;
constexpr float narrowScreenScale = 0.74963397f;

GameSession* currentSession = nullptr;

// The side is a point on the edge of the box, as fractions of it.
void placeBeside(Node* node, const Rect& box, const Vec2& side) {
    if (!node) return;
    node->setAnchorPoint(Vec2(1, 1) - side);
    node->setPosition(box.origin + Vec2(box.size.width * side.x, box.size.height * side.y));
}

constexpr Vec2 topSide{0.5f, 1}, bottomSide{0.5f, 0}, leftSide{0, 0.5f}, rightSide{1, 0.5f};

// Unlike std::clamp, also where the margins overlap.
float within(float value, float low, float high) { return value < low ? low : std::min(value, high); }

} // namespace

GameSession::GameSession() : GameContainer(static_cast<Node&>(*this)), AudioProvider(AudioManager::getInstance()) {}

GameSession::~GameSession() {
    if (currentSession == this) currentSession = nullptr;
    discardOpenedCloseup();
    cleanupSessionExtensions();
    dismantle();
}

bool GameSession::init() {
    if (!UIAdaptiveView::init()) return false;
    currentSession = this;
    createAndSetupTeleportsController();
    return true;
}

GameSession* GameSession::getCurrent() { return currentSession; }

bool GameSession::isSessionID(std::string_view customID) { return customID == "SCENE" || customID == "SCENE_HO" || customID == "SCENE_MG"; }

SessionLogic* GameSession::getSessionLogic() const { return dynamic_cast<SessionLogic*>(getContainerDelegate()); }

SessionSubstrate* GameSession::getSubstrate() const { return substrate_.get(); }

void GameSession::setSubstrate(SessionSubstrate* substrate) {
    substrate_ = substrate;
    applyTouchLock();
}

// --- Opening and closing

void GameSession::setup(const sSceneInfo* scene, const sSceneModeInfo* mode) {
    if (scene && mode) cacheCUNodes(*scene, *mode);
    if (mode) cacheCharactersAvatars(*mode);
    showEnabledTeleportCatchersName();
    const bool room = !scene || scene->type == ST_LOCATION;
    if (!room || screenSize().width - getContentSize().width > FLT_EPSILON) addBlackPatches();
}

// They hide what sticks out left and right of the scene.
void GameSession::addBlackPatches() {
    for (const Vec2& side : {leftSide, rightSide}) {
        const auto patch = engine::Layout::create();
        patch->setName("black_patch");
        patch->setContentSize(screenSize());
        patch->setBackground(engine::Layout::Background::Solid);
        placeBeside(patch.get(), {{}, getContentSize()}, side);
        addChild(patch, INT_MAX);
    }
}

void GameSession::onSceneOpen() {
    const RefPtr<Node> alive(this);
    GuiManager::getInstance().onGameSessionOpen(this);
    createAndSetupSessionVisualModifier();
    if (teleports_) {
        teleports_->setupStartState();
        teleports_->enablePlayHOSparksSound();
    }
    SessionLogic* logic = getSessionLogic();
    if (!logic) return;
    logic->open();

    if (const sSceneInfo* scene = logic->getSceneInfo(); scene && scene->type == ST_LOCATION) {
        reportArrival(*scene);
        if (const sSceneModeInfo* mode = logic->getSceneModeInfo()) {
            applySceneStoryPointAlignment(mode->storyPointAlignments);
            createAndSetupSessionAttentionPointer(mode->attentionPoints);
            createAndRunSessionRandomGenerators(*scene, *mode);
        }
    }
    logic->onSessionLogicSetupFinished();
}

void GameSession::reportArrival(const sSceneInfo& scene) const {
    const sSceneInfo* previous = DataManager::getInstance().getSceneInfo(profile().getPreviousLocationID());
    if (!previous || previous->type != ST_LOCATION || CollectiblesManager::getInstance().isExplorationModeOn()) return;
    MetricEventsManager::getInstance().reportEvent(eMetricType::LOCATION_TRANSITION_END,
                                                   {{"scene_id", scene.id}, {"transition_id", previous->id + "|" + scene.id}});
}

void GameSession::onSceneClosed(const std::string& nextSceneID) {
    const RefPtr<Node> alive(this);
    // First, so that what the script saves on leaving goes under the scene's own tag.
    discardOpenedCloseup();
    if (SessionLogic* logic = getSessionLogic()) logic->close(nextSceneID);
    cleanupSessionExtensions();
}

bool GameSession::isGameSceneIsReadyToOpenNewScene() { return GameDirector::getInstance().isGameSceneReadyToOpenNewScene(); }

// --- Save tags

void GameSession::pushSaveTag(const std::string& tag) {
    saveTags_.push_back(tag);
    applySaveTag();
    if (GameContainerDelegate* script = getContainerDelegate()) script->onSessionSaveTagPushed();
}

void GameSession::popSaveTag(const std::string& tag) {
    const auto pushed = std::find(saveTags_.rbegin(), saveTags_.rend(), tag);
    if (pushed == saveTags_.rend()) return;
    saveTags_.erase(std::next(pushed).base());
    applySaveTag();
}

void GameSession::applySaveTag() const {
    // The prefix belongs to the next scene once that is there.
    if (currentSession == this) profile().setSessionSavesPrefix(saveTags_.empty() ? std::string() : saveTags_.back());
}

// --- Pause and focus

void GameSession::pauseSession() {
    paused_ = true;
    setDialogPause(true);
    Children awake;
    const auto collect = [&](Node* node) {
        if (node->isActive()) awake.emplace_back(node);
    };
    for (GameContainer* container = getLastContainer(); container; container = container->getPrevContainer())
        SceneHelper::recursiveApplyFuncForNodes(container->getContainerNode(), collect, pauseDepth);
    for (const auto& node : awake) {
        node->update(0); // what was started in this frame shows its first pose
        node->pause();
        pausedNodes_.emplace_back(node);
    }
    pause();
    if (auto* proxy = getTutorialProxy()) proxy->onSessionPaused();
}

void GameSession::resumeSession() {
    paused_ = false;
    setDialogPause(false);
    for (const auto& node : std::exchange(pausedNodes_, {}))
        if (node) node->resume();
    resume();
    if (auto* proxy = getTutorialProxy()) proxy->onSessionResumed();
}

void GameSession::onBeforeLostFocus() {
    if (auto* proxy = getTutorialProxy()) proxy->onBeforeLostFocus();
}

void GameSession::onLostFocus() {
    if (auto* proxy = getTutorialProxy()) proxy->onLostFocus();
}

void GameSession::onGainFocus() {
    if (auto* proxy = getTutorialProxy()) proxy->onGainFocus();
}

void GameSession::onAfterGainFocus() {
    if (auto* proxy = getTutorialProxy()) proxy->onAfterGainFocus();
}

void GameSession::onReciveUniformEventFromTutorialProxy(const std::string& name, const BValue& value) {
    if (GameContainerDelegate* script = getContainerDelegate()) script->receiveUniformEventFromTutorialProxy(name, value);
}

void GameSession::handleStoryAction(const sStoryAction& action) {
    if (SessionLogic* logic = getSessionLogic()) logic->handleStoryAction(action);
}

// --- Items

bool GameSession::openInvItemCloseup(const std::string& item, const std::string&, const Vec2& from) {
    if (invCloseupOpened_) return false;
    invCloseupOpened_ = getLastContainer()->openInvItemCloseupInternal(item, from);
    return invCloseupOpened_;
}

void GameSession::onOpenInvItemCloseup(const std::string& item, const std::string& closeup, const Vec2& from) { openInvItemCloseup(item, closeup, from); }

void GameSession::onDropInvItem(const std::string& item, int dropKind, const std::vector<Vec2>& points) {
    const RefPtr<Node> alive(this);
    dropInvItem(item, points);
    if (!teleports_ || isCloseupOpened() || isTouchLockOverlayExist() || !getContainerDelegate()) return;
    if (QVSceneTeleport* teleport = teleports_->findTeleportUnderDropedItem(points))
        getContainerDelegate()->onSceneTeleportDisabledDropItem(item, dropKind, teleport);
}

// --- Places

void GameSession::clampWorldPositionToSessionBounds(Vec2& position) const {
    const Size size = getBoundingBox().size;
    const Vec2 local = convertToNodeSpace(position), low = convertToWorldSpace({}), high = convertToWorldSpace(size.toVec());
    if (local.x > size.width) position.x = high.x;
    if (local.x < 0) position.x = low.x;
    if (local.y > size.height) position.y = high.y;
    if (local.y < 0) position.y = low.y;
}

Vec2 GameSession::getOffsetForCU() const { return parallaxer_ ? middleOf(screenSize()) - getPosition() : Vec2(); }

Vec2 GameSession::onSetupCUStartPosition(const Vec2& position) { return zoomer_ && zoomer_->isSessionZoomed() ? middleOf(screenSize()) : position; }

Vec2 GameSession::onSetupMiniCUStartPosition(const Vec2& position) {
    const auto [width, height] = screenSize();
    float side = 0, top = 0, bottom = 0; // all in parts of the height
    if (const SessionLogic* logic = getSessionLogic()) {
        const sGameMainInfo& info = DataManager::getInstance().getGameMainInfo();
        const bool search = logic->getSceneType() == ST_HIDDEN;
        side = search ? info.miniCuHoHorizontalOffset : info.miniCuLcHorizontalOffset;
        if (search && GameDirector::getInstance().getAdaptiveScreenRatio()) {
            top = info.miniCuHoOffsetTop;
            bottom = info.miniCuHoOffsetBottom;
        }
    }
    return {within(position.x, side * height, width - side * height), within(position.y, bottom * height, height - top * height)};
}

void GameSession::applySceneStoryPointAlignment(const std::vector<sSceneStoryPointAlignment>& alignments) {
    const auto holding = std::ranges::find_if(alignments, [](const sSceneStoryPointAlignment& alignment) {
        return storyGoal(alignment.enableCondition).isReached() && !storyGoal(alignment.disableCondition).isReached();
    });
    if (holding != alignments.end() && parallaxer_) parallaxer_->alignSession(std::clamp(holding->percent, -1.0f, 1.0f));
}

void GameSession::applyCurrentSceneModeSPAlignment() {
    const SessionLogic* logic = getSessionLogic();
    const sSceneModeInfo* mode = logic && logic->getSceneType() == ST_LOCATION ? logic->getSceneModeInfo() : nullptr;
    if (mode) applySceneStoryPointAlignment(mode->storyPointAlignments);
}

// --- Narrow screens

bool GameSession::isSkipSceneBackground(std::string_view customID) {
    return customID != "BACKGROUND" || GameDirector::getInstance().getAdaptiveScreenRatio();
}

void GameSession::onNodeSetup() {
    if (getCustomID() != "SCENE" && !GameDirector::getInstance().getAdaptiveScreenRatio()) layOutForNarrowScreen();
    adaptChildren(this);
}

// A scene that doesn't pan is shown smaller, and further pictures fill what that leaves free.
void GameSession::layOutForNarrowScreen() {
    const Size design = configuration().getGameDesignSize();
    Node* full = nullptr;
    std::vector<Node*> partial;
    ById<Node*> pictures;
    for (const auto& child : getChildren()) {
        const std::string& id = child->getCustomID();
        if (!dynamic_cast<engine::Sprite*>(child.get()) || (id != "BACKGROUND" && !id.starts_with("EAR_"))) continue;
        pictures[id] = child.get();
        if (id != "BACKGROUND") continue;
        const Size size = child->getContentSize();
        if (design.width - size.width < 50 && design.height - size.height < 10) full = child.get();
        else partial.push_back(child.get());
    }

    if (full && partial.size() == 2) {
        if (full->getPositionY() < partial[0]->getPositionY()) std::swap(partial[0], partial[1]);
        placeBeside(partial[0], full->getBoundingBox(), bottomSide);
        placeBeside(partial[1], full->getBoundingBox(), topSide);
    } else if (pictures.size() >= 2) {
        const Rect box = pictures["BACKGROUND"] ? pictures["BACKGROUND"]->getBoundingBox() : Rect();
        placeBeside(pictures["EAR_TOP"], box, topSide);
        placeBeside(pictures["EAR_BOTTOM"], box, bottomSide);
        placeBeside(pictures["EAR_LEFT"], box, leftSide);
        placeBeside(pictures["EAR_RIGHT"], box, rightSide);
    }
    setScale(narrowScreenScale);
}
