#include "Classes/Cutscenes/Transitions/PreloadSceneResTransitionLogic.h"

#include "Classes/Resources/Preloading/PreloadScenesResLogic.h"
#include "Classes/Resources/ResourcesManageToolset.h"

#include <algorithm>

namespace {
PreloadScenesResLogic* scenesPreloader() { return ResourcesManageToolset::getInstance().getPreloadScenesResLogic(); }
}

PreloadSceneResTransitionLogic::PreloadSceneResTransitionLogic() {
    if (scenesPreloader()) scenesPreloader()->addPreloadScenesResLogicListener(this);
}

PreloadSceneResTransitionLogic::~PreloadSceneResTransitionLogic() {
    if (scenesPreloader()) scenesPreloader()->delPreloadScenesResLogicListener(this);
}

engine::RefPtr<PreloadSceneResTransitionLogic> PreloadSceneResTransitionLogic::create(const std::string& sceneID, const std::string& modeID,
                                                                                      const Checkers& checkers) {
    const auto logic = engine::RefPtr<PreloadSceneResTransitionLogic>::adopt(new PreloadSceneResTransitionLogic);
    logic->initWithCheckers(checkers);
    logic->initWithTransitingSceneIDAndSceneMode(sceneID, modeID);
    return logic;
}

void PreloadSceneResTransitionLogic::initWithCheckers(const Checkers& checkers) {
    for (PreloadScenesResConditionChecker* checker : checkers) addPreloadScenesResConditionChecker(checker);
}

void PreloadSceneResTransitionLogic::addPreloadScenesResConditionChecker(PreloadScenesResConditionChecker* checker) {
    if (!checker || std::ranges::count(checkers_, checker) > 0) return;
    checkers_.push_back(checker);
    checker->setNotifier(this);
}

void PreloadSceneResTransitionLogic::tryNotifyAboutEnableLoadNewSceneResources() {
    if (std::ranges::all_of(checkers_, &PreloadScenesResConditionChecker::isEnablePreloadSceneRes))
        ResourcesManageToolset::getInstance().getResConverstionActionsDelegate().onEnableLoadNewSceneResources();
}

bool PreloadSceneResTransitionLogic::isLogicFinish() { return !scenesPreloader() || scenesPreloader()->isOpeningSceneResPreload(); }
