#include "Classes/Resources/Packs/DlcGroupsManager.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Server/ServerCommunicator.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"

#include <rapidjson/document.h>

namespace {

std::string languagePrefix() {
    const BStringManager* strings = BGameManager::getInstance()->getStringManager();
    return BStringManager::getLanguageCodeFromLanguageType(strings ? strings->getLanguageType() : LanguageType::ENGLISH) + '.';
}

DlcGroupsManager::sDLCFileInfo readPackFile(const rapidjson::Value& json, const std::string& resolutionPrefix) {
    const struct {
        const char* key;
        eDLCFileNameKind kind;
        std::string prefix;
    } names[] = {
        {"simple_file_name", eDLCFileNameKind::SIMPLE, ""},
        {"resolution_file_name", eDLCFileNameKind::RESOLUTION, resolutionPrefix},
        {"platform_file_name", eDLCFileNameKind::PLATFORM, "android_"},
        {"lang_file_name", eDLCFileNameKind::LANGUAGE, languagePrefix()},
    };
    DlcGroupsManager::sDLCFileInfo file;
    for (const auto& member : json.GetObject()) {
        if (!member.value.IsString()) continue;
        const std::string key = nameOf(member), text = BJsonHelper::getText(member.value);
        if (key == "type") file.type = DlcGroupsManager::getDLCFileTypeFromString(text);
        for (const auto& name : names) {
            if (key != name.key) continue;
            file.name = name.prefix + text;
            file.nameKind = name.kind;
        }
    }
    return file;
}

} // namespace

eDLCFileType DlcGroupsManager::getDLCFileTypeFromString(std::string_view text) {
    constexpr std::pair<std::string_view, eDLCFileType> types[] = {
        {"LOADED_STORY_RESOURCES_ARCHIVE", DFT_LOADED_STORY_RESOURCES_ARCHIVE},
        {"LOADED_LANGUAGE_RESOURCES_ARCHIVE", DFT_LOADED_LANGUAGE_RESOURCES_ARCHIVE},
        {"LOADED_BALANCE_ARCHIVE", DFT_LOADED_BALANCE_ARCHIVE},
        {"LOADED_ARCHIVE_FOR_UNPACK", DFT_LOADED_ARCHIVE_FOR_UNPACK},
        {"GAME_CONFIG", DFT_GAME_CONFIG},
    };
    for (const auto& [name, type] : types)
        if (name == text) return type;
    return DFT_NONE;
}

void DlcGroupsManager::loadDLCConfig(const std::string& path) {
    const rapidjson::Document config = readJsonFile(path);
    const rapidjson::Value* groups = memberOf(config, "groups");
    if (!groups || !groups->IsObject()) return;
    const rapidjson::Value* prefixes = memberOf(config, "spec_res_prefixes");
    const char* resolutionPrefix = prefixes ? textOf(*prefixes, GameDirector::getInstance().getSpecRes()) : nullptr;

    for (const auto& member : groups->GetObject()) {
        if (!member.value.IsObject()) continue;
        Group& group = groups_[nameOf(member)] = {.name = nameOf(member)};
        const char* reuse = textOf(member.value, "reuse_type");
        if (reuse && std::string_view(reuse) == "NOT_REUSABLE") group.reuseType = eDLCGroupReuseType::NOT_REUSABLE;

        const rapidjson::Value* files = memberOf(member.value, "files");
        if (!files || !files->IsArray()) continue;
        for (const rapidjson::Value& json : files->GetArray()) {
            if (!json.IsObject()) continue;
            const File file = std::make_shared<sDLCFileInfo>(readPackFile(json, resolutionPrefix ? resolutionPrefix : ""));
            group.files[file->name] = file;
            fileGroups_[file->name] = group.name;
        }
    }
}

void DlcGroupsManager::reloadDLCDataForLanguageFiles() {
    const std::string prefix = languagePrefix();
    for (auto& [groupName, group] : groups_) {
        std::vector<File> renamed;
        std::erase_if(group.files, [&](const auto& entry) {
            const sDLCFileInfo& old = *entry.second;
            if (old.nameKind != eDLCFileNameKind::LANGUAGE) return false;
            // It takes the old one's place among the archives, or files of the same name would go on coming from that.
            renamed.push_back(std::make_shared<sDLCFileInfo>(prefix + old.name.substr(prefix.size()), "", old.type, old.nameKind, eDLCFileState::NOT_LOADED, old.archivePriority));
            return true;
        });
        for (const File& file : renamed) {
            if (server().isDlcFileLoaded(file->name)) file->localPath = server().getDlcFileFullPath(file->name);
            group.files[file->name] = file;
            fileGroups_[file->name] = groupName;
        }
        if (!renamed.empty()) calculateDlcGroupLocalStates(group);
    }
}
