#pragma once

#include "server-sdk/context/BaseData.h"

#include <cstdint>
#include <string>
#include <vector>

namespace VXN::Context {

// Something that happened to the player on the server, until the game reports it as handled.
class Event : public BaseData {
public:
    using BaseData::BaseData;

    std::string GetIdentifier() const { return TextOf(GetRootData(), "eid"); }
    std::int32_t GetCode() const { return NumberOf<std::int32_t>(GetRootData(), "code"); }

    // The other event is reported together with this one.
    Event* Combine(const Event* other);
    void Handle(bool force);

private:
    std::vector<std::string> combined_;
};

} // namespace VXN::Context
