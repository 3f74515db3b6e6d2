#pragma once

#include "server-sdk/context/BaseData.h"

#include <cstdint>
#include <string>

namespace VXN::Context {

// Something the server wants the game to know. It lives only while listeners are told.
class Warning : public BaseData {
public:
    static constexpr std::int32_t UpdateAvailable = 10;

    using BaseData::BaseData;

    std::int32_t GetCode() const { return NumberOf<std::int32_t>(GetRootData(), "code"); }
    std::string GetMsg() const { return TextOf(GetRootData(), "msg"); }
    const Json& GetData() const { return MemberOf(GetRootData(), "data"); }
    // The code if the game can do something about it, else 0.
    std::int32_t GetWarningCode() const { return GetCode() == UpdateAvailable ? UpdateAvailable : 0; }
};

} // namespace VXN::Context
