#pragma once

#include "Classes/Metrics/MetricType.h"
#include "Classes/MiniGames/Setting.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"

#include <map>
#include <memory>

struct sMinigameInfo;
namespace engine {
class EventListenerTouchesMasterListener;
}

// The base of every mini-game's script: its opening, winning, skipping and leaving, and the words that puzzles are written in.
//
// A game sets itself up in onMGLogicOpened. When it is solved it calls MGCompleteFinishCondition, which locks the HUD for good,
// and ends its closing chain with leaveMG:
//
//     MGCompleteFinishCondition();
//     act("lid", "open").then([this] { say("BB_9_MG_02", leaving()); });
class MGSessionLogic : public SessionLogic {
public:
    using Sequel = std::function<void()>;

    MGSessionLogic();
    ~MGSessionLogic() override;

    // ===== Hooks
    // Only while the game isn't won. Whoever overrides it calls it too.
    virtual void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session);
    // The skip is paid, and the game counts as won: it shows its solution and leaves. Once at most.
    virtual void runMGSkipBehavior() {}
    // A skip that takes longer is an error, and the frame leaves in its place.
    virtual float getLongestSkip() const { return 90; }
    virtual bool isNeedToPlayTransitionSoundOnMGLeave() { return true; }
    virtual void onMGInfoRequested() {}

    // --- Whoever overrides one of these calls it too.
    void onBtnMGSkipConfirmClicked() override;
    void onIsSkipMGQuestionDialogFinishClosing() override;
    void onBtnMGInfoClicked() override;
    void onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) override;
    void onBeforeTeleportToScene(std::string& sceneID, std::string& modeID) override;
    void onLeaveCurrentScene(const std::string& nextSceneID) override;

    void onSessionLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) final;
    bool isStoryPointDelayed(const std::string& point) final;
    bool handleBackButtonReleaseEvent() final;

    // ===== The course of the game
    // False in a game that was won before it opened. That takes no touches and no skip, but hears of its appearance and of leaving.
    bool isMGSetUp() const { return setUp_; }
    bool isMGComplete() const { return complete_; }
    bool isMGSkipping() const { return skipping_; }
    void setMGSkipping(bool skipping) { skipping_ = skipping; }
    // Of both, only the first call counts.
    void MGCompleteFinishCondition();
    void leaveMG();
    Sequel leaving() { return [this] { leaveMG(); }; }

    // ===== Settings
    // Null where the scene has no record.
    const sMinigameInfo* getMGInfo() const { return info_; }
    BValue getMGInfoValue(std::string_view name, BValue::Type type) const;
    // From the record's "mg_config", and from the mode's "params".
    Setting setting(std::string_view key) const;
    Setting param(std::string_view key) const { return Setting(getSessionParam(key)); }
    // Of a map from the screen's ratio to a share of its height; in points.
    static float lengthForScreen(Setting lengths, float otherwise);

protected:
    // For a game that is won only when it has played its skip out. False where nothing was paid now.
    bool payForSkip();
    void runAdditionalActionsOnFinish();
    static void runPayForCutsceneAction(const BValue::Map& params);

    // ===== Words
    // --- Lists and maps of the session; plain values are a Flag or a Saved. The server keeps floats, but neither doubles nor points.
    static BValue loadValue(Name key);
    static void saveValue(Name key, const BValue& value);
    // Two floats, both as shares of the screen's height.
    static Vec2 loadPoint(Name keyX, Name keyY);
    static void savePoint(Name keyX, Name keyY, const Vec2& point);

    // --- Time. Timers rest during the pause and go with the game; one that runs starts anew. An interval of 0 is every frame.
    void every(std::string_view timer, float interval, std::function<void(float seconds)> tick);
    void onceAfter(std::string_view timer, float delay, Sequel sequel);
    void stopTimer(std::string_view timer);
    bool isTimerRunning(std::string_view timer) const;

    // --- Shows an idle text; the sequel follows its end. Without a time it stays as long as its voice.
    void say(Name textID, Sequel sequel, float seconds = 0);

    // --- A moment of darkness, to rebuild the board in: one sequel follows when it covers the screen, the other when it has gone.
    void runSceneCurtain(Name curtainID, Sequel covered = {}, Sequel gone = {});

    // --- Sounds, beside playSound and stopSound
    // The stem and a number, never the same twice running. Answers the name.
    std::string playAnySound(Name stem, int first, int last);
    // Not again within the interval.
    void playSoundSparingly(Name sound, float interval);
    // It goes on as long as this is called again in time.
    void keepSounding(Name sound, float seconds);
    void setSoundVolume(Name sound, int percent) { setCasualSoundVolume(getCasualSoundGroup(sound), sound, percent); }

    // --- The windows that the HUD's buttons open over a game: the menu, the rules, and the question whether to skip it.
    static bool isOpenedByButtons(Name window);

    // --- One finger, swallowed once began has answered true. Without a handler of its own, a cancelled touch ends.
    struct Finger {
        std::function<bool(Touch&)> began;
        std::function<void(Touch&)> moved = {}, ended = {}, cancelled = {};
        bool swallows = true;
    };
    void listenToTouches(const Thing& thing, Finger finger);
    // Every finger, through the touches master on the scene's node, for as long as the listener lives.
    void listenToAllFingers(engine::EventListenerTouchesMasterListener& listener);

    // --- Nodes
    // What the view says of a node, built or not, by its path from the root: "prefabs/tile"; one that isn't built, by its name alone,
    // wherever it lies. Null where it has none.
    const sBGDNodeInfo* describe(Name path) const;
    // One more of it, also where the view says create=false.
    Node* build(Name path, Node* parent) const;
    // Gives a node the tracks that the view describes at that path.
    void lendTracks(Name path, Node* node) const;
    void setLabel(const Thing& label, Name text) const;
    // In the node's own space, in the order of their numbers.
    static std::vector<Vec2> getGraphPoints(Node* node, Name graph);
    // In the node's own space; empty where it has none of that name.
    static std::vector<Vec2> getPolygon(Node* node, Name polygon);
    static Vec2 convertPoint(const Vec2& point, const Node& from, const Node& to);

    // --- Reports
    static void reportMetric(eMetricType type, const BValue::Map& params = {});
    static void reportCount(eMetricType type, int count) { reportMetric(type, {{"count", count}}); }
    static void achieve(Name achievement, int steps = 0);

private:
    class HudWatch;

    void reportOfScene(eMetricType type) const { reportMetric(type, {{"scene_id", getSessionSceneID()}}); }
    std::string leavingPoint() const { return getSessionSceneID() + "@LEAVE_ON_FINISH"; }
    void coverBoard(Node& scene);

    const sMinigameInfo* info_ = nullptr;
    bool skipping_ = false, complete_ = true, setUp_ = false, skipShown_ = false, left_ = false;
    std::map<std::string, int> lastVariants_;
    std::map<std::string, const sBGDNodeInfo*> leftOut_;
    std::unique_ptr<HudWatch> hudWatch_;
};
