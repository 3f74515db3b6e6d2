/*
 * Times the spawning of one round of the memories against parsing the JSON of the view it takes
 * place in. The game is first brought into that scene without drawing, so that the spawner has its
 * templates and the scene's node description at hand. Both are fetched before the clock runs, as
 * is the text to parse.
 */
#include "bench-cases/Bench.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/Spawning/MemoriesSpawner.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/files/Files.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walk.h"

#include <rapidjson/document.h>

namespace {

const bench::GameCase spawning([] {
    constexpr std::string_view name = "spawning a round of the memories, beside parsing its scene";
    if (!bench::isAsked(name)) return;
    const walker::Home home;
    walker::GameRun game({.home = home.path, .draw = false});
    walker::Player(game).settle();
    TutorialsSystem::getInstance().setTutorialsEnabled(false);
    MemoriesManager& memories = MemoriesManager::getInstance();
    // The same four numbers return in the template names below, from 1_6 to 1_11.
    memories.setCurrentZoneTemplate({6, 7, 10, 11});
    GameDirector::getInstance().openGameScene("HO_MEMORIES", "HO_MEM_WORDS", false);
    game.passUntil([] { return walker::sight::sceneID() == "HO_MEMORIES" && GameDirector::getInstance().isGameSceneReadyToOpenNewScene(); });

    std::vector<sMemoriesHOTemplateInfo> templates;
    for (const char* id : {"1_6", "1_7", "1_10", "1_11"}) templates.push_back(memories.getMemoriesHOTemplate(id));
    // Points into the view info that the manager holds, so that must stay loaded while the rounds
    // are spawned.
    const auto* scene = &BGameManager::getInstance()->getBGDManager()->getViewInfo("HO_MEMORIES")->nodeInfo;
    const std::string view = engine::Files::get().readText("data/views/ho_memories.json");
    bench::compare(name, 1, [&] {
        // Starting from the same seed before each round makes every repetition draw the same, so
        // the times can be compared.
        memories.getSpawner().resetRandomizer("abcdefghij");
        bench::use(memories.getSpawner().spawnRound({scene, templates}).items.size());
    }, [&] { bench::use(rapidjson::Document().Parse(view.c_str()).HasParseError()); });
});

} // namespace
