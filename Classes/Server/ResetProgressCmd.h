#pragma once

#include "Classes/Server/VXNCmd.h"
#include "server-sdk/requests/ResponseListener.h"

#include <deque>

// Begins the player's progress anew. The SDK has a command for it, whose answers carry no number:
// each one belongs to the oldest sending.
class ResetProgressCmd : public VXNCmd {
public:
    static std::unique_ptr<ResetProgressCmd> create(VXN::Object* sdk, const std::string& name, VXNCmdListener* listener);

protected:
    void onRealCmdCreated(VXN::Commands::BaseCommand* command) override;
    bool sendPrototype(const sPrototype& prototype) override;
    void processResponse(const BValue& response, sResponseData& data) override;
    int takeFailedId(const VXN::Utils::ResponseData& response) override;

private:
    int takeOldest();

    std::deque<int> pendingIds_;
    VXN::Utils::ResponseListener::OnSuccess::Registration success_;
    VXN::Utils::ResponseListener::OnFail::Registration fail_;
};
