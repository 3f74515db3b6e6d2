#pragma once

#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/Memories/Spawning/MemoriesSpawner.h"
#include "Classes/Tutorials/TutorialsSystemListener.h"

class HObjSprite;

// A round of the memories' hidden-object game: items scattered over a zone of the map, to be found against the clock, in the mode and
// with the modifiers that the slot machine drew. It only records its result; the popups on the map grant it.
class HOMemories : public HOSessionLogic, public GuiManagerListener, public TutorialsSystemListener {
public:
    HOMemories();
    ~HOMemories() override;

    // The one that is being played; null in any other scene.
    static HOMemories* getCurrent();

    // Once, however often it is asked for.
    void pauseHOSession();
    // A round whose time is up goes on only after a video, or for a booster.
    void resumeHOSession(bool afterVideo);
    // In whole seconds.
    int getSessionTimeLeft() const;
    int getSessionDuration() const;
    // As it is reported: 1 for completed, 0 for out of time, 6 for left early.
    int getFinishStatus() const;
    int getFoundObjectsCount() const;

    bool isMemoriesRound() const override { return true; }

private:
    // --- HOMemories.cpp: the scene
    void onSessionLogicInited(Name sceneID, const BValue::Map& params) override;
    void onSessionLogicOpened(Name sceneID, const BValue::Map& params, GameSession* session) override;
    void onSceneCurtainFadeOutFinish(Name curtainID) override;
    void replaceBackgrounds();
    void runSceneAnimations(eHOTemplateID id, eMemoryTemplatePos cell);
    void playSceneAnimation(Node* animation, Name track);
    void runCloudShadowsAnimation();
    void setupHOGameplayModifier();
    Node* root() const;
    // From shares of the view.
    Vec2 toScene(const Vec2& position) const;

    // --- HOMemories.Items.cpp
    void setupHiddenInfoTemplate(Name sceneID, Name templateID) override;
    void placeSpawnItem(const sHOSpawnInfo& place, bool trash);
    void setHiddenItemPatches(HObjSprite& item, const sHOSpawnInfo& place);
    void addDuplicateNodeInside(HObjSprite& item, Name sizeClass);
    void showDebugRect(const Node& node, Name kind);
    void onRemovePatches(Name name) override;

    // --- HOMemories.Flow.cpp
    void startTimer();
    void stopTimer();
    void onTimerEndCallback();
    void setSessionLock(bool locked);
    void animateBarAppear(bool show);
    void startTutorials();
    void tryRunTimeBoostTutorial();
    void onTutorialComplete(Name id) override;
    void onWindowStartOpen(Name windowID) override;
    bool handleBackButtonReleaseEvent() override;
    void onSessionModeHidenCompleted() override;
    void onSessionLogicClosed(Name sceneID, GameSession* session, Name nextSceneID) override;

    std::optional<ZoneLayout> zone_;
    MemoriesSpawner::Round round_;
    std::map<std::string, engine::RefPtr<Node>> patchNodes_; // by item
    bool fitsDesignArea_ = false, pausedByPlayer_ = false, won_ = false;
};
