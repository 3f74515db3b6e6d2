#pragma once

#include "server-sdk/Dispatcher.h"

namespace VXN::Context {
class Error;
}

namespace VXN::Utils {

class ResponseData;

// Who hears how a request ended. The response lives only as long as the call.
class ResponseListener {
public:
    using OnSuccess = Dispatcher<ResponseData*>;
    using OnFail = Dispatcher<ResponseData*, Context::Error*>;

    virtual ~ResponseListener() = default;

    OnSuccess& GetOnSuccessDispatcher() { return onSuccess_; }
    OnFail& GetOnFailDispatcher() { return onFail_; }

private:
    OnSuccess onSuccess_;
    OnFail onFail_;
};

} // namespace VXN::Utils
