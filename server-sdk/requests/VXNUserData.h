#pragma once

#include "server-sdk/Object.h"

#include <future>

namespace VXN::Utils {

// User data of a command together with the promise to tell whether the command succeeded.
// The answer settles the promise, deletes this and leaves the wrapped pointer to the command's listeners.
class VXNUserData : public Object {
public:
    VXNUserData(const Object* parent, void* userData);
    ~VXNUserData() override;

    std::promise<bool>& GetPromise() { return promise_; }
    void* GetUserData() const { return userData_; }

private:
    void* userData_;
    std::promise<bool> promise_;
};

} // namespace VXN::Utils
