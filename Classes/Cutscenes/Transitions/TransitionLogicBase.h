#pragma once

#include "Classes/Cutscenes/Transitions/TransitionLogicListener.h"
#include "engine/scene/Node.h"

// Something that happens in the dark between two scenes, and holds the new one back until it is finished.
// It lies over the whole screen for one opening, and may show views of its own.
class TransitionLogicBase : public engine::Node {
public:
    void initWithTransitingSceneIDAndSceneMode(const std::string& sceneID, const std::string& modeID);
    const std::string& getTransitingSceneID() const { return sceneID_; }
    const std::string& getTransitingSceneMode() const { return modeID_; }
    void setTransitionLogicListener(TransitionLogicListener* listener) { logicListener_ = listener; }

    // The highest runs first.
    virtual int getExecutionPriotiry() const { return 0; }
    virtual void onTransitionFadeInStart() {}
    virtual void onTransitionFadeInFinish() {}
    virtual void onTransitionFadeOutStart() {}
    virtual void onTransitionFadeOutFinish() {}
    // Again and again, until it is finished.
    virtual void runLogic() {}
    virtual bool isLogicFinish() { return true; }
    virtual void onBeforeDeletingLogic() {}

protected:
    virtual void onInit() {}
    void onTransitionLogicFinished();

private:
    std::string sceneID_, modeID_;
    TransitionLogicListener* logicListener_ = nullptr;
};
