#include "Classes/Memories/MemorySessionTimer.h"

void MemorySessionTimer::pauseTimer() {}
void MemorySessionTimer::resumeTimer() {}
void MemorySessionTimer::increasePauseLocker() {}
void MemorySessionTimer::decreasePauseLocker() {}
float MemorySessionTimer::getCurrentTimeLeft() const { return 0; }
