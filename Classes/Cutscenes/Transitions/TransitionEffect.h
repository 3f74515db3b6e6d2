#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Cutscenes/Transitions/TransitionEffectListener.h"
#include "Classes/Data/WindowInfo.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Story/StoryPointDistributeHandler.h"
#include "corvel/view/BGDView.h"

class ClockRoll;

// The card that tells how time passes: the day, the time of day and a clock that rolls on, or a single line.
// The story hears of its end only when it is gone.
class TransitionEffect : public BGDView,
                         public engine::NodeExtListener,
                         public StoryPointDistributeHandler,
                         public AudioProvider,
                         public MainSessionGuiListener {
public:
    TransitionEffect();

    void setTransitionEffectListener(TransitionEffectListener* listener) { effectListener_ = listener; }
    virtual void runTransitionEffect(const sTransitionEffectInfo& info);

    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;

    int getPriority() override { return TransitionPriority; }
    bool isStoryPointDelayed(const std::string& point) override { return point == info_.id + "@END"; }

    void onQuitGameWindowStartOpening() override;
    void onQuitGameWindowStartClosing() override;

protected:
    ~TransitionEffect() override;

    // Moves the card on: a track of a header has ended, or, without a header, one of the card's own waits.
    virtual void onStep(const std::string& header, const std::string& step);
    // A header that isn't there, or has no such track, is reported as done all the same.
    void playHeaderTrack(const std::string& header, const std::string& track);
    void noticeAfter(float seconds, const std::string& notice);
    // The path leads from the effect to a label, as in "big_header|clipper|convar|current".
    void setLabelText(const std::string& path, const std::string& text);
    void playStartSound();

    sTransitionEffectInfo info_;
    TransitionEffectListener* effectListener_ = nullptr;

private:
    bool hasClock() const { return info_.type == 0; }
    void fadeIn();
    void fadeOut();
    void setHeaderLabels(const std::string& header, const std::string& currentID, const std::string& nextID);

    void setUpClock();
    void rollClock();
    void switchHeadersWithClock(const ClockRoll& roll);
    void switchHeader(const std::string& header, const std::string& fromID, const std::string& toID);
};
