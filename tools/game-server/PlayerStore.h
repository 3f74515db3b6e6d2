#pragma once

#include "tools/game-server/Player.h"

#include <filesystem>
#include <map>

namespace gameserver {

// The players of a folder, one file each. Files are named by identifiers made here, never by what a client sent.
class PlayerStore {
public:
    explicit PlayerStore(std::filesystem::path folder);

    // False where a file couldn't be read: its player would be taken for a new one.
    bool isComplete() const { return complete_; }
    const Player* find(const std::string& id) const;
    const Player* inSession(const std::string& session) const;
    // The player who opens a session: the account's, else the device's latest. A device's progress moves to the first
    // account that signs in on it; nobody yet gives a new player, who gets a file with the first save.
    // The maker's account goes before the platform's, and its player opens for nobody else.
    Player opening(const std::string& account, const std::string& device, const std::string& makerAccount = {}) const;
    std::vector<std::string> identifiers() const;

    // Returns once the file is safely on the disk. On failure everything is as before.
    bool save(const Player& player);

private:
    std::filesystem::path folder_;
    std::map<std::string, Player> players_;
    bool complete_ = true;
};

} // namespace gameserver
