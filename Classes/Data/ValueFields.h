#pragma once

#include "corvel/value/BValue.h"

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

// Reading parameters that came with a scene into a record. What is missing or of another kind leaves the field as it was.

// A value of that kind; null where there is none.
inline const BValue* valueOf(const BValue::Map& values, std::string_view key, BValue::Type type) {
    const auto found = values.find(key);
    return found != values.end() && found->second.checkType(type) ? &found->second : nullptr;
}

// Of whatever kind: content may say 2, 2.0 or 2.5.
inline bool isNumber(const BValue& value) { return value.checkType(BValue::INT) || value.checkType(BValue::FLOAT) || value.checkType(BValue::DOUBLE); }
inline float numberOf(const BValue& value, float otherwise = 0) { return isNumber(value) ? value.getFloat() : otherwise; }

inline void readValue(const BValue::Map& values, std::string_view key, std::string& text) {
    if (const BValue* value = valueOf(values, key, BValue::STRING)) text = value->getString();
}

inline void readValue(const BValue::Map& values, std::string_view key, BValue::Map& map) {
    if (const BValue* value = valueOf(values, key, BValue::MAP)) map = value->getValueMap();
}

// Takes the list's length; each element is read into its place.
template <class Element, std::invocable<const BValue&, Element&> Read>
void readValues(const BValue::Map& values, std::string_view key, std::vector<Element>& elements, Read&& read) {
    const BValue* value = valueOf(values, key, BValue::VECTOR);
    if (!value) return;
    const BValue::Vector& given = value->getValueVector();
    elements.resize(given.size());
    for (size_t i = 0; i < given.size(); ++i) read(given[i], elements[i]);
}

inline void readText(const BValue& value, std::string& text) {
    if (value.checkType(BValue::STRING)) text = value.getString();
}

// --- Copies of what a list or a map holds; empty for any other kind, and so safe to loop over for a value that has just been loaded.
inline BValue::Map membersOf(const BValue& map) { return map.isStringMap() ? map.getValueMap() : BValue::Map(); }

// The server may turn a list into a map.
inline BValue::Vector elementsOf(const BValue& list) {
    if (list.checkType(BValue::VECTOR)) return list.getValueVector();
    BValue::Vector elements;
    for (auto& [place, element] : membersOf(list)) elements.push_back(std::move(element));
    return elements;
}

inline std::vector<std::string> textsOf(const BValue& list) {
    std::vector<std::string> texts;
    for (const BValue& element : elementsOf(list))
        if (element.checkType(BValue::STRING)) texts.push_back(element.getString());
    return texts;
}
