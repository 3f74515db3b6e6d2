#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Offers/BannerListeners.h"
#include "Classes/Offers/SpecialOfferPanel.h"
#include "engine/core/ListenerList.h"

// The strip that shows the special offer inside another window.
class SpecialOfferBanner : public BaseGuiLayer, private engine::NodeExtListener {
public:
    using BaseGuiLayer::BaseGuiLayer;
    // From that child of the offer's view; nothing without an offer.
    void setupBanner(const SOfferObject* offer, const std::string& nodeName);
    engine::Node* getVisualNode() const { return panel_.getNode(); }
    void hideAnimated();
    void addListener(SpecialOfferBannerListener* listener) { bannerListeners_.add(listener); }
    void delListener(SpecialOfferBannerListener* listener) { bannerListeners_.remove(listener); }

private:
    void onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) override;

    engine::ListenerList<SpecialOfferBannerListener> bannerListeners_;
    SpecialOfferPanel panel_;
};
