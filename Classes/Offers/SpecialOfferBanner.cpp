#include "Classes/Offers/SpecialOfferBanner.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Views.h"

void SpecialOfferBanner::setupBanner(const SOfferObject* offer, const std::string& nodeName) {
    engine::Node* banner = offer ? panel_.build(*offer, nodeName, getChildByName("container")) : nullptr;
    if (!banner) return;
    gui::centreIn(*banner, *this);
    banner->setNodeExtListener(this);
}

void SpecialOfferBanner::hideAnimated() { gui::playTrackOrEnd(getVisualNode(), "hide", *this); }

void SpecialOfferBanner::onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) {
    if (track != "hide") return;
    bannerListeners_.each([this](SpecialOfferBannerListener& listener) { listener.onSpecialOfferBannerHideAnimFinish(getBoundingBox().size.height); });
}

const GuiLayerClass<SpecialOfferBanner> specialOfferBannerClass{"soffer_banner"};
