#pragma once

#include "engine/host/JavaMachine.h"

namespace engine::java {

// A Java object that any thread may call. Copies stand for the same object.
// Calls on nothing do nothing and give an empty result; for the rest see java::call().
class Object {
public:
    Object() = default;
    explicit Object(jobject object) : Object("java/lang/Object", object) {}

    // A new object, or nothing, with a log line, if its class has no such constructor or that one failed.
    template <class... Arguments>
    static Object create(std::string_view classPath, const char* signature, const Arguments&... arguments);

    // What a static field of a class holds.
    static Object constant(std::string_view classPath, const char* name, const char* signature);

    // The same object, whose methods are now those of that class; nothing if it is no such thing.
    Object as(std::string_view classPath) const;

    template <class Result = void, class... Arguments>
    Result call(const char* name, const char* signature, const Arguments&... arguments) const;

    Object field(const char* name, const char* signature) const;
    int intField(const char* name) const;

    // The object as Java writes it; empty for nothing.
    std::string text() const { return call<std::string>("toString", "()Ljava/lang/String;"); }

    jobject get() const { return object_.get(); }
    explicit operator bool() const { return static_cast<bool>(object_); }

private:
    Object(std::string_view classPath, jobject object);

    jclass type_ = nullptr;
    Global<> object_;
};

template <class... Arguments>
Object Object::create(std::string_view classPath, const char* signature, const Arguments&... arguments) {
    const jclass type = findClass(classPath);
    if (!type) {
        detail::logMissing(classPath, "<init>", signature);
        return {};
    }
    const detail::Arguments given(arguments...);
    const jmethodID id = detail::prepare(type, true, "<init>", signature, given.passed, sizeof...(Arguments), 'V');
    if (!id) return {};
    const Local<> created(environment()->NewObjectA(type, id, given.values));
    return clearException(classPath) ? Object() : Object(classPath, created.get());
}

template <class Result, class... Arguments>
Result Object::call(const char* name, const char* signature, const Arguments&... arguments) const {
    if (!object_) return Result();
    return detail::call<Result>(type_, object_.get(), name, signature, arguments...);
}

} // namespace engine::java
