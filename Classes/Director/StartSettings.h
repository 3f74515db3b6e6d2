#pragma once

#include <optional>
#include <string>

// What whoever starts the game may decide in its place.
struct StartSettings {
    struct Server {
        std::string host = "127.0.0.1";
        int port = 8080;
    };

    std::optional<Server> server; // in place of the one that the main configuration names
    std::string storyJump;        // such as "CH3" or "CH7@ABS": the player begins there, whatever was saved
};
