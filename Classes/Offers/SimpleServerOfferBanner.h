#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Offers/ServerOfferTypes.h"

// The strip that shows one of the server's offers inside a window, as the view that the offer names has it.
class SimpleServerOfferBanner : public BaseGuiLayer {
public:
    using BaseGuiLayer::BaseGuiLayer;
    virtual void setupBanner(eServerOfferId offer, const std::string& childName);
    void cleanupBanner();
    engine::Node* getVisualNode() const { return visual_.get(); }
    eServerOfferId getOfferID() const { return offer_; }

protected:
    // In place of the one before; null where the view has no such child.
    engine::Node* buildBanner(const std::string& viewID, const std::string& childName);

private:
    void followOffer();

    engine::WeakPtr<engine::Node> visual_;
    eServerOfferId offer_ = SOI_NONE;
};
