/*
 * Writes the remaining time into the label and plays the show or hide track when the state
 * changes.
 */
#include "Classes/Energy/EnergyTimer.h"

#include "Classes/Director/TimeHelper.h"
#include "Classes/Gui/NodeHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/text/Label.h"

void EnergyTimer::setRemainTime(int seconds) {
    if (auto* label = NodeHelper::getChild<engine::Label>("visual|lbl_timer", this)) label->setString(TimeHelper::getTimeStr(seconds, TimeHelper::TF_MINUTES));
}

void EnergyTimer::setShown(bool shown) {
    // Repeated calls play nothing, and as the timer starts out hidden, a first hide does nothing
    // either.
    if (std::exchange(shown_, shown) == shown) return;
    if (engine::Node* visual = getChildByName("visual")) BGameManager::getInstance()->getBGDManager()->playActionTrack(visual, shown ? "show" : "hide");
}
