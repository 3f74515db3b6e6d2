#include "Classes/Quests/QuestsVisualisationOrderController.h"

void QuestsVisualisationOrderController::setQuestsPanelEnable(bool enabled) { setVisible(enabled); }

void QuestsVisualisationOrderController::setQuestsBtnEnable(bool) {}

void QuestsVisualisationOrderController::setExplorationModeState(bool) {}

void QuestsVisualisationOrderController::setNeedToShowCollectionTracked(bool) {}

bool QuestsVisualisationOrderController::isAutoUpdateActive() const { return false; }

bool QuestsVisualisationOrderController::isForbidShowItemPopupThrowAutoUpdate() const { return false; }
