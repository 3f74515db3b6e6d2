#pragma once

#include "Classes/Data/DataManager.h"

#include <rapidjson/document.h>

#include <string>
#include <string_view>
#include <vector>

// Names whatever the game's content refers to that isn't there: a scene, mode, view, item, character, text, picture.
// The data, resources, views and texts must be loaded.
class ContentCheck {
public:
    explicit ContentCheck(DataManager& data) : data_(data) {}

    // As it is written.
    void checkFile(const std::string& path);
    // What files say of each other in ways that only their readers know.
    void checkRecords();
    const std::vector<std::string>& complaints() const { return complaints_; }

private:
    using Json = rapidjson::Value;

    void walk(const Json& json);
    void checkMember(const std::string& key, const Json& value);
    void checkMode(const std::string& scene, const Json* mode);
    void checkStart(const std::string& gamePart, const char* chapter);
    void checkFrame(const std::string& pack, const std::string& frame);
    void complain(const std::string& key, const std::string& id);

    DataManager& data_;
    std::string file_;
    std::vector<std::string> complaints_;
};
