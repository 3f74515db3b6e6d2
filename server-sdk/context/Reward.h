#pragma once

#include "server-sdk/context/BaseData.h"

#include <cstdint>
#include <string>
#include <vector>

namespace VXN::Context {

// A reward that waits to be claimed.
class Reward : public BaseData {
public:
    static constexpr std::int32_t DailyCode = 1;

    using BaseData::BaseData;

    std::string GetIdentifier() const { return TextOf(GetRootData(), "rid"); }
    std::int32_t GetCode() const { return NumberOf<std::int32_t>(GetRootData(), "code"); }
    const Json& GetData() const { return MemberOf(GetRootData(), "data"); }

    // The other reward is claimed together with this one, before it.
    Reward* Combine(const Reward* other) { return CombineWithData(nullptr, other); }
    Reward* CombineWithData(const Json& data, const Reward* other);
    bool Claim(bool force) { return ClaimWithData(nullptr, force); }
    bool ClaimWithData(const Json& data, bool force);

private:
    std::vector<Json> claims_;
};

} // namespace VXN::Context
