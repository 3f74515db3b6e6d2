#pragma once

#include <string>

// A downloaded zip whose files are to lie loose in the content folder, which ends in "/". For any thread.
class PackArchive {
public:
    // All or nothing: of a damaged archive, or one with a name that leads out of the folder, nothing stays.
    static bool uncompress(const std::string& zipPath, const std::string& folder);
    // Folders stay.
    static void deleteUncompressedFilesFromArchive(const std::string& zipPath, const std::string& folder);
};
