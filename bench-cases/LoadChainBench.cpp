/*
 * Times a complete load of the game's configurations and basic views against only reading and
 * parsing the files involved. To learn which files those are, one load runs with a hook that notes
 * each name and serves nothing. The setup goes in order: package folder, a new game manager, the
 * resource database, the node types, then the views' configuration, whose path comes from that
 * database.
 */
#include "bench-cases/Bench.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Nodes/GameTypes.h"
#include "Classes/Resources/ViewsLoader.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/files/Files.h"
#include "engine/host/JavaMachine.h"

#include <rapidjson/document.h>

#include <filesystem>
#include <set>

namespace {

// Serves nothing, and notes what is asked for.
struct FileWitness : engine::FileHook {
    // The empty string stands for "not served"; the name is kept in the order of asking, repeats
    // included.
    std::string note(const std::string& name) { return names.push_back(name), std::string(); }
    std::string getData(const std::string& name, bool) override { return note(name); }
    std::string getDataSafe(const std::string& name, bool) override { return note(name); }
    std::string getFileData(const std::string& name, const std::string&, size_t&) override { return note(name); }
    std::string fullPathForFilename(const std::string&) override { return {}; }
    bool isFileExist(const std::string&) override { return false; }
    bool isDirectoryExist(const std::string&) override { return false; }
    size_t getFileSize(const std::string&) override { return 0; }

    std::vector<std::string> names;
};

// On the game's own content. The pauses between the steps take no CPU time.
const bench::Case loadChain([] {
    constexpr std::string_view name = "the load chain, beside reading and parsing its files";
    if (!bench::isAsked(name)) return;
    engine::java::start({.properties = {"callbacks=frames"}});
    engine::Files& files = engine::Files::get();
    const std::string otherPackage = files.packageFolder();
    // The content is looked for in a data folder beside the running program, whatever the working
    // directory is.
    files.setPackageFolder(std::filesystem::read_symlink("/proc/self/exe").replace_filename("data").string());

    struct Fresh : BGameManager {};
    BGameManager::forceSharedInstance(new Fresh);
    BGameManager& game = *BGameManager::getInstance();
    game.create();
    game.createResourceManager(false)->loadResFile("data/resdb/resources.json");
    registerGameTypes(*game.createBGDManager());
    ViewsLoader configured;
    configured.parseViewsLoaderConfig(game.getResourceManager()->getResPath("VIEWS_LOADER_CONFIG"));

    const auto load = [&] {
        GameDirector::getInstance().loadGameConfigs();
        // Without this, views kept from the load before could be found again and their parsing
        // would drop out of the time.
        game.getBGDManager()->clearViewInfoMap();
        // Works on a copy, so that each load starts from the configuration as parsed and leaves it
        // unchanged for the next.
        ViewsLoader(configured).preloadBasicViews();
    };
    load(); // the resource database is read only this once
    FileWitness witness;
    files.setHook(&witness);
    load();
    // The witness lives on this function's stack and must not stay behind as the hook; the timed
    // loads also run without its notes.
    files.setHook(nullptr);
    // A file is asked for more than once on its way.
    const std::set<std::string> read(witness.names.begin(), witness.names.end());

    bench::compare(name, 3, load, [&] {
        for (const std::string& file : read) {
            rapidjson::Document document;
            // Using the outcome keeps the parsing from being dropped as work without effect.
            bench::use(document.Parse(files.readText(file).c_str()).HasParseError());
        }
    });
    files.setPackageFolder(otherPackage);
});

} // namespace
