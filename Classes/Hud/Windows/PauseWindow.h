#pragma once

#include "Classes/Achievements/AchievementsManagerListener.h"
#include "Classes/Director/GameDirectorListener.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "Classes/Tutorials/TutorialsSystemListener.h"
#include "engine/scene/Postbox.h"

#include <string>
#include <vector>

class EnergyBank;

// The menu over a paused scene: a row of tabs, each of which opens a window over it. A tab's button has two twins:
// "_light" takes its place while its window is open, "_lbl" is its caption. Every node may be missing.
class PauseWindow : public BaseWindow, public AchievementsManagerListener, public AdsManagerListener, public GameDirectorListener,
                    public MainSessionGuiListener, public TutorialsSystemListener, public MSGTouchesLockProvider {
public:
    explicit PauseWindow(const sWindowInfo& info);

    // --- Tabs. The type of "WND_SETTINGS" is "settings", its button "btn_settings".
    static std::string getWndType(const std::string& windowID);
    void highlightBtn(const std::string& type) { setBtnHighlighted(type, true); }
    void unhighlightBtn(const std::string& type) { setBtnHighlighted(type, false); }
    void setMenuButtonsVisible(bool visible, bool withLightTwins);
    void lockButtons() { setButtonsTouchEnabled(false); }
    void unlockButtons() { setButtonsTouchEnabled(true); }
    // Those that give way when a tab opens.
    static std::vector<std::string> getWindowsToClose();
    bool isAnyNestedWindowOpen() const;
    // Whether the settings had a panel open.
    bool closeSettingsPanels(bool animated);
    void updateCollectiblesNotificationMark();

    // --- What surrounds the tabs, and makes way for their windows
    void setLabelsLayerVisible(bool visible);
    bool isLabelsLayerVisible() const;
    void setEnergyBankVisible(bool visible);
    void updateEnergyBank();
    void resetEnergyBank();
    void updateInterstitialBanners(bool hide);
    void hideMenuUI() { setMenuUIVisible(false); }

    // --- The store
    // It was opened only to lie under the store.
    bool isPauseForStore() const { return pauseForStore_; }
    void onMainGuiEnergyBtnPressed() { updateStoreWindowState(); }
    // Opens the store, or closes it together with the menu.
    void updateStoreWindowState();

    bool needToRunMemBeforeHOTutorial() const;

    engine::RefPtr<engine::Node> onCreateNodeHook(const Path& parents, sBGDNodeInfo& info, const std::string& skin) override;
    void onSetupStartState() override;
    void runOpenAction() override;
    void onStartOpening(const BValue& params) override;
    void onFinishOpening() override;
    void onStartClosing(const BValue& params) override;
    void onFinishClosing() override;
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    int getKeyboardHandlerPriority() const override { return KP_PAUSE_WINDOW; }

    void onWindowStartOpen(const std::string& windowID) override;
    void onWindowStartClose(const std::string& windowID) override;
    void onAchievementStateChanged(const AchievementObject* achievement) override;
    void onServerOfferStateChanged(eServerOfferId offer, eServerOfferState state) override;
    void onSablewrightIDInfoUpdated() override;
    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) override;
    void onSceneCurtainFadeInFinish(const std::string& curtainID) override;
    void onSceneCurtainFadeOutBegin(const std::string& curtainID) override;
    void onTutorialStepStart(const std::string& id, int step) override;

protected:
    ~PauseWindow() override;

private:
    // By its name, at any depth.
    engine::Node* find(const std::string& name) const;
    void setNodeVisible(const std::string& name, bool visible);
    void setNodeTouchEnabled(const std::string& name, bool enabled);
    enum class TabButton { Opens, OnlyLights, None };
    struct Tab {
        std::string window;
        TabButton button = TabButton::Opens;
        std::vector<std::string> pages = {}; // further windows, which count as this tab
        bool (*hasNews)() = nullptr;         // as a mark on the button tells

        std::string getButtonName() const { return "btn_" + getWndType(window); }
    };
    static const std::vector<Tab>& getTabs();
    // Null for windows that belong to no tab, and for buttons that open none.
    static const Tab* findTabOfWindow(const std::string& windowID);
    static const Tab* findTabOpenedBy(const std::string& buttonName);
    static std::vector<std::string> getMenuButtons();
    void setBtnHighlighted(const std::string& type, bool highlighted);
    void setButtonsTouchEnabled(bool enabled);
    void setMenuUIVisible(bool visible);
    void updateVisibleContent();

    void onButtonClicked(const std::string& name);
    void onPlayClicked();
    void openTab(const std::string& windowID);
    // The menu closes with its tabs.
    void replaceWith(const std::string& windowID);
    void closeTabs() { closeOverWindowsTogether(getID()); }
    void returnToStory();

    engine::WeakPtr<EnergyBank> energyBank_;
    bool needToBeClosed_ = false, openMemories_ = false, pauseForStore_ = false, runTutorial_ = false;
    engine::Postbox postbox_;
};
