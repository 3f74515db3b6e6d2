/*
 * Builds the framework's managers in stages behind one process-wide instance. create() makes the
 * basic group, init() then prepares the string manager, and the profile, resource, view and
 * archive managers are added when the application asks for them. init() and update() do nothing as
 * long as create() hasn't run.
 */
#include "corvel/game/BGameManager.h"

#include "corvel/audio/BSoundManager.h"
#include "corvel/files/BArchiveManager.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/particles/BMagicManager.h"
#include "corvel/scenes/BSceneManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BShaderManager.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/Stage.h"

BGameManager* BGameManager::mSharedInstance = nullptr;

// Defined here, where the manager types are complete: the unique_ptr members can't delete types
// that the header only declares.
BGameManager::BGameManager() = default;
BGameManager::~BGameManager() = default;

BGameManager* BGameManager::getInstance() {
    if (!mSharedInstance) mSharedInstance = new BGameManager;
    return mSharedInstance;
}

// Takes ownership of the given manager. Passing the present instance is ignored, because it would
// be deleted and then kept. Pointers to managers that the old instance owned die with it.
void BGameManager::forceSharedInstance(BGameManager* manager) {
    if (!manager || manager == mSharedInstance) return;
    delete mSharedInstance;
    mSharedInstance = manager;
}

void BGameManager::create() {
    sceneManager_ = std::make_unique<BSceneManager>();
    configuration_ = std::make_unique<BConfiguration>();
    configuration_->setGLViewDesignSize(engine::Stage::get().screen().getDesignSize());
    soundManager_ = std::make_unique<BSoundManager>();
    stringManager_ = std::make_unique<BStringManager>();
    magicManager_ = std::make_unique<BMagicManager>();
    shaderManager_ = std::make_unique<BShaderManager>();
}

void BGameManager::init() {
    if (stringManager_) stringManager_->init(false);
}

void BGameManager::update(float seconds) {
    if (sceneManager_) sceneManager_->update(seconds);
}

BProfileManager* BGameManager::createProfileManager(const std::string& savePath, const std::function<BProfileManager*()>& factory) {
    if (profileManager_) return profileManager_.get();
    // The factory's result is owned here and must not be null, as init() is called on it at once.
    // Later calls ignore path and factory.
    profileManager_.reset(factory ? factory() : new BProfileManager);
    profileManager_->init(savePath);
    return profileManager_.get();
}

BResourceManager* BGameManager::createResourceManager(bool editing) {
    if (resourceManager_) return resourceManager_.get();
    resourceManager_ = std::make_unique<BResourceManager>();
    resourceManager_->init(editing);
    return resourceManager_.get();
}

BGDManager* BGameManager::createBGDManager() {
    if (viewManager_) return viewManager_.get();
    viewManager_ = std::make_unique<BGDManager>();
    viewManager_->init();
    return viewManager_.get();
}

BArchiveManager* BGameManager::createArchiveManager() {
    if (archiveManager_) return archiveManager_;
    // Held as a raw pointer, so the destructor leaves it alone and the hook in Files stays valid.
    archiveManager_ = new BArchiveManager;
    engine::Files::get().setHook(archiveManager_);
    return archiveManager_;
}

BStringManager* BGameManager::createStringManager(bool createCache) {
    if (!stringManager_) return nullptr;
    engine::log("BGD StringManager already exists. Recreationg, createCache: %s", createCache ? "true" : "false");
    auto manager = std::make_unique<BStringManager>();
    manager->init(createCache);
    // The old manager must live until takeOver() is done. The assignment below destroys it, so
    // pointers fetched earlier no longer hold.
    manager->takeOver(*stringManager_);
    stringManager_ = std::move(manager);
    return stringManager_.get();
}
