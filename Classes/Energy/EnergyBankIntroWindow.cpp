/*
 * Walks the player through one or two screens and reports each screen and button on the way.
 * Opening shows the first screen and sets the unlock flag at once, so the bank counts as unlocked
 * however the window is left. Continue closes the window if the sibling game is installed, and
 * otherwise swaps in the download screen. The two screens share popup_, the node whose hide track
 * plays next, and downloadShown_, which tells the handlers which screen is up.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Energy/EnergyBank.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/host/Platform.h"

using namespace offerServices;
using namespace gui;

// Introduces the energy bank, which fills from then on. Its second screen offers the sibling game to those who lack it.
class EnergyBankIntroWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    // The view may hold a newer design, whose names end in "_n".
    void onStartOpening(const BValue&) override {
        // Both must hold: a set profile flag still gives the older design if the view has no part
        // for the newer one.
        const bool newer = findPart("eb_introduction_n") && BGameManager::getInstance()->getProfileManager()->getBool("new_eb_intro_pop_up", false);
        // Each part has its unused design hidden and the other one played. popup_ is overwritten
        // on every pass and must end on the introduction, so that stays last in the list.
        for (const std::string part : {"qmr", "zuq", "eb_introduction"}) {
            show(getPartsParent(), newer ? part : part + "_n", false);
            popup_ = findPart(newer ? part + "_n" : part);
            playTrack(popup_.get(), "show");
        }
        EnergyBank::reportScreen(firstScreen);
        setStaticFlag("ENERGY_BANK_UNLOCK", true);
    }

    void onWidgetClickDown(engine::Widget* widget) override { playButtonSound(*widget); }

    void onWidgetClickUp(engine::Widget* widget) override {
        BaseWindow::onWidgetClickUp(widget);
        const std::string& name = widget->getName();
        if (name == "btn_close") {
            EnergyBank::reportButton("POPUP", downloadScreen, "close");
            closeThisWindow();
        } else if (name == "btn_continue" && !downloadShown_) {
            EnergyBank::reportButton("POPUP", firstScreen, "continue");
            if (GameDirector::getInstance().isZUQInstalled()) closeThisWindow();
            else showDownloadScreen();
        } else if (name == "btn_download") {
            EnergyBank::reportButton("POPUP", downloadScreen, "download");
            std::string link = DataManager::getInstance().getZUQDeeplink(ZDT_EB_DOWNLOAD_REWARD);
            DataManager::getInstance().makeDeeplinkRedirectedToStore(link, CPT_ENERGY_BANK);
            if (engine::platform::openUrl(link)) setPlayerFlag("USED_ZUQ_PROMO_LINK", true);
        }
    }

    void onStartClosing(const BValue&) override { playTrack(popup_.get(), "hide"); }

    // The player may come back with the game installed, which leaves nothing to offer. The
    // comparison relies on the order of the state values.
    void onGainFocus() override {
        if (GameDirector::getInstance().getZUQState() >= ZS_INSTALLED_LATEST_VERSION_AND_NOT_PLAYED) closeThisWindow();
    }

    // On the first screen the event is swallowed before the base class sees it; on the second the
    // base class decides.
    bool handleBackButtonReleaseEvent() override { return !downloadShown_ || BaseWindow::handleBackButtonReleaseEvent(); }

private:
    static constexpr const char *firstScreen = "ENERGY_BANK_INTRO_1", *downloadScreen = "ENERGY_BANK_INTRO_2";

    // The flag is set before the hide track starts, so a second tap on continue during the change
    // does nothing. popup_ moves to the new screen only after that track.
    void showDownloadScreen() {
        downloadShown_ = true;
        EnergyBank::reportScreen(downloadScreen);
        after(*this, playTrack(popup_.get(), "hide"), [this] {
            popup_ = findPart("eb_introduction_2");
            playTrack(popup_.get(), "show");
        });
    }

    engine::WeakPtr<engine::Node> popup_;
    bool downloadShown_ = false;
};

const WindowClass<EnergyBankIntroWindow> energyBankIntroWindowClass{"WND_ENERGY_BANK_INTRO"};
