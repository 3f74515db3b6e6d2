#pragma once

#include "server-sdk/modules/BaseModule.h"

namespace VXN::Modules {

// Takes the player's data that the server sends with a command's result: blobs, save flags,
// and everything else for the game.
class UpdateData : public BaseModule {
public:
    explicit UpdateData(Object* parent = nullptr) : BaseModule(parent, "UpdateData") {}

    void OnResponse(Utils::ResponseData* response) override;

private:
    void UpdateBlobs(const Json& contents) const;

    std::string lastSession_;
};

} // namespace VXN::Modules
