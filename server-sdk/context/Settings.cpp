#include "server-sdk/context/Settings.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/context/Blob.h"
#include "server-sdk/context/SaveFlag.h"
#include "server-sdk/device/Seal.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/formats/Text.h"
#include "server-sdk/requests/Codec.h"
#include "server-sdk/requests/RequestSender.h"

#include <algorithm>
#include <cctype>

namespace VXN::Context {

namespace {

constexpr const char* ShortNames[] = {"PID", "DID", "FBID", "AID", "APID", "GID", "CID", "HID", "SBID"};
constexpr const char* TokenKey = "VXN::ID::SBIDT";
constexpr const char* NickKey = "VXN::NICK";
constexpr const char* PendingNickKey = "nickChangePending";
constexpr const char* PushTokenKey = "VXN::TOKEN";
constexpr const char* ClientOptionsKey = "VXN::CO";
constexpr const char* SandboxKey = "VXN::SANDBOX";

std::uint8_t OptionByte(const Json& options, size_t index) {
    return options.is_array() && index < options.size() ? ToNumber<std::uint8_t>(options[index]) : std::uint8_t(0);
}

const char* Name(bool value) {
    return value ? "true" : "false";
}

} // namespace

// A service that knows the player by an identifier of its own.
struct Settings::Service {
    Identifier kind;
    const char* name;
    const char* title;
    const char* cacheKey;
    const char* pendingKey; // told to the server when the session opens again; null for the device
    std::string Settings::*value;
};

const Settings::Service Settings::Services[5] = {
    {Identifier::FBID, "Facebook", "Facebook", "VXN::ID::FB", "fbid", &Settings::facebookIdentifier_},
    {Identifier::DID, "Device", "Device", "VXN::ID::DID", nullptr, &Settings::deviceIdentifier_},
    {Identifier::GID, "GooglePlay", "Google Play", "VXN::ID::GC", "gid", &Settings::googlePlayIdentifier_},
    {Identifier::CID, "AmazonCircles", "Amazon Circles", "VXN::ID::AC", "cid", &Settings::amazonCirclesIdentifier_},
    {Identifier::HID, "Huawei", "Huawei", "VXN::ID::HU", "hid", &Settings::huaweiIdentifier_},
};

Settings::Settings() = default;
Settings::~Settings() = default;

void Settings::Init() {
    const Utils::Utils& utils = *GetUtils();
    initialized_ = true;
    sandbox_ = utils.LoadCache(SandboxKey) == "T";
    codecs_["msgpack"] = std::make_unique<Utils::MessagePackCodec>(this);
    defaultCodec_ = std::make_unique<Utils::JsonCodec>(this);

    const auto logCached = [this](const char* title, const std::string& value) {
        LogInfo("Settings::Init %s('<yellow>%s</>', 'loaded from cache')", title, value.c_str());
    };
    for (const Service& service : Services) LoadIdentifier(service);
    if (deviceIdentifier_.empty()) {
        deviceIdentifier_ = utils.GetDeviceIdentifier();
        if (!deviceIdentifier_.empty()) SetConnectedTo(Identifier::DID, true);
    }
    if (sablewrightIdentifierToken_.empty()) {
        sablewrightIdentifierToken_ = Utils::Unseal(utils, utils.LoadCache(TokenKey));
        sablewrightIdentifier_ = ValidateSablewrightIdentifierToken(sablewrightIdentifierToken_);
        if (!sablewrightIdentifierToken_.empty()) {
            SetConnectedTo(Identifier::SBID, true);
            logCached("Sablewright ID", sablewrightIdentifier_);
        }
    }
    if (nick_.empty()) {
        nick_ = utils.LoadCache(NickKey);
        if (!nick_.empty()) logCached("Nick", nick_);
    }
    if (clientOptions_.empty()) {
        const std::string text = utils.LoadCache(ClientOptionsKey);
        if (const Json cached = FromText(text); !cached.is_discarded()) {
            clientOptions_ = cached;
            logCached("ClientOptions", text);
        }
        transportOptions_ = OptionByte(clientOptions_, 0);
    }
    if (pushToken_.empty()) {
        pushToken_ = utils.LoadCache(PushTokenKey);
        if (!pushToken_.empty()) logCached("Push notification token", "***");
    }

    if (gameVersion_.empty()) gameVersion_ = utils.GetVersion();
    if (!gameBuild_) gameBuild_ = static_cast<std::uint32_t>(utils.GetBuild());
    if (deviceModel_.empty()) deviceModel_ = utils.GetDeviceModel();
    if (osVersion_.empty()) osVersion_ = utils.GetOSVersion();
    if (deviceRegion_.empty()) deviceRegion_ = utils.GetDeviceRegion();
    if (deviceLanguage_.empty()) deviceLanguage_ = utils.GetDeviceLanguage();
    LogInfo("Settings::Init Version('<green>%s</>')", gameVersion_.c_str());
    LogInfo("Settings::Init Build('<green>%u</>')", gameBuild_);
    LogInfo("Settings::Init Model('<green>%s</>')", deviceModel_.c_str());
    LogInfo("Settings::Init OS Version('<green>%s</>')", osVersion_.c_str());
    LogInfo("Settings::Init Region('<green>%s</>')", deviceRegion_.c_str());
    LogInfo("Settings::Init Device Language('<green>%s</>')", deviceLanguage_.c_str());
    LogInfo("Settings::Init Device Identifier('<green>%s</>')", deviceIdentifier_.empty() ? "" : "***");

    for (const Service& service : Services) utils.SaveCache(service.cacheKey, this->*service.value);
    utils.SaveCache(NickKey, nick_);
}

void Settings::LoadIdentifier(const Service& service) {
    std::string& identifier = this->*service.value;
    if (identifier.empty()) {
        identifier = GetUtils()->LoadCache(service.cacheKey);
        if (identifier.empty()) return;
        SetConnectedTo(service.kind, true);
        LogInfo("Settings::Init %s('<yellow>***</>', 'loaded from cache')", service.title);
    }
    LogInfo("Settings::Init %s('<green>***</>')", service.title);
}

bool Settings::SetFacebookIdentifier(const std::string& identifier, bool reopen) {
    return SetIdentifier(Services[0], identifier, reopen);
}
bool Settings::SetDeviceIdentifier(const std::string& identifier, bool reopen) {
    return SetIdentifier(Services[1], identifier, reopen);
}
bool Settings::SetGooglePlayIdentifier(const std::string& identifier, bool reopen) {
    return SetIdentifier(Services[2], identifier, reopen);
}
bool Settings::SetAmazonCirclesIdentifier(const std::string& identifier, bool reopen) {
    return SetIdentifier(Services[3], identifier, reopen);
}
bool Settings::SetHuaweiIdentifier(const std::string& identifier, bool reopen) {
    return SetIdentifier(Services[4], identifier, reopen);
}

bool Settings::SetIdentifier(const Service& service, const std::string& identifier, bool reopen) {
    std::string& value = this->*service.value;
    if (value == identifier) return false;
    value = identifier;
    SetConnectedTo(service.kind, !value.empty());
    LogInfo("Settings::Set%sIdentifier('<green>%s</>', '<green>%s</>')", service.name,
            value.empty() ? "disconnect" : "***", Name(reopen));

    if (reopen && service.pendingKey) SetPendingIdentifier(service.pendingKey, value);
    if (GetUtils()) GetUtils()->SaveCache(service.cacheKey, value);
    // While the player is known through Facebook, the platform's account doesn't decide who plays.
    const bool decides = service.kind == Identifier::DID || service.kind == Identifier::FBID ||
                         GetIdentifierState(Identifier::FBID) != IdentifierState::Connected;
    return decides && Reopen(reopen);
}

void Settings::SetPendingIdentifier(const char* key, const std::string& identifier) {
    if (auto* command = GetManager() ? GetManager()->FindCommand<Commands::OpenSession>() : nullptr)
        command->SetPendingIdentifier(key, identifier);
}

bool Settings::Reopen(bool wanted) {
    return wanted && GetSession() && GetSession()->GetState() != Session::State::Idle && GetSession()->Reopen(false);
}

std::string Settings::ValidateSablewrightIdentifierToken(const std::string& token) {
    const auto parts = split(token, ".");
    return parts.size() == 2 ? parts[0] : std::string();
}

bool Settings::SetSablewrightIdentifierToken(const std::string& token, bool reopen) {
    const std::string identifier = ValidateSablewrightIdentifierToken(token);
    if (identifier.empty() && !token.empty()) {
        LogInfo("Settings::SetSablewrightIdentifierToken('<red>invalid token</>')");
        return false;
    }
    if (token == sablewrightIdentifierToken_) return false;
    sablewrightIdentifierToken_ = token;
    sablewrightIdentifier_ = identifier;
    SetConnectedTo(Identifier::SBID, !identifier.empty());
    LogInfo("Settings::SetSablewrightIdentifierToken('<green>%s</>', '<green>%s</>')",
            token.empty() ? "disconnect" : "connect", Name(reopen));
    if (GetUtils()) GetUtils()->SaveCache(TokenKey, Utils::Seal(*GetUtils(), token));
    return Reopen(reopen);
}

bool Settings::ResetIdentifiers(bool reopen) {
    for (int kind = static_cast<int>(Identifier::FBID); kind <= static_cast<int>(Identifier::SBID); ++kind)
        SetConnectedTo(static_cast<Identifier>(kind), false);
    for (const Service& service : Services) {
        if (!service.pendingKey) continue;
        (this->*service.value).clear();
        GetUtils()->SaveCache(service.cacheKey, "");
        SetPendingIdentifier(service.pendingKey, "");
    }
    nick_.clear();
    sablewrightIdentifier_.clear();
    sablewrightIdentifierToken_.clear();
    GetUtils()->SaveCache(NickKey, "");
    GetUtils()->SaveCache(TokenKey, "");
    return Reopen(reopen);
}

void Settings::SetConnectedTo(Identifier kind, bool connected) {
    if (GetUtils()) GetUtils()->SaveCache(std::string("VXN::IDSTATE::") + ShortNames[int(kind)], connected ? "YES" : "NO");
}

Settings::IdentifierState Settings::GetIdentifierState(Identifier kind) const {
    const std::string state =
        GetUtils() ? GetUtils()->LoadCache(std::string("VXN::IDSTATE::") + ShortNames[int(kind)]) : std::string();
    if (state == "YES") return IdentifierState::Connected;
    return state == "NO" ? IdentifierState::Disconnected : IdentifierState::Unknown;
}

// Goes along with the next request.
void Settings::TellServer(const char* key, const std::string& value) {
    if (GetSession() && GetSession()->GetRequestSender()) GetSession()->GetRequestSender()->UpdatePlayerData(key, value);
}

void Settings::SetGameLanguage(std::string language) {
    std::transform(language.begin(), language.end(), language.begin(),
                   [](unsigned char c) { return static_cast<char>(std::toupper(c)); });
    if (initialized_ && language != gameLanguage_) TellServer("glng", language);
    gameLanguage_ = std::move(language);
    LogInfo("Settings::SetGameLanguage('<green>%s</>')", gameLanguage_.c_str());
}

void Settings::SetRemoteNotificationsToken(const std::string& token) {
    if (initialized_ && token != pushToken_) TellServer("nt", token);
    pushToken_ = token;
    if (GetUtils()) GetUtils()->SaveCache(PushTokenKey, token);
    LogInfo("Settings::SetRemoteNotificationsToken('<green>%s</>')", token.empty() ? "" : "***");
}

void Settings::SetNick(const std::string& nick) {
    if (initialized_ && nick != nick_) {
        TellServer("nick", nick);
        GetUtils()->SaveCache(PendingNickKey, "true");
    }
    nick_ = nick;
    if (GetUtils()) GetUtils()->SaveCache(NickKey, nick);
    LogInfo("Settings::SetNick('<green>%s</>')", nick.c_str());
}

bool Settings::HasPendingNick() const {
    return GetUtils()->LoadCache(PendingNickKey) == "true";
}

void Settings::UpdateNickFromServer(const std::string& nick) {
    if (!HasPendingNick()) {
        nick_ = nick;
        GetUtils()->SaveCache(NickKey, nick);
    } else if (nick != nick_) {
        TellServer("nick", nick_); // what was waiting is dropped when a session opens
    }
    GetUtils()->RemoveCache(PendingNickKey);
}

void Settings::ResetNickFromServer() {
    if (HasPendingNick()) {
        TellServer("nick", nick_);
        return LogInfo("Settings::ResetNickFromServer('<green>%s</>', 'resend')", nick_.c_str());
    }
    nick_.clear();
    GetUtils()->SaveCache(NickKey, "");
    GetUtils()->RemoveCache(PendingNickKey);
    LogInfo("Settings::ResetNickFromServer()");
}

void Settings::SetTimeout(std::uint32_t milliseconds) {
    timeout_ = milliseconds;
    LogInfo("Settings::SetTimeout('<green>%u</>')", milliseconds);
}

void Settings::SetDLCTimeout(std::uint32_t milliseconds) {
    dlcTimeout_ = milliseconds;
    LogInfo("Settings::SetDLCTimeout('<green>%u</>')", milliseconds);
}

void Settings::SetSessionIdleTimeout(std::uint32_t milliseconds) {
    sessionIdleTimeout_ = milliseconds;
    LogInfo("Settings::SetSessionIdleTimeout('<green>%u</>')", milliseconds);
}

void Settings::SetAutoRetryCount(std::int32_t count) {
    autoRetryCount_ = count;
    LogInfo("Settings::SetAutoRetryCount('<green>%d</>')", count);
}

void Settings::SetMaxCommandsInBatch(std::uint32_t count) {
    maxCommandsInBatch_ = count;
    LogInfo("Settings::SetMaxCommandsInBatch('<green>%u</>')", count);
}

void Settings::SetMaxCommandsInSaveChunk(std::uint32_t count) {
    maxCommandsInSaveChunk_ = std::max(count, 1u);
    LogInfo("Settings::SetMaxCommandsInSaveChunk('<green>%u</>')", count);
}

void Settings::SetGameVersion(const std::string& version) {
    gameVersion_ = version;
    LogInfo("Settings::SetGameVersion('<green>%s</>')", version.c_str());
}

void Settings::SetGameBuild(std::uint32_t build) {
    gameBuild_ = build;
    LogInfo("Settings::SetGameBuild('<green>%u</>')", build);
}

void Settings::SetSecretKey(const std::string& key) {
    secretKey_ = key;
    LogInfo("Settings::SetSecretKey()");
}

void Settings::SetSandbox(bool sandbox, bool force) {
    if (!sandbox && !force) return;
    sandbox_ = sandbox;
    GetUtils()->SaveCache(SandboxKey, sandbox ? "T" : "F");
    LogInfo("Settings::SetSandbox('<green>%s</>')", Name(sandbox));
}

void Settings::AddServer(Server* server) {
    servers_.emplace_back(server);
    LogInfo("Settings::AddServer('<green>%s</>')", server->GetAddress().c_str());
}

Server* Settings::GetServer(Server::Type type) const {
    const auto found =
        std::find_if(servers_.begin(), servers_.end(), [type](const auto& server) { return server->GetType() == type; });
    return found == servers_.end() ? nullptr : found->get();
}

void Settings::AddSaveFlag(SaveFlag* flag) {
    saveFlags_.emplace_back(flag);
    LogInfo("Settings::AddSaveFlag('<green>%s</>')", flag->GetName().c_str());
}

void Settings::AddBlob(Blob* blob) {
    auto& entry = blobs_[blob->GetName()];
    if (entry.get() != blob) entry.reset(blob);
    if (blob->IsCached()) {
        const std::string cached = GetUtils()->LoadCache("VXN::BLOB~" + blob->GetName());
        if (!cached.empty()) blob->Parse(cached, true);
    }
    LogInfo("Settings::AddBlob('<green>%s</>')", blob->GetName().c_str());
}

bool Settings::IsBlobRegistered(const Blob* blob) const {
    return std::any_of(blobs_.begin(), blobs_.end(), [blob](const auto& entry) { return entry.second.get() == blob; });
}

void Settings::SetClientOptions(const Json& options) {
    clientOptions_ = options;
    transportOptions_ = OptionByte(options, 0);
    const std::string text = ToText(options);
    GetUtils()->SaveCache(ClientOptionsKey, text);
    LogInfo("Settings::SetClientOptions('<green>%s</>')", text.c_str());
}

std::string Settings::GetClientOptions() const {
    return std::to_string(transportOptions_);
}

bool Settings::IsEnabled(int feature) const {
    return feature >= 0 && OptionByte(clientOptions_, static_cast<size_t>(feature) / 8) >> (feature % 8) & 1;
}

bool Settings::IsCompressionEnabled() const {
    return transportOptions_ >> static_cast<int>(Feature::Compression) & 1;
}

const Utils::Codec* Settings::GetCodec() const {
    const bool packed = transportOptions_ >> static_cast<int>(Feature::MessagePack) & 1;
    const auto found = codecs_.find(packed ? "msgpack" : "json");
    return found == codecs_.end() ? defaultCodec_.get() : found->second.get();
}

void Settings::SetCDN(const std::string& name, const std::string& address) {
    cdns_[name].address = address;
}

std::string Settings::GetCDN(const std::string& name) const {
    const auto found = cdns_.find(name);
    return found == cdns_.end() ? std::string() : found->second.address;
}

void Settings::SetCDNCacheLimit(const std::string& name, std::uint64_t limit) {
    const auto found = cdns_.find(name);
    if (found == cdns_.end())
        return LogInfo("Settings::SetCDNCacheLimit CDN('<red>%s</>') not found", name.c_str());
    found->second.cacheLimit = limit;
}

std::uint64_t Settings::GetCDNCacheLimit(const std::string& name) const {
    const auto found = cdns_.find(name);
    if (found != cdns_.end()) return found->second.cacheLimit;
    LogInfo("Settings::GetCDNCacheLimit CDN('<red>%s</>') not found. Returning default limit", name.c_str());
    return CDN().cacheLimit;
}

Json Settings::GetDiagnosticsData() const {
    Json data = {
        {"nt", pushToken_},
        {"clio", GetClientOptions()},
        {"gid", googlePlayIdentifier_},
        {"cid", amazonCirclesIdentifier_},
        {"hid", huaweiIdentifier_},
        {"stor", store_},
        {"did", deviceIdentifier_},
        {"sbid", sablewrightIdentifier_},
        {"fbid", facebookIdentifier_},
        {"dmod", deviceModel_},
        {"dos", osVersion_},
        {"dlng", deviceLanguage_},
        {"dreg", deviceRegion_},
        {"gv", gameVersion_},
        {"glng", gameLanguage_},
        {"nick", nick_},
        {"v", serverVersion_},
        {"to", timeout_},
        {"sito", sessionIdleTimeout_},
        {"dlcto", dlcTimeout_},
        {"rc", autoRetryCount_},
        {"ws", useWebSocket_},
        {"snx", sandbox_},
        {"cmpr", IsCompressionEnabled()},
        {"cicp", checkWithPinger_},
        {"gbld", gameBuild_},
        {"mcib", maxCommandsInBatch_},
        {"mcisc", maxCommandsInSaveChunk_},
        {"fsd", forceSendDelay_},
        {"ev", eventsVersion_},
        {"dplt", platform_},
        {"cdc", GetCodec() ? GetCodec()->GetName() : ""},
        {"idfa", GetUtils()->GetAdvertiserID()},
        {"idfv", GetUtils()->GetVendorID()},
        {"blobs", Json::object()},
        {"flags", Json::object()},
        {"servers", Json::object()},
        {"srv", Json::object()},
        {"ids", Json::object()},
        {"cdns", Json::object()},
    };
    for (const auto& [name, blob] : blobs_) data["blobs"][name] = blob->GetBuffer();
    for (const auto& flag : saveFlags_) data["flags"][flag->GetName()] = flag->GetData();
    for (const auto& server : servers_)
        data["servers"][std::to_string(static_cast<int>(server->GetType()))] = server->GetFullAddress();
    if (const Server* server = GetSession()->GetServer())
        data["srv"] = {{"addr", server->GetFullAddress()}, {"type", server->GetType()}};
    for (const int kind : {0, 1, 2, 3, 4, 5, 7, 8})
        data["ids"][std::to_string(kind)] = GetIdentifierState(static_cast<Identifier>(kind));
    for (const auto& [name, cdn] : cdns_) data["cdns"][name] = {cdn.address, cdn.cacheLimit};
    return data;
}

} // namespace VXN::Context
