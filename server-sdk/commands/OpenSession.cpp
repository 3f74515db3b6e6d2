#include "server-sdk/commands/OpenSession.h"

#include "server-sdk/Manager.h"
#include "server-sdk/context/SessionConnection.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"

namespace VXN::Commands {

namespace {

// What a device gives out when its owner has switched the advertising identifier off.
bool IsBlank(const std::string& identifier) {
    return identifier.find_first_not_of("0-") == std::string::npos;
}

} // namespace

std::string OpenSession::GetCustomField(const std::string& key) const {
    const auto found = customFields_.find(key);
    return found == customFields_.end() ? std::string() : found->second;
}

void OpenSession::SetPendingIdentifier(const std::string& key, const std::string& value) {
    if (value.empty())
        pendingIdentifiers_.erase(key);
    else
        pendingIdentifiers_[key] = value;
}

std::string OpenSession::VendorIdentifier() const {
    const std::string identifier = GetUtils()->GetVendorID();
    return identifier.empty() ? GetUtils()->LoadCache("idfv") : identifier;
}

std::string OpenSession::AdvertisingIdentifier() const {
    std::string cached = GetUtils()->LoadCache("idfa");
    if (!cached.empty() && IsBlank(cached)) {
        cached.clear();
        GetUtils()->RemoveCache("idfa");
    }
    const std::string identifier = GetUtils()->GetAdvertiserID();
    if (identifier.empty()) return cached;
    return IsBlank(identifier) ? std::string() : identifier;
}

const Json& OpenSession::BuildData() {
    const Context::Settings& settings = *GetSettings();
    const Utils::Utils& utils = *GetUtils();
    const Utils::UtilsHelper& helper = *utils.GetHelper();
    const Context::SessionConnection* connection = GetSession()->GetSessionConnection();

    const std::string vendor = VendorIdentifier(), advertising = AdvertisingIdentifier();
    if (!vendor.empty()) utils.SaveCache("idfv", vendor);
    if (!advertising.empty()) utils.SaveCache("idfa", advertising);

    data_ = {
        {"dplt", settings.GetPlatform()},
        {"did", settings.GetDeviceIdentifier()},
        {"cv", Manager::Version},
        {"to", Utils::UtilsHelper::GetUTCOffset()},
        {"dto", helper.GetDeviceTimeOffset()},
        {"up", utils.GetUpTime()},
    };
    if (settings.GetGameBuild()) data_["gbld"] = settings.GetGameBuild();

    const std::pair<const char*, std::string> texts[] = {
        {"dmod", settings.GetDeviceModel()},
        {"dos", settings.GetOSVersion()},
        {"glng", settings.GetGameLanguage()},
        {"dlng", settings.GetDeviceLanguage()},
        {"dreg", settings.GetDeviceRegion()},
        {"nidt", settings.GetSablewrightIdentifierToken()},
        {"fbid", settings.GetFacebookIdentifier()},
        {"gid", settings.GetGooglePlayIdentifier()},
        {"cid", settings.GetAmazonCirclesIdentifier()},
        {"hid", settings.GetHuaweiIdentifier()},
        {"idfv", vendor},
        {"idfa", advertising},
        {"bundle_id", utils.GetBundleIdentifier()},
        {"android_id", utils.GetAndroidID()},
        {"nt", settings.GetRemoteNotificationsToken()},
        {"opid", connection ? connection->GetOldPlayerIdentifier() : std::string()},
        {"stor", settings.GetStore()},
    };
    for (const auto& [key, text] : texts)
        if (!text.empty()) data_[key] = text;

    if (!customFields_.empty()) data_["cf"] = std::exchange(customFields_, {});
    for (const auto& [key, value] : std::exchange(pendingIdentifiers_, {})) data_[key] = value;
    return data_;
}

} // namespace VXN::Commands
