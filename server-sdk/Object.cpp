#include "server-sdk/Object.h"

#include "server-sdk/Manager.h"
#include "server-sdk/device/BaseConsole.h"

#include <cstdarg>
#include <map>

namespace VXN {

namespace {

using LogType = Utils::BaseConsole::LogType;

std::map<int, bool> features;

} // namespace

Object::Object(const Object* parent) {
    if (parent) links_ = parent->links_;
}

void Object::RunOnMainThread(Task task) {
    if (links_.manager) links_.manager->RunOnMainThread(std::move(task));
}

void Object::Setup(Object* source) {
    if (!source) return Clear();
    links_ = source->links_;
}

void Object::Clear() {
    links_ = {};
}

bool Object::IsFeatureEnabled(int feature) {
    const auto found = features.find(feature);
    return found != features.end() && found->second;
}

// As many features are read as there are bytes, from the first byte on.
void Object::UpdateFeatures(const Object* logger, const std::string& bits) {
    features.clear();
    for (size_t i = 0; i < bits.size(); ++i) {
        features[static_cast<int>(i)] = bits[i / 8] >> (i % 8) & 1;
        if (logger) logger->LogInfo("Object::EnabledFeature('<green>%d</>')", static_cast<int>(i));
    }
}

void Object::LogTrace(const char* format, ...) const {
    std::va_list arguments;
    va_start(arguments, format);
    if (GetConsole()) GetConsole()->Log(LogType::Trace, format, arguments);
    va_end(arguments);
}

void Object::LogInfo(const char* format, ...) const {
    std::va_list arguments;
    va_start(arguments, format);
    if (GetConsole()) GetConsole()->Log(LogType::Info, format, arguments);
    va_end(arguments);
}

void Object::LogWarning(const char* format, ...) const {
    std::va_list arguments;
    va_start(arguments, format);
    if (GetConsole()) GetConsole()->Log(LogType::Warning, format, arguments);
    va_end(arguments);
}

void Object::LogError(const char* format, ...) const {
    std::va_list arguments;
    va_start(arguments, format);
    if (GetConsole()) GetConsole()->Log(LogType::Error, format, arguments);
    va_end(arguments);
}

} // namespace VXN
