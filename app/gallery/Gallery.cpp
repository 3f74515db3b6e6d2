/*
 * Sets up the framework for the gallery and opens its one scene. onInit creates the archive,
 * resource and view managers, settles the language and prepares the audio before it opens the
 * scene, because the scene asks these managers for its views, effects and sounds as soon as it is
 * built. Losing and gaining focus suspends and resumes the audio.
 */
#include "app/gallery/Gallery.h"

#include "Classes/Audio/AudioManager.h"
#include "app/gallery/GalleryScene.h"
#include "corvel/files/AppSettings.h"
#include "corvel/files/BArchiveManager.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/scenes/BSceneManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/files/Files.h"
#include "engine/host/Launcher.h"
#include "engine/scene/Stage.h"

engine::Rect GalleryDelegate::appRectHook() { return {{}, engine::LaunchOptions::get().window}; }

void GalleryDelegate::setupView(engine::Window*) {
    engine::Stage::get().screen().setDesignSize({1920, 886}, engine::ResolutionPolicy::FixedHeight);
    engine::Files::get().addSearchPath("data/views/"); // skins in files of their own are named from there
}

void GalleryDelegate::onInit() {
    BGameManager& game = *BGameManager::getInstance();
    // Copies the view's design size into the game's, so that the two agree before anything is laid
    // out.
    game.getConfiguration()->setGameDesignSize(game.getConfiguration()->getGLViewDesignSize());
    game.createArchiveManager()->addArchive("core.data", AT_ZIP, 0, appSetting("archive_password"));
    game.createResourceManager(false)->loadResFile("data/resdb/resources.json");
    game.createBGDManager()->loadViewInfoMap("assets/data/views/", true);

    BStringManager& strings = *game.getStringManager();
    // These have to be added before the choice below, which looks the device's language up among
    // them. GalleryScene also steps through this list when the language is changed.
    for (const LanguageType language : {LanguageType::ENGLISH, LanguageType::FRENCH, LanguageType::RUSSIAN, LanguageType::KOREAN}) strings.addSupportedLanguage(language, "", "", "");
    const LanguageType device = getCurrentLanguage();
    // A device set to a language outside the four, such as German, gets English.
    strings.setupLanguage(strings.getSupportedLanguages().contains(device) ? device : LanguageType::ENGLISH, true);

    AudioManager& audio = *AudioManager::getInstance();
    audio.loadSoundsResConfigs("data/resdb/sounds/");
    audio.initManager();
    audio.loadLocalProgress();
    audio.resetAudioManagerState();
    // The name must be registered before it is opened. The function makes a fresh scene at each
    // call, which lets GalleryScene open "gallery" again with other parameters to change the
    // weather.
    game.getSceneManager()->registerScene("gallery", [](const BValue& params) { return engine::make<GalleryScene>(params); });
    game.getSceneManager()->openScene("gallery");
}

void GalleryDelegate::onLostFocus() { AudioManager::getInstance()->suspendManager(); }
void GalleryDelegate::onGainFocus() { AudioManager::getInstance()->resumeManager(); }
