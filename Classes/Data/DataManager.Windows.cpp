/*
 * Loads windows, transition effects and the ids of cutscene dialogs from JSON. The tables name the
 * fields, and each loader passes its table and the record to fill to readJson.
 * loadSingleWindowInfo parses its file at once but fills windows_ in a task for the main thread,
 * so the window may not be there yet when it returns. The other two loaders fill their members
 * before they return.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"

#include <memory>

namespace {

using Json = rapidjson::Value;

// Used for each element of "widgets_info". "CLOSE" is the one word listed for common_action.
const JsonFields<sWindowWidgetInfo> widgetFields = {
    {"widget_path", &sWindowWidgetInfo::widgetPath},
    {"name", &sWindowWidgetInfo::name},
    {"press_sound", &sWindowWidgetInfo::pressSound},
    {"release_sound", &sWindowWidgetInfo::releaseSound},
    {"common_action", jsonEnum(&sWindowWidgetInfo::commonAction, {{"CLOSE", WWA_CLOSE}})},
};

// Opening and closing share this list of words, so a type added here works for both.
auto animationType(eWindowAnimationType sWindowInfo::*member) {
    return jsonEnum(member, {{"FADE", WAT_FADE}, {"SCALE", WAT_SCALE}, {"BGD_ANIM", WAT_BGD_ANIM}});
}

// The id is not among the fields: loadSingleWindowInfo needs it earlier, to find the entry, and
// sets it itself.
const JsonFields<sWindowInfo> windowFields = {
    {"core_view_id", &sWindowInfo::coreViewID},
    {"node_path", &sWindowInfo::nodePath},
    {"open_animation", &sWindowInfo::openAnimation},
    {"close_animation", &sWindowInfo::closeAnimation},
    {"open_animation_type", animationType(&sWindowInfo::openAnimationType)},
    {"close_animation_type", animationType(&sWindowInfo::closeAnimationType)},
    {"show_blackout", &sWindowInfo::showBlackout},
    {"blackout_opacity", &sWindowInfo::blackoutOpacity},
    {"open_time", &sWindowInfo::openTime},
    {"close_time", &sWindowInfo::closeTime},
    {"scale", &sWindowInfo::scale},
    {"use_scale", &sWindowInfo::useScale},
    {"params", &sWindowInfo::params},
    {"widgets_info", jsonList(&sWindowInfo::widgets, widgetFields)},
};

using Transition = sTransitionEffectInfo;

// Fields of one element of "switch_value". The two labels have the same keys as those of the
// transition itself but stand a level deeper.
const JsonFields<Transition::sSwitchValue> switchValueFields = {
    {"label_day_of_week", &Transition::sSwitchValue::labelDayOfWeek},
    {"label_times_of_day", &Transition::sSwitchValue::labelTimesOfDay},
};

// Under "type" any string sets the number 1, whatever it says, and other JSON leaves the member
// alone.
const JsonFields<Transition> transitionFields = {
    {"delay_before_animation", &Transition::delayBeforeAnimation},
    {"animation_duration", &Transition::animationDuration},
    {"delay_after_animation", &Transition::delayAfterAnimation},
    {"fade_in_animation", &Transition::fadeInTime},
    {"fade_out_animation", &Transition::fadeOutTime},
    {"label_day_of_week", &Transition::labelDayOfWeek},
    {"label_times_of_day", &Transition::labelTimesOfDay},
    {"time", &Transition::time},
    {"switch_value", jsonList(&Transition::switchValues, switchValueFields)},
    {"increase_value", &Transition::increaseValue},
    {"start_sound", &Transition::startSound},
    {"delay_before_sound", &Transition::delayBeforeSound},
    {"label_time_text", &Transition::labelTimeText},
    {"type", [](const Json& json, Transition& transition) { if (json.IsString()) transition.type = 1; }},
    {"label_act_start", &Transition::labelActStart},
    {"label_act_end", &Transition::labelActEnd},
};

} // namespace

void DataManager::loadSingleWindowInfo(const std::string& path) {
    // Shared, because the task below may run after this method has returned and a RapidJSON
    // document can't be copied into it. The task's own pointer keeps the document alive until
    // then.
    const auto file = std::make_shared<const rapidjson::Document>(readJsonFile(path));
    const char* id = textOf(*file, "id");
    // Checked before the task is handed over, so a file without an id never makes an entry in
    // windows_.
    if (!id) return logMissing("id", *file, path);
    // The loading screen shows a window when the server fails, whatever is being read just then.
    runOnMainThread([this, file, id] {
        // The entry is made inside the task as well: inserting it earlier would change windows_ on
        // the loading thread while the main thread may be reading it.
        sWindowInfo& window = windows_[id];
        window.id = id;
        readJson(*file, window, windowFields);
    });
}

void DataManager::loadTransitionEffectConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    if (!file.IsObject()) return;
    for (const auto& member : file.GetObject()) {
        // Skipped before the lookup, since indexing transitions_ would make an empty effect for
        // the name. The member's name serves as the id, and a name that is read again fills the
        // same entry.
        if (!member.value.IsObject()) continue;
        Transition& transition = transitions_[nameOf(member)];
        transition.id = nameOf(member);
        readJson(member.value, transition, transitionFields);
    }
}

// The whole document is the value, with no key around it. The temporary document lives until the
// call is over.
void DataManager::loadCSDialogsIDs(const std::string& path) { readJson(readJsonFile(path), cutsceneDialogs_); }
