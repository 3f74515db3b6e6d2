#pragma once

#include "tools/game-server/Json.h"

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

namespace gameserver {

// The maker's player accounts. There is one way in: a code that is mailed to the account's address.
// For it the client gets a token, "account.secret"; the book keeps only the secrets' digests.
class AccountBook {
public:
    using Mail = std::function<void(const std::string& address, unsigned code)>;

    struct Account {
        std::string email, nick, color, picture;
        std::map<std::string, bool> subscriptions;
        std::set<std::string> secrets; // one for each login
        bool deleted = false;
    };

    AccountBook(std::filesystem::path file, Mail mail);

    // False where it couldn't be read: whoever has signed in would begin anew.
    bool isComplete() const { return complete_; }

    // Empty for a token that opens nothing.
    std::string accountOf(const std::string& token) const;
    // Nothing for a command that isn't about accounts. The time is in milliseconds since 1970.
    std::optional<Json> execute(const std::string& command, const Json& parameters, uint64_t now);

private:
    enum class Purpose { Login, Deletion };
    struct Verification {
        Purpose purpose;
        std::string email;
        unsigned code;
        uint64_t expiry;
        int triesLeft;
    };

    Json login(const Json& parameters, uint64_t now);
    Json verifyLogin(const Json& parameters, uint64_t now);
    Json setProfile(Account& account, const Json& parameters);
    Json deleteAccount(Account& account, const Json& parameters, uint64_t now);
    Json mailCode(Purpose purpose, const std::string& email, uint64_t now);
    // The address that the code went to, or the error. A code is good once.
    Json takeCode(Purpose purpose, const Json& parameters, uint64_t now);
    std::string accountWithAddress(const std::string& email) const;
    Json saved(Json result) const;

    const std::filesystem::path file_;
    const Mail mail_;
    std::map<std::string, Account> accounts_;
    std::map<std::string, Verification> verifications_;
    bool complete_ = true;
};

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(AccountBook::Account, email, nick, color, picture, subscriptions, secrets, deleted)

} // namespace gameserver
