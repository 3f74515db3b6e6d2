#include "Classes/Memories/Windows/MemoriesHOCompletePopup.h"

float MemoriesHOCompletePopup::getCompletePopupScale() const { return 1; }
engine::Vec2 MemoriesHOCompletePopup::getShardIconWorldPosition() const { return {}; }
void MemoriesHOCompletePopup::runLabelZoomAction() {}
float MemoriesHOCompletePopup::getLabelZoomActionDuration() const { return 0; }
void MemoriesHOCompletePopup::setBlackoutVisible(bool, float) {}
