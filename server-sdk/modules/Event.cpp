#include "server-sdk/modules/Event.h"

#include "server-sdk/context/ComplexEvent.h"

namespace VXN::Modules {

Event::Event(Object* parent) : FactoryDataModule(parent, "Event", "events", {"eid", {}, {"code"}}) {
    GetFactory().AddConstructor([this](const Json& entry) -> std::unique_ptr<Context::Event> {
        if (MemberOf(entry, "action").is_null()) return std::make_unique<Context::Event>(this, entry);
        return std::make_unique<Context::ComplexEvent>(this, entry);
    });
}

} // namespace VXN::Modules
