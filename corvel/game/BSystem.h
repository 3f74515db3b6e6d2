#pragma once

#include <functional>
#include <string>

// The device, as the framework sees it.
class BSystem {
public:
    using FolderCallback = std::function<void(const std::string& name, bool isFolder)>;
    static bool enumerateFolder(const std::string& base, const std::string& folder, const FolderCallback& callback);
};
