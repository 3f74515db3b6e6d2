#include "Classes/Server/VXNCmd.h"

#include "Classes/Data/DataHelper.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"
#include "server-sdk/commands/BaseCommand.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/requests/ResponseData.h"

namespace {

// An emptied vector has to reach the server too, as null.
VXN::Json toJson(const BValue& parameters) {
    VXN::Json json;
    if (!parameters.isStringMap()) {
        dataHelper::BValueToVXNJson(parameters, json);
        return json;
    }
    json = VXN::Json::object();
    for (const auto& [name, value] : parameters.getValueMap()) dataHelper::BValueToVXNJson(value, json[name]);
    return json;
}

} // namespace

std::unique_ptr<VXNCmd> VXNCmd::create(VXN::Object* sdk, const std::string& name, VXNCmdListener* listener) {
    auto command = std::make_unique<VXNCmd>();
    if (!command->init(sdk, name, listener)) return nullptr;
    return command;
}

VXNCmd::VXNCmd() : alive_(std::make_shared<VXNCmd*>(this)) {}
VXNCmd::~VXNCmd() = default;

bool VXNCmd::init(VXN::Object* sdk, const std::string& name, VXNCmdListener* listener) {
    listener_ = listener;
    realCommand_ = std::make_unique<VXN::Commands::BaseCommand>(sdk, name.c_str(), false);
    onRealCmdCreated(realCommand_.get());
    realCommand_->GetOnSuccessDispatcher().Register([this](VXN::Utils::ResponseData* response) { onCmdSuccess(*response); });
    realCommand_->GetOnFailDispatcher().Register(
        [this](VXN::Utils::ResponseData* response, VXN::Context::Error* error) { onCmdFail(*response, *error); });
    return true;
}

std::string VXNCmd::getName() const {
    return realCommand_ ? realCommand_->GetName() : "";
}

const VXNCmd::sPrototype* VXNCmd::getPrototype(int id) const {
    const auto found = prototypes_.find(id);
    return found == prototypes_.end() ? nullptr : &found->second;
}

bool VXNCmd::sendCommand(const BValue& parameters, bool forced, Answer onSuccess, Answer onFail) {
    const int id = ++lastId_;
    sPrototype& prototype = prototypes_[id];
    prototype = {id, parameters, {}, forced, std::move(onSuccess), std::move(onFail)};
    return sendPrototype(prototype);
}

bool VXNCmd::sendPrototype(const sPrototype& prototype) {
    if (!realCommand_) return false;
    VXN::Json body = {{"id", prototype.id}};
    if (!prototype.requestData.checkType(BValue::NONE)) body["data"] = toJson(prototype.requestData);
    return realCommand_->Send(body, prototype.forced);
}

void VXNCmd::processResponse(const BValue& response, sResponseData& data) {
    if (response.at("id").checkType(BValue::INT)) data.id = response.at("id").getInt();
    if (response.at("ret").checkType(BValue::BOOL)) data.ret = response.at("ret").getBool();
    data.data = response.at("data");
}

int VXNCmd::takeFailedId(const VXN::Utils::ResponseData& response) {
    return VXN::NumberOf<int>(response.GetCCData(), "id");
}

void VXNCmd::onCmdSuccess(const VXN::Utils::ResponseData& response) {
    BValue answer;
    dataHelper::VXNJsonToBValue(response.GetCCRData(), answer);
    runOnMainThread([this, answer] { handleAnswer(answer); });
}

void VXNCmd::handleAnswer(const BValue& response) {
    sResponseData data;
    processResponse(response, data);
    const auto found = prototypes_.find(data.id);
    if (found == prototypes_.end()) return;

    // Whatever the server gives as its reason, it is its verdict: the command isn't lost.
    if (!data.ret && data.data.isStringMap()) data.data.getValueMap()["refused"] = true;
    found->second.responseData = data.data;
    const sPrototype answered = found->second; // the call may drop all that are on their way
    if (const Answer& call = data.ret ? answered.onSuccess : answered.onFail) call(answered.requestData, data.data);
    if (data.ret) listener_->onCmdPrototypeLogicSeccess(*this, data.id);
    else listener_->onCmdPrototypeLogicFail(*this, data.id);
    prototypes_.erase(data.id);
}

void VXNCmd::onCmdFail(const VXN::Utils::ResponseData& response, const VXN::Context::Error& error) {
    if (response.WillRetry()) return;
    // One refused command makes the SDK fail its whole batch, though the server carried out the others.
    const VXN::Json& result = response.GetCCRData();
    const bool refused = result.contains("error");
    if (response.IsSuccess() && result.is_object() && !refused) return onCmdSuccess(response);

    BValue::Map answer = {{"error", BValue::Map{{"code", static_cast<int>(error.GetErrorCode())},
                                                {"msg", error.GetMsg()},
                                                {"stack", error.GetStack()},
                                                {"domain", error.GetDomain()}}}};
    if (refused) answer["refused"] = true;
    if (auto failed = prototypes_.extract(takeFailedId(response)); failed && failed.mapped().onFail)
        runOnMainThread([prototype = std::move(failed.mapped()), answer] { prototype.onFail(prototype.requestData, answer); });
    listener_->onCommandExecuteFail(*this, answer, error);
}

void VXNCmd::runOnMainThread(std::function<void()> function) {
    engine::Stage::get().scheduler().post([alive = std::weak_ptr(alive_), function = std::move(function)] {
        if (!alive.expired()) function();
    });
}
