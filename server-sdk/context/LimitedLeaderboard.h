#pragma once

#include "server-sdk/context/Leaderboard.h"

namespace VXN::Context {

// A leaderboard that players have to enter.
class LimitedLeaderboard : public Leaderboard {
public:
    LimitedLeaderboard(const Object* parent, const Json& entry)
        : Leaderboard(parent, entry, 1), registered_(BoolOf(entry, "exists")) {}

    std::uint64_t GetRegistrationStartTime() const { return NumberOf<std::uint64_t>(GetRootData(), "reg"); }
    bool IsRegistered() const { return registered_; }
    void SetRegistered(bool registered) { registered_ = registered; }

    bool CanRegister() const;
    // True when the server was asked; IsRegistered follows its answer.
    bool Register(bool force) { return RegisterWith(nullptr, force); }
    bool RegisterWith(const char* nick, bool force);

private:
    bool registered_;
};

} // namespace VXN::Context
