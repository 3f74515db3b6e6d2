#include "server-sdk/device/WorkerThreads.h"

#include <algorithm>

namespace VXN::Utils {

void WorkerThreads::Start(std::function<void()> job) {
    const std::lock_guard locked(threadsMutex_);
    runningThreads_.emplace_back([this, job = std::move(job)]() mutable {
        job();
        job = nullptr; // what it holds must not outlive the bookkeeping
        const std::lock_guard ending(threadsMutex_);
        const auto self = std::find_if(runningThreads_.begin(), runningThreads_.end(), [](const std::thread& thread) {
            return thread.get_id() == std::this_thread::get_id();
        });
        finishedThreads_.splice(finishedThreads_.end(), runningThreads_, self);
        ended_.notify_all();
    });
}

void WorkerThreads::CleanFinishedThreads() {
    std::list<std::thread> finished;
    {
        const std::lock_guard locked(threadsMutex_);
        finished.swap(finishedThreads_);
    }
    for (std::thread& thread : finished) thread.join();
}

void WorkerThreads::KillUnfinishedThreads() {
    {
        std::unique_lock locked(threadsMutex_);
        ended_.wait(locked, [this] { return runningThreads_.empty(); });
    }
    CleanFinishedThreads();
}

} // namespace VXN::Utils
