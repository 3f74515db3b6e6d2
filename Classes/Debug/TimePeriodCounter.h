#pragma once

#include <chrono>
#include <cstdint>
#include <string>

// A stopwatch that runs from its making on; one made without a name, from the steady clock's zero.
class TimePeriodCounter {
public:
    TimePeriodCounter() = default;
    TimePeriodCounter(const std::string& name, bool showResultFlag);
    virtual ~TimePeriodCounter() = default;

    void showResult(bool shown) { showResultFlag_ = shown; }
    int64_t getMilisec() const { return getNanosec() / 1'000'000; }
    int64_t getMicrosec() const { return getNanosec() / 1'000; }
    int64_t getNanosec() const;

private:
    std::chrono::steady_clock::time_point startTime_;
    std::string name_;
    bool showResultFlag_ = true;
};
