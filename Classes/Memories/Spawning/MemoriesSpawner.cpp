/*
 * Chooses the items to find and the decoys of one round from the places its zone offers. The
 * settings are read first, then places in dead zones are dropped, then a preset or a draw gives
 * the items, and last come the decoys, which must keep clear of them. Items are drawn by their
 * weight in the pool, decoys by place without regard to weight, and a drawn place stays only if
 * shares, names and boxes allow it. All these draws share one seeded generator, so another order
 * or number of draws changes the round a seed gives.
 */
#include "Classes/Memories/Spawning/MemoriesSpawner.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Memories/MemoriesManager.h"
#include "engine/core/Trace.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

using engine::trace;

namespace {

int sizeOf(const auto& list) { return static_cast<int>(list.size()); }

// Of the first range [low, high] that holds the number; else of the last.
int indexOfRange(const BValue& ranges, int number) {
    const BValue::Vector all = elementsOf(ranges);
    const auto found = std::ranges::find_if(all, [number](const BValue& range) {
        const BValue::Vector ends = elementsOf(range);
        return ends.size() >= 2 && ends.front().getInt() <= number && number <= ends.back().getInt();
    });
    // With the ranges [1, 5] and [6, 10], 7 gives 1, and so does 12, as a failed search ends at 2
    // and is cut to the last index. A number in a gap goes to the last range too. An empty list
    // gives -1, which elementOf answers with an empty value.
    return std::min(static_cast<int>(found - all.begin()), sizeOf(all) - 1);
}

BValue elementOf(const BValue& list, int index) {
    const BValue::Vector all = elementsOf(list);
    return index >= 0 && index < sizeOf(all) ? all[index] : BValue();
}

} // namespace

MemoriesSpawner::Round MemoriesSpawner::spawnRound(const ZoneLayout& zone) {
    // The shares and the collision tests read these two for the rest of the round, so they must be
    // set before anything is drawn.
    settings_ = memories_.getCurrentItemSpawnerInfo();
    boxFactor_ = settings_.at("bounding_box_coef").getFloat();
    // Must be emptied before removeDeadZoneObjects, which writes the first figures of the new
    // round.
    statistics_.clear();
    memories_.getMemoriesProgress().updateCurrentLevelInfo();

    const BValue& sizes = settings_.at("item_size_range");
    const SpawnPlaces places = removeDeadZoneObjects(zone.getAllPossibleItems(sizes.at("low").getFloat(), sizes.at("high").getFloat()), zone);
    const bool isBlitz = std::ranges::count(memories_.getCurrentHoModifiers(), HOGM_BLITZ) > 0;
    // 12 items and 3 more for a blitz make 15. The pairs mode then asks for 15 / 2 = 7 pairs, and
    // the odd item is dropped.
    const int count = static_cast<int>(settings_.at("items_to_spawn").getFloat() + (isBlitz ? settings_.at("additional_blitz_items").getFloat() : 0));

    Round round{runItemSpawningPresetted(places, zone.getTemplateID())};
    if (round.items.empty()) {
        // Empties the list of items that came again, which the pool reads after the draw to choose
        // the next ones, so it can't come later.
        pool_.beginSpawn();
        const bool inPairs = GameDirector::getInstance().getCurrentHOMode() == HOM_MEM_PAIRS;
        round.items = inPairs ? runItemSpawningPairs(places, count / 2) : runItemSpawning(places, count, false, {});
    }
    // Decoys are tested against the items by name and by box, so the items have to be final by
    // now.
    round.decoys = runItemSpawning(places, countTrashItemsQuantity(zone.getTemplateID()), true, round.items);
    statistics_["trash_spawned"] = sizeOf(round.decoys);
    return round;
}

int MemoriesSpawner::countTrashItemsQuantity(eHOTemplateID id) const {
    const MemoriesProgress& progress = memories_.getMemoriesProgress();
    const int played = progress.getTemplatePlayedTimes(id);
    const BValue row = elementOf(trashTable_.at("trash_item_count"), indexOfRange(trashTable_.at("levels_ranges"), progress.getCurrentLevel()));
    // A zone not played yet takes the first column without a search. If the ranges began at 1, a
    // search for 0 would fail and end in the last column.
    return elementOf(row, played == 0 ? 0 : indexOfRange(trashTable_.at("playthroughs_ranges"), played)).getInt();
}

SpawnPlaces MemoriesSpawner::removeDeadZoneObjects(SpawnPlaces places, const ZoneLayout& zone) {
    const auto& items = pool_.getCurrentSpawnPool();
    const auto hasPlace = [&](const sSpawnPoolItemInfo& item) { return std::ranges::count(places, item.name, &sHOSpawnInfo::name) > 0; };
    // Counts items of the pool that have at least one place, before any place is removed. These
    // two figures are there even when the next check returns early.
    statistics_["searchables"] = static_cast<int>(std::ranges::count_if(items, hasPlace));
    statistics_["weight_all"] = static_cast<int>(std::ranges::count_if(items, [this](const sSpawnPoolItemInfo& item) { return isWornOut(item.name); }));
    // Dead zones are only applied to a full zone, with a template for every quarter. Any other
    // keeps all its places.
    if (zone.getTemplates().size() != std::size(ZoneLayout::quarters)) return places;

    const bool mirrored = memories_.getCurrentSceneOrientation() == 1, square = GuiManager::getUISkinAdaptive() == "SQUARE";
    int lost = 0;
    std::erase_if(places, [&](const sHOSpawnInfo& place) {
        const bool isCovered = zone.isInDeadZone(place, mirrored, square);
        // Counts places, not items, and just those the pool could have asked for: a covered place
        // of some other name is removed without being counted.
        lost += isCovered && pool_.find(place.name);
        return isCovered;
    });
    BValue::Map kept;
    // Every skin gets a list up front, so that a template which lost all its places still shows
    // up, and the next loop has a vector to append to.
    for (const sMemoriesHOTemplateInfo& info : zone.getTemplates()) kept[info.getSkinStr()] = BValue::Vector();
    for (const sHOSpawnInfo& place : places) kept[place.skin].getValueVector().emplace_back(place.id());
    nlohmann::json keptJson;
    dataHelper::BValueToVXNJson(kept, keptJson);
    trace("Memories manager can generate next items in templates: %s", keptJson.dump().c_str());
    statistics_["dead_zone"] = lost;
    statistics_["items_by_templates"] = std::move(kept);
    return places;
}

// --- Drawing

bool MemoriesSpawner::isWornOut(const std::string& name) const { return pool_.find(name) && pool_.find(name)->currentWeight < 2; }

// Not quite even draws, which must stay so, or a seed would bring back another round: the last candidate never comes as trash, and of the
// weights the first item has a share too many, and the last one two too few.
const sHOSpawnInfo* MemoriesSpawner::getHOItemFromSpawnPool(const Candidates& candidates, bool trash, int position) {
    // With 5 candidates this draws from 0 to 3. A single one can still come, since equal bounds
    // give back the lower one.
    if (trash) return candidates.empty() ? nullptr : candidates[random_.generateInt(0, sizeOf(candidates) - 1)];

    const std::string name = drawName(candidates, position);
    Candidates variants;
    std::ranges::copy_if(candidates, std::back_inserter(variants), [&](const sHOSpawnInfo* place) { return place->name == name; });
    // An empty name means that no candidate belongs to the pool. The null ends the caller's loop
    // with fewer items than asked for.
    if (variants.empty()) return trace("NO VARIANTS FOR ITEM %s", name.c_str()), nullptr;
    // The upper bound is never drawn, so all variants have a chance and the index stays in range.
    // A single variant uses up no number of the seed.
    const int index = variants.size() > 1 ? random_.generateInt(0, sizeOf(variants)) : 0;
    if (variants.size() > 1) trace("ITEM VARIANTS {%s}> COUNT: %d", name.c_str(), sizeOf(variants));
    trace("CHOOSEN VARIANT FOR %s: %d, objID: %s", name.c_str(), index, variants[index]->id().c_str());
    return variants[index];
}

// Gives the name of the next item: the front of the repeating queue if this position is meant for
// one, else a draw by weight. The position is the number of items placed so far, so it counts from
// 0.
std::string MemoriesSpawner::drawName(const Candidates& candidates, int position) {
    std::vector<const sSpawnPoolItemInfo*> items;
    int sum = 0;
    // An item enters once, however many places it has. Otherwise items with many variants would
    // gain weight by them.
    for (const sHOSpawnInfo* place : candidates)
        if (const sSpawnPoolItemInfo* item = pool_.find(place->name); item && !std::ranges::count(items, item)) sum += items.emplace_back(item)->currentWeight;

    const bool mayRepeat = presetsDisableLevel_ <= memories_.getMemoriesProgress().getCurrentLevel() && pool_.isRepeatingPosition(position);
    // Names without a candidate left are dropped until one can be used. That one stays at the
    // front: if its place is rejected, the next call tries its other variants, and
    // onHOObjectSpawned takes it off once it is placed.
    for (; mayRepeat && !pool_.getRepeatingItems().empty(); pool_.dropNextRepeatingItem()) {
        const std::string& name = pool_.getRepeatingItems().front();
        if (std::ranges::count(items, pool_.find(name))) return trace("TRY ADD ITEM: %s FROM REPEATING ITEM POOL; Pos: %d", name.c_str(), position), name;
        trace("ERASE ITEM FROM REPEATING POOL: %s", name.c_str());
    }

    // With the weights 3, 2 and 4 the sum is 9 and the draw runs from 0 to 7. The first item takes
    // 0 to 3, the second 4 and 5, the third 6 and 7.
    int rest = random_.generateInt(0, sum - 1);
    for (const sSpawnPoolItemInfo* item : items) {
        if (rest <= item->currentWeight) return trace("TRY ADD ITEM: %s FROM SPAWN POOL; rnd: %d, sum: %d", item->name.c_str(), rest, sum), item->name;
        rest -= item->currentWeight;
    }
    return {};
}

// --- Single items. No template gets more than its share of them, and no size more than its share of that.

SpawnPlaces MemoriesSpawner::runItemSpawning(const SpawnPlaces& places, int count, bool trash, const SpawnPlaces& alreadyPlaced) {
    Candidates candidates;
    for (const sHOSpawnInfo& place : places) candidates.push_back(&place);
    // Draws pick by index, so the order has to come from the ids and not from the way the layout
    // lists its places.
    std::ranges::stable_sort(candidates, {}, &sHOSpawnInfo::id);
    if (!trash) trace("BEGINNING OF ITEM SEED TEST");
    trace("ITEMS COUNT: %d", count);

    // Rounded up: a share of 0.25 of 14 items is 3.5 and allows 4 in a template. A class share of
    // 0.5 then allows 2 of those 4.
    const auto shareOf = [](const BValue& share, int whole) { return static_cast<int>(std::ceil(share.getFloat() * static_cast<float>(whole))); };
    const int templateMax = shareOf(settings_.at("spawn_in_one_template_max"), count);
    const auto classMax = [&](const std::string& sizeClass) {
        const BValue& own = settings_.at("spawn_coefs").at(sizeClass);
        return std::max(shareOf(own.checkType(BValue::NONE) ? settings_.at("one_type_item_spawn") : own, templateMax), 1);
    };

    SpawnPlaces placed;
    Tally tally;
    // The shares count only what this call has placed, so decoys have their own. Names and boxes
    // are also compared with what was placed before. One item can count as both byTemplate and
    // bySize, and one turned down for its name raises only the total.
    const auto fits = [&](const sHOSpawnInfo& item) {
        const auto anyOther = [&](const auto& test) { return std::ranges::any_of(placed, test) || std::ranges::any_of(alreadyPlaced, test); };
        const auto isAlike = [&](const sHOSpawnInfo& other) { return other.skin == item.skin && other.sizeClass == item.sizeClass; };
        const bool templateFull = std::ranges::count(placed, item.skin, &sHOSpawnInfo::skin) >= templateMax;
        const bool classFull = std::ranges::count_if(placed, isAlike) >= classMax(item.sizeClass);
        tally.byTemplate += templateFull;
        tally.bySize += classFull;
        if (templateFull || classFull || anyOther([&](const sHOSpawnInfo& other) { return other.name == item.name; })) return false;
        const bool collides = anyOther([&](const sHOSpawnInfo& other) {
            if (!collide(other, item)) return false;
            trace("ITEM COLLIDED: %s AND %s", other.id().c_str(), item.id().c_str());
            return true;
        });
        tally.byCollision += collides;
        return !collides;
    };

    SpawnPool::Names drawn;
    while (sizeOf(placed) < count) {
        const sHOSpawnInfo* item = getHOItemFromSpawnPool(candidates, trash, sizeOf(placed));
        if (!item) break;
        // Each pass removes the drawn place, kept or not, so the loop must end. A rejected place
        // needs no second try, as shares only fill up and placed boxes stay. The item itself lives
        // on in the caller's list.
        std::erase_if(candidates, [&](const sHOSpawnInfo* place) { return place->id() == item->id(); });
        if (!fits(*item)) {
            ++tally.rejected;
            continue;
        }
        trace("SUCCESSFULLY SPAWNED ITEM: %s", item->id().c_str());
        placed.push_back(*item);
        if (trash) continue;
        // Has to be asked before the pool hears of the item, because onHOObjectSpawned lowers the
        // weight this looks at.
        tally.wornOut += isWornOut(item->name);
        // The item is already in the list here, so this position counts from 1, while the one
        // given to the draw counted from 0.
        pool_.onHOObjectSpawned(drawn.emplace_back(item->name), sizeOf(placed));
    }
    if (!trash) finishSpawn(drawn, placed.size(), tally);
    return placed;
}

void MemoriesSpawner::finishSpawn(const SpawnPool::Names& drawn, size_t placed, const Tally& tally) {
    const SpawnPool::Names& repeated = pool_.getSpawnedRepeatingItems();
    statistics_.merge(BValue::Map{{"spawned_items", static_cast<int>(placed)},
                                  {"repeated_items", BValue::Vector(repeated.begin(), repeated.end())},
                                  {"filters_all", tally.rejected},
                                  {"filter_zone", tally.byTemplate},
                                  {"filter_size", tally.bySize},
                                  {"filter_collision", tally.byCollision},
                                  {"weight_spawned", tally.wornOut},
                                  {"cycles", tally.cycles}});
    // Comes after the last single report: the pool now lets the items that weren't drawn recover,
    // chooses those to repeat next time and saves both.
    pool_.onHOObjectsSpawned(drawn, memories_.getMemoriesProgress().getRepeatingItemsCount());
}
