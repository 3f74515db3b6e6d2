#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"

#include <string>

namespace VXN::Utils {
class ResponseData;
}

namespace VXN::Modules {

// Takes part in every request and reads its own members of every successful answer.
class BaseModule : public Object {
public:
    BaseModule(Object* parent, const char* name) : Object(parent), name_(name) {}

    const std::string& GetName() const { return name_; }

    virtual void Init() {}
    virtual void OnResponse(Utils::ResponseData* response) {}
    // May add to the request's "data". Also called while the game is paused, on the background thread.
    virtual void OnBuildRequest(Json& data) {}

private:
    std::string name_;
};

} // namespace VXN::Modules
