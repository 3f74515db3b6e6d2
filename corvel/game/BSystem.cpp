#include "corvel/game/BSystem.h"

#include "engine/files/Files.h"

#include <filesystem>
#include <set>

bool BSystem::enumerateFolder(const std::string& base, const std::string& folder, const FolderCallback& callback) {
    std::string path = base + folder;
    if (path.starts_with("assets/")) path = engine::Files::get().packageFolder() + path.substr(7);
    std::error_code error;
    std::set<std::pair<std::string, bool>> entries;
    for (const auto& entry : std::filesystem::directory_iterator(path, error)) entries.emplace(entry.path().filename().string(), entry.is_directory());
    for (const auto& [name, isFolder] : entries) callback(name, isFolder);
    return !entries.empty();
}
