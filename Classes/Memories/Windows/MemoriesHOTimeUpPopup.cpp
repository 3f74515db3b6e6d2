/*
 * Asks the player what to do when a round has run out of time. Using a booster and finishing a
 * video both end in resume(), which differs only in the flag it passes to the round; the shop
 * replaces the popup by the store, and giving up goes back to the map. The popup listens for ads
 * from the start of its opening to the start of its closing, and the main interface is locked
 * while it opens.
 */
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Offers/AdsManager.h"

using namespace memoryWindows;

namespace {

// Ties the request in onWidgetClickUp() to the check in onAdReceived().
const std::string moreTimeAd = "AD_REWARD";

// A round's time is up: go on for a booster or after a video, buy boosters, or give up. Its view says which of these it offers.
class MemoriesHOTimeUpPopup : public BaseWindow, public AdsManagerListener, public MSGTouchesLockProvider {
public:
    using BaseWindow::BaseWindow;

private:
    ~MemoriesHOTimeUpPopup() override { AdsManager::getInstance().delAdsManagerListener(this); }

    void onStartOpening(const BValue&) override {
        AdsManager::getInstance().addAdsManagerListener(this);
        // Held until onFinishOpening(), so that no tap reaches the main interface during the
        // opening.
        lockMainGui();
        report(eMetricType::PRELOSE_POPUP_OPEN);
    }

    void onFinishOpening() override { unlockMainGui(); }
    void onStartClosing(const BValue&) override { AdsManager::getInstance().delAdsManagerListener(this); }
    bool handleBackButtonReleaseEvent() override { return true; }

    void onWidgetClickUp(engine::Widget* widget) override {
        const std::string& name = widget->getName();
        if (name == "btn_use") {
            report(eMetricType::PRELOSE_USE_TIME_BOOSTER_UI);
            // False stands for going on with a booster, true in onAdReceived() for going on after
            // a video.
            resume(false);
        } else if (name == "btn_goshop") {
            openWndsSimultaneouslyWithCloseTogetherAction({getID()}, {{storeWindow, BValue::Map{{"metric_type", "OPEN"}, {"scroll_pos", "time_boosters"}}}});
        } else if (name == "btn_watch_ad") {
            report(eMetricType::PRELOSE_WATCH_AD);
            AdsManager::getInstance().showAd(moreTimeAd, eGivenResourceType::NONE);
        } else if (name == "btn_give_up" || name == "btn_close") {
            report(eMetricType::PRELOSE_SURRENDER);
            windows().runHOToMemMapTransition();
            closeThisWindow();
        }
    }

    void onAdReceived(const std::string& adID) override {
        // Rewards of other ads reach this listener too and must not resume the round.
        if (adID != moreTimeAd) return;
        report(eMetricType::RECEIVE_AD_REWARD_PRELOSE_POPUP, {{"ad_unit", adID}, {"amount", 1}});
        resume(true);
    }

    // The popup closes even if no round is current any more.
    void resume(bool afterVideo) {
        if (HOMemories* round = HOMemories::getCurrent()) round->resumeHOSession(afterVideo);
        closeThisWindow();
    }
};

// Three window IDs share this class. The code doesn't tell them apart: a button that a view lacks
// simply sends no click.
const WindowClass<MemoriesHOTimeUpPopup> timeUpClass{"MEM_HO_POPUP_TIME_UP_BOOSTER", "MEM_HO_POPUP_TIME_UP_GO_SHOP", "MEM_HO_POPUP_TIME_UP_AD"};

} // namespace
