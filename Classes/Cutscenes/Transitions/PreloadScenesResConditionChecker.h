#pragma once

#include "engine/core/RefCounted.h"

class PreloadSceneResTransitionLogic;

// Something that must be done before the pictures of the new scene may begin to load.
class PreloadScenesResConditionChecker {
public:
    PreloadScenesResConditionChecker();
    virtual ~PreloadScenesResConditionChecker();

    virtual bool isEnablePreloadSceneRes() { return true; }
    void setNotifier(PreloadSceneResTransitionLogic* notifier);

protected:
    void onPreloadScenesResConditionComplete();

private:
    engine::WeakPtr<PreloadSceneResTransitionLogic> notifier_;
};
