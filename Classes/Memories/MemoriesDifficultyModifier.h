#pragma once

#include "corvel/value/BValue.h"

// What a difficulty changes in the settings of a round.
class MemoriesDifficultyModifier {
public:
    MemoriesDifficultyModifier(std::string name, BValue::Map params) : params_(std::move(params)), name_(std::move(name)) {}

    const std::string& getName() const { return name_; }
    BValue getParam(const std::string& key) const { return params_.contains(key) ? params_.at(key) : BValue(); }
    void setParam(const std::string& key, const BValue& value) { params_[key] = value; }
    void modify(BValue::Map& settings) const {
        for (const auto& [key, value] : params_) settings[key] = value;
    }

private:
    BValue::Map params_;
    std::string name_;
};
