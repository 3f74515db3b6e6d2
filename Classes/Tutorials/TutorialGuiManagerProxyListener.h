/*
 * Receives the window and button events that TutorialGuiManagerProxy forwards. The methods have
 * empty bodies rather than being pure, so a tutorial overrides just those it waits for.
 */
#pragma once

#include <string>

// What a tutorial hears of the windows.
class TutorialGuiManagerProxyListener {
public:
    // Virtual, so that deleting through this base reaches the derived class.
    virtual ~TutorialGuiManagerProxyListener() = default;

    virtual void onWindowStartOpen(const std::string& windowID) {}
    virtual void onWindowOpened(const std::string& windowID) {}
    virtual void onWindowStartClose(const std::string& windowID) {}
    virtual void onWindowClosed(const std::string& windowID) {}

    virtual void onAddEnergyBtnOnNoEnergyWndPressed() {}
    virtual void onWatchAdBtnOnNoEnergyWndPressed() {}
    virtual void onAddHintBtnOnNoHintWndPressed() {}
    virtual void onFreeOfferBtnOnStoreWndPresssed() {}
    virtual void onTrackBtnOnCollectiblesWndPresssed() {}
    virtual void onPauseWndBtnPressed() {}
};
