#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/Json.h"

#include <bitset>
#include <string>

namespace VXN::Commands {
class BaseCommand;
}

namespace VXN::Context {

// A named value that the server keeps and sends along with its answers.
class SaveFlag {
public:
    SaveFlag(std::string name, Json::value_t accepted);
    virtual ~SaveFlag() = default;

    // Accepts one more kind of JSON value.
    void SetTypeMask(Json::value_t kind) { kinds_.set(static_cast<size_t>(kind)); }
    bool TestTypeMask(Json::value_t kind) const { return kinds_.test(static_cast<size_t>(kind)); }

    const std::string& GetName() const { return name_; }
    const Json& GetData() const { return data_; }
    void SetData(const Json& data) { data_ = data; }
    const Json& GetDefaultData() const { return defaultData_; }
    void SetDefaultData(const Json& data) { defaultData_ = data; }

    // The command whose answer brought the value, the value, and whether it is another one than before.
    using OnDataUpdate = Utils::Dispatcher<Commands::BaseCommand*, const Json&, bool>;
    OnDataUpdate& GetOnDataUpdateDispatcher() { return onDataUpdate_; }

private:
    std::string name_;
    Json data_, defaultData_;
    std::bitset<10> kinds_;
    OnDataUpdate onDataUpdate_;
};

} // namespace VXN::Context
