#include "Classes/Offers/OffersPanel.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Offers/PackGrant.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Tutorials/TutorialGuiManagerProxy.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BCommonHelper.h"

#include <climits>

using namespace offerServices;
using namespace gui;
using engine::Node;
using engine::RefPtr;
using enum eGivenResourceType;

namespace {

// A card has one of these boxes.
const struct {
    const char* label;
    int sPackContents::*amount;
} amountLabels[] = {
    {"energy_amount|lbl_amount", &sPackContents::energy},
    {"hint_amount|lbl_amount", &sPackContents::hints},
    {"boost_amount|lbl_amount", &sPackContents::boosters},
    {"shards_amount|lbl_amount", &sPackContents::shards},
    {"energy_and_hint_amount|lbl_amount", &sPackContents::energy},
    {"energy_and_hint_amount|lbl_amount_hint", &sPackContents::hints},
    {"ticket_and_boost_amount|lbl_amount", &sPackContents::tickets},
    {"ticket_and_boost_amount|lbl_amount_boost", &sPackContents::boosters},
};

float widthOf(const Node& node) { return node.getContentSize().width; }

// An icon and its amount stand in the middle of the card. Boxes with two amounts are as the view has them.
void alignAmount(Node* box) {
    Node *icon = NodeHelper::getChild("res_icon", box), *label = NodeHelper::getChild("lbl_amount", box);
    if (!icon || !label) return;
    const float card = box->getParent()->getContentSize().width, step = 1.5f * widthOf(*icon);
    box->setContentSize({card, box->getContentSize().height});
    box->setAnchorPoint({0.5f, box->getAnchorPoint().y});
    box->setPositionX(card / 2);
    for (Node* part : {icon, label}) part->setAnchorPoint({0, part->getAnchorPoint().y});
    icon->setPositionX((card - step - widthOf(*label)) / 2);
    label->setPositionX(icon->getPositionX() + step);
}

// In season the usual amount is struck through beside the new one.
void showSeasonEnergy(Node& card, const std::string& packID, int usual) {
    constexpr const char* seasonParts[] = {"lbl_amount_old", "lbl_amount_new", "res_line"};
    const SeasonOffersManager& seasons = SeasonOffersManager::getInstance();
    const auto energy = seasons.getEnergyModifications().find(packID);
    Node* box = card.getChildByName(card.getChildByName("energy_and_hint_amount") ? "energy_and_hint_amount" : "energy_amount");
    if (!box || energy == seasons.getEnergyModifications().end()) return;
    if (const RefPtr<Node> row = box->getChildByName("labels_container")) { // of the last time
        for (const char* part : seasonParts) {
            BCommonHelper::changeParentNode(row->getChildByName(part), box);
            show(box, part, false);
        }
        row->removeFromParent();
    }

    Node *icon = box->getChildByName("res_icon"), *label = box->getChildByName("lbl_amount");
    if (icon) icon->setVisible(true);
    if (icon && label) icon->setPositionX(label->getPositionX() - (widthOf(*label) + widthOf(*icon)) / 2);
    const bool complete = icon && std::ranges::all_of(seasonParts, [&](const char* part) { return box->getChildByName(part); });
    const bool season = complete && seasons.getActiveSeasonOffer();
    show(box, "lbl_amount", !season);
    if (!season) return;

    setNumber(box, "lbl_amount_old", usual);
    setNumber(box, "lbl_amount_new", energy->second);
    for (const char* part : seasonParts) show(box, part);
    Node *old = box->getChildByName("lbl_amount_old"), *line = box->getChildByName("res_line");
    const RefPtr<Node> iconCopy = NodeHelper::copyNode(icon, {}, true);
    const RefPtr<Node> row = SceneHelper::alignNodesHorizontally({iconCopy.get(), old, box->getChildByName("lbl_amount_new")}, 0.6f * widthOf(*icon));
    row->setName("labels_container");
    row->setCascadeOpacity(true);
    box->addChild(row);
    centreIn(*row, *box);
    if (card.getName() == "buy_offer_5") row->setPositionX((card.getContentSize().width + box->getContentSize().width) / 2 - box->getPositionX());
    BCommonHelper::changeParentNode(line, row.get());
    line->setPosition(old->getPosition());
    icon->setVisible(false);
}

// The season's view may have a picture under the card's name.
void setSeasonIcons(Node* card) {
    if (!card || !card->getChildByName("icon") || !card->getChildByName("icon_new")) return;
    remove(card, card->getName());
    const sSeasonOfferInfo* season = SeasonOffersManager::getInstance().getActiveSeasonOffer();
    const Node* place = card->getChildByName("icon_new");
    Node* icon = season ? buildPart(season->popupViewID, card->getName(), card) : nullptr;
    if (icon) {
        icon->setAnchorPoint(place->getAnchorPoint());
        icon->setPosition(place->getPosition());
        icon->setLocalZ(place->getLocalZ());
    }
    show(card, "icon", !icon);
    if (!icon) show(card, "icon_new", false);
}

} // namespace

OffersPanel::~OffersPanel() { AdsManager::getInstance().delAdsManagerListener(this); }

// --- The cards

void OffersPanel::initBuyOffers(const BValue& offers) {
    if (!buyOffers_.empty()) return;
    const Node* first = getChildByName("buy_offer_1");
    for (const auto& card : getChildren()) {
        const std::string& kind = card->getCustomID();
        if (const BValue& pack = offers.at(card->getName()).at("purchase_id"); kind == "BUY_OFFER" && pack.checkType(BValue::STRING))
            buyOffers_[card->getName()] = {card, pack.getString(), card->getPositionX(), first && std::abs(card->getPositionY() - first->getPositionY()) < 10};
        if (kind == "AD_ENERGY_OFFER" && !energyAdCard_) energyAdCard_ = card;
        if (kind == "FREE_OFFER" && !freeCard_) freeCardPlace_ = (freeCard_ = card)->getPosition();
        if (kind == "AD_HINT_OFFER" && !hintCard_.getNode()) hintCard_.attach(*card);
        if (kind == "AD_BOOST_OFFER" && !boosterCard_.getNode()) boosterCard_.attach(*card);
    }
    AdsManager::getInstance().addAdsManagerListener(this);
    SeasonOffersManager::getInstance().addListener(this);
}

Node* OffersPanel::getOfferPanelByPurchaseId(const std::string& packID) const {
    const auto found = std::ranges::find(buyOffers_, packID, [](const auto& entry) { return entry.second.packID; });
    return found == buyOffers_.end() ? nullptr : found->second.card.get();
}

float OffersPanel::getRowGap() const {
    for (const auto& [upperName, upper] : buyOffers_) {
        for (const auto& [lowerName, lower] : buyOffers_) {
            const float height = lower.card->getContentSize().height, gap = upper.card->getPositionY() - lower.card->getPositionY() - height;
            if (gap > 0 && gap < height) return gap;
        }
    }
    return 0;
}

void OffersPanel::initBuyOfferPanel(const sBuyOfferInfo& offer) {
    Node* card = offer.card.get();
    const sPackContents* pack = PackGrant::getInstance().getPack(offer.packID);
    const sPackBadges& badges = PackGrant::getInstance().getBadges();
    show(card, "panel_popular", badges.popular && badges.popularCard == card->getName());
    show(card, "panel_sale", false);
    show(card, "panel_best_value", badges.bestValue && card->getName() == "buy_offer_5");
    for (const auto& [label, amount] : amountLabels) setText(card, label, pack ? std::to_string(pack->*amount) : "");
    for (const char* box : {"energy_amount", "hint_amount", "boost_amount", "shards_amount"}) alignAmount(card->getChildByName(box));
    if (pack) showSeasonEnergy(*card, offer.packID, pack->energy);
}

void OffersPanel::onSeasonOfferStateChanged(bool) {
    for (const auto& [name, offer] : buyOffers_) initBuyOfferPanel(offer);
    for (const auto& [card, energy] : {std::pair(energyAdCard_.get(), inventory().getAdReward()), std::pair(freeCard_.get(), inventory().getFreeEnergyAmount())}) {
        setNumber(card, "energy_amount|lbl_amount", energy);
        setSeasonIcons(card);
        alignAmount(NodeHelper::getChild("energy_amount", card));
    }
    setSeasonIcons(hintCard_.getNode());
}

// --- Layouts

void OffersPanel::placeBuyOffers(bool besideAdCard) {
    for (const auto& [name, offer] : buyOffers_) {
        offer.card->setPositionX(offer.x - (offer.inFirstRow && !besideAdCard ? offer.card->getContentSize().width / 2 : 0));
        offer.card->setOpacity(255);
    }
}

void OffersPanel::setBuyOffersTouchable(bool touchable) {
    for (const auto& [name, offer] : buyOffers_) setTouchable(offer.card.get(), "btn_action", touchable);
}

void OffersPanel::setupGameplayView() {
    AdsManager& ads = AdsManager::getInstance();
    ads.recheckEnergyAdAvailability();
    ads.recheckHintsAdAvailability(true);
    ads.recheckTimeBoosterAdAvailability(true);
    setEnabled(energyAdCard_.get(), "btn_action", ads.isEnergyAdAvailable());
    playTrack(energyAdCard_.get(), ads.isEnergyAdAvailable() ? "set_enabled" : "set_disabled");
    onSeasonOfferStateChanged(true);
    onlyBuyOffers_ = !ads.isShowEnergyAdUnlocked();
    if (energyAdCard_) energyAdCard_->setVisible(!onlyBuyOffers_);
    if (freeCard_) freeCard_->setVisible(false);
    placeBuyOffers(!onlyBuyOffers_);
    unlockBuyOffersBtns();
}

void OffersPanel::setupTutorialView() {
    const bool withAds = AdsManager::getInstance().isShowEnergyAdUnlocked();
    onlyBuyOffers_ = false;
    placeBuyOffers(withAds);
    lockBuyOffersBtns();
    if (energyAdCard_) energyAdCard_->setVisible(false);
    if (!freeCard_) return;
    Node* covered = withAds ? nullptr : getChildByName("buy_offer_1");
    if (covered) {
        covered->setCascadeOpacity(true);
        SceneHelper::recursiveApplyFuncForNodes(covered, [](Node* part) { part->setCascadeOpacity(true); }, INT_MAX);
        covered->setOpacity(0);
    }
    freeCard_->setPosition(covered ? covered->getPosition() : freeCardPlace_);
    freeCard_->setVisible(true);
    freeCard_->setOpacity(255);
    setTouchable(freeCard_.get(), "btn_action", true);
}

void OffersPanel::playHideFreeOfferAnimInStoreWnd() {
    AdsManager& ads = AdsManager::getInstance();
    playTrack(this, ads.isShowEnergyAdUnlocked() ? "hide_free_offer" : "hide_free_offer_noad");
    ads.recheckEnergyAdAvailability();
}

// --- Taps

void OffersPanel::onWidgetClickDown(engine::Widget* widget) {
    if (boosterCard_.getNode() != widget->getParent()) playTapSound();
}

void OffersPanel::onWidgetClickUp(engine::Widget* widget) {
    Node* card = widget->getParent();
    if (!card || !hud() || (freeCard_ != card && TutorialsSystem::getInstance().getRunningTutorialID() == "NO_ENERGY")) return;
    hud()->setLastBoughtOfferPanel(card);
    if (const auto offer = buyOffers_.find(card->getName()); offer != buyOffers_.end()) return PackGrant::getInstance().takePack(offer->second.packID, card);
    if (freeCard_ == card) return accrueFreeOfferEnergy();
    if (energyAdCard_ == card && AdsManager::getInstance().isEnergyAdAvailable()) return showAd(ENERGY);
    for (const AdProgressCard* progress : {&hintCard_, &boosterCard_})
        if (progress->getNode() == card && progress->isAvailable()) showAd(progress->getNextReward());
}

void OffersPanel::accrueFreeOfferEnergy() {
    setTouchable(freeCard_.get(), "btn_action", false);
    lockBuyOffersBtns();
    if (ResourceAnimator* animator = hud()->getResourceAnimator()) animator->runAnimation(nullptr, true, ENERGY, false, freeCard_.get());
    inventory().addEnergy(inventory().getFreeEnergyAmount(), eEnergyOperationType::RECEIVED_BONUS);
    if (TutorialGuiManagerProxy* tutorial = windows().getGuiManagerProxy()) tutorial->onFreeOfferBtnOnStoreWndPresssed();
}

// --- Videos

void OffersPanel::showAd(eGivenResourceType reward) {
    if (std::exchange(adCooldown_, true)) return;
    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, reward);
    after(*this, 1, [this] { adCooldown_ = false; });
}

void OffersPanel::onEnergyAdAvailabilityStateChanged(bool available) {
    setEnabled(energyAdCard_.get(), "btn_action", available);
    playTrack(energyAdCard_.get(), available ? "set_enabled" : freeCard_ && freeCard_->isVisible() ? "set_disabled" : "disable");
}

// A card mustn't show a video before its token has landed there.
void OffersPanel::refresh(AdProgressCard& card) {
    if (!awaitingToken_) card.update(false);
}

void OffersPanel::onAdOver() {
    awaitingToken_ = false;
    refresh(hintCard_);
    refresh(boosterCard_);
}

Node* OffersPanel::getOfferAdWatchedTokenNode(int number, eGivenResourceType type) const {
    return NodeHelper::getChild("ad_progress_screen|ad_" + std::to_string(number) + "_watched", (type == TOKEN ? hintCard_ : boosterCard_).getNode());
}

void OffersPanel::onTokenFlyAnimEnd(eGivenResourceType type) { (type == TOKEN || type == HINTS ? hintCard_ : boosterCard_).update(true); }

const GuiLayerClass<OffersPanel> offersPanelClass{"offers_panel"};
