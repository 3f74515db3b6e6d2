#include "server-sdk/requests/RequestData.h"

#include "server-sdk/commands/BaseCommand.h"
#include "server-sdk/device/BaseConsole.h"

#include <algorithm>

namespace VXN::Utils {

namespace {

constexpr auto Info = BaseConsole::LogType::Info;

} // namespace

void RequestData::AddCommand(Commands::BaseCommand* command, const Json* data, void* userData) {
    Json parameters = data && data->is_object() ? *data : command->BuildData();
    ValidateCcd(command, parameters);

    if (command->GetType() == Commands::BaseCommand::Type::Unique) {
        const auto earlier = std::find(commands_.begin(), commands_.end(), command);
        if (earlier != commands_.end()) Remove(static_cast<size_t>(earlier - commands_.begin()));
    }
    commands_.push_back(command);
    userData_.push_back(userData);
    ccData_.push_back(std::move(parameters));
}

void RequestData::ValidateCcd(Commands::BaseCommand* command, const Json& data) const {
    try {
        [[maybe_unused]] const std::string text = data.dump(); // what can be written can be read
    } catch (const Json::exception& error) {
        if (console_)
            console_->Log(Info, "Utils::RequestData::ValidateCcd parse error: %s; command: %s; data: %s", error.what(),
                          command->GetName().c_str(), ToLogText(data).c_str());
    }
}

void RequestData::ValidateCcd() const {
    for (size_t i = 0; i < ccData_.size(); ++i) {
        if (i < commands_.size()) {
            ValidateCcd(commands_[i], ccData_[i]);
            continue;
        }
        if (console_)
            console_->Log(Info, "Utils::RequestData::ValidateCcd missing command for ccd at index: %d; data: %s",
                          static_cast<int>(i), ToLogText(ccData_[i]).c_str());
        return;
    }
}

void RequestData::RemoveUnserializableCommands() {
    for (size_t i = 0; i < commands_.size();) {
        if (commands_[i]->IsSerializable()) {
            ++i;
            continue;
        }
        if (console_)
            console_->Log(Info, "RequestData::RemoveUnserializableCommands remove command and data: %s",
                          commands_[i]->GetName().c_str());
        Remove(i);
    }
}

bool RequestData::HasSerializableCommands() const {
    return std::any_of(commands_.begin(), commands_.end(),
                       [](const Commands::BaseCommand* command) { return command->IsSerializable(); });
}

void RequestData::Remove(size_t index) {
    commands_.erase(commands_.begin() + static_cast<std::ptrdiff_t>(index));
    userData_.erase(userData_.begin() + static_cast<std::ptrdiff_t>(index));
    ccData_.erase(index);
}

} // namespace VXN::Utils
