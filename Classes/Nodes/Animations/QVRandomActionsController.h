#pragma once

#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Story/Goal.h"
#include "Classes/Story/StoryLineListener.h"
#include "corvel/view/BGDInfo.h"
#include "engine/scene/Node.h"

// Idle life in a scene: now and then it puts one of its children somewhere inside its polygons and plays one of that child's
// tracks with "action" in the name. Two goals say in which stretch of the story.
class QVRandomActionsController : public engine::Node, private engine::NodeExtListener, private StoryLineListener, private MainSessionGuiListener {
public:
    // Numbered as views store them.
    enum eRandomScaleMode : int { RSM_NONE, RSM_X_ONLY, RSM_Y_ONLY, RSM_BOTH, RSM_BOTH_PROPORTIONALLY };

    QVRandomActionsController();
    void onNodeSetup() override;

    // False when its stretch of the story is over; else it follows the story from now on.
    bool checkTopicalityForStoryLine();
    bool isActiveInStory() const;

    // A track that is playing goes on to its end.
    void stopRandomActionsLogic();
    void resumeRandomActionsLogic();
    // From now on this child alone acts.
    void setFixedActionNode(const std::string& name);

    void setStartDelay(float seconds) { startDelay_ = seconds; }
    float getStartDelay() const { return startDelay_; }
    // These two ignore 0.
    void setMinDelay(float seconds);
    float getMinDelay() const { return minDelay_; }
    void setMaxDelay(float seconds);
    float getMaxDelay() const { return maxDelay_; }
    void setIsRandomX(bool random) { randomX_ = random; }
    bool isRandomX() const { return randomX_; }
    void setIsRandomY(bool random) { randomY_ = random; }
    bool isRandomY() const { return randomY_; }
    void setRandomScaleMode(eRandomScaleMode mode) { scaleMode_ = mode; }
    eRandomScaleMode getRandomScaleMode() const { return scaleMode_; }
    void setMinRandomScale(float factor) { minScale_ = factor; }
    float getMinRandomScale() const { return minScale_; }
    void setMaxRandomScale(float factor) { maxScale_ = factor; }
    float getMaxRandomScale() const { return maxScale_; }
    // By how much a factor must differ from the one before.
    void setScaleOffset(float offset) { scaleOffset_ = offset; }
    float getScaleOffset() const { return scaleOffset_; }
    void setStopOnCS(bool stop) { stopOnCS_ = stop; }
    bool isStopOnCS() const { return stopOnCS_; }
    void setEnableGoalExpression(const std::string& expression) { enableGoal_.setupCheckedExpression(expression); }
    const std::string& getEnableGoalExpression() const { return enableGoal_.getGoalExpression(); }
    void setDisableGoalExpression(const std::string& expression) { disableGoal_.setupCheckedExpression(expression); }
    const std::string& getDisableGoalExpression() const { return disableGoal_.getGoalExpression(); }

protected:
    ~QVRandomActionsController() override;

private:
    struct sRandomActionNodeInfo {
        engine::RefPtr<engine::Node> node;
        std::vector<std::string> tracks;
        std::string runningTrack;
        engine::Vec2 initialScale;
    };
    struct Area {
        BGDPoly poly;
        engine::Rect box;
    };

    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;
    void onStoryPointReached(const std::string& point) override;
    void onTransitionEffectHideBegin(const std::string& transitionID) override;

    bool hasBegun() const { return getEnableGoalExpression().empty() || enableGoal_.isReached(); }
    void initPolies();
    void runRandomTrackAfterDelay(float seconds);
    void runRandomTrack();
    sRandomActionNodeInfo* pickActor();
    engine::Vec2 randomPlaceIn(const engine::Rect& box, engine::Vec2 place) const;
    void setupRandomPosition(engine::Node& actor);
    void setupRandomScale(const sRandomActionNodeInfo& actor);

    Goal enableGoal_, disableGoal_;
    std::vector<sRandomActionNodeInfo> actors_;
    sRandomActionNodeInfo *current_ = nullptr, *fixed_ = nullptr;

    bool hasPolygons_ = false;
    std::optional<engine::Rect> startBox_; // until it has been used
    std::vector<Area> areas_;
    std::vector<float> areaWeights_;

    float startDelay_ = 0, minDelay_ = 0, maxDelay_ = 0;
    bool randomX_ = true, randomY_ = true, stopOnCS_ = true;
    eRandomScaleMode scaleMode_ = RSM_NONE;
    float minScale_ = 0, maxScale_ = 0, scaleOffset_ = 0;
    engine::Vec2 lastScale_{-99999, -99999};
};
