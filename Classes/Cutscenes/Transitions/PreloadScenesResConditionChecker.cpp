#include "Classes/Cutscenes/Transitions/PreloadScenesResConditionChecker.h"

#include "Classes/Cutscenes/Transitions/PreloadSceneResTransitionLogic.h"

PreloadScenesResConditionChecker::PreloadScenesResConditionChecker() = default;

PreloadScenesResConditionChecker::~PreloadScenesResConditionChecker() {
    if (notifier_) notifier_->delPreloadScenesResConditionChecker(this);
}

void PreloadScenesResConditionChecker::setNotifier(PreloadSceneResTransitionLogic* notifier) { notifier_ = notifier; }

void PreloadScenesResConditionChecker::onPreloadScenesResConditionComplete() {
    if (notifier_) notifier_->onPreloadScenesResConditionComplete();
}
