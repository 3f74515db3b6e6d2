#include "tools/game-server/Disk.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <thread>

namespace gameserver {

namespace {

bool writeWhole(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written <= 0) return false;
        bytes.remove_prefix(static_cast<size_t>(written));
    }
    return true;
}

bool syncAndClose(int file, bool good) {
    good = ::fsync(file) == 0 && good;
    return ::close(file) == 0 && good;
}

// Where no player's file fits, the game would wait for its server for ever.
std::error_code lookForRoom(const std::filesystem::path& folder) {
    const std::filesystem::path trial = folder / "trial";
    std::error_code error;
    if (!replaceFile(trial, std::string(100'000, ' '))) error.assign(errno, std::generic_category());
    ::unlink(trial.c_str());
    return error;
}

} // namespace

bool replaceFile(const std::filesystem::path& path, std::string_view bytes) {
    const std::string temporary = path.string() + ".new";
    const int file = ::open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    if (!syncAndClose(file, writeWhole(file, bytes))) {
        ::unlink(temporary.c_str()); // which may be the last space there is
        return false;
    }
    if (::rename(temporary.c_str(), path.c_str()) != 0) return false;

    const int folder = ::open(path.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    return folder >= 0 && syncAndClose(folder, true);
}

std::error_code takeFolder(const std::filesystem::path& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error) return error;
    const int opened = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); // it stays open
    for (int tries = 30; tries > 0; --tries) {
        if (opened >= 0 && ::flock(opened, LOCK_EX | LOCK_NB) == 0) return lookForRoom(folder);
        error.assign(errno, std::generic_category());
        if (error != std::errc::operation_would_block) break;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return error;
}

} // namespace gameserver
