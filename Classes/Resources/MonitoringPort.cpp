#include "Classes/Resources/MonitoringPort.h"

#include "corvel/game/BSystem.h"
#include "engine/core/Log.h"

#include <numeric>

void MonitoringPort::onNewSceneStartOpening(const std::string& sceneID, const std::string& modeID) {
    sceneKey_ = sceneID + "|" + modeID;
    openingTime_ = 0;
    createTimer(FADE_IN);
}

void MonitoringPort::onFinishFadeOut() {
    includeTimerTimeInCalucations(FADE_OUT);
    if (!sceneKey_.empty()) sceneTimes_[sceneKey_].push_back(openingTime_);
    sceneKey_.clear();
}

void MonitoringPort::onBeforeOpenCS(const std::string& cutsceneID) {
    cutsceneID_ = cutsceneID;
    createTimer(CUTSCENE_START);
}

void MonitoringPort::includeTimerTimeInCalucations(eTimerName timer) {
    const auto stopped = timers_.extract(timer);
    if (!stopped) return;
    if (timer == CUTSCENE_START) cutsceneTimes_[cutsceneID_].push_back(stopped.mapped().getMilisec());
    else openingTime_ += stopped.mapped().getMilisec();
}

void MonitoringPort::passOn(eTimerName finished, eTimerName next) {
    includeTimerTimeInCalucations(finished);
    createTimer(next);
}

void MonitoringPort::disposeAllTimers() {
    timers_.clear();
    sceneKey_.clear();
}

std::string MonitoringPort::getMonitoringInfo() const {
    std::string report;
    for (const auto& [key, times] : sceneTimes_) {
        report += key;
        for (const int64_t time : times) report += "\t" + std::to_string(time);
        report += "\t avarage " + std::to_string(std::reduce(times.begin(), times.end()) / std::ssize(times)) + "\n";
    }
    report += "\n\nCOMICSES OPEN TIMES \n";
    for (const auto& [id, times] : cutsceneTimes_) {
        report += id + "\t ";
        for (const int64_t time : times) report += std::to_string(time) + "\t";
        report += "\n";
    }
    return report;
}

void MonitoringPort::logoutMonitoringInfo() const {
    const std::string report = getMonitoringInfo();
    engine::log("%s", report.c_str());
    BSystem::getInstance()->copyToClipboard(report);
}
