#pragma once

#include "server-sdk/context/Reward.h"

namespace VXN::Context {

class DailyReward : public Reward {
public:
    DailyReward(const Object* parent, const Json& entry) : Reward(parent, entry, 1) {}

    std::int32_t GetDay() const { return NumberOf<std::int32_t>(GetRootData(), "tot", -1); }
};

} // namespace VXN::Context
