#include "tools/game-server/PlayerStore.h"

#include "tools/game-server/Disk.h"
#include "tools/game-server/Wire.h"

#include <algorithm>

namespace gameserver {

PlayerStore::PlayerStore(std::filesystem::path folder) : folder_(std::move(folder)) {
    std::error_code ignored;
    std::filesystem::create_directories(folder_, ignored);
    for (const auto& entry : std::filesystem::directory_iterator(folder_, ignored)) {
        if (entry.path().extension() == ".json") complete_ &= readKept(entry.path(), players_[entry.path().stem()]);
    }
}

const Player* PlayerStore::find(const std::string& id) const {
    const auto found = players_.find(id);
    return found == players_.end() ? nullptr : &found->second;
}

const Player* PlayerStore::inSession(const std::string& session) const {
    if (session.empty()) return nullptr;
    for (const auto& [id, player] : players_)
        if (player.findSession(session)) return &player;
    return nullptr;
}

Player PlayerStore::opening(const std::string& account, const std::string& device, const std::string& makerAccount) const {
    for (const auto& [id, player] : players_)
        if (!makerAccount.empty() && player.makerAccount == makerAccount) return player;

    const Player* latestHere = nullptr;
    for (const auto& [id, player] : players_) {
        if (!player.makerAccount.empty()) continue;
        if (!account.empty() && player.account == account) return player;
        const bool later = !latestHere || player.lastOpened > latestHere->lastOpened;
        if (later && player.playedOn(device)) latestHere = &player;
    }
    if (latestHere && (account.empty() || latestHere->account.empty())) return *latestHere;

    Player newcomer;
    newcomer.id = randomIdentifier();
    return newcomer;
}

std::vector<std::string> PlayerStore::identifiers() const {
    std::vector<std::string> all;
    for (const auto& [id, player] : players_) all.push_back(id);
    return all;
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
