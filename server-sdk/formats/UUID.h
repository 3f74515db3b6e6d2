#pragma once

#include <string>

namespace VXN::Utils {

class UUID {
public:
    // 36 characters, never the same twice on one device.
    static std::string Generate();
};

} // namespace VXN::Utils
