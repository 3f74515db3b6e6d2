/*
 * Loads the configuration of the chapters: their names, the default modes of world states, the
 * switchers of scenes, the game parts and the jumps between chapters. One method reads the file
 * and hands its sections on in a fixed order, since the jumps build on what the earlier sections
 * have stored. A section that is missing is skipped.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"

namespace {

using Json = rapidjson::Value;

// Keeps a wrong number in the file from filling the memory with names.
constexpr int mostChapters = 10000;

const JsonFields<sSceneOpenStateSwitcher> switcherFields = {
    {"switcher", &sSceneOpenStateSwitcher::switcher},
    {"opened", &sSceneOpenStateSwitcher::opened},
};

const JsonFields<sGamePartInfo> gamePartFields = {
    {"start_chapter", &sGamePartInfo::startChapter},
    {"story_collections_packs_order", &sGamePartInfo::storyCollectionsPacksOrder},
    {"memories_collections_packs_order", &sGamePartInfo::memoriesCollectionsPacksOrder},
    {"notify_on_pack_collected", &sGamePartInfo::notifyOnPackCollected},
};

} // namespace

void DataManager::parseChaptersSwitchersConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    int count = 0;
    if (const Json* given = memberOf(file, "chapters_count")) readWholeNumber(*given, count);
    // A count of 3 gives CH1, CH2 and CH3. Zero, a negative count or one above the limit leaves
    // the earlier list in place.
    if (count > 0 && count <= mostChapters) {
        chapters_.clear();
        for (int chapter = 1; chapter <= count; ++chapter) chapters_.push_back("CH" + std::to_string(chapter));
    }
    if (const Json* states = memberOf(file, "world_states")) parseWorldStatesInfo(*states);
    if (const Json* switchers = memberOf(file, "opened_state_switchers")) parseScenesOpenedStatesSwitchersInfo(*switchers);
    if (const Json* parts = memberOf(file, "game_parts_switchers"); parts && parts->IsObject()) {
        for (const auto& member : parts->GetObject()) {
            // Makes the part if it is new; a part met before is filled further in the same record.
            sGamePartInfo& part = gameParts_[nameOf(member)];
            part.id = nameOf(member);
            readJson(member.value, part, gamePartFields);
        }
    }
    // Last: how a chapter leaves the scenes depends on the chapters and on the switchers above.
    if (const Json* chapters = memberOf(file, "chapters_switchers"); chapters && chapters->IsObject()) {
        for (const auto& member : chapters->GetObject()) {
            sStoryJumpInfo& jump = pickupStoryJumpInfo(nameOf(member));
            // Marks a jump from this section as one that switches the chapter.
            jump.chapterSwitcher = true;
            parseStoryJumpInfo(member.value, jump);
        }
    }
}

// Every state given as an object gets an entry, even without a list of modes; states of another
// kind get none.
void DataManager::parseWorldStatesInfo(const Json& json) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject()) {
        if (!member.value.IsObject()) continue;
        std::vector<std::string>& modes = worldStates_[nameOf(member)].defaultModes;
        const Json* given = memberOf(member.value, "default_modes");
        if (!given || !given->IsArray()) continue;
        readJson(*given, modes);
        // DEFAULT follows the modes of the file, so ["NIGHT"] puts NIGHT before DEFAULT. A state
        // without a list returns to the loop earlier and doesn't get it.
        modes.emplace_back("DEFAULT");
    }
}

void DataManager::parseScenesOpenedStatesSwitchersInfo(const Json& json) {
    if (!json.IsObject()) return;
    // The kind is checked before the lookup, because indexing the map would make an empty entry
    // for a scene without a list.
    for (const auto& scene : json.GetObject())
        if (scene.value.IsArray()) readJson(scene.value, openedStateSwitchers_[nameOf(scene)], switcherFields);
}
