#include "tools/game-server/PlayerStore.h"

#include "tools/game-server/Wire.h"

#include <algorithm>
#include <fcntl.h>
#include <fstream>
#include <unistd.h>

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

// Whoever dies on the way leaves the old file or the new one, never a part.
bool replaceFile(const std::filesystem::path& path, std::string_view bytes) {
    const std::string temporary = path.string() + ".new";
    const int file = ::open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    if (!syncAndClose(file, writeWhole(file, bytes))) return false;
    if (::rename(temporary.c_str(), path.c_str()) != 0) return false;

    const int folder = ::open(path.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    return folder >= 0 && syncAndClose(folder, true);
}

} // namespace

PlayerStore::PlayerStore(std::filesystem::path folder) : folder_(std::move(folder)) {
    std::error_code ignored;
    std::filesystem::create_directories(folder_, ignored);
    for (const auto& entry : std::filesystem::directory_iterator(folder_, ignored)) {
        if (entry.path().extension() != ".json") continue;
        std::ifstream file(entry.path());
        const Json json = Json::parse(file, nullptr, false);
        try {
            players_[entry.path().stem()] = json.get<Player>();
        } catch (const Json::exception& error) {
            fprintf(stderr, "PlayerStore: cannot read %s: %s\n", entry.path().c_str(), error.what());
        }
    }
}

const Player* PlayerStore::find(const std::string& id) const {
    const auto found = players_.find(id);
    return found == players_.end() ? nullptr : &found->second;
}

const Player* PlayerStore::inSession(const std::string& session) const {
    if (session.empty()) return nullptr;
    for (const auto& [id, player] : players_)
        if (player.hasSession(session)) return &player;
    return nullptr;
}

Player PlayerStore::opening(const std::string& account, const std::string& device) const {
    const Player* latestHere = nullptr;
    for (const auto& [id, player] : players_) {
        if (!account.empty() && player.account == account) return player;
        const bool later = !latestHere || player.lastOpened > latestHere->lastOpened;
        if (later && player.playedOn(device)) latestHere = &player;
    }
    if (latestHere && (account.empty() || latestHere->account.empty())) return *latestHere;

    Player newcomer;
    newcomer.id = randomIdentifier();
    return newcomer;
}

bool PlayerStore::save(const Player& player) {
    const std::string bytes = Json(player).dump(1, ' ', false, Json::error_handler_t::replace);
    if (!replaceFile(folder_ / (player.id + ".json"), bytes)) {
        fprintf(stderr, "PlayerStore: cannot write the file of player %s\n", player.id.c_str());
        return false;
    }
    players_[player.id] = player;
    return true;
}

} // namespace gameserver
