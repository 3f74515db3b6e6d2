#include "Classes/Quests/QuestsVisualisationOrderController.h"

#include "Classes/Gui/GuiClasses.h"

const GuiLayerClass<QuestsVisualisationOrderController> questsLayerClass{"quests", "quests_mem"};

void QuestsVisualisationOrderController::setQuestsPanelEnable(bool enabled) { setVisible(enabled); }

void QuestsVisualisationOrderController::setQuestsBtnEnable(bool) {}

void QuestsVisualisationOrderController::setExplorationModeState(bool) {}

void QuestsVisualisationOrderController::setNeedToShowCollectionTracked(bool) {}

bool QuestsVisualisationOrderController::isAutoUpdateActive() const { return false; }

bool QuestsVisualisationOrderController::isForbidShowItemPopupThrowAutoUpdate() const { return false; }
