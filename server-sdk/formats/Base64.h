#pragma once

#include <string>
#include <string_view>

namespace VXN::Utils {

// The standard alphabet with "=" at the end.
class Base64 {
public:
    static std::string Encode(std::string_view bytes);
    // Ends at the first "=" or foreign character.
    static std::string Decode(std::string_view text);
};

} // namespace VXN::Utils
