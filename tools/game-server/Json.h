#pragma once

#include <nlohmann/json.hpp>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>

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

// False, after a line that says why, where the file can't be read.
template <class Kept> bool readKept(const std::filesystem::path& path, Kept& kept) {
    std::ifstream file(path);
    const char* reason = file ? "it is damaged" : std::strerror(errno);
    try {
        Json::parse(file).get_to(kept);
        return true;
    } catch (const Json::exception&) {
        std::fprintf(stderr, "Can't read %s: %s. Mend it, or move it away and begin anew.\n", path.c_str(), reason);
        return false;
    }
}

} // namespace gameserver
