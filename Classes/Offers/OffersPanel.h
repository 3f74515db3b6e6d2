#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Inventory/GivenResourceType.h"

// The cards of the store: packs to take, and videos to watch.
class OffersPanel : public BaseGuiLayer {
public:
    using BaseGuiLayer::BaseGuiLayer;

    bool isOnlyBuyOffersShown() const;
    // Of the card that counts videos for a hint or a time booster; null where there is none.
    engine::Node* getOfferAdWatchedTokenNode(int number, eGivenResourceType type) const;
    void onTokenFlyAnimEnd(eGivenResourceType type);

    // --- For the tutorial that points at the free offer
    void setupTutorialView() {}
    void setupGameplayView() {}
    void playHideFreeOfferAnimInStoreWnd() {}
    void lockBuyOffersBtns() {}
    void unlockBuyOffersBtns() {}
};
