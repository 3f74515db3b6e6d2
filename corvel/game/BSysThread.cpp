/*
 * Runs one plain function on its own thread. The thread starts inside the constructor, so the
 * function may be running before the constructor returns.
 */
#include "corvel/game/BSysThread.h"

#include <pthread.h>

#include <chrono>

BSysThread::BSysThread(Function function, void* userData, int64_t parameter)
    : function_(function), userData_(userData), parameter_(parameter), thread_(mainThreadFunc, this) {}

void BSysThread::mainThreadFunc(BSysThread* thread) {
    thread->function_(thread->userData_, thread->parameter_);
    thread->completed_ = true;
}

// The check lets a caller wait first and the destructor again; joining twice would throw.
void BSysThread::waitForCompletion() {
    if (thread_.joinable()) thread_.join();
}

void BSysThread::setThreadPriority(int priority) {
    constexpr int priorities[] = {10, 50, 99};
    if (priority < -1 || priority > 1 || !thread_.joinable()) return;
    int policy = 0;
    sched_param parameters{};
    if (pthread_getschedparam(thread_.native_handle(), &policy, &parameters) != 0) return;
    // Shifted by one to index the table: -1 gives 10, 0 gives 50, 1 gives 99. The policy stays as
    // it was read.
    parameters.sched_priority = priorities[priority + 1];
    pthread_setschedparam(thread_.native_handle(), policy, &parameters);
}

void BSysThread::sleep(uint32_t milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }
