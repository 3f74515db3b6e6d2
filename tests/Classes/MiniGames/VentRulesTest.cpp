/*
 * Checks how wind carries a monkey through ducts, how doors and cuts block the way, and how a grid
 * of vents is walked. The network tests share one small graph built by ducts and vary the flows of
 * its fans, the throttles or the cuts. Because pushMonkey handles one step at a time, blow repeats
 * it until she is no longer carried. The grid test reads vent codes and passes the stand returned
 * by one step into the next.
 */
#include "Classes/MiniGames/Vents/VentGrid.h"
#include "Classes/MiniGames/Vents/VentNetwork.h"

#include <gmock/gmock.h>

namespace {

using Ids = VentNetwork::Ids;
using Push = VentNetwork::Push;

// A duct from 1 to 5, with a branch from 2 down to 6. All the fans run, and the monkey is at 1.
VentNetwork ducts(const std::vector<Ids>& flows) {
    VentNetwork network;
    network.graph = {{1, {{2}, {0, 0}}},      {2, {{1, 3, 6}, {100, 0}}}, {3, {{2, 4}, {200, 0}}},
                     {4, {{3, 5}, {300, 0}}}, {5, {{4}, {400, 0}}},       {6, {{2}, {100, -100}}}};
    for (const Ids& flow : flows) network.fans.push_back({flow});
    network.findOppositeFans();
    // The loop ends at the first number that isn't a fan, so it starts as many fans as there are
    // flows.
    for (int fan = 0; network.isFan(fan); ++fan) network.toggleFan(fan);
    network.monkey = {1, 1};
    return network;
}

Push::Kind blow(VentNetwork& network) {
    for (int steps = 0; steps < 20; ++steps) {
        if (const Push::Kind kind = network.pushMonkey().kind; kind != Push::Carried) return kind;
        // A push only names the next node. Arrival has to be entered here, or the next push would
        // start from the same place. The longest way has 4 steps, so 20 is a bound against endless
        // circling.
        network.monkey.curGraphNode = network.monkey.nextGraphNode;
    }
    return Push::Carried;
}

TEST(VentNetwork, windsCarryTheMonkeyTakeHerOverOrHoldHer) {
    // Where winds cross at 2, the second one takes her to 6. Opposed winds hold her where they
    // meet: at 3 of five nodes, and with four nodes at 2, the last one before the middle.
    const struct { const char* what; std::vector<Ids> flows; int rest; Push::Kind end; } cases[] = {
        {"to the end", {{1, 2, 3, 4, 5}}, 5, Push::None},
        {"past her", {{2, 3, 4}, {1}}, 1, Push::None},
        {"no such duct", {{1, 2, 4}}, 2, Push::None},
        {"a crossing wind", {{1, 2, 3, 4, 5}, {2, 6}}, 6, Push::None},
        {"opposed", {{1, 2, 3, 4, 5}, {5, 4, 3, 2, 1}}, 3, Push::Stuck},
        {"opposed, even", {{1, 2, 3, 4}, {4, 3, 2, 1}}, 2, Push::Stuck},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        VentNetwork network = ducts(c.flows);
        EXPECT_EQ(blow(network), c.end);
        EXPECT_EQ(network.monkey.curGraphNode, c.rest);
    }
}

TEST(VentNetwork, aDoorStopsHerAndItsGroupCannotSwingThen) {
    VentNetwork network = ducts({{1, 2, 3, 4, 5}});
    // True closes the first pair of nodes and false the second; the last list names the throttles
    // that swing along. So 2 to 3 is closed and the wind leaves her at 2, beside a door of the
    // group.
    network.throttles = {{0, true, {2, 3}, {2, 6}, {1}}, {1, false, {4, 5}, {4, 9}, {0}}};
    EXPECT_TRUE(network.canThrottleBeToggled(1));
    blow(network);
    EXPECT_EQ(network.monkey.curGraphNode, 2);
    EXPECT_FALSE(network.canThrottleBeToggled(1));
    // Toggling doesn't ask canThrottleBeToggled itself; callers have to. Throttle 0 swings too and
    // opens 2 to 3, while throttle 1 closes 4 to 5, so the wind now ends at 4.
    network.toggleThrottle(1);
    EXPECT_EQ(network.getWindEnd(network.fan(0)), 4);
}

TEST(VentNetwork, thePathSearchHeedsCuts) {
    VentNetwork network = ducts({});
    EXPECT_EQ(network.searchPath(6, 5), (Ids{6, 2, 3, 4, 5}));
    // A search to its own start gives an empty path, while an unreachable goal gives the start
    // alone. The cut is written {4, 3} but also blocks the way from 3 to 4.
    EXPECT_EQ(network.searchPath(5, 5), Ids());
    network.cuts = {{4, 3}};
    EXPECT_EQ(network.searchPath(6, 5), Ids{6});
}

TEST(VentGrid, codesOpenWaysRelativeToTheView) {
    using Ways = std::array<bool, 4>; // forward, right, back, left
    EXPECT_EQ(VentGrid::readVentData("S1H").directions, (Ways{true, true, false, true}));
    EXPECT_EQ(VentGrid::readVentData("V0D").directions, (Ways{true, false, true, true}));
    EXPECT_TRUE(VentGrid::readVentData("F0A").isDeadEnd);

    const VentGrid grid(3, 2, {{"V0E", "E0A"}, {"S0C", "V"}});
    const VentGrid::Stand turned = grid.step(grid.step({grid.findPosition(VentGrid::START)}, VentGrid::TOP), VentGrid::RIGHT);
    EXPECT_EQ(turned.position.key(), "1_0");
    EXPECT_EQ(grid.step(turned, VentGrid::TOP).position.key(), "0_1");
    // A step can lead to a place without a vent, so the data must be tested before it is read.
    EXPECT_FALSE(grid.getVentData(grid.step(turned, VentGrid::RIGHT).position));
    EXPECT_FALSE(grid.getVentData({0, 2}));
}

} // namespace
