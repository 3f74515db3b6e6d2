#pragma once

#include <string>
#include <string_view>

// A text from "settings.json" in the app package, where the passwords and keys of a build stand.
// Empty, with a log line, where there is none of this name.
std::string appSetting(std::string_view name);
