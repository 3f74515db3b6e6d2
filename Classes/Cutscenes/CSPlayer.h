#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Cutscenes/CSPlayerListener.h"
#include "Classes/Cutscenes/CSResourcesPreloaderListener.h"
#include "Classes/Cutscenes/Sound/CSSoundTrack.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Story/StoryPointDistributeHandler.h"
#include "corvel/view/BGDInfo.h"
#include "corvel/view/BGDView.h"

#include <deque>

class CSResourcesPreloader;
class QVCSBubble;
class QVCSFrameParams;
class QVCSPage;
class QVCSParams;
class QVRandomActionsController;
enum class eMetricType;
namespace engine {
struct Touch;
}

// Plays a comic: page by page, each page frame by frame, each frame bubble by bubble. It is the root of the cutscene's view
// and bears its id as its name; only the page that is shown exists as nodes. When it is over it removes itself.
//
//     CS_ARRIVAL                 custom id "CUTSCENE"; track "last_sound"
//         params                 CSParams
//         main_rac               QVRandomActionsController
//         page_1, page_2 ...     CSPage, not made with the view
//             frame_1 ...        tracks "sound", "show", "action", "local_frame_delay"
//                 params         CSFrameParams
//                 languages      a track for each language code, in place of "action"
//                 bubble_1 ...   CSBubble; track "show_anim"
class CSPlayer : public BGDView,
                 public AudioProvider,
                 public engine::NodeExtListener,
                 public CSAudioListener,
                 public CSResourcesPreloaderListener,
                 public StoryPointDistributeHandler,
                 public MainSessionGuiListener {
public:
    // When the closing sound plays and the point "@END_TRANSITION" goes on.
    enum eFadeOutSoundMode { FOSM_ON_HIDE_START = 0, FOSM_ON_HIDE_FINISH = 1 };

    CSPlayer();

    void addCSPlayerListener(CSPlayerListener* listener) { playerListeners_.add(listener); }
    void delCSPlayerListener(CSPlayerListener* listener) { playerListeners_.remove(listener); }

    // Off, the player is seen at once.
    void setEaseInEnable(bool enabled);
    void setEaseOutEnable(bool enabled) { easeOut_ = enabled; }
    void setEaseOutDuration(float seconds);
    void setFadeOutSoundMode(eFadeOutSoundMode mode) { fadeOutSoundMode_ = mode; }
    // Without one no page waits for its pictures.
    void setResLoader(CSResourcesPreloader* preloader);

    void run(CSResourcesPreloader* preloader);
    // Shows the rest of the page, and ends.
    void skip();

    bool needToReplaceAmbience() const;
    std::string getCSBranchID() const;
    // Whether a tap would move the comic on.
    bool isWaitingForTap() const;

    // Null where there is none.
    engine::Node* getCurrentFrame() const;
    engine::Node* getCurrentBubble() const;

    void setParent(engine::Node* parent) override;
    void onNodeSetup() override;
    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;
    void onNodeExtCallStrAction(engine::NodeExt* node, const std::string& text) override;

    void runSound(const std::string& soundID, eCSMaxSoundDuration maxDuration, bool loop, float loopDelay) override;
    void runAmbient(const std::string& ambientID) override { playAmbient(ambientID); }
    void breakAmbient() override { stopAmbient(); }
    void playMusicCollage(const std::string& collageID) override { runMusicCollage(collageID); }
    void stopMusicCollage() override { stopCurrentlyPlayingMusicCollage(); }

    void onResForPagePreloaded(const std::string& page) override;
    void onCSResourcesPreloaderDestructed() override;

    int getPriority() override { return CutscenePriority; }
    bool isStoryPointDelayed(const std::string& point) override { return point == endTransitionPoint(); }

    void resumeAutoPlay() override;
    void onQuitGameWindowStartOpening() override;
    void onQuitGameWindowStartClosing() override;

protected:
    ~CSPlayer() override;

private:
    enum class State { Created, Opening, WaitingForPage, ShowingFrame, BubbleDue, ShowingBubble, FrameDone, Skipping, Hiding };
    enum eActionTag { TAG_TRACK, TAG_BUBBLE_DELAY, TAG_BUBBLE_SHOW, TAG_VOICE_OVER, TAG_AUTO_PLAY };

    static constexpr float fadeTime = 0.25f; // of the player, a page and a button

    // The first of each queue is what is being shown.
    struct sFrameRec {
        engine::RefPtr<engine::Node> node;
        std::deque<engine::RefPtr<engine::Node>> bubbles;
    };
    struct sPageRec {
        engine::RefPtr<QVCSPage> node;
        std::deque<sFrameRec> frames;
    };

    // --- Beginning and end
    void applyParams();
    void runPlayerShowAnimation();
    void runPageHideAnimation();
    void runPlayerHideAnimation();
    void onPlayerHideAnimationFinish();
    void playFadeOutTransitionSound();
    std::string endTransitionPoint() const { return getName() + "@END_TRANSITION"; }
    void tell(void (CSPlayerListener::*event)(const std::string&));
    void sendMetric(eMetricType type, BValue::Map parameters = {}) const;
    bool playNodeActionTrack(engine::Node* node, const std::string& track, eActionTag tag);
    void after(float seconds, std::function<void()> step, int tag = engine::Action::noTag);

    // --- Pages
    void preparePagesConstructInfo();
    static std::vector<engine::Node*> filteringNodeList(engine::Node* node, const std::string& prefix);
    bool isResForPageLoaded(const std::string& page);
    // Without a node where the page is of no use.
    sPageRec createNextPage();
    void showNextPage();
    void dropPage();

    // --- Frames and bubbles
    QVCSFrameParams* getCurrentFrameParams() const;
    engine::Node* getNextFrame();
    bool isLastBubble() const;
    bool isFrameShown() const { return state_ == State::BubbleDue || state_ == State::ShowingBubble || state_ == State::FrameDone; }
    void showFrame(engine::Node& frame);
    void updateFrameCounter();
    void processCurrentMainRACAction();
    void onFrameFinishShowed();
    void showNextFrame();
    void showNextBubble();
    void showBubble(QVCSBubble& bubble);
    void onBubbleShowAnimEnded();
    void switchBubble();
    void sendFrameContinueMetric() const;

    // --- Auto-play
    float getAutoPlayDelay() const;
    void setCSAutoPlayDelay(float seconds);
    void autoPlayAfter(float seconds);
    void autoPlayShowNextFrame();
    void onAllVoiceOversFinished();

    // --- Buttons and taps
    void createPlayerUI();
    void chooseActiveButton();
    bool playOnActiveButton(const std::string& track, std::initializer_list<const char*> instead = {});
    void restActiveButton();
    void holdSkipButton();
    bool isOnActiveButton(const engine::Touch& touch) const;
    bool acceptsTaps() const { return !clicksLocked_ && !lastBubbleLocked_ && !skipRequested_; }
    bool is3Clicks();
    void onTouchBegan(const engine::Touch& touch);
    void onTouchMoved(const engine::Touch& touch);
    void onTouchEnded(const engine::Touch& touch);
    void releaseButton();
    void onButtonReleased(engine::Node* button);

    // --- Sound
    void playTransitionSound(const std::string& (QVCSParams::*soundID)() const);
    void playSound(const std::string& soundID);
    void fadeOutSounds();
    void stopSound(const std::string& soundID);
    void onVoiceOverFinish(const std::string& soundID);
    void stopAllActiveVO();
    void sendStopSoundMarkerToAllTracks(eCSStopSoundMarker marker);

    State state_ = State::Created;
    engine::ListenerList<CSPlayerListener> playerListeners_;
    CSResourcesPreloader* preloader_ = nullptr;
    engine::WeakPtr<QVCSParams> params_;
    engine::WeakPtr<QVRandomActionsController> mainRAC_;
    std::string episodeID_;

    bool easeIn_ = true, easeOut_ = true;
    float easeOutDuration_ = fadeTime;
    eFadeOutSoundMode fadeOutSoundMode_ = FOSM_ON_HIDE_START;

    std::deque<sBGDNodeInfo> pagesToCome_;
    sPageRec page_;
    int frameCounter_ = 0;
    float autoPlayDelay_ = 0;
    bool bubbleShown_ = false, bubbleHasOwnDuration_ = false;

    engine::Node *continueButton_ = nullptr, *skipButton_ = nullptr, *activeButton_ = nullptr;
    std::deque<double> tapTimes_;
    bool pressedInside_ = false, clicksLocked_ = false, lastBubbleLocked_ = false;
    bool skipShown_ = false, skipRequested_ = false, holdEnabled_ = false;

    std::string casualGroupID_;
    std::vector<CSSoundTrack> soundTracks_;
    std::vector<std::string> activeVoiceOvers_;
};
