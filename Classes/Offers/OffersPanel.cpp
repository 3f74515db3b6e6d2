#include "Classes/Offers/OffersPanel.h"

bool OffersPanel::isOnlyBuyOffersShown() const { return false; }
engine::Node* OffersPanel::getOfferAdWatchedTokenNode(int, eGivenResourceType) const { return nullptr; }
void OffersPanel::onTokenFlyAnimEnd(eGivenResourceType) {}
