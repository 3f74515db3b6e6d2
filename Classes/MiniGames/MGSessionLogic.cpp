/*
 * Runs the course of a mini-game around the script that derives from it. On opening, the "@END"
 * story point decides between handing over to onMGLogicOpened and covering the board of a game
 * already won. Winning goes through MGCompleteFinishCondition, which a confirmed and paid skip
 * calls too, and leaveMG returns to the previous scene; repeated calls of either do nothing. A
 * private HUD listener keeps the sequels of texts and curtains by ID until their events come.
 */
#include "Classes/MiniGames/MGSessionLogic.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/SceneTools/SceneCurtainListener.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"

#include <climits>
#include <utility>

using namespace sessions;

namespace {

InventorySystem& inventory() { return InventorySystem::getInstance(); }

} // namespace

// Listens for itself, so that a game may override these hooks as it likes.
class MGSessionLogic::HudWatch : public MainSessionGuiListener {
public:
    HudWatch() {
        if (hud()) hud()->addMainGuiListener(this);
    }
    ~HudWatch() override {
        if (hud()) hud()->delMainGuiListener(this);
    }

    void onBlackBarFinish(const std::string& textID) override { follow(afterText, textID); }
    void onSceneCurtainFadeInFinish(const std::string& curtainID) override { follow(behindCurtain, curtainID); }
    void onSceneCurtainFadeOutFinish(const std::string& curtainID) override { follow(afterCurtain, curtainID); }

    using Sequels = std::map<std::string, Sequel>;
    Sequels afterText, behindCurtain, afterCurtain;

private:
    static void follow(Sequels& sequels, const std::string& id) {
        // The entry is taken out before its sequel is called, so that it runs once, and the sequel
        // may wait for the same ID again without losing the new entry. An empty sequel is just
        // dropped.
        if (const auto awaited = sequels.extract(id); awaited && awaited.mapped()) awaited.mapped()();
    }
};

MGSessionLogic::MGSessionLogic() : hudWatch_(std::make_unique<HudWatch>()) {}
MGSessionLogic::~MGSessionLogic() = default;

void MGSessionLogic::say(Name textID, Sequel sequel, float seconds) {
    showIdleBBT(textID, seconds);
    if (sequel) hudWatch_->afterText[textID] = std::move(sequel);
}

void MGSessionLogic::runSceneCurtain(Name curtainID, Sequel covered, Sequel gone) {
    // Both are stored before the curtain starts, so that an event raised at once finds them. Empty
    // ones are stored too, which clears what an earlier run left under this ID.
    hudWatch_->behindCurtain[curtainID] = std::move(covered);
    hudWatch_->afterCurtain[curtainID] = std::move(gone);
    if (hud()) hud()->runSceneCurtain({.curtainID = curtainID, .fadeInTime = 0.375f, .holdTime = 0, .fadeOutTime = 0.375f});
}

// --- Opening

void MGSessionLogic::onSessionLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    SessionLogic::onSessionLogicOpened(sceneID, params, session);
    info_ = DataManager::getInstance().getMinigameInfo(sceneID);
    skipping_ = inventory().isMiniGameSkipPayed(sceneID);
    // complete_ changes with a win, while setUp_ keeps the answer from the opening. Both are
    // settled before onMGLogicOpened, where a game may ask for them.
    complete_ = after(sceneID + "@END");
    setUp_ = !complete_;
    reportOfScene(eMetricType::MINIGAME_START);
    if (setUp_) onMGLogicOpened(sceneID, params, session);
    else if (session) coverBoard(*session);
}

void MGSessionLogic::onMGLogicOpened(const std::string& sceneID, const BValue::Map&, GameSession*) { reportOnce(sceneID + "@START"); }

// No touch lock: that would hold the back key too.
void MGSessionLogic::coverBoard(Node& scene) {
    const auto cover = Node::create();
    scene.addChild(cover, INT_MAX, "won_cover");
    // Answering true swallows the touch, so it doesn't reach the board below.
    listenToTouches(cover.get(), {.began = [](Touch&) { return true; }});
}

void MGSessionLogic::onBtnMGInfoClicked() {
    if (!info_) return;
    reportOfScene(eMetricType::MINIGAME_INFO_OPEN);
    GuiManager::getInstance().openMGInfo(*info_);
}

// --- Winning and skipping

void MGSessionLogic::MGCompleteFinishCondition() {
    if (std::exchange(complete_, true)) return;
    lockMainGui();
    report(getSessionSceneID() + "@END");
    report(leavingPoint());
    // A skip paid on an earlier visit counts here too: no success is reported and no achievement
    // given.
    if (!skipping_) {
        reportOfScene(eMetricType::MINIGAME_SUCCESS);
        achieve("ACH_MG_NO_SKIP");
    }
    if (info_ && !info_->rewardItemID.empty()) inventory().addReceivedItemID(info_->rewardItemID);
}

bool MGSessionLogic::isStoryPointDelayed(const std::string& point) { return point == leavingPoint(); }

bool MGSessionLogic::payForSkip() {
    const std::string& sceneID = getSessionSceneID();
    // The payment stands last in the condition, so nothing is charged for a game that is won or a
    // skip that is already paid.
    if (complete_ || skipping_ || inventory().isMiniGameSkipPayed(sceneID) || !inventory().payForMiniGameSkip(sceneID)) return false;
    skipping_ = true;
    reportOfScene(eMetricType::MINIGAME_SKIP);
    return true;
}

void MGSessionLogic::onBtnMGSkipConfirmClicked() {
    if (payForSkip()) MGCompleteFinishCondition();
}

void MGSessionLogic::onIsSkipMGQuestionDialogFinishClosing() {
    // skipShown_ is exchanged last: closing the dialog without paying leaves it false, and a later
    // paid skip can still be shown.
    if (!skipping_ || !setUp_ || std::exchange(skipShown_, true)) return;
    // Armed before the skip starts, as a skip may leave at once; left_ then makes the timer do
    // nothing.
    onceAfter("SKIP_LIMIT", getLongestSkip(), [this] {
        if (left_) return;
        engine::logError("[MGSessionLogic] the skip of %s doesn't end", getSessionSceneID().c_str());
        MGCompleteFinishCondition();
        leaveMG();
    });
    runMGSkipBehavior();
}

// --- Leaving

void MGSessionLogic::leaveMG() {
    if (std::exchange(left_, true)) return;
    GuiManager& windows = GuiManager::getInstance();
    if (windows.isWindowOpen("WND_MG_INFO")) windows.addCloseWndAction("WND_MG_INFO");
    else if (windows.isWindowOpen("WND_QUESTION_DIALOG")) windows.addCloseWndAction("WND_QUESTION_DIALOG");
    if (!getContainer()) return;
    // Holds the container's node until the method returns, because the lines after the teleport
    // still work on this object.
    const engine::RefPtr<Node> alive(getContainer()->getContainerNode());
    getContainer()->teleportToPrevScene();
    if (isNeedToPlayTransitionSoundOnMGLeave()) playSpecSound(SSG_TRANSITIONS, "TRANSITION_DEFAULT");
}

bool MGSessionLogic::handleBackButtonReleaseEvent() {
    teleportBack();
    return true;
}

void MGSessionLogic::onBeforeTeleportToScene(std::string&, std::string&) {
    if (complete_) runAdditionalActionsOnFinish();
}

void MGSessionLogic::onLeaveCurrentScene(const std::string&) {
    if (!complete_) reportOfScene(eMetricType::MINIGAME_QUIT);
}

void MGSessionLogic::runAdditionalActionsOnFinish() {
    if (!info_) return;
    for (const sMinigameAdditionalAction& action : info_->finishActions)
        if (action.type == MAA_PAY_FOR_CUTSCENE) runPayForCutsceneAction(action.params);
}

void MGSessionLogic::runPayForCutsceneAction(const BValue::Map& params) {
    // The energy must exceed the price: at a price of 20, 20 is too little and 21 will do.
    if (inventory().getEnergy() <= inventory().getEnergyConsumptionByType(eEnergyOperationType::PAY_FOR_CUTSCENE)) return;
    const BValue* cutscene = valueOf(params, "cutscene_id", BValue::STRING);
    std::string condition;
    readValue(params, "enable_condition", condition);
    if (cutscene && (condition.empty() || storyGoal(condition).isReached())) inventory().payForCutScene(cutscene->getString());
}
