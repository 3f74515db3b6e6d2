#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Offers/BannerListeners.h"
#include "engine/core/ListenerList.h"

// The strip that shows one of the server's offers inside a window, as the view that the offer names has it.
class SimpleServerOfferBanner : public BaseGuiLayer, private engine::NodeExtListener {
public:
    using BaseGuiLayer::BaseGuiLayer;
    virtual void setupBanner(eServerOfferId offer, const std::string& childName);
    void cleanupBanner();
    engine::Node* getVisualNode() const { return visual_.get(); }
    eServerOfferId getOfferID() const { return offer_; }
    void hideAnimated();
    void addListener(SimpleServerOfferBannerListener* listener) { bannerListeners_.add(listener); }
    void delListener(SimpleServerOfferBannerListener* listener) { bannerListeners_.remove(listener); }

protected:
    // In place of the one before; null where the view has no such child.
    engine::Node* buildBanner(const std::string& viewID, const std::string& childName);

private:
    void followOffer();
    void onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) override;

    engine::ListenerList<SimpleServerOfferBannerListener> bannerListeners_;
    engine::WeakPtr<engine::Node> visual_;
    eServerOfferId offer_ = SOI_NONE;
};
