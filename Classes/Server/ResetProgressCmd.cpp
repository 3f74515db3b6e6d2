/*
 * Sends resets through the SDK's own command and finds out which request each answer belongs to.
 * onRealCmdCreated hooks up the success and failure dispatchers, sendPrototype queues the
 * request's id, and either kind of answer takes one id from the front of the queue.
 */
#include "Classes/Server/ResetProgressCmd.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/Reset.h"

namespace {

VXN::Commands::Reset* findReset(const VXN::Commands::BaseCommand* command) {
    const VXN::Manager* manager = command ? command->GetManager() : nullptr;
    return manager ? manager->FindCommand<VXN::Commands::Reset>() : nullptr;
}

} // namespace

std::unique_ptr<ResetProgressCmd> ResetProgressCmd::create(VXN::Object* sdk, const std::string& name, VXNCmdListener* listener) {
    auto command = std::make_unique<ResetProgressCmd>();
    if (!command->init(sdk, name, listener)) return nullptr;
    return command;
}

// The SDK's command may outlive this one, so the registrations end with it.
void ResetProgressCmd::onRealCmdCreated(VXN::Commands::BaseCommand* command) {
    VXN::Commands::Reset* reset = findReset(command);
    if (!reset) return;
    success_ = reset->GetOnSuccessDispatcher().RegisterSafe([this](VXN::Utils::ResponseData* response) { onCmdSuccess(*response); });
    fail_ = reset->GetOnFailDispatcher().RegisterSafe(
        [this](VXN::Utils::ResponseData* response, VXN::Context::Error* error) { onCmdFail(*response, *error); });
}

bool ResetProgressCmd::sendPrototype(const sPrototype& prototype) {
    // Queued before Send, so that an answer arriving during that call would already find its id.
    pendingIds_.push_back(prototype.id);
    VXN::Commands::Reset* reset = findReset(getRealCommand());
    return reset && reset->Send(prototype.forced);
}

void ResetProgressCmd::processResponse(const BValue& response, sResponseData& data) {
    data.id = takeOldest();
    // With 7 and 9 waiting, the first answer gets 7 and the next 9. As 0 means none, no request
    // may use it as its id.
    data.ret = data.id != 0;
}

int ResetProgressCmd::takeFailedId(const VXN::Utils::ResponseData& response) {
    // A failure must use up its place too, or the next answer would be given this request's id.
    return takeOldest();
}

// 0 while none is on its way: then the SDK reset the progress for itself.
int ResetProgressCmd::takeOldest() {
    if (pendingIds_.empty()) return 0;
    const int id = pendingIds_.front();
    pendingIds_.pop_front();
    return id;
}
