#pragma once

#include <filesystem>
#include <string_view>
#include <system_error>

namespace gameserver {

// Whoever dies on the way leaves the old file or the new one, never a part. Only its owner can read it.
bool replaceFile(const std::filesystem::path& path, std::string_view bytes);

// Keeps every other process that asks out of the folder, until this one ends. One that is just ending gets some time.
// Answers what stands in the way, which is std::errc::operation_would_block where another has it.
std::error_code takeFolder(const std::filesystem::path& folder);

} // namespace gameserver
