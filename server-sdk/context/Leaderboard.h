#pragma once

#include "server-sdk/context/BaseData.h"

#include <cstdint>
#include <string>

namespace VXN::Context {

class Leaderboard : public BaseData {
public:
    using BaseData::BaseData;

    std::string GetIdentifier() const { return TextOf(GetRootData(), "lid"); }
    std::string GetName() const { return TextOf(GetRootData(), "name"); }
    std::string GetData() const { return TextOf(GetRootData(), "data"); }
    std::uint64_t GetStartTime() const { return NumberOf<std::uint64_t>(GetRootData(), "start"); }
    std::uint64_t GetEndTime() const { return NumberOf<std::uint64_t>(GetRootData(), "end"); }
};

} // namespace VXN::Context
