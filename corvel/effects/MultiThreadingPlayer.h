#pragma once

#include <atomic>
#include <thread>

class MultiThreadingPlayerListener {
public:
    virtual void CallUpdateFromThead() = 0;

protected:
    ~MultiThreadingPlayerListener() = default;
};

// Calls its listener about every millisecond, on a thread of its own.
class MultiThreadingPlayer {
public:
    explicit MultiThreadingPlayer(MultiThreadingPlayerListener& listener) : listener_(listener) {}
    ~MultiThreadingPlayer() { CloseThread(); }

    void OpenThread();
    // Waits for a call that is under way.
    void CloseThread();
    // Doesn't wait, so the listener may use it when it is called.
    void CloseThreadDeffered() { stop_ = true; }

private:
    MultiThreadingPlayerListener& listener_;
    std::atomic<bool> stop_ = false;
    std::thread thread_;
};
