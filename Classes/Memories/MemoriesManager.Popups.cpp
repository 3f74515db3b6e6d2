/*
 * Decides which memory's popup is due, remembers the ones shown, and keeps track of level rewards
 * not yet received. Shown popups live in shownPopupIds_ and, once the first lesson is over, in the
 * shared save, from which loadProgress restores them. The level part has no field of its own: it
 * keeps just the lowest waiting level in the shared save and moves it up as rewards are taken.
 */
#include "Classes/Memories/MemoriesManager.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Tutorials/TutorialsSystem.h"

#include <algorithm>

namespace {

// In the order of eMemPopupType.
constexpr std::string_view popupNames[] = {"", "MEM_Q", "MEM_BIRD", "MEM_RAZORE_D", "MEM_ZOD", "MEM_DIRUZO"};
// These two lists are only searched, so unlike popupNames their order is free.
constexpr std::string_view popupWindows[] = {"MEM_Q_POPUP", "MEM_J_P_POPUP", "MEM_ZOD_POPUP", "MEM_BIRD_POPUP", "MEM_DIRUZO_POPUP"};
constexpr std::string_view popupObjectives[] = {"OBJECTIVE_28_2_0", "OBJECTIVE_9_2_6", "OBJECTIVE_9_2_7"};

// Holds the lowest level whose reward is still to be received, or 0 if none waits.
const std::string waitingLevelKey = "LVL_RWD_N_RCV";

} // namespace

// --- The popups of unlocked memories

std::string MemoriesManager::getAvailableMemoryPopupIdToShow() const {
    // memoryIds_ is in priority order, so of several due popups the one with the lowest priority
    // number wins.
    const auto due = std::ranges::find_if(memoryIds_, [this](ID memory) { return isPopupDue(memory); });
    return due != memoryIds_.end() ? *due : "";
}

std::string MemoriesManager::getMemoryPopupIdToShow(ID storyPoint) const {
    // The story point is searched as plain text in the trigger's goal expression. A match is not
    // enough, the popup must be due as well.
    for (const auto& [id, memory] : memoriesInfo_)
        if (memory.trigger.getGoalExpression().find(storyPoint) != std::string::npos && isPopupDue(id)) return id;
    return {};
}

// Marks the given popup together with every active memory, so memories that became active at the
// same time do not each ask for a popup. An id that is not in memoryIds_ has no effect.
void MemoriesManager::addShownMemoryPopupID(ID popup) {
    BValue::Map shown;
    for (ID memory : memoryIds_) {
        if (memory != popup && !isMemoryActive(memory)) continue;
        shown[memory] = true;
        // Memories shown before still go into the map to be saved, but are neither listed nor
        // reported a second time.
        if (isMemoryStoryPopupShown(memory)) continue;
        shownPopupIds_.push_back(memory);
        MetricEventsManager::getInstance().reportEvent(eMetricType::UNLOCK_MEMORY, {{"memory_id", getPurchaseMemoryStrForMetric(memory)}});
    }
    // Whoever leaves before the first lesson is over is invited again.
    if (!TutorialsSystem::getInstance().isTutorialCompleted("MEMORIES_BEFORE_HO")) return;
    saveShared("POPUP_SHOWED", shown);
    updateAchievementRevelationLocks();
}

void MemoriesManager::updateAchievementRevelationLocks() const {
    // The locks follow shownPopupIds_, so this has to run again after that list changes.
    for (const auto& [id, memory] : memoriesInfo_) AchievementsManager::getInstance().setRevelationLocked(memory.achievementId, !isMemoryStoryPopupShown(id));
}

bool MemoriesManager::isMemoryStoryPopupShown(ID popup) const { return std::ranges::count(shownPopupIds_, popup) > 0; }

// The test for an empty list must come first, as it guards the access to element 0.
bool MemoriesManager::isFirstMemoryUnlocked() const { return !memoryIds_.empty() && isMemoryActive(memoryIds_[0]) && isMemoryStoryPopupShown(memoryIds_[0]); }

// The value is the index, so "MEM_ZOD" belongs to 4 in both directions. A value outside the array
// gives an empty name.
std::string MemoriesManager::getPopupNameFromType(eMemPopupType type) { return std::string(type >= 0 && type < std::ssize(popupNames) ? popupNames[type] : ""); }

eMemPopupType MemoriesManager::getPopupTypeFromName(ID name) {
    const auto found = std::ranges::find(popupNames, name);
    return found != std::end(popupNames) ? static_cast<eMemPopupType>(found - popupNames) : MPT_NONE;
}

bool MemoriesManager::isMemoryStoryPopupName(ID window) { return std::ranges::count(popupWindows, window) > 0; }
bool MemoriesManager::isMemoryStoryPopupObjectiveChanged(ID objective) { return std::ranges::count(popupObjectives, objective) > 0; }

// --- The popups of new levels

int MemoriesManager::getNotReceivedLevel() { return loadShared(waitingLevelKey).getInt(); }

void MemoriesManager::setNotReceivedLevel(int level) {
    // Only a lower level replaces a waiting one: with 5 waiting, 7 changes nothing and 3 is
    // stored.
    if (getNotReceivedLevel() == 0 || level < getNotReceivedLevel()) saveShared(waitingLevelKey, level);
}

bool MemoriesManager::isLevelRewardWaiting(int level) const {
    // With 3 waiting and 5 as the current level, the rewards of 3, 4 and 5 are waiting.
    return getNotReceivedLevel() != 0 && level >= getNotReceivedLevel() && level <= progress_.getCurrentLevel();
}

void MemoriesManager::onLevelRewardReceived(int level) const {
    // Rewards are ticked off from the lowest up. With 5 as the current level, receiving 3 moves
    // the mark to 4, and receiving 5 sets it to 0. Any level other than the waiting one is
    // ignored.
    if (level == getNotReceivedLevel()) saveShared(waitingLevelKey, level < progress_.getCurrentLevel() ? level + 1 : 0);
}

void MemoriesManager::checkNotReceivedPopups() {
    const int level = getNotReceivedLevel();
    // While a tutorial runs nothing is shown and the mark stays, so a later call can show the
    // popup.
    if (level != 0 && TutorialsSystem::getInstance().getRunningTutorialID().empty()) InventorySystem::getInstance().showNotReceivedLevelUpPopup(level);
}
