#include "server-sdk/context/Offer.h"

#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"

namespace VXN::Context {

Offer::State Offer::GetState() const {
    const std::uint64_t now = GetUtils()->GetHelper()->GetCurrentServerTimeStampInMillis();
    if (!now) return State::NoServerTime;
    if (now < GetStartTimeStamp()) return State::NotStarted;
    const std::uint64_t end = GetEndTimeStamp();
    return end && now >= end ? State::Ended : State::Active;
}

} // namespace VXN::Context
