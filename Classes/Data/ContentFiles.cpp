/*
 * Lists the files of a game folder, through one walker that both public functions share. The
 * walker asks the archives first and turns to the app package if they don't have the folder; the
 * callers choose what to keep of the entries it reports.
 */
#include "Classes/Data/ContentFiles.h"

#include "corvel/files/BArchiveManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/game/BSystem.h"

#include <functional>

namespace {

void forEachEntry(const std::string& folder, const std::string& root, const std::function<void(const std::string& path, bool isFolder)>& call) {
    // "ui" and "ui/" both become "ui/", so an entry "a.json" is reported as "ui/a.json".
    const std::string start = folder.ends_with('/') ? folder : folder + '/';
    const auto hear = [&](const std::string& name, bool isFolder) {
        // Without leaving out "." and "..", filesBelow would walk into the same folders without
        // end.
        if (name != "." && name != ".." && name != ".DS_Store") call(start + name, isFolder);
        return true;
    };
    BArchiveManager* archives = BGameManager::getInstance()->getArchiveManager();
    const auto hearArchive = [&](const std::string&, const std::string& name, bool isFolder, void*) { return hear(name, isFolder); };
    if (archives && archives->enumerateFolder(start, hearArchive)) return;
    BSystem::enumerateFolder("assets/" + root, start, hear);
}

} // namespace

std::vector<std::string> filesIn(const std::string& folder, const std::string& root) {
    std::vector<std::string> files;
    forEachEntry(folder, root, [&](const std::string& path, bool isFolder) {
        if (!isFolder) files.push_back(path);
    });
    return files;
}

// Gives the folder's own files first, then those of each subfolder in turn. Every subfolder is
// looked up afresh, so one may come from an archive and the next from the package.
std::vector<std::string> filesBelow(const std::string& folder) {
    std::vector<std::string> files, folders;
    forEachEntry(folder, {}, [&](const std::string& path, bool isFolder) { (isFolder ? folders : files).push_back(path); });
    for (const std::string& below : folders) {
        const std::vector<std::string> more = filesBelow(below);
        files.insert(files.end(), more.begin(), more.end());
    }
    return files;
}
