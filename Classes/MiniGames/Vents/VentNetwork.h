#pragma once

#include "engine/core/Geometry.h"

#include <map>
#include <optional>
#include <vector>

// Ducts between numbered positions, the fans that blow along them, the doors that close them, and what the air does to the monkey.
struct VentNetwork {
    using Ids = std::vector<int>;

    struct sEdge {
        int first = 0, second = 0;
        bool joins(int a, int b) const { return (first == a && second == b) || (first == b && second == a); }
    };
    struct sNode {
        Ids links;
        engine::Vec2 position;
    };
    // Its id is its index.
    struct sFan {
        Ids flowNodes, similarFans = {};
        int oppositeFanId = -1, activationOrder = 0;
        bool isOn = false;
    };
    struct sThrottle {
        int id = 0;
        bool isVertical = false;
        sEdge horizontalEdge, verticalEdge; // closed while it is vertical, and while it is horizontal
        Ids similarThrottles = {};

        int hinge() const {
            return verticalEdge.second == horizontalEdge.first || verticalEdge.second == horizontalEdge.second ? verticalEdge.second : verticalEdge.first;
        }
    };
    struct sMonkey {
        int curGraphNode = 0, nextGraphNode = 0;
        int fanID = -1; // that moved it last
    };
    struct Push {
        enum Kind { None, Carried, Stuck } kind = None;
        int fan = -1;
    };

    std::map<int, sNode> graph;
    std::vector<sFan> fans;
    std::vector<sThrottle> throttles;
    std::vector<sEdge> cuts; // what the path search may not use
    sMonkey monkey;
    int activationCounter = 0;

    engine::Vec2 positionOf(int node) const;
    bool isFan(int id) const { return id >= 0 && id < static_cast<int>(fans.size()); }
    sFan& fan(int id) { return fans[static_cast<size_t>(id)]; }
    const sFan& fan(int id) const { return fans[static_cast<size_t>(id)]; }
    // Once the flows are known.
    void findOppositeFans();

    // --- Switching. Both answer all that went along, the one asked for last.
    Ids toggleFan(int id);
    Ids toggleThrottle(int id);
    Ids getThrottleGroup(int id) const;
    const sThrottle* getThrottleById(int id) const;
    bool canThrottleBeToggled(int id) const;

    // --- The air
    bool isEdgeUnlocked(int a, int b) const;
    // Where its wind is stopped; nothing for a fan that has no way to blow.
    std::optional<int> getWindEnd(const sFan& fan) const;
    bool isMonkeyInFlow(const sFan& fan, bool includeEnd) const;
    // A monkey that is carried is given its next position.
    Push pushMonkey();

    // Heeds no doors. From the first position to the target, or to where no link was left; empty for no way at all.
    Ids searchPath(int from, int target) const;

private:
    bool isThereTrottleAtTheBeginningOfFlow(const sFan& fan) const;
    bool isMonkeyCanMoveInFlow(const sFan& fan) const;
    bool carries(int id) const { return isFan(id) && fan(id).isOn && isMonkeyCanMoveInFlow(fan(id)); }
    size_t stepsToMonkey(const sFan& fan) const;
    Ids getActiveFans() const;
    Ids removeActiveFansWithOpposites(const Ids& active) const;
    bool ventSortCompare(int left, int right);
    int isMonkeyStuckInFans(const Ids& active) const;
    bool isEdgeCutted(int a, int b) const;
    const Ids& linksOf(int node) const;
    std::map<int, float> calculateDistancesFrom(int start) const;
};
