/*
 * Shows one of several popups, picked by how far the player has come with the sibling game, and
 * leads on by a link. onStartOpening stores that state in siblingState_, and the popup's name, its
 * buttons and the metrics all follow from it. The open and close actions then animate the popup
 * found at that point. A press on play or download reports, starts closing the window and opens
 * the link after a short delay.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/DelayedLink.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "engine/actions/Easing.h"

using namespace offerServices;
using namespace gui;
using engine::Node;
using engine::Widget;

// Invites the player who has finished the story to the sibling game: to get it, or to come back to it.
class EndGameInvitationWindow : public BaseWindow, public MSGTouchesLockProvider {
public:
    using BaseWindow::BaseWindow;

    void onStartOpening(const BValue&) override {
        initStartState();
        report(eMetricType::SCREEN_SHOW, {{"screen_type", "POPUP"}, {"screen_id", popupName()}});
    }

    void runOpenAction() override {
        // Without a popup there is nothing to animate, so the opening ends at once instead of
        // waiting for an animation that never starts.
        if (!popup_) return openActionFinish();
        if (Node* backdrop = findPart("back_layout")) {
            backdrop->setOpacity(0);
            backdrop->setVisible(true);
            backdrop->runAction(engine::fadeIn(getOpenTime()));
        }
        popup_->setVisible(true);
        popup_->setPosition(popup_->getParent()->getContentSize().toVec() / 2);
        scaleIn(*this, popup_.get(), getScale());
    }

    // The day counts only once the opening is through, not when it begins.
    void onFinishOpening() override { profile().saveEndGamePopupDay(); }

    void runCloseAction() override {
        if (!popup_) return closeActionFinish();
        if (Node* backdrop = findPart("back_layout")) backdrop->runAction(engine::fadeOut(getCloseTime()));
        popup_->runAction(engine::eased(engine::Ease::PowerIn, engine::scaleTo(getCloseTime(), 0)));
        // Waits as long as the fade and the shrinking take, so the window ends only after both
        // have run.
        after(*this, getCloseTime(), [this] { closeActionFinish(); });
    }

    void onWidgetClickDown(Widget* widget) override {
        BaseWindow::onWidgetClickDown(widget);
        playButtonSound(*widget);
    }

    void onWidgetClickUp(Widget* widget) override {
        BaseWindow::onWidgetClickUp(widget);
        const std::string& name = widget->getName();
        if (name == "btn_close") closeThisWindow();
        if (name == "btn_play") onBtnPlayClicked();
        if (name == "btn_download") onBtnDownloadClicked();
    }

private:
    // Both links wait this long after the window was told to close.
    static constexpr double linkDelay = 0.3;

    // Whatever is installed, the states come in threes: never played, played recently, played long ago.
    std::string popupName() const {
        // The remainder needs the known states to be numbered from 1 in this order: 1 and 4 give
        // the first name, 3 and 6 the third. An unknown state gives an empty name, and popup_ then
        // stays null.
        constexpr const char* popups[] = {"exp_zuq_download", "exp_zuq_return", "exp_zuq_return_reward"};
        const bool known = siblingState_ > ZS_UNKNOWN && siblingState_ <= ZS_INSTALLED_LATEST_VERSION_AND_PLAYED_LONG_AGO;
        return known ? popups[(siblingState_ - 1) % 3] : "";
    }

    // Relies on the order of the enumerators: this state and those after it count as playable, the
    // ones before it lead to the download.
    bool isSiblingPlayable() const { return siblingState_ >= ZS_INSTALLED_LATEST_VERSION_AND_NOT_PLAYED; }

    void initStartState() {
        siblingState_ = GameDirector::getInstance().getZUQState();
        // The state must be read first, because popupName() is worked out from it.
        popup_ = popupName().empty() ? nullptr : findPart(popupName());
        // Hides the chosen popup along with the others; runOpenAction makes it visible again.
        for (const auto& child : getPartsParent()->getChildren()) child->setVisible(false);
        updateButtons();
    }

    void updateButtons() {
        // Only this popup stands both for a sibling that is absent and for one installed but never
        // played, so it alone has to choose between two buttons.
        if (popupName() != "exp_zuq_download") return;
        for (const auto& [button, offered] : {std::pair{"frame|btn_play", isSiblingPlayable()}, {"frame|btn_download", !isSiblingPlayable()}}) {
            show(popup_.get(), button, offered);
            setTouchable(popup_.get(), button, offered);
        }
    }

    void leaveBy(const char* button) {
        report(eMetricType::CROSSPROMO_BUTTON_PRESSED, {{"screen_type", "POPUP"}, {"screen_id", popupName()}, {"button_id", button}});
        closeThisWindow();
    }

    void onBtnPlayClicked() {
        // Must come before the state is read again: the report names the popup by siblingState_,
        // and should name the one the player saw.
        leaveBy("play");
        siblingState_ = GameDirector::getInstance().getZUQState(); // it may have been removed meanwhile
        if (isSiblingPlayable()) playZUQ();
        else downloadZUQ();
    }

    void onBtnDownloadClicked() {
        leaveBy("download");
        downloadZUQ();
    }

    void playZUQ() {
        // Goes by the state that onBtnPlayClicked has just read, not by the one the popup was
        // chosen for.
        const bool rewarded = siblingState_ == ZS_INSTALLED_LATEST_VERSION_AND_PLAYED_LONG_AGO;
        openLinkAfter(linkDelay, *this, DataManager::getInstance().getZUQDeeplink(rewarded ? ZDT_EGI_PLAY_REWARD : ZDT_EGI_PLAY_NO_REWARD));
    }

    void downloadZUQ() {
        std::string link = DataManager::getInstance().getZUQDeeplink(ZDT_EGI_DOWNLOAD);
        DataManager::getInstance().makeDeeplinkRedirectedToStore(link, CPT_END_GAME_INVITATION);
        openLinkAfter(linkDelay, *this, link);
    }

    eZUQState siblingState_ = ZS_UNKNOWN;
    // Doesn't keep the popup alive, hence the null checks before animating it.
    engine::WeakPtr<Node> popup_;
};

const WindowClass<EndGameInvitationWindow> endGameInvitationClass{"WND_END_GAME_INVITATION"};
