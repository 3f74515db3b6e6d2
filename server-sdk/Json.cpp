#include "server-sdk/Json.h"

#include <algorithm>
#include <iterator>

namespace VXN {

namespace {

// Account, push and other tokens, session ids and mail addresses.
constexpr const char* SecretKeys[] = {"nidt", "sbidt", "nt", "token", "sid", "email", "mail"};

bool IsSecret(const Json& object, const std::string& key) {
    if (std::find(std::begin(SecretKeys), std::end(SecretKeys), key) != std::end(SecretKeys)) return true;
    // Two devices prove themselves to each other, and a login to the server, with a code and the id of its exchange.
    const bool isExchange = MemberOf(object, "code").is_string() || object.contains("code_digits");
    return isExchange && (key == "code" || key == "id" || key == "requestId");
}

void Cover(Json& value) {
    if (!value.is_structured()) return;
    for (auto member = value.begin(); member != value.end(); ++member) {
        const bool secret = value.is_object() && member->is_string() && !member->get_ref<std::string&>().empty() &&
                            IsSecret(value, member.key());
        if (secret)
            *member = "***";
        else
            Cover(*member);
    }
}

} // namespace

std::string ToText(const Json& value) {
    return value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

std::string ToLogText(const Json& value) {
    Json covered = value;
    Cover(covered);
    return ToText(covered);
}

Json FromText(std::string_view text) {
    return Json::parse(text, nullptr, false);
}

const Json& MemberOf(const Json& object, const char* key) {
    static const Json none;
    if (!object.is_object()) return none;
    const auto found = object.find(key);
    return found == object.end() ? none : *found;
}

std::string TextOf(const Json& object, const char* key, std::string_view otherwise) {
    const Json& value = MemberOf(object, key);
    return value.is_string() ? value.get<std::string>() : std::string(otherwise);
}

bool BoolOf(const Json& object, const char* key, bool otherwise) {
    const Json& value = MemberOf(object, key);
    return value.is_boolean() ? value.get<bool>() : otherwise;
}

} // namespace VXN
