#include "Classes/Data/DataManager.h"
#include "Classes/Data/DataSurroundings.h"
#include "Classes/Data/JsonFields.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

using Json = rapidjson::Value;

BValue savedValueFrom(const Json& json) {
    if (json.IsString()) return json.GetString();
    if (json.IsBool()) return json.GetBool();
    if (json.IsInt()) return json.GetInt();
    if (json.IsDouble() && std::abs(json.GetDouble()) <= std::numeric_limits<float>::max()) return json.GetFloat();
    return {};
}

void readSavedValues(const Json& json, sSceneStoryJumpState& state) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject()) state.savedValues[nameOf(member)] = savedValueFrom(member.value);
}

const JsonFields<std::pair<std::string, std::string>> storyPointsFields = {
    {"enable_story_point", &std::pair<std::string, std::string>::first},
    {"disable_story_point", &std::pair<std::string, std::string>::second},
};

sSceneModeCondition conditionFrom(const Json& json) {
    sSceneModeCondition condition;
    if (const Json* acts = memberOf(json, "acts"); acts && acts->IsArray())
        for (const Json& act : acts->GetArray())
            if (act.IsString()) condition.acts.emplace_back(act.GetString());
    if (const Json* points = memberOf(json, "story_points"); points && points->IsArray())
        for (const Json& pair : points->GetArray())
            if (pair.IsObject()) readJson(pair, condition.storyPoints.emplace_back(), storyPointsFields);
    return condition;
}

void readConditions(const Json& json, sSceneStoryJumpState& state) {
    if (!json.IsArray()) return;
    for (const Json& condition : json.GetArray())
        if (condition.IsObject()) state.modeConditions.push_back(conditionFrom(condition));
}

const JsonFields<sSceneStoryJumpState> stateFields = {
    {"mode", &sSceneStoryJumpState::mode},
    {"opened", &sSceneStoryJumpState::opened},
    {"teleport_arrow_visible", &sSceneStoryJumpState::teleportArrowVisible},
    {"enabled_catchers", &sSceneStoryJumpState::enabledCatchers},
    {"local_valiables_values", readSavedValues},
    {"mode_conditions", readConditions},
};

// Each switcher waits for the one before it, so they have to stand in the order of their chapters.
bool isOpenAt(const std::string& jump, const std::vector<sSceneOpenStateSwitcher>& switchers, const std::vector<std::string>& chapters) {
    bool opened = false;
    auto next = switchers.begin();
    for (const std::string& chapter : chapters) {
        if (next == switchers.end()) break;
        if (next->switcher == chapter) opened = next++->opened;
        if (chapter == jump) break;
    }
    return opened;
}

} // namespace

void DataManager::parseScenesStates(const Json& json, sStoryJumpInfo& jump) const {
    if (!json.IsObject()) return;
    for (const auto& [id, scene] : scenes_) {
        auto& states = jump.scenesStates[id];
        const Json* given = memberOf(json, id);
        if (!given) {
            fillDefaultSceneStateInfo(states.emplace_back(), scene, jump);
        } else if (given->IsArray()) {
            for (const Json& state : given->GetArray()) readJson(state, states.emplace_back(), stateFields);
        } else {
            readJson(*given, states.emplace_back(), stateFields);
        }
    }
}

void DataManager::fillDefaultSceneStateInfo(sSceneStoryJumpState& state, const sSceneInfo& scene, const sStoryJumpInfo& jump) const {
    if (scene.type != ST_LOCATION) return;
    state.defaultFilled = true;
    if (jump.openAllScenes) {
        state.opened = true;
    } else if (const auto* switchers = findById(openedStateSwitchers_, scene.id)) {
        state.opened = state.teleportArrowVisible = isOpenAt(jump.id, *switchers, chapters_);
    }
}

bool DataManager::isStoryPointReached(const std::string& point) const { return !point.empty() && surroundings_->isStoryPointReached(point); }

const sSceneStoryJumpState* DataManager::getActualStateForScene(const std::vector<sSceneStoryJumpState>& states) const {
    const std::string act = surroundings_->currentMemoryAct();
    bool actsMatched = false; // by the last condition that held, also one of an earlier state

    const auto isBetween = [this](const std::pair<std::string, std::string>& points) {
        return (points.first.empty() || isStoryPointReached(points.first)) && !isStoryPointReached(points.second);
    };
    const auto holds = [&](const sSceneModeCondition& condition) {
        if (condition.acts.empty() && actsMatched) return true;
        if (!condition.storyPoints.empty()) return std::ranges::any_of(condition.storyPoints, isBetween);
        return condition.acts.empty() || std::ranges::find(condition.acts, act) != condition.acts.end();
    };

    const sSceneStoryJumpState *fallback = nullptr, *actual = nullptr;
    for (const sSceneStoryJumpState& state : states) {
        if (state.modeConditions.empty() && !actual) fallback = &state;
        for (const sSceneModeCondition& condition : state.modeConditions) {
            if (!holds(condition)) continue;
            actual = &state;
            actsMatched = !condition.acts.empty();
        }
    }
    return actual ? actual : fallback;
}
