#include "Classes/Offers/StoreWindow.h"

OffersPanel* StoreWindow::getOffersPanel() const { return nullptr; }
void StoreWindow::scrollToHintsOffers() {}
void StoreWindow::scrollToBoosterOffers() {}
void StoreWindow::scrollToTicketsOffers() {}
void StoreWindow::scrollToShardsOffers() {}
void StoreWindow::setupTutorialState(bool) {}
