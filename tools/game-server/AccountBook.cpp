#include "tools/game-server/AccountBook.h"

#include "tools/game-server/Disk.h"
#include "tools/game-server/Wire.h"

#include <random>

namespace gameserver {

namespace {

constexpr uint64_t CodeLife = 10 * 60 * 1000;
constexpr int CodeDigits = 6, CodeTries = 5;
enum AccountError { BadRequest = 100, NoSuchVerification = 101, NotVerified = 102, NotSaved = 500, UnknownAccount = 1000 };

Json failure(AccountError code, const char* message) {
    return {{"error", {{"code", code}, {"domain", "Sablewright ID"}, {"msg", message}}}};
}

Json profileOf(const AccountBook::Account& account) {
    Json subscriptions = Json::array();
    for (const auto& [id, enable] : account.subscriptions) subscriptions.push_back({{"id", id}, {"enable", enable}});
    return {{"email", account.email}, {"nick", account.nick}, {"color", account.color}, {"picture", account.picture}, {"subscriptions", subscriptions}};
}

} // namespace

AccountBook::AccountBook(std::filesystem::path file, Mail mail) : file_(std::move(file)), mail_(std::move(mail)) {
    complete_ = !std::filesystem::exists(file_) || readKept(file_, accounts_);
}

Json AccountBook::saved(Json result) const {
    return replaceFile(file_, Json(accounts_).dump(1, ' ', false, Json::error_handler_t::replace)) ? result : failure(NotSaved, "Not saved");
}

std::string AccountBook::accountOf(const std::string& token) const {
    const size_t dot = token.find('.');
    const auto found = accounts_.find(token.substr(0, dot));
    const bool opens = dot != std::string::npos && found != accounts_.end() && found->second.secrets.contains(digest(token.substr(dot + 1)));
    return opens ? found->first : std::string();
}

std::string AccountBook::accountWithAddress(const std::string& email) const {
    for (const auto& [id, account] : accounts_)
        if (account.email == email) return id;
    return {};
}

std::optional<Json> AccountBook::execute(const std::string& command, const Json& parameters, uint64_t now) {
    constexpr std::string_view prefix = "sablewright-id-";
    if (!command.starts_with(prefix)) return std::nullopt;
    const std::string order = command.substr(prefix.size());
    if (order == "login") return login(parameters, now);
    if (order == "login-verify") return verifyLogin(parameters, now);
    if (order == "rid-verify") return text(parameters, "rid").empty() ? failure(BadRequest, "No card number") : Json::object();
    if (order == "profile-suggest") return Json{{"nick", "Guest-" + digest(text(parameters, "device")).substr(0, 4)}};

    const auto account = accounts_.find(accountOf(text(parameters, "id")));
    if (account == accounts_.end()) return failure(UnknownAccount, "Unknown account");
    if (order == "profile-get") return profileOf(account->second);
    if (order == "profile-set") return setProfile(account->second, parameters);
    if (order == "account-delete") return deleteAccount(account->second, parameters, now);
    return std::nullopt;
}

// --- Codes

Json AccountBook::mailCode(Purpose purpose, const std::string& email, uint64_t now) {
    std::erase_if(verifications_, [&](const auto& open) { return open.second.email == email || open.second.expiry < now; });
    std::random_device chance;
    const std::string id = randomIdentifier();
    const Verification& verification = verifications_[id] = {purpose, email, std::uniform_int_distribution(100000u, 999999u)(chance), now + CodeLife, CodeTries};
    replaceFile(file_.parent_path() / "mailbox", std::to_string(verification.code)); // where the stand-in for the account's pages looks it up
    if (mail_) mail_(email, verification.code);
    return {{"id", id}, {"email", email}, {"expires_at", verification.expiry}, {"code_digits", CodeDigits}, {"stamp", now}};
}

Json AccountBook::takeCode(Purpose purpose, const Json& parameters, uint64_t now) {
    const auto found = verifications_.find(text(parameters, "id"));
    if (found == verifications_.end() || found->second.purpose != purpose || found->second.expiry < now)
        return failure(NoSuchVerification, "Unknown or expired verification");
    if (member(parameters, "code") == found->second.code) return verifications_.extract(found).mapped().email;
    if (parameters.contains("code") && --found->second.triesLeft == 0) verifications_.erase(found);
    return failure(NotVerified, "Not verified");
}

// --- Commands

Json AccountBook::login(const Json& parameters, uint64_t now) {
    const std::string email = text(parameters, "email");
    if (email.find('@') == std::string::npos || email.find_first_of("\r\n") != std::string::npos) return failure(BadRequest, "No mail address");
    const auto known = accounts_.find(accountWithAddress(email));
    if (known != accounts_.end() && known->second.deleted && member(parameters, "restore") != true)
        return {{"status", "deleted"}, {"email", email}, {"nick", known->second.nick}, {"pic", known->second.picture}};
    return mailCode(Purpose::Login, email, now);
}

Json AccountBook::verifyLogin(const Json& parameters, uint64_t now) {
    const Json address = takeCode(Purpose::Login, parameters, now);
    if (!address.is_string()) return address;
    const std::string email = address, secret = randomIdentifier();

    std::string id = accountWithAddress(email);
    if (id.empty()) accounts_[id = randomIdentifier()] = {.email = email, .nick = email.substr(0, email.find('@'))};
    accounts_[id].deleted = false;
    accounts_[id].secrets.insert(digest(secret));
    return saved({{"nidt", id + '.' + secret}, {"email", email}});
}

Json AccountBook::setProfile(Account& account, const Json& parameters) {
    for (const auto& [key, field] : {std::pair("nick", &account.nick), std::pair("color", &account.color), std::pair("picture", &account.picture)})
        if (!text(parameters, key).empty()) *field = text(parameters, key);
    if (const Json& subscriptions = member(parameters, "subscriptions"); subscriptions.is_array())
        for (const Json& subscription : subscriptions) account.subscriptions[text(subscription, "id")] = member(subscription, "enable") == true;
    return saved(profileOf(account));
}

// Its tokens end. The progress stays, for whoever restores it.
Json AccountBook::deleteAccount(Account& account, const Json& parameters, uint64_t now) {
    if (!parameters.contains("verify")) return mailCode(Purpose::Deletion, account.email, now);
    const Json address = takeCode(Purpose::Deletion, member(parameters, "verify"), now);
    if (address != account.email) return address.is_string() ? failure(NoSuchVerification, "Another account's verification") : address;
    account.deleted = true;
    account.secrets.clear();
    return saved(Json::object());
}

} // namespace gameserver
