/*
 * Stands between a tutorial and the windows in both directions. Requests go down to the attached
 * GuiManager, while the on... methods hand what happens in the windows up to the listener given at
 * construction, unchanged and at once.
 */
#pragma once

#include "Classes/Tutorials/TutorialGuiManagerProxyListener.h"
#include "engine/core/Geometry.h"

class GuiManager;
class OffersPanel;

// The running tutorial's view of the windows. What concerns a window that isn't there does nothing.
class TutorialGuiManagerProxy {
public:
    // The listener is kept as a pointer and used without a check, so it has to outlive this proxy.
    explicit TutorialGuiManagerProxy(TutorialGuiManagerProxyListener& listener) : listener_(&listener) {}
    // Gives the pause menu its buttons back; null for none.
    void attach(GuiManager* manager);

    void setupStoreWndToTutorialView();
    void setupStoreWndToGameplayView();
    void playHideFreeOfferAnimInStoreWnd();
    void lockStoreWndBuyOffersBtns();
    void unlockStoreWndBuyOffersBtns();
    OffersPanel* getOffersPanel() const;
    void setupNoEnergyWndToTutorialView();
    void setupNoEnergyWndToGameplayView();
    engine::Vec2 getCollectibleWndTrackBtnWorldPosition() const;
    void lockPauseWndButtons();
    void unlockPauseWndButtons();

    // ===== What it passes on

    void onWindowStartOpen(const std::string& windowID) { listener_->onWindowStartOpen(windowID); }
    void onWindowOpened(const std::string& windowID) { listener_->onWindowOpened(windowID); }
    void onWindowStartClose(const std::string& windowID) { listener_->onWindowStartClose(windowID); }
    void onWindowClosed(const std::string& windowID) { listener_->onWindowClosed(windowID); }

    void onAddEnergyBtnOnNoEnergyWndPressed() { listener_->onAddEnergyBtnOnNoEnergyWndPressed(); }
    void onWatchAdBtnOnNoEnergyWndPressed() { listener_->onWatchAdBtnOnNoEnergyWndPressed(); }
    void onAddHintBtnOnNoHintWndPressed() { listener_->onAddHintBtnOnNoHintWndPressed(); }
    void onFreeOfferBtnOnStoreWndPresssed() { listener_->onFreeOfferBtnOnStoreWndPresssed(); }
    void onTrackBtnOnCollectiblesWndPresssed() { listener_->onTrackBtnOnCollectiblesWndPresssed(); }
    void onPauseWndBtnPressed() { listener_->onPauseWndBtnPressed(); }

private:
    // Its body is in the .cpp, so it can be used only there; null without a manager.
    template <class Window> Window* window(const std::string& id) const;

    // Set from a reference and not changed afterwards, hence not null.
    TutorialGuiManagerProxyListener* listener_;
    GuiManager* manager_ = nullptr;
    // True from lockPauseWndButtons() until unlockPauseWndButtons(), which attach() calls too.
    bool pauseButtonsLocked_ = false;
};
