/*
 * Calls the listener in a loop on a thread of its own until stop_ is set.
 */
#include "corvel/effects/MultiThreadingPlayer.h"

#include <chrono>

void MultiThreadingPlayer::OpenThread() {
    // Must come before stop_ is cleared, or the old thread would run on and the join never return.
    CloseThread();
    stop_ = false;
    thread_ = std::thread([this] {
        while (!stop_) {
            listener_.CallUpdateFromThead();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    });
}

void MultiThreadingPlayer::CloseThread() {
    stop_ = true;
    if (thread_.joinable()) thread_.join();
}
