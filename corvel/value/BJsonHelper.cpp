/*
 * Turns trees of BValue into rapidjson values and back, both by recursion. Points, sizes and
 * colours have no JSON type, so they are written as strings whose first character marks the type;
 * markOf and fromText must agree on these marks. The way back doesn't restore every type: bytes
 * return as ints, and maps with int keys return as maps with text keys.
 */
#include "corvel/value/BJsonHelper.h"

#include <cmath>
#include <cstring>

namespace {

using Allocator = rapidjson::Document::AllocatorType;

// The name function turns a key into text. A value that can't be saved is left out with its key: 1
// with 5 and 2 with NONE give only "1": 5.
template <class Map, class Name> void saveMap(rapidjson::Value& json, const Map& map, Allocator& allocator, Name&& name) {
    json.SetObject();
    for (const auto& [key, value] : map) {
        rapidjson::Value member;
        if (BJsonHelper::saveBValueToJsonValue(member, value, allocator)) json.AddMember(BJsonHelper::makeText(name(key), allocator), member, allocator);
    }
}

char markOf(BValue::Type type) {
    switch (type) {
    case BValue::POINT: return '?';
    case BValue::SIZE: return '!';
    case BValue::COLOR_RGB: return '<';
    // Also takes any type without a case of its own; fromText reads this mark as a Color4F.
    default: return '>';
    }
}

BValue fromText(std::string content) {
    const char mark = content.empty() ? '\0' : content[0];
    // The test for zero must come first, since strchr also finds the terminator and would take an
    // empty string for a marked one. Past that, the first character alone decides.
    if (!mark || !std::strchr("?!<>", mark)) return content;
    const BValue rest(content.substr(1));
    switch (mark) {
    case '?': return rest.getVec2();
    case '!': return rest.getSize();
    case '<': return rest.getColor3B();
    default: return rest.getColor4F();
    }
}

} // namespace

// Returns false, with json untouched, for what JSON can't hold. Containers skip such values and
// still succeed, so a vector of 1, NaN, 3 is saved as 1, 3 and later elements move up.
bool BJsonHelper::saveBValueToJsonValue(rapidjson::Value& json, const BValue& value, Allocator& allocator) {
    const auto same = [](const std::string& key) { return key; };
    const auto decimal = [](int key) { return std::to_string(key); };
    switch (value.getType()) {
    case BValue::NONE:
    case BValue::LONG_DOUBLE: return false;
    case BValue::BYTE:
    case BValue::INT: json.SetInt(value.getInt()); break;
    case BValue::FLOAT:
    case BValue::DOUBLE:
        if (!std::isfinite(value.getDouble())) return false; // a file would end there
        json.SetDouble(value.getDouble());
        break;
    case BValue::BOOL: json.SetBool(value.getBool()); break;
    case BValue::STRING: json = makeText(value.getString(), allocator); break;
    case BValue::MAP: saveMap(json, value.getValueMap(), allocator, same); break;
    case BValue::UNORDERED_MAP: saveMap(json, value.getValueUnMap(), allocator, same); break;
    case BValue::INT_MAP: saveMap(json, value.getValueIntMap(), allocator, decimal); break;
    case BValue::INT_UNORDERED_MAP: saveMap(json, value.getValueIntUnMap(), allocator, decimal); break;
    case BValue::VECTOR:
        json.SetArray();
        for (const BValue& element : value.getValueVector()) {
            rapidjson::Value item;
            if (saveBValueToJsonValue(item, element, allocator)) json.PushBack(item, allocator);
        }
        break;
    // The types left over are written as their mark and their text form, which fromText hands to
    // the matching getter without the mark.
    default: json = makeText(markOf(value.getType()) + value.getString(), allocator);
    }
    return true;
}

std::string BJsonHelper::getText(const rapidjson::Value& json) {
    // The length is passed along so that zero bytes inside the text survive. Anything but a string
    // gives an empty one.
    return json.IsString() ? std::string(json.GetString(), json.GetStringLength()) : std::string();
}

rapidjson::Value BJsonHelper::makeText(const std::string& content, Allocator& allocator) {
    // With the allocator given, rapidjson copies the characters, so content may be a temporary, as
    // the keys from saveMap are.
    return rapidjson::Value(content.data(), static_cast<rapidjson::SizeType>(content.size()), allocator);
}

// A JSON null matches no branch and leaves value as it was; inside an array it yields a default
// element.
void BJsonHelper::parseBValueFromJsonValue(const rapidjson::Value& json, BValue& value) {
    if (json.IsArray()) {
        value.clearWithType(BValue::VECTOR);
        auto& elements = value.getValueVector();
        elements.reserve(json.Size());
        for (const auto& item : json.GetArray()) parseBValueFromJsonValue(item, elements.emplace_back());
    } else if (json.IsObject()) {
        value.clearWithType(BValue::MAP);
        auto& members = value.getValueMap();
        // Members of one name share an entry, so the later value replaces the earlier, unless the
        // later is null.
        for (const auto& member : json.GetObject())
            parseBValueFromJsonValue(member.value, members[std::string(member.name.GetString(), member.name.GetStringLength())]);
    } else if (json.IsDouble()) {
        value = json.GetDouble();
    } else if (json.IsBool()) {
        value = json.GetBool();
    } else if (json.IsString()) {
        value = fromText(std::string(json.GetString(), json.GetStringLength()));
    } else if (json.IsNumber()) {
        // Larger numbers wrap, as they always have.
        value = static_cast<int>(json.IsUint64() ? json.GetUint64() : static_cast<uint64_t>(json.GetInt64()));
    }
}
