/*
 * Maps file names to places on disk and reads, writes and removes files there. A read by name asks
 * the hook first; if that gives nothing, fullPath resolves the name through found_, the hook and
 * the search paths, and readDisk loads the bytes. Full paths keep the "assets/" form until
 * diskPath puts the package folder in its place. lock_ guards the folders, the search paths and
 * found_. It is not recursive, so code that holds it must not call a method that takes it.
 */
#include "engine/files/Files.h"

#include "engine/core/Log.h"
#include "engine/files/PropertyList.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <unistd.h>

namespace engine {

namespace fs = std::filesystem;

namespace {
constexpr std::string_view packagePrefix = "assets/";

std::string asFolder(std::string_view path) {
    std::string folder(path);
    // An empty path stays empty, since a lone "/" would name the root of the file system.
    if (!folder.empty() && folder.back() != '/') folder.push_back('/');
    return folder;
}

std::string asSearchPath(std::string_view path) {
    // The slash is added before the prefix is tested, so a bare "assets" is recognised too.
    // "fonts" becomes "assets/fonts/", while "/data/x" only gains its slash.
    std::string folder = asFolder(path);
    if (folder.starts_with('/') || folder.starts_with(packagePrefix)) return folder;
    return std::string(packagePrefix) + folder;
}
} // namespace

Files& Files::get() {
    static auto* const files = new Files; // Java's threads ask for folders until the process ends
    return *files;
}

Files::Files() : searchPaths_{std::string(packagePrefix)} {
    const char* home = std::getenv("HOME");
    // These defaults hold until the setters replace them. documents_ is worked out once here, so a
    // later setWritableFolder does not move it.
    writable_ = asFolder(home ? home : "/tmp") + ".local/share/tollmere/";
    documents_ = writable_ + "documents/";
}

void Files::setPackageFolder(std::string_view folder) {
    std::unique_lock guard(lock_);
    // Made absolute so that a later change of the working directory doesn't matter.
    package_ = asFolder(fs::absolute(folder).lexically_normal().string());
    // Remembered "assets/" paths would now lead into the new package, where those files may not
    // exist.
    found_.clear();
}

void Files::setWritableFolder(std::string_view folder) {
    std::unique_lock guard(lock_);
    writable_ = asFolder(fs::absolute(folder).lexically_normal().string());
    // Works under the exclusive lock because createFolder takes none itself.
    createFolder(writable_);
}

void Files::setDocumentsFolder(std::string_view folder) {
    std::unique_lock guard(lock_);
    documents_ = asFolder(fs::absolute(folder).lexically_normal().string());
    createFolder(documents_);
}

std::string Files::packageFolder() const {
    std::shared_lock guard(lock_);
    return package_;
}

std::string Files::writableFolder() const {
    std::shared_lock guard(lock_);
    return writable_;
}

std::string Files::documentsFolder() const {
    std::shared_lock guard(lock_);
    return documents_;
}

void Files::addSearchPath(std::string_view path, bool front) {
    std::unique_lock guard(lock_);
    const std::string folder = asSearchPath(path);
    // Erasing first keeps each folder in the list once, so adding a known one moves it: with A and
    // B listed, adding B in front gives B, A.
    std::erase(searchPaths_, folder);
    searchPaths_.insert(front ? searchPaths_.begin() : searchPaths_.end(), folder);
    // A file in the added or moved folder may now take precedence over one found before.
    found_.clear();
}

std::vector<std::string> Files::searchPaths() const {
    std::shared_lock guard(lock_);
    return searchPaths_;
}

void Files::resetSearchPaths() {
    std::unique_lock guard(lock_);
    searchPaths_ = {std::string(packagePrefix)};
    found_.clear();
}

void Files::forgetFoundPaths() {
    std::unique_lock guard(lock_);
    found_.clear();
}

// With the package in "/opt/game/", "assets/img/a.png" becomes "/opt/game/img/a.png". Package
// paths take the shared lock, so callers must not hold lock_.
std::string Files::diskPath(std::string_view fullPath) const {
    if (!fullPath.starts_with(packagePrefix)) return std::string(fullPath);
    std::shared_lock guard(lock_);
    return package_ + std::string(fullPath.substr(packagePrefix.size()));
}

std::string Files::search(const std::string& name, bool folder) const {
    // Loops over a copy of the list, so no lock is held while the disk is asked and diskPath can
    // take its own.
    for (const std::string& path : searchPaths()) {
        const std::string candidate = path + name;
        std::error_code ignored;
        const auto status = fs::status(diskPath(candidate), ignored);
        if (folder ? fs::is_directory(status) : fs::is_regular_file(status)) return candidate;
    }
    return {};
}

std::string Files::fullPath(std::string_view name) const {
    // Names that are already full paths come back unchanged, without a check that the file exists.
    if (name.empty() || name.starts_with('/') || name.starts_with(packagePrefix)) return std::string(name);
    const std::string key(name);
    {
        // The block ends the shared lock before the hook runs and before the exclusive lock below,
        // which would otherwise wait for this very thread.
        std::shared_lock guard(lock_);
        if (const auto known = found_.find(key); known != found_.end()) return known->second;
    }
    // An archive's answer is not remembered: archives come and go.
    if (FileHook* hook = hook_)
        if (const std::string served = hook->fullPathForFilename(key); !served.empty()) return served;

    const std::string path = search(key, false);
    // Misses are not remembered, so a file created later is found at the next call.
    if (path.empty()) return {};
    std::unique_lock guard(lock_);
    return found_[key] = path;
}

std::string Files::besideFile(std::string_view name, std::string_view otherFile) const {
    // The slash stays with the folder: "a.png" beside "ui/menu.xml" is looked up as "ui/a.png".
    // Without a slash the name is looked up alone.
    const size_t slash = otherFile.rfind('/');
    const std::string folder(slash == std::string_view::npos ? "" : otherFile.substr(0, slash + 1));
    return fullPath(folder + std::string(name));
}

bool Files::exists(std::string_view name) const {
    if (name.empty()) return false;
    const std::string key(name);
    // The pointer is loaded once, so a setHook on another thread can't change it between the test
    // and the call.
    if (FileHook* hook = hook_; hook && hook->isFileExist(key)) return true;
    std::error_code ignored;
    if (key.starts_with('/') || key.starts_with(packagePrefix)) return fs::is_regular_file(diskPath(key), ignored);
    // Searches the disk afresh instead of trusting found_, which may name a file that has since
    // vanished.
    return !search(key, false).empty();
}

bool Files::folderExists(std::string_view name) const {
    if (name.empty()) return false;
    const std::string key(name);
    if (FileHook* hook = hook_; hook && hook->isDirectoryExist(key)) return true;
    std::error_code ignored;
    if (key.starts_with('/') || key.starts_with(packagePrefix)) return fs::is_directory(diskPath(key), ignored);
    return !search(key, true).empty();
}

size_t Files::size(std::string_view name) const {
    std::string path(name);
    if (!path.starts_with('/') && !path.starts_with(packagePrefix)) path = search(path, false);
    std::error_code error;
    const auto bytes = path.empty() ? 0 : fs::file_size(diskPath(path), error);
    // On failure file_size returns the largest value, not 0, so the error decides.
    return error ? 0 : bytes;
}

std::string Files::readDisk(std::string_view fullPath) const {
    if (fullPath.empty()) return {};
    // Opened at its end, so that tellg gives the length.
    std::ifstream file(diskPath(fullPath), std::ios::binary | std::ios::ate);
    const auto length = file ? static_cast<std::streamoff>(file.tellg()) : 0;
    // A failed open, an empty file and a length that can't be real all end as empty bytes.
    if (length <= 0 || length == std::numeric_limits<std::streamoff>::max()) return {};
    std::string bytes(static_cast<size_t>(length), '\0');
    file.seekg(0);
    file.read(bytes.data(), length);
    // Keeps only what was really read, in case the file shrank after it was measured.
    bytes.resize(static_cast<size_t>(file.gcount()));
    return bytes;
}

std::string Files::readBytes(std::string_view name) const {
    if (FileHook* hook = hook_)
        if (std::string served = hook->getData(std::string(name), true); !served.empty()) return served;
    return readDisk(fullPath(name));
}

std::string Files::readText(std::string_view name) const {
    std::string text = readBytes(name);
    if (const size_t end = text.find('\0'); end != std::string::npos) text.resize(end);
    return text;
}

std::string Files::readBytesFromWorker(std::string_view name) const {
    if (FileHook* hook = hook_)
        if (std::string served = hook->getDataSafe(std::string(name), true); !served.empty()) return served;
    return readDisk(fullPath(name));
}

std::string Files::readRaw(std::string_view name, std::string_view mode, size_t& size) const {
    std::string bytes;
    // The mode matters to the hook alone. Whatever the hook puts in size is overwritten below with
    // the count of bytes returned.
    if (FileHook* hook = hook_) bytes = hook->getFileData(std::string(name), std::string(mode), size);
    if (bytes.empty()) bytes = readDisk(fullPath(name));
    size = bytes.size();
    return bytes;
}

Value Files::readPropertyList(std::string_view name) const {
    const std::string text = readText(name);
    auto list = parsePropertyList(text);
    // Only a map at the top level counts; a list that parses well still ends in the log line and
    // an empty map.
    if (list && list->isMap()) return *std::move(list);
    logError("[Files::readPropertyList] \"%s\" %s", std::string(name).c_str(),
             text.empty() ? "is missing or empty" : "is no property list");
    return Value::Map();
}

bool Files::write(std::string_view content, const std::string& path) const {
    const std::string target = diskPath(path);
    // Lies in the same folder as the target, because rename can't cross file systems.
    const std::string temporary = target + ".new";
    std::FILE* file = std::fopen(temporary.c_str(), "wb");
    bool written = file && std::fwrite(content.data(), 1, content.size(), file) == content.size();
    // The bytes must reach the disk before the rename; otherwise a crash could leave the new name
    // on incomplete content.
    written = written && std::fflush(file) == 0 && fsync(fileno(file)) == 0;
    // fclose stands first so that the file is closed even when an earlier step failed.
    if (file) written = std::fclose(file) == 0 && written;
    written = written && std::rename(temporary.c_str(), target.c_str()) == 0;
    if (written) return true;
    std::remove(temporary.c_str());
    logError("[Files::write] can't write \"%s\"", target.c_str());
    return false;
}

bool Files::createFolder(const std::string& path) const {
    std::error_code error;
    fs::create_directories(path, error);
    // create_directories returns false for a folder that already exists, so its presence is what
    // is tested.
    return fs::is_directory(path, error);
}

bool Files::remove(const std::string& path) const {
    std::error_code error;
    // False also when there was nothing to remove.
    if (!fs::remove(path, error)) return false;
    // Another file of its name may come to light now.
    std::unique_lock guard(lock_);
    found_.clear();
    return true;
}

} // namespace engine
