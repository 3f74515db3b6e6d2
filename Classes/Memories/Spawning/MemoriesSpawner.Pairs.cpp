/*
 * Places items in pairs of the same name for a round, working on pointers into the given places,
 * which must outlive the search. Each step draws an item, sorts out which of its places are still
 * free, and takes two of them. When the pool offers nothing, a cycle undoes the worst obstacles
 * and returns the excluded places. Nothing is reported to the pool until the search is over, since
 * a pair can be undone until then.
 */
#include "Classes/Memories/Spawning/MemoriesSpawner.h"

#include "engine/core/Trace.h"

#include <algorithm>

namespace {

using Pair = std::array<const sHOSpawnInfo*, 2>;

constexpr int pairsUndonePerCycle = 3, cyclesPerBan = 50, cyclesPerFreshStart = 100;

// Takes back the pairs that were in the way most often, and answers the name of the last.
std::string undoObstacles(std::vector<Pair>& pairs, std::map<std::string, int>& collisions) {
    std::string undone;
    for (int i = 0; i < pairsUndonePerCycle && !collisions.empty(); ++i) {
        // Taking the entry out lets the next turn find the next highest: counts of 5, 2 and 1 go
        // in that order. A name whose pair is already gone uses up a turn without removing
        // anything.
        const std::string name = collisions.extract(std::ranges::max_element(collisions, {}, [](const auto& entry) { return entry.second; })).key();
        if (std::erase_if(pairs, [&](const Pair& pair) { return pair[0]->name == name; })) undone = name;
    }
    return undone;
}

} // namespace

// When nothing more fits, some pairs are taken back and the places that were ruled out get another chance.
SpawnPlaces MemoriesSpawner::runItemSpawningPairs(const SpawnPlaces& places, int count) {
    if (const BValue& repeats = settings_.at("repeat_count"); !repeats.checkType(BValue::NONE)) repeatCount_ = repeats.getInt();
    Candidates candidates, excluded;
    for (const sHOSpawnInfo& place : places)
        if (!std::ranges::count(candidates, place.id(), &sHOSpawnInfo::id)) candidates.push_back(&place);
    std::vector<Pair> pairs;
    std::map<std::string, int> collisions; // by the placed item that was in the way
    Tally tally;

    const auto isFree = [&](const sHOSpawnInfo& place) {
        const auto obstacle = std::ranges::find_if(pairs, [&](const Pair& pair) { return collide(*pair[0], place) || collide(*pair[1], place); });
        // A name is paired only once, and a place refused for that is not counted as a collision.
        if (obstacle == pairs.end()) return std::ranges::none_of(pairs, [&](const Pair& pair) { return pair[0]->name == place.name; });
        ++collisions[(*obstacle)[0]->name];
        ++tally.byCollision;
        return false;
    };
    const auto takeAny = [this](Candidates& free) {
        const auto chosen = free.begin() + random_.generateInt(0, static_cast<int>(free.size()));
        const sHOSpawnInfo* place = *chosen;
        // Taken out at once, so that the second draw cannot give the same place again.
        free.erase(chosen);
        return place;
    };

    while (std::ssize(pairs) < count && !candidates.empty()) {
        if (const sHOSpawnInfo* item = getHOItemFromSpawnPool(candidates, false, static_cast<int>(pairs.size()))) {
            Candidates free;
            // Goes through a copy, because the loop erases from the candidates.
            for (const sHOSpawnInfo* place : Candidates(candidates)) {
                if (place->name != item->name) continue;
                if (isFree(*place)) free.push_back(place);
                else ++tally.rejected, std::erase(candidates, excluded.emplace_back(place));
            }
            // A single free place has no partner. Excluding it leaves no candidate of this name,
            // so the search moves on instead of drawing it again.
            if (free.size() == 1) std::erase(candidates, excluded.emplace_back(free[0]));
            if (free.size() < 2) continue;
            pairs.push_back(free.size() == 2 ? Pair{free[0], free[1]} : Pair{takeAny(free), takeAny(free)});
            tally.wornOut += isWornOut(item->name);
            continue;
        }

        if (tally.cycles >= repeatCount_) break;
        const std::string undone = undoObstacles(pairs, collisions);
        const auto isEvery = [&](int cycles) { return tally.cycles > 0 && tally.cycles % cycles == 0; };
        for (const sHOSpawnInfo* place : std::exchange(excluded, {})) {
            // Places are normally all returned, but in cycles 50, 100 and so on those of the item
            // undone last are dropped for good, so that the search does not keep circling around
            // it.
            if (isEvery(cyclesPerBan) && place->name == undone) engine::trace("Excluded item %s", undone.c_str());
            else candidates.push_back(place);
        }
        // In cycle 100 all pairs go as well, while the bans and the collision counts stay.
        if (isEvery(cyclesPerFreshStart)) pairs.clear();
        ++tally.cycles;
    }

    SpawnPlaces placed;
    SpawnPool::Names drawn;
    for (const Pair& pair : pairs) {
        // Both places of a pair stand next to each other, so three pairs give six places but three
        // drawn names.
        placed.insert(placed.end(), {*pair[0], *pair[1]});
        drawn.push_back(pair[0]->name);
        pool_.onHOObjectSpawned(drawn.back(), static_cast<int>(drawn.size()));
    }
    finishSpawn(drawn, placed.size(), tally);
    return placed;
}
