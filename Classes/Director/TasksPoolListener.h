#pragma once

#include <string>

// Leaves the pool when it is destroyed.
class TasksPoolListener {
public:
    virtual ~TasksPoolListener();
    virtual void onTaskCompleted(const std::string& name) {}
};
