#pragma once

#include "Classes/Story/Goal.h"
#include "Classes/Story/StoryLineListener.h"

#include <string>

// What a node has that is there only for a stretch of the story: a goal that brings it and one that takes it away.
// Nothing is saved; the node asks when its scene is built, and listens while something can still change.
class StoryGate : public StoryLineListener {
public:
    StoryGate();

    void setEnableGoalExpression(const std::string& expression) { enableGoal_.setupCheckedExpression(expression); }
    void setDisableGoalExpression(const std::string& expression) { disableGoal_.setupCheckedExpression(expression); }
    const std::string& getEnableGoalExpression() const { return enableGoal_.getGoalExpression(); }
    const std::string& getDisableGoalExpression() const { return disableGoal_.getGoalExpression(); }

protected:
    bool hasEnableGoal() const { return !getEnableGoalExpression().empty(); }
    bool hasDisableGoal() const { return !getDisableGoalExpression().empty(); }
    // Without a goal, from the start.
    bool hasCome() const { return !hasEnableGoal() || enableGoal_.isReached(); }
    bool hasGone() const { return hasDisableGoal() && disableGoal_.isReached(); }
    bool isPresent() const { return hasCome() && !hasGone(); }
    // Whether one of its goals is still ahead.
    bool isWaiting() const { return !hasCome() || (hasDisableGoal() && !hasGone()); }
    void listenToStory(bool listen);

private:
    Goal enableGoal_, disableGoal_;
};
