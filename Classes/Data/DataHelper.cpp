/*
 * Carries values between the game's BValue trees and JSON, and does small conversions of texts and
 * numbers. Reading goes through one recursive function with a depth limit, behind three entry
 * points for a single value, a list and a map. Writing recurses between the overloads for a value,
 * a list and a map, and merges into what the target holds. The single-member writers leave the old
 * value where the JSON doesn't fit, so a caller sets its default first. Nothing here keeps state
 * between calls.
 */
#include "Classes/Data/DataHelper.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/core/Text.h"
#include "engine/text/FontAtlas.h"
#include "engine/text/Label.h"
#include "server-sdk/Json.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <limits>

namespace dataHelper {
namespace {

// Whole numbers keep their low 32 bits; fractions are cut off.
template <class Number> void writeWhole(const ServerJson& json, Number& value) {
    // Integers pass through 64 unsigned bits before they are narrowed, so the low bits survive
    // whatever the sign: 4294967295 read into an int gives -1, and -1 read into an unsigned gives
    // 4294967295.
    if (json.is_boolean()) value = json.get<bool>();
    else if (json.is_number_integer()) value = static_cast<Number>(json.is_number_unsigned() ? json.get<uint64_t>() : static_cast<uint64_t>(json.get<int64_t>()));
    else value = VXN::ToNumber<Number>(json, value);
}

// Deeper than any sane value: what lies below is left out, since every level costs a call.
constexpr int deepest = 64;

// The outermost value has level 0, so objects and lists are read down to level 64 and left out
// from 65 on. A JSON null matches no branch and leaves the value as it was.
void fromJson(const ServerJson& json, BValue& value, int level) {
    if (json.is_structured() && level > deepest) return;
    if (json.is_object()) {
        // Built apart and moved in at the end, so the members replace whatever the value held
        // before.
        BValue::Map members;
        for (const auto& [name, member] : json.items()) fromJson(member, members[name], level + 1);
        value = std::move(members);
    } else if (json.is_array()) {
        BValue::Vector elements(json.size());
        for (size_t i = 0; i < elements.size(); ++i) fromJson(json[i], elements[i], level + 1);
        value = std::move(elements);
    } else if (json.is_string()) {
        value = json.get_ref<const std::string&>();
    } else if (json.is_boolean()) {
        value = json.get<bool>();
    } else if (json.is_number_float()) {
        value = static_cast<float>(json.get<double>());
    } else if (json.is_number()) {
        int number = 0;
        writeWhole(json, number);
        value = number;
    }
}

// The place in the list is the number of the LanguageType, so 1 gives "zh-Hans". A change of
// order, or a code put in the middle, would give languages the wrong code.
constexpr const char* languageCodes[] = {"en", "zh-Hans", "fr", "it", "de", "es", "du", "ru", "ko", "jp",
                                         "hg", "pt", "ar", "ng", "pl", "tu", "ua", "ro", "bg"};

const BValue* entryOf(const BValue::Map& values, const std::string& key) {
    const auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second;
}

} // namespace

void writeFromJson(const ServerJson& object, float& value, const char* key) {
    const ServerJson& json = VXN::MemberOf(object, key);
    // The size is checked as a double first, because a number such as 1e39 doesn't fit a float; it
    // leaves the value as it was.
    if (json.is_boolean()) value = json.get<bool>();
    else if (json.is_number() && std::abs(json.get<double>()) <= std::numeric_limits<float>::max()) value = json.get<float>();
}

void writeFromJson(const ServerJson& object, int& value, const char* key) { writeWhole(VXN::MemberOf(object, key), value); }

void writeFromJson(const ServerJson& object, unsigned& value, const char* key) { writeWhole(VXN::MemberOf(object, key), value); }

void writeFromJson(const ServerJson& object, std::string& value, const char* key) { value = VXN::TextOf(object, key, value); }

void writeVec2FromJson(const ServerJson& object, engine::Vec2& value, const char* key) {
    value = BCommonHelper::vec2FromString(VXN::TextOf(object, key));
}

std::string JSONToString(const ServerJson& json) {
    if (!json.is_string()) return {};
    std::string text = VXN::ToText(json);
    // Takes out every quote, those inside the text as well.
    std::erase(text, '"');
    return text;
}

void BValueToVXNJson(const BValue& value, ServerJson& json) {
    switch (value.getType()) {
    case BValue::FLOAT: json = value.getDouble(); break;
    case BValue::INT: json = value.getInt(); break;
    case BValue::STRING: json = value.getString(); break;
    case BValue::BOOL: json = value.getBool(); break;
    case BValue::VECTOR: BValueToVXNJson(value.getValueVector(), json); break;
    case BValue::MAP: BValueToVXNJson(value.getValueMap(), json); break;
    // Other types leave the target untouched, which the map version relies on to leave them out.
    default: break;
    }
}

void BValueToVXNJson(const BValue::Vector& values, ServerJson& json) {
    // A target of another kind, such as a text, is kept rather than overwritten.
    if (!json.is_null() && !json.is_array()) return;
    // Writing by index turns a null target into a list and keeps elements beyond the new ones: two
    // values written into [1,2,3] leave the 3. An element that has no JSON kind still takes its
    // place, as null in a new list. With no values at all a null target stays null.
    for (size_t i = 0; i < values.size(); ++i) BValueToVXNJson(values[i], json[i]);
}

void BValueToVXNJson(const BValue::Map& values, ServerJson& json) {
    if (!json.is_null() && !json.is_object()) return;
    for (const auto& [name, value] : values) {
        // Works on a copy of the member, so that what it already holds is merged, and writes it
        // back if something is there. Indexing the target at once would leave a null under each
        // name whose value can't be written.
        ServerJson member = VXN::MemberOf(json, name.c_str());
        BValueToVXNJson(value, member);
        if (!member.is_null()) json[name] = std::move(member);
    }
}

void BValueToOrderedJson(const BValue& value, nlohmann::ordered_json& json) {
    // The detour through a fresh object means that the target is replaced, not added to, and that
    // its names come out in sorted order.
    ServerJson sorted;
    BValueToVXNJson(value, sorted);
    json = sorted;
}

void BValueToOrderedJson(const BValue::Vector& values, nlohmann::ordered_json& json) { BValueToOrderedJson(BValue(values), json); }

void BValueToOrderedJson(const BValue::Map& values, nlohmann::ordered_json& json) { BValueToOrderedJson(BValue(values), json); }

void VXNJsonToBValue(const ServerJson& json, BValue& value) { fromJson(json, value, 0); }

void VXNJsonToBValue(const ServerJson& json, BValue::Vector& values) {
    if (!json.is_array()) return;
    // Cuts off surplus old elements. Those that remain keep their value where the JSON has null.
    values.resize(json.size());
    // Level 1, as the list itself, handled here, stands for level 0.
    for (size_t i = 0; i < values.size(); ++i) fromJson(json[i], values[i], 1);
}

void VXNJsonToBValue(const ServerJson& json, BValue::Map& values) {
    if (!json.is_object()) return;
    // Names that the JSON doesn't mention keep their entries in the map.
    for (const auto& [name, member] : json.items()) fromJson(member, values[name], 1);
}

std::string getVXNLanguageCodeFromLanguageType(LanguageType language) {
    const auto number = static_cast<size_t>(language);
    // A number outside the list gives "en"; a negative one becomes a huge size_t and ends there
    // too.
    return languageCodes[number < std::size(languageCodes) ? number : 0];
}

// "-7" gives true and -7; "12a" gives false and 12, as strtol stops at the first letter it can't
// use.
std::pair<bool, int> tryConvertStringToInt(const std::string& text) {
    char* end = nullptr;
    const long number = std::strtol(text.c_str(), &end, 10);
    return {end == text.c_str() + text.size(), static_cast<int>(number)};
}

// Stricter than the pair above: "12a" gives 0, not 12. An empty text gives 0 too.
int safeConvertStringToInt(const std::string& text) {
    const auto [whole, number] = tryConvertStringToInt(text);
    return whole ? number : 0;
}

int parseIntFromJsonObject(const rapidjson::Value& object, const std::string& key) {
    int number = 0;
    if (const rapidjson::Value* value = memberOf(object, key)) readJson(*value, number);
    return number;
}

// A number under the key isn't turned into text but gives an empty string, while parseFloat takes
// any simple type.
std::string parseString(const std::string& key, const BValue::Map& values) {
    const BValue* value = entryOf(values, key);
    return value && value->checkType(BValue::STRING) ? value->getString() : std::string();
}

float parseFloat(const std::string& key, const BValue::Map& values) {
    const BValue* value = entryOf(values, key);
    return value && value->isSimpleType() ? value->getFloat() : 0;
}

std::string upperCase(std::string name) {
    // The cast to unsigned char is needed because toupper has no defined result for negative
    // values, which bytes of UTF-8 text can be.
    for (char& letter : name) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return name;
}

float getReadingTime(const std::string& text) {
    // Letters are counted as code points, not bytes, so a Cyrillic text isn't counted twice over:
    // 30 letters at 15 per second take 2 seconds. A rate of zero gives 0 instead of a division by
    // zero.
    const float perSecond = DataManager::getInstance().getGameMainInfo().lettersReadPerSecond;
    return perSecond > 0 ? static_cast<float>(engine::utf32FromUtf8(text).size()) / perSecond : 0;
}

std::string preformatKoreanString(const std::string& text, engine::Label& label, float width) {
    // Without a font there are no widths to break by, so the text goes back unchanged.
    if (!label.getFontAtlas()) return text;
    std::u32string letters = engine::utf32FromUtf8(text);
    std::vector<engine::TextLine> lines;
    engine::breakLines(letters, *label.getFontAtlas(), label.getLetterSpacing(), width, lines);
    // Turns the space just before each line into a line feed. One letter takes the place of
    // another, so the positions of the later lines stay right. The first line has nothing before
    // it, and a break without a space gets no feed.
    for (const engine::TextLine& line : lines)
        if (line.first > 0 && letters[line.first - 1] == U' ') letters[line.first - 1] = U'\n';
    return engine::utf8FromUtf32(letters);
}

} // namespace dataHelper
