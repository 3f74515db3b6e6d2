#pragma once

#include "Classes/Director/TasksPoolListener.h"
#include "engine/core/ListenerList.h"

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

// Runs named pieces of work, each on a thread of its own, and tells of their ends on the main thread.
class TasksPool {
public:
    static TasksPool& getInstance();

    void addListener(TasksPoolListener* listener) { listeners_.add(listener); }
    void delListener(TasksPoolListener* listener) { listeners_.remove(listener); }

    // Dropped while a task of that name is under way.
    void runTask(const std::string& name, std::function<void()> work);
    // Until its work is done; listeners hear of that as ever.
    void waitFor(const std::string& name);
    bool isTaskRunning(const std::string& name) const { return running_.contains(name); }
    bool isTaskCompleted(const std::string& name) const { return completed_.contains(name); }
    bool isIdle() const { return running_.empty(); }

    // The game is ending: long loops ask, on any thread, and return early.
    static bool isForceStop() { return forceStop_; }
    // Asks the tasks to stop and waits for them. Nobody hears of their ends.
    void stop();

private:
    struct Task;

    TasksPool();
    ~TasksPool();
    void scheduleUpdate();
    void unscheduleUpdate();
    void updateTasks();

    static inline std::atomic<bool> forceStop_ = false;
    engine::ListenerList<TasksPoolListener> listeners_;
    std::map<std::string, std::unique_ptr<Task>> running_;
    std::set<std::string> completed_;
};
