#pragma once

#include "engine/ui/Widget.h"

// Counts the time of a round of the memories' hidden-object game down.
class MemorySessionTimer : public engine::Widget {
public:
    static engine::RefPtr<MemorySessionTimer> create() { return engine::make<MemorySessionTimer>(); }

    float getCurrentTimeLeft() const;
    void pauseTimer();
    void resumeTimer();
    void increasePauseLocker();
    void decreasePauseLocker();
};
