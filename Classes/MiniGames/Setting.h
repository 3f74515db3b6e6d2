#pragma once

#include "corvel/value/BValue.h"

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// One of a mini-game's settings. Only a value of exactly the kind asked for counts: a real needs its fraction, 1.0.
//
//     setting("flight_time").into(flightTime_);                 the field keeps its default otherwise
//     setting("level")["rows"].valueOr(3)
//     for (Setting note : setting("sequence").entries()) ...
class Setting {
public:
    explicit Setting(const BValue& value) : value_(&value) {}

    // Missing where this is no map, or no list.
    Setting operator[](std::string_view key) const { return Setting(value_->at(key)); }
    std::vector<Setting> entries() const { return is<BValue::Vector>() ? std::vector<Setting>(list().begin(), list().end()) : std::vector<Setting>(); }

    bool exists() const { return !value_->checkType(BValue::NONE); }
    const BValue& value() const { return *value_; }

    template <class T> bool is() const {
        if constexpr (std::is_same_v<T, bool>) return value_->checkType(BValue::BOOL);
        else if constexpr (std::is_integral_v<T>) return value_->checkType(BValue::INT);
        else if constexpr (std::is_floating_point_v<T>) return value_->checkType(BValue::DOUBLE);
        else if constexpr (std::is_same_v<T, std::string>) return value_->checkType(BValue::STRING);
        else if constexpr (std::is_same_v<T, BValue::Map>) return value_->checkType(BValue::MAP);
        else return value_->checkType(BValue::VECTOR);
    }

    // A bool, a number, a text, or a vector of such, nested or not; entries of another kind are left out.
    template <class T> bool into(T& field) const {
        if (!is<T>()) return false;
        if constexpr (std::is_same_v<T, bool>) field = value_->getBool();
        else if constexpr (std::is_arithmetic_v<T>) field = static_cast<T>(value_->getDouble());
        else if constexpr (std::is_same_v<T, std::string>) field = value_->getString();
        else {
            field.clear();
            for (const Setting entry : entries())
                if (typename T::value_type element{}; entry.into(element)) field.push_back(std::move(element));
        }
        return true;
    }

    // Where a number of any kind will do.
    template <class T> bool numberInto(T& field) const {
        if (!is<int>() && !is<double>() && !value_->checkType(BValue::FLOAT)) return false;
        if constexpr (std::is_integral_v<T>) field = value_->getInt();
        else field = static_cast<T>(value_->getDouble());
        return true;
    }

    // A list in which every entry counts, and reads as a whole number whatever its kind.
    std::vector<int> ids() const {
        std::vector<int> numbers;
        for (const Setting entry : entries()) numbers.push_back(entry.value().getInt());
        return numbers;
    }

    // Rows of texts, in which an entry of another kind keeps its place, empty.
    std::vector<std::vector<std::string>> table() const {
        std::vector<std::vector<std::string>> rows;
        for (const Setting row : entries()) {
            rows.emplace_back();
            for (const Setting cell : row.entries()) cell.into(rows.back().emplace_back());
        }
        return rows;
    }

    template <class T> T valueOr(T otherwise) const {
        into(otherwise);
        return otherwise;
    }

private:
    const BValue::Vector& list() const { return value_->getValueVector(); }

    const BValue* value_;
};
