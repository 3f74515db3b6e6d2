#include "Classes/Achievements/Collectibles/CollectiblesWindow.h"

engine::Vec2 CollectiblesWindow::getTrackBtnWorldPositionForTutorial() const { return {}; }
