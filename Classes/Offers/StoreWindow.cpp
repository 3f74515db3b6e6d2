#include "Classes/Offers/StoreWindow.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/ReportingEventsManager.h"
#include "Classes/Nodes/QVScrollView.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Offers/OfferViews.h"
#include "Classes/Offers/OffersPanel.h"
#include "Classes/Offers/PackGrant.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Offers/SimpleServerOfferBanner.h"
#include "Classes/Offers/SpecialOfferBanner.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/actions/Changes.h"

using namespace offerServices;
using namespace offerViews;
using engine::Node;

StoreWindow::StoreWindow(const sWindowInfo& info) : BaseWindow(info) {
    AdsManager::getInstance().addAdsManagerListener(this);
    GameDirector::getInstance().addListener(this);
    PackGrant::getInstance().addListener(this);
    SOffersManager::getInstance().addSOffersManagerListener(this);
    SeasonOffersManager::getInstance().addListener(this);
}

StoreWindow::~StoreWindow() { AdsManager::getInstance().delAdsManagerListener(this); }

OffersPanel* StoreWindow::getOffersPanel() const { return NodeHelper::getChild<OffersPanel>("offers_panel", scrollView_.get()); }

// --- Opening and closing

void StoreWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    setVisible(false);
    slider_ = dynamic_cast<SliderWithMoveLimiter*>(findPart("slider"));
    if (!slider_) return;
    slider_->setEventCallback([this](engine::Slider&, engine::SliderEvent event) {
        if (event != engine::SliderEvent::PercentChanged || !scrollView_) return;
        sliderDrives_ = true;
        scrollView_->jumpToPercentVertical(static_cast<float>(slider_->getOriginalPercent()));
        sliderDrives_ = false;
    });
}

void StoreWindow::initScrollView() {
    const bool withMemories = MemoriesManager::getInstance().isAnyMemoryActive();
    show(getContent(), "scroll_view", !withMemories);
    show(getContent(), "scroll_view_new", withMemories);
    scrollView_ = dynamic_cast<QVScrollView*>(findPart(withMemories ? "scroll_view_new" : "scroll_view"));
    if (!getOffersPanel()) return;
    getOffersPanel()->initBuyOffers(getWindowParams().at("buy_offers_info"));
    scrollView_->setScrollBarEnabled(false);
    scrollView_->setShadingDistanceCoef(getFloatValueFromWndParams("shading_distance_coef"));
    scrollView_->setUpperShadow(findPart("upper_shadow"));
    scrollView_->setBottomShadow(findPart("bottom_shadow"));
    scrollView_->setEventCallback([this](engine::ScrollView& list, engine::ScrollEvent) {
        if (slider_ && !sliderDrives_) slider_->setOffsetPercent(scrollRange() > 0 ? 100 + 100 * list.getInnerContainerPosition().y / scrollRange() : 0);
    });
}

void StoreWindow::onStartOpening(const BValue& params) {
    if (Node* shade = findPart("black_layer")) {
        shade->setVisible(isWindowOpen("WND_MEMORIES_MAP") || MemoriesManager::getInstance().isCurrentlyInMemoriesHO());
        shade->setOpacity(static_cast<uint8_t>(getIntValueFromWndParams("mem_map_blackout_opacity")));
    }
    if (const BValue& type = params.at("metric_type"); type.checkType(BValue::STRING)) report(eMetricType::SHOP_OPEN, {{"action_type", type}});
    if (params.at("store_on_top").checkType(BValue::BOOL) && hud()) hud()->changeBlackoutLayer(0);
    initScrollView();
    if (!getOffersPanel()) return;

    getOffersPanel()->setupGameplayView();
    const bool tutorial = TutorialsSystem::getInstance().getRunningTutorialID() == "NO_ENERGY";
    if (tutorial) getOffersPanel()->setupTutorialView();
    setupTutorialState(tutorial);
    setupWindowForCurrentState();
    scrollView_->jumpToPercentVertical(params.at("set_scrollview_start_pos").getFloat());
    if (const std::string section = params.at("scroll_pos").getString(); section == "season") scrollToSeasonOffers();
    else scrollToSection(section);
}

void StoreWindow::onFinishOpening() { ReportingEventsManager::getInstance().sendExternalProvidersEvent(EPET_SHOP_VISIT); }

bool StoreWindow::handleBackButtonReleaseEvent() {
    const HOMemories* round = HOMemories::getCurrent();
    if (!round) return BaseWindow::handleBackButtonReleaseEvent();
    const char* timeUp = inventory().getTimeBoosters() > 0 ? "MEM_HO_POPUP_TIME_UP_BOOSTER" : "MEM_HO_POPUP_TIME_UP_GO_SHOP";
    openWndWithCloseWindowsTogetherAction({"WND_STORE", "WND_PAUSE"}, round->getSessionTimeLeft() < 1 ? timeUp : "MEM_HO_POPUP_PAUSE");
    return true;
}

void StoreWindow::setupTutorialState(bool tutorial) {
    if (scrollView_) scrollView_->setTouchEnabled(!tutorial);
    if (slider_) slider_->setTouchEnabled(!tutorial);
}

// --- Scrolling

float StoreWindow::scrollRange() const { return scrollView_->getInnerContainerSize().height - scrollView_->getContentSize().height; }
float StoreWindow::scrollDuration() const { return getWindowParams().at("scroll_duration").checkType(BValue::NONE) ? 1 : getFloatValueFromWndParams("scroll_duration"); }

void StoreWindow::scrollToHeight(float y, float seconds) {
    if (scrollRange() > 0) scrollView_->scrollToPercentVertical(std::clamp(100 - 100 * y / scrollRange(), 0.0f, 100.0f), seconds, true);
}

void StoreWindow::scrollToSection(const std::string& section) {
    const Node* card = getOffersPanel() ? getOffersPanel()->getOfferPanelByPurchaseId(getWindowParams().at("sections").at(section).getString()) : nullptr;
    if (card) scrollToHeight(card->getBoundingBox().minY() * getOffersPanel()->getScaleY(), scrollDuration());
}

void StoreWindow::scrollToSeasonOffers() {
    if (getOffersPanel()) scrollToHeight(getOffersPanel()->getBoundingBox().maxY() - scrollView_->getContentSize().height, scrollDuration());
}

// A card that is cut off at the top comes down, for its reward flies from there.
void StoreWindow::alignlastBoughtPanelFlyPoint() {
    const Node* card = hud() ? hud()->getLastBoughtOfferPanel() : nullptr;
    if (!card) return;
    const float y = card->getBoundingBox().maxY() * getOffersPanel()->getScaleY() - scrollView_->getContentSize().height;
    if (y > -scrollView_->getInnerContainerPosition().y) scrollToHeight(y, getFloatValueFromWndParams("after_purchase_scroll_duration"));
}

// --- Banners

void StoreWindow::setupWindowForCurrentState() {
    if (!getOffersPanel() || checkState(WS_CLOSED)) return;
    const bool banners = TutorialsSystem::getInstance().getRunningTutorialID() != "NO_ENERGY";
    const bool special = banners && setupSpecialOfferBanner();
    const std::pair<const char*, bool> fromTheBottom[] = {{"server_offer_banner_1", banners && setupInstagramBanner()},
                                                          {"server_offer_banner_2", banners && setupAccountBanner()},
                                                          {"season_banner", banners && setupSeasonBanner(!special)},
                                                          {"soffer_banner", special}};
    float height = getOffersPanel()->getBoundingBox().size.height;
    for (const auto& [name, due] : fromTheBottom) {
        Node* banner = scrollView_->getChildByName(name);
        if (banner) banner->setVisible(due);
        if (!banner || !due) continue;
        banner->setPositionY(height);
        height += banner->getBoundingBox().size.height;
    }
    scrollView_->setInnerContainerSize({scrollView_->getInnerContainerSize().width, height});
    scrollView_->jumpToTop();
    checkHeaderDecorations();
}

bool StoreWindow::setupSpecialOfferBanner() {
    auto* banner = NodeHelper::getChild<SpecialOfferBanner>("soffer_banner", scrollView_.get());
    if (!banner || !SOffersManager::getInstance().isOfferRunning()) return false;
    banner->setupBanner(SOffersManager::getInstance().getUpdatableOffer(), "banner");
    return banner->getVisualNode();
}

bool StoreWindow::setupInstagramBanner() {
    const AdsManager& ads = AdsManager::getInstance();
    auto* banner = NodeHelper::getChild<SimpleServerOfferBanner>("server_offer_banner_1", scrollView_.get());
    if (!banner || !ads.isServerOfferRewardAvailable(SOI_INSTAGRAM_FOLLOW) || !ads.isOfferBannerAvailableInCurrentChapter(SOI_INSTAGRAM_FOLLOW)) return false;
    report(eMetricType::INSTAGRAM_SHOWN, {{"screen_id", "instagram_shop_banner"}});
    banner->setupBanner(SOI_INSTAGRAM_FOLLOW, "banner_energy");
    return banner->getVisualNode();
}

bool StoreWindow::setupAccountBanner() {
    Node* holder = scrollView_->getChildByName("server_offer_banner_2");
    remove(holder, "container|swid_banner");
    Node* banner = isAccountOnOffer() ? buildPart("SOF_SWID_SING_UP", "banner_shop", NodeHelper::getChild("container", holder)) : nullptr;
    if (!banner) return false;
    banner->setName("swid_banner");
    centreIn(*banner, *holder);
    onTap(banner, "btn_action", [] {
        report(eMetricType::SWID_TAP, {{"screen_type", "GENERAL"}, {"screen_id", "sable_id_shop_banner"}, {"button_id", "sign_in"}});
        server().showSablewrightIdView();
    });
    return true;
}

bool StoreWindow::setupSeasonBanner(bool big) {
    if (seasonBanner_) seasonBanner_->removeFromParent();
    const sSeasonOfferInfo* season = SeasonOffersManager::getInstance().getActiveSeasonOffer();
    Node* holder = scrollView_->getChildByName("season_banner");
    seasonBanner_ = season ? buildPart(season->popupViewID, big ? "banner_big" : "banner", holder) : nullptr;
    if (!seasonBanner_) return false;
    holder->setContentSize(seasonBanner_->getContentSize());
    centreIn(*seasonBanner_, *holder);
    onTap(holder, seasonBanner_->getName(), [this] { scrollToSeasonOffers(); });
    onSeasonOfferTimeChanged(SeasonOffersManager::getInstance().getOfferLeftTime());
    return true;
}

void StoreWindow::onSeasonOfferTimeChanged(uint64_t secondsLeft) { showCountdown(seasonBanner_.get(), secondsLeft); }
void StoreWindow::onSeasonOfferStateChanged(bool) { setupWindowForCurrentState(); }

void StoreWindow::onServerOfferStateChanged(eServerOfferId offer, eServerOfferState) {
    if (offer == SOI_INSTAGRAM_FOLLOW && !AdsManager::getInstance().isServerOfferRewardAvailable(offer)) dismissBanner("server_offer_banner_1");
}

// It fades, and what lies below it moves up.
void StoreWindow::dismissBanner(const std::string& name) {
    constexpr float closingUpTime = 0.5f;
    Node *banner = NodeHelper::getChild(name, scrollView_.get()), *container = NodeHelper::getChild("container", banner);
    if (!container || !banner->isVisible() || container->getChildren().empty() || checkState(WS_CLOSED)) return;
    after(*this, playTrack(container->getChildren().front().get(), "hide"), [this, banner] {
        scrollView_->scrollToTop(closingUpTime, true);
        for (const auto& row : scrollView_->getChildren())
            if (row->getPositionY() < banner->getPositionY()) row->runAction(engine::moveBy(closingUpTime, {0, banner->getBoundingBox().size.height}));
        after(*this, closingUpTime, [this, panel = engine::WeakPtr(getOffersPanel())] {
            panel->stopAllActions();
            panel->setPositionY(0);
            setupWindowForCurrentState();
        });
    });
}

// The season's two ornaments flank the title, however long it is.
void StoreWindow::checkHeaderDecorations() {
    remove(getContent(), "header_decoration");
    const sSeasonOfferInfo* season = SeasonOffersManager::getInstance().getActiveSeasonOffer();
    const Node* title = findPart("lbl_header_shop");
    Node* ornaments = season && title ? buildPart(season->popupViewID, "header_decoration", getContent()) : nullptr;
    Node *left = NodeHelper::getChild("left", ornaments), *right = NodeHelper::getChild("right", ornaments);
    if (!left || !right) return;
    const auto reach = [&](const std::string& side, const Node& ornament) {
        const std::string key = "shop_header_" + side + "_decor_offset_" + (GameDirector::getInstance().getAdaptiveScreenRatio() ? "long" : "square");
        return (title->getBoundingBox().size.width + ornament.getBoundingBox().size.width) / 2 + DataManager::getInstance().getMainConfigValueByID(key).getFloat();
    };
    ornaments->setPosition(title->getBoundingBox().center());
    left->setPosition(-reach("l", *left), 0);
    right->setPosition(reach("r", *right), 0);
}

const WindowClass<StoreWindow> storeWindowClass{"WND_STORE"};
