/*
 * Wraps a Java object together with the class whose methods and fields are looked up on it.
 * Objects read from fields start out as plain java/lang/Object, and as() gives them their real
 * class before more is asked of them.
 */
#include "engine/host/JavaObject.h"

namespace engine::java {

// type_ is declared before object_ and so is set first. An unknown class leaves the whole object
// empty.
Object::Object(std::string_view classPath, jobject object)
    : type_(object ? findClass(classPath) : nullptr), object_(type_ ? object : nullptr) {}

Object Object::as(std::string_view classPath) const {
    if (!object_) return {};
    const jclass type = findClass(classPath);
    return type && environment()->IsInstanceOf(get(), type) ? Object(classPath, get()) : Object();
}

Object Object::constant(std::string_view classPath, const char* name, const char* signature) {
    const jclass type = findClass(classPath);
    if (!type) return {};
    JNIEnv* const env = environment();
    const jfieldID id = env->GetStaticFieldID(type, name, signature);
    // The Local lives until the end of the statement, by when the Object holds a global reference
    // of its own.
    return clearException(name) ? Object() : Object(Local(env->GetStaticObjectField(type, id)).get());
}

Object Object::field(const char* name, const char* signature) const {
    if (!object_) return {};
    JNIEnv* const env = environment();
    const jfieldID id = env->GetFieldID(type_, name, signature);
    return clearException(name) ? Object() : Object(Local(env->GetObjectField(get(), id)).get());
}

int Object::intField(const char* name) const {
    if (!object_) return 0;
    JNIEnv* const env = environment();
    const jfieldID id = env->GetFieldID(type_, name, "I");
    // The id is null after a failed lookup, so the field is read only if no exception was pending.
    return clearException(name) ? 0 : env->GetIntField(get(), id);
}

} // namespace engine::java
