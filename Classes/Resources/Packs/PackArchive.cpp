#include "Classes/Resources/Packs/PackArchive.h"

#include "engine/core/Log.h"
#include "server-sdk/formats/Text.h"

#include <minizip/unzip.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <memory>
#include <optional>
#include <ranges>
#include <vector>

namespace {

using PackZip = std::unique_ptr<void, int (*)(unzFile)>;

struct PackEntry {
    std::string name;
    unz64_file_pos position;
    bool encrypted;

    bool isFolder() const { return name.ends_with('/'); }
};

PackZip openPack(const std::string& path) {
    PackZip zip(unzOpen64(path.c_str()), unzClose);
    if (!zip) engine::logError("can not open downloaded zip file %s", path.c_str());
    return zip;
}

// Nothing where one can't be read or may not be written.
std::optional<std::vector<PackEntry>> entriesOf(unzFile zip, const std::string& path) {
    unz_global_info64 archive;
    if (unzGetGlobalInfo64(zip, &archive) != UNZ_OK) {
        engine::logError("can not read file global info of %s", path.c_str());
        return std::nullopt;
    }
    std::vector<PackEntry> entries;
    while (entries.size() < archive.number_entry) {
        if (!entries.empty() && unzGoToNextFile(zip) != UNZ_OK) {
            engine::logError("can not read next file");
            return std::nullopt;
        }
        char name[512];
        unz_file_info64 info;
        unz64_file_pos position;
        if (unzGetCurrentFileInfo64(zip, &info, name, sizeof name, nullptr, 0, nullptr, 0) != UNZ_OK || info.size_filename >= sizeof name ||
            unzGetFilePos64(zip, &position) != UNZ_OK) {
            engine::logError("can not read file info");
            return std::nullopt;
        }
        const PackEntry& entry = entries.emplace_back(std::string(name, info.size_filename), position, (info.flag & 1) != 0);
        if (!VXN::IsInnerPath(std::string_view(entry.name).substr(0, entry.name.size() - entry.isFolder()))) {
            engine::logError("PackArchive: %s holds \"%s\", which is outside the content folder", path.c_str(), entry.name.c_str());
            return std::nullopt;
        }
    }
    return entries;
}

// Writes entries, and takes back all that it has written unless it is told to keep it.
class PackWriter {
public:
    PackWriter(unzFile zip, const std::string& folder) : zip_(zip), folder_(folder) {}
    ~PackWriter() {
        std::error_code ignored;
        for (const std::string& path : made_ | std::views::reverse) std::filesystem::remove(path, ignored);
    }

    bool write(const PackEntry& entry) { return createFolders(entry.name) && (entry.isFolder() || writeFile(entry)); }
    void keep() { made_.clear(); }
    // Nothing is wrong with the archive.
    bool lacksSpace() const { return lacksSpace_; }

private:
    bool createFolders(const std::string& name) {
        for (size_t slash = name.find('/'); slash != std::string::npos; slash = name.find('/', slash + 1)) {
            const std::string path = folder_ + name.substr(0, slash);
            std::error_code error;
            if (std::filesystem::create_directory(path, error)) made_.push_back(path);
            if (!error) continue;
            lacksSpace_ = error == std::errc::no_space_on_device;
            engine::logError("can not create directory %s", path.c_str());
            return false;
        }
        return true;
    }

    bool writeFile(const PackEntry& entry) {
        if (entry.encrypted || unzGoToFilePos64(zip_, &entry.position) != UNZ_OK || unzOpenCurrentFile(zip_) != UNZ_OK) {
            engine::logError("can not open file %s", entry.name.c_str());
            return false;
        }
        const std::string path = folder_ + entry.name;
        std::ofstream out(path, std::ios::binary);
        if (!out) {
            lacksSpace_ = errno == ENOSPC;
            engine::logError("can not open destination file %s", path.c_str());
            return false;
        }
        made_.push_back(path);

        char block[8192];
        int result = 0;
        while (out && (result = unzReadCurrentFile(zip_, block, sizeof block)) > 0) out.write(block, result);
        out.close();
        if (!out) {
            lacksSpace_ = errno == ENOSPC;
            engine::logError("can not write zip file %s, error code is %d", entry.name.c_str(), errno);
            return false;
        }
        if (result == 0) result = unzCloseCurrentFile(zip_); // compares the checksum
        if (result != UNZ_OK) engine::logError("can not read zip file %s, error code is %d", entry.name.c_str(), result);
        return result == UNZ_OK;
    }

    unzFile zip_;
    const std::string& folder_;
    std::vector<std::string> made_;
    bool lacksSpace_ = false;
};

} // namespace

std::optional<eServerDlcError> PackArchive::uncompress(const std::string& zipPath, const std::string& folder) {
    const PackZip zip = openPack(zipPath);
    const auto entries = zip ? entriesOf(zip.get(), zipPath) : std::nullopt;
    if (!entries) return SDE_OTHER;

    PackWriter writer(zip.get(), folder);
    for (const PackEntry& entry : *entries)
        if (!writer.write(entry)) return writer.lacksSpace() ? SDE_NO_SPACE : SDE_OTHER;
    writer.keep();
    return std::nullopt;
}

bool PackArchive::isUncompressed(const std::string& zipPath, const std::string& folder) {
    const PackZip zip = openPack(zipPath);
    const auto entries = zip ? entriesOf(zip.get(), zipPath) : std::nullopt;
    std::error_code ignored;
    return entries && std::ranges::all_of(*entries, [&](const PackEntry& entry) { return std::filesystem::exists(folder + entry.name, ignored); });
}

void PackArchive::deleteUncompressedFilesFromArchive(const std::string& zipPath, const std::string& folder) {
    const PackZip zip = openPack(zipPath);
    const auto entries = zip ? entriesOf(zip.get(), zipPath) : std::nullopt;
    if (!entries) return;

    std::error_code ignored;
    for (const PackEntry& entry : *entries)
        if (!entry.isFolder()) std::filesystem::remove(folder + entry.name, ignored);
}
