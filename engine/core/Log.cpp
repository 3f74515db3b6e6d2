/*
 * Writes formatted lines to stderr and hands each to a receiver if one is set. The public
 * functions format their arguments and pass the text to write; errors are also counted, and
 * detailed output depends on an environment variable.
 */
#include "engine/core/Log.h"

#include "engine/core/Trace.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <string>

namespace engine {

namespace {
std::atomic<int> errors = 0;
// Atomic, like the count, so that it can be changed while other threads are logging.
std::atomic<LogReceiver> receiver = nullptr;

bool isVerbose() {
    // Looked up once, at the first call, so later changes have no effect. Being set is enough,
    // whatever the value.
    static const bool verbose = std::getenv("VERBOSE_LOG") != nullptr;
    return verbose;
}

void write(std::string_view line) {
    // One call for the whole line, so that lines of several threads don't mix.
    const std::string text = std::string(line) + '\n';
    std::fwrite(text.data(), 1, text.size(), stderr);
    // Loaded once, so the pointer tested is the one called even if another thread swaps it. The
    // receiver gets the line without its line break.
    if (const auto receive = receiver.load()) receive(line);
}

std::string formatted(const char* format, va_list arguments) {
    va_list again;
    // Each vsnprintf uses up its argument list, and two are needed: one to measure, one to write.
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, again);
    va_end(again);
    // Covers both an empty text and a format that failed.
    if (length <= 0) return {};
    std::string text(static_cast<size_t>(length), '\0');
    // The extra byte is for the closing zero, which falls on the string's own.
    std::vsnprintf(text.data(), text.size() + 1, format, arguments);
    return text;
}
} // namespace

void log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(formatted(format, arguments));
    va_end(arguments);
}

void trace(const char* format, ...) {
    if (!isVerbose()) return;
    va_list arguments;
    va_start(arguments, format);
    write(formatted(format, arguments));
    va_end(arguments);
}

void logError(const char* format, ...) {
    ++errors;
    va_list arguments;
    va_start(arguments, format);
    write("ERROR " + formatted(format, arguments));
    va_end(arguments);
}

int errorsLogged() { return errors; }

void systemLog(LogPriority priority, std::string_view tag, std::string_view text) {
    // Indexed by the priority's number, so the order must match LogPriority, whose values have to
    // stay within 0 to 3.
    static constexpr char letters[] = {'D', 'I', 'W', 'E'};
    const std::string line = std::string(1, letters[static_cast<int>(priority)]) + "/" + std::string(tag) + ": " + std::string(text);
    if (priority != LogPriority::Debug || isVerbose()) write(line);
    else if (const auto receive = receiver.load()) receive(line);
}

void setLogReceiver(LogReceiver r) { receiver = r; }

} // namespace engine
