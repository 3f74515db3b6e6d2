#pragma once

#include "Classes/Server/ServerTypes.h"

#include <optional>
#include <string>

// A downloaded zip whose files are to lie loose in the content folder, which ends in "/". For any thread.
class PackArchive {
public:
    // All or nothing: of a damaged archive, or one with a name that leads out of the folder, nothing stays.
    // Nothing is answered where all went well, and SDE_NO_SPACE where the archive is good.
    static std::optional<eServerDlcError> uncompress(const std::string& zipPath, const std::string& folder);
    static bool isUncompressed(const std::string& zipPath, const std::string& folder);
    // Folders stay.
    static void deleteUncompressedFilesFromArchive(const std::string& zipPath, const std::string& folder);
};
