#include "Classes/Data/JsonFields.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <cmath>
#include <limits>

namespace {

using Json = rapidjson::Value;

std::string_view viewOf(const Json& text) { return {text.GetString(), text.GetStringLength()}; }

// Whoever reads a value walks into it, a call for each level.
bool isDeeperThan(const Json& json, int levels) {
    if (!json.IsObject() && !json.IsArray()) return false;
    if (!levels) return true;
    if (json.IsArray()) {
        for (const Json& element : json.GetArray())
            if (isDeeperThan(element, levels - 1)) return true;
    } else {
        for (const auto& member : json.GetObject())
            if (isDeeperThan(member.value, levels - 1)) return true;
    }
    return false;
}

} // namespace

rapidjson::Document readJsonFile(const std::string& path) {
    const std::string text = engine::Files::get().readText(path);
    rapidjson::Document document;
    document.Parse<rapidjson::kParseIterativeFlag>(text.c_str());
    if (!document.HasParseError() && document.IsObject() && !isDeeperThan(document, 64)) return document;
    if (document.HasParseError() && !text.empty()) engine::logError("\"%s\" is skipped: damaged at byte %zu", path.c_str(), document.GetErrorOffset());
    else if (!text.empty()) engine::logError("\"%s\" is skipped: no object, or nested too deep", path.c_str());
    document.SetNull();
    return document;
}

void logMissing(std::string_view key, const Json& file, const std::string& path) {
    if (!file.IsNull()) engine::logError("\"%s\" is skipped: its %s is missing or of the wrong kind", path.c_str(), std::string(key).c_str());
}

std::string nameOf(const Json::Member& member) { return std::string(viewOf(member.name)); }

const Json* memberOf(const Json& object, std::string_view key) {
    if (!object.IsObject()) return nullptr;
    for (const auto& member : object.GetObject())
        if (viewOf(member.name) == key) return &member.value;
    return nullptr;
}

const char* textOf(const Json& object, std::string_view key) {
    const Json* value = memberOf(object, key);
    return value && value->IsString() ? value->GetString() : nullptr;
}

void readJson(const Json& json, std::string& value) {
    if (json.IsString()) value = viewOf(json);
}

void readJson(const Json& json, bool& value) {
    if (json.IsBool()) value = json.GetBool();
}

void readJson(const Json& json, int& value) {
    if (json.IsInt()) value = json.GetInt();
}

void readJson(const Json& json, float& value) {
    if (json.IsNumber() && std::abs(json.GetDouble()) <= std::numeric_limits<float>::max()) value = json.GetFloat();
}

void readWholeNumber(const Json& json, int& value) {
    if (json.IsNumber() && std::abs(json.GetDouble()) <= std::numeric_limits<int>::max()) value = static_cast<int>(json.GetDouble());
}

void readJson(const Json& json, BValue& value) { BJsonHelper::parseBValueFromJsonValue(json, value); }

BValue valueFrom(const Json& json) {
    BValue value;
    readJson(json, value);
    return value;
}

void readJson(const Json& json, BValue::Map& values) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject()) readJson(member.value, values[nameOf(member)]);
}

void readJson(const Json& json, std::vector<std::string>& texts) {
    if (!json.IsArray()) return;
    texts.resize(json.Size());
    for (size_t i = 0; i < texts.size(); ++i) readJson(json[static_cast<rapidjson::SizeType>(i)], texts[i]);
}

void readJson(const Json& json, ById<std::string>& texts) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject())
        if (member.value.IsString()) texts[nameOf(member)] = viewOf(member.value);
}
