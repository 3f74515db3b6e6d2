#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/ContentFiles.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "tests/Classes/ContentCheck.h"
#include "tests/game/GameTest.h"

namespace {

class ContentTest : public GameTest {};

TEST_F(ContentTest, theGamesContentRefersToNothingThatIsMissing) {
    options.data = "data";
    ASSERT_TRUE(start());
    for (const std::string& path : filesIn("data/views")) BGameManager::getInstance()->getBGDManager()->loadSingleViewInfo("", path, true);
    DataManager& data = DataManager::getInstance();
    ContentCheck check(data);
    for (const auto& file : std::filesystem::recursive_directory_iterator("data/data")) {
        const std::string path = file.path().string().substr(5);
        if (path.ends_with(".json") && path.find("/dialogs/") == std::string::npos) check.checkFile(path);
    }
    check.checkRecords();
    for (const std::string& complaint : check.complaints()) ADD_FAILURE() << complaint;

    const std::string find = sHiddenObjInfo().pickupSoundID;
    EXPECT_NE(AudioManager::getInstance()->getMemHoPickUpSound(find), find) << "what is found in the memories makes no sound";

    for (const auto& [id, scene] : data.getScenesInfos())
        for (const auto& [name, mode] : scene.modes) EXPECT_TRUE(mode.logicFactory) << id << " " << name << " has no script";
    for (const SceneLogicRegistration& script : SceneLogicRegistration::all())
        for (const std::string_view mode : script.modeIDs) {
            const sSceneInfo* scene = data.getSceneInfo(std::string(script.sceneID));
            const bool isFixture = script.sceneID == "BOATSHED" || script.sceneID.find("TEST") != std::string_view::npos;
            EXPECT_TRUE(isFixture || (scene && scene->modes.contains(std::string(mode)))) << script.sceneID << " " << mode << " has no set";
        }
}

} // namespace
