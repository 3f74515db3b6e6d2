#include "server-sdk/context/DLCFile.h"

#include "server-sdk/device/Utils.h"
#include "server-sdk/formats/Text.h"

namespace VXN::Context {

DLCFile::DLCFile(DLC* owner, std::string name, std::string path)
    : owner_(owner), name_(std::move(name)), path_(std::move(path)), cdnEnabled_(false) {}

DLCFile DLCFile::FromList(DLC* owner, const std::string& name, const Json& entry) {
    DLCFile file(owner, name, TextOf(entry, "p"));
    file.hash_ = TextOf(entry, "h");
    file.size_ = NumberOf<std::int64_t>(entry, "s");
    file.unpackedSize_ = NumberOf<std::int64_t>(entry, "su");
    file.cdnEnabled_ = BoolOf(entry, "cdn", true);
    return file;
}

std::string DLCFile::GetFolder() const {
    std::string folder = localPath_.empty() ? "DLC/" : localPath_;
    fixPathSeparators(folder);
    return folder;
}

std::string DLCFile::GetDownloadPath() const {
    std::string path = GetFolder() + name_;
    fixPathSeparators(path);
    return path;
}

// "x.zip" holds "x".
std::string DLCFile::GetFilePath() const {
    std::string path = GetDownloadPath();
    if (!noUnzip_ && path.ends_with(".zip")) path.resize(path.size() - 4);
    return path;
}

bool DLCFile::IsEnoughSpaceOnDevice() const {
    const std::int64_t needed = unpackedSize_ ? unpackedSize_ : size_;
    return owner_->GetUtils()->GetFreeSpaceOnDevice() >= static_cast<std::uint64_t>(needed);
}

} // namespace VXN::Context
