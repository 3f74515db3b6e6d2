#pragma once

#include "Classes/Resources/SceneResources.h"

// Knows which pictures every scene mode, close-up and cutscene page shows: from a prepared file, or by walking the views.
// What the map lacks, because its content pack came later, is looked up when it is asked for.
class ResourcesAnalyzer {
public:
    // On the loading thread, while nobody asks.
    void createScenesResourcesMap();
    // For a game that came without one: kept on the device until the content changes.
    void createOwnScenesResourcesMap();
    void createScenesResMapFromBGDInfo();
    void saveScenesResourcesMapToFile() const;
    // False, with an empty map, where the file is missing or damaged.
    bool loadScenesResourcesMapFromFile(const std::string& path);
    void clearScenesMap() { map_.scenes.clear(); }

    void saveResourcesMapToJson(const std::string& path) const;
    void loadResourcesMapFromJson(const std::string& path);

    // Null for a mode that the game's data doesn't know.
    const sSceneModeRes* getSceneModeRes(const std::string& sceneID, const std::string& modeID);
    // Null where there is no such cutscene.
    const CSPagesRes* getCSPagesRes(const std::string& cutsceneID);
    const sResourcesMap& getResourcesMap() const { return map_; }

    // The names of its pages, as the atlas has them.
    static TextureFiles getTexturesFilesFromAtlas(const std::string& atlasPath);
    static TextureFiles getTexturesFilesFromPlist(const std::string& packPath);
    static void pushInVecIfUnique(TextureFiles& files, const std::string& file);

private:
    // Changes whenever a map that was made earlier may no longer be true.
    static std::string contentStamp();
    static std::string ownMapPath();

    sResourcesMap map_;
};
