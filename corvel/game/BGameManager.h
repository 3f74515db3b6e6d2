#pragma once

#include <functional>
#include <memory>
#include <string>

class BArchiveManager;
class BConfiguration;
class BGDManager;
class BMagicManager;
class BProfileManager;
class BResourceManager;
class BSceneManager;
class BShaderManager;
class BSoundManager;
class BStringManager;

// Owns the framework's managers and hands them out. One for the whole process.
class BGameManager {
public:
    virtual ~BGameManager();

    static BGameManager* getInstance();
    // Puts another manager in the place of the present one, which goes.
    static void forceSharedInstance(BGameManager* manager);

    // The managers that every application has; the screen must be set up by now.
    void create();
    void init();
    void update(float seconds);

    // Null until created.
    BSceneManager* getSceneManager() const { return sceneManager_.get(); }
    BConfiguration* getConfiguration() const { return configuration_.get(); }
    BProfileManager* getProfileManager() const { return profileManager_.get(); }
    BResourceManager* getResourceManager() const { return resourceManager_.get(); }
    BGDManager* getBGDManager() const { return viewManager_.get(); }
    BSoundManager* getSoundManager() const { return soundManager_.get(); }
    BStringManager* getStringManager() const { return stringManager_.get(); }
    BMagicManager* getMagicManager() const { return magicManager_.get(); }
    BArchiveManager* getArchiveManager() const { return archiveManager_; }
    BShaderManager* getShaderManager() const { return shaderManager_.get(); }

    // Each is made once; asking again answers the first.
    BProfileManager* createProfileManager(const std::string& savePath, const std::function<BProfileManager*()>& factory = nullptr);
    BResourceManager* createResourceManager(bool editing);
    BGDManager* createBGDManager();
    // Serves every later read of a file by name, and outlives this manager for that.
    BArchiveManager* createArchiveManager();
    // Replaces the string manager; null where there is none yet.
    BStringManager* createStringManager(bool createCache);

protected:
    BGameManager();

private:
    static BGameManager* mSharedInstance;

    // The last is the first to go.
    std::unique_ptr<BShaderManager> shaderManager_;
    std::unique_ptr<BMagicManager> magicManager_;
    std::unique_ptr<BStringManager> stringManager_;
    std::unique_ptr<BSoundManager> soundManager_;
    std::unique_ptr<BGDManager> viewManager_;
    std::unique_ptr<BResourceManager> resourceManager_;
    std::unique_ptr<BProfileManager> profileManager_;
    std::unique_ptr<BConfiguration> configuration_;
    std::unique_ptr<BSceneManager> sceneManager_;
    BArchiveManager* archiveManager_ = nullptr;
};
