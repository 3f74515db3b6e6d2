#pragma once

#include "adsystem/JavaValues.h"

#include <memory>

namespace adsystem {

class Communicator;
class Listener;
class Parameters;

// The Java object that does a module's work. Copies share it and the last of them releases it, unless it is Java's own.
class JavaPeer {
public:
    jobject get() const { return object_ ? object_->get() : nullptr; }

protected:
    JavaPeer() = default;
    explicit JavaPeer(java::Object javasOwn) : object_(std::make_shared<const java::Object>(std::move(javasOwn))) {}

    template <class... Arguments>
    JavaPeer(std::string_view classPath, const char* signature, const Arguments&... arguments)
        : object_(new java::Object(java::Object::create(classPath, signature, arguments...)), release) {}

    template <class Result = void, class... Arguments>
    Result call(const char* name, const char* signature, const Arguments&... arguments) const {
        return object_ ? object_->call<Result>(name, signature, arguments...) : Result();
    }

private:
    static void release(const java::Object* object) {
        object->call("Release", "()V");
        delete object;
    }

    std::shared_ptr<const java::Object> object_;
};

// A module that reports to a listener of its own. Its Java class and the interface of the listener have its name.
class ListenedModule : public JavaPeer {
public:
    // The listener given to the constructor is the only one, whatever comes here.
    void SetListener(const Listener*) {}

protected:
    ListenedModule(const std::string& name, const Communicator& communicator, const Listener* listener);
    ListenedModule(const std::string& name, const Communicator& communicator, const Listener* listener,
                   const Parameters& parameters);
};

} // namespace adsystem
