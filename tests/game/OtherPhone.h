#pragma once

#include "tools/game-server/Service.h"

// Another phone of the player's, which speaks with the server by itself.
class OtherPhone {
public:
    explicit OtherPhone(gameserver::Service& server) : server_(server) {}

    // The first thing it says is to open its session, which is empty where the server refuses it.
    gameserver::Json says(const char* command, const gameserver::Json& parameters) {
        const gameserver::Json data = {{"ccd", {parameters}}, {"sess", {{"sid", session_}}}, {"ri", ++requests_}};
        const gameserver::Json answer = server_.answer(gameserver::Batch({{"cmd", command}, {"data", data}}), nullptr).json;
        if (session_.empty()) session_ = answer.value(gameserver::Json::json_pointer("/data/ccrd/0/sid"), "");
        return answer;
    }
    const std::string& session() const { return session_; }

private:
    gameserver::Service& server_;
    std::string session_;
    uint64_t requests_ = 0;
};
