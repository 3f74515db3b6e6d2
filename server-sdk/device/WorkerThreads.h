#pragma once

#include <condition_variable>
#include <functional>
#include <list>
#include <mutex>
#include <thread>

namespace VXN::Utils {

// Short-lived threads, one for each blocking job.
class WorkerThreads {
public:
    ~WorkerThreads() { KillUnfinishedThreads(); }

    void Start(std::function<void()> job);
    void CleanFinishedThreads();
    // Returns when no job runs any more.
    void KillUnfinishedThreads();

private:
    std::mutex threadsMutex_;
    std::condition_variable ended_;
    std::list<std::thread> runningThreads_, finishedThreads_;
};

} // namespace VXN::Utils
