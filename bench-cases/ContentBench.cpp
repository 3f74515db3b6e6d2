/*
 * Loads the game's data files through DataManager and compares that with merely reading and
 * parsing the same files. The list of files, each with the member function that loads it, is put
 * together once beforehand, so both sides go through the same ones and searching folders costs
 * neither any time.
 */
#include "bench-cases/Bench.h"

#include "Classes/Data/DataManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/files/Files.h"

#include <rapidjson/document.h>

#include <filesystem>

namespace {

using Loader = void (DataManager::*)(const std::string& path);

// The sample's folders and files, and what reads them.
const std::pair<const char*, Loader> places[] = {
    {"items", &DataManager::loadSingleItemInfo},
    {"chars", &DataManager::loadSingleCharInfo},
    {"journal_notes", &DataManager::loadSingleDayJournalNotesInfo},
    {"windows", &DataManager::loadSingleWindowInfo},
    {"scenes", &DataManager::loadSingleSceneInfo},
    {"configs/transition_effects.json", &DataManager::loadTransitionEffectConfig},
    {"configs/phone_map.json", &DataManager::loadPhoneMapConfig},
    {"chapters_switchers_config.json", &DataManager::parseChaptersSwitchersConfig},
    {"main_config.json", &DataManager::parseGameMainConfig},
};

const bench::Case content([] {
    struct Fresh : BGameManager {};
    // Puts a new shared game manager in place before any loader runs.
    BGameManager::forceSharedInstance(new Fresh);
    BGameManager::getInstance()->create();

    const engine::Files& files = engine::Files::get();
    std::vector<std::pair<std::string, Loader>> found;
    for (const auto& [place, load] : places) {
        const std::string path = std::string("data/") + place;
        // The ending tells a file from a folder: configs/phone_map.json is taken as it is, while
        // items stands for each entry found in data/items. The folder is listed by its full path,
        // but the paths kept are relative to the package, as readText gets them.
        if (path.ends_with(".json")) found.emplace_back(path, load);
        else
            for (const auto& entry : std::filesystem::directory_iterator(files.packageFolder() + path))
                found.emplace_back(path + "/" + entry.path().filename().string(), load);
    }
    bench::compare("loading the game's content, beside reading and parsing its files", 5, [&] {
        // A new manager each round, so every round loads into an empty one.
        DataManager data;
        for (const auto& [path, load] : found) (data.*load)(path);
        bench::use(data.getScenesInfos().size());
    }, [&] {
        for (const auto& [path, load] : found) {
            rapidjson::Document document;
            document.Parse(files.readText(path).c_str());
            // Using the result keeps the parsing from being left out.
            bench::use(document.HasParseError());
        }
    });
});

} // namespace
