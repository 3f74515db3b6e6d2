#pragma once

#include <string>

// The running tutorial's view of the windows. There is one only while a tutorial runs.
class TutorialGuiManagerProxy {
public:
    void onWindowStartOpen(const std::string& windowID) {}
    void onWindowOpened(const std::string& windowID) {}
    void onWindowStartClose(const std::string& windowID) {}
    void onWindowClosed(const std::string& windowID) {}

    void onAddEnergyBtnOnNoEnergyWndPressed() {}
    void onWatchAdBtnOnNoEnergyWndPressed() {}
    void onAddHintBtnOnNoHintWndPressed() {}
    void onFreeOfferBtnOnStoreWndPresssed() {}
    void onTrackBtnOnCollectiblesWndPresssed() {}
    void onPauseWndBtnPressed() {}
};
