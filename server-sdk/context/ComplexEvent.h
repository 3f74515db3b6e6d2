#pragma once

#include "server-sdk/context/Event.h"

namespace VXN::Context {

// An event that asks the game to do something.
class ComplexEvent : public Event {
public:
    ComplexEvent(const Object* parent, const Json& entry) : Event(parent, entry, 1) {}

    std::int32_t GetAction() const { return NumberOf<std::int32_t>(GetRootData(), "action"); }
    const Json& GetValue() const { return MemberOf(GetRootData(), "value"); }
    std::string GetFlag() const { return TextOf(GetRootData(), "flag"); }
};

} // namespace VXN::Context
