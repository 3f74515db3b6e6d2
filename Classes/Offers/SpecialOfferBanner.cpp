#include "Classes/Offers/SpecialOfferBanner.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/OfferViews.h"

void SpecialOfferBanner::setupBanner(const SOfferObject* offer, const std::string& nodeName) {
    if (engine::Node* banner = offer ? panel_.build(*offer, nodeName, getChildByName("container")) : nullptr) offerViews::centreIn(*banner, *this);
}

const GuiLayerClass<SpecialOfferBanner> specialOfferBannerClass{"soffer_banner"};
