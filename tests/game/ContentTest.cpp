#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/ContentFiles.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "app/AlertLook.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/files/Files.h"
#include "engine/host/Alerts.h"
#include "tests/Classes/ContentCheck.h"
#include "tests/game/GameTest.h"
#include "tools/game-server/Json.h"

namespace {

class ContentTest : public GameTest {};

void expectKnownTypes(const gameserver::Json& part, const std::string& view) {
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    if (part.is_object() && part.contains("type_id") && views.getAdapter(part["type_id"].get<std::string>())->getTypeID() == NT_ERROR_NODE)
        ADD_FAILURE() << view << ": there is no kind of node " << part["type_id"] << ", which " << part.value("name", "") << " is said to be";
    for (const gameserver::Json& inner : part)
        if (inner.is_structured()) expectKnownTypes(inner, view);
}

TEST_F(ContentTest, theGamesContentRefersToNothingThatIsMissing) {
    options.data = "data";
    ASSERT_TRUE(start());
    for (const std::string& path : filesIn("data/views")) {
        BGameManager::getInstance()->getBGDManager()->loadSingleViewInfo("", path, true);
        expectKnownTypes(gameserver::Json::parse(engine::Files::get().readText(path)), path);
    }
    DataManager& data = DataManager::getInstance();
    ContentCheck check(data);
    const std::string package = engine::Files::get().packageFolder();
    for (const auto& file : std::filesystem::recursive_directory_iterator(package + "data")) {
        const std::string path = file.path().string().substr(package.size());
        if (path.ends_with(".json") && path.find("/dialogs/") == std::string::npos) check.checkFile(path);
    }
    check.checkRecords();
    for (const std::string& complaint : check.complaints()) ADD_FAILURE() << complaint;

    EXPECT_TRUE(engine::Alerts::get().setLook(alertLook)) << "the system's alerts would be grey boxes";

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
