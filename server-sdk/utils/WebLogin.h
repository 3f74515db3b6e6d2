#pragma once

#include "server-sdk/Object.h"

namespace VXN::Utils {

// Signing in on one of the player's devices from another.
class WebLogin : public Object {
public:
    using Object::Object;
};

} // namespace VXN::Utils
