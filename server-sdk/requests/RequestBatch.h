#pragma once

#include "server-sdk/Object.h"

#include <functional>
#include <memory>

namespace VXN::Utils {

class RequestBuilder;

// Puts the commands that a function sends into a request of their own.
class RequestBatch : public Object {
public:
    explicit RequestBatch(const Object* parent);
    ~RequestBatch() override;

    void Prepare(const std::function<void()>& function);
    // Once; true when the request left.
    bool Send(const std::function<void()>& function);

private:
    std::unique_ptr<RequestBuilder> builder_;
};

} // namespace VXN::Utils
