#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Energy/EnergyBar.h"
#include "Classes/Energy/EnergyTimer.h"
#include "Classes/Hud/Buttons/HintButton.h"
#include "Classes/Hud/Buttons/TimeBoostButton.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Inventory/PointsLblAnimator.h"
#include "Classes/Offers/AdsManager.h"

#include <algorithm>

// --- Energy

void MainSessionGui::onInventorySystemSetEnergy(int energy) {
    if (auto* bar = getElement<EnergyBar>(MGE_BTN_ENERGY)) bar->setEnergy(energy);
}

void MainSessionGui::onInventorySystemAddEnergy(int added, int energy) {
    if (auto* bar = getElement<EnergyBar>(MGE_BTN_ENERGY)) bar->addEnergy(added, energy);
}

void MainSessionGui::onInventorySystemUseEnergy(int used, int energy) {
    if (auto* bar = getElement<EnergyBar>(MGE_BTN_ENERGY)) bar->useEnergy(used, energy);
}

void MainSessionGui::setupCountActionTimeForEnergyBar(float seconds) {
    if (auto* bar = getElement<EnergyBar>(MGE_BTN_ENERGY)) bar->setTimeForNextAction(seconds);
}

void MainSessionGui::setMailButtonEnabled(bool enabled) {
    if (auto* bar = getElement<EnergyBar>(MGE_BTN_ENERGY)) bar->setMailButtonEnabled(enabled);
}

// --- The time until energy comes back. The timer comes and goes only in a scene that has appeared.

void MainSessionGui::onInventorySystemEnergyRestoreStarted() {
    auto* timer = getElement<EnergyTimer>(MGE_ENERGY_TIMER);
    if (!timer || !sceneAppeared_ || timer->isShown()) return;
    timer->show();
    timer->setRemainTime(InventorySystem::getInstance().getEnergyRestoreTime());
}

void MainSessionGui::onInventorySystemUpdateEnergyRestoreRemainTime(int seconds) {
    auto* timer = getElement<EnergyTimer>(MGE_ENERGY_TIMER);
    if (!timer) return;
    timer->setRemainTime(std::max(seconds, 0));
    auto* bar = getElement<EnergyBar>(MGE_BTN_ENERGY);
    if (bar && seconds == 1 && sceneAppeared_ && timer->isShown()) bar->runRestoreAnim();
}

void MainSessionGui::onInventorySystemEnergyRestoreStopped() {
    if (auto* timer = getElement<EnergyTimer>(MGE_ENERGY_TIMER); timer && sceneAppeared_) timer->hide();
}

// Catches up with what has happened between two scenes.
void MainSessionGui::updateEnergyTimer() {
    auto* timer = getElement<EnergyTimer>(MGE_ENERGY_TIMER);
    const bool restoring = InventorySystem::getInstance().isEnergyRestoreActive();
    if (!timer || timer->isShown() == restoring) return;
    if (restoring) return timer->show();
    if (auto* bar = getElement<EnergyBar>(MGE_BTN_ENERGY)) bar->runRestoreAnim();
    timer->hide();
}

// --- When what was flying has landed

void MainSessionGui::resumeCounting(eMainGuiElementID id) {
    if (auto* counter = getElement<PointsLblAnimator>(id)) counter->resumePointsUpdating();
}

void MainSessionGui::runEnergyBarLighting() {
    playElementTrack(MGE_BTN_ENERGY, "light_pulse");
    resumeCounting(MGE_BTN_ENERGY);
}

void MainSessionGui::runShardsBtnAnimation() {
    playElementTrack(MGE_BTN_SHARDS, "light_pulse");
    resumeCounting(MGE_BTN_SHARDS);
}

void MainSessionGui::lightHintButton() {
    if (auto* button = getElement<HintButton>(MGE_BTN_HINT)) button->hintReloadFinish();
}

void MainSessionGui::lightTimeBoosterButton(bool withAd) {
    if (auto* button = getElement<TimeBoostButton>(MGE_BTN_TIME_BOOST)) button->reloadFinish();
    if (withAd) AdsManager::getInstance().receiveAd("VIDEO_REWARD");
}
