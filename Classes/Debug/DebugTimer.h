#pragma once

#include <chrono>
#include <string>

// A stopwatch that writes its label and its milliseconds to the log, with nothing between them.
class DebugTimer {
public:
    virtual ~DebugTimer() = default;

    void start(const std::string& label);
    void end();

private:
    std::chrono::steady_clock::time_point startTime_, endTime_;
    std::string name_;
};
