/*
 * Measures on the steady clock, which changes of the system time don't disturb; start has to come
 * before end.
 */
#include "Classes/Debug/DebugTimer.h"

#include "engine/core/Log.h"

void DebugTimer::start(const std::string& label) {
    name_ = label;
    startTime_ = std::chrono::steady_clock::now();
}

void DebugTimer::end() {
    endTime_ = std::chrono::steady_clock::now();
    engine::log("%s%fms", name_.c_str(), std::chrono::duration<double, std::milli>(endTime_ - startTime_).count());
}
