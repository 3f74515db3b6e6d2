#pragma once

#include "Classes/Hints/InterestPointsManagerListener.h"
#include "Classes/Resources/Preloading/ScenesPreloadPolicy.h"

// Bets on the story: preloads the scenes on the way to where it goes on, and keeps the one that the player leaves for an errand.
// Packs, the largest pictures, are only loaded for a sole candidate.
class PreloadNarrativeSignificantSceneRes : public ScenesPreloadPolicy, private InterestPointsManagerListener {
public:
    PreloadNarrativeSignificantSceneRes(ResourcesAnalyzer& analyzer, ITexturesReserverNotifyer& reserver, ResConversionActionsDelegate& phases);
    ~PreloadNarrativeSignificantSceneRes() override;

private:
    // The groups of each kind that is held.
    using sScenePreloadResInfo = std::map<Kinds, Groups>;

    void onSceneChosen(const std::string& leftModeID) override;
    void preloadAroundScene() override;
    Groups loadSceneRes(const std::string& sceneID, const std::string& modeID, int kinds) override;

    void onEnableLoadNewSceneResources() override { loadOpeningScene(AllKinds); }
    void onBeforeOpenCS(const std::string& cutsceneID) override;
    void onAfterCloseCS() override;
    void onCurrentSceneForciblyClosed() override;
    void onReceiveMemoryWarning() override;
    void onPlayerProfileSceneChangeUnlockState(const std::string& sceneID, bool unlocked) override;
    void onPlayerProfileSceneChangeMode(const std::string& sceneID, const std::string& modeID) override;
    void onInterestPointsChanges(const std::vector<sInterestPoint>&) override;

    // The first steps of the shortest ways to where the story goes on.
    static std::vector<std::string> determineNearestSignificantScenes(const std::string& sceneID);
    static int kindsFor(size_t candidates) { return candidates == 1 ? AllKinds : AllButPacks; }
    void loadSignificantSceneRes(const std::string& sceneID, const std::string& modeID, int kinds);
    void unloadSignificantSceneRes(std::string sceneID, int kinds);
    void unloadNarrativeSignificantScenesPreloadRes();
    void reserveLeavedScenesResIfItSignificant(const std::string& leftModeID);
    void preloadCollectiblesCU() const;

    ById<sScenePreloadResInfo> significantScenes_;
    std::vector<std::string> neighbours_; // stand in where the story points nowhere
};
