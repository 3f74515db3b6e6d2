#include "Classes/Energy/EnergyBank.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "engine/host/Platform.h"
#include "engine/ui/LoadingBar.h"

using namespace offerServices;
using namespace gui;

namespace {

constexpr int capacity = 100;

void openInfo() { windows().addOpenWndAction("WND_ENERGY_BANK_INFO"); }

} // namespace

bool EnergyBank::isEnergyBankFilled() { return inventory().getEnergySpent() > capacity; }

void EnergyBank::reportScreen(const std::string& screenID) { report(eMetricType::SCREEN_SHOW, {{"screen_type", "POPUP"}, {"screen_id", screenID}}); }

void EnergyBank::reportButton(const std::string& screenType, const std::string& screenID, const std::string& buttonID) {
    report(eMetricType::CROSSPROMO_BUTTON_PRESSED, {{"screen_type", screenType}, {"screen_id", screenID}, {"button_id", buttonID}});
}

void EnergyBank::visitSibling(bool download, const std::string& screenType, const std::string& screenID) {
    reportButton(screenType, screenID, download ? "download" : "play");
    std::string link = DataManager::getInstance().getZUQDeeplink(ZDT_EB_CLAIM);
    if (download) DataManager::getInstance().makeDeeplinkRedirectedToStore(link, CPT_ENERGY_BANK);
    engine::platform::openUrl(link);
}

// A tap on the bank is one on its "i_button".
void EnergyBank::onNodeSetup() {
    onTap(this, "safe_op_download|button", [] { visitSibling(true, "GENERAL", "WND_PAUSE"); });
    onTap(this, "safe_op_launch|button", [] { visitSibling(false, "GENERAL", "WND_PAUSE"); });
    onTap(this, "i_button", openInfo);
    setClickCallback([](Widget&) { openInfo(); });
    setTouchCallback([](Widget& bank, engine::TouchPhase phase) {
        auto* info = NodeHelper::getChild<Widget>("i_button", &bank);
        if (!info || phase == engine::TouchPhase::Moved) return;
        info->setHighlighted(phase == engine::TouchPhase::Began);
        if (phase == engine::TouchPhase::Began) playTapSound();
    });
}

void EnergyBank::setEnergy(int units) {
    if (auto* bar = NodeHelper::getChild<engine::LoadingBar>("clip_bar|progress_bar", this)) bar->setPercent(static_cast<float>(units));
    setText(this, "lbl_energy", std::to_string(std::min(units, capacity)) + " / " + std::to_string(capacity));
    const bool full = units >= capacity, installed = GameDirector::getInstance().isZUQInstalled();
    if (const Node* place = NodeHelper::getChild(full ? "energy_bank_filled" : "energy_bank_not_filled", getParent())) setPosition(place->getPosition());
    for (const auto& [look, shown] : {std::pair<std::string, bool>("safe_cl", !full), {"safe_op_download", full && !installed}, {"safe_op_launch", full && installed}}) {
        show(this, look, shown);
        gui::setEnabled(this, look + "|button", shown);
    }
}

void EnergyBank::playOnOpenSafes(const std::string& track) {
    for (const char* rays : {"safe_op_download|safe_op|anim", "safe_op_launch|safe_op|anim"}) playTrack(NodeHelper::getChild(rays, this), track);
}
