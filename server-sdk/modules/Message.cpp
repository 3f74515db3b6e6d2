#include "server-sdk/modules/Message.h"

namespace VXN::Modules {

Message::Message(Object* parent)
    : FactoryDataModule(parent, "Message", "messages", {"mid", {"title", "body"}, {}}) {
    GetFactory().AddConstructor([this](const Json& entry) { return std::make_unique<Context::Message>(this, entry); });
}

} // namespace VXN::Modules
