/*
 * Loads story jumps and lets each one inherit from those before it in the configured order.
 * loadStoryJumpsConfig first reads the file's jumps into storyJumps_, then walks story_jumps_order
 * and calls handOn for each neighbouring pair. What a jump gives to later ones waits in its own...
 * members; what it has received gathers in storyPointsToAdd, earlierChoices and
 * completedBlocksToApply. The reading has to be finished before the walk, because a jump filled in
 * afterwards would pass nothing to its successors.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace {

using Json = rapidjson::Value;

// --- What a jump consists of

void addTexts(const Json& json, std::set<std::string>& texts) {
    // Adds to the set without emptying it, so repeated reads join up and duplicates merge.
    // Elements that aren't strings are skipped.
    if (!json.IsArray()) return;
    for (const Json& text : json.GetArray())
        if (text.IsString()) texts.insert(text.GetString());
}

// Fills a map from contact to a set of block ids. It is a template because a jump and a choice
// variant both carry such a map.
template <class Record> auto completedBlocks(CompletedBlocks Record::*member) {
    return [member](const Json& json, Record& record) {
        if (!json.IsObject()) return;
        for (const auto& contact : json.GetObject())
            if (contact.value.IsArray()) addTexts(contact.value, (record.*member)[nameOf(contact)]);
    };
}

const JsonFields<sChapterDebugChoiceInfo> variantFields = {
    {"str", &sChapterDebugChoiceInfo::label},
    {"next_choices_id", [](const Json& json, sChapterDebugChoiceInfo& variant) { readWholeNumber(json, variant.nextChoicesID); }},
    {"story_points", &sChapterDebugChoiceInfo::storyPoints},
    {"items_inv", &sChapterDebugChoiceInfo::items},
    {"completed_scripted_sequence_blocks_for_next_jumps", completedBlocks(&sChapterDebugChoiceInfo::completedBlocks)},
};

// Both variants go through the same table, each into its own member of the choice.
const JsonFields<sChapterChoicesInfo> choiceFields = {
    {"A", [](const Json& json, sChapterChoicesInfo& choice) { readJson(json, choice.variantA, variantFields); }},
    {"B", [](const Json& json, sChapterChoicesInfo& choice) { readJson(json, choice.variantB, variantFields); }},
    {"choices_id", [](const Json& json, sChapterChoicesInfo& choice) { readWholeNumber(json, choice.choicesID); }},
    {"choices_str", &sChapterChoicesInfo::choicesStr},
    {"choices_skippable", &sChapterChoicesInfo::choicesSkippable},
    {"auto_restore", &sChapterChoicesInfo::autoRestore},
};

const JsonFields<sCharacterSoryJumpState> characterFields = {
    {"scene_id", &sCharacterSoryJumpState::sceneID},
    {"mode_id", &sCharacterSoryJumpState::modeID},
    {"state", &sCharacterSoryJumpState::state},
};

// Only of characters that were known when the jump was made.
void parseCharactersStatesBlock(const Json& json, sStoryJumpInfo& jump) {
    // Walks the jump's characters, not the file's, so a name the jump doesn't know is passed over.
    // The entries come from pickupStoryJumpInfo, which means characters_ has to be filled before a
    // jump is first picked up.
    for (auto& [character, state] : jump.charactersStates)
        if (const Json* given = memberOf(json, character)) readJson(*given, state, characterFields);
}

const JsonFields<sMidChapterSwitchInfo> midChapterFields = {
    {"world_state", &sMidChapterSwitchInfo::worldState},
    {"trigger", &sMidChapterSwitchInfo::trigger},
    {"scenes_modes", &sMidChapterSwitchInfo::scenesModes},
};

// A switch that isn't an object makes no entry; a name that is already there is read over its old
// entry.
void parseMidChapterSwitches(const Json& json, sStoryJumpInfo& jump) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject())
        if (member.value.IsObject()) readJson(member.value, jump.midChapterSwitches[nameOf(member)], midChapterFields);
}

// The keys that end in "for_next_jumps" fill the own... members, which handOn later moves to the
// next jump.
const JsonFields<sStoryJumpInfo> jumpFields = {
    {"require_dlc_groups", &sStoryJumpInfo::requiredGroups},
    {"background_dlc_groups", &sStoryJumpInfo::backgroundGroups},
    {"obsolete_dlc_groups", &sStoryJumpInfo::obsoleteGroups},
    {"start_scene", &sStoryJumpInfo::startScene},
    {"open_all_scenes", &sStoryJumpInfo::openAllScenes},
    {"game_part", &sStoryJumpInfo::gamePart},
    {"world_state", &sStoryJumpInfo::worldState},
    {"hide_story_jump_from_list", &sStoryJumpInfo::hidden},
    {"items_inv", &sStoryJumpInfo::items},
    {"characters_states", parseCharactersStatesBlock},
    {"generated_story_points_for_next_jumps", [](const Json& json, sStoryJumpInfo& jump) { addTexts(json, jump.ownStoryPoints); }},
    {"choices_for_next_jumps", jsonList(&sStoryJumpInfo::ownChoices, choiceFields)},
    {"completed_scripted_sequence_blocks_for_next_jumps", completedBlocks(&sStoryJumpInfo::ownCompletedBlocks)},
    {"mid_chapter_switches", parseMidChapterSwitches},
};

// --- What a jump hands on to the next

template <class List> void putInFront(List& list, const List& earlier) { list.insert(list.begin(), earlier.begin(), earlier.end()); }

// Joins contact by contact: {a: 1} with {a: 2, b: 3} added gives {a: 1 and 2, b: 3}.
void addBlocks(CompletedBlocks& blocks, const CompletedBlocks& earlier) {
    for (const auto& [contact, ids] : earlier) blocks[contact].insert(ids.begin(), ids.end());
}

// Works as a chain: from already holds what its own predecessor gave it, so in the order first,
// second, third the call from second to third also carries what came from first. This holds only
// if the pairs are handled from front to back.
void handOn(sStoryJumpInfo& from, sStoryJumpInfo& to) {
    // The required groups go first, because the filter below compares with the complete list,
    // inherited groups included.
    putInFront(to.requiredGroups, from.requiredGroups);
    std::vector<std::string> background;
    // A group that the next jump requires is not passed to it as a background one: with x and y in
    // the background of from and y required by to, only x is handed on.
    std::ranges::copy_if(from.backgroundGroups, std::back_inserter(background),
                         [&](const std::string& group) { return std::ranges::find(to.requiredGroups, group) == to.requiredGroups.end(); });
    putInFront(to.backgroundGroups, background);

    to.storyPointsToAdd.insert(from.storyPointsToAdd.begin(), from.storyPointsToAdd.end());
    to.storyPointsToAdd.insert(from.ownStoryPoints.begin(), from.ownStoryPoints.end());
    putInFront(to.earlierChoices, from.earlierChoices);
    // One element for each jump that had choices, added behind the inherited ones. On a list that
    // was empty before, this keeps them from oldest to newest.
    if (!from.ownChoices.empty()) to.earlierChoices.push_back(from.ownChoices);
    addBlocks(to.completedBlocksToApply, from.completedBlocksToApply);
    addBlocks(to.completedBlocksToApply, from.ownCompletedBlocks);

    // Own parts have now moved on and are emptied, so a later call can't hand them on again. The
    // last jump in the order has no successor and keeps its own.
    from.ownStoryPoints.clear();
    from.ownChoices.clear();
    from.ownCompletedBlocks.clear();
}

} // namespace

sStoryJumpInfo& DataManager::pickupStoryJumpInfo(const std::string& id) {
    const auto [entry, isNew] = storyJumps_.try_emplace(id);
    sStoryJumpInfo& jump = entry->second;
    if (!isNew) return jump;
    jump.id = id;
    // Indexing alone makes the empty entry. parseCharactersStatesBlock fills only entries that
    // exist, and a jump that was already there doesn't get new ones.
    for (const auto& [character, info] : characters_) jump.charactersStates[character];
    return jump;
}

void DataManager::parseStoryJumpInfo(const Json& json, sStoryJumpInfo& jump) {
    readJsonInOrder(json, jump, jumpFields);
    // Last: scenes that the file doesn't name depend on whether the jump opens them all.
    if (const Json* states = memberOf(json, "scenes_states")) parseScenesStates(*states, jump);
}

void DataManager::loadStoryJumpsConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    if (const Json* jumps = memberOf(file, "story_jumps"); jumps && jumps->IsObject())
        for (const auto& member : jumps->GetObject()) parseStoryJumpInfo(member.value, pickupStoryJumpInfo(nameOf(member)));

    const Json* order = memberOf(file, "story_jumps_order");
    // Without an order the jumps stay as they were read, and nothing is inherited.
    if (!order || !order->IsArray()) return;
    // Points into storyJumps_ while pickupStoryJumpInfo may insert there, so the container has to
    // be one whose elements stay in place, as those of std::map do.
    sStoryJumpInfo* previous = nullptr;
    std::set<std::string> passed;
    for (const Json& id : order->GetArray()) {
        if (!id.IsString()) continue;
        // A repeated id is left out and previous stays as it was, so the order x, y, x, z hands on
        // from x to y and then from y to z.
        if (!passed.insert(id.GetString()).second) {
            // Going in circles, lists would grow without end.
            engine::logError("[DataManager::loadStoryJumpsConfig] \"%s\": \"%s\" comes twice in the order", path.c_str(), id.GetString());
            continue;
        }
        // An id that has no block in story_jumps gets a bare jump here, which still carries its
        // predecessor's things onward.
        sStoryJumpInfo& jump = pickupStoryJumpInfo(id.GetString());
        if (previous) handOn(*previous, jump);
        previous = &jump;
    }
}
