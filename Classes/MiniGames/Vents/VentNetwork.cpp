/*
 * Works out how fans and doors act on the monkey, and finds ways through the ducts. After a
 * toggle, pushMonkey gathers the fans that can carry the monkey, drops those blown against, picks
 * one and sets nextGraphNode. It never changes curGraphNode, so the caller has to advance that.
 * The opposite fans must have been found beforehand, as the choice between winds rests on them.
 * The path search stands apart: it heeds the cuts and ignores doors and fans.
 */
#include "Classes/MiniGames/Vents/VentNetwork.h"

#include <algorithm>
#include <deque>
#include <set>

using engine::Vec2;

Vec2 VentNetwork::positionOf(int node) const { return graph.contains(node) ? graph.at(node).position : Vec2(); }

const VentNetwork::Ids& VentNetwork::linksOf(int node) const {
    static const Ids none;
    return graph.contains(node) ? graph.at(node).links : none;
}

// Two fans are opposite when their flows cover the same positions in whatever order, such as 1, 2,
// 3 and 3, 2, 1. The first match is taken, and -1 stands for none.
void VentNetwork::findOppositeFans() {
    const auto positions = [](const sFan& blowing) { return std::set<int>(blowing.flowNodes.begin(), blowing.flowNodes.end()); };
    for (sFan& one : fans) {
        const auto opposite = std::ranges::find_if(fans, [&](const sFan& other) { return &other != &one && positions(other) == positions(one); });
        one.oppositeFanId = opposite == fans.end() ? -1 : static_cast<int>(opposite - fans.begin());
    }
}

// --- Switching

VentNetwork::Ids VentNetwork::toggleFan(int id) {
    if (!isFan(id)) return {};
    // The whole group takes the new state of the fan asked for, instead of each one flipping: if
    // that fan was off and a similar one on, both end up on.
    const bool on = !fan(id).isOn;
    // Similar fans keep their old order; it decides between opposite winds that are equally near.
    if (on) fan(id).activationOrder = activationCounter++;
    Ids group = fan(id).similarFans;
    std::erase_if(group, [this](int similar) { return !isFan(similar); });
    group.push_back(id);
    for (const int member : group) fan(member).isOn = on;
    return group;
}

const VentNetwork::sThrottle* VentNetwork::getThrottleById(int id) const {
    const auto door = std::ranges::find(throttles, id, &sThrottle::id);
    return door == throttles.end() ? nullptr : &*door;
}

// Ids without a door are dropped, so callers can use getThrottleById on each member without a null
// check. An unknown id gives an empty group.
VentNetwork::Ids VentNetwork::getThrottleGroup(int id) const {
    if (!getThrottleById(id)) return {};
    Ids group = getThrottleById(id)->similarThrottles;
    std::erase_if(group, [this](int similar) { return !getThrottleById(similar); });
    group.push_back(id);
    return group;
}

// One door hinged where the monkey is or is heading holds back the whole group.
bool VentNetwork::canThrottleBeToggled(int id) const {
    return std::ranges::none_of(getThrottleGroup(id), [this](int member) {
        const int hinge = getThrottleById(member)->hinge();
        return hinge == monkey.curGraphNode || hinge == monkey.nextGraphNode;
    });
}

VentNetwork::Ids VentNetwork::toggleThrottle(int id) {
    const Ids group = getThrottleGroup(id);
    // Unlike fans, each door flips its own state, so a mixed group stays mixed. Comparing the
    // count with 0 makes a door named twice in the group flip once.
    for (sThrottle& door : throttles) door.isVertical ^= std::ranges::count(group, door.id) > 0;
    return group;
}

// --- The air

bool VentNetwork::isEdgeUnlocked(int a, int b) const {
    // Links are read from a's side, so b must be listed under a. One closed door is enough to lock
    // the edge.
    return std::ranges::count(linksOf(a), b) && std::ranges::none_of(throttles, [&](const sThrottle& door) {
        return door.verticalEdge.joins(a, b) ? !door.isVertical : door.horizontalEdge.joins(a, b) && door.isVertical;
    });
}

// A door's edge that names one position twice lies across the outlet there.
bool VentNetwork::isThereTrottleAtTheBeginningOfFlow(const sFan& blowing) const {
    // Needs a flow with at least one position; both callers rule out an empty one first.
    const int outlet = blowing.flowNodes.front();
    const Vec2 way = positionOf(blowing.flowNodes.back()) - positionOf(outlet);
    // A flow from 0, 0 to 5, 1 counts as horizontal, so a vertical door across its outlet stops
    // it. Equal lengths count as horizontal too.
    const bool blowsAcross = std::abs(way.x) >= std::abs(way.y);
    return std::ranges::any_of(throttles, [&](const sThrottle& door) {
        return door.isVertical == blowsAcross && (blowsAcross ? door.horizontalEdge : door.verticalEdge).joins(outlet, outlet);
    });
}

std::optional<int> VentNetwork::getWindEnd(const sFan& blowing) const {
    const Ids& flow = blowing.flowNodes;
    if (flow.empty()) return std::nullopt;
    if (isThereTrottleAtTheBeginningOfFlow(blowing)) return flow.front();
    if (flow.size() == 1) return std::nullopt;
    // Finds the last position before the first closed edge: in the flow 1, 2, 3, 4 with 2-3
    // closed, the wind ends at 2.
    const auto closed = std::ranges::adjacent_find(flow, [this](int a, int b) { return !isEdgeUnlocked(a, b); });
    return closed == flow.end() ? flow.back() : *closed;
}

bool VentNetwork::isMonkeyInFlow(const sFan& blowing, bool includeEnd) const {
    const Ids& flow = blowing.flowNodes;
    // Stops at the first closed edge before testing its near side. With 2-3 closed in 1, 2, 3, a
    // monkey at 2 is in the flow only if the end is included.
    for (size_t i = 1; i < flow.size() && isEdgeUnlocked(flow[i - 1], flow[i]); ++i)
        if (flow[i - 1] == monkey.curGraphNode || (includeEnd && flow[i] == monkey.curGraphNode)) return true;
    return false;
}

// The order matters: an empty flow fails the first test, and the second would read its front.
bool VentNetwork::isMonkeyCanMoveInFlow(const sFan& blowing) const { return isMonkeyInFlow(blowing, false) && !isThereTrottleAtTheBeginningOfFlow(blowing); }

// Gives the length of the flow when the monkey is not on it.
size_t VentNetwork::stepsToMonkey(const sFan& blowing) const {
    return static_cast<size_t>(std::ranges::find(blowing.flowNodes, monkey.curGraphNode) - blowing.flowNodes.begin());
}

// Two at most: of several winds, each with its opposite or alone, only the first and the last count.
VentNetwork::Ids VentNetwork::getActiveFans() const {
    std::vector<Ids> pairs;
    std::set<int> seen;
    for (int id = 0; isFan(id); ++id) {
        if (!carries(id) || !seen.insert(id).second) continue;
        Ids& pair = pairs.emplace_back(Ids{id});
        if (const int opposite = fan(id).oppositeFanId; carries(opposite)) {
            pair.push_back(opposite);
            seen.insert(opposite);
        }
    }
    if (pairs.size() < 2) return pairs.empty() ? Ids() : pairs.front();

    Ids unopposed;
    // With three or more winds, those in between are passed over.
    for (const Ids& pair : {pairs.front(), pairs.back()})
        if (pair.size() == 1) unopposed.push_back(pair.front());
    // A wind without an opposite goes before an opposed pair.
    if (!unopposed.empty()) return unopposed;
    const auto reach = [this](int id) { return positionOf(fan(id).flowNodes.front()).distance(positionOf(fan(id).flowNodes.back())); };
    const int first = pairs.front().front(), last = pairs.back().front();
    // Both pairs are opposed, so the one reaching farther in a straight line is taken, and the
    // last on a tie. One fan stands for its pair, the one with the lower id.
    return {reach(first) > reach(last) ? first : last};
}

// An opposite fan counts even if its wind merely ends at the monkey. When two opposite winds both
// carry the monkey, both would go, so the list is kept whole for pushMonkey to decide.
VentNetwork::Ids VentNetwork::removeActiveFansWithOpposites(const Ids& active) const {
    Ids left = active;
    std::erase_if(left, [this](int id) {
        const int opposite = fan(id).oppositeFanId;
        return isFan(opposite) && fan(opposite).isOn && isMonkeyInFlow(fan(opposite), true);
    });
    return left.empty() ? active : left;
}

// A crossing wind takes the monkey over. Of two opposite ones the nearer wins, and from then on counts as the later.
bool VentNetwork::ventSortCompare(int left, int right) {
    // True puts left first. For crossing winds that happens when right moved the monkey last, so
    // the other one takes over.
    if (fan(left).oppositeFanId != right) return right == monkey.fanID;
    int &leftOrder = fan(left).activationOrder, &rightOrder = fan(right).activationOrder;
    const size_t leftSteps = stepsToMonkey(fan(left)), rightSteps = stepsToMonkey(fan(right));
    const bool leftWins = leftSteps == rightSteps ? leftOrder >= rightOrder : leftSteps < rightSteps;
    int &winner = leftWins ? leftOrder : rightOrder, &loser = leftWins ? rightOrder : leftOrder;
    // With orders 3 for the winner and 5 for the loser, they trade places; with equal orders the
    // winner goes one up. The comparison therefore changes the fans.
    if (winner < loser) std::swap(winner, loser);
    else if (winner == loser) ++winner;
    return leftWins;
}

int VentNetwork::isMonkeyStuckInFans(const Ids& active) const {
    int stuckIn = -1;
    const auto test = [&](int id, size_t middle) {
        if (fan(id).flowNodes[middle] == monkey.curGraphNode) stuckIn = id;
        else if (stuckIn > 0) stuckIn = -1;
    };
    for (const int id : active) {
        const int opposite = fan(id).oppositeFanId;
        if (!carries(opposite)) continue;
        // The two roundings meet at one position when the flows are reversed: of 1, 2, 3, 4 index
        // 2 is 3, and of 4, 3, 2, 1 index 1 is 3 as well.
        test(id, fan(id).flowNodes.size() / 2);
        test(opposite, (fan(opposite).flowNodes.size() - 1) / 2);
    }
    return stuckIn;
}

VentNetwork::Push VentNetwork::pushMonkey() {
    Ids active = removeActiveFansWithOpposites(getActiveFans());
    if (active.empty()) return {};
    if (active.size() == 2) {
        // Has to run before fanID is overwritten, as it compares with the fan that moved the
        // monkey last.
        if (ventSortCompare(active[1], active[0])) std::swap(active[0], active[1]);
        if (const int stuckIn = isMonkeyStuckInFans(active); stuckIn >= 0) return {Push::Stuck, stuckIn};
    }
    monkey.fanID = active.front();
    // There is a next position because carries() leaves out a monkey at the end of a flow. In 4,
    // 7, 9 a monkey at 7 is sent to 9.
    monkey.nextGraphNode = fan(monkey.fanID).flowNodes[stepsToMonkey(fan(monkey.fanID)) + 1];
    return {Push::Carried, monkey.fanID};
}

// --- The way out

bool VentNetwork::isEdgeCutted(int a, int b) const {
    return std::ranges::any_of(cuts, [&](const sEdge& cut) { return cut.joins(a, b); });
}

// Breadth first, so not always the shortest.
std::map<int, float> VentNetwork::calculateDistancesFrom(int start) const {
    std::map<int, float> distances{{start, 0}};
    std::set<int> visited;
    for (std::deque<int> waiting{start}; !waiting.empty(); waiting.pop_front()) {
        const int node = waiting.front();
        visited.insert(node);
        for (const int link : linksOf(node)) {
            // A position is marked as visited when its turn comes, not when it is queued, so it
            // can be queued twice, and the distance found last stays. Positions that can't be
            // reached get no entry.
            if (isEdgeCutted(node, link) || visited.contains(link)) continue;
            waiting.push_back(link);
            distances[link] = distances[node] + positionOf(node).distance(positionOf(link));
        }
    }
    return distances;
}

VentNetwork::Ids VentNetwork::searchPath(int from, int target) const {
    if (from == target) return {};
    // Measured from the target, so that each step below can compare how far its links still have
    // to go.
    const std::map<int, float> distances = calculateDistancesFrom(target);
    Ids path{from};
    while (path.back() != target) {
        Ids links = linksOf(path.back());
        if (std::ranges::count(links, target)) links = {target};
        else std::erase_if(links, [&](int link) { return isEdgeCutted(path.back(), link) || std::ranges::count(path, link) || !distances.contains(link); });
        if (links.empty()) break;
        // Compares what remains after each link, without the length of the link itself: of links
        // with 30 and 20 left, the one with 20 is taken.
        path.push_back(std::ranges::min(links, {}, [&](int link) { return distances.at(link); }));
    }
    return path;
}
