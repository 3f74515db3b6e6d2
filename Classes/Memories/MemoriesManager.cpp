#include "Classes/Memories/MemoriesManager.h"

#include "Classes/Profile/PlayerProfile.h"

#include <iterator>

MemoriesManager& MemoriesManager::getInstance() {
    static MemoriesManager instance;
    return instance;
}

bool MemoriesManager::isCurrentlyInMemories() const { return PlayerProfile::getInstance().getCurrentGamePart() == "MEMORIES"; }

bool MemoriesManager::isCurrentlyInMemoriesHO() const { return PlayerProfile::getInstance().getCurrentLocationID() == "HO_MEMORIES"; }

bool MemoriesManager::isMemoryStoryPopupName(const std::string& windowID) {
    return windowID == "MEM_Q_POPUP" || windowID == "MEM_J_P_POPUP" || windowID == "MEM_ZOD_POPUP" || windowID == "MEM_BIRD_POPUP" ||
           windowID == "MEM_DIRUZO_POPUP";
}

bool MemoriesManager::isMemoryStoryPopupObjectiveChanged(const std::string& objectiveID) {
    return objectiveID == "OBJECTIVE_28_2_0" || objectiveID == "OBJECTIVE_9_2_6" || objectiveID == "OBJECTIVE_9_2_7";
}

std::string MemoriesManager::getStringFromScrollToElement(eScrollToElement element) {
    constexpr const char* sections[] = {"", "memory_ho", "memory_map", "modes", "modifiers", "slot_machine", "stories_and_acts", "zones"};
    return element >= 0 && element < std::ssize(sections) ? sections[element] : "";
}

void MemoriesManager::setNotReceivedLevel(int level) { PlayerProfile::getInstance().setIntToTag("MEMORIES", "LVL_RWD_N_RCV", level); }

void MemoriesManager::parseMemoriesConfig(const std::string&) {}
void MemoriesManager::parseSpawnPoolConfig(const std::string&) {}
void MemoriesManager::parseMemoriesPresetsConfig(const std::string&) {}
void MemoriesManager::loadProgress() {}
bool MemoriesManager::isMemTransitionRunning() const { return false; }
bool MemoriesManager::isTransitionBetweenMemories() const { return false; }
bool MemoriesManager::isMemOpenedInCurrentGameSession() const { return false; }
sMemoriesActInfo MemoriesManager::getCurrentMemorieActInfo() const { return {}; }
void MemoriesManager::debugMemoriesAct(const std::string&, const std::string&) {}
void MemoriesManager::returnToStory(bool) {}
void MemoriesManager::setActLocation(const std::string&) {}
void MemoriesManager::saveCompletedMemoryAct(const std::string&, const std::string&) {}
bool MemoriesManager::isMemoryActive(const std::string&) const { return false; }
bool MemoriesManager::isAnyMemoryActive() const { return false; }
bool MemoriesManager::isFirstMemoryUnlocked() const { return false; }
bool MemoriesManager::isSceneModeFromMemories(const std::string&) const { return false; }
int MemoriesManager::getMemActCost(const std::string&, const std::string&) const { return -1; }
void MemoriesManager::setMemSaveValue(const std::string&, const BValue&) {}
BValue MemoriesManager::getMemSaveBValue(const std::string&, const BValue& otherwise) const { return otherwise; }
bool MemoriesManager::getMemSaveBool(const std::string&, bool otherwise) const { return otherwise; }
int MemoriesManager::getMemSaveInt(const std::string&, int otherwise) const { return otherwise; }
std::string MemoriesManager::getMemSaveString(const std::string&, const std::string& otherwise) const { return otherwise; }
void MemoriesManager::setMemPayedSave(const std::string&, const BValue&) {}
bool MemoriesManager::getMemPayedSave(const std::string&, bool otherwise) const { return otherwise; }
void MemoriesManager::setMemDialogHistory(const std::string&, const BValue&) {}
BValue MemoriesManager::getMemDialogHistory(const std::string&, const BValue& otherwise) const { return otherwise; }
std::string MemoriesManager::getAvailableMemoryPopupIdToShow() const { return {}; }
void MemoriesManager::checkNotReceivedPopups() {}
BValue::Map MemoriesManager::getDefaultMetricParams() const { return {}; }
std::string MemoriesManager::getPurchaseMemoryStrForMetric(const std::string&) const { return {}; }
std::string MemoriesManager::getPurchaseActStrForMetric(const std::string&, const std::string&) const { return {}; }

BValue::Map MemoriesManager::getItemSpawnerInfo(eHOMode mode, const std::string&) const {
    return itemSpawnerInfos_.contains(mode) ? itemSpawnerInfos_.at(mode) : BValue::Map();
}
