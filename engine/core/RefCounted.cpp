#include "engine/core/RefCounted.h"

#include <vector>

namespace engine {

namespace {
std::vector<const RefCounted*>& deferred() {
    static std::vector<const RefCounted*> objects;
    return objects;
}
} // namespace

RefCounted::~RefCounted() {
    if (!beacon_) return;
    beacon_->alive = false;
    if (--beacon_->watchers == 0) delete beacon_;
}

void RefCounted::destroy() const {
    // Weak handles go dark before the destructor runs, which may call out to their holders.
    if (beacon_) beacon_->alive = false;
    // Whoever takes and drops a reference during the destruction must not start it again.
    references_ = 1 << 30;
    delete this;
}

void RefCounted::releaseLater() const { deferred().push_back(this); }

RefCounted::Beacon* RefCounted::beacon() const {
    if (!beacon_) beacon_ = new Beacon;
    return beacon_;
}

void releaseDeferred() {
    while (!deferred().empty()) {
        std::vector<const RefCounted*> batch;
        batch.swap(deferred());
        for (const auto* object : batch) object->release();
    }
}

} // namespace engine
