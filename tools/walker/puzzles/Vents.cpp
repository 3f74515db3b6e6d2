#include "Classes/MiniGames/Vents/MGGenie.h"
#include "Classes/MiniGames/Vents/MGVentNavigation.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "tools/walker/puzzles/Solver.h"

#include <deque>

using std::to_string;

namespace walker {

namespace {

// --- The monkey

const Reflex firstFan{"first fan", 34, [](Player& player) {
    const TutorialBase* tutorial = TutorialsSystem::getInstance().getRunningTutorial();
    if (!tutorial || tutorial->getID() != "MG_GENIE" || tutorial->isEnding() || tutorial->getCurrentStep() == 0) return false;
    player.game().pass(0.7);
    if (const engine::Node* fan = sight::find("cr_vent_0")) player.tapAt(sight::middleOf(*fan));
    return true;
}};

// The catcher to begin with, where one fan runs at a time; empty where nothing leads out.
std::string firstSwitch(const VentNetwork& start, int exit) {
    std::set<std::vector<int>> seen;
    std::deque<std::pair<VentNetwork, std::string>> waiting{{start, ""}};
    const auto consider = [&](const VentNetwork& network, const std::string& catcher) {
        std::vector<int> state{network.monkey.curGraphNode, network.monkey.nextGraphNode};
        for (const VentNetwork::sThrottle& door : network.throttles) state.push_back(door.isVertical);
        if (seen.insert(state).second) waiting.emplace_back(network, waiting.front().second.empty() ? catcher : waiting.front().second);
    };
    for (; !waiting.empty(); waiting.pop_front()) {
        VentNetwork& network = waiting.front().first;
        const VentNetwork::sMonkey monkey = network.monkey;
        if (monkey.curGraphNode == exit) return waiting.front().second;
        for (int fan = 0; network.isFan(fan); ++fan) {
            network.toggleFan(fan);
            while (network.monkey.curGraphNode != exit && network.pushMonkey().kind == VentNetwork::Push::Carried)
                network.monkey.curGraphNode = network.monkey.nextGraphNode;
            network.toggleFan(fan);
            if (network.monkey.curGraphNode != monkey.curGraphNode) consider(network, "cr_vent_" + to_string(fan));
            network.monkey = monkey;
        }
        for (const VentNetwork::sThrottle& door : network.throttles) {
            if (!network.canThrottleBeToggled(door.id)) continue;
            network.toggleThrottle(door.id);
            consider(network, "cr_dc_" + to_string(door.id));
            network.toggleThrottle(door.id);
        }
    }
    return {};
}

const Solver<MGGenie> genie{[](Player& player, const MGGenie& game) {
    const VentNetwork& network = game.getNetwork();
    if (game.isMonkeyMoving()) return player.because("the monkey is on her way");
    for (int fan = 0; network.isFan(fan); ++fan)
        if (network.fan(fan).isOn) return player.tap("cr_vent_" + to_string(fan));
    const std::string catcher = firstSwitch(network, game.getExit());
    return catcher.empty() ? player.because("the monkey can't get out") : player.tap(catcher);
}};

// --- The crawl

using Grid = VentGrid;

// The first gate until it has been seen; then every switch, and the exit.
bool isWorthAVisit(const Grid::sVentScreenData& cell) {
    if (!MGVentNavigation::firstGateDiscovered) return cell.type == Grid::GATE;
    return cell.type == Grid::EXIT || (cell.type == Grid::GATE_SWITCH && !MGVentNavigation::isThrown(cell.id));
}

// The vents are a tree: the turn into a branch that holds something worth a visit, or else back.
Grid::eDirections wayOn(const MGVentNavigation& game, const Grid::Stand& stand) {
    const Grid::sVentScreenData& here = *game.getGrid().getVentData(stand.position);
    for (const Grid::eDirections turn : {Grid::RIGHT, Grid::TOP, Grid::LEFT}) {
        if (!here.directions[turn] || game.isGateLocked(here)) continue;
        const Grid::Stand next = game.getGrid().step(stand, turn);
        const Grid::sVentScreenData* cell = game.getGrid().getVentData(next.position);
        if (cell && (isWorthAVisit(*cell) || wayOn(game, next) != Grid::BOTTOM)) return turn;
    }
    return Grid::BOTTOM;
}

const Solver<MGVentNavigation> crawl{[](Player& player, const MGVentNavigation& game) {
    if (!game.getCurrentCell()) return player.because("there are no vents");
    for (const char* catcher : {"cr_exit", "cr_gate_switch"})
        if (game.getCatcherEnabled(catcher)) return player.tap(catcher);
    return player.tap("cr_" + MGVentNavigation::arrowOf(wayOn(game, game.getStand())));
}};

} // namespace

} // namespace walker
