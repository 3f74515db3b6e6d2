#pragma once

#include "server-sdk/context/Leaderboard.h"
#include "server-sdk/modules/CachedDataModule.h"

namespace VXN::Modules {

class Leaderboard : public CachedDataModule<Context::Leaderboard> {
public:
    explicit Leaderboard(Object* parent = nullptr);
};

} // namespace VXN::Modules
