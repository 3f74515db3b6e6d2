/*
 * Leads the player through two pages inside one window. The first opens with the window; closing
 * it plays its way out and brings the second, and closing that closes the window. inputEnabled_ is
 * off while pages change and while the window closes, so that no press lands in between. Which
 * page is visible decides both what closing does and which screen the metrics name.
 */
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "engine/actions/Changes.h"
#include "engine/ui/Layout.h"

using namespace offerServices;
using namespace gui;
using engine::Node;
using engine::Widget;

// Invites the player, once, to sign in to the maker's account. Who closes its first page is told on a second where to do so later.
class SablewrightIDWelcomeWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void setupWindowView() override {
        BaseWindow::setupWindowView();
        // Pages are built only when missing, so a repeated call reuses them.
        if (!firstPage_) firstPage_ = buildPage("window_1");
        if (!secondPage_) secondPage_ = buildPage("window_2");
        if (!firstPage_) return;
        // The first page sets the size for both, so without it there is nothing to lay out.
        getContainer()->setContentSize(firstPage_->getContentSize());
        for (Node* page : {firstPage_.get(), secondPage_.get()})
            if (page) centreIn(*page, *getContainer());
    }

    void onStartOpening(const BValue&) override {
        // runCloseAction switches input off, so each opening has to switch it on again.
        inputEnabled_ = true;
        if (secondPage_) secondPage_->setVisible(false);
        // Set as the window opens, so the invitation counts as shown whatever the player does with
        // it.
        setStaticFlag("SWID_WELC_SHOWED", true);
    }

    void runOpenAction() override {
        // The base class's open action isn't run here, so the window and its container are made
        // visible by hand, and openActionFinish is called when the first page has come in.
        for (Node* node : std::initializer_list<Node*>{this, getContainer()}) {
            node->setOpacity(255);
            node->setVisible(true);
        }
        fitToScreen();
        if (Node* blackout = getBlackout()) {
            blackout->setOpacity(0);
            blackout->runAction(engine::fadeTo(0.3, 100));
        }
        showPage(firstPage_.get(), [this] { openActionFinish(); });
    }

    void runCloseAction() override {
        inputEnabled_ = false;
        // Comes before the base class's close action, so that it can't stop anything that one
        // starts.
        stopAllActions(); // a page may be on its way
        BaseWindow::runCloseAction();
        fitToScreen();
    }

    // Does the same as the close button, but without reporting a tap.
    void onBlackoutTouched() override { closePage(); }

    void onWidgetClickDown(Widget* widget) override {
        if (!inputEnabled_) return;
        BaseWindow::onWidgetClickDown(widget);
        if (widget->getName().starts_with("btn_")) playTapSound();
    }

    void onWidgetClickUp(Widget* widget) override {
        if (!inputEnabled_) return;
        // The first page's button closes only that, whatever such buttons do elsewhere.
        playWidgetReleaseSound(widget);
        const std::string& name = widget->getName();
        if (name == "blackout") onBlackoutTouched();
        if (name == "btn_faq") server().showSablewrightFaq();
        if (name == "btn_action") {
            reportTap("sign_in");
            server().showSablewrightIdView();
        }
        if (name == "btn_close") {
            // Reported before closing, while the page the player pressed on is still the visible
            // one.
            reportTap("close");
            closePage();
        }
    }

private:
    Node* buildPage(const std::string& name) {
        Node* page = buildPart("SOF_SWID_SING_UP", name, getContainer());
        if (!page) return nullptr;
        page->setVisible(false);
        checkAndRegisterWidgets(page);
        return page;
    }

    void fitToScreen() { getContainer()->setScale(GuiManager::getUISkinAdaptive() == "SQUARE" ? 0.8f : 1); }
    // False when the first page couldn't be built, so closing then ends the window directly.
    bool isOnFirstPage() const { return firstPage_ && firstPage_->isVisible(); }
    const char* screenID() const { return isOnFirstPage() ? "sable_id_pop_up_1" : "sable_id_pop_up_2"; }
    void reportTap(const char* button) { report(eMetricType::SWID_TAP, {{"screen_type", "POPUP"}, {"screen_id", screenID()}, {"button_id", button}}); }

    void showPage(Node* page, std::function<void()> then) {
        // The follow-up must run even without a page, or the opening would never finish and input
        // would stay off.
        if (!page) return then();
        const double seconds = playTrack(page, "show");
        // The first grows from nothing; the second comes as its track has it.
        if (page == firstPage_ || seconds == 0) page->setVisible(true);
        // A track starts the page from scale 0; without one it has to stand at full size at once.
        if (page == firstPage_) page->setScale(seconds > 0 ? 0 : 1);
        after(*this, seconds, std::move(then));
        // For the second page this names the right screen even before it is visible, because
        // closePage has already hidden the first.
        report(eMetricType::SWID_SHOWN, {{"screen_id", screenID()}});
    }

    void closePage() {
        // Either the second page is up or there is none to go to, so the window itself closes.
        if (!isOnFirstPage() || !secondPage_) {
            if (hud()) hud()->requestStartingWindowHandling();
            return closeThisWindow();
        }
        inputEnabled_ = false;
        // The track starts at once, and its length is the wait before the pages change. Input
        // comes back only when the second page has fully arrived.
        after(*this, playTrack(firstPage_.get(), "hide"), [this] {
            firstPage_->setVisible(false);
            showPage(secondPage_.get(), [this] { inputEnabled_ = true; });
        });
    }

    // Weak, so a page that is gone reads as null instead of dangling.
    engine::WeakPtr<Node> firstPage_, secondPage_;
    bool inputEnabled_ = true;
};

const WindowClass<SablewrightIDWelcomeWindow> welcomeWindowClass{"WND_SABLEWRIGHT_ID_WELCOME"};
