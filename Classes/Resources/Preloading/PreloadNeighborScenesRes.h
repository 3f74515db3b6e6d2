#pragma once

#include "Classes/Resources/Preloading/ScenesPreloadPolicy.h"

#include <set>

// Bets on the map: preloads the figures of the open scenes next door, and the whole scene that an errand returns to.
class PreloadNeighborScenesRes : public ScenesPreloadPolicy {
public:
    using ScenesPreloadPolicy::ScenesPreloadPolicy;

private:
    void onSceneChosen(const std::string& leftModeID) override;
    void preloadAroundScene() override;

    void onEnableLoadNewSceneResources() override { loadOpeningScene(Sprites | Packs); }
    void onCurrentSceneForciblyClosed() override;
    void onReceiveMemoryWarning() override;
    void onPlayerProfileSceneChangeUnlockState(const std::string& sceneID, bool unlocked) override;
    void onPlayerProfileSceneChangeMode(const std::string& sceneID, const std::string& modeID) override;

    // In place of what was held for it.
    void hold(const std::string& sceneID, const std::string& modeID, int kinds);

    std::set<std::string> neighbours_;
    ById<Groups> neighbourGroups_;
};
