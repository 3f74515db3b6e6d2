#pragma once

#include "server-sdk/commands/BaseCommand.h"

#include <map>
#include <string>

namespace VXN::Commands {

// The handshake: tells the server who and what the client is.
class OpenSession : public BaseCommand {
public:
    explicit OpenSession(Object* parent = nullptr) : BaseCommand(parent, "open-session", false) {}

    // Both kinds go with the next handshake only.
    void SetCustomField(const std::string& key, const std::string& value) { customFields_[key] = value; }
    std::string GetCustomField(const std::string& key) const;
    bool RemoveCustomField(const std::string& key) { return customFields_.erase(key) > 0; }
    void ClearCustomFields() { customFields_.clear(); }
    // An empty value removes the identifier.
    void SetPendingIdentifier(const std::string& key, const std::string& value);

    const Json& BuildData() override;

private:
    std::string VendorIdentifier() const;
    std::string AdvertisingIdentifier() const;

    std::map<std::string, std::string> customFields_, pendingIdentifiers_;
};

} // namespace VXN::Commands
