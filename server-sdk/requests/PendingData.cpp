#include "server-sdk/requests/PendingData.h"

#include "server-sdk/device/Utils.h"

#include <algorithm>

namespace VXN::Utils {

namespace {

void DropOldest(Json& records, size_t count) {
    const auto first = records.begin();
    records.erase(first, first + static_cast<std::ptrdiff_t>(std::min(count, records.size())));
}

} // namespace

PendingData::PendingData(const Object* owner, std::string name) : owner_(owner), name_(std::move(name)) {
    Load();
}

void PendingData::Add(const std::string& key, const std::string& value) {
    const std::lock_guard locked(lock_);
    pending_.push_back({{"key", key}, {"val", value}});
    if (pending_.size() > Capacity) DropOldest(pending_, pending_.size() - Capacity);
    Save();
}

Json PendingData::Get() {
    const std::lock_guard locked(lock_);
    if (inFlight_.empty()) inFlight_ = std::exchange(pending_, Json::array());
    return inFlight_;
}

void PendingData::Confirm(size_t count) {
    const std::lock_guard locked(lock_);
    if (!count) return;
    DropOldest(inFlight_, count);
    Save();
}

void PendingData::Clear() {
    const std::lock_guard locked(lock_);
    if (inFlight_.empty() && pending_.empty()) return;
    inFlight_ = pending_ = Json::array();
    Save();
}

void PendingData::Load() {
    const std::lock_guard locked(lock_);
    const auto load = [this](const std::string& key) {
        const Json stored = FromText(owner_->GetUtils()->LoadCache(key));
        return stored.is_array() ? stored : Json::array();
    };
    inFlight_ = load(name_);
    pending_ = load(name_ + "::pending");
}

void PendingData::Save() const {
    owner_->GetUtils()->SaveCache(name_, ToText(inFlight_));
    owner_->GetUtils()->SaveCache(name_ + "::pending", ToText(pending_));
}

} // namespace VXN::Utils
