/*
 * Stores where a move leads before the setup hook runs, and passes the end on to a listener.
 */
#include "Classes/Cutscenes/Transitions/TransitionLogicBase.h"

void TransitionLogicBase::initWithTransitingSceneIDAndSceneMode(const std::string& sceneID, const std::string& modeID) {
    sceneID_ = sceneID;
    modeID_ = modeID;
    onInit();
}

void TransitionLogicBase::onTransitionLogicFinished() {
    // Holds this node through the call, in which the listener may release it.
    const engine::RefPtr<Node> alive(this);
    if (logicListener_) logicListener_->onTransitionLogicFinished();
}
