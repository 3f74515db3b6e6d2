#include "server-sdk/modules/Offer.h"

namespace VXN::Modules {

Offer::Offer(Object* parent)
    : CachedDataModule(parent, "Offer", "offers", {"oid", {"data"}, {"code", "end"}}, "ocid", "VXN::OFFERS") {
    GetFactory().AddConstructor([this](const Json& entry) { return std::make_unique<Context::Offer>(this, entry); });
}

} // namespace VXN::Modules
