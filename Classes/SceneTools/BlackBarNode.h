#pragma once

#include "Classes/Data/SceneInfo.h"
#include "Classes/Gui/UIAdaptiveView.h"
#include "Classes/SceneTools/BlackBarListener.h"

// The narrator's voice: a dark strip with a text that fades in, stays and fades out. A finished bar waits for its owner
// to remove it.
class BlackBarNode : public UIAdaptiveView {
public:
    void onNodeSetup() override;
    // Null is ignored.
    void setListener(BlackBarListener* listener);
    // Else a tap on it reaches what lies below, too.
    void setKeepsTaps(bool keeps);
    // In this very moment, also while it fades. What lies below may hear the same tap.
    bool isBeingTapped() const;
    const std::string& getStringID() const { return textID_; }

    // Answers how long it will take. The story points are the text's id with "@START" and "@END".
    float runWithParams(const std::string& textID, bool reportStoryPoints, float showTime, eSceneType sceneType);
    // Fully shown again, for the whole time; answers how long that will take. A remark may become a story text so.
    float runFromBegin(bool reportStoryPoints);
    void skip();
    // Ends the text once it can be read: the tap that has brought it may be a double one.
    void onTapped();
    void stopBBBehaviourActions();
    void forcePause();
    void forceResume();
    bool isRunning() const { return background_ && background_->isRunning(); }
    bool isFadingIn();
    // Both report the end and remove the bar.
    void forceStop();
    void forceStopWithoutFade();

    void turnHOModeOn();

private:
    struct Timings {
        float fadeIn, fadeOut, minShow;
    };

    Timings timings() const;
    void calculateShowTime(float wanted);
    void showText();
    void adaptBackgroundContentSize();
    void initTouchEventListener();
    engine::Node& fader();
    void runPhase(int tag, engine::RefPtr<engine::FiniteTimeAction> action, void (BlackBarNode::*next)());
    void onBBFadeInStart();
    void onBBDelayStart();
    void onBBFadeOutStart();
    void notifyListenerBBTFinished();

    BlackBarListener* listener_ = nullptr;
    engine::WeakPtr<engine::Node> background_, label_;
    float hiddenObjectsY_ = 0;
    std::string textID_;
    eSceneType sceneType_ = ST_LOCATION;
    float showTime_ = 0;
    double tappedAt_ = -1;
    bool owesEndPoint_ = false, owesEndNotice_ = false;
};
