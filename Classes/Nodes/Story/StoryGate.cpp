/*
 * Has StoryLine check the conditions of both goals, and adds or removes the gate as its listener.
 */
#include "Classes/Nodes/Story/StoryGate.h"

#include "Classes/Story/StoryLine.h"

StoryGate::StoryGate() {
    enableGoal_.setConditionsChecker(&StoryLine::getInstance());
    disableGoal_.setConditionsChecker(&StoryLine::getInstance());
}

void StoryGate::listenToStory(bool listen) {
    if (listen) StoryLine::getInstance().addStoryLineListener(this);
    else StoryLine::getInstance().delStoryLineListener(this);
}
