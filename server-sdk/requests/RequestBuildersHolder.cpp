#include "server-sdk/requests/RequestBuildersHolder.h"

#include "server-sdk/requests/RequestBuilder.h"

#include <iterator>

namespace VXN::Utils {

RequestBuildersHolder::RequestBuildersHolder(const Object* parent) : Object(parent) {}
RequestBuildersHolder::~RequestBuildersHolder() = default;

void RequestBuildersHolder::AddBuilder(std::unique_ptr<RequestBuilder> builder) {
    if (builder) builders_.push_back(std::move(builder));
}

std::vector<std::unique_ptr<RequestBuilder>> RequestBuildersHolder::PopBuilders(bool withAttached) {
    auto builders = std::exchange(builders_, {});
    if (!withAttached) return builders;
    for (auto* holder : holders_) {
        auto more = holder->PopBuilders(true);
        std::move(more.begin(), more.end(), std::back_inserter(builders));
    }
    return builders;
}

std::vector<RequestBuilder*> RequestBuildersHolder::GetBuilders(bool withAttached) const {
    std::vector<RequestBuilder*> builders;
    for (const auto& builder : builders_) builders.push_back(builder.get());
    if (!withAttached) return builders;
    for (const auto* holder : holders_) {
        const auto more = holder->GetBuilders(true);
        builders.insert(builders.end(), more.begin(), more.end());
    }
    return builders;
}

} // namespace VXN::Utils
