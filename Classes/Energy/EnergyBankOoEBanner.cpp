/*
 * Chooses one of three banner layouts: claim when the bank's offer is unlocked, launch when the
 * sibling game is installed, and download otherwise. The same choice sets the suffix of the
 * reported screen name, so the two must change together.
 */
#include "Classes/Energy/EnergyBank.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Offers/SimpleServerOfferBanner.h"

using namespace offerServices;

// Tells the player who is out of energy that the bank is full, or that its letter waits.
class EnergyBankOoEBanner : public SimpleServerOfferBanner {
public:
    using SimpleServerOfferBanner::SimpleServerOfferBanner;

    void setupBanner(eServerOfferId, const std::string&) override {
        const bool claim = AdsManager::getInstance().getServerOfferState(SOI_ENERGY_BANK) == SOS_UNLOCKED;
        const bool installed = GameDirector::getInstance().isZUQInstalled();
        // Set before the banner is built, so it counts as showed even if the build fails. A claim
        // banner leaves the flag alone.
        if (!claim) setPlayerFlag("EB_FIRST_FULL_BANNER_SHOWED", true);
        engine::Node* banner = buildBanner("ENERGY_BANK_OOE_BANNER", claim ? "ooe_energy_claim" : installed ? "ooe_zuq_launch" : "ooe_zuq_load");
        // Without a banner no screen is reported and no button is wired.
        if (!banner) return;
        EnergyBank::reportScreen(std::string(screenID) + (claim ? "_claim" : installed ? "_play" : "_download"));
        gui::onTap(banner, "frame|btn_claim", [this] { claimEnergy(); });
        gui::onTap(banner, "frame|btn_launch", [] { EnergyBank::visitSibling(false, "POPUP", screenID); });
        gui::onTap(banner, "frame|btn_download", [] { EnergyBank::visitSibling(true, "POPUP", screenID); });
    }

private:
    static constexpr const char* screenID = "energy_bank_banner";

    // One action closes the no-energy window and opens the claim window, and the mail button goes,
    // since it leads to the same letter.
    void claimEnergy() {
        EnergyBank::reportButton("POPUP", screenID, "claim");
        windows().addOpenWndWithCloseWindowsTogetherAction({"WND_NO_ENERGY"}, "WND_ENERGY_BANK_CLAIM");
        if (hud()) hud()->setMailButtonEnabled(false);
    }
};

const GuiLayerClass<EnergyBankOoEBanner> energyBankBannerClass{"energy_bank_banner"};
