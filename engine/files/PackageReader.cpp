/*
 * Opens regular files directly under the package folder, past the hook and the search paths, and
 * reads them through a C stream that closes with the object.
 */
#include "engine/files/PackageReader.h"

#include "engine/files/Files.h"

#include <sys/stat.h>

namespace engine {

std::unique_ptr<PackageFile> PackageFile::open(std::string_view name) {
    const std::string path = Files::get().packageFolder() + std::string(name);
    struct stat facts {};
    // fopen can succeed on a folder, so the kind is checked first.
    if (stat(path.c_str(), &facts) != 0 || !S_ISREG(facts.st_mode)) return nullptr;
    std::FILE* file = std::fopen(path.c_str(), "rb");
    if (!file) return nullptr;
    return std::unique_ptr<PackageFile>(new PackageFile(file, facts.st_size));
}

size_t PackageFile::read(void* target, size_t bytes) { return std::fread(target, 1, bytes, file_.get()); }

int64_t PackageFile::seek(int64_t offset, int origin) {
    return fseeko(file_.get(), offset, origin) == 0 ? ftello(file_.get()) : -1;
}

// Measured against the length taken at opening.
int64_t PackageFile::remaining() const { return length_ - ftello(file_.get()); }

} // namespace engine
