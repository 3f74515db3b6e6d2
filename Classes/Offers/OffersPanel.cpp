#include "Classes/Offers/OffersPanel.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Offers/PackGrant.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Tutorials/TutorialGuiManagerProxy.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BCommonHelper.h"

using namespace offerServices;
using namespace gui;
using engine::Node;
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

// Those of the nodes that show, side by side in the middle of their box. Answers how wide the row is.
float lineUp(Node& box, std::initializer_list<const char*> names) {
    constexpr float gap = 14;
    std::vector<Node*> nodes;
    float width = -gap;
    for (const char* name : names) {
        Node* node = box.getChildByName(name);
        if (!node || !node->isVisible()) continue;
        nodes.push_back(node);
        width += node->getBoundingBox().size.width + gap;
    }
    for (float x = (box.getContentSize().width - width) / 2; Node* node : nodes) {
        node->setPositionX(node->getPositionX() + x - node->getBoundingBox().minX());
        x += node->getBoundingBox().size.width + gap;
    }
    return std::max(width, 0.0f);
}

void alignAmounts(Node* card) {
    for (const auto& box : card->getChildren())
        if (box->getName().ends_with("_amount")) lineUp(*box, {"res_icon", "lbl_amount", "labels_container", "res_icon_2", "lbl_amount_hint", "lbl_amount_boost"});
}

// The usual amount, struck through, and the new one. They are moved there when they are first needed.
Node* seasonLabelsOf(Node& box) {
    if (Node* both = box.getChildByName("labels_container")) return both;
    Node *old = box.getChildByName("lbl_amount_old"), *line = box.getChildByName("res_line"), *now = box.getChildByName("lbl_amount_new");
    if (!old || !now) return nullptr;
    const auto both = Node::create();
    both->setName("labels_container");
    both->setContentSize(box.getContentSize());
    both->setCascadeOpacity(true);
    box.addChild(both);
    for (Node* part : {old, line, now}) {
        if (!part) continue;
        BCommonHelper::changeParentNode(part, both.get());
        part->setVisible(true);
    }
    return both.get();
}

// In season the usual amount is struck through beside the new one.
void showSeasonEnergy(Node* card, const std::string& packID, int usual) {
    Node* box = card->getChildByName(card->getChildByName("energy_and_hint_amount") ? "energy_and_hint_amount" : "energy_amount");
    Node* both = box ? seasonLabelsOf(*box) : nullptr;
    if (!both) return;
    int energy = usual;
    SeasonOffersManager::getInstance().modifyEnergyBySeason(packID, energy);
    show(box, "lbl_amount", energy == usual);
    both->setVisible(energy != usual);
    setNumber(both, "lbl_amount_old", usual);
    setNumber(both, "lbl_amount_new", energy);
    const auto arrange = [both] { return lineUp(*both, {"lbl_amount_old", "lbl_amount_new"}); };
    both->setContentSize({arrange(), both->getContentSize().height});
    arrange(); // in its new width
    if (Node* line = both->getChildByName("res_line")) line->setPosition(both->getChildByName("lbl_amount_old")->getBoundingBox().center());
}

// The season's view may have a picture under the card's name.
void setSeasonIcons(Node* card) {
    if (!card) return;
    remove(card, card->getName());
    const sSeasonOfferInfo* season = SeasonOffersManager::getInstance().getActiveSeasonOffer();
    const Node* place = card->getChildByName("icon_new");
    Node* icon = season && place ? buildPart(season->popupViewID, card->getName(), card) : nullptr;
    if (icon) {
        icon->setAnchorPoint(place->getAnchorPoint());
        icon->setPosition(place->getPosition());
        icon->setLocalZ(place->getLocalZ());
    }
    show(card, "icon", !icon);
    show(card, "icon_new", false);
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
        if (kind == "FREE_OFFER" && !freeCard_) freeCardX_ = (freeCard_ = card)->getPositionX();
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
    if (pack) showSeasonEnergy(card, offer.packID, pack->energy);
    alignAmounts(card);
}

void OffersPanel::onSeasonOfferStateChanged(bool) {
    for (const auto& [name, offer] : buyOffers_) initBuyOfferPanel(offer);
    for (const auto& [card, energy] : {std::pair(energyAdCard_.get(), inventory().getAdReward()), std::pair(freeCard_.get(), inventory().getFreeEnergyAmount())}) {
        setNumber(card, "energy_amount|lbl_amount", energy);
        setSeasonIcons(card);
        if (card) alignAmounts(card);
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
    onEnergyAdAvailabilityStateChanged(ads.isEnergyAdAvailable());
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
    if (covered) covered->setOpacity(0);
    freeCard_->setPositionX(covered ? covered->getPositionX() : freeCardX_);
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

void OffersPanel::onWidgetClickDown(engine::Widget*) { playTapSound(); }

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
