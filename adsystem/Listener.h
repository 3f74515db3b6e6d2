#pragma once

#include "engine/host/JavaObject.h"

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

namespace adsystem {

// What the Java side calls, on threads of its own. Each interface of an object has a twin there that knows its address.
class Listener {
public:
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;

    // Waits for calls that are running, but for one that this is called from; none follows.
    // Whoever overrides operations calls it first in the destructor, while everything they use still stands.
    void Release();

    // The twin for the listener of a module; nothing for no listener.
    static engine::java::Object twin(const Listener* listener, std::string_view module);

protected:
    Listener() = default;
    ~Listener() = default;

    // Binds the native methods of the module's twin class and creates the twin. Called by each interface with itself.
    void connect(const char* module, void* self, std::initializer_list<JNINativeMethod> natives);
    void keep(const char* module, engine::java::Object twin);

private:
    std::vector<std::pair<std::string, engine::java::Object>> twins_;
};

void bindNatives(std::string_view classPath, std::initializer_list<JNINativeMethod> natives);

} // namespace adsystem
