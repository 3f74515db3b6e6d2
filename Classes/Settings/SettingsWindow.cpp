#include "Classes/Settings/SettingsWindow.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Windows/InfoWindow.h"
#include "Classes/Nodes/QVScrollView.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/Advertisment.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Settings/SablewrightAccountPanel.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/text/Label.h"

#include <climits>

using namespace offerServices;
using namespace gui;
using engine::Node;
using engine::Widget;

namespace {

constexpr double fadeTime = 0.3;
constexpr const char* blockerName = "tempLayout";

void cascadeOpacity(Node& node) {
    node.setCascadeOpacity(true);
    for (const auto& child : node.getChildren()) cascadeOpacity(*child);
}

const WindowClass<SettingsWindow> settingsWindowClass{"WND_SETTINGS"};

} // namespace

SettingsWindow::SettingsWindow(const sWindowInfo& info) : BaseWindow(info) {
    AdsManager::getInstance().addAdsManagerListener(this);
    GameDirector::getInstance().addListener(this);
}

SettingsWindow::~SettingsWindow() {
    AdsManager::getInstance().delAdsManagerListener(this);
    Advertisment::getInstance().delAdvertismentListener(this);
}

// --- Being built

void SettingsWindow::onNodeConstructed(Node* node) {
    BaseWindow::onNodeConstructed(node);
    const std::string& name = node->getName();
    if (name == "background") node->setVisible(false); // the body of the language's question
    if (name == "upper_shadow") upperShadow_ = node;
    if (name == "bottom_shadow") bottomShadow_ = node;
    if (auto* slider = dynamic_cast<SliderWithMoveLimiter*>(node); slider && name == "slider") slider_ = slider;
    if (auto* label = dynamic_cast<engine::Label*>(node); label && label->getName() == "lbl_lang")
        label->setString(BStringManager::fillText(label->getString(), {getLanguageName(getCurrentLanguage(false))}));
}

void SettingsWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    if (slider_ && !slider_->isVisible()) slider_ = nullptr; // the view does without
    scrollView_ = NodeHelper::getChild<QVScrollView>("scroll_view", mainPanel());
    accountPanel_ = NodeHelper::getChild<SablewrightAccountPanel>("swid", scrollView_.get());
    if (scrollView_) fullListHeight_ = scrollView_->getInnerContainerSize().height;
    if (accountPanel_) accountPanel_->initPanel();
    if (Node* languages = findPart(languagePanel_.name)) languages->setNodeExtListener(this);

    pendingLanguage_ = getCurrentLanguage(false);
    chooseLanguage(pendingLanguage_, false);
    setupSliderMinimums();
}

// --- Opening and closing

void SettingsWindow::onStartOpening(const BValue&) {
    // Nobody writes this key, so every opening asks. That is as well: the player may have changed the account on its pages.
    if (BGameManager::getInstance()->getProfileManager()->getString("swid_email", "").empty()) server().queryGetPlayerProfileVXN();
    Advertisment::getInstance().addAdvertismentListener(this);
    enableConsentBanner();
    initScrollView();
    report(eMetricType::SETTINGS_OPEN);
    updateFacebookUI();
    updateAccountNotifications();
    resetPanels();
    wireLanguageRows();
}

void SettingsWindow::onStartClosing(const BValue&) { Advertisment::getInstance().delAdvertismentListener(this); }

void SettingsWindow::runCloseAction() {
    closeOpennedPanel(false);
    BaseWindow::runCloseAction();
}

bool SettingsWindow::handleBackButtonReleaseEvent() { return closeOpennedPanel(true) || BaseWindow::handleBackButtonReleaseEvent(); }

bool SettingsWindow::closeOpennedPanel(bool showMainPanel) {
    updateAccountNotifications();
    if (languagePanel_.state == PanelState::Shown || languagePanel_.state == PanelState::FadingOut) {
        closeLanguagePanel(showMainPanel);
        closeLangPopup(false);
    } else if (isSoundPanelOpened()) {
        closeSoundScreen(showMainPanel);
    } else if (auto* info = isWindowOpen("WND_INFO") ? windows().getWindowAs<InfoWindow>("WND_INFO") : nullptr) {
        info->closeInfoWindow();
    } else {
        resetPanels();
        return false;
    }
    return true;
}

// --- Buttons

void SettingsWindow::onWidgetClickDown(Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    constexpr std::string_view sounding[] = {"btn_no", "btn_yes", "btn_lang", "btn_close", "btn_about", "btn_support", "btn_auto_cs",
                                             "btn_auto_dlg", "btn_sound_gameplay", "btn_back"};
    if (std::ranges::count(sounding, widget->getName()) > 0) playTapSound();
}

void SettingsWindow::onWidgetClickUp(Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    const std::string name = widget->getName();
    if (name == "btn_no" || name == "btn_yes") return closeLangPopup(name == "btn_yes");
    if (name == "btn_lang") return openLanguagePanel();
    if (name == "btn_sound_gameplay") return soundButtonClick();
    if (name == "btn_back") closeOpennedPanel(true);
    if (name == "btn_consent") GameDirector::getInstance().showGDPROptionPopup();
    if (name == comicsSwitch_.name) profile().saveAutoPlayComicsEnable(flip(comicsSwitch_));
    if (name == dialoguesSwitch_.name) profile().saveAutoPlayDialogEnable(flip(dialoguesSwitch_));
    if (name == "btn_about" && !isWindowOpen("WND_INFO")) openWndWithCloseWindowsTogetherAction({getID()}, "WND_INFO");
    if (name == "btn_support") {
        report(eMetricType::SUPPORT_BUTTON_TAP);
        openWndWithCloseWindowsTogetherAction({getID()}, "WND_SUPPORT");
    }
    for (const std::string& code : getAllowedLanguages())
        if (name == "btn_" + code && code != getCurrentLanguage(false)) chooseLanguage(code, true);
}

// --- The main panel

void SettingsWindow::onSWIDViewStateSwitched(bool opened) {
    if (accountPanel_) accountPanel_->onSWIDViewStateSwitched(opened);
}

void SettingsWindow::updateAccountNotifications() {
    if (accountPanel_) accountPanel_->updateNotifications();
}

void SettingsWindow::onServerOfferStateChanged(eServerOfferId offer, eServerOfferState) {
    if (offer == SOI_FACEBOOK_SIGN_IN) updateFacebookUI();
}

// The account has taken their place, whatever the server offers.
void SettingsWindow::updateFacebookUI() {
    for (const char* button : {"btn_facebook", "btn_facebook_plus_en", "btn_facebook_disabled"}) {
        show(mainPanel(), button, false);
        setTouchable(mainPanel(), button, false);
    }
}

void SettingsWindow::enableConsentBanner() {
    Node* banner = NodeHelper::getChild("banner_consent", scrollView_.get());
    const bool due = !GameDirector::getInstance().checkGDPRState();
    if (!banner || banner->isVisible() == due) return;
    banner->setVisible(due);
    shiftScrollViewElements(*banner);
}

// The banner heads the list, which is that much shorter without it.
void SettingsWindow::shiftScrollViewElements(const Node& banner) {
    const Node* below = scrollView_->getChildByName("btn_sound_gameplay");
    const float shift = below && !banner.isVisible() ? banner.getPositionY() - below->getPositionY() - banner.getContentSize().height / 2 : 0;
    scrollView_->setInnerContainerSize({scrollView_->getInnerContainerSize().width, fullListHeight_ - shift});
    scrollView_->scrollToTop(0.5f, true);
}

void SettingsWindow::initScrollView() {
    if (!scrollView_) return;
    scrollView_->setVisible(true);
    scrollView_->setScrollBarEnabled(false);
    scrollView_->setUpperShadow(upperShadow_.get());
    scrollView_->setBottomShadow(bottomShadow_.get());
    if (!slider_) return;
    scrollView_->setEventCallback([this](engine::ScrollView&, engine::ScrollEvent) { scrollViewMovementCallback(); });
    slider_->setEventCallback([this](engine::Slider&, engine::SliderEvent event) {
        if (event == engine::SliderEvent::PercentChanged) sliderCallback();
    });
    scrollViewMovementCallback();
}

void SettingsWindow::sliderCallback() {
    sliderDrivesScroll_ = true;
    scrollView_->jumpToPercentVertical(static_cast<float>(slider_->getOriginalPercent()));
    sliderDrivesScroll_ = false;
}

void SettingsWindow::scrollViewMovementCallback() {
    if (sliderDrivesScroll_) return;
    const float way = scrollView_->getInnerContainerSize().height - scrollView_->getContentSize().height;
    slider_->setVisible(way > 0);
    slider_->setOffsetPercent(way > 0 ? std::trunc((way + scrollView_->getInnerContainerPosition().y) / way * 100) : 0);
}

// --- Between the panels

void SettingsWindow::fadePanelIn(Panel& panel, std::function<void()> then) {
    Node* node = findPart(panel.name);
    if (!node) return;
    panel.state = PanelState::FadingIn;
    node->stopAllActions();
    node->setVisible(true);
    node->setOpacity(0);
    node->runAction(engine::sequence(engine::fadeIn(fadeTime), engine::call([&panel, then = std::move(then)] {
        panel.state = PanelState::Shown;
        if (then) then();
    })));
    fadeMainPanel(false);
}

void SettingsWindow::fadePanelOut(Panel& panel, bool showMainPanel) {
    if (Node* node = findPart(panel.name)) {
        panel.state = PanelState::FadingOut;
        node->stopAllActions();
        node->runAction(engine::sequence(engine::fadeOut(fadeTime), engine::hide(), engine::call([&panel] { panel.state = PanelState::Hidden; })));
    }
    if (showMainPanel) fadeMainPanel(true);
}

// It takes no touches meanwhile.
void SettingsWindow::fadeMainPanel(bool in) {
    Node* panel = mainPanel();
    if (!panel) return;
    panel->stopAllActions();
    gui::remove(panel, blockerName);
    const auto blocker = engine::Layout::create();
    blocker->setContentSize(panel->getContentSize());
    blocker->setTouchEnabled(true);
    blocker->setPropagatingTouches(false);
    panel->addChild(blocker, INT_MAX, blockerName);

    panel->setVisible(true);
    panel->setOpacity(in ? 0 : 255);
    panel->runAction(engine::sequence(engine::fadeTo(fadeTime, in ? 255 : 0), engine::callWithNode([in](Node& faded) {
        faded.setVisible(in);
        gui::remove(&faded, blockerName);
    })));
}

// The main panel alone, at once. What of that fades with it is up to its view.
void SettingsWindow::resetPanels() {
    languagePanel_.state = soundPanel_.state = PanelState::Hidden;
    setSlidersEnabled(false);
    for (Node* panel : {findPart(languagePanel_.name), findPart(soundPanel_.name), mainPanel()}) {
        if (!panel) continue;
        if (panel != mainPanel()) cascadeOpacity(*panel);
        panel->stopAllActions();
        panel->setOpacity(255);
        panel->setVisible(panel == mainPanel());
    }
    gui::remove(mainPanel(), blockerName);
}

// For a view that moves the language panel by tracks of its own.
void SettingsWindow::onNodeExtCallStrAction(engine::NodeExt*, const std::string& text) {
    if (text != "lan_shown" && text != "lan_hide") return;
    languagePanel_.state = text == "lan_shown" ? PanelState::Shown : PanelState::Hidden;
    if (text == "lan_hide") findPart(languagePanel_.name)->setVisible(false);
    unlockMainGui();
}
