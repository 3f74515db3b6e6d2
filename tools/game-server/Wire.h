#pragma once

#include "tools/game-server/Json.h"

#include <optional>
#include <string>
#include <string_view>

namespace gameserver {

// How a body is written: flags that both sides name beside it. Without any it is plain JSON text.
constexpr int Compressed = 1;
constexpr int MessagePack = 4;

std::optional<Json> decode(std::string_view body, int encoding);
std::string encode(const Json& value, int encoding);
// The second half of encoding, for bytes that are already written.
std::string compressed(std::string bytes, int encoding);

// Empty for what is none.
std::string fromBase64(std::string_view text);

// Lower-case hexadecimal digests. Messages are signed with the key that client and server share.
std::string digest(std::string_view bytes);
std::string signature(std::string_view key, std::string_view body);

// Text that nobody can guess, for identifiers the server hands out.
std::string randomIdentifier();

} // namespace gameserver
