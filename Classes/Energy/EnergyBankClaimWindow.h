#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Inventory/ResourceAnimationListener.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "corvel/nodes/BSpineAnimationListener.h"

// The letter in which the energy bank pays out. A tap or a swipe upwards opens its envelope.
// A player with no room for energy puts it by at the HUD's mail button, and it comes back from there.
class EnergyBankClaimWindow : public BaseWindow, private BSpineAnimationListener, private engine::NodeExtListener,
                              private ResourceAnimationListener, private AdsManagerListener {
public:
    explicit EnergyBankClaimWindow(const sWindowInfo& info);
    // For the eye only; the letter closes when the energy has landed.
    void runEnergyFlyAnim();

    void onSetupStartState() override;
    void onStartOpening(const BValue& params) override;
    void onFinishClosing() override;
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;

private:
    enum class Letter { Arriving, Sealed, Open, Closing };

    ~EnergyBankClaimWindow() override;
    engine::Node* part(std::string_view path) const;
    engine::Vec2 mailPoint() const;
    // False where the view has none.
    bool playOnEnvelopes(const std::string& track);
    void runLetterFlyAnim(const engine::Vec2& to, float scale, std::function<void()> arrived);
    void createShadowAndTouchUnderlay();
    void initTouchListener();
    void openLetter();
    void closeLetter();
    void leave();

    void onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) override;
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) override;
    void onResAnimFinished(eGivenResourceType type) override;
    void onServerOfferStateChanged(eServerOfferId offer, eServerOfferState) override;

    engine::WeakPtr<engine::Node> letter_;
    engine::Vec2 home_;
    float ownScale_ = 1, smallScale_ = 1;
    Letter stage_ = Letter::Arriving;
};
