#pragma once

#include "corvel/value/BValue.h"

#include <rapidjson/document.h>

// Values in JSON files. JSON knows fewer kinds: points, sizes and colours travel as texts with a mark in front.
class BJsonHelper {
public:
    // False, with nothing written, where the kind has no JSON form.
    static bool saveBValueToJsonValue(rapidjson::Value& json, const BValue& value, rapidjson::Document::AllocatorType& allocator);
    // A JSON null leaves the value as it is.
    static void parseBValueFromJsonValue(const rapidjson::Value& json, BValue& value);

    // Empty for what is no text.
    static std::string getText(const rapidjson::Value& json);
    static rapidjson::Value makeText(const std::string& content, rapidjson::Document::AllocatorType& allocator);
};
