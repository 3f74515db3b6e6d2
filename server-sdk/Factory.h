#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/Json.h"

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace VXN::Utils {

// Keeps what the server lists, by identifier, and tells who listens what came, changed and went.
template <class Kind> class Factory {
public:
    using Constructor = std::function<std::unique_ptr<Kind>(const Json& entry)>;
    using OnEvent = Dispatcher<Kind*, bool /* from the cache */>;

    // The last one added is asked first; null leaves the entry to the others.
    void AddConstructor(Constructor constructor) { constructors_.push_front(std::move(constructor)); }

    // False when no constructor wants the entry.
    bool Create(const std::string& identifier, const Json& entry, bool fromCache) {
        std::unique_ptr<Kind> object;
        for (const Constructor& constructor : constructors_)
            if ((object = constructor(entry))) break;
        if (!object) return false;

        Kind* const created = object.get();
        std::unique_ptr<Kind>& held = objects_[identifier];
        OnEvent& listeners = held ? onUpdate_ : onCreate_;
        held = std::move(object);
        listeners.Invoke(created, fromCache);
        return true;
    }

    // Removes everything but these.
    void Retain(const std::vector<std::string>& identifiers) {
        std::vector<std::string> gone;
        for (const auto& [identifier, object] : objects_)
            if (std::find(identifiers.begin(), identifiers.end(), identifier) == identifiers.end())
                gone.push_back(identifier);
        for (const std::string& identifier : gone) {
            onRemove_.Invoke(objects_[identifier].get(), false);
            objects_.erase(identifier);
        }
    }
    void Clear() { Retain({}); }

    const std::map<std::string, std::unique_ptr<Kind>>& GetObjects() const { return objects_; }

    OnEvent& GetOnCreateDispatcher() { return onCreate_; }
    OnEvent& GetOnUpdateDispatcher() { return onUpdate_; } // the old object is gone already
    OnEvent& GetOnRemoveDispatcher() { return onRemove_; } // the object goes after the call

private:
    std::map<std::string, std::unique_ptr<Kind>> objects_;
    std::deque<Constructor> constructors_;
    OnEvent onCreate_, onUpdate_, onRemove_;
};

} // namespace VXN::Utils
