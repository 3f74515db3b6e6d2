#include "Classes/Memories/MemoriesManager.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Memories/Spawning/MemoriesSpawner.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/core/Text.h"

#include <algorithm>

namespace {

int numberOf(const std::string& act) { return engine::toInt(act.substr(act.find('_') + 1)); }
std::string actNumbered(size_t number) { return "ACT_" + std::to_string(static_cast<int>(number)); }
std::string afterUnderscore(const std::string& id) { return id.find('_') == std::string::npos ? "" : id.substr(id.find('_') + 1); }

} // namespace

MemoriesManager& MemoriesManager::getInstance() {
    static auto* const instance = new MemoriesManager; // outlives all whom it listens to
    return *instance;
}

MemoriesManager::MemoriesManager() : spawner_(std::make_unique<MemoriesSpawner>(*this)) {
    StoryLine::getInstance().addStoryLineListener(this);
    DlcGroupsManager::getInstance().addDlcGroupsManagerListener(this);
}

MemoriesManager::~MemoriesManager() = default;

// --- What is configured

const sMemoriesInfo* MemoriesManager::find(ID memory) const {
    const auto found = memoriesInfo_.find(memory);
    return found != memoriesInfo_.end() ? &found->second : nullptr;
}

const sMemoriesActInfo* MemoriesManager::find(ID memory, ID act) const {
    const sMemoriesInfo* info = find(memory);
    if (!info) return nullptr;
    const auto found = std::ranges::find(info->acts, act, &sMemoriesActInfo::id);
    return found != info->acts.end() ? &*found : nullptr;
}

std::pair<std::string, sMemoriesInfo> MemoriesManager::getMemoryInfoByPriority(int priority) const {
    for (const auto& [id, memory] : memoriesInfo_)
        if (memory.priority == priority) return {id, memory};
    return {};
}

bool MemoriesManager::isAnyMemoryActive() const {
    return std::ranges::any_of(memoryIds_, [this](ID memory) { return isMemoryActive(memory); });
}

bool MemoriesManager::isSceneModeFromMemories(ID mode) const {
    return std::ranges::any_of(memoriesInfo_, [&](const auto& entry) { return std::ranges::count(entry.second.sceneMods, mode) > 0; });
}

std::string MemoriesManager::getPreviousActName(ID memory, ID act) const { return find(memory) && numberOf(act) > 1 ? actNumbered(numberOf(act) - 1) : ""; }

std::string MemoriesManager::getNextActName(ID memory, ID act) const {
    return find(memory) && numberOf(act) < std::ssize(find(memory)->acts) ? actNumbered(numberOf(act) + 1) : "";
}

// --- How far the player is

std::vector<std::string> MemoriesManager::getPurchasedActs(ID memory) { return textsOf(loadShared("PURCH_ACTS").at(memory)); }

bool MemoriesManager::isMemActPurchased(ID memory, ID act) { return std::ranges::count(getPurchasedActs(memory), act) > 0; }

bool MemoriesManager::isAllMemoryActsPurchased(ID memory) const {
    return find(memory) && !find(memory)->acts.empty() && getPurchasedActs(memory).size() == find(memory)->acts.size();
}

bool MemoriesManager::checkIsActCompleted(ID memory, ID act) { return membersOf(loadShared("MEM_PROGRESS").at(memory)).contains(act); }

bool MemoriesManager::checkIsMemoryCompleted(ID memory) const {
    return find(memory) && membersOf(loadShared("MEM_PROGRESS").at(memory)).size() == find(memory)->acts.size();
}

bool MemoriesManager::isMemActStateReached(ID memory, ID act, ID state) const {
    if (!find(memory) || !memSaves_.contains(memory) || !memSaves_.at(memory).contains(act)) return false;
    const BValue* reached = valueOf(memSaves_.at(memory).at(act), actStateKey(memory, act, state), BValue::BOOL);
    return reached && reached->getBool();
}

eMemActState MemoriesManager::getPurchasedMemActState(ID memory, ID act) const {
    return isMemActStateReached(memory, act, "END") ? MAS_FINISHED : isMemActStateReached(memory, act, "START") ? MAS_STARTED : MAS_PLAYABLE;
}

eMemActState MemoriesManager::getMemActState(ID memory, ID act) const {
    if (!find(memory) || !isMemActPurchased(memory, act)) return MAS_NOT_PURCHASED;
    const std::string previous = getPreviousActName(memory, act);
    return previous.empty() || checkIsActCompleted(memory, previous) ? getPurchasedMemActState(memory, act) : MAS_WAITING;
}

bool MemoriesManager::isMemoryCompleted(ID memory) const { return find(memory) && isMemActStateReached(memory, actNumbered(find(memory)->acts.size()), "END"); }

bool MemoriesManager::isMemoryWasCompleted(ID actEndPoint) const { return std::ranges::count(completedActPoints_, actEndPoint) > 0; }

// --- The memory that is being played

std::string MemoriesManager::getCurrentMemorieName() const {
    const sMemoriesInfo* memory = find(PlayerProfile::getInstance().getCurrentChapterID());
    return memory ? getString(memory->strMemoriesActs) : "";
}

int MemoriesManager::getCurrentMemorieActNumber() const {
    const sMemoriesInfo* memory = find(PlayerProfile::getInstance().getCurrentChapterID());
    if (!memory) return 0;
    const sMemoriesActInfo* act = find(memory->id, currentActId_);
    return static_cast<int>(act ? act - memory->acts.data() + 1 : std::ssize(memory->acts));
}

sMemoriesActInfo MemoriesManager::getCurrentMemorieActInfo() const {
    const sMemoriesActInfo* act = find(PlayerProfile::getInstance().getCurrentChapterID(), currentActId_);
    return act ? *act : sMemoriesActInfo();
}

// --- Names

std::string MemoriesManager::getPurchaseMemoryStrForMetric(ID memory) { return afterUnderscore(memory); }

std::string MemoriesManager::getPurchaseActStrForMetric(ID memory, ID act) {
    std::string text;
    for (const std::string& part : {afterUnderscore(memory), afterUnderscore(act)})
        text += part.find_first_not_of("0123456789") == std::string::npos ? part : part + "-";
    return text;
}

std::string MemoriesManager::getString(ID key) {
    const std::string& text = key.empty() ? key : BGameManager::getInstance()->getStringManager()->getString(key);
    return text.empty() || text == "NO_STRING" ? key : text;
}

std::string MemoriesManager::getStringFromScrollToElement(eScrollToElement element) {
    constexpr const char* sections[] = {"", "memory_ho", "memory_map", "modes", "modifiers", "slot_machine", "stories_and_acts", "zones"};
    return element >= 0 && element < std::ssize(sections) ? sections[element] : "";
}
