#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameSession.h"
#include "engine/scene/Stage.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walk.h"

#include <random>

using engine::Vec2;

namespace walker {

namespace {

constexpr int touchesForAScene = 24;

// Mostly a catcher, since nearly all of the screen does nothing; an exit would end the visit.
Vec2 somewhere(std::mt19937& chance) {
    std::vector<Vec2> places;
    if (const GameContainer* container = sight::innermost())
        for (const std::string& name : container->getCatcherNodesNames())
            if (QVCatcherNode* catcher = container->getCatcherNode(name); catcher && catcher->isTouchEnabled() && !dynamic_cast<QVSceneTeleport*>(catcher))
                places.push_back(sight::middleOf(*catcher));
    if (!places.empty() && chance() % 2) return places[chance() % places.size()];
    const engine::Size& screen = engine::Stage::get().screen().getDesignSize();
    std::uniform_real_distribution<float> share(0, 1);
    return {screen.width * share(chance) * 0.85f, screen.height * share(chance) * 0.85f};
}

bool visit(Player& player, const std::string& scene, const std::string& mode, std::mt19937& chance, const WalkOptions& options) {
    GameDirector& director = GameDirector::getInstance();
    if (!player.await("room for another scene", [&] { return director.getGameScene() && director.isGameSceneReadyToOpenNewScene(); })) return false;
    PlayerProfile::getInstance().setSceneMode(scene, mode);
    director.openGameScene(scene, mode, false);
    if (!player.await(scene, [&] { return sight::sceneID() == scene; })) return false;
    player.game().pass(2);
    if (!options.pictures.empty()) player.game().savePicture(options.pictures / (scene + "@" + mode + ".png"));
    for (int touch = 0; touch < touchesForAScene && sight::sceneID() == scene; ++touch) {
        if (chance() % 3) player.tapAt(somewhere(chance));
        else player.slide(std::array{somewhere(chance), somewhere(chance)}, 0.15);
        player.game().pass(std::exponential_distribution(4.0)(chance));
    }
    // A room in the middle of its chapter may wait for what never comes; windows and dialogs must be gone.
    player.settle();
    return true;
}

int romp(const std::string& only, int share, int shares, const WalkOptions& options) {
    GameRun game(options.game);
    if (Player player(game); !player.settle()) return report(game, options, player.complaint()), 1;
    std::vector<std::pair<std::string, std::string>> scenes;
    for (const auto& [id, scene] : DataManager::getInstance().getScenesInfoMap())
        for (const auto& [mode, record] : scene.modes)
            if (record.logicFactory && (id + "@" + mode).find(only) != std::string::npos) scenes.emplace_back(id, mode);

    for (size_t i = static_cast<size_t>(share); i < scenes.size(); i += static_cast<size_t>(shares)) {
        const auto& [scene, mode] = scenes[i];
        std::printf("monkey in %s@%s\n", scene.c_str(), mode.c_str());
        std::fflush(stdout);
        std::mt19937 chance(options.game.seed + std::hash<std::string>()(scene + mode));
        Player player(game); // one that has lost hope in the last scene would do nothing in this one
        const bool opened = visit(player, scene, mode, chance, options);
        const std::vector<std::string> errors = game.takeErrors();
        if (!opened || !errors.empty()) return report(game, options, scene + "@" + mode + ": " + (opened ? errors[0] : "it doesn't open")), 1;
    }
    return 0;
}

} // namespace

bool monkey(const std::string& only, int share, int shares, const WalkOptions& asked) {
    const Home home;
    WalkOptions options = asked;
    options.game.home = home.path;
    return inAnotherProcess([&] { return romp(only, share, shares, options); }) == 0;
}

} // namespace walker
