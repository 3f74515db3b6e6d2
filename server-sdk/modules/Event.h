#pragma once

#include "server-sdk/context/Event.h"
#include "server-sdk/modules/FactoryDataModule.h"

namespace VXN::Modules {

class Event : public FactoryDataModule<Context::Event> {
public:
    explicit Event(Object* parent = nullptr);
};

} // namespace VXN::Modules
