#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Offers/SpecialOfferPanel.h"

// The strip that shows the special offer inside another window.
class SpecialOfferBanner : public BaseGuiLayer {
public:
    using BaseGuiLayer::BaseGuiLayer;
    // From that child of the offer's view; nothing without an offer.
    void setupBanner(const SOfferObject* offer, const std::string& nodeName);
    engine::Node* getVisualNode() const { return panel_.getNode(); }

private:
    SpecialOfferPanel panel_;
};
