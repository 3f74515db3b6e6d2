#pragma once

#include <nlohmann/json.hpp>

#include <cmath>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace VXN {

// Objects keep their keys in ascending order, so the same content always gives the same bytes.
using Json = nlohmann::json;

// Compact text. Damaged UTF-8 becomes U+FFFD: a nick must not be able to stop a request.
std::string ToText(const Json& value);
// The same for a log line: tokens, session ids and addresses are covered.
std::string ToLogText(const Json& value);
// A discarded value for what isn't JSON, or is nested so deep that whoever copies it would run out of stack.
// Neither throws. Bytes behind the first value are allowed in a message.
Json FromText(std::string_view text);
Json FromMessagePack(std::string_view bytes);

// Reading what came from outside. What is missing or has another type reads as the default.
const Json& MemberOf(const Json& object, const char* key); // null where there is none
std::string TextOf(const Json& object, const char* key, std::string_view otherwise = {});
bool BoolOf(const Json& object, const char* key, bool otherwise = false);

template <class Number> Number ToNumber(const Json& value, Number otherwise = {}) {
    if (!value.is_number()) return otherwise;
    if constexpr (std::is_floating_point_v<Number>) {
        return value.get<Number>();
    } else {
        if (value.is_number_unsigned()) {
            const auto number = value.get<std::uint64_t>();
            return std::in_range<Number>(number) ? static_cast<Number>(number) : otherwise;
        }
        if (value.is_number_integer()) {
            const auto number = value.get<std::int64_t>();
            return std::in_range<Number>(number) ? static_cast<Number>(number) : otherwise;
        }
        const auto number = value.get<double>();
        const bool fits = number >= static_cast<double>(std::numeric_limits<Number>::min()) &&
                          number < std::ldexp(1.0, std::numeric_limits<Number>::digits);
        return fits ? static_cast<Number>(number) : otherwise;
    }
}

template <class Number> Number NumberOf(const Json& object, const char* key, Number otherwise = {}) {
    return ToNumber<Number>(MemberOf(object, key), otherwise);
}

} // namespace VXN
