/*
 * Picks one showing type per opening and arranges the window around it. onStartOpening gets the
 * type from takeShowingType, the matching banner from setupBanner, and the popup with room for
 * that banner and a video from setupGameplayView; the order matters, as each step reads what the
 * one before stored in type_ and banner_. The tutorial, the bank's letter, the first bank banner
 * and the starter pack go ahead of the turn counter kept for the player. Later news from the ad,
 * offer and pack managers can swap the popup, take the banner off or close the window.
 */
#include "Classes/Energy/NoEnergyWindow.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Offers/PackGrant.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Offers/SimpleServerOfferBanner.h"
#include "Classes/Offers/SpecialOfferBanner.h"
#include "Classes/Tutorials/TutorialGuiManagerProxy.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/text/Label.h"
#include "engine/ui/Layout.h"

using namespace offerServices;
using namespace gui;
using engine::Node;

namespace {

// By whether there is a video and whether a banner; the last is the tutorial's.
constexpr const char* popups[] = {"popup", "popup_ads", "popup_banner", "popup_ads_banner", "popup_tutorial"};
constexpr int mostInstagramBanners = 3;
constexpr int builtBannerZ = 100; // over the popup's own parts

} // namespace

NoEnergyWindow::NoEnergyWindow(const sWindowInfo& info) : BaseWindow(info) {
    AdsManager::getInstance().addAdsManagerListener(this);
    PackGrant::getInstance().addListener(this);
    SOffersManager::getInstance().addSOffersManagerListener(this);
    SeasonOffersManager::getInstance().addListener(this);
}

NoEnergyWindow::~NoEnergyWindow() { AdsManager::getInstance().delAdsManagerListener(this); }

// --- Whose turn it is

bool NoEnergyWindow::isDue(ShowingType type) {
    const AdsManager& ads = AdsManager::getInstance();
    switch (type) {
    case Bank: return ads.canShowRegularEBForOOE();
    case Account: return isAccountOnOffer();
    case SpecialOffer: return SOffersManager::getInstance().isOfferRunning();
    case Season: return SeasonOffersManager::getInstance().getActiveSeasonOffer();
    case Instagram:
        // setupBanner raises this counter at each showing, so counts 0, 1 and 2 pass and 3 ends
        // it.
        return ads.isServerOfferRewardAvailable(SOI_INSTAGRAM_FOLLOW) && ads.getServerOfferOOEBannerShownCounter(SOI_INSTAGRAM_FOLLOW) < mostInstagramBanners;
    default: return true;
    }
}

std::optional<NoEnergyWindow::ShowingType> NoEnergyWindow::getShowingTypeByIteration(int step) {
    // The order of a list is its priority. A list that ends in Plain always yields a type, since
    // Plain is always due; the others may yield nothing.
    const auto firstDue = [](std::initializer_list<ShowingType> types) {
        const auto* found = std::ranges::find_if(types, isDue);
        return found == types.end() ? std::nullopt : std::optional(*found);
    };
    constexpr int firstRound = 21;
    if (step <= 0) return Plain;
    // Steps 1, 9 and 17 prefer the account, 5, 13 and 21 Instagram, and 2, 6, 10, 14 and 18 belong
    // to the bank alone. The rest fall through to the last line.
    if (step <= firstRound) {
        if (step % 8 == 1) return firstDue({Account, Instagram, SpecialOffer, Season, Plain});
        if (step % 8 == 5) return firstDue({Instagram, Account, SpecialOffer});
        if (step % 4 == 2) return firstDue({Bank});
    } else {
        // From here on the pattern repeats every nine steps. Steps 25, 29 and 30 have places 4, 8
        // and 0 and go to the bank; 24 and 28 have places 3 and 7 and go to the account first.
        const int place = (step - firstRound) % 9;
        if (place % 4 == 0) return firstDue({Bank});
        if (place % 4 == 3) return firstDue({Account, SpecialOffer, Season, Plain});
    }
    return firstDue({SpecialOffer, Season, Plain});
}

// The early returns leave the counter alone, so they cost no offer its turn.
NoEnergyWindow::ShowingType NoEnergyWindow::takeShowingType() {
    const SOfferObject* offer = SOffersManager::getInstance().getUpdatableOffer();
    if (!TutorialsSystem::getInstance().isTutorialCompleted("NO_ENERGY")) return Tutorial;
    if (AdsManager::getInstance().canShowEnvelopeOOE()) return BankLetter;
    if (AdsManager::getInstance().canShowFirstEBForOOE()) return Bank;
    if (offer && offer->getOfferID() == "STARTER_PACK" && !playerFlag("STARTER_PACK_SHOWN")) return StarterPack;
    // Steps with nothing due are skipped and the step reached is saved. From a counter of 4, with
    // nothing due at 5 or 6, step 7 is shown and stored. The loop ends because no more than two
    // steps in a row can come up empty.
    int step = playerNumber("NO_EN_WINDOW_SHOWN_COUNTER") + 1;
    while (!getShowingTypeByIteration(step)) ++step;
    setPlayerNumber("NO_EN_WINDOW_SHOWN_COUNTER", step);
    return *getShowingTypeByIteration(step);
}

// --- Opening and closing

void NoEnergyWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    for (const char* name : {"popup_ads", "popup_ads_banner"})
        if (const auto* cost = NodeHelper::getChild<engine::Label>("text_cost", findPart(name))) costFormat_ = cost->getString();
    engine::Layout* shadow = addShadow();
    if (!shadow) return;
    shadow->setTouchEnabled(true);
    shadow->setClickCallback([this](engine::Widget& touched) { onShadowTouched(touched); });
}

void NoEnergyWindow::onStartOpening(const BValue& params) {
    TutorialsSystem::getInstance().runTutorial("NO_ENERGY");
    report(eMetricType::OUTOFENERGY_INIT);
    for (const char* name : popups) {
        setText(findPart(name), "text_cost", filled(costFormat_, params.getInt()));
        setNumber(findPart(name), "ads_energy_panel|lbl_energy_count", inventory().getAdReward());
    }
    // A banner from the last opening still hangs in its popup. It has to return to the common
    // parent first, since the built banners are removed from there.
    putBannerAway();
    for (const char* built : {"season_popup_banner", "swid_popup_banner"}) remove(getPartsParent(), built);
    type_ = takeShowingType();
    banner_ = setupBanner();
    setupGameplayView();
}

// Runs again whenever video availability changes, so it must cope with a popup already on screen.
// A banner without a video gives index 2, both together give 3, and the tutorial takes 4 whatever
// else is there.
void NoEnergyWindow::setupGameplayView() {
    if (checkState(WS_CLOSING) || checkState(WS_CLOSED)) return;
    // Once the tutorial is done, the window goes on as a plain one.
    if (type_ == Tutorial && TutorialsSystem::getInstance().isTutorialCompleted("NO_ENERGY")) type_ = Plain;
    const bool video = AdsManager::getInstance().isEnergyAdAvailable(getStringValueFromWndParams("ad_id"));
    Node* popup = findPart(popups[type_ == Tutorial ? 4 : (banner_ ? 2 : 0) + (video ? 1 : 0)]);
    if (popup && popup_ != popup) popup->setScale(getWindowScale()); // it may take another's place
    popup_ = popup;
    for (const char* name : popups) show(getPartsParent(), name, popup_ == findPart(name));

    if (!banner_) return;
    // The banner moves into the popup before it is placed, because the position is read in the
    // popup's own space.
    BCommonHelper::changeParentNode(banner_.get(), popup_.get());
    if (const Node* place = NodeHelper::getChild("banner_pos", popup_.get())) banner_->setPosition(place->getPosition());
    banner_->setVisible(true);
}

// Finds a ready banner in the view or builds one, and returns null for Plain and Tutorial, which
// leads to a popup without a banner.
Node* NoEnergyWindow::setupBanner() {
    if (type_ == StarterPack || type_ == SpecialOffer) {
        // This flag ends the starter pack's precedence in takeShowingType, so it jumps the queue
        // once.
        if (type_ == StarterPack) setPlayerFlag("STARTER_PACK_SHOWN", true);
        auto* banner = dynamic_cast<SpecialOfferBanner*>(findPart("soffer_banner"));
        if (banner) banner->setupBanner(SOffersManager::getInstance().getUpdatableOffer(), "banner_popup");
        return banner;
    }
    if (type_ == BankLetter || type_ == Bank || type_ == Instagram) {
        const eServerOfferId offer = type_ == Instagram ? SOI_INSTAGRAM_FOLLOW : SOI_ENERGY_BANK;
        auto* banner = dynamic_cast<SimpleServerOfferBanner*>(findPart(type_ == Instagram ? "server_offer_banner" : "energy_bank_banner"));
        if (banner) banner->setupBanner(offer, "banner_popup_energy");
        AdsManager::getInstance().increaseServerOfferOOEBannerShownCounter(offer);
        if (type_ == Instagram) report(eMetricType::INSTAGRAM_SHOWN, {{"screen_id", "instagram_ooe_banner"}});
        else setPlayerFlag("IS_FULL_ENERGY_BANK_LAST_BANNER", false);
        return banner;
    }
    if (type_ == Season) {
        // The season offer is used unchecked: the type is Season only if isDue has just found one
        // active.
        Node* banner = buildPart(SeasonOffersManager::getInstance().getActiveSeasonOffer()->popupViewID, "banner_popup", getPartsParent());
        if (!banner) return nullptr;
        banner->setName("season_popup_banner");
        banner->setLocalZ(builtBannerZ);
        showCountdown(banner, SeasonOffersManager::getInstance().getOfferLeftTime());
        onTap(banner, "btn_action", [this] { openStoreWindow({{"scroll_pos", "season"}}); });
        return banner;
    }
    Node* banner = type_ == Account ? buildPart("SOF_SWID_SING_UP", "banner_ooe", getPartsParent()) : nullptr;
    if (!banner) return nullptr;
    banner->setName("swid_popup_banner");
    banner->setLocalZ(builtBannerZ);
    report(eMetricType::SWID_SHOWN, {{"screen_id", "sable_id_ooe_banner"}});
    onTap(banner, "btn_faq", [] { server().showSablewrightFaq(); });
    onTap(banner, "btn_action", [] {
        report(eMetricType::SWID_TAP, {{"screen_type", "POPUP"}, {"screen_id", "sable_id_ooe_banner"}, {"button_id", "sign_in"}});
        server().showSablewrightIdView();
    });
    return banner;
}

// Back to where it is looked for, out of the popup that showed it.
void NoEnergyWindow::putBannerAway() {
    if (!banner_) return;
    BCommonHelper::changeParentNode(banner_.get(), getPartsParent());
    banner_->setVisible(false);
    banner_ = nullptr;
}

void NoEnergyWindow::runOpenAction() { scaleIn(*this, popup_.get(), getWindowScale()); }
void NoEnergyWindow::runCloseAction() { scaleOut(*this, popup_.get(), getWindowScale()); }

void NoEnergyWindow::onStartClosing(const BValue&) {
    report(eMetricType::OUTOFENERGY_CLOSE);
    if (hud()) hud()->setMailButtonEnabled(true);
}

// --- Taps, and news

void NoEnergyWindow::onWidgetClickDown(engine::Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    playButtonSound(*widget);
}

void NoEnergyWindow::onWidgetClickUp(engine::Widget* widget) {
    // Taps during the opening and closing animations are ignored.
    if (!checkState(WS_OPENED)) return;
    const std::string& name = widget->getName();
    if (name == "btn_close") closeThisWindow();
    if (name == "btn_watch_ad") watchAd();
    if (name != "btn_add_energy") return;
    openStoreWindow({{"metric_type", "OUTOFEOPEN"}, {"set_scrollview_start_pos", 0.0f}});
    if (TutorialGuiManagerProxy* tutorial = windows().getGuiManagerProxy()) tutorial->onAddEnergyBtnOnNoEnergyWndPressed();
}

// The shadow also closes the window, but not if the touch ended on the popup or the banner.
// Bounding boxes are in the parent's space, hence the conversion. The tutorial can't be left this
// way.
void NoEnergyWindow::onShadowTouched(const engine::Widget& shadow) {
    const auto isOn = [&](const Node* node) { return node && node->getBoundingBox().contains(node->getParent()->convertToNodeSpace(shadow.getTouchEndPosition())); };
    const Node* layer = NodeHelper::getChild("container", banner_.get()); // most banners are built into one
    const Node* banner = layer && !layer->getChildren().empty() ? layer->getChildren().front().get() : banner_.get();
    if (type_ != Tutorial && !isOn(popup_.get()) && !isOn(banner)) closeThisWindow();
}

void NoEnergyWindow::watchAd() {
    openStoreWindow({});
    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
    if (TutorialGuiManagerProxy* tutorial = windows().getGuiManagerProxy()) tutorial->onWatchAdBtnOnNoEnergyWndPressed();
}

// Closes this window and opens the store in one action. The pause window comes along unless the
// memories map is open.
void NoEnergyWindow::openStoreWindow(BValue::Map params) {
    BValue::Map opening = {{"WND_STORE", std::move(params)}};
    if (!isWindowOpen("WND_MEMORIES_MAP")) opening["WND_PAUSE"] = BValue::Map{{"show_labels_near_buttons", false}, {"show_hint", true}};
    openWndsSimultaneouslyWithCloseTogetherAction({getID()}, opening);
}

void NoEnergyWindow::onServerOfferStateChanged(eServerOfferId offer, eServerOfferState state) {
    // The cast gives null for other kinds of banner, so a reward closes the window only if its own
    // offer is on show.
    const auto* banner = dynamic_cast<SimpleServerOfferBanner*>(banner_.get());
    if (banner && banner->getOfferID() == offer && state == SOS_REWARD_RECEIVED && isThisWindowOpened()) closeThisWindow();
}

void NoEnergyWindow::onPackCredited(const std::string&) {
    if (isThisWindowOpened()) closeThisWindow();
}

// Nobody can take it any more.
void NoEnergyWindow::onSOffersManagerObjectExpired(SOfferObject*) {
    if (type_ != StarterPack && type_ != SpecialOffer) return;
    // With banner_ cleared, the next call picks a popup without a banner. The type stays, and no
    // new turn is taken.
    putBannerAway();
    setupGameplayView();
}

void NoEnergyWindow::onSeasonOfferTimeChanged(uint64_t secondsLeft) {
    if (type_ == Season) showCountdown(banner_.get(), secondsLeft);
}

const WindowClass<NoEnergyWindow> noEnergyWindowClass{"WND_NO_ENERGY"};
