#include "server-sdk/requests/RequestBatch.h"

#include "server-sdk/Manager.h"
#include "server-sdk/requests/RequestBuilder.h"

namespace VXN::Utils {

RequestBatch::RequestBatch(const Object* parent)
    : Object(parent), builder_(std::make_unique<RequestBuilder>(parent, 0.f)) {}
RequestBatch::~RequestBatch() = default;

void RequestBatch::Prepare(const std::function<void()>& function) {
    if (builder_) GetManager()->PrepareBatch(builder_.get(), function);
}

bool RequestBatch::Send(const std::function<void()>& function) {
    if (!builder_) return false;
    if (function) Prepare(function);
    return GetSession()->Send(std::move(builder_));
}

} // namespace VXN::Utils
