#pragma once

#include "Classes/Server/ServerCommunicator.h"

#include <map>
#include <string>

// A server that keeps the player's progress in memory.
class ProgressForTests : public ServerCommunicator {
public:
    bool loaded = true;
    int64_t now = 0;
    int writes = 0, requests = 0;
    std::string testGroup, playerID;
    std::map<std::string, BValue::Map> tags;

    bool isProgressLoaded() override { return loaded; }
    int64_t getCurrentTime() override { return now; }
    std::string getPlayerSpecialOffersTestGroup() override { return testGroup; }
    std::string getPlayerID() override { return playerID; }
    void forceSendRequest(const Answer&, const Answer&) override { ++requests; }

    void setFloat(const std::string& tag, const std::string& key, float value) override { setValue(tag, key, value); }
    void setInt(const std::string& tag, const std::string& key, int value) override { setValue(tag, key, value); }
    void setString(const std::string& tag, const std::string& key, const std::string& value) override { setValue(tag, key, value); }
    void setBool(const std::string& tag, const std::string& key, bool value) override { setValue(tag, key, value); }
    void setValue(const std::string& tag, const std::string& key, const BValue& value) override {
        if (!loaded) return;
        ++writes;
        tags[tag][key] = value;
    }
    float getFloat(const std::string& tag, const std::string& key, float otherwise) override { return of(BValue::FLOAT, tag, key, otherwise).getFloat(); }
    int getInt(const std::string& tag, const std::string& key, int otherwise) override { return of(BValue::INT, tag, key, otherwise).getInt(); }
    std::string getString(const std::string& tag, const std::string& key, const std::string& otherwise) override {
        return of(BValue::STRING, tag, key, otherwise).getString();
    }
    bool getBool(const std::string& tag, const std::string& key, bool otherwise) override { return of(BValue::BOOL, tag, key, otherwise).getBool(); }
    BValue getValue(const std::string& tag, const std::string& key, const BValue& otherwise) override {
        const BValue* value = find(tag, key);
        return value ? *value : otherwise;
    }
    BValue getTag(const std::string& tag) override { return loaded && tags.contains(tag) ? BValue(tags[tag]) : BValue::Null; }
    void clearTag(const std::string& tag) override { tags[tag].clear(); }

private:
    const BValue* find(const std::string& tag, const std::string& key) const {
        const auto values = tags.find(tag);
        if (!loaded || values == tags.end()) return nullptr;
        const auto value = values->second.find(key);
        return value == values->second.end() ? nullptr : &value->second;
    }
    BValue of(BValue::Type type, const std::string& tag, const std::string& key, const BValue& otherwise) const {
        const BValue* value = find(tag, key);
        return value && value->checkType(type) ? *value : otherwise;
    }
};
