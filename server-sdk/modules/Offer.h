#pragma once

#include "server-sdk/context/Offer.h"
#include "server-sdk/modules/CachedDataModule.h"

namespace VXN::Modules {

class Offer : public CachedDataModule<Context::Offer> {
public:
    explicit Offer(Object* parent = nullptr);
};

} // namespace VXN::Modules
