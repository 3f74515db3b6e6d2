#pragma once

#include "Classes/Data/SceneInfo.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Nodes/QVSceneTeleportListener.h"
#include "Classes/Profile/PlayerProfileListener.h"
#include "Classes/SceneTools/SessionParallaxerNodeListener.h"
#include "Classes/Sessions/TeleportsControllerListener.h"
#include "Classes/Story/Goal.h"
#include "Classes/Story/StoryLineListener.h"
#include "engine/scene/Node.h"

class GameSession;

// The exits of a scene, by the scene they lead to. Opens and closes them, and shows their arrows, as the story goes on.
// It lies at the session's origin and carries the exits' arrows and names. An arrow at the edge of the screen lies on other things,
// and takes the taps for its exit.
class TeleportsController : public engine::Node, public StoryLineListener, public PlayerProfileListener, public SessionParallaxerNodeListener,
                            public MainSessionGuiListener, public QVSceneTeleportListener {
public:
    static engine::RefPtr<TeleportsController> create(GameSession& session);

    void addTeleportsControllerListener(TeleportsControllerListener* listener) { listeners_.add(listener); }
    void delTeleportsControllerListener(TeleportsControllerListener* listener) { listeners_.remove(listener); }

    // A later one to the same scene takes the earlier one's place.
    void registerSceneTeleport(QVSceneTeleport* teleport);
    void setupStartState();

    // --- Looking up: null, empty or zero where there is none
    std::vector<QVSceneTeleport*> getTeleports() const;
    QVSceneTeleport* getTeleportBySceneID(std::string_view sceneID) const;
    QVSceneTeleport* getTeleportByName(std::string_view name) const;
    QVSceneTeleport* getTeleportToPrevScene() const;
    // A closed one.
    QVSceneTeleport* findTeleportUnderDropedItem(const std::vector<engine::Vec2>& points) const;
    bool isTeleportToPrevScene(std::string_view sceneID) const;
    int getTeleportLocalZOrder(std::string_view sceneID) const;
    // In the scene's space, whatever the teleport lies in.
    engine::Vec2 getTeleportMiddlePoint(std::string_view sceneID) const;
    engine::Vec2 getTeleportMiddlePoint(const QVSceneTeleport& teleport) const;
    engine::Vec2 getTeleportWorldPos(std::string_view name) const;
    std::vector<engine::Vec2> getTeleportWorldPosPoints(std::string_view sceneID) const;
    std::vector<engine::Vec2> getTeleportWorldPosPointsByTeleportName(std::string_view name) const;

    // --- Their look
    void highlightTeleport(std::string_view sceneID);
    void stopTeleportHighlight(std::string_view sceneID);
    void hideTeleportArrowsAndNames();
    void showTeleportsArrows();
    void showEnabledTeleportsNames();
    void enablePlayHOSparksSound();
    void pauseLockAnimation();
    void resumeLockAnimation();

    // ===== What it hears
    void onStoryPointReached(const std::string& point) override { checkStory(); }
    void onPlayerProfileSceneChangeUnlockState(const std::string& sceneID, bool unlocked) override;
    void onPlayerProfileSceneChangeMode(const std::string& sceneID, const std::string& modeID) override;
    void onsessionParallaxerUpdateVisibleRect(const engine::Rect& rect) override;

    void onAnimateSceneAppearanceEnded() override;
    void onAutoActionStart() override { pauseLockAnimation(); }
    void onAllAutoActionsFinish() override;
    void onMainGuiViewSwitchingStart(eMainGuiViewState from, eMainGuiViewState to) override;
    void onMainGuiViewSwitchingEnded(eMainGuiViewState from, eMainGuiViewState to) override;

    void onQVSceneTeleportOpenSceneClick(QVSceneTeleport* teleport, const std::string& sceneID, const std::string& modeID) override;
    void onQVSceneTeleportFakeOpenWithItem(QVSceneTeleport* teleport, const std::string& item) override;
    void onQVSceneTeleportDisabledClick(QVSceneTeleport* teleport) override;
    void onLockAnimationFinish(QVSceneTeleport* teleport) override;
    void onHintHighlightFinish(QVSceneTeleport* teleport) override;

private:
    struct LockTrigger {
        std::string id;
        eTeleportLockAnim animation;
        eTeleportArrowAction arrowAction;
        Goal start, finish;
    };
    struct ArrowSwitcher {
        std::string id;
        bool show;
        Goal activate;
    };
    struct sTeleportInfo {
        engine::WeakPtr<QVSceneTeleport> teleport;
        std::vector<LockTrigger> triggers = {}; // not fired yet
        std::vector<ArrowSwitcher> switchers = {};
        std::string startedTrigger = {};      // whose animation plays or waits
        eTeleportLockAnim outcome = TLA_NONE; // of the latest trigger, which may have overtaken that one
    };

    explicit TeleportsController(GameSession& session);
    ~TeleportsController() override;

    template <class Visit> void eachTeleport(Visit&& visit);
    QVSceneTeleport* findTeleportByArrow(const engine::Vec2& worldPlace) const;
    void eachOpenTeleport(void (QVSceneTeleport::*operation)());
    void loadLockTriggers(sTeleportInfo& info, const sSceneModeInfo& mode);
    void loadArrowSwitchers(sTeleportInfo& info, const sSceneModeInfo& mode);
    void checkStory();
    void checkTeleportsLockAnimTrigers(sTeleportInfo& info);
    void checkArrowsVisibilitySwitchers(sTeleportInfo& info);
    void fire(sTeleportInfo& info, const LockTrigger& trigger);
    void finishStartedLockAnimTrigers();
    void finishStartedTrigger(sTeleportInfo& info);

    GameSession& session_;
    ById<sTeleportInfo> teleports_;
    engine::ListenerList<TeleportsControllerListener> listeners_;
};
