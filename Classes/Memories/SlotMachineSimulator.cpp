/*
 * Builds one weighted reel each for modes, zones and modifiers, and draws slot ids from them. What
 * the player lacks stays in its reel with weight zero, so that a draw passes over it. The modifier
 * weights depend on the difficulty, so a draw rolls that first and rebuilds the reels when it has
 * changed. A simulation uses the same draw but counts the results in the reels, which the next
 * rebuild wipes.
 */
#include "Classes/Memories/SlotMachineSimulator.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Memories/MemoriesManager.h"
#include "engine/core/Random.h"

#include <algorithm>

namespace {

constexpr int maxRepeats = 3;

MemoriesManager& memories() { return MemoriesManager::getInstance(); }

SlotMachineSimulator::sMachineSlot slot(const std::string& id, bool isAvailable, const std::string& list, const std::string& listedAs) {
    return {.slotId = id, .slotWeight = isAvailable ? DataManager::getInstance().getSlotBarElementWeight(list, listedAs) : 0, .isAvailable = isAvailable};
}

} // namespace

void SlotMachineSimulator::reinit() {
    memories().rollDifficulty();
    // Has to be set before the modifier reel is built, which picks its weight list by it.
    difficultyId_ = memories().getCurrentDifficulty();
    reels_.clear();
    initModsReel();
    initZonesReel();
    initModifiersReel();
}

void SlotMachineSimulator::initModsReel() {
    const std::vector<eHOMode> unlocked = memories().getMemoriesProgress().getUnlockedModes();
    for (const auto& [mode, id] : {std::pair(HOM_MEM_WORDS, "words"), {HOM_MEM_SILHOUETTES, "silhouettes"}, {HOM_MEM_PAIRS, "pairs"}})
        reels_["Mode"].push_back(slot(id, std::ranges::count(unlocked, mode) > 0, "mode", id));
}

void SlotMachineSimulator::initZonesReel() {
    // A zone needs its whole square: 6_7_10_11 takes part only when the check passes for templates
    // 6, 7, 10 and 11 together.
    for (const MemoryZone& zone : memoryZones)
        reels_["Zone"].push_back(slot(zone.id(), memories().areTemplatesPurchased(zone.templates(), false), "zone", "zone_" + zone.id()));
}

void SlotMachineSimulator::initModifiersReel() {
    const std::string list = "modifier_" + (difficultyId_ == "light" ? "easy" : difficultyId_);
    const auto unlocked = memories().getMemoriesProgress().getUnlockedModifiers();
    Reel& reel = reels_["Modifier"];
    // Relies on the modifier rewards being numbered without a gap; a reward placed between these
    // two ends joins the reel.
    for (int number = MR_DOUBLER; number <= MR_ALL_MODIFIERS; ++number) {
        const auto reward = static_cast<eMemoryReward>(number);
        const std::string id = DataManager::getNodeNameFromRewardString(MemoriesProgress::getMemoryRewardStringFromType(reward));
        reel.push_back(slot(id, std::ranges::count(unlocked, MemoriesProgress::getHOModifiersVecFromMemoryReward(reward)) > 0, list, id));
    }
    reel.push_back(slot("regular", true, list, "regular"));
    // At least 1, so that a plain round can be drawn even where the list gives it no weight.
    reel.back().slotWeight = std::max(reel.back().slotWeight, 1);
}

std::string SlotMachineSimulator::getReelIDFromSlotBar(eSlotBarId bar) {
    return bar == SBI_ZONE ? "Zone" : bar == SBI_MODE ? "Mode" : bar == SBI_MODIFIER ? "Modifier" : "";
}

std::string SlotMachineSimulator::getRandomSlotID(eSlotBarId bar) {
    memories().rollDifficulty();
    if (memories().getCurrentDifficulty() != difficultyId_) reinit();
    // Looked up only after a possible rebuild, which clears the map and would leave an earlier
    // iterator dangling. An unknown bar has an empty reel id, finds nothing and yields an empty
    // string.
    const auto reel = reels_.find(getReelIDFromSlotBar(bar));
    const int index = reel != reels_.end() ? getRandomSlotIndex(reel->second) : -1;
    return index < 0 ? "" : reel->second[index].slotId;
}

// Where nothing has a weight, all that is available has the same chance.
int SlotMachineSimulator::getRandomSlotIndex(const Reel& reel) {
    if (std::ranges::none_of(reel, &sMachineSlot::isAvailable)) return -1;
    const bool isWeighted = std::ranges::any_of(reel, [](const sMachineSlot& slot) { return slot.slotWeight > 0; });
    std::vector<double> weights;
    // Weights 3, 1 and 0 give chances of 75, 25 and 0 percent. If all are zero, available slots
    // count 1 and the others 0, and the check above ensures that the sum is not zero.
    for (const sMachineSlot& slot : reel) weights.push_back(isWeighted ? std::max(slot.slotWeight, 0) : slot.isAvailable);
    return std::discrete_distribution(weights.begin(), weights.end())(engine::randomEngine());
}

void SlotMachineSimulator::runDebugSimulation(int rolls) {
    reinit();
    for (auto& [id, reel] : reels_)
        for (int roll = 0; roll < rolls; ++roll)
            if (const int index = getRandomSlotIndex(reel); index >= 0) processRolledIndex(reel, index);
}

// As the machine does, which never shows the same more than three times in a row while there is anything else.
void SlotMachineSimulator::processRolledIndex(Reel& reel, int index) {
    sMachineSlot* credited = &reel[index];
    std::vector<sMachineSlot*> others;
    for (sMachineSlot& slot : reel) {
        if (&slot == credited) continue;
        slot.repeatCount = 0;
        if (slot.isAvailable) others.push_back(&slot);
    }
    if (credited->repeatCount >= maxRepeats) {
        credited->repeatCount = 0;
        // After A, A, A a fourth A is credited to an even pick among the other available slots,
        // whatever their weights. The roll still counts once, so the totals add up to the number
        // of rolls.
        if (!others.empty()) credited = others[engine::randomInt(0, static_cast<int>(others.size()) - 1)];
    }
    ++credited->rollCount;
    ++credited->repeatCount;
}
