#pragma once

#include "server-sdk/context/Reward.h"
#include "server-sdk/modules/FactoryDataModule.h"

namespace VXN::Modules {

class Reward : public FactoryDataModule<Context::Reward> {
public:
    explicit Reward(Object* parent = nullptr);
};

} // namespace VXN::Modules
