#include "server-sdk/Json.h"

#include <algorithm>
#include <iterator>

namespace VXN {

namespace {

// Credentials, tokens of all kinds, session ids, mail addresses, and what a player is known by at other services, which opens
// his progress. An "id" that is a text may be an account's token, or that of a verification.
constexpr const char* SecretKeys[] = {"nidt", "sbidt", "nt", "token", "sid", "email", "mail", "id", "username", "password",
                                      "google_id_token", "facebook_access_token", "apple_identifier_token", "apple_auth_code",
                                      "gid", "fbid", "cid", "hid", "did"};

bool IsSecret(const Json& object, const std::string& key, const Json& value) {
    // Two devices prove themselves to each other, and a login to the server, with a code and the id of its exchange.
    if (key == "code") return value.is_string() || MemberOf(object, "id").is_string();
    if (key == "verify") return true;
    if (!value.is_string() || value.get_ref<const std::string&>().empty()) return false;
    if (key == "requestId") return object.contains("code");
    if (key == "rid") return object.contains("email"); // an identity card's number; rewards have one too
    return std::find(std::begin(SecretKeys), std::end(SecretKeys), key) != std::end(SecretKeys);
}

void Cover(Json& value) {
    if (!value.is_structured()) return;
    for (auto member = value.begin(); member != value.end(); ++member) {
        if (value.is_object() && IsSecret(value, member.key(), *member))
            *member = "***";
        else
            Cover(*member);
    }
}

// Reads along, and ends the reading where it gets too deep.
class DepthCheck : public nlohmann::json_sax<Json> {
public:
    bool null() override { return true; }
    bool boolean(bool) override { return true; }
    bool number_integer(number_integer_t) override { return true; }
    bool number_unsigned(number_unsigned_t) override { return true; }
    bool number_float(number_float_t, const string_t&) override { return true; }
    bool string(string_t&) override { return true; }
    bool binary(binary_t&) override { return true; }
    bool key(string_t&) override { return true; }
    bool start_object(std::size_t) override { return ++depth_ <= DeepestNesting; }
    bool start_array(std::size_t) override { return ++depth_ <= DeepestNesting; }
    bool end_object() override { return --depth_ >= 0; }
    bool end_array() override { return --depth_ >= 0; }
    bool parse_error(std::size_t, const std::string&, const Json::exception&) override { return false; }

private:
    static constexpr int DeepestNesting = 64;
    int depth_ = 0;
};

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
    DepthCheck check;
    return Json::sax_parse(text, &check) ? Json::parse(text, nullptr, false) : Json(Json::value_t::discarded);
}

Json FromMessagePack(std::string_view bytes) {
    DepthCheck check;
    return Json::sax_parse(bytes, &check, Json::input_format_t::msgpack, false) ? Json::from_msgpack(bytes, false, false)
                                                                               : Json(Json::value_t::discarded);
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
