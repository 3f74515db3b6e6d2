#include "Classes/Director/TasksPool.h"

#include "engine/core/Log.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <system_error>
#include <thread>
#include <vector>

namespace {

constexpr const char* tasksUpdateKey = "TASKS_POOL_UPDATE";

} // namespace

struct TasksPool::Task {
    std::atomic<bool> done = false;
    std::jthread thread;
};

TasksPoolListener::~TasksPoolListener() { TasksPool::getInstance().delListener(this); }

TasksPool::TasksPool() = default;
TasksPool::~TasksPool() { stop(); }

TasksPool& TasksPool::getInstance() {
    static TasksPool instance;
    return instance;
}

void TasksPool::runTask(const std::string& name, std::function<void()> work) {
    // One that was waited for makes room, and is heard of with the new one's end.
    const auto earlier = running_.find(name);
    if (isForceStop() || (earlier != running_.end() && earlier->second->thread.joinable())) return;
    completed_.erase(name);
    if (isIdle()) scheduleUpdate();
    Task& task = *(running_[name] = std::make_unique<Task>());

    const auto run = [&task, name, work = std::move(work)] {
        try {
            work();
        } catch (const std::exception& error) {
            engine::logError("[TasksPool::runTask] \"%s\" failed: %s", name.c_str(), error.what());
        }
        task.done = true;
    };
    try {
        task.thread = std::jthread(run);
    } catch (const std::system_error&) {
        run(); // the system has no thread to spare
    }
}

void TasksPool::waitFor(const std::string& name) {
    const auto task = running_.find(name);
    if (task != running_.end() && task->second->thread.joinable()) task->second->thread.join();
}

void TasksPool::stop() {
    forceStop_ = true;
    unscheduleUpdate();
    running_.clear();
}

void TasksPool::scheduleUpdate() {
    engine::Stage::get().scheduler().schedule(this, tasksUpdateKey, [this](float) { updateTasks(); });
}

void TasksPool::unscheduleUpdate() {
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unschedule(this, tasksUpdateKey);
}

void TasksPool::updateTasks() {
    std::vector<std::string> finished;
    for (const auto& [name, task] : running_)
        if (task->done) finished.push_back(name);

    for (const std::string& name : finished) {
        completed_.insert(name);
        running_.erase(name); // first: a listener may ask for the same task again
        listeners_.each([&](TasksPoolListener& listener) { listener.onTaskCompleted(name); });
    }
    if (running_.empty()) unscheduleUpdate();
}
