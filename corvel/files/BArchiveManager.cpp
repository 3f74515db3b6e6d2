/*
 * Keeps open archives in a map sorted by priority number and answers a lookup by asking them in
 * that order until one has something. An archive is opened first and put into the map by install
 * afterwards, so lookups never meet a half-open one. Plain lookups hold lock_ from start to end.
 * Folder walks run on a copy of the map, and getDataSafe holds an occupation instead, so that
 * callbacks and long reads don't block other threads.
 */
#include "corvel/files/BArchiveManager.h"

#include "corvel/files/BArchiveFileZip.h"
#include "engine/core/Trace.h"
#include "engine/host/MessageBox.h"

#include <algorithm>
#include <optional>

namespace {

// Keeps an archive from going.
class Visit {
public:
    // Takes one occupation and gives it back in the destructor, whichever way the scope is left.
    // Make it while lock_ is held, or the archive could go between being found and being occupied.
    explicit Visit(BArchiveFile& archive) : archive_(archive) { archive.occupy(); }
    ~Visit() { archive_.freeOccupation(); }
    // A copy would give the same occupation back twice.
    Visit(const Visit&) = delete;
    BArchiveFile* operator->() const { return &archive_; }

private:
    BArchiveFile& archive_;
};

} // namespace

std::unique_ptr<BArchiveFile> BArchiveManager::createArchiveFile(eArchiveType type) const {
    return type == AT_ZIP ? std::make_unique<BArchiveFileZip>() : nullptr;
}

bool BArchiveManager::addArchive(const std::string& path, eArchiveType type, uint32_t priority, const std::string& password) {
    auto archive = createArchiveFile(type);
    if (!archive) return false;
    engine::trace("[ BArchiveManager addArchive]. Open: %s", path.c_str());
    // Opened before lock_ is taken, so lookups go on meanwhile. When it fails, the archive that
    // already has this priority stays in place.
    const bool opened = archive->openArchive(path, password, true, 1);
    if (opened) install(std::move(archive), path, priority);
    engine::trace("[ BArchiveManager addArchive]. Finish: %s", path.c_str());
    return opened;
}

bool BArchiveManager::addArchiveWithCache(const std::string& path, const std::string& cachePath, eArchiveType type, uint32_t priority,
                                          const std::string& password) {
    const auto complain = [&] { engine::showMessageBox("Archive \"" + path + "\" cannot be opened.", "BArchiveManager ERROR!"); };
    auto archive = createArchiveFile(type);
    if (!archive) {
        complain();
        return false;
    }
    engine::trace("[ BArchiveManager addArchiveWithCache]. Open: %s", path.c_str());
    const bool opened = archive->openArchive(path, password, false, 1);
    // The index can be read once the archive is open, hence the order. If the cache file is
    // refused, nothing is installed and the result is false without a message box; the box is kept
    // for an unknown type or a failed opening.
    const bool indexed = opened && archive->uploadCacheFile(cachePath);
    if (indexed) install(std::move(archive), path, priority);
    engine::trace("[ BArchiveManager addArchiveWithCache]. Finish: %s", path.c_str());
    if (!opened) complain();
    return indexed;
}

void BArchiveManager::install(std::unique_ptr<BArchiveFile> archive, const std::string& path, uint32_t priority) {
    std::shared_ptr<BArchiveFile> other = std::move(archive); // goes after the lock: it waits for its readers
    const std::lock_guard guard(lock_);
    // For a new priority this makes an empty pointer, so null means that nothing is being
    // replaced.
    auto& place = archives_[priority];
    if (place) engine::trace("[BArchiveManager]: Archive with %u priority already exists! replacing with \"%s\" archive.", priority, path.c_str());
    std::swap(place, other);
}

void BArchiveManager::delArchive(uint32_t priority) {
    // Declared ahead of the guard so that it is destroyed after it: the archive then ends with the
    // lock already free.
    std::shared_ptr<BArchiveFile> removed;
    const std::lock_guard guard(lock_);
    const auto found = archives_.find(priority);
    if (found == archives_.end()) return;
    removed = std::move(found->second);
    archives_.erase(found);
}

void BArchiveManager::saveLoadedArchivesCache(const std::string& folder, const std::string& suffix) {
    const std::lock_guard guard(lock_);
    for (const auto& [priority, archive] : archives_) {
        std::string name = archive->getArchiveFileName();
        // "packs/base.v2.zip" becomes "base.v2.zip" and then "base", as the cut is at the first
        // point. Without a slash, rfind gives npos, and npos + 1 is 0, which keeps the whole name.
        name = name.substr(name.rfind('/') + 1);
        name = name.substr(0, name.find('.'));
        archive->saveCacheFile(folder + (folder.ends_with('/') ? "" : "/") + name + suffix);
    }
}

bool BArchiveManager::isArchiveExists(const std::string& name) const {
    const std::lock_guard guard(lock_);
    for (const auto& [priority, archive] : archives_)
        if (archive->getArchiveName() == name) return true;
    return false;
}

// --- Folders

BArchiveManager::Archives BArchiveManager::archives() const {
    // The copied pointers share ownership, so an archive deleted during a walk lives until the
    // walk is over, and one added meanwhile isn't visited.
    const std::lock_guard guard(lock_);
    return archives_;
}

bool BArchiveManager::enumerateFolder(const std::string& folder, const BArchiveFile::EnumerateCallback& callback, void* userData) {
    for (const auto& [priority, archive] : archives())
        if (archive->enumerateFolder(folder, callback, userData)) return true;
    return false;
}

bool BArchiveManager::enumerateFolderInAllArchiveFiles(const std::string& folder, const BArchiveFile::EnumerateCallback& callback, void* userData) {
    bool found = false;
    // The call stands left of ||, otherwise the first success would keep the remaining archives
    // from being asked.
    for (const auto& [priority, archive] : archives()) found = archive->enumerateFolder(folder, callback, userData) || found;
    return found;
}

// --- Files

std::string BArchiveManager::getData(const std::string& name, bool terminated) {
    const std::lock_guard guard(lock_);
    // An empty result can mean an empty file as well as a missing one; isFileExist tells them
    // apart.
    std::string bytes;
    for (const auto& [priority, archive] : archives_)
        if (archive->loadFile(name, bytes, terminated)) return bytes;
    return {};
}

std::string BArchiveManager::getDataSafe(const std::string& name, bool terminated) {
    // Outside the block, so that the occupation outlasts the lock and covers the read below.
    std::optional<Visit> holder;
    {
        const std::lock_guard guard(lock_);
        const auto found = std::ranges::find_if(archives_, [&](const auto& entry) { return entry.second->isFileExist(name); });
        // The first archive that has the file decides. If it can't be occupied, the result is
        // empty and later archives aren't tried.
        if (found == archives_.end() || !found->second->isCanOccupy()) return {};
        holder.emplace(*found->second);
    }
    std::string bytes;
    (*holder)->loadFileSafe(name, bytes, terminated);
    return bytes;
}

std::string BArchiveManager::getFileData(const std::string&, const std::string&, size_t&) { return {}; }

std::string BArchiveManager::fullPathForFilename(const std::string& name) {
    const std::lock_guard guard(lock_);
    for (const auto& [priority, archive] : archives_)
        if (std::string path = archive->fullPathForFilename(name); !path.empty()) return path;
    return {};
}

bool BArchiveManager::isFileExist(const std::string& name) {
    const std::lock_guard guard(lock_);
    for (const auto& [priority, archive] : archives_)
        if (archive->isFileExist(name)) return true;
    return false;
}

bool BArchiveManager::isDirectoryExist(const std::string& name) {
    const std::lock_guard guard(lock_);
    for (const auto& [priority, archive] : archives_)
        if (archive->isDirectoryExist(name)) return true;
    return false;
}

size_t BArchiveManager::getFileSize(const std::string& name) {
    const std::lock_guard guard(lock_);
    // Zero counts as not found, so the search passes over an empty file and goes on to the next
    // archive.
    for (const auto& [priority, archive] : archives_)
        if (const size_t size = archive->getFileSize(name)) return size;
    return 0;
}
