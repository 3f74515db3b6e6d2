#pragma once

#include <string>

// Hears how loading goes and what happens to the player's account. Leaves the director when it is destroyed.
class GameDirectorListener {
public:
    virtual ~GameDirectorListener();

    virtual void onAllGameDataLoaded() {}
    virtual void onProgressReloaded() {}
    virtual void onDeactivateTokenReceived(const std::string& token) {}
    virtual void onSablewrightIDInfoUpdated() {}
    virtual void onSablewrightIDLoggedWithoutReload() {}
};
