#include "Classes/Director/GameApplication.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/GameSurroundings.h"
#include "Classes/Director/Scenes/LoadingScreen.h"
#include "Classes/Director/Scenes/StartLoadingScene.h"
#include "Classes/Nodes/GameTypes.h"
#include "Classes/Profile/LocalStorage.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Resources/ResourcesManageToolset.h"
#include "Classes/Server/ServerCommunicator.h"
#include "corvel/files/AppSettings.h"
#include "corvel/files/BArchiveManager.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/game/BSystem.h"
#include "corvel/social/BGameService.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/host/Launcher.h"
#include "engine/host/Window.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

#include <algorithm>

namespace {

constexpr engine::Size gameDesignSize{3326, 1536};

engine::ResolutionPolicy getResolutionPolicy() {
    switch (GameDirector::getInstance().getNearestScreenRatio()) {
    case GameDirector::SR_16X9:
    case GameDirector::SR_18_5X9:
    case GameDirector::SR_20X9: return engine::ResolutionPolicy::ShowAll;
    default: return engine::ResolutionPolicy::FixedHeight;
    }
}

} // namespace

engine::Rect GameApplication::appRectHook() { return {{}, engine::LaunchOptions::get().window}; }

// --- The screen

void GameApplication::setupView(engine::Window*) {
    parseSpecResConfig("spec_res_config.json");
    applyPlaformConfiguration(platforms_[definePlatform()]);
    engine::Stage::get().textures().setLoadingThreads(5);

    engine::Files& files = engine::Files::get();
    files.addSearchPath(files.writableFolder(), true);
    for (const std::string& folder : {files.documentsFolder(), files.writableFolder() + "assets/", files.documentsFolder() + "assets/"})
        files.addSearchPath(folder);

    const BSystem& system = *BSystem::getInstance();
    GameDirector::getInstance().setCutoutSize(std::max(system.getSafeInsetLeft(), system.getSafeInsetRight()));
}

void GameApplication::parseSpecResConfig(const std::string& file) {
    static const JsonFields<sSpecResInfo> specResFields = {{"resources_folder", &sSpecResInfo::resourcesFolder},
                                                           {"content_scale_factor", &sSpecResInfo::contentScaleFactor}};
    static const JsonFields<sPlatformConfiguration> platformFields = {
        {"using_spec_res", &sPlatformConfiguration::specResName},
        {"display_resolution", [](const rapidjson::Value& json, sPlatformConfiguration& platform) {
             const std::string text = BJsonHelper::getText(json);
             if (text.empty() || text == "OWN_RESOLUTION") return;
             if (const engine::Size size = BCommonHelper::sizeFromString(text); size.width > 0 && size.height > 0) platform.displayResolution = size;
         }}};

    const rapidjson::Document config = readJsonFile(file);
    const auto readSection = [&](std::string_view key, auto& records, const auto& fields) {
        const rapidjson::Value* section = memberOf(config, key);
        if (!section || !section->IsObject()) return;
        for (const auto& member : section->GetObject()) readJson(member.value, records[nameOf(member)], fields);
    };
    readSection("spec_res", specResInfos_, specResFields);
    readSection("platform_cofiguration", platforms_, platformFields);
}

std::string GameApplication::definePlatform() {
    const engine::Size frame = engine::Stage::get().screen().getFrameSize();
    GameDirector& director = GameDirector::getInstance();
    director.setScreenRatioValue(frame.width / frame.height);
    switch (director.getNearestScreenRatio()) {
    case GameDirector::SR_4X3:
    case GameDirector::SR_4_3X3: return "IOS_4X3_&_43X3";
    case GameDirector::SR_16X9: return frame.height <= 640 ? "IOS_16X9_LOW_RES" : "IOS_16X9_HIGHT_RES";
    default: return "IOS_195X9";
    }
}

void GameApplication::applyPlaformConfiguration(const sPlatformConfiguration& configuration) {
    engine::Screen& screen = engine::Stage::get().screen();
    if (configuration.displayResolution) engine::Window::current()->setFrameSize(*configuration.displayResolution);

    const auto specRes = specResInfos_.find(configuration.specResName);
    if (specRes == specResInfos_.end()) return screen.setDesignSize(gameDesignSize, engine::ResolutionPolicy::FixedHeight);

    const float height = gameDesignSize.height * specRes->second.contentScaleFactor;
    screen.setDesignSize({height * getResourceRatio(configuration), height}, getResolutionPolicy());
    GameDirector::getInstance().setSpecRes(specRes->second.resourcesFolder);
    engine::Files::get().addSearchPath("spec_res/" + specRes->second.resourcesFolder, true);
}

// Resources named like "16_9" are made for that ratio; all others take the screen's.
float GameApplication::getResourceRatio(const sPlatformConfiguration& configuration) {
    const std::vector<std::string> parts = engine::split(configuration.specResName, '_');
    const auto isNumber = [](const std::string& part) { return part.find_first_not_of("0123456789") == std::string::npos && engine::toInt(part) > 0; };
    if (parts.size() != 2 || !std::ranges::all_of(parts, isNumber)) return GameDirector::getInstance().getScreenRatioValue();
    return static_cast<float>(engine::toDouble(parts[0]) / engine::toDouble(parts[1]));
}

// --- The framework

void GameApplication::onInit() {
    BGameManager& game = *BGameManager::getInstance();
    engine::Files& files = engine::Files::get();
    BConfiguration& configuration = *game.getConfiguration();
    configuration.setGameDesignSize(gameDesignSize);
    configuration.setGameDesignRatio({19.5f, 9});
    configuration.setResolutionEarsPolicy(REP_SIDES);

    game.createProfileManager(files.documentsFolder() + "saves", LocalStorage::create);
    BArchiveManager& archives = *game.createArchiveManager();
    if (files.exists("core.data")) archives.addArchive("core.data", AT_ZIP, 2, appSetting("archive_password"));
    game.createResourceManager(false);
    configuration.loadDebugValues();
    game.createBGDManager();
    chooseLanguage();
    BGameService::getInstance().init();
    files.addSearchPath("data/views/");

    connectSurroundings();
    DlcGroupsManager::getInstance().loadDLCConfig("data/dlc_config.json");
    DataManager::getInstance().loadStoryJumpsConfig("data/story_jumps_config.json");
    DataManager::getInstance().parseGameMainConfig("data/main_config.json");
    registerGameTypes(*game.getBGDManager());
    GameDirector::getInstance().startGame(settings_);
}

// The player's own choice goes over the device's.
void GameApplication::chooseLanguage() {
    using enum LanguageType;
    constexpr LanguageType spoken[] = {ENGLISH, FRENCH, SPANISH, GERMAN, ITALIAN, RUSSIAN, JAPANESE, KOREAN};
    const LanguageType ofDevice = std::ranges::count(spoken, getCurrentLanguage()) ? getCurrentLanguage() : ENGLISH;

    BProfileManager& store = *BGameManager::getInstance()->getProfileManager();
    const std::string code = store.getString("CURRENT_LANGUAGE", BStringManager::getLanguageCodeFromLanguageType(ofDevice));
    const LanguageType language = BStringManager::getLanguageTypeFromLanguageCode(code);
    BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    strings.addSupportedLanguage(language, "", "", "");
    strings.setupLanguage(language, false);
    store.setString("CURRENT_LANGUAGE", code);
    store.flushData();
}

// --- What the platform reports

// Here and not in the scene's update: what the server says may put another scene in that one's place.
void GameApplication::onFrame(float seconds) {
    if (ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator()) server->onUpdateTick(seconds);
}

bool GameApplication::isLoading() const {
    const GameDirector& director = GameDirector::getInstance();
    const StartLoadingScene* scene = director.getLoadingScene();
    if (!scene) return !director.getGameScene();
    const LoadingScreen* screen = scene->getLoadingScreen();
    return scene->getStep() != StartLoadingScene::Step::Ready && !(screen && screen->isErrorShowing());
}

void GameApplication::onLeaving() { GameDirector::getInstance().shutDown(); }
void GameApplication::onBeforeLostFocus() { GameDirector::getInstance().onBeforeLostFocus(); }

void GameApplication::onLostFocus() {
    engine::log("TEST>> lost focus");
    GameDirector::getInstance().onLostFocus();
}

void GameApplication::onGainFocus() { GameDirector::getInstance().onGainFocus(); }
void GameApplication::onAfterGainFocus() { GameDirector::getInstance().onAfterGainFocus(); }
void GameApplication::onLowMemory() { ResourcesManageToolset::getInstance().getResConverstionActionsDelegate().onReceiveMemoryWarning(); }
void GameApplication::onAppHandleDeeplink(const std::string& link) { GameDirector::getInstance().pushDeeplinkForHandle(link); }

void GameApplication::onAppDidRegisterForRemoteNotificationsWithDeviceToken(const std::string& token) {
    GameDirector::getInstance().setNotificationsToken(token);
}

void GameApplication::onInterruption(bool begins) {
    if (begins) GameDirector::getInstance().onApplicationBeginInterruption();
    else GameDirector::getInstance().onApplicationEndInterruption();
}

void GameApplication::onOrientationChanged(engine::Orientation orientation) {
    if (orientation == engine::Orientation::Undetermined) return;
    engine::Stage::get().scheduler().post([orientation] {
        GameDirector::getInstance().setCurrentOrientation(static_cast<eDeviceOrientation>(orientation)); // counted alike
    });
}
