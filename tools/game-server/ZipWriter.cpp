#include "tools/game-server/ZipWriter.h"

#include <minizip/zip.h>
#include <sys/mman.h>
#include <unistd.h>

#include <fstream>
#include <sstream>
#include <utility>

namespace gameserver {

ZipWriter::ZipWriter() : memory_(memfd_create("zip", MFD_CLOEXEC)), zip_(zipOpen(path().c_str(), APPEND_STATUS_CREATE)) {}

ZipWriter::~ZipWriter() {
    zipClose(zip_, nullptr);
    close(memory_);
}

void ZipWriter::add(std::string_view name, std::string_view content) {
    const zip_fileinfo undated{.tmz_date = {.tm_mday = 1, .tm_year = 1980}};
    const int method = content.size() < 64 ? 0 : Z_DEFLATED; // what is that short would only grow
    zipOpenNewFileInZip(zip_, std::string(name).c_str(), &undated, nullptr, 0, nullptr, 0, nullptr, method, Z_DEFAULT_COMPRESSION);
    zipWriteInFileInZip(zip_, content.data(), static_cast<unsigned>(content.size()));
    zipCloseFileInZip(zip_);
}

std::string ZipWriter::finish() {
    zipClose(std::exchange(zip_, nullptr), nullptr);
    return (std::ostringstream() << std::ifstream(path(), std::ios::binary).rdbuf()).str();
}

} // namespace gameserver
