#include "app/LocalServer.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <thread>
#include <vector>

namespace {

constexpr int notFound = 127; // no exit code of the server's own

pid_t spawn(const std::vector<std::string>& command, const std::string& logPath) {
    std::vector<char*> arguments;
    for (const std::string& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    const int log = open(logPath.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    const pid_t parent = getpid(), child = log < 0 ? -1 : fork();
    if (child < 0) engine::logError("[LocalServer] can't start the server and keep its log in \"%s\": %s", logPath.c_str(), std::strerror(errno));
    if (child == 0) {
        // The copy has none of the other threads, and some of their locks: system calls only.
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        setsid(); // a Ctrl-C is for the game, which has its last progress to send
        dup2(log, STDOUT_FILENO);
        if (getppid() == parent) execv(arguments[0], arguments.data());
        _exit(notFound);
    }
    close(log);
    return child;
}

// The server's first line is its address, if it comes up. Else it says why, to whoever sees the game's own lines.
int portIn(const std::string& logPath) {
    std::ifstream log(logPath);
    std::string address;
    return std::getline(log, address) && !log.eof() ? engine::toInt(address.substr(address.rfind(':') + 1)) : 0;
}

} // namespace

LocalServer::LocalServer(const std::string& folder) {
    const std::filesystem::path beside = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    const std::filesystem::path packs = std::filesystem::path(engine::Files::get().packageFolder()).parent_path() += "-packs";
    const std::string logPath = folder + "/log.txt";
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    process_ = spawn({beside / "game-server", "--players", folder + "/players", "--settings", beside / "server-settings.json", "--packs", packs,
                      "--keys", engine::Files::get().packageFolder() + "settings.json"}, logPath);

    int status = 0;
    while (process_ > 0 && !(port_ = portIn(logPath))) {
        if (waitpid(process_, &status, WNOHANG) != 0) process_ = -1;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    const bool hasSaidWhy = WIFEXITED(status) && WEXITSTATUS(status) != notFound;
    if (!port_ && !hasSaidWhy) engine::logError("[LocalServer] \"%s\" doesn't run", (beside / "game-server").c_str());
}

LocalServer::~LocalServer() {
    if (process_ <= 0) return;
    kill(process_, SIGTERM);
    waitpid(process_, nullptr, 0);
}
