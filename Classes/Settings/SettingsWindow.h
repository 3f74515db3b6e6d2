#pragma once

#include "Classes/Director/GameDirectorListener.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "Classes/Offers/AdvertismentListener.h"

#include <span>

class AudioSlider;
class QVScrollView;
class SablewrightAccountPanel;
class SliderWithMoveLimiter;

// The options. A main panel with the account leads to two others, language and sound, which fade in over it,
// and to the info and support windows, which take its place.
class SettingsWindow : public BaseWindow,
                       public MSGTouchesLockProvider,
                       private engine::NodeExtListener,
                       private AdsManagerListener,
                       private GameDirectorListener,
                       private AdvertismentListener {
public:
    explicit SettingsWindow(const sWindowInfo& info);

    // False where none was open; one that is still fading in is then shut at once.
    bool closeOpennedPanel(bool showMainPanel);
    void onSWIDViewStateSwitched(bool opened);

    // Two letters.
    static std::string getCurrentLanguage(bool upperCase);
    static std::span<const std::string> getAllowedLanguages();

    void onNodeConstructed(engine::Node* node) override;
    bool onNodeSkipped(const Path&, sBGDNodeInfo&, const std::string&) override { return false; }
    void onSetupStartState() override;
    void onStartOpening(const BValue& params) override;
    void onStartClosing(const BValue& params) override;
    void runCloseAction() override;
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    bool handleBackButtonReleaseEvent() override;

private:
    enum class PanelState { Hidden, FadingIn, Shown, FadingOut };
    struct Panel {
        const char* name;
        PanelState state = PanelState::Hidden;
    };
    enum eButtonState { BS_OFF, BS_ON };
    struct AutoPlaySwitch {
        const char *name, *setting;
        eButtonState state = BS_OFF;
    };

    ~SettingsWindow() override;

    void onNodeExtCallStrAction(engine::NodeExt* node, const std::string& text) override;
    void onServerOfferStateChanged(eServerOfferId offer, eServerOfferState state) override;
    void onSablewrightIDInfoUpdated() override { updateAccountNotifications(); }
    void OnGDPRConsentPopupClosed() override { enableConsentBanner(); }

    // --- The main panel
    engine::Node* mainPanel() const { return findPart("background_new"); }
    void updateAccountNotifications();
    void updateFacebookUI();
    void enableConsentBanner();
    void shiftScrollViewElements(const engine::Node& banner);
    void initScrollView();
    void sliderCallback();
    void scrollViewMovementCallback();

    // --- Between the panels
    void fadePanelIn(Panel& panel, std::function<void()> then = {});
    void fadePanelOut(Panel& panel, bool showMainPanel);
    void fadeMainPanel(bool in);
    void resetPanels();

    // --- The language
    static std::string getTouchedLanguageId(const std::string& rowName);
    static std::string getLanguageName(const std::string& code);
    engine::Widget* languageRow(const std::string& code) const;
    // Beside the panel, or in it.
    engine::Node* languagePopup() const;
    void wireLanguageRows();
    void openLanguagePanel() { fadePanelIn(languagePanel_); }
    void closeLanguagePanel(bool showMainPanel) { fadePanelOut(languagePanel_, showMainPanel); }
    void onButtonTouched(engine::Widget& row, engine::TouchPhase phase);
    void chooseLanguage(const std::string& code, bool fromTouch);
    void closeLangPopup(bool confirm);

    // --- Sound and gameplay
    AudioSlider* volumeSlider(const std::string& name) const;
    void setupSliderMinimums();
    void setSlidersEnabled(bool enabled);
    void soundButtonClick();
    void closeSoundScreen(bool showMainPanel);
    bool isSoundPanelOpened() const { return soundPanel_.state == PanelState::Shown; }
    void setAPButtonEnable(AutoPlaySwitch& button, bool on);
    // Answers whether it is on now.
    bool flip(AutoPlaySwitch& button);
    static BValue::Map formMetrics(const std::string& setting, bool enabled);

    Panel languagePanel_{"language"}, soundPanel_{"sound_and_gameplay"};
    AutoPlaySwitch comicsSwitch_{"btn_auto_cs", "Auto-Play-Comics"}, dialoguesSwitch_{"btn_auto_dlg", "Auto-Play-Dialogues"};
    std::string pendingLanguage_; // chosen and not yet confirmed; else the current one
    engine::WeakPtr<engine::Widget> highlightedLanguage_;
    engine::WeakPtr<QVScrollView> scrollView_;
    engine::WeakPtr<SliderWithMoveLimiter> slider_;
    engine::WeakPtr<engine::Node> upperShadow_, bottomShadow_;
    engine::WeakPtr<SablewrightAccountPanel> accountPanel_;
    float fullListHeight_ = 0; // with the consent banner
    bool sliderDrivesScroll_ = false;
};
