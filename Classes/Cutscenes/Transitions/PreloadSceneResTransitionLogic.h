#pragma once

#include "Classes/Cutscenes/Transitions/PreloadScenesResConditionChecker.h"
#include "Classes/Cutscenes/Transitions/TransitionLogicBase.h"
#include "Classes/Resources/Preloading/PreloadScenesResLogicListener.h"

// Lets the new scene's pictures load once the other logics agree, and waits for them.
class PreloadSceneResTransitionLogic : public TransitionLogicBase, private PreloadScenesResLogicListener {
public:
    using Checkers = std::vector<PreloadScenesResConditionChecker*>;

    static engine::RefPtr<PreloadSceneResTransitionLogic> create(const std::string& sceneID, const std::string& modeID, const Checkers& checkers);

    void initWithCheckers(const Checkers& checkers);
    void addPreloadScenesResConditionChecker(PreloadScenesResConditionChecker* checker);
    void delPreloadScenesResConditionChecker(PreloadScenesResConditionChecker* checker) { std::erase(checkers_, checker); }
    void tryNotifyAboutEnableLoadNewSceneResources();
    void onPreloadScenesResConditionComplete() { tryNotifyAboutEnableLoadNewSceneResources(); }

    int getExecutionPriotiry() const override { return 1; }
    bool isLogicFinish() override;

private:
    PreloadSceneResTransitionLogic();
    ~PreloadSceneResTransitionLogic() override;

    void onInit() override { tryNotifyAboutEnableLoadNewSceneResources(); }
    void onOpeningSceneResPreloadFinish(const std::string&) override { onTransitionLogicFinished(); }
    // The first scene of a run is told of in this way alone.
    void onResForFirstScenePreloaded() override { onTransitionLogicFinished(); }

    Checkers checkers_;
};
