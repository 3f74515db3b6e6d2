#include "server-sdk/context/DLC.h"

#include "server-sdk/Manager.h"
#include "server-sdk/ManagerListener.h"
#include "server-sdk/context/DLCFile.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/formats/Text.h"

namespace VXN::Context {

namespace {

// Another version of the game has other packs.
std::string CacheKey(const Settings& settings) {
    return "VXN::DLC::DLC::" + settings.GetGameVersion();
}

} // namespace

DLC::DLC() = default;
DLC::~DLC() = default;

void DLC::Init() {
    const std::string cached = GetUtils()->LoadCache(CacheKey(*GetSettings()));
    if (!cached.empty()) ParseDLC(FromText(cached), true);
    GetManager()->GetOnUpdateDispatcher().Register([this](float) { OnUpdate(); });
}

bool DLC::ParseDLC(const Json& list, bool fromCache) {
    const Json& identifier = MemberOf(list, "cid");
    const Json& addresses = MemberOf(list, "href");
    const Json& files = MemberOf(list, "files");
    if (!identifier.is_string() || !addresses.is_array() || !files.is_object()) {
        LogWarning("DLC::ParseDLC Failed('<red>json parse error</>')");
        return false;
    }

    contentIdentifier_ = identifier.get<std::string>();
    baseAddresses_.clear();
    for (const Json& address : addresses)
        if (address.is_string()) baseAddresses_.push_back(address.get<std::string>());

    std::erase_if(files_, [](const auto& file) { return file.second->IsManagedByDlc(); });
    for (const auto& [name, entry] : files.items()) {
        if (!IsInnerPath(name) || !entry.is_object()) {
            LogWarning("DLC::ParseDLC('<red>skipped</>', '%s')", name.c_str());
            continue;
        }
        const auto [place, isNew] = files_.try_emplace(name);
        if (!isNew) continue;
        place->second = std::make_unique<DLCFile>(DLCFile::FromList(this, name, entry));
        if (downloads_.contains(name)) place->second->SetState(DLCFile::State::Downloading);
    }

    GetUtils()->SaveCache(CacheKey(*GetSettings()), ToText(list));
    LogInfo("DLC::ParseDLC('<green>%s</>', '<green>%s</>')", contentIdentifier_.c_str(),
            fromCache ? "FROM_CACHE" : "FROM_SERVER");
    RunOnMainThread([this, fromCache](Object*) { GetManagerListener()->OnDLCUpdate(this, fromCache); });
    return true;
}

DLCFile* DLC::FindFile(const std::string& name) const {
    const auto found = files_.find(name);
    return found == files_.end() ? nullptr : found->second.get();
}

std::string DLC::GetFilesPath() const {
    return GetUtils()->GetPathToRootFolder() + "DLC/";
}

bool DLC::AddStaticFile(std::unique_ptr<DLCFile> file) {
    const std::string name = file->GetName();
    return files_.try_emplace(name, std::move(file)).second;
}

void DLC::SetStaticFile(std::unique_ptr<DLCFile> file) {
    const std::string name = file->GetName();
    files_[name] = std::move(file);
}

void DLC::RemoveStaticFile(const std::string& name) {
    if (!files_.erase(name)) return;
    LogInfo("DLC::RemoveStaticFile left files: %d", static_cast<int>(files_.size()));
}

void DLC::CleanupRemovePendingFiles() {
    std::erase_if(files_, [](const auto& file) { return file.second->GetState() == DLCFile::State::RemovePending; });
}

} // namespace VXN::Context
