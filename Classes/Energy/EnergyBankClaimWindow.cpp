#include "Classes/Energy/EnergyBankClaimWindow.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "engine/ui/Layout.h"

using namespace offerServices;
using namespace gui;
using engine::Node;
using engine::Widget;

namespace {

constexpr float swipeLength = 0.05f; // of the screen's width

bool isPutBy() { return playerFlag("EB_OFFER_SHOWN"); }

} // namespace

EnergyBankClaimWindow::EnergyBankClaimWindow(const sWindowInfo& info) : BaseWindow(info) { AdsManager::getInstance().addAdsManagerListener(this); }
EnergyBankClaimWindow::~EnergyBankClaimWindow() { AdsManager::getInstance().delAdsManagerListener(this); }

Node* EnergyBankClaimWindow::part(std::string_view path) const { return NodeHelper::getChild(path, letter_.get()); }
engine::Vec2 EnergyBankClaimWindow::mailPoint() const { return hud() ? letter_->getParent()->convertToNodeSpace(hud()->getMailButtonWorldPos()) : home_; }

// --- Arriving

void EnergyBankClaimWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    createShadowAndTouchUnderlay();
    letter_ = findPart("letter");
    if (!letter_) return;
    letter_->setNodeExtListener(this);
    initTouchListener();
    home_ = letter_->getPosition();
    ownScale_ = letter_->getScale();
    smallScale_ = ownScale_ * getFloatValueFromWndParams("scaling_rate");
    if (auto* envelope = dynamic_cast<BSpineAnimation*>(part("envelope_1"))) envelope->setBSpineAnimationListener(this);
    for (const char* path : {"letter|text_2", "letter|energy|text_2"})
        if (auto* text = dynamic_cast<engine::Label*>(part(path))) text->setString(filled(text->getString(), inventory().getMaxEnergyAmount()));
}

// Where the view has no "back", the letter lies on black.
void EnergyBankClaimWindow::createShadowAndTouchUnderlay() {
    if (auto* back = dynamic_cast<engine::Layout*>(findPart("back"))) return back->setTouchEnabled(true);
    engine::Layout* shadow = addShadow();
    if (!shadow) return;
    shadow->setBackgroundOpacity(255);
    shadow->setTouchEnabled(true);
}

void EnergyBankClaimWindow::onStartOpening(const BValue&) {
    if (!letter_) return;
    stage_ = Letter::Arriving;
    for (const char* name : {"letter", "btn_claim", "btn_continue"}) show(letter_.get(), name, false);
    letter_->setPosition(isPutBy() ? mailPoint() : home_);
    letter_->setScale(isPutBy() ? smallScale_ : ownScale_);
    playTrack(part("shine"), "show");
    if (isPutBy()) playTrack(letter_.get(), "fade_in");
    playTrack(letter_.get(), "show");
    if (!isPutBy()) return;
    playTrack(part("shine"), "action");
    runLetterFlyAnim(home_, ownScale_, [this] { stage_ = Letter::Sealed; });
}

void EnergyBankClaimWindow::runLetterFlyAnim(const engine::Vec2& to, float scale, std::function<void()> arrived) {
    const auto flight = curvedFlight(getFloatValueFromWndParams("fly_duration"), letter_->getPosition(), to, {scale, scale}, getFloatValueFromWndParams("easing_rate"));
    letter_->runAction(engine::sequence(flight, engine::call(std::move(arrived))));
}

bool EnergyBankClaimWindow::playOnEnvelopes(const std::string& track) {
    auto *back = dynamic_cast<BSpineAnimation*>(part("envelope_1")), *front = dynamic_cast<BSpineAnimation*>(part("envelope_2"));
    return back && front && back->playTrack(track, SLM_ONCE) && front->playTrack(track, SLM_ONCE);
}

void EnergyBankClaimWindow::onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) {
    if (track == "show") letter_->setVisible(true);
    if (track == "show" && stage_ == Letter::Arriving && !isPutBy()) stage_ = Letter::Sealed;
    if (track == "letter_close" && !playOnEnvelopes("action_0")) leave();
    if (track != "letter_open") return;
    const char* button = inventory().getEnergy() < inventory().getMaxEnergyAmount() ? "btn_claim" : "btn_continue";
    setTouchable(letter_.get(), button, true);
    show(letter_.get(), button, true);
    playTrack(part(button), "show");
}

// --- Opening it

void EnergyBankClaimWindow::initTouchListener() {
    const auto isOnLetter = [this](const engine::Touch& touch) {
        return letter_->getBoundingBox().contains(letter_->getParent()->convertToNodeSpace(touch.location));
    };
    const auto listener = engine::TouchListener::create();
    listener->setSwallowing(true);
    listener->onBegan = [this, isOnLetter](engine::Touch& touch, engine::Event&) { return stage_ == Letter::Sealed && isOnLetter(touch); };
    listener->onMoved = [this](engine::Touch& touch, engine::Event&) {
        if (touch.location.y - touch.start.y > swipeLength * engine::Stage::get().screen().getVisibleRect().size.width) openLetter();
    };
    listener->onEnded = listener->onCancelled = [this, isOnLetter](engine::Touch& touch, engine::Event&) {
        if (isOnLetter(touch)) openLetter();
    };
    engine::Stage::get().events().add(listener, *letter_);
}

void EnergyBankClaimWindow::onWidgetClickDown(Widget* widget) { playButtonSound(*widget); }

void EnergyBankClaimWindow::onWidgetClickUp(Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    const std::string& name = widget->getName();
    if (stage_ != Letter::Open || (name != "btn_claim" && name != "btn_continue")) return;
    playTrack(widget, "hide");
    widget->setTouchEnabled(false);
    if (name == "btn_continue") setPlayerFlag("EB_OFFER_SHOWN", true);
    else AdsManager::getInstance().claimEnergyBankReward();
    // Else the reward's arrival closes it.
    if (AdsManager::getInstance().getNotReceivedServerOfferReward() != SOI_ENERGY_BANK) closeLetter();
}

void EnergyBankClaimWindow::openLetter() {
    if (stage_ != Letter::Sealed) return;
    stage_ = Letter::Open;
    playOnEnvelopes("action");
    playTrack(letter_.get(), "letter_open");
}

void EnergyBankClaimWindow::runEnergyFlyAnim() {
    ResourceAnimator* animator = hud() ? hud()->getResourceAnimator() : nullptr;
    if (Node* energy = part("letter|energy"); energy && animator) animator->runAnimation(this, true, eGivenResourceType::ENERGY, true, energy, {}, this);
}

// --- Leaving

void EnergyBankClaimWindow::onResAnimFinished(eGivenResourceType type) {
    if (type == eGivenResourceType::ENERGY) closeLetter();
}

void EnergyBankClaimWindow::onServerOfferStateChanged(eServerOfferId offer, eServerOfferState) {
    if (offer == SOI_ENERGY_BANK) closeLetter();
}

void EnergyBankClaimWindow::closeLetter() {
    if (!letter_ || !isThisWindowOpened() || stage_ == Letter::Closing) return;
    letter_->stopAllActions();
    if (std::exchange(stage_, Letter::Closing) != Letter::Open) return leave();
    for (const char* button : {"btn_claim", "btn_continue"}) playTrack(part(button), "hide");
    playTrack(letter_.get(), "letter_close");
}

void EnergyBankClaimWindow::onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) {
    if (track == "action_0" && stage_ == Letter::Closing) leave();
}

void EnergyBankClaimWindow::leave() {
    if (Node* shine = part("shine")) shine->stopAllActions();
    playTrack(part("shine"), isPutBy() ? "stop" : "stop_hide");
    if (!isPutBy()) {
        playTrack(letter_.get(), "hide");
        return closeThisWindow();
    }
    runLetterFlyAnim(mailPoint(), smallScale_, [this] {
        if (hud()) hud()->setMailButtonEnabled(true);
        playTrack(letter_.get(), "fade_out");
        closeThisWindow();
    });
}

// The back key closes the window at any stage, and the next opening wants a sealed letter.
void EnergyBankClaimWindow::onFinishClosing() {
    if (hud()) hud()->setMailButtonEnabled(true);
    stage_ = Letter::Closing;
    if (!letter_) return;
    letter_->stopAllActions();
    for (const auto& child : letter_->getChildren()) child->stopAllActions();
    playOnEnvelopes("idle");
}

const WindowClass<EnergyBankClaimWindow> energyBankClaimWindowClass{"WND_ENERGY_BANK_CLAIM"};
