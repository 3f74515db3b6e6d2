/*
 * Writes the jumps held in storyJumps_ back to JSON files in the writable folder. Each of the two
 * DataManager methods makes its own JumpsWriter, adds one object for each jump it wants and saves
 * the document at the end. unloadStoryJumpsConfig covers all jumps, unloadSwitchChaptersConfig
 * those marked as chapterSwitcher. For these the work is split: storyJump leaves out the start
 * scene and the look of the scenes, and chapterSwitcher writes just these. The values are built
 * with the memory of the writer's document, so they must not outlive the writer.
 */
#include "Classes/Data/DataManager.h"
#include "corvel/value/BJsonHelper.h"
#include "corvel/view/BGDManagerHelper.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"

namespace {

using Json = rapidjson::Value;

// Writes jumps as the files have them, for those who edit these.
class JumpsWriter {
public:
    // A new RapidJSON document is null, and members can be added only to an object.
    JumpsWriter() { document_.SetObject(); }

    Json& root() { return document_; }
    // Takes the value over: RapidJSON values can't be copied, so a named one has to be passed with
    // std::move and is null afterwards. AddMember doesn't look for an existing name, so adding the
    // same name twice writes it twice.
    void add(Json& object, const std::string& name, Json value) { object.AddMember(text(name), value, allocator()); }
    // A failed write is logged and goes no further; the caller gets no result to check.
    void saveJsonDocToFile(const std::string& path) const {
        if (!engine::Files::get().write(BGDManagerHelper::fileTextOf(document_), path))
            engine::logError("[DataManager::saveJsonDocToFile] can't write \"%s\"", path.c_str());
    }

    Json storyJump(const sStoryJumpInfo& jump) {
        Json json(rapidjson::kObjectType);
        if (!jump.chapterSwitcher) add(json, "start_scene", text(jump.startScene));
        if (jump.hidden) add(json, "hide_story_jump_from_list", Json(true));
        // Each scene gets its key, even when changedStates finds nothing to say and gives an empty
        // array.
        add(json, "scenes_states", objectOf(jump.scenesStates, [&](const auto& states) { return changedStates(states, jump.chapterSwitcher); }));
        add(json, "items_inv", texts(jump.items));
        add(json, "characters_states", characters(jump));
        add(json, "generated_story_points_for_next_jumps", texts(jump.ownStoryPoints));
        add(json, "choices_for_next_jumps", arrayOf(jump.ownChoices, [&](const auto& choice) { return choiceOf(choice); }));
        add(json, "completed_scripted_sequence_blocks_for_next_jumps",
            objectOf(jump.ownCompletedBlocks, [&](const auto& blocks) { return texts(blocks); }));
        return json;
    }

    // Unlike changedStates this writes each state in full, plain ones included, but without
    // catchers and saved values.
    Json chapterSwitcher(const sStoryJumpInfo& jump) {
        Json json(rapidjson::kObjectType);
        add(json, "start_scene", text(jump.startScene));
        add(json, "scenes_states", objectOf(jump.scenesStates, [&](const auto& states) {
                return arrayOf(states, [&](const auto& state) { return appearance(state); });
            }));
        return json;
    }

private:
    // One allocator serves all values, because RapidJSON moves them into their parents without
    // copying their memory.
    rapidjson::Document::AllocatorType& allocator() { return document_.GetAllocator(); }
    Json text(const std::string& content) { return BJsonHelper::makeText(content, allocator()); }

    // Keeps the order of the container and calls write once for each element, which must return a
    // new value for the array to take over.
    template <class Elements, class Write> Json arrayOf(const Elements& elements, Write&& write) {
        Json array(rapidjson::kArrayType);
        for (const auto& element : elements) array.PushBack(write(element), allocator());
        return array;
    }
    // The same for maps: the key becomes the member's name, and write sees the value alone.
    template <class Entries, class Write> Json objectOf(const Entries& entries, Write&& write) {
        Json object(rapidjson::kObjectType);
        for (const auto& [name, value] : entries) add(object, name, write(value));
        return object;
    }
    template <class Texts> Json texts(const Texts& contents) {
        return arrayOf(contents, [this](const std::string& content) { return text(content); });
    }
    // Leaves the key out altogether, so that the file shows only what has been set.
    void addUnlessEmpty(Json& object, const std::string& name, const std::string& content) {
        if (!content.empty()) add(object, name, text(content));
    }

    // --- Scenes
    Json appearance(const sSceneStoryJumpState& state) {
        Json json(rapidjson::kObjectType);
        add(json, "mode", text(state.mode));
        add(json, "opened", Json(state.opened));
        add(json, "teleport_arrow_visible", Json(state.teleportArrowVisible));
        // The three keys above are written even at their plain values, while conditions appear
        // only if there are some.
        if (!state.modeConditions.empty())
            add(json, "mode_conditions", arrayOf(state.modeConditions, [this](const auto& condition) { return conditionOf(condition); }));
        return json;
    }

    Json conditionOf(const sSceneModeCondition& condition) {
        Json json(rapidjson::kObjectType);
        if (!condition.acts.empty()) add(json, "acts", texts(condition.acts));
        // A condition with acts alone ends here and has no story_points key; one with neither
        // becomes an empty object.
        if (condition.storyPoints.empty()) return json;
        add(json, "story_points", arrayOf(condition.storyPoints, [this](const auto& points) {
                // The first of the pair enables and the second disables. Either may be empty and
                // is then left out, so a pair with only the first filled writes just
                // enable_story_point.
                Json pair(rapidjson::kObjectType);
                addUnlessEmpty(pair, "enable_story_point", points.first);
                addUnlessEmpty(pair, "disable_story_point", points.second);
                return pair;
            }));
        return json;
    }

    // How chapters make the scenes look stands in the chapters' own file.
    Json changedStates(const std::vector<sSceneStoryJumpState>& states, bool ofChapter) {
        Json array(rapidjson::kArrayType);
        for (const sSceneStoryJumpState& state : states) {
            // A state looks plain when its mode is "DEFAULT", it isn't opened and its teleport
            // arrow is visible. For a chapter this is always false, so only catchers or saved
            // values can bring the state into the file.
            const bool looksChanged = !ofChapter && (state.mode != "DEFAULT" || state.opened || !state.teleportArrowVisible);
            // Plain states are dropped, so the array can be shorter than the list. A plain state
            // with one saved value is kept, and outside chapters it is then written with its whole
            // appearance.
            if (!looksChanged && state.enabledCatchers.empty() && state.savedValues.empty()) continue;
            Json json = ofChapter ? Json(rapidjson::kObjectType) : appearance(state);
            if (!state.enabledCatchers.empty()) add(json, "enabled_catchers", texts(state.enabledCatchers));
            if (!state.savedValues.empty()) add(json, "local_valiables_values", savedValues(state.savedValues));
            array.PushBack(json, allocator());
        }
        return array;
    }

    // The BValue type picks the JSON type, so a number stays a number and a flag stays a flag. A
    // value of another type leaves no key.
    Json savedValues(const ById<BValue>& values) {
        Json json(rapidjson::kObjectType);
        for (const auto& [name, value] : values) {
            if (value.checkType(BValue::STRING)) add(json, name, text(value.getString()));
            if (value.checkType(BValue::INT)) add(json, name, Json(value.getInt()));
            if (value.checkType(BValue::FLOAT)) add(json, name, Json(value.getFloat()));
            if (value.checkType(BValue::BOOL)) add(json, name, Json(value.getBool()));
        }
        return json;
    }

    // --- Characters and choices
    Json characters(const sStoryJumpInfo& jump) {
        Json json(rapidjson::kObjectType);
        for (const auto& [character, state] : jump.charactersStates) {
            Json given(rapidjson::kObjectType);
            addUnlessEmpty(given, "scene_id", state.sceneID);
            addUnlessEmpty(given, "mode_id", state.modeID);
            addUnlessEmpty(given, "state", state.state);
            // A character with none of the three texts is left out. The check needs the finished
            // object, and the move is needed because RapidJSON values can't be copied.
            if (!given.ObjectEmpty()) add(json, character, std::move(given));
        }
        return json;
    }

    Json choiceOf(const sChapterChoicesInfo& choice) {
        Json json(rapidjson::kObjectType);
        add(json, "choices_id", Json(choice.choicesID));
        add(json, "choices_str", text(choice.choicesStr));
        add(json, "A", variantOf(choice.variantA));
        add(json, "B", variantOf(choice.variantB));
        return json;
    }

    // Serves both sides of a choice. The lists are written even when empty, as empty arrays.
    Json variantOf(const sChapterDebugChoiceInfo& variant) {
        Json json(rapidjson::kObjectType);
        add(json, "str", text(variant.label));
        add(json, "next_choices_id", Json(variant.nextChoicesID));
        add(json, "story_points", texts(variant.storyPoints));
        add(json, "items_inv", texts(variant.items));
        return json;
    }

    // Owns the memory of all values made by this writer, including those not yet added to it.
    rapidjson::Document document_;
};

} // namespace

void DataManager::unloadStoryJumpsConfig() const {
    JumpsWriter writer;
    Json jumps(rapidjson::kObjectType);
    for (const auto& [id, jump] : storyJumps_) writer.add(jumps, id, writer.storyJump(jump));
    // Has to follow the loop: the move leaves jumps null, and nothing more could be added to it.
    writer.add(writer.root(), "story_jumps", std::move(jumps));
    writer.saveJsonDocToFile(engine::Files::get().writableFolder() + "story_jumps_config.json");
}

// The jumps stand at the top level here, without a key around them. If no jump is a chapter
// switcher, the file holds an empty object.
void DataManager::unloadSwitchChaptersConfig() const {
    JumpsWriter writer;
    for (const auto& [id, jump] : storyJumps_)
        if (jump.chapterSwitcher) writer.add(writer.root(), id, writer.chapterSwitcher(jump));
    writer.saveJsonDocToFile(engine::Files::get().writableFolder() + "chapters_switchers_config.json");
}
