#pragma once

#include "server-sdk/context/BaseData.h"

#include <cstdint>
#include <string>

namespace VXN::Context {

// A special offer. Times are the server's, in milliseconds.
class Offer : public BaseData {
public:
    enum class State { NotStarted = 0, Active = 1, Ended = 2, NoServerTime = 3 };

    using BaseData::BaseData;

    std::string GetIdentifier() const { return TextOf(GetRootData(), "oid"); }
    std::int32_t GetCode() const { return NumberOf<std::int32_t>(GetRootData(), "code"); }
    std::uint64_t GetStartTimeStamp() const { return NumberOf<std::uint64_t>(GetRootData(), "start"); }
    std::uint64_t GetEndTimeStamp() const { return NumberOf<std::uint64_t>(GetRootData(), "end"); } // 0 is never
    std::string GetData() const { return TextOf(GetRootData(), "data"); }
    State GetState() const;
};

} // namespace VXN::Context
