#include "Classes/Memories/MemoriesManager.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Energy/EnergyBar.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Sessions/SessionServices.h"

using namespace sessions;

namespace {

// Badges wait from an act's end point until the act is left.
const std::string exitLock = "MEM_EXIT";

using metrics::report;

void setEnergyButtonEnabled(IMainSessionGui& gui, bool enabled) {
    if (auto* bar = dynamic_cast<EnergyBar*>(gui.getEnergyBtnNode())) bar->setTouchEnabled(enabled);
}

void showQuestsAsExploring(bool exploring) {
    if (auto* quests = CollectiblesManager::getInstance().getQuestsVisualisationOrderController()) quests->setExplorationModeState(exploring);
}

} // namespace

bool MemoriesManager::isCurrentlyInMemories() const { return profile().getCurrentGamePart() == "MEMORIES"; }
bool MemoriesManager::isCurrentlyInMemoriesHO() const { return profile().getCurrentLocationID() == "HO_MEMORIES"; }

// --- Entering

void MemoriesManager::playMemoryAct(ID memory, ID act, bool force) {
    if (!force && !(isMemoryActive(memory) && isMemActPurchased(memory, act))) return;
    const bool started = isMemActStateReached(memory, act, "START"), restart = !started || isMemActStateReached(memory, act, "END");
    startMemoriesAct(memory, act, started, restart, restart);
}

void MemoriesManager::startMemoriesAct(ID memoryID, ID actID, bool alreadyStarted, bool restart, bool showTitleCard) {
    const std::string memory = memoryID, act = actID; // the caller's may be those of a window that goes
    transitionBetweenMemories_ = isCurrentlyInMemories();
    saveShared("CUR_MEM", currentMemId_ = memory);
    saveShared("CUR_ACT", currentActId_ = act);

    // Before the switch, which chooses the scenes' states by what has been reached.
    if (restart) {
        clearGlobalValue(memory);
        clearSaveForAct(memory, act, false);
        story().forgetChapter(memory);
    }
    profile().switchChapter(memory, alreadyStarted, false, true, restart);
    for (const sMemoriesActInfo& other : getMemoryActs(memory))
        if (other.id != act) clearSaveForAct(memory, other.id, true);
    if (restart) {
        const sMemoriesActInfo info = getCurrentMemorieActInfo();
        applyDefaultInventoryItems(info);
        applyDefaultStoryPoints(info);
        applyDefaultMemoriesValues(info);
        saveProgress();
    }

    if (showTitleCard) runActStartTransitionEffect();
    GameDirector::getInstance().reloadProgress(true);
    loadSavedStoryPoints();
    if (IMainSessionGui* gui = hud()) {
        gui->updateInventoryBar();
        gui->closeReceivedItemWindow();
        setEnergyButtonEnabled(*gui, false);
        gui->removeBlackBar();
    }
    report(eMetricType::MEMORY_STORY_PLAY, {{"memory_id", getPurchaseMemoryStrForMetric(memory)}});
    report(eMetricType::MEMORY_ACT_PLAY, {{"memory_id", getPurchaseMemoryStrForMetric(memory)}, {"act_id", getPurchaseActStrForMetric(memory, act)}});

    if (const std::string scene = getActLocation(); !scene.empty()) GameDirector::getInstance().openGameScene(scene, profile().getSceneMode(scene), true);
    else openStartScene(true);
    if (!InventorySystem::getInstance().getItemsVec().empty() && !story().isPointReached("INVENTORY_BAR_UNLOCK"))
        story().notifyStoryPointReached("INVENTORY_BAR_UNLOCK");
    showQuestsAsExploring(false);
    memOpenedInGameSession_ = true;
}

void MemoriesManager::applyDefaultInventoryItems(const sMemoriesActInfo& act) {
    InventorySystem::getInstance().forceClearInventoryPanel();
    BValue::Vector items;
    for (const std::string& item : act.invItems) items.emplace_back(item + ":1");
    setMemSaveValue("ITEMS", items);
}

void MemoriesManager::applyDefaultStoryPoints(const sMemoriesActInfo& act) {
    for (const std::string& point : act.generatedStoryPoints) story().notifyStoryPointReached(point);
    for (const char* point : {"HINT_BTN_UNLOCK", "QUESTS_BTN_UNLOCK"}) story().notifyStoryPointReached(point);
}

void MemoriesManager::applyDefaultMemoriesValues(const sMemoriesActInfo& act) {
    for (const auto& [key, value] : act.generatedMemSaveValues) setMemSaveValue(key, value);
}

void MemoriesManager::loadSavedStoryPoints() {
    for (const std::string& point : textsOf(getMemSaveValue("story_points", true)))
        if (!story().isPointReached(point)) story().notifyStoryPointReached(point);
}

std::string MemoriesManager::getStartSceneMode(ID memory, ID act) const {
    const sMemoriesActInfo* info = find(memory, act);
    return info && !info->startSceneMode.empty() ? info->startSceneMode : memory;
}

void MemoriesManager::openStartScene(bool closeAnimated) {
    GameDirector::getInstance().openGameScene(getStartSceneID(currentMemId_, currentActId_), getStartSceneMode(currentMemId_, currentActId_), closeAnimated);
}

// --- Title cards

void MemoriesManager::runActStartTransitionEffect() {
    const sMemoriesInfo* memory = find(currentMemId_);
    waitingForContentPack_ = memory && !memory->dlcPackId.empty() && !DlcGroupsManager::getInstance().isDLCGroupReady(memory->dlcPackId);
    if (!waitingForContentPack_) runTitleCard(getCurrentMemorieActInfo().strTime.empty() ? "TT_MEM_START_4" : "TT_MEM_START_3");
}

void MemoriesManager::runTitleCard(ID transition) {
    if (!hud()) return;
    transitionRunning_ = true;
    hud()->addMainGuiListener(this);
    hud()->runTransitionEffect(transition, "MEM_SWITCH_EFFECT");
}

void MemoriesManager::onTransitionEffectFinish(const std::string& effectID) {
    if (effectID == "TT_MEM_START" || effectID == "TT_MEM_END") transitionRunning_ = false;
}

// A pack that is still missing now lets the act go on without its card.
void MemoriesManager::onDlcGroupsManagerAllNeededGroupsLoadedAndProcessed() {
    if (waitingForContentPack_ && isCurrentlyInMemories()) runActStartTransitionEffect();
    waitingForContentPack_ = false;
}

// --- Playing

void MemoriesManager::onStoryPointReached(const std::string& point) {
    if (currentMemId_.empty() || currentActId_.empty() || !isCurrentlyInMemories()) return;
    if (point.find('@') == std::string::npos && point.find(actTag(currentMemId_, currentActId_)) == std::string::npos) return;
    BValue::Vector points = elementsOf(getMemSaveValue("story_points", false));
    if (std::ranges::count(points, BValue(point)) > 0) return;
    points.emplace_back(point);
    setMemSaveValue("story_points", points);
}

void MemoriesManager::reachMemActState(ID memory, ID act, ID state) {
    if (find(memory)) memSaves_[memory][act][actStateKey(memory, act, state)] = true;
}

void MemoriesManager::unreachMemActState(ID memory, ID act, ID state) {
    if (isMemActStateReached(memory, act, state)) memSaves_[memory][act][actStateKey(memory, act, state)] = false;
}

void MemoriesManager::saveCompletedMemoryAct(ID memory, ID act) {
    if (checkIsActCompleted(memory, act)) return;
    BValue::Map completed = membersOf(loadShared("MEM_PROGRESS"));
    completed[memory].reset(BValue::MAP, false);
    completed[memory].getValueMap()[act] = true;
    achiveCompletedMemory(memory);
    saveShared("MEM_PROGRESS", completed);
}

void MemoriesManager::saveDecompleteMemoryAct(ID memory, ID act) {
    if (!checkIsActCompleted(memory, act)) return;
    BValue::Map completed = membersOf(loadShared("MEM_PROGRESS"));
    completed[memory].getValueMap().erase(act);
    saveShared("MEM_PROGRESS", completed);
    profile().replaceTagOnServer("MEMORIES");
}

// Each act is one step of its memory's achievement.
void MemoriesManager::achiveCompletedMemory(ID memory) {
    if (hud()) hud()->addInfoBadgeLock(exitLock);
    if (find(memory)) AchievementsManager::getInstance().achieve(find(memory)->achievementId, 1);
}

// --- Leaving

void MemoriesManager::finishMemoriesAct() {
    if (!isCurrentlyInMemories() || !isMemActStateReached(currentMemId_, currentActId_, "END")) return;
    const std::string next = getNextActName(currentMemId_, currentActId_), memoryName = getPurchaseMemoryStrForMetric(currentMemId_);
    report(eMetricType::MEMORY_ACT_END, {{"memory_id", memoryName}, {"act_id", getPurchaseActStrForMetric(currentMemId_, currentActId_)}, {"status_id", 1}});
    if (next.empty()) report(eMetricType::MEMORY_STORY_END, {{"memory_id", memoryName}, {"status_id", 1}});
    else reachMemActState(currentMemId_, next, "AVAILABLE");
    if (hud()) hud()->delInfoBadgeLock(exitLock);

    // Forced, since what unlocks a memory is reached in the story and not in here.
    if (!next.empty() && isMemActPurchased(currentMemId_, next)) playMemoryAct(currentMemId_, next, true);
    else returnToStory(false);
}

void MemoriesManager::returnToStory(bool silent) {
    if (!isCurrentlyInMemories()) return;
    memOpenedInGameSession_ = transitionBetweenMemories_ = false;
    const bool withCard = !silent && isMemActStateReached(currentMemId_, currentActId_, "END");
    const std::string chapter = profile().getPreviousGamePartChapterID(), location = profile().getPreviousGamePartLocation();

    if (withCard) runTitleCard("TT_MEM_END");
    profile().switchChapter(chapter, !withCard, false, true, false);
    if (!silent) GuiManager::getInstance().saveWindowsForReopen({{"WND_PAUSE", BValue::Map{{"open_memories", true}, {"show_labels_near_buttons", false}}}});
    GameDirector::getInstance().reloadProgress(true);
    returnHudToStory();
    GameDirector::getInstance().openGameScene(location, "", true);
}

void MemoriesManager::returnHudToStory() {
    IMainSessionGui* gui = hud();
    if (!gui) return;
    setEnergyButtonEnabled(*gui, true);
    gui->updateInventoryBar();
    gui->removeBlackBar();
    gui->delInfoBadgeLock(exitLock); // of an act that was left after its end point, but not by its end
    showQuestsAsExploring(CollectiblesManager::getInstance().isExplorationModeOn());
}
