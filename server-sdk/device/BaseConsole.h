#pragma once

#include "server-sdk/Object.h"

#include <atomic>
#include <cstdarg>
#include <functional>
#include <mutex>
#include <string>

namespace VXN::Utils {

class RequestData;

// The SDK's log. Colour tags in a line ("<green>%s</>") are for readers of the source and of colour consoles;
// they are taken out before the line reaches the platform's log.
class BaseConsole : public Object {
public:
    enum class LogType { Console = 0, Trace = 1, Info = 2, Warning = 3, Error = 4 };
    // 0: only Console and Error; 1: Trace as well; from 2 on everything.
    using LogLevel = int;
    // True when the line needs no further writing.
    using OnLog = std::function<bool(LogType, const std::string&)>;

    explicit BaseConsole(LogLevel level, const Object* parent = nullptr) : Object(parent), level_(level) {}

    // False when the level drops the line.
    [[gnu::format(printf, 3, 4)]] bool Log(LogType type, const char* format, ...);
    virtual bool Log(LogType type, const char* format, std::va_list arguments);
    static const char* GetLogLevelName(LogType type);

    virtual void SetLogLevel(LogLevel level) { level_ = level; }
    virtual LogLevel GetLogLevel() const { return level_; }
    // Both are meant for the set-up, before other threads log.
    virtual void SetOnLogCallback(OnLog callback) { callback_ = std::move(callback); }

    // What a line looks like in this console, and in plain text.
    virtual std::string ReplaceSpecialChars(const std::string& text) const { return ClearSpecialChars(text); }
    virtual std::string ClearSpecialChars(const std::string& text) const;

    // Sees every request just before it is sent.
    virtual void OnBeforeSend(RequestData* data) {}

private:
    bool Passes(LogType type) const;

    std::atomic<LogLevel> level_;
    OnLog callback_;
    std::mutex writing_;
};

} // namespace VXN::Utils
