#include "server-sdk/requests/ResponseData.h"

#include "server-sdk/Manager.h"
#include "server-sdk/requests/RequestData.h"
#include "server-sdk/requests/ResponseBuilder.h"
#include "server-sdk/requests/VXNUserData.h"

namespace VXN::Utils {

ResponseData::ResponseData(ResponseBuilder* builder, bool success, Json data, RequestData& request)
    : data_(std::move(data)), results_(MemberOf(data_, "ccrd")), commandData_(request.GetCCData()),
      commands_(request.GetCommands()), userData_(request.GetUserData()), requestTime_(request.GetSendTime()),
      success_(success), builder_(builder) {}

const Json& ResponseData::ObjectAt(const Json& list, int index) const {
    static const Json none;
    const size_t position = Position(index);
    return list.is_array() && position < list.size() && list[position].is_object() ? list[position] : none;
}

void* ResponseData::GetUserData(int index) const {
    const size_t position = Position(index);
    return position < userData_.size() ? userData_[position] : nullptr;
}

Commands::BaseCommand* ResponseData::GetCCRCommand(int index) const {
    const size_t position = Position(index);
    return position < commands_.size() ? commands_[position] : nullptr;
}

bool ResponseData::IsActive() const {
    return builder_->IsActive();
}

bool ResponseData::WillRetry() const {
    return builder_->WillRetry();
}

void ResponseData::HandleUserData(bool success, const Manager& manager) {
    for (void*& userData : userData_) {
        if (!userData || !manager.IsVXNUserData(userData)) continue;
        auto* waiting = static_cast<VXNUserData*>(userData);
        userData = waiting->GetUserData();
        if (WillRetry()) continue;
        waiting->GetPromise().set_value(success);
        delete waiting;
    }
}

} // namespace VXN::Utils
