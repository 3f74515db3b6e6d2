#pragma once

#include <string>

// Passes the tags of the remote configuration on to the game's server.
class FirebaseConfigHelper {
public:
    static FirebaseConfigHelper& getInstance();

    // Fetches them, anew for another player than the last, and sends them when they are there.
    void init();

private:
    void sendTags() const;

    std::string playerID_; // of the last fetch
};
