#pragma once

#include "Classes/Profile/PlayerProfileListener.h"
#include "Classes/Resources/Preloading/PreloadScenesResLogic.h"
#include "Classes/Resources/ResConversionActionsDelegateListener.h"
#include "Classes/Resources/SceneResources.h"
#include "Classes/Resources/TexturesReserverProvider.h"

class ResConversionActionsDelegate;
class ResourcesAnalyzer;

// What all ways of guessing the next scene share: the first scene of a run, the one that is opening, and its close-ups.
class ScenesPreloadPolicy : public PreloadScenesResLogic,
                            protected TexturesReserverProvider,
                            protected ResConversionActionsDelegateListener,
                            protected PlayerProfileListener {
public:
    ScenesPreloadPolicy(ResourcesAnalyzer& analyzer, ITexturesReserverNotifyer& reserver, ResConversionActionsDelegate& phases);
    ~ScenesPreloadPolicy() override;

    void preloadResForFirstScene() override;
    bool isResForFirstScenePreloaded() override { return areLoaded(firstSceneGroups_); }
    bool isOpeningSceneResPreload() override { return isResForFirstScenePreloaded(); }

protected:
    using Groups = std::vector<int>;
    // Which of a scene's pictures.
    enum Kinds { Sprites = 1, Packs = 2, Spines = 4, Characters = 8, AllKinds = 15, AllButPacks = AllKinds - Packs };

    // The scene has changed; the one before is still open.
    virtual void onSceneChosen(const std::string& leftModeID) = 0;
    // Its session stands, and memory isn't short.
    virtual void preloadAroundScene() = 0;
    virtual Groups loadSceneRes(const std::string& sceneID, const std::string& modeID, int kinds);

    void onNewSceneStartOpening(const std::string& sceneID, const std::string& modeID) override;
    void onAfterOpeningSessionCreated() override;
    void onBeforeCreateCU(const std::string& closeup) override;
    void onCurrentSceneForciblyClosed() override;
    void onReceiveMemoryWarning() override;
    void onGroupLoaded(int id) override;

    // Null for an unknown mode.
    const sSceneModeRes* resourcesOf(const std::string& sceneID, const std::string& modeID) const;
    static std::string modeOf(const std::string& sceneID);
    // Of hidden objects or a mini-game: the player comes back from there.
    static bool isErrand(const std::string& sceneID);
    // Adds the new group, if there is anything to load.
    void request(const TextureFiles& files, Groups& groups);
    void release(Groups& groups);
    void release(ById<Groups>& groups);
    void loadOpeningScene(int kinds);

    std::string sceneID_, modeID_, previousSceneID_;
    Groups openingGroups_;
    ById<Groups> closeupGroups_;
    bool memoryWarning_ = false; // for the rest of the run

private:
    bool areLoaded(const Groups& groups) const;
    void loadCloseups();

    ResourcesAnalyzer& analyzer_;
    ResConversionActionsDelegate& phases_;
    Groups firstSceneGroups_;
    bool firstScenePending_ = false;
};
