#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/MonitoringPort.h"
#include "Classes/Resources/Preloading/PreloadScenesResLogic.h"
#include "Classes/Resources/ResourcesAnalyzer.h"
#include "Classes/Resources/ResourcesManageToolset.h"
#include "Classes/Resources/TexturesReserverProvider.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/files/Files.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"
#include "tests/game/GameTest.h"

using testing::ElementsAre;
using testing::EndsWith;

namespace {

class PreloadingTest : public GameTest, public PreloadScenesResLogicListener {
protected:
    void onResForFirstScenePreloaded() override { ++firstSceneNotices; }

    static ResourcesManageToolset& tools() { return ResourcesManageToolset::getInstance(); }
    static std::string fileOf(const std::string& id) { return BGameManager::getInstance()->getResourceManager()->getResPath(id); }
    static bool isInMemory(const std::string& id) { return engine::Stage::get().textures().find(fileOf(id)); }

    int firstSceneNotices = 0;
};

struct Borrower : TexturesReserverProvider {
    void onGroupLoaded(int id) override { loaded.push_back(id); }
    void onAsyncTextureLoadFail(const std::string& file, const std::vector<int>&) override { failed.push_back(file); }
    std::vector<int> loaded;
    std::vector<std::string> failed;
};

TEST_F(PreloadingTest, theMapKnowsViewsThatWereNeverLoadedAndSurvivesItsFiles) {
    ASSERT_TRUE(start());
    tools().getResAnalyzer().createOwnScenesResourcesMap();
    const sResourcesMap map = tools().getResAnalyzer().getResourcesMap();
    const sSceneModeRes& shore = map.scenes.at("TEST_SHORE").at("DEFAULT");
    EXPECT_THAT(shore.scene.packsTextures, ElementsAre(fileOf("TEST_COMIC_MANOR")));
    EXPECT_THAT(shore.closeups.at("cu_bubble").packsTextures, ElementsAre(EndsWith("comic_bubbles.webp")));
    EXPECT_THAT(map.cutscenes.at("CS_TEST_ARRIVAL").at("page_1"), testing::Contains(fileOf("TEST_COMIC_CABIN")));

    const engine::Files& files = engine::Files::get();
    const std::string path = files.writableFolder() + "scenes_resource_map", bytes = files.readBytes(path);
    ResourcesAnalyzer other;
    ASSERT_TRUE(other.loadScenesResourcesMapFromFile(path));
    EXPECT_TRUE(other.getResourcesMap() == map);

    other.saveResourcesMapToJson(path + ".json");
    other.clearScenesMap();
    other.loadResourcesMapFromJson(path + ".json");
    EXPECT_TRUE(other.getResourcesMap().scenes.at("TEST_SHORE").at("DEFAULT") == shore);

    for (const std::string& damaged : {bytes.substr(0, bytes.size() / 2), std::string(64, '\xff'), std::string(3, '\0')}) {
        files.write(damaged, path);
        EXPECT_FALSE(other.loadScenesResourcesMapFromFile(path));
    }
    // Whole but empty, and of other content.
    files.write(std::string(8, '\0'), path);
    files.write("older", path + ".stamp");
    other.createOwnScenesResourcesMap();
    EXPECT_TRUE(other.getResourcesMap() == map);
}

TEST_F(PreloadingTest, aTextureStaysAsLongAsAnyGroupWantsIt) {
    ASSERT_TRUE(start());
    Borrower stays;
    int kept = -1;
    {
        Borrower leaves;
        const int stopped = leaves.addTexturesGroupForLoad({fileOf("TEST_COMIC_CABIN"), fileOf("TEST_COMIC_FLIGHT")}).id;
        kept = stays.addTexturesGroupForLoad({fileOf("TEST_COMIC_CABIN"), "nowhere.png"}).id;
        leaves.stopTexturesGroupLoad(stopped);
        leaves.removeTexturesGroup(kept);
        ASSERT_TRUE(game().passUntil([&] { return !stays.loaded.empty(); }));
        EXPECT_FALSE(isInMemory("TEST_COMIC_FLIGHT") || leaves.isTexturesGroupLoaded(stopped));
        leaves.continueTexturesGroupLoad(stopped);
        ASSERT_TRUE(game().passUntil([&] { return !leaves.loaded.empty(); }));
        EXPECT_THAT(leaves.failed, testing::IsEmpty());
    }
    pass(0.1);
    EXPECT_THAT(stays.loaded, ElementsAre(kept));
    EXPECT_THAT(stays.failed, ElementsAre("nowhere.png"));
    EXPECT_TRUE(isInMemory("TEST_COMIC_CABIN") && !isInMemory("TEST_COMIC_FLIGHT"));
    EXPECT_TRUE(stays.addTexturesGroupForLoad({fileOf("TEST_COMIC_CABIN")}).loaded);
    takeErrors();
}

TEST_F(PreloadingTest, lowMemoryDoesNotLeaveTheLoadingScreenWaiting) {
    ASSERT_TRUE(start());
    PlayerProfile::getInstance().setSceneMode("TEST_SHORE", "DEFAULT");
    PlayerProfile::getInstance().saveLastVisitScene("TEST_SHORE");
    for (const char* policy : {"PRELOAD_NEIGHBOR_SCNS", "PRLD_SIGNIFICANT_SCN"}) {
        tools().setupPrelaodResLogic(policy);
        PreloadScenesResLogic& logic = *tools().getPreloadScenesResLogic();
        logic.addPreloadScenesResLogicListener(this);
        logic.preloadResForFirstScene();
        EXPECT_FALSE(logic.isOpeningSceneResPreload());
        tools().getResConverstionActionsDelegate().onReceiveMemoryWarning();
        EXPECT_TRUE(logic.isOpeningSceneResPreload());
    }
    EXPECT_EQ(firstSceneNotices, 2);
    EXPECT_TRUE(open("TEST_SHORE"));
}

TEST_F(PreloadingTest, closeupsAreLoadedWithTheirSceneAndAllGoesWithIt) {
    ASSERT_TRUE(start());
    MonitoringPort timing;
    tools().getResConverstionActionsDelegate().addResConversionActionsDelegateListener(&timing);
    const std::string closeup = ResourcesAnalyzer::getTexturesFilesFromPlist(fileOf("COMIC_BUBBLES")).front();
    ASSERT_TRUE(open("TEST_SHORE"));
    pass(25);
    EXPECT_TRUE(engine::Stage::get().textures().find(closeup));
    ASSERT_TRUE(open("TEST_START"));
    pass(11);
    EXPECT_FALSE(engine::Stage::get().textures().find(closeup) || isInMemory("TEST_COMIC_MANOR"));
    EXPECT_THAT(timing.getMonitoringInfo(), testing::ContainsRegex("TEST_SHORE.DEFAULT\t[0-9]+\t avarage [0-9]+\n"));
    tools().getResConverstionActionsDelegate().delResConversionActionsDelegateListener(&timing);
}

} // namespace
