#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Director/GameDirectorListener.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Gui/StartingWindowsHandler.h"
#include "Classes/Inventory/ResourceAnimationListener.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "Classes/Server/ServerErrorViewer.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/view/BGDView.h"

// Covers the game while a video runs. Then, as for any other gift, it names the reward and flies it to its counter,
// where it is booked. Its popups take their turn among the starting windows.
class AdProcessLayer : public BGDView, public AdsManagerListener, public ServerErrorViewer, public ResourceAnimationListener, public KeyboardHandler,
                       public StartingWindowsHandler, public AudioProvider, public BSpineAnimationListener, public GameDirectorListener {
public:
    AdProcessLayer();
    void onNodeSetup() override;
    // While it shows, neither the back key nor trouble with the server reaches the game.
    void setVisible(bool visible) override;
    // Says that there is no video, until the player confirms it.
    void showFailPopUp() { showOnly("fail_pop_up"); }

private:
    enum class Process { None, Video, ServerOffer, PushReward, AccountReward };
    static constexpr int accountReward = 100;
    static constexpr double fadeTime = 0.2;

    ~AdProcessLayer() override;
    int getKeyboardHandlerPriority() const override { return KP_POPUP; }
    bool handleBackButtonReleaseEvent() override { return true; }

    void onAdStartShow(const std::string& adID) override;
    void onAdMissing(const std::string& adID) override;
    void onAdReadyForReceived(const std::string& adID) override;
    void onValidateDidntReceive(const std::string&) override { onVideoLost(); }
    void onAdCanceled(const std::string&) override { onVideoLost(); }
    void onAdMngReset() override;
    void onServerOfferReadyForReceived(float delay) override;
    void onSablewrightIDLoggedWithoutReload() override { onServerOfferReadyForReceived(0); }
    void onVideoLost();
    void checkNotReceivedPopUps();
    void onPopUpHandled();

    bool mayShowStartingWindow(const sStartingWindowShowData& due) const override;
    void handleStartingWindowShowInternal(const StartingWindow& entry) override;
    engine::Node* popup() const { return getChildByName("complete_pop_up"); }
    engine::Node* tokenGroup() const;
    void showOnly(const std::string& child);
    void openPopUp(Process process, eGivenResourceType reward, std::initializer_list<const char*> parts);
    void showEnergy(int amount, const std::string& suffix = {});
    void showCompletePopUpForAd();
    void showCompletePopUpForServerOffer(eServerOfferId offer);

    // --- HandOver.cpp
    void onAdReceivedBtnPressed();
    bool runTokenAnimation();
    void runResFlyAnim();
    void hideCompletePopUpAnim();
    void bookReward();
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry* entry) override;
    void onEnergyBarLightingStarted() override { bookReward(); }
    void onResAnimFinished(eGivenResourceType) override;
    void runBigShardSequence();
    void moveShardToIcon();

    Process process_ = Process::None;
    eGivenResourceType reward_ = eGivenResourceType::NONE;
    std::string adID_; // from the start of a video until its reward has flown
    eServerOfferId offer_ = SOI_NONE;
    bool handingOver_ = false, booked_ = false;
    engine::RefPtr<engine::TouchListener> shardTouches_;
};
