#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"
#include "engine/core/Log.h"

#include <cstdint>
#include <optional>

namespace {

using Json = rapidjson::Value;

const JsonFields<sJournalNotePhotoInfo> photoFields = {
    {"photo_id", &sJournalNotePhotoInfo::photoID},
    {"white_bar_str_id", &sJournalNotePhotoInfo::whiteBarStrID},
    {"scale", &sJournalNotePhotoInfo::scale},
    {"relative_x_pos", &sJournalNotePhotoInfo::relativeXPos},
};

const JsonFields<sJournalNoteContentUnitInfo> contentFields = {
    {"text_str_id", &sJournalNoteContentUnitInfo::textStrID},
    {"photos", jsonList(&sJournalNoteContentUnitInfo::photos, photoFields)},
};

const JsonFields<sJournalNoteInfo> noteFields = {
    {"note_id", &sJournalNoteInfo::noteID},
    {"start_condition_story_point", &sJournalNoteInfo::startStoryPoint},
    {"header_str_id", &sJournalNoteInfo::headerStrID},
    {"content", jsonList(&sJournalNoteInfo::content, contentFields)},
};

const JsonFields<sJournalDayInfo> dayFields = {
    {"day_name_str_id", &sJournalDayInfo::nameStrID},
    {"day_name_short_str_id", &sJournalDayInfo::shortNameStrID},
    {"notes", jsonList(&sJournalDayInfo::notes, noteFields)},
};

// Three numbers up to 255.
auto color(engine::Color4F sPhoneMapParams::*member) {
    return [member](const Json& json, sPhoneMapParams& map) {
        if (!json.IsString()) return;
        const engine::Color3 bytes = valueFrom(json).getColor3B();
        map.*member = {static_cast<float>(bytes.r) / 255, static_cast<float>(bytes.g) / 255, static_cast<float>(bytes.b) / 255, 1};
    };
}

const JsonFields<sPhoneMapParams> mapFields = {
    {"map_scale_min", &sPhoneMapParams::mapScaleMin},
    {"map_scale_min_after_haven_unlock", &sPhoneMapParams::mapScaleMinAfterHavenUnlock},
    {"map_scale_default", &sPhoneMapParams::mapScaleDefault},
    {"location_background_RGB", color(&sPhoneMapParams::locationBackground)},
    {"location_background_RGB_location_locked", color(&sPhoneMapParams::lockedLocationBackground)},
    {"location_background_RGB_player_in_location", color(&sPhoneMapParams::playersLocationBackground)},
    {"location_locksprite_RGB", color(&sPhoneMapParams::lockSprite)},
    {"unselected_map_level_color_RGB_modifier", [](const Json& json, sPhoneMapParams& map) {
         if (json.IsString()) map.unselectedLevelModifier = valueFrom(json).getColor4F();
     }},
    {"delay_before_buttons_animation_start", &sPhoneMapParams::delayBeforeButtonsAnimationStart},
    {"buttons_animation_duration", &sPhoneMapParams::buttonsAnimationDuration},
    {"scroll_start_offset_relative_limit", &sPhoneMapParams::scrollStartOffsetRelativeLimit},
};

const JsonFields<sPhoneCameraParams> cameraFields = {
    {"shutter_response_time", &sPhoneCameraParams::shutterResponseTime},
    {"background_move_time", &sPhoneCameraParams::backgroundMoveTime},
    {"next_photo_fly_delay", &sPhoneCameraParams::nextPhotoFlyDelay},
    {"photo_fly_time", &sPhoneCameraParams::photoFlyTime},
};

const JsonFields<sPhoneCameraCatcherInfo> catcherFields = {
    {"catcher_name", &sPhoneCameraCatcherInfo::catcherName},
    {"received_photo_id", &sPhoneCameraCatcherInfo::receivedPhotoID},
    {"blur_tpl_node_name", &sPhoneCameraCatcherInfo::blurTemplateNodeName},
};

const JsonFields<sPhoneCameraTemplateInfo> templateFields = {
    {"type", jsonEnum(&sPhoneCameraTemplateInfo::type, {{"BLUR_LAYER", PCTT_BLUR_LAYER}, {"SELECT_RECT", PCTT_SELECT_RECT}})},
    {"received_photo_id", &sPhoneCameraTemplateInfo::receivedPhotoID},
    {"container_node_name", &sPhoneCameraTemplateInfo::containerNodeName},
    {"not_use_smooth_shader_node_name", &sPhoneCameraTemplateInfo::notSmoothNodeName},
    {"rects_info", jsonList(&sPhoneCameraTemplateInfo::catchers, catcherFields)},
};

std::optional<uint32_t> dayNumberOf(const Json& file) {
    const Json* number = memberOf(file, "day_number");
    if (!number || !number->IsNumber() || number->GetDouble() < 0 || number->GetDouble() > UINT32_MAX) return std::nullopt;
    return static_cast<uint32_t>(number->GetDouble());
}

} // namespace

void DataManager::loadSingleDayJournalNotesInfo(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const auto number = dayNumberOf(file);
    if (!number) return logMissing("day_number", file, path);
    sJournalDayInfo& day = journal_[*number];
    day.dayNumber = *number;
    readJson(file, day, dayFields);
}

void DataManager::loadPhoneMapConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    if (const Json* params = memberOf(file, "phone_map_params")) readJson(*params, phoneMap_, mapFields);
}

void DataManager::loadPhoneCameraTemplates(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    if (file.IsNull()) return engine::logError("DataManager::loadPhoneCameraTemplates: path %s", path.c_str());
    if (const Json* params = memberOf(file, "params")) readJson(*params, phoneCamera_, cameraFields);
    const Json* templates = memberOf(file, "templates");
    if (!templates || !templates->IsArray()) return;
    for (const Json& entry : templates->GetArray()) {
        const char* id = textOf(entry, "id");
        if (!id) continue;
        sPhoneCameraTemplateInfo& info = cameraTemplates_[id];
        info.id = id;
        if (const Json* content = memberOf(entry, "content")) readJson(*content, info, templateFields);
    }
}
