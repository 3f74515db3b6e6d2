#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/requests/ResponseListener.h"

#include <string>

namespace VXN::Commands {

// One named operation of the game server. Each command class has one instance, owned by the manager
// (Manager::FindCommand); it can be sent again and again, each time with the parameters built at that moment.
class BaseCommand : public Object, public Utils::ResponseListener {
public:
    enum class Type {
        Unique = 0,     // once in a request: a later send replaces an earlier one
        Repeatable = 1, // once for every send
    };

    BaseCommand(Object* parent, const char* name, bool serializable);
    BaseCommand(Object* parent, const char* name, Type type, bool serializable);

    const std::string& GetName() const { return name_; }
    Type GetType() const { return type_; }
    // Whether the command outlives the application until it is delivered.
    bool IsSerializable() const { return serializable_; }
    // Whether it leaves by itself, and is written down nowhere on its way.
    virtual bool IsPrivate() const { return false; }

    // Forced commands leave at once, the others with the next request.
    // False says that nothing leaves now, not that the command is refused: for that, ask Manager::TakesCommands before.
    // The user data comes back with the answer: ResponseData::GetUserData.
    virtual bool Send(bool force);
    virtual bool Send(const Json& data, bool force);
    virtual bool Send(void* userData, bool force);
    virtual bool Send(const Json& data, void* userData, bool force);

    // Starts from an empty object and fills in this command's parameters.
    virtual const Json& BuildData();

protected:
    Json data_ = Json::object();

private:
    std::string name_;
    Type type_;
    bool serializable_;
};

} // namespace VXN::Commands
