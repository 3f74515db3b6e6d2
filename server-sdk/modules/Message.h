#pragma once

#include "server-sdk/context/Message.h"
#include "server-sdk/modules/FactoryDataModule.h"

namespace VXN::Modules {

class Message : public FactoryDataModule<Context::Message> {
public:
    explicit Message(Object* parent = nullptr);
};

} // namespace VXN::Modules
