#pragma once

#include "Classes/Data/HOMode.h"
#include "Classes/Data/SlotMachineInfo.h"
#include "Classes/Director/SimpleTimer.h"
#include "corvel/value/BValue.h"

#include <map>

struct sGameplayModifierSettings {
    std::map<eHOMode, float> blitzChangeTime;
    std::map<eHOMode, int> replacingPanelsCount;
    float blitzAnimTime = 0;
};

// What makes a round of the memories harder or luckier, and the clocks that go with it. In the story none of it is active.
class HOGameplayModifier : public SimpleTimerListener {
public:
    // A panel's luck waits for the first of these, then for the second, and lasts for the third.
    static inline const std::string luckyStartTimer = "random_lucky_panel", luckySetTimer = "HO_LUCKY_SET_TIMER", luckyPanelTimer = "HO_LUCKY_PANEL";
    static inline const std::string replaceTimer = "HO_PANELS_REPLACE";

    void setupGameplayModifier(const BValue::Map& settings);
    const sGameplayModifierSettings& getModifierSetings() const { return settings_; }
    static bool isModifierActive(eHOGameplayModifier modifier);
    static bool isAnyModifierActive();

    // --- Timers tick once a second. Each starts once at most, and only where the round has a use for it; the seconds are for luckySetTimer.
    void setupTimer(const std::string& id, int seconds = 0);
    void resetTimer(const std::string& id) { timers_[id].reset(); }
    void stopTimer(const std::string& id) { timers_[id].stop(); }
    void updateTimerState(const std::string& id, bool paused) { timers_[id].setPaused(paused); }
    int getTimeLeft(const std::string& id) const { return timers_.contains(id) ? static_cast<int>(timers_.at(id).getTimeLeft()) : 0; }

    // --- Luck
    void checkLuckyModifier();
    bool isLuckyModifierEnable() const { return luckyModifierEnabled_; }
    void disableLuckyModifier() { luckyModifierEnabled_ = false; }
    void setBonusShardsPending() { bonusShardsPending_ = true; }
    bool isBonusShardsPending() const { return luckyModifierEnabled_ && bonusShardsPending_; }

protected:
    static eHOMode currentHOMode();
    // Of the current mode and difficulty; empty in the story.
    static BValue::Map getSpawnerInfo();
    static float numberIn(const BValue::Map& values, const std::string& key);

private:
    std::optional<float> countdownOf(const std::string& id, int seconds) const;

    sGameplayModifierSettings settings_;
    std::map<std::string, SimpleTimer> timers_;
    bool luckyModifierEnabled_ = false, bonusShardsPending_ = false;
};
