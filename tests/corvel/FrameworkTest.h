#pragma once

#include "corvel/files/AppSettings.h"
#include "corvel/files/BArchiveManager.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "engine/files/Files.h"
#include "tests/engine/StageTest.h"

#include <filesystem>
#include <unistd.h>

// A stage with managers of its own, the sample data, and a folder in which files are found by name.
class FrameworkTest : public StageTest {
protected:
    FrameworkTest() {
        struct Fresh : BGameManager {};
        BGameManager::forceSharedInstance(new Fresh);
        manager().create();
        manager().getConfiguration()->setGLViewDesignSize({2000, 1000});
        manager().getConfiguration()->setGameDesignSize({2000, 1000});
        views = manager().createBGDManager();

        engine::Files& files = engine::Files::get();
        files.setPackageFolder((std::filesystem::read_symlink("/proc/self/exe").parent_path() / "test-data").string());
        files.resetSearchPaths();
        files.addSearchPath(folder, true);
        manager().createArchiveManager()->addArchive("core.data", AT_ZIP, 2, appSetting("archive_password"));
        manager().createResourceManager(false)->loadResFile("data/resdb/resources.json");
    }
    ~FrameworkTest() override {
        engine::Files::get().setHook(nullptr);
        delete manager().getArchiveManager();
        std::filesystem::remove_all(folder);
    }

    static BGameManager& manager() { return *BGameManager::getInstance(); }

    void write(const std::string& name, const std::string& content) {
        const std::string path = folder + name;
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        engine::Files::get().write(content, path);
        engine::Files::get().forgetFoundPaths();
    }

    const std::string folder = (std::filesystem::temp_directory_path() / ("framework-test-" + std::to_string(getpid()))).string() + "/";
    BGDManager* views;
};
