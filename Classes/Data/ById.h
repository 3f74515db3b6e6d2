#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

// Records in the order of their ids, found without making a string first. They stay where they are once they are in.
template <class Record> using ById = std::map<std::string, Record, std::less<>>;

// Null where there is none.
template <class Record> const Record* findById(const ById<Record>& records, std::string_view id) {
    const auto found = records.find(id);
    return found == records.end() ? nullptr : &found->second;
}
template <class Record> Record* findById(ById<Record>& records, std::string_view id) {
    const auto found = records.find(id);
    return found == records.end() ? nullptr : &found->second;
}
