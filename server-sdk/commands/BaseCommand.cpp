#include "server-sdk/commands/BaseCommand.h"

#include "server-sdk/Manager.h"

namespace VXN::Commands {

BaseCommand::BaseCommand(Object* parent, const char* name, bool serializable)
    : BaseCommand(parent, name, Type::Repeatable, serializable) {}

BaseCommand::BaseCommand(Object* parent, const char* name, Type type, bool serializable)
    : Object(parent), name_(name), type_(type), serializable_(serializable) {}

bool BaseCommand::Send(bool force) {
    return GetManager()->Send(this, force);
}

bool BaseCommand::Send(const Json& data, bool force) {
    return GetManager()->Send(this, data, force);
}

bool BaseCommand::Send(void* userData, bool force) {
    return GetManager()->Send(this, userData, force);
}

bool BaseCommand::Send(const Json& data, void* userData, bool force) {
    return GetManager()->Send(this, data, userData, force);
}

const Json& BaseCommand::BuildData() {
    data_ = Json::object();
    return data_;
}

} // namespace VXN::Commands
