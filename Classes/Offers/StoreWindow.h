#pragma once

#include "Classes/Gui/BaseWindow.h"

class OffersPanel;

class StoreWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    // Null until it is built.
    OffersPanel* getOffersPanel() const;
    void scrollToHintsOffers();
    void scrollToBoosterOffers();
    void scrollToTicketsOffers();
    void scrollToShardsOffers();
    void setupTutorialState(bool tutorial);
};
