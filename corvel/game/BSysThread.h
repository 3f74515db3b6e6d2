#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <thread>

// A lock that the thread holding it may take again; it gives it back as often.
class BSysLock {
public:
    void acquire() { mutex_.lock(); }
    void release() { mutex_.unlock(); }

private:
    std::recursive_mutex mutex_;
};

// Runs a function on a thread of its own, from construction on. Whoever destroys it waits for the function to return.
class BSysThread {
public:
    using Function = void (*)(void* userData, int64_t parameter);

    BSysThread(Function function, void* userData, int64_t parameter);
    BSysThread(const BSysThread&) = delete;
    BSysThread& operator=(const BSysThread&) = delete;
    ~BSysThread() { waitForCompletion(); }

    bool hasCompleted() const { return completed_; }
    void waitForCompletion();
    // -1, 0 or 1; the system may refuse.
    void setThreadPriority(int priority);
    static void sleep(uint32_t milliseconds);

private:
    static void mainThreadFunc(BSysThread* thread);

    Function function_;
    void* userData_;
    int64_t parameter_;
    std::atomic<bool> completed_ = false;
    std::thread thread_; // last: it uses what stands above
};
