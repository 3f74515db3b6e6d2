/*
 * Runs posted work on one thread; `lock_` guards `works_` and `ending_`, and `changed_` wakes the
 * thread for either.
 */
#include "corvel/audio/BWorkQueue.h"

BWorkQueue::~BWorkQueue() {
    {
        const std::lock_guard guard(lock_);
        ending_ = true;
    }
    changed_.notify_one();
    if (thread_.joinable()) thread_.join();
}

void BWorkQueue::post(std::function<void()> work) {
    {
        const std::lock_guard guard(lock_);
        works_.push_back(std::move(work));
        if (!thread_.joinable()) thread_ = std::thread([this] { run(); });
    }
    changed_.notify_one();
}

void BWorkQueue::run() {
    std::unique_lock guard(lock_);
    while (true) {
        changed_.wait(guard, [this] { return ending_ || !works_.empty(); });
        if (ending_) return;
        const std::function<void()> work = std::move(works_.front());
        works_.pop_front();
        guard.unlock();
        // Done without the lock, so others can post meanwhile, and the work itself may post to
        // this queue.
        work();
        guard.lock();
    }
}
