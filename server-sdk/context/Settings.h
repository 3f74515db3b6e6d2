#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Server.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace VXN::Utils {
class Codec;
}

namespace VXN::Context {

class Blob;
class SaveFlag;

// What the SDK knows about the game, the device and the player.
// What the game sets before the start wins over what was cached, and that over what the device says.
class Settings : public Object {
public:
    // Who the player is to the services; the numbers are those of the server.
    enum class Identifier { PID = 0, DID = 1, FBID = 2, AID = 3, APID = 4, GID = 5, CID = 6, HID = 7, SBID = 8 };
    enum class IdentifierState { Connected = 0, Disconnected = 1, Unknown = 2 };
    // A bit of the client options that the server sends.
    enum class Feature : int { Compression = 0, MessagePack = 2 };
    static constexpr std::uint32_t Never = 0xFFFFFFFF;

    Settings();
    ~Settings() override;

    void Init();

    // Each returns whether the session reopens for the new player.
    bool SetDeviceIdentifier(const std::string& identifier, bool reopen);
    bool SetFacebookIdentifier(const std::string& identifier, bool reopen);
    bool SetGooglePlayIdentifier(const std::string& identifier, bool reopen);
    bool SetAmazonCirclesIdentifier(const std::string& identifier, bool reopen);
    bool SetHuaweiIdentifier(const std::string& identifier, bool reopen);
    bool SetSablewrightIdentifierToken(const std::string& token, bool reopen);
    bool ResetIdentifiers(bool reopen);
    // The identifier that a token carries before its one dot; empty for an invalid token.
    static std::string ValidateSablewrightIdentifierToken(const std::string& token);
    void SetConnectedTo(Identifier kind, bool connected);
    IdentifierState GetIdentifierState(Identifier kind) const;

    const std::string& GetDeviceIdentifier() const { return deviceIdentifier_; }
    const std::string& GetFacebookIdentifier() const { return facebookIdentifier_; }
    const std::string& GetGooglePlayIdentifier() const { return googlePlayIdentifier_; }
    const std::string& GetAmazonCirclesIdentifier() const { return amazonCirclesIdentifier_; }
    const std::string& GetHuaweiIdentifier() const { return huaweiIdentifier_; }
    const std::string& GetSablewrightIdentifier() const { return sablewrightIdentifier_; }
    const std::string& GetSablewrightIdentifierToken() const { return sablewrightIdentifierToken_; }

    void SetGameLanguage(std::string language);
    void SetRemoteNotificationsToken(const std::string& token);
    void SetNick(const std::string& nick);
    void UpdateNickFromServer(const std::string& nick);
    void ResetNickFromServer();
    const std::string& GetGameLanguage() const { return gameLanguage_; }
    const std::string& GetRemoteNotificationsToken() const { return pushToken_; }
    const std::string& GetNick() const { return nick_; }

    // Times are in milliseconds.
    void SetTimeout(std::uint32_t milliseconds);
    void SetDLCTimeout(std::uint32_t milliseconds);
    void SetSessionIdleTimeout(std::uint32_t milliseconds);
    void SetForceSendDelay(std::uint32_t milliseconds) { forceSendDelay_ = milliseconds; }
    void SetAutoRetryCount(std::int32_t count); // below 0 without end
    void SetMaxCommandsInBatch(std::uint32_t count); // 0 without limit
    void SetMaxCommandsInSaveChunk(std::uint32_t count);
    void SetGameVersion(const std::string& version);
    void SetGameBuild(std::uint32_t build);
    // Signs requests and answers. Never logged, cached or reported.
    void SetSecretKey(const std::string& key);
    // A file with certificates to trust instead of the system's; for a server of one's own.
    void SetCertificateAuthorities(const std::string& file) { certificateAuthorities_ = file; }
    void SetEventsVersion(std::uint32_t version) { eventsVersion_ = version; }
    void CollectVXNDiagnostics(bool collect) { collectDiagnostics_ = collect; }
    void SetCheckInternetConnectionWithPinger(bool check) { checkWithPinger_ = check; }
    void UseWebSocket(bool use) { useWebSocket_ = use; }
    void SetAmazon(bool amazon) { platform_ = amazon ? 6 : 1; }
    void SetHuawei(bool huawei) { store_ = huawei ? "huawei" : ""; }
    void SetSandbox(bool sandbox, bool force);

    std::uint32_t GetTimeout() const { return timeout_; }
    std::uint32_t GetDLCTimeout() const { return dlcTimeout_; }
    std::uint32_t GetSessionIdleTimeout() const { return sessionIdleTimeout_; }
    std::uint32_t GetForceSendDelay() const { return forceSendDelay_; }
    std::int32_t GetAutoRetryCount() const { return autoRetryCount_; }
    std::uint32_t GetMaxCommandsInBatch() const { return maxCommandsInBatch_; }
    std::uint32_t GetMaxCommandsInSaveChunk() const { return maxCommandsInSaveChunk_; }
    const std::string& GetGameVersion() const { return gameVersion_; }
    std::uint32_t GetGameBuild() const { return gameBuild_; }
    const std::string& GetSecretKey() const { return secretKey_; }
    const std::string& GetCertificateAuthorities() const { return certificateAuthorities_; }
    std::uint32_t GetEventsVersion() const { return eventsVersion_; }
    bool ShouldCollectVXNDiagnostics() const { return collectDiagnostics_; }
    bool GetCheckInternetConnectionWithPinger() const { return checkWithPinger_; }
    bool ShouldUseWebSocket() const { return useWebSocket_; }
    std::int32_t GetPlatform() const { return platform_; }
    const std::string& GetStore() const { return store_; }
    bool IsSandbox() const { return sandbox_; }
    const std::string& GetDeviceModel() const { return deviceModel_; }
    const std::string& GetOSVersion() const { return osVersion_; }
    const std::string& GetDeviceLanguage() const { return deviceLanguage_; }
    const std::string& GetDeviceRegion() const { return deviceRegion_; }
    const std::string& GetServerVersion() const { return serverVersion_; }

    // The settings own what is added here.
    void AddServer(Server* server);
    Server* GetServer(Server::Type type) const;
    const std::vector<std::unique_ptr<Server>>& GetServers() const { return servers_; }
    void AddSaveFlag(SaveFlag* flag);
    const std::vector<std::unique_ptr<SaveFlag>>& GetFlags() const { return saveFlags_; }
    void AddBlob(Blob* blob);
    const std::map<std::string, std::unique_ptr<Blob>>& GetBlobs() const { return blobs_; }
    bool IsBlobRegistered(const Blob* blob) const;

    // How to talk to the server, as it said when the session opened.
    void SetClientOptions(const Json& options);
    std::string GetClientOptions() const;
    bool IsEnabled(int feature) const;
    bool IsEnabled(Feature feature) const { return IsEnabled(static_cast<int>(feature)); }
    bool IsCompressionEnabled() const;
    const Utils::Codec* GetCodec() const;

    void SetCDN(const std::string& name, const std::string& address);
    std::string GetCDN(const std::string& name) const;
    void SetCDNCacheLimit(const std::string& name, std::uint64_t limit);
    std::uint64_t GetCDNCacheLimit(const std::string& name) const;

    Json GetDiagnosticsData() const;

private:
    struct Service;
    struct CDN {
        std::string address;
        std::uint64_t cacheLimit = 10;
    };

    static const Service Services[5];
    bool SetIdentifier(const Service& service, const std::string& identifier, bool reopen);
    void LoadIdentifier(const Service& service);
    void SetPendingIdentifier(const char* key, const std::string& identifier);
    bool Reopen(bool wanted);
    bool HasPendingNick() const;
    void TellServer(const char* key, const std::string& value);

    std::uint32_t timeout_ = 60000;
    std::uint32_t dlcTimeout_ = 60000;
    std::uint32_t sessionIdleTimeout_ = 600000;
    std::uint32_t gameBuild_ = 0;
    std::uint32_t maxCommandsInBatch_ = 20;
    std::uint32_t maxCommandsInSaveChunk_ = 20;
    std::uint32_t forceSendDelay_ = 0;
    std::uint32_t eventsVersion_ = 1;
    std::int32_t autoRetryCount_ = -1;
    std::string secretKey_, certificateAuthorities_;
    std::string sablewrightIdentifier_, sablewrightIdentifierToken_;
    std::string facebookIdentifier_, googlePlayIdentifier_, amazonCirclesIdentifier_, huaweiIdentifier_;
    std::string deviceIdentifier_, deviceModel_, osVersion_, deviceLanguage_, deviceRegion_;
    std::string gameLanguage_, gameVersion_, serverVersion_ = "1.0", pushToken_, nick_;
    std::int32_t platform_ = 1;
    std::string store_;
    bool checkWithPinger_ = false;
    bool collectDiagnostics_ = true;
    bool useWebSocket_ = false;
    bool sandbox_ = false;
    bool initialized_ = false;
    std::vector<std::unique_ptr<SaveFlag>> saveFlags_;
    std::vector<std::unique_ptr<Server>> servers_;
    std::map<std::string, std::unique_ptr<Blob>> blobs_;
    std::map<std::string, std::unique_ptr<Utils::Codec>> codecs_;
    std::unique_ptr<Utils::Codec> defaultCodec_;
    Json clientOptions_;
    std::atomic<std::uint8_t> transportOptions_ = 0; // the first byte of the client options, for the workers
    std::map<std::string, CDN> cdns_;
};

} // namespace VXN::Context
