#pragma once

#include <nlohmann/json.hpp>

namespace gameserver {

using Json = nlohmann::json;

// A member of what a client sent; null where the value is no object or lacks it.
inline const Json& member(const Json& value, const char* key) {
    static const Json nothing;
    const auto found = value.is_object() ? value.find(key) : value.end();
    return found == value.end() ? nothing : *found;
}

inline std::string text(const Json& value, const char* key) {
    const Json& found = member(value, key);
    return found.is_string() ? found.get<std::string>() : std::string();
}

inline int number(const Json& value, const char* key, int otherwise) {
    const Json& found = member(value, key);
    return found.is_number_integer() ? found.get<int>() : otherwise;
}

} // namespace gameserver
