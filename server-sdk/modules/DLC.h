#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/context/DLC.h"
#include "server-sdk/modules/BaseModule.h"

#include <string>

namespace VXN::Modules {

// Takes the server's list of content packs, and tells whether the one in use is the latest.
class DLC : public BaseModule {
public:
    explicit DLC(Object* parent = nullptr) : BaseModule(parent, "DLC") {}

    void OnResponse(Utils::ResponseData* response) override;

    using OnList = Utils::Dispatcher<Context::DLC*>;
    OnList& GetOnDLCUpToDateDispatcher() { return onUpToDate_; }
    OnList& GetOnDLCUpdateAvailableDispatcher() { return onUpdateAvailable_; }

private:
    OnList onUpToDate_, onUpdateAvailable_;
    std::string announced_; // the last list that listeners know of
};

} // namespace VXN::Modules
