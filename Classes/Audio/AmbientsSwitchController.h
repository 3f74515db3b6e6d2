#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Story/Goal.h"
#include "Classes/Story/StoryLineListener.h"
#include "corvel/value/BValue.h"

#include <list>
#include <optional>

class SessionLogic;

// Decides what is heard behind the open location: its mode's ambient, or another one for a stretch of the story.
class AmbientsSwitchController : public AudioProvider, public StoryLineListener, public MainSessionGuiListener {
public:
    AmbientsSwitchController();
    ~AmbientsSwitchController() override;

    // A location is about to open. With applyNow the old ambient fades, and the new one begins when the location is shown;
    // without, only when a title card or runAmbient says so.
    void applyAmbForNewSession(const std::string& sceneID, const std::string& modeID, bool applyNow);
    void onNewSessionStartOpen(SessionLogic* session);
    // After something else had taken its place.
    void runAmbient();
    const std::string& getAmbientForMustPlay() const { return activePoint_ ? activePoint_->ambientId : defaultAmbientId_; }
    void resetData();

    void onStoryPointReached(const std::string& point) override;
    void onActionFinish(const std::string& actionName) override;
    void onTransitionEffectFinish(const std::string&) override { runAmbient(); }
    void onSceneCurtainFadeOutBegin(const std::string& curtainID) override;

private:
    enum eSwitchEffect { SE_NONE, SE_FADE };
    struct sAmbSwitchPoint {
        Goal startCondition, finishCondition;
        std::string dlcGroupForCache, ambientId;
        eSwitchEffect switchInEffect = SE_NONE, switchOutEffect = SE_NONE;
    };
    struct eFadeSwitchingInfo {
        std::string fadingAmbientId, targetAmbientId;
    };

    static eSwitchEffect getEffectFromStr(const std::string& text) { return text == "FADE" ? SE_FADE : SE_NONE; }
    void parceModeSwitchPoints(const std::vector<BValue::Map>& points);
    void defineActivePoint();
    void cacheAmbientsForNewSession();
    void fadeInAmbient(const std::string& ambientID);
    // Then the other one fades in; an empty id leaves silence.
    void fadeOutAmbient(const std::string& nextAmbientID);
    void cancelFadeSwitch();

    std::string defaultAmbientId_;
    std::list<sAmbSwitchPoint> switchPoints_;
    const sAmbSwitchPoint* activePoint_ = nullptr;
    std::optional<eFadeSwitchingInfo> fadeSwitching_;
    bool applyOnOpen_ = true;
};
