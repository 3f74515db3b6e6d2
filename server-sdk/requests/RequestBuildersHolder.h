#pragma once

#include "server-sdk/Object.h"

#include <memory>
#include <vector>

namespace VXN::Utils {

class RequestBuilder;

// Batches that wait to be sent, and other such lists attached to this one.
class RequestBuildersHolder : public Object {
public:
    explicit RequestBuildersHolder(const Object* parent);
    ~RequestBuildersHolder() override;

    void AddHolder(RequestBuildersHolder* holder) { holders_.push_back(holder); }
    void AddBuilder(std::unique_ptr<RequestBuilder> builder);
    std::vector<std::unique_ptr<RequestBuilder>> PopBuilders(bool withAttached);
    std::vector<RequestBuilder*> GetBuilders(bool withAttached) const;

private:
    std::vector<RequestBuildersHolder*> holders_;
    std::vector<std::unique_ptr<RequestBuilder>> builders_;
};

} // namespace VXN::Utils
