#include "server-sdk/context/SaveFlag.h"

namespace VXN::Context {

SaveFlag::SaveFlag(std::string name, Json::value_t accepted) : name_(std::move(name)) {
    SetTypeMask(accepted);
}

} // namespace VXN::Context
