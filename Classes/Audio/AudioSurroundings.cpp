#include "Classes/Audio/AudioSurroundings.h"

#include "corvel/game/BSystem.h"

std::vector<std::string> AudioSurroundings::filesBelow(const std::string& folder) {
    std::vector<std::string> files;
    BSystem::enumerateFolder("assets/", folder, [&](const std::string& name, bool isFolder) {
        const std::string path = folder + (folder.ends_with("/") ? "" : "/") + name;
        const std::vector<std::string> found = isFolder ? filesBelow(path) : std::vector{path};
        files.insert(files.end(), found.begin(), found.end());
        return true;
    });
    return files;
}
