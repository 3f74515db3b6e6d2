#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"

namespace VXN::Context {

// A record of what the server sent, with the entry it was built from.
class BaseData : public Object {
public:
    explicit BaseData(const Object* parent, Json rootData = nullptr, unsigned type = 0)
        : Object(parent), rootData_(std::move(rootData)), type_(type) {}

    virtual const Json& GetRootData() const { return rootData_; }
    virtual unsigned GetType() const { return type_; }

private:
    Json rootData_;
    unsigned type_;
};

} // namespace VXN::Context
