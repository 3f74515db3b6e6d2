#pragma once

#include "Classes/Data/ById.h"
#include "corvel/value/BJsonHelper.h"

#include <rapidjson/document.h>

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Reading JSON files into records. A record's fields stand in a table beside their keys:
//
//     const JsonFields<sWindowWidgetInfo> widgetFields = {{"widget_path", &sWindowWidgetInfo::widgetPath},
//                                                         {"common_action", jsonEnum(&sWindowWidgetInfo::commonAction, {{"CLOSE", WWA_CLOSE}})}};
//     const JsonFields<sWindowInfo> windowFields = {{"open_time", &sWindowInfo::openTime},
//                                                   {"widgets_info", jsonList(&sWindowInfo::widgets, widgetFields)}};
//     readJson(json, window, windowFields);
//
// A value of another kind than its field is skipped: files are downloaded too, and older than the program or newer.

// An object; null where the file is missing, damaged or nested deeper than any sane one. The log names the last two.
rapidjson::Document readJsonFile(const std::string& path);
// Says that a file is skipped because it doesn't tell whose it is. One that couldn't be read has been named already.
void logMissing(std::string_view key, const rapidjson::Value& file, const std::string& path);
std::string nameOf(const rapidjson::Value::Member& member);
// The first member of that name; null where there is none, or no object.
const rapidjson::Value* memberOf(const rapidjson::Value& object, std::string_view key);
// The text of a member; null where there is none.
const char* textOf(const rapidjson::Value& object, std::string_view key);

void readJson(const rapidjson::Value& json, std::string& value);
void readJson(const rapidjson::Value& json, bool& value);
void readJson(const rapidjson::Value& json, int& value);
void readJson(const rapidjson::Value& json, float& value); // any number
void readWholeNumber(const rapidjson::Value& json, int& value); // any number, 3.0 too; what is behind the point goes
void readJson(const rapidjson::Value& json, BValue& value);
BValue valueFrom(const rapidjson::Value& json); // a point, a size or a colour may bear the framework's mark, "?0.5,0.25", or none
void readJson(const rapidjson::Value& json, BValue::Map& values); // one by one, over those there are
// Takes the array's length. What isn't a text leaves its place as it was.
void readJson(const rapidjson::Value& json, std::vector<std::string>& texts);
void readJson(const rapidjson::Value& json, ById<std::string>& texts);

template <class Record> class JsonField {
public:
    using Reader = std::function<void(const rapidjson::Value&, Record&)>;

    template <class Member> JsonField(std::string_view name, Member Record::*member)
        : key(name), read([member](const rapidjson::Value& json, Record& record) { readJson(json, record.*member); }) {}
    JsonField(std::string_view name, Reader reader) : key(name), read(std::move(reader)) {}

    std::string_view key;
    Reader read;
};
template <class Record> using JsonFields = std::vector<JsonField<Record>>;

// Member by member as the file has them, so that the last one of a kind counts.
template <class Record> void readJson(const rapidjson::Value& json, Record& record, const JsonFields<Record>& fields) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject()) {
        const std::string_view key(member.name.GetString(), member.name.GetStringLength());
        for (const auto& field : fields)
            if (field.key == key) field.read(member.value, record);
    }
}

// In the order of the table, for fields that build on others. The first member of a name counts.
template <class Record> void readJsonInOrder(const rapidjson::Value& json, Record& record, const JsonFields<Record>& fields) {
    for (const auto& field : fields)
        if (const auto* value = memberOf(json, field.key)) field.read(*value, record);
}

// Records by their place in an array. What isn't an object leaves its place as it was.
template <class Element> void readJson(const rapidjson::Value& json, std::vector<Element>& elements, const JsonFields<Element>& fields) {
    if (!json.IsArray()) return;
    elements.resize(json.Size());
    for (size_t i = 0; i < elements.size(); ++i) readJson(json[static_cast<rapidjson::SizeType>(i)], elements[i], fields);
}
template <class Record, class Element>
auto jsonList(std::vector<Element> Record::*member, const JsonFields<Element>& fields) {
    return [member, &fields](const rapidjson::Value& json, Record& record) { readJson(json, record.*member, fields); };
}

// Exactly one of these words; any other leaves the value.
template <class Record, class Enum>
auto jsonEnum(Enum Record::*member, std::initializer_list<std::pair<std::string_view, Enum>> words) {
    return [member, words = std::vector(words)](const rapidjson::Value& json, Record& record) {
        if (!json.IsString()) return;
        for (const auto& [word, value] : words)
            if (word == std::string_view(json.GetString(), json.GetStringLength())) record.*member = value;
    };
}
