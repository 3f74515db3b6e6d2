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

void expectKnownOptions(const gameserver::Json& part, const std::string& owner, const auto& adapterOf) {
    const gameserver::Json given = part.value("params", gameserver::Json::object());
    for (const auto& [type, options] : given.items())
        for (const auto& [option, value] : options.items()) {
            auto* adapter = adapterOf(type);
            EXPECT_TRUE(adapter && adapter->getParamKeyFromString(option) >= 0) << owner << " has no " << type << "." << option;
        }
}

// The game passes over what it doesn't know.
void expectKnownNames(const gameserver::Json& part, const std::string& view) {
    const BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    if (part.is_object() && part.contains("type_id")) {
        const std::string node = view + ": " + part.value("name", "");
        EXPECT_NE(views.getAdapter(part["type_id"].get<std::string>())->getTypeID(), NT_ERROR_NODE) << node << " is said to be a " << part["type_id"];
        expectKnownOptions(part, node, [&](const std::string& type) { return views.getAdapter(type); });
    }
    if (part.is_object() && part.contains("act_id"))
        expectKnownOptions(part, view + ": " + part.value("str_id", ""), [&](const std::string& type) { return views.getActionAdapter(type); });
    for (const gameserver::Json& inner : part)
        if (inner.is_structured()) expectKnownNames(inner, view);
}

TEST_F(ContentTest, theGamesContentRefersToNothingThatIsMissing) {
    options.data = "data";
    ASSERT_TRUE(start());
    for (const std::string& path : filesIn("data/views")) {
        BGameManager::getInstance()->getBGDManager()->loadSingleViewInfo("", path, true);
        expectKnownNames(gameserver::Json::parse(engine::Files::get().readText(path)), path);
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
