#pragma once

#include "corvel/value/BValue.h"

#include <string>

// The device's own store of values.
class BProfileManager {
public:
    virtual ~BProfileManager() = default;
    virtual bool init(const std::string& path) { return true; }
    virtual void flushData() {}
    void setValue(const std::string& key, const BValue& value) { values_[key] = value; }
    const BValue& getValue(const std::string& key, const BValue& otherwise) const {
        const auto found = values_.find(key);
        return found == values_.end() ? otherwise : found->second;
    }
    const std::string& getCurrentSaveSlot() const { return slot_; }
    bool setCurrentSaveSlot(const std::string& slot) { slot_ = slot; return true; }
    void resetSaveSlot() { slot_ = "Default"; }

private:
    std::string slot_ = "Default";
    std::map<std::string, BValue> values_;
};
