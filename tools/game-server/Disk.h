#pragma once

#include <filesystem>
#include <string_view>

namespace gameserver {

// Whoever dies on the way leaves the old file or the new one, never a part. Only its owner can read it.
bool replaceFile(const std::filesystem::path& path, std::string_view bytes);

// Keeps every other process that asks out of the folder, until this one ends. One that is just ending gets some time.
bool takeFolder(const std::filesystem::path& folder);

} // namespace gameserver
