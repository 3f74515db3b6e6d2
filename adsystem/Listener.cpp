/*
 * Keeps the Java twins of a native object. connect() binds the native methods of a twin class and
 * creates a twin that holds the object's address as a long; keep() files it under the module's
 * name, by which twin() finds it. Release() empties the list and tells each twin.
 */
#include "adsystem/Listener.h"

#include "adsystem/Native.h"
#include "engine/core/Log.h"

#include <mutex>
#include <set>

namespace adsystem {

namespace java = engine::java;

void Listener::Release() {
    // The list is emptied before the first call, so a second Release(), such as a base
    // destructor's after the derived one's, finds no twins.
    for (const auto& [module, twin] : std::exchange(twins_, {})) twin.call("Release", "()V");
    const Crossing crossing;
}

java::Object Listener::twin(const Listener* listener, std::string_view module) {
    if (!listener) return {};
    const Crossing crossing;
    for (const auto& [name, twin] : listener->twins_)
        if (name == module) return twin;
    return {};
}

void Listener::connect(const char* module, void* self, std::initializer_list<JNINativeMethod> natives) {
    const std::string classPath = std::string("com/sablewright/adsystemnative/") + module;
    bindNatives(classPath, natives);
    // The native methods cast this number back to the interface they were made from, so self must
    // be the address of that interface; another base of the same object may lie elsewhere.
    keep(module, java::Object::create(classPath, "(J)V", reinterpret_cast<jlong>(self)));
}

void Listener::keep(const char* module, java::Object twin) { twins_.emplace_back(module, std::move(twin)); }

void bindNatives(std::string_view classPath, std::initializer_list<JNINativeMethod> natives) {
    static std::mutex mutex;
    static std::set<jclass> bound;
    const jclass type = java::findClass(classPath);
    // Held until RegisterNatives is done, so a second thread with the same class can't go on to
    // create its twin before the methods are bound.
    const std::lock_guard lock(mutex);
    if (!type || !bound.insert(type).second) return;
    java::environment()->RegisterNatives(type, natives.begin(), static_cast<jint>(natives.size()));
    java::clearException(classPath);
}

} // namespace adsystem
