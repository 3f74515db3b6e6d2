#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Data/DataSurroundings.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/host/Platform.h"
#include "server-sdk/Json.h"

#include <algorithm>
#include <cstdlib>
#include <variant>

namespace {

using dataHelper::ServerJson;

template <class Record> struct Field {
    const char* key;
    std::variant<float Record::*, int Record::*, unsigned Record::*, std::string Record::*> member;
};

const Field<sGameMainInfo> fields[] = {
    {"parallax_bezier_relative_speed", &sGameMainInfo::parallaxBezierRelativeSpeed},
    {"hint_reload_time", &sGameMainInfo::hintReloadTime},
    {"min_hints_amount_to_show_ad", &sGameMainInfo::minHintsAmountToShowAd},
    {"ads_amount_to_receive_hint", &sGameMainInfo::adsAmountToReceiveHint},
    {"scene_curtain_font_size", &sGameMainInfo::sceneCurtainFontSize},
    {"inv_bar_scroll_or_drag_offset_limit_relative", &sGameMainInfo::invBarScrollOrDragOffsetLimitRelative},
    {"inv_bar_scale_cell", &sGameMainInfo::invBarScaleCell},
    {"inv_item_max_fly_duration", &sGameMainInfo::invItemMaxFlyDuration},
    {"cu_appearance_time", &sGameMainInfo::cuAppearanceTime},
    {"cu_fast_close_time", &sGameMainInfo::cuFastCloseTime},
    {"mini_cu_ho_offset_top", &sGameMainInfo::miniCuHoOffsetTop},
    {"mini_cu_ho_offset_bottom", &sGameMainInfo::miniCuHoOffsetBottom},
    {"ho_scene_scaling_speed", &sGameMainInfo::hoSceneScalingSpeed},
    {"fade_teleport_arrow_time", &sGameMainInfo::fadeTeleportArrowTime},
    {"show_teleport_name_time", &sGameMainInfo::showTeleportNameTime},
    {"fade_teleport_name_time", &sGameMainInfo::fadeTeleportNameTime},
    {"hide_teleport_info_time", &sGameMainInfo::hideTeleportInfoTime},
    {"gui_button_hint_activation_fade_in_time", &sGameMainInfo::guiButtonHintActivationFadeInTime},
    {"gui_button_hint_activation_fade_out_time", &sGameMainInfo::guiButtonHintActivationFadeOutTime},
    {"gui_button_hint_activation_show_time", &sGameMainInfo::guiButtonHintActivationShowTime},
    {"gui_button_time_booster_fill_opacity", &sGameMainInfo::guiButtonTimeBoosterFillOpacity},
    {"bbt_lc_fade_in_time", &sGameMainInfo::bbtLcFadeInTime},
    {"bbt_lc_fade_out_time", &sGameMainInfo::bbtLcFadeOutTime},
    {"bbt_lc_min_show_time", &sGameMainInfo::bbtLcMinShowTime},
    {"bbt_mg_ho_fade_in_time", &sGameMainInfo::bbtMgHoFadeInTime},
    {"bbt_mg_ho_fade_out_time", &sGameMainInfo::bbtMgHoFadeOutTime},
    {"bbt_mg_ho_min_show_time", &sGameMainInfo::bbtMgHoMinShowTime},
    {"phone_journal_minimal_swipe_distance", &sGameMainInfo::phoneJournalMinimalSwipeDistance},
    {"phone_journal_time_to_use_short_distance", &sGameMainInfo::phoneJournalTimeToUseShortDistance},
    {"phone_journal_gap_between_notes", &sGameMainInfo::phoneJournalGapBetweenNotes},
    {"phone_journal_gap_between_photos", &sGameMainInfo::phoneJournalGapBetweenPhotos},
    {"phone_journal_gap_before_photo", &sGameMainInfo::phoneJournalGapBeforePhoto},
    {"phone_journal_gap_after_header", &sGameMainInfo::phoneJournalGapAfterHeader},
    {"phone_journal_last_gap", &sGameMainInfo::phoneJournalLastGap},
    {"phone_journal_note_left_roffset", &sGameMainInfo::phoneJournalNoteLeftRoffset},
    {"phone_journal_note_separator_roffset_y", &sGameMainInfo::phoneJournalNoteSeparatorRoffsetY},
    {"phone_journal_note_text_height_coef", &sGameMainInfo::phoneJournalNoteTextHeightCoef},
    {"phone_journal_lbl_magic_rcoef", &sGameMainInfo::phoneJournalLblMagicRcoef},
    {"phone_journal_btn_day_clicked_color_coef", &sGameMainInfo::phoneJournalBtnDayClickedColorCoef},
    {"energy_fly_duration", &sGameMainInfo::energyFlyDuration},
    {"energy_fly_delay_min", &sGameMainInfo::energyFlyDelayMin},
    {"energy_fly_delay_max", &sGameMainInfo::energyFlyDelayMax},
    {"energy_fly_easing_factor", &sGameMainInfo::energyFlyEasingFactor},
    {"token_fly_duration", &sGameMainInfo::tokenFlyDuration},
    {"token_fly_easing_factor", &sGameMainInfo::tokenFlyEasingFactor},
    {"token_fly_curvature_factor", &sGameMainInfo::tokenFlyCurvatureFactor},
    {"token_fade_duration", &sGameMainInfo::tokenFadeDuration},
    {"burst_energy_fly_duration", &sGameMainInfo::burstEnergyFlyDuration},
    {"burst_energy_fly_delay_min", &sGameMainInfo::burstEnergyFlyDelayMin},
    {"burst_energy_fly_delay_max", &sGameMainInfo::burstEnergyFlyDelayMax},
    {"burst_energy_fly_easing_factor", &sGameMainInfo::burstEnergyFlyEasingFactor},
    {"ho_freeze_time_for_misclicking", &sGameMainInfo::hoFreezeTimeForMisclicking},
    {"ho_freeze_freezing_time", &sGameMainInfo::hoFreezeFreezingTime},
    {"ho_mem_freeze_freezing_time", &sGameMainInfo::hoMemFreezeFreezingTime},
    {"ho_freeze_max_misclicking_count", &sGameMainInfo::hoFreezeMaxMisclickingCount},
    {"dialog_content_fade_time", &sGameMainInfo::dialogContentFadeTime},
    {"dialog_button_fill_time", &sGameMainInfo::dialogButtonFillTime},
    {"dialog_button_clear_time", &sGameMainInfo::dialogButtonClearTime},
    {"dialog_history_speeches_count", &sGameMainInfo::dialogHistorySpeechesCount},
    {"last_bubble_lock_time", &sGameMainInfo::lastBubbleLockTime},
    {"delay_before_cs_start", &sGameMainInfo::delayBeforeCsStart},
    {"cs_fade_out_duration", &sGameMainInfo::csFadeOutDuration},
    {"end_game_popup_day_interval", &sGameMainInfo::endGamePopupDayInterval},
    {"zuq_last_played_day_interval", &sGameMainInfo::zuqLastPlayedDayInterval},
    {"music_fade_in_type", &sGameMainInfo::musicFadeInType},
    {"music_fade_out_type", &sGameMainInfo::musicFadeOutType},
    {"global_dialogues_delay", &sGameMainInfo::globalDialoguesDelay},
    {"minimal_dialogues_play_time", &sGameMainInfo::minimalDialoguesPlayTime},
    {"letters_read_per_second", &sGameMainInfo::lettersReadPerSecond},
    {"global_comics_frame_delay_after_vo", &sGameMainInfo::globalComicsFrameDelayAfterVo},
    {"global_comics_frame_delay_without_vo", &sGameMainInfo::globalComicsFrameDelayWithoutVo},
    {"global_comics_delay_for_inf_animation", &sGameMainInfo::globalComicsDelayForInfAnimation},
    {"max_comic_length", &sGameMainInfo::maxComicLength},
    {"zuq_egi_download_deeplink", &sGameMainInfo::zuqEgiDownloadDeeplink},
    {"zuq_egi_play_reward_deeplink", &sGameMainInfo::zuqEgiPlayRewardDeeplink},
    {"zuq_egi_play_no_reward_deeplink", &sGameMainInfo::zuqEgiPlayNoRewardDeeplink},
    {"zuq_eb_download_reward_deeplink", &sGameMainInfo::zuqEbDownloadRewardDeeplink},
    {"zuq_eb_claim_deeplink", &sGameMainInfo::zuqEbClaimDeeplink},
    {"privacy_policy_url", &sGameMainInfo::privacyPolicyUrl},
    {"privacy_policy_title_str_id", &sGameMainInfo::privacyPolicyTitleStrId},
    {"privacy_policy_message_str_id", &sGameMainInfo::privacyPolicyMessageStrId},
    {"privacy_policy_link_btn_str_id", &sGameMainInfo::privacyPolicyLinkBtnStrId},
    {"privacy_policy_ok_btn_str_id", &sGameMainInfo::privacyPolicyOkBtnStrId},
    {"forced_update_url_android", &sGameMainInfo::forcedUpdateUrlAndroid},
    {"forced_update_title_str_id", &sGameMainInfo::forcedUpdateTitleStrId},
    {"forced_update_message_str_id", &sGameMainInfo::forcedUpdateMessageStrId},
    {"forced_update_link_btn_str_id", &sGameMainInfo::forcedUpdateLinkBtnStrId},
    {"soft_update_title_str_id", &sGameMainInfo::softUpdateTitleStrId},
    {"soft_update_message_str_id", &sGameMainInfo::softUpdateMessageStrId},
    {"soft_update_link_btn_yes_str_id", &sGameMainInfo::softUpdateLinkBtnYesStrId},
    {"soft_update_link_btn_no_str_id", &sGameMainInfo::softUpdateLinkBtnNoStrId},
    {"soffer_window_delay", &sGameMainInfo::sofferWindowDelay},
    {"main_gui_popups_handle_delay", &sGameMainInfo::mainGuiPopupsHandleDelay},
    {"collectible_particles_move_speed", &sGameMainInfo::collectibleParticlesMoveSpeed},
    {"collectible_particles_min_fly_duration", &sGameMainInfo::collectibleParticlesMinFlyDuration},
    {"collectible_particles_max_fly_duration", &sGameMainInfo::collectibleParticlesMaxFlyDuration},
    {"menu_button_scale_on_take_collectible", &sGameMainInfo::menuButtonScaleOnTakeCollectible},
    {"menu_button_downscale_duration_on_take_collectible", &sGameMainInfo::menuButtonDownscaleDurationOnTakeCollectible},
    {"qv_scroll_view_acceleration_rate", &sGameMainInfo::qvScrollViewAccelerationRate},
    {"qv_scroll_view_max_acceleration", &sGameMainInfo::qvScrollViewMaxAcceleration},
    {"qv_scroll_view_deceleration_time", &sGameMainInfo::qvScrollViewDecelerationTime},
    {"qv_scroll_view_touch_time_threshold", &sGameMainInfo::qvScrollViewTouchTimeThreshold},
    {"ach_badge_delay_for_quest_panel", &sGameMainInfo::achBadgeDelayForQuestPanel},
    {"story_popup_show_delay_for_quest_panel", &sGameMainInfo::storyPopupShowDelayForQuestPanel},
    {"random_animals_spawn_probability", &sGameMainInfo::randomAnimalsSpawnProbability},
    {"random_animals_generator_delay_between_animations", &sGameMainInfo::randomAnimalsGeneratorDelayBetweenAnimations},
    {"random_birds_spawn_probability", &sGameMainInfo::randomBirdsSpawnProbability},
    {"random_birds_spawn_delay", &sGameMainInfo::randomBirdsSpawnDelay},
    {"random_birds_delay_before_anim_min", &sGameMainInfo::randomBirdsDelayBeforeAnimMin},
    {"random_birds_delay_before_anim_max", &sGameMainInfo::randomBirdsDelayBeforeAnimMax},
    {"random_birds_max_cycles_count", &sGameMainInfo::randomBirdsMaxCyclesCount},
    {"qaa_chess_board_default_show_time", &sGameMainInfo::qaaChessBoardDefaultShowTime},
    {"mem_shard_ease_type_scale_in", &sGameMainInfo::memShardEaseTypeScaleIn},
    {"mem_shard_ease_rate_scale_in", &sGameMainInfo::memShardEaseRateScaleIn},
    {"mem_shard_ease_type_scale_out", &sGameMainInfo::memShardEaseTypeScaleOut},
    {"mem_shard_ease_rate_scale_out", &sGameMainInfo::memShardEaseRateScaleOut},
    {"mem_shard_blackout_duration", &sGameMainInfo::memShardBlackoutDuration},
};

const Field<sAdjSettings> adjFields[] = {
    {"adj_token", &sAdjSettings::adjToken},
    {"adj_campaign", &sAdjSettings::adjCampaign},
    {"adj_adgroup", &sAdjSettings::adjAdgroup},
    {"adj_creative_eb", &sAdjSettings::adjCreativeEb},
    {"adj_creative_egi", &sAdjSettings::adjCreativeEgi},
};

const Field<sCrossPromoMericsCampId> campaignFields[] = {
    {"crsprm_camp_eb_download_zuq", &sCrossPromoMericsCampId::crsprmCampEbDownloadZuq},
    {"crsprm_camp_eb_download_qmr", &sCrossPromoMericsCampId::crsprmCampEbDownloadQmr},
    {"crsprm_camp_eb_claim_download", &sCrossPromoMericsCampId::crsprmCampEbClaimDownload},
    {"crsprm_camp_eb_claim_launch", &sCrossPromoMericsCampId::crsprmCampEbClaimLaunch},
    {"crsprm_camp_egi_play", &sCrossPromoMericsCampId::crsprmCampEgiPlay},
    {"crsprm_camp_egi_play_reward", &sCrossPromoMericsCampId::crsprmCampEgiPlayReward},
    {"crsprm_camp_egi_download", &sCrossPromoMericsCampId::crsprmCampEgiDownload},
};

// By the screen: 4:3, 4.3:3, 16:9, and whatever is longer. The last three are parts of the design size.
const struct {
    float sGameMainInfo::*member;
    const char* keys[4];
} ratioFields[] = {
    {&sGameMainInfo::sessionParallaxSensitive,
     {"session_parallax_sensitive_4_3", "session_parallax_sensitive_4_3",
      "session_parallax_sensitive_16_9", "session_parallax_sensitive_19_9"}},
    {&sGameMainInfo::cuAppearanceScaleScene,
     {"cu_appearance_scale_scene_4_3", "cu_appearance_scale_scene_4_3",
      "cu_appearance_scale_scene_16_9", "cu_appearance_scale_scene_19_9"}},
    {&sGameMainInfo::miniCuLcHorizontalOffset,
     {"mini_cu_lc_horizontal_offset_4x3", "mini_cu_lc_horizontal_offset_4_3x3",
      "mini_cu_lc_horizontal_offset_16x9", "mini_cu_lc_horizontal_offset_19x9"}},
    {&sGameMainInfo::miniCuHoHorizontalOffset,
     {"mini_cu_ho_horizontal_offset_4x3", "mini_cu_ho_horizontal_offset_4_3x3",
      "mini_cu_ho_horizontal_offset_16x9", "mini_cu_ho_horizontal_offset_19x9"}},
    {&sGameMainInfo::sceneScrollingSpeed,
     {"scene_scrolling_speed_4_3", "scene_scrolling_speed_4_3",
      "scene_scrolling_speed_16_9", "scene_scrolling_speed_19_9"}},
    {&sGameMainInfo::phoneJournalChangePhotoDistance,
     {"phone_journal_change_photo_distance_4x3", "phone_journal_change_photo_distance_4x3",
      "phone_journal_change_photo_distance_16x9", "phone_journal_change_photo_distance_19x9"}},
    {&sGameMainInfo::phoneJournalChangePhotoShortDistance,
     {"phone_journal_change_photo_short_distance_4x3", "phone_journal_change_photo_short_distance_4x3",
      "phone_journal_change_photo_short_distance_16x9", "phone_journal_change_photo_short_distance_19x9"}},
    {&sGameMainInfo::dialogBoxPosY, {"dialog_box_rpos_y_4_3", "dialog_box_rpos_y_4_3", "dialog_box_rpos_y_16_9", "dialog_box_rpos_y_19_9"}},
    {&sGameMainInfo::hintZoneHorizontalOffset,
     {"hint_zone_horizontal_offset_4x3", "hint_zone_horizontal_offset_4_3x3",
      "hint_zone_horizontal_offset_16x9", "hint_zone_horizontal_offset_19x9"}},
    {&sGameMainInfo::dialogHistoryMinSwipeDistance, {nullptr, nullptr, nullptr, "dialog_history_min_swipe_distance_19x9"}},
};
constexpr const char* dragOffsetKeys[] = {"item_drag_roffsets_4x3", "item_drag_roffsets_4x3", "item_drag_roffsets_16x9", "item_drag_roffsets_19x9"};

constexpr std::pair<std::string_view, eServerType> serverTypes[] = {
    {"LOCALHOST", SRV_LOCALHOST}, {"DEVELOPMENT", SRV_DEVELOPMENT}, {"STAGING", SRV_STAGING}, {"PRODUCTION", SRV_PRODUCTION}};

template <class Record, size_t count> void readFields(const ServerJson& config, Record& record, const Field<Record> (&table)[count]) {
    for (const auto& field : table)
        std::visit([&](auto member) { dataHelper::writeFromJson(config, record.*member, field.key); }, field.member);
}

void readRatioFields(const ServerJson& config, int ratio, sGameMainInfo& info) {
    info.dialogBoxPosY = info.hintZoneHorizontalOffset = info.dialogHistoryMinSwipeDistance = 0;
    if (ratio < 1 || ratio > 6) return;
    const int column = std::min(ratio, 4) - 1;
    for (const auto& field : ratioFields)
        if (field.keys[column]) dataHelper::writeFromJson(config, info.*field.member, field.keys[column]);
    dataHelper::writeVec2FromJson(config, info.itemDragRoffsets, dragOffsetKeys[column]);

    const engine::Size design = BGameManager::getInstance()->getConfiguration()->getGLViewDesignSize();
    info.dialogHistoryMinSwipeDistance *= design.height;
    info.dialogBoxPosY *= design.height;
    info.hintZoneHorizontalOffset *= design.width;
}

} // namespace

void DataManager::parseGameMainConfig(const std::string& path) {
    const auto config = std::make_shared<ServerJson>(VXN::FromText(engine::Files::get().readText(path)));
    if (config->is_discarded()) engine::logError("DataManager::parseGameMainConfig: path %s", path.c_str());
    // The main thread reads these values, and the inventory's, while files load.
    runOnMainThread([this, config] { applyGameMainConfig(*config); });
}

void DataManager::applyGameMainConfig(const ServerJson& config) {
    if (!config.is_discarded()) {
        parseServersInfo(VXN::MemberOf(config, "server_settings"), mainInfo_);
        dataHelper::VXNJsonToBValue(VXN::MemberOf(config, "other_info"), mainInfo_.otherInfo);
        readRatioFields(config, surroundings_->nearestScreenRatio(), mainInfo_);
        readFields(config, mainInfo_, fields);
        readFields(config, mainInfo_.adjSettings, adjFields);
        readFields(config, mainInfo_.crossPromoCampIds, campaignFields);
        for (int type = ZDT_EGI_DOWNLOAD; type <= ZDT_EB_CLAIM; ++type)
            engine::platform::allowAppOf(getZUQDeeplink(static_cast<eZUQDeeplinkType>(type)));
        // The store may be an app too.
        for (const std::string& link : {mainInfo_.forcedUpdateUrlAndroid, getMainConfigValueByID("rate_us_android_link").getString()})
            engine::platform::allowAppOf(link);
    }
    applyTempoParamsResponce();
}

// --- Servers

void DataManager::parseServersInfo(const ServerJson& settings, sGameMainInfo& info) {
    if (const ServerJson& servers = VXN::MemberOf(settings, "servers_infos"); servers.is_object()) {
        for (const auto& [name, entry] : servers.items()) {
            const eServerType type = getServerTypeFromString(name);
            sServerInfo& server = info.servers[type];
            server.secure = VXN::BoolOf(entry, "secure", type != SRV_LOCALHOST);
            server.domain = VXN::TextOf(entry, "domain", server.domain);
            server.port = VXN::NumberOf(entry, "port", server.port);
        }
    }
    if (const ServerJson& chosen = VXN::MemberOf(settings, "server_to_connect"); chosen.is_string())
        info.serverToConnect = getServerTypeFromString(chosen.get_ref<const std::string&>());
}

eServerType DataManager::getServerTypeFromString(std::string_view name) {
    const auto found = std::ranges::find(serverTypes, name, &std::pair<std::string_view, eServerType>::first);
    return found == std::end(serverTypes) ? SRV_OTHER : found->second;
}

std::string DataManager::getServerStrFromEnum(eServerType type) {
    const auto found = std::ranges::find(serverTypes, type, &std::pair<std::string_view, eServerType>::second);
    return found == std::end(serverTypes) ? "LOCAL" : std::string(found->first);
}

// --- What the server adds

void DataManager::parseTempoParamsResponce(const BValue& response) {
    if (const BValue& params = response.at("tparams"); params.isStringMap()) surroundings_->applyTempoParams(params.getValueMap());
}

void DataManager::applyTempoParamsResponce() {
    parseTempoParamsResponce(tempoParamsCache_);
    tempoParamsCache_.clear();
}

void DataManager::parseAutoPlayInfo(const ServerJson& info) {
    mainInfo_.autoPlayPopupEnabled = VXN::BoolOf(info, "enable_popup", mainInfo_.autoPlayPopupEnabled);
    if (const ServerJson& comics = VXN::MemberOf(info, "enable_comics"); comics.is_boolean()) {
        mainInfo_.autoPlayComicsDefault = comics.get<bool>();
        comicsAutoPlayEnabled_ = surroundings_->loadAutoPlayComicsEnable(mainInfo_.autoPlayComicsDefault);
    }
    if (const ServerJson& dialogues = VXN::MemberOf(info, "enable_dialogues"); dialogues.is_boolean()) {
        mainInfo_.autoPlayDialoguesDefault = dialogues.get<bool>();
        dialogAutoPlayEnabled_ = surroundings_->loadAutoPlayDialogEnable(mainInfo_.autoPlayDialoguesDefault);
    }
}

// An object of names by number, or a list.
void DataManager::parseVXNOffersNames(const ServerJson& names) {
    if (!names.is_structured()) return;
    for (const auto& [number, name] : names.items())
        if (name.is_string()) offerNames_[std::atoi(number.c_str())] = name.get_ref<const std::string&>();
}

std::string DataManager::getVXNOfferName(int index) const {
    const auto found = offerNames_.find(index);
    return found == offerNames_.end() ? std::string() : found->second;
}
