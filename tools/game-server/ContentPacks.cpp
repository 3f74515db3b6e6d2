#include "tools/game-server/ContentPacks.h"

#include "tools/game-server/Wire.h"
#include "tools/game-server/ZipWriter.h"

#include <algorithm>
#include <fstream>
#include <vector>

namespace gameserver {

namespace fs = std::filesystem;

namespace {

std::string contentOf(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

std::string archiveOf(const fs::path& folder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files.push_back(entry.path());
    std::sort(files.begin(), files.end());

    ZipWriter archive;
    for (const fs::path& file : files) archive.add(fs::relative(file, folder).generic_string(), contentOf(file));
    return archive.finish();
}

} // namespace

std::string zipOf(std::string_view entry, std::string_view content) {
    ZipWriter zip;
    zip.add(entry, content);
    return zip.finish();
}

void ContentPacks::publish(const std::string& name, std::string_view content) {
    auto zip = std::make_shared<const std::string>(zipOf(name, content));
    const std::string hash = digest(content);
    const std::string version = hash.substr(0, 12);

    std::lock_guard lock(mutex_);
    packs_[name + ".zip"] = {version, hash, zip->size(), content.size()};
    files_[version + "/" + name + ".zip"] = std::move(zip);
}

void ContentPacks::publishFolder(const fs::path& folder) {
    {
        std::lock_guard lock(mutex_);
        packs_.clear();
    }
    std::error_code missing; // then there are none
    for (const auto& entry : fs::directory_iterator(folder, missing))
        publish(entry.path().filename(), entry.is_directory() ? archiveOf(entry.path()) : contentOf(entry.path()));
}

Json ContentPacks::describe() const {
    Json files = Json::object();
    std::lock_guard lock(mutex_);
    for (const auto& [name, pack] : packs_)
        files[name] = {{"p", pack.version}, {"h", pack.hash}, {"s", pack.size}, {"su", pack.unpackedSize}};
    return files;
}

std::string ContentPacks::identifier() const {
    return digest(home_ + describe().dump());
}

Json ContentPacks::list(const Json& addresses) const {
    const Json files = describe();
    return {{"cid", digest(home_ + files.dump())}, {"href", addresses}, {"files", files}};
}

ContentPacks::File ContentPacks::find(std::string_view path) const {
    std::lock_guard lock(mutex_);
    const auto found = std::ranges::find_if(files_, [&](const auto& file) { return path.ends_with('/' + file.first); });
    return found == files_.end() ? nullptr : found->second;
}

} // namespace gameserver
