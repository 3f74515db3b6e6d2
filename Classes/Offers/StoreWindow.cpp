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
#include "Classes/Gui/Views.h"
#include "Classes/Offers/OffersPanel.h"
#include "Classes/Offers/PackGrant.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Offers/SimpleServerOfferBanner.h"
#include "Classes/Offers/SpecialOfferBanner.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"

using namespace offerServices;
using namespace gui;
using engine::Node;

namespace {

constexpr float closingUpTime = 0.5f;
constexpr int closingUpTag = 1;

void putInCorner(Node& banner) {
    banner.setAnchorPoint({0, 0});
    banner.setPosition({0, 0});
}

bool areAllBannersShown() { return BGameManager::getInstance()->getConfiguration()->getDebugValue("SHOW_ALL_BANNERS", BValue::Null).getBool(); }

} // namespace

StoreWindow::StoreWindow(const sWindowInfo& info) : BaseWindow(info) {
    AdsManager::getInstance().addAdsManagerListener(this);
    GameDirector::getInstance().addListener(this);
    PackGrant::getInstance().addListener(this);
    SOffersManager::getInstance().addSOffersManagerListener(this);
    SeasonOffersManager::getInstance().addListener(this);
}

StoreWindow::~StoreWindow() { AdsManager::getInstance().delAdsManagerListener(this); }

OffersPanel* StoreWindow::getOffersPanel() const { return NodeHelper::getChild<OffersPanel>("offers_panel", scrollView_.get()); }
SpecialOfferBanner* StoreWindow::specialOfferBanner() const { return NodeHelper::getChild<SpecialOfferBanner>("soffer_banner", scrollView_.get()); }

SimpleServerOfferBanner* StoreWindow::instagramBanner() const {
    return NodeHelper::getChild<SimpleServerOfferBanner>("server_offer_banner_1", scrollView_.get());
}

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
    show(getPartsParent(), "scroll_view", !withMemories);
    show(getPartsParent(), "scroll_view_new", withMemories);
    auto* list = dynamic_cast<QVScrollView*>(findPart(withMemories ? "scroll_view_new" : "scroll_view"));
    if (list && scrollView_ != list) fullViewHeight_ = list->getContentSize().height;
    scrollView_ = list;
    if (!getOffersPanel()) return;
    getOffersPanel()->initBuyOffers(getWindowParams().at("buy_offers_info"));
    std::vector<std::string> order;
    getStringVectorFromWndParams("offers_order", order);
    getOffersPanel()->applyOffersOrder(std::move(order));
    if (specialOfferBanner()) specialOfferBanner()->addListener(this);
    if (instagramBanner()) instagramBanner()->addListener(this);
    scrollView_->setScrollBarEnabled(false);
    scrollView_->setShadingDistanceCoef(getFloatValueFromWndParams("shading_distance_coef"));
    scrollView_->setUpperShadow(findPart("upper_shadow"));
    scrollView_->setBottomShadow(findPart("bottom_shadow"));
    scrollView_->setEventCallback([this](engine::ScrollView& list, engine::ScrollEvent) {
        if (slider_ && !sliderDrives_) slider_->setOffsetPercent(scrollRange() > 0 ? 100 + 100 * list.getInnerContainerPosition().y / scrollRange() : 0);
    });
}

void StoreWindow::onStartOpening(const BValue& params) {
    if (auto* shade = dynamic_cast<engine::Layout*>(findPart("black_layer"))) {
        shade->setVisible(isWindowOpen("WND_MEMORIES_MAP") || MemoriesManager::getInstance().isCurrentlyInMemoriesHO());
        shade->setBackgroundOpacity(static_cast<uint8_t>(getIntValueFromWndParams("mem_map_blackout_opacity")));
    }
    if (const BValue& type = params.at("metric_type"); type.checkType(BValue::STRING)) report(eMetricType::SHOP_OPEN, {{"action_type", type}});
    if (params.at("store_on_top").checkType(BValue::BOOL) && hud()) hud()->changeBlackoutLayer(0);
    initScrollView();
    if (!getOffersPanel()) return;

    getOffersPanel()->setupGameplayView();
    const bool tutorial = TutorialsSystem::getInstance().getRunningTutorialID() == "NO_ENERGY";
    if (tutorial) getOffersPanel()->setupTutorialView();
    setupTutorialState(tutorial);
    const BValue& start = params.at("set_scrollview_start_pos");
    givenStartPercent_ = start.checkType(BValue::NONE) ? std::nullopt : std::optional(start.getFloat());
    scrollTarget_ = params.at("scroll_pos").getString();
    firstLayout_ = true;
    setupWindowForCurrentState();
    if (scrollTarget_ == "top" || scrollTarget_ == "season") scrollView_->scrollToTop(secondsOf("scroll_duration"), true);
    else scrollToSection(scrollTarget_);
}

void StoreWindow::onFinishOpening() {
    ReportingEventsManager::getInstance().sendExternalProvidersEvent(EPET_SHOP_VISIT);
    if (std::exchange(givenStartPercent_, std::nullopt) || !getOffersPanel()) return;
    if (scrollTarget_.empty()) scrollView_->scrollToTop(secondsOf("scroll_duration"), true);
    if (scrollTarget_ != "season") return;
    setScrollLock(true);
    scrollToSeasonOffers();
    after(*this, secondsOf("scroll_duration") + 0.05, [this] { setScrollLock(false); });
}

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
float StoreWindow::secondsOf(const char* param) const { return getWindowParams().at(param).checkType(BValue::NONE) ? 1 : getFloatValueFromWndParams(param); }

void StoreWindow::scrollToHeight(float y, float seconds) {
    if (scrollRange() > 0) scrollView_->scrollToPercentVertical(std::clamp(100 - 100 * y / scrollRange(), 0.0f, 100.0f), seconds, true);
}

void StoreWindow::scrollToSection(const std::string& section) {
    const Node* card = getOffersPanel() ? getOffersPanel()->getOfferPanelByPurchaseId(getWindowParams().at("sections").at(section).getString()) : nullptr;
    if (card) scrollToHeight(card->getBoundingBox().minY() * getOffersPanel()->getScaleY(), secondsOf("scroll_duration"));
}

// Past the banners; a square screen has the room to keep half of them in view.
void StoreWindow::scrollToSeasonOffers() {
    if (!getOffersPanel() || !SeasonOffersManager::getInstance().getActiveSeasonOffer()) return;
    const float way = bannersHeight_ * (GameDirector::getInstance().getAdaptiveScreenRatio() ? 1 : 0.5f) + getOffersPanel()->getRowGap();
    scrollToHeight(scrollRange() - way, secondsOf("scroll_duration"));
}

void StoreWindow::setScrollLock(bool locked) {
    if (std::exchange(scrollLocked_, locked) == locked) return;
    setupTutorialState(locked);
    if (locked) getOffersPanel()->lockBuyOffersBtns();
    else getOffersPanel()->unlockBuyOffersBtns();
    if (hud() && locked) hud()->lockGuiElements();
    if (hud() && !locked) hud()->unlockGuiElements();
}

// A card whose reward would leave from above the list comes down first.
void StoreWindow::alignlastBoughtPanelFlyPoint() {
    Node* card = hud() ? hud()->getLastBoughtOfferPanel() : nullptr;
    if (!card) return;
    auto point = NodeHelper::getGraphPoint(card, "HINT_START_FLY_POINT");
    if (!point) point = NodeHelper::getGraphPoint(card, "ENG_START_FLY_POINT");
    const float start = point ? card->convertToWorldSpace(*point).y : card->convertToWorldSpaceFromAnchor({}).y;
    if (start <= scrollView_->convertToWorldSpaceFromAnchor({}).y) return;
    const float view = scrollView_->getContentSize().height, way = card->getBoundingBox().maxY() * getOffersPanel()->getScaleY() - view;
    scrollToHeight(way, std::max(way, 0.0f) / view * secondsOf("after_purchase_scroll_duration"));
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
    firstLayout_ = false;
    for (const auto& row : scrollView_->getChildren()) row->stopActionByTag(closingUpTag);
    getOffersPanel()->setPositionY(0);
    const float cardsHeight = getOffersPanel()->getBoundingBox().size.height;
    float height = cardsHeight;
    for (const auto& [name, due] : fromTheBottom) {
        Node* banner = scrollView_->getChildByName(name);
        if (banner) banner->setVisible(due);
        if (!banner || !due) continue;
        // The two that are built here stand as the special offer's does.
        if (const Node* model = specialOfferBanner(); model && name != std::string_view("server_offer_banner_1")) {
            banner->setAnchorPoint(model->getAnchorPoint());
            banner->setPositionX(model->getPositionX());
        }
        banner->setPositionY(height);
        height += banner->getBoundingBox().size.height;
    }
    bannersHeight_ = height - cardsHeight;
    scrollView_->setContentSize({scrollView_->getContentSize().width, bannersHeight_ > 0 ? fullViewHeight_ : std::min(fullViewHeight_, height * scrollView_->getScaleY())});
    scrollView_->setInnerContainerSize({scrollView_->getInnerContainerSize().width, height});
    for (const char* part : {"slider", "upper_shadow", "bottom_shadow"})
        if (Node* node = findPart(part)) node->setVisible(true);
    const Node* start = getOffersPanel()->getChildByName("scroll_starting_point");
    scrollView_->jumpToPercentVertical(givenStartPercent_.value_or(start && height > 0 ? 100 - 100 * start->getPositionY() / height : 0));
    checkHeaderDecorations();
}

bool StoreWindow::setupSpecialOfferBanner() {
    SpecialOfferBanner* banner = specialOfferBanner();
    if (!banner || !(SOffersManager::getInstance().isOfferRunning() || areAllBannersShown())) return false;
    banner->setupBanner(SOffersManager::getInstance().getUpdatableOffer(), "banner");
    return banner->getVisualNode();
}

bool StoreWindow::setupInstagramBanner() {
    const AdsManager& ads = AdsManager::getInstance();
    SimpleServerOfferBanner* banner = instagramBanner();
    const bool due = ads.isServerOfferRewardAvailable(SOI_INSTAGRAM_FOLLOW) && ads.isOfferBannerAvailableInCurrentChapter(SOI_INSTAGRAM_FOLLOW);
    if (!banner || !(due || areAllBannersShown())) return false;
    report(eMetricType::INSTAGRAM_SHOWN, {{"screen_id", "instagram_shop_banner"}});
    banner->setupBanner(SOI_INSTAGRAM_FOLLOW, "banner_energy");
    return banner->getVisualNode();
}

bool StoreWindow::setupAccountBanner() {
    Node* holder = scrollView_->getChildByName("server_offer_banner_2");
    remove(holder, "container|swid_banner");
    const bool due = isAccountOnOffer() || areAllBannersShown();
    Node* banner = due ? buildPart("SOF_SWID_SING_UP", "banner_shop", NodeHelper::getChild("container", holder)) : nullptr;
    if (!banner) return false;
    banner->setName("swid_banner");
    putInCorner(*banner);
    onTap(banner, "btn_action", [] {
        report(eMetricType::SWID_TAP, {{"screen_type", "GENERAL"}, {"screen_id", "sable_id_shop_banner"}, {"button_id", "sign_in"}});
        server().showSablewrightIdView();
    });
    return true;
}

// It is built only as the store opens; later it can only go.
bool StoreWindow::setupSeasonBanner(bool big) {
    const sSeasonOfferInfo* season = SeasonOffersManager::getInstance().getActiveSeasonOffer();
    if (season && !firstLayout_) return seasonBanner_.get();
    if (seasonBanner_) seasonBanner_->removeFromParent();
    Node* holder = scrollView_->getChildByName("season_banner");
    seasonBanner_ = season ? buildPart(season->popupViewID, big ? "banner_big" : "banner", holder) : nullptr;
    if (!seasonBanner_) return false;
    holder->setContentSize(seasonBanner_->getContentSize());
    putInCorner(*seasonBanner_);
    if (auto* widget = dynamic_cast<engine::Widget*>(seasonBanner_.get())) {
        widget->setTouchEnabled(true);
        widget->setClickCallback([this](engine::Widget&) { scrollToSeasonOffers(); });
    }
    for (Node* node : {holder, seasonBanner_.get()}) // the list can be dragged by them
        if (auto* widget = dynamic_cast<engine::Widget*>(node)) widget->setPropagatingTouches(true);
    onSeasonOfferTimeChanged(SeasonOffersManager::getInstance().getOfferLeftTime());
    return true;
}

void StoreWindow::onSeasonOfferTimeChanged(uint64_t secondsLeft) { showCountdown(seasonBanner_.get(), secondsLeft); }

void StoreWindow::onSeasonOfferStateChanged(bool) {
    if (!scrollView_ || checkState(WS_CLOSED)) return;
    setupWindowForCurrentState();
    scrollView_->scrollToTop(closingUpTime, true);
}

// --- A banner leaves: it fades, and what lies below it moves up

void StoreWindow::onServerOfferStateChanged(eServerOfferId offer, eServerOfferState) {
    if (offer != SOI_INSTAGRAM_FOLLOW || AdsManager::getInstance().isServerOfferRewardAvailable(offer)) return;
    if (instagramBanner() && instagramBanner()->isVisibleWithAncestors()) instagramBanner()->hideAnimated();
}

void StoreWindow::dismissSpecialOfferBanner() {
    if (specialOfferBanner() && specialOfferBanner()->isVisibleWithAncestors()) specialOfferBanner()->hideAnimated();
}

void StoreWindow::onSpecialOfferBannerHideAnimFinish(float height) { shiftScrollViewElements(*specialOfferBanner(), height); }
void StoreWindow::onSimpleServerOfferBannerHideAnimFinish(eServerOfferId, float height) { shiftScrollViewElements(*instagramBanner(), height); }

void StoreWindow::shiftScrollViewElements(const Node& gone, float height) {
    scrollView_->scrollToTop(closingUpTime, true);
    for (const auto& row : scrollView_->getChildren()) {
        if (row->getPositionY() >= gone.getPositionY()) continue;
        row->runAction(engine::eased({engine::Ease::PowerIn, 0.5f}, engine::moveBy(closingUpTime, {0, height})))->setTag(closingUpTag);
    }
    after(*this, closingUpTime, [this] {
        setupWindowForCurrentState();
        scrollView_->jumpToTop();
    });
}

// The season's decoration hangs where the header marks its place; its two ornaments flank the title, however long that is.
void StoreWindow::checkHeaderDecorations() {
    Node* window = getPartsParent();
    for (const char* part : {"left", "right", "header_decoration"}) remove(window, part);
    const sSeasonOfferInfo* season = SeasonOffersManager::getInstance().getActiveSeasonOffer();
    const Node* place = NodeHelper::getChild("seasonal_events", findPart("header"));
    Node* decoration = season && place ? buildPart(season->popupViewID, "header_decoration", findPart("header")) : nullptr;
    if (!decoration) return;
    decoration->setAnchorPoint(place->getAnchorPoint());
    decoration->setPosition(place->getPosition());
    SceneHelper::changeParentNodeWithPositionRecalc(decoration, window);
    centerHeaderDecorations(*decoration);
}

void StoreWindow::centerHeaderDecorations(Node& decoration) {
    Node *title = findPart("lbl_header_shop"), *left = decoration.getChildByName("left"), *right = decoration.getChildByName("right");
    if (!title || !left || !right) return;
    const std::string screen = GameDirector::getInstance().getAdaptiveScreenRatio() ? "long" : "square";
    const auto gapOf = [&](const char* key) { return DataManager::getInstance().getMainConfigValueByID(key + screen).getFloat(); };
    const float scale = decoration.getScale();
    for (Node* ornament : {left, right}) {
        SceneHelper::changeParentNodeWithPositionRecalc(ornament, getPartsParent());
        ornament->setScale(scale);
        ornament->setCascadeOpacity(true);
    }
    const float width = title->getContentSize().width, leftWidth = left->getContentSize().width, rightWidth = right->getContentSize().width;
    const float titleLeft = title->getPositionX() - title->getAnchorPoint().x * width;
    left->setPosition(titleLeft - gapOf("shop_header_l_decor_offset_") - leftWidth * (1 - left->getAnchorPoint().x) + (1 - scale) * leftWidth / 2,
                      title->getPositionY());
    right->setPosition(titleLeft + width + gapOf("shop_header_r_decor_offset_") + rightWidth * right->getAnchorPoint().x - (1 - scale) * rightWidth / 2,
                       title->getPositionY());
}

const WindowClass<StoreWindow> storeWindowClass{"WND_STORE"};
