#include "Classes/HiddenObjects/Modes/HOGameplayModifier.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Memories/MemoriesManager.h"

namespace {

constexpr float twoAtATimeChangeTime = 7;

MemoriesManager& memories() { return MemoriesManager::getInstance(); }

} // namespace

eHOMode HOGameplayModifier::currentHOMode() { return GameDirector::getInstance().getCurrentHOMode(); }

BValue::Map HOGameplayModifier::getSpawnerInfo() { return memories().getItemSpawnerInfo(currentHOMode(), memories().getCurrentDifficulty()); }

float HOGameplayModifier::numberIn(const BValue::Map& values, const std::string& key) {
    const auto found = values.find(key);
    return found != values.end() && found->second.isSimpleType() ? found->second.getFloat() : 0;
}

bool HOGameplayModifier::isModifierActive(eHOGameplayModifier modifier) { return std::ranges::count(memories().getCurrentHoModifiers(), modifier) > 0; }

bool HOGameplayModifier::isAnyModifierActive() { return !memories().getCurrentHoModifiers().empty(); }

void HOGameplayModifier::setupGameplayModifier(const BValue::Map& settings) {
    const std::pair<eHOMode, std::string> modes[] = {{HOM_MEM_WORDS, "classic"}, {HOM_MEM_SILHOUETTES, "silhouettes"}, {HOM_MEM_PAIRS, "pairs"}};
    for (const auto& [mode, name] : modes) {
        settings_.blitzChangeTime[mode] = numberIn(settings, "blitz_change_time_" + name);
        settings_.replacingPanelsCount[mode] = static_cast<int>(numberIn(settings, "replacing_panels_count_" + name));
    }
    settings_.blitzAnimTime = numberIn(settings, "blitz_anim_time");
    checkLuckyModifier();
    setupTimer(replaceTimer);
}

// A lucky turn stays in the queue until its panel has really been shown.
void HOGameplayModifier::checkLuckyModifier() {
    luckyModifierEnabled_ = memories().getMemoriesProgress().rollBonusChance();
    if (!luckyModifierEnabled_) memories().getMemoriesProgress().procLuckyQueue();
}

std::optional<float> HOGameplayModifier::countdownOf(const std::string& id, int seconds) const {
    const MemoriesProgress& progress = memories().getMemoriesProgress();
    if (id == replaceTimer && isModifierActive(HOGM_BLITZ)) {
        if (isModifierActive(HOGM_DOUBLE_TIME)) return twoAtATimeChangeTime;
        return settings_.blitzChangeTime.contains(currentHOMode()) ? settings_.blitzChangeTime.at(currentHOMode()) : 0;
    }
    if (id == luckyStartTimer && !getSpawnerInfo().empty()) return std::trunc(progress.getLuckyStartDelay());
    if (id == luckySetTimer) return static_cast<float>(seconds);
    if (id == luckyPanelTimer && luckyModifierEnabled_) return progress.getBonusDuration();
    return {};
}

void HOGameplayModifier::setupTimer(const std::string& id, int seconds) {
    SimpleTimer& timer = timers_[id];
    const std::optional<float> countdown = timer.getID().empty() ? countdownOf(id, seconds) : std::nullopt;
    if (!countdown) return;
    timer.setListener(this);
    timer.setCountdownTime(*countdown);
    timer.start(id, 1);
}
