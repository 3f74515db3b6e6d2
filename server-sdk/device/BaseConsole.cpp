#include "server-sdk/device/BaseConsole.h"

#include "server-sdk/device/Utils.h"
#include "server-sdk/formats/Text.h"

#include <cstdio>

namespace VXN::Utils {

bool BaseConsole::Log(LogType type, const char* format, ...) {
    std::va_list arguments;
    va_start(arguments, format);
    const bool written = Log(type, format, arguments);
    va_end(arguments);
    return written;
}

bool BaseConsole::Log(LogType type, const char* format, std::va_list arguments) {
    if (!Passes(type)) return false;

    char line[16384];
    std::vsnprintf(line, sizeof line, format, arguments);
    const std::string text = ReplaceSpecialChars(line);
    if (callback_ && callback_(type, text)) return true;

    const std::lock_guard writing(writing_);
    Utils::Print(text);
    return true;
}

bool BaseConsole::Passes(LogType type) const {
    if (type == LogType::Console || type == LogType::Error) return true;
    const LogLevel level = level_;
    return level >= 2 || (level == 1 && type == LogType::Trace);
}

const char* BaseConsole::GetLogLevelName(LogType type) {
    switch (type) {
    case LogType::Console: return "VXN::CONSOLE";
    case LogType::Trace: return "VXN::TRACE";
    case LogType::Info: return "VXN::INFO";
    case LogType::Warning: return "VXN::WARNING";
    case LogType::Error: return "VXN::ERROR";
    }
    return "VXN";
}

std::string BaseConsole::ClearSpecialChars(const std::string& text) const {
    std::string clear = text;
    for (const char* tag : {"<red>", "<blue>", "<yellow>", "<green>", "</>"}) stringReplaceAll(clear, tag, "");
    return clear;
}

} // namespace VXN::Utils
