#pragma once

#include <string_view>

namespace engine {

// Writes one line, formatted as printf does. Callable from any thread.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);
// The same for what went wrong with a file, a server or a caller; counted, so that a test run can ask.
[[gnu::format(printf, 1, 2)]] void logError(const char* format, ...);
int errorsLogged();

// The system's log, in which other programs write too.
enum class LogPriority { Debug, Info, Warning, Error };
void systemLog(LogPriority priority, std::string_view tag, std::string_view text);

// Tells a receiver of every line besides writing it; for tests and for the tools. One at a time.
using LogReceiver = void (*)(std::string_view line);
void setLogReceiver(LogReceiver receiver);

} // namespace engine
