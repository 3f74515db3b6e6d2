#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Debug/TimePeriodCounter.h"
#include "Classes/Resources/ResConversionActionsDelegateListener.h"

#include <cstdint>
#include <vector>

// Times how scenes and cutscenes open. Whoever wants to know makes one and lets it hear the phases.
class MonitoringPort : public ResConversionActionsDelegateListener {
public:
    virtual ~MonitoringPort() = default;

    // A line for each scene and mode and for each cutscene, in milliseconds.
    std::string getMonitoringInfo() const;
    // Into the log and onto the clipboard.
    void logoutMonitoringInfo() const;
    void clearMonitoringInfo() { *this = {}; }

    void onNewSceneStartOpening(const std::string& sceneID, const std::string& modeID) override;
    void onTransitionFadeInFinish() override { includeTimerTimeInCalucations(FADE_IN); }
    void onBeforeCreateSceneLogic() override { createTimer(LOGIC_CREATION); }
    void onBeforeCreateOpeningSession() override { passOn(LOGIC_CREATION, SESSION_CREATION); }
    void onAfterOpeningSessionCreated() override { passOn(SESSION_CREATION, WAIT_BEFORE_REVEAL); }
    void onStartFadeOut() override { passOn(WAIT_BEFORE_REVEAL, FADE_OUT); }
    void onFinishFadeOut() override;
    void onBeforeOpenCS(const std::string& cutsceneID) override;
    void onCSRunFirstFrame(const std::string&) override { includeTimerTimeInCalucations(CUTSCENE_START); }
    void onCurrentSceneForciblyClosed() override { disposeAllTimers(); }
    void onGameSceneDestructed() override { disposeAllTimers(); }

private:
    enum eTimerName { FADE_IN, LOGIC_CREATION, SESSION_CREATION, WAIT_BEFORE_REVEAL, FADE_OUT, CUTSCENE_START };

    void createTimer(eTimerName timer) { timers_.insert_or_assign(timer, TimePeriodCounter({}, false)); }
    // One that was never started counts for nothing.
    void includeTimerTimeInCalucations(eTimerName timer);
    void passOn(eTimerName finished, eTimerName next);
    void disposeAllTimers();

    std::map<eTimerName, TimePeriodCounter> timers_;
    std::string sceneKey_, cutsceneID_;
    int64_t openingTime_ = 0;
    ById<std::vector<int64_t>> sceneTimes_, cutsceneTimes_;
};
