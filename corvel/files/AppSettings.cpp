/*
 * Reads and parses the settings file anew on each call; JSON that doesn't parse ends like a
 * missing name, logged and empty.
 */
#include "corvel/files/AppSettings.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"

std::string appSetting(std::string_view name) {
    const auto settings = engine::valueFromJson(engine::Files::get().readText("assets/settings.json"));
    std::string text = settings ? (*settings)[name].asText() : std::string();
    if (text.empty()) engine::logError("[appSetting] \"settings.json\" has no \"%s\"", std::string(name).c_str());
    return text;
}
