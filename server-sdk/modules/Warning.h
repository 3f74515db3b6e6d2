#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/context/Warning.h"
#include "server-sdk/modules/BaseModule.h"

namespace VXN::Modules {

// Passes the server's warnings on.
class Warning : public BaseModule {
public:
    explicit Warning(Object* parent = nullptr) : BaseModule(parent, "Warning") {}

    void OnResponse(Utils::ResponseData* response) override;

    Utils::Dispatcher<Context::Warning*>& GetOnWarningDispatcher() { return onWarning_; }

private:
    Utils::Dispatcher<Context::Warning*> onWarning_;
};

} // namespace VXN::Modules
