#include "Classes/Offers/SimpleServerOfferBanner.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"

using namespace gui;

engine::Node* SimpleServerOfferBanner::buildBanner(const std::string& viewID, const std::string& childName) {
    cleanupBanner();
    visual_ = buildPart(viewID, childName, getChildByName("container"));
    if (!visual_) return nullptr;
    centreIn(*visual_, *this);
    visual_->setNodeExtListener(this);
    return visual_.get();
}

void SimpleServerOfferBanner::cleanupBanner() {
    if (engine::Node* visual = std::exchange(visual_, nullptr).get()) visual->removeFromParent();
    offer_ = SOI_NONE;
}

void SimpleServerOfferBanner::setupBanner(eServerOfferId offer, const std::string& childName) {
    const AdsManager& ads = AdsManager::getInstance();
    if (!buildBanner(ads.getServerOfferParam(offer, "view_id", BValue::STRING).getString(), childName)) return;
    offer_ = offer;
    setNumber(visual_.get(), "lbl_energy", ads.getServerOfferRewardAmount(offer));
    onTap(visual_.get(), "btn_action", [this] { followOffer(); });
}

void SimpleServerOfferBanner::followOffer() {
    AdsManager& ads = AdsManager::getInstance();
    if (offer_ == SOI_INSTAGRAM_FOLLOW) {
        const bool inStore = visual_->getName() != "banner_popup_energy";
        offerServices::report(eMetricType::INSTAGRAM_TAP, {{"screen_id", inStore ? "instagram_shop_banner" : "instagram_ooe_banner"},
                                                           {"button_id", inStore ? "insta_follow_shop" : "insta_follow_ooe"}});
    }
    if (offer_ == SOI_FACEBOOK_SIGN_IN) ads.facebookLogin();
    else if (offer_ == SOI_INSTAGRAM_FOLLOW || offer_ == SOI_FACEBOOK_LIKE_US) ads.openServerOffersUrl(offer_);
    else return;
    setTouchable(visual_.get(), "btn_action", false);
    after(*this, 0.3, [this, again = ads.isServerOfferRewardAvailable(offer_)] { setTouchable(visual_.get(), "btn_action", again); });
}

void SimpleServerOfferBanner::hideAnimated() { playTrackOrEnd(visual_.get(), "hide", *this); }

void SimpleServerOfferBanner::onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) {
    if (track != "hide") return;
    const float height = getBoundingBox().size.height;
    bannerListeners_.each([&](SimpleServerOfferBannerListener& listener) { listener.onSimpleServerOfferBannerHideAnimFinish(offer_, height); });
}

const GuiLayerClass<SimpleServerOfferBanner> serverOfferBannerClass{[](const std::string& id) { return id.find("server_offer_banner") != id.npos; }};
