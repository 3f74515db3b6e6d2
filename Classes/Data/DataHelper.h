#pragma once

#include "corvel/text/BStringManager.h"
#include "corvel/value/BValue.h"

#include <nlohmann/json_fwd.hpp>
#include <rapidjson/fwd.h>

#include <string>
#include <utility>
#include <vector>

namespace engine {
class Label;
}

// Between the game's values and the server's JSON, and small readings of texts.
namespace dataHelper {

using ServerJson = nlohmann::json;

// A member into a value, which stays as it is where the member is missing or of another kind. True counts as 1.
void writeFromJson(const ServerJson& object, float& value, const char* key);
void writeFromJson(const ServerJson& object, int& value, const char* key);
void writeFromJson(const ServerJson& object, unsigned& value, const char* key);
void writeFromJson(const ServerJson& object, std::string& value, const char* key);
// "x y"; anything else gives the origin.
void writeVec2FromJson(const ServerJson& object, engine::Vec2& value, const char* key);
// A text without its quotes; empty for other kinds.
std::string JSONToString(const ServerJson& json);

// Adds to lists and objects that the target already holds. What JSON has no kind for is left out, doubles included.
void BValueToVXNJson(const BValue& value, ServerJson& json);
void BValueToVXNJson(const BValue::Vector& values, ServerJson& json);
void BValueToVXNJson(const BValue::Map& values, ServerJson& json);
void BValueToOrderedJson(const BValue& value, nlohmann::ordered_json& json);
void BValueToOrderedJson(const BValue::Vector& values, nlohmann::ordered_json& json);
void BValueToOrderedJson(const BValue::Map& values, nlohmann::ordered_json& json);
void VXNJsonToBValue(const ServerJson& json, BValue& value);
void VXNJsonToBValue(const ServerJson& json, BValue::Vector& values);
void VXNJsonToBValue(const ServerJson& json, BValue::Map& values);

// The server's own codes, which differ from the framework's.
std::string getVXNLanguageCodeFromLanguageType(LanguageType language);

// Whether the whole text was a number, and the number it begins with.
std::pair<bool, int> tryConvertStringToInt(const std::string& text);
int safeConvertStringToInt(const std::string& text);

// 0 or empty where there is no such entry.
int parseIntFromJsonObject(const rapidjson::Value& object, const std::string& key);
std::string parseString(const std::string& key, const BValue::Map& values);
float parseFloat(const std::string& key, const BValue::Map& values);

// The id of a view from the name of its file or node.
std::string upperCase(std::string name);

// How long people take to read a text, in seconds.
float getReadingTime(const std::string& text);

// With line feeds between the words where the label would break it at that width.
std::string preformatKoreanString(const std::string& text, engine::Label& label, float width);

// For a link's parameters. What is encoded already stays.
std::string percentEncoded(const std::string& text);
// The value of a parameter; the last one of a link counts only for "zuq_pid".
std::string getElementFromDeeplink(const std::string& link, const std::string& name);
// The pieces of its path, the host first.
std::vector<std::string> parseDeeplink(const std::string& link);

} // namespace dataHelper
