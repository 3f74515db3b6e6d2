#include "Classes/Audio/AudioSurroundings.h"

#include "corvel/game/BSystem.h"

std::vector<std::string> AudioSurroundings::filesBelow(const std::string& folder) {
    std::vector<std::string> files;
    BSystem::enumerateFolder("assets/", folder, [&](const std::string& name, bool isFolder) {
        const std::string path = folder + (folder.ends_with("/") ? "" : "/") + name;
        if (!isFolder) return files.push_back(path);
        const std::vector<std::string> below = filesBelow(path);
        files.insert(files.end(), below.begin(), below.end());
    });
    return files;
}
