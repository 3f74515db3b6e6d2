#include "Classes/Audio/AudioManager.h"

#include "Classes/Data/ContentFiles.h"
#include "Classes/Data/JsonFields.h"

#include <algorithm>

namespace {

using Json = rapidjson::Value;

template <class Value> void read(const Json& entry, const char* key, Value& value) {
    if (const Json* member = memberOf(entry, key)) readJson(*member, value);
}

// What a kind of sound has beyond the others.
void readMore(const Json& entry, sSoundInfo& info) {}
void readMore(const Json& entry, sCasualSoundInfo& info) { read(entry, "voice_acting", info.voiceActing); }
void readMore(const Json& entry, sSpecialSoundInfo& info) { read(entry, "always_cached", info.alwaysCached); }
void readMore(const Json& entry, sMusicInfo& info) {
    read(entry, "fade_in_type", info.fadeInType);
    read(entry, "fade_out_type", info.fadeOutType);
}

template <class Info> void readEntry(const Json& entry, Info& info) {
    if (entry.IsString()) info.path = entry.GetString();
    if (!entry.IsObject()) return;
    read(entry, "path", info.path);
    read(entry, "start_volume", info.startVolume);
    read(entry, "looped", info.looped);
    read(entry, "delay_before_start", info.delayBeforeStart);
    read(entry, "fade_in_duration", info.fadeInDuration);
    read(entry, "fade_out_duration", info.fadeOutDuration);
    readMore(entry, info);
    info.volume = info.startVolume;
}

template <class Info> void readEntries(const Json& entries, std::map<std::string, Info>& sounds) {
    if (!entries.IsObject()) return;
    for (const auto& entry : entries.GetObject()) readEntry(entry.value, sounds[nameOf(entry)]);
}

template <class Info> void readLooped(const Json& entries, std::map<std::string, Info>& sounds) {
    readEntries(entries, sounds);
    for (auto& [id, info] : sounds) info.looped = true;
}

} // namespace

void AudioManager::loadSoundsResConfigs(const std::string& folder) {
    for (const std::string& path : filesBelow(folder)) loadSingleSoundsResConfig(path);
}

void AudioManager::loadSingleSoundsResConfig(const std::string& path) {
    const rapidjson::Document document = readJsonFile(path);
    if (!document.IsObject()) return;
    for (const auto& section : document.GetObject())
        if (section.value.IsObject()) readSection(nameOf(section), section.value);
}

void AudioManager::readSection(const std::string& name, const Json& section) {
    if (name == "ambients") return readLooped(section, ambients_);
    if (name == "music") return readLooped(section, music_);
    for (const auto& member : section.GetObject()) {
        if (name == "special_groups") readSpecialGroup(nameOf(member), member.value);
        if (name == "casual_groups") readCasualGroup(nameOf(member), member.value);
        if (name != "music_collages" || !member.value.IsObject()) continue;
        BValue parameters;
        BJsonHelper::parseBValueFromJsonValue(member.value, parameters);
        for (const auto& [key, value] : parameters.getValueMap())
            if (!value.checkType(BValue::NONE)) musicCollages_[nameOf(member)][key] = value;
    }
}

void AudioManager::readSpecialGroup(const std::string& name, const Json& group) {
    const eSpecSoundsGroup number = getSpecGroupEnumByStr(name);
    if (number == SSG_HO_MEM_ITEMS) return readMemoriesItems(group);
    readEntries(group, specialSounds_[number]);
}

// Groups of items; each item has several variants, which are paths alone.
void AudioManager::readMemoriesItems(const Json& groups) {
    if (!groups.IsObject()) return;
    for (const auto& group : groups.GetObject()) {
        std::string name = nameOf(group);
        std::ranges::transform(name, name.begin(), [](char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; });
        auto& items = memHoSpecialSounds_[getMemHoSpecGroupEnumByStr(name)];
        if (!group.value.IsObject()) continue;
        for (const auto& item : group.value.GetObject()) {
            Variants& variants = items[nameOf(item)];
            if (!item.value.IsObject()) continue;
            for (const auto& variant : item.value.GetObject())
                variants[nameOf(variant)].path = variant.value.IsString() ? variant.value.GetString() : "";
        }
    }
}

void AudioManager::readCasualGroup(const std::string& name, const Json& group) {
    if (name == "LOADING") return readEntries(group, loadingSounds_);
    const auto cached = cachedCasualGroups_.find(name);
    readEntries(group, cached == cachedCasualGroups_.end() ? uncachedCasualGroups_[name] : cached->second);
}
