/*
 * Measures time on the steady clock, so that a change of the system's time can't disturb a
 * reading, and may log the start.
 */
#include "Classes/Debug/TimePeriodCounter.h"

#include "engine/core/Log.h"

TimePeriodCounter::TimePeriodCounter(const std::string& name, bool showResultFlag)
    : startTime_(std::chrono::steady_clock::now()), name_(name), showResultFlag_(showResultFlag) {
    if (showResultFlag_) engine::log("%s start", name_.c_str());
}

int64_t TimePeriodCounter::getNanosec() const {
    return std::chrono::nanoseconds(std::chrono::steady_clock::now() - startTime_).count();
}
