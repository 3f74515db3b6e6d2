/*
 * Keeps settings in a Java HashMap, which can be handed to Java as it is. Setters and getters meet
 * in put() and value(), which box the key alike. Boxes of equal numbers are equal keys, so what
 * was set under 0x101 is found under 0x101, and setting it again replaces it.
 */
#include "adsystem/Parameters.h"

namespace adsystem {

Parameters::Parameters() : map_(java::Object::create("java/util/HashMap", "()V")) {}

void Parameters::Set(int key, int value) { put(key, boxed(value)); }
void Parameters::Set(int key, std::string_view value) { put(key, java::Object(java::string(value).get())); }
void Parameters::Set(int key, const StringMap& value) { put(key, javaMap(value)); }

template <> int Parameters::Get(int key) const { return value(key).as("java/lang/Integer").call<int>("intValue", "()I"); }
template <> std::string Parameters::Get(int key) const { return value(key).as("java/lang/String").text(); }
template <> StringMap Parameters::Get(int key) const { return readMap<std::string>(value(key)); }

java::Object Parameters::value(int key) const {
    return map_.call<java::Object>("get", "(Ljava/lang/Object;)Ljava/lang/Object;", boxed(key));
}

void Parameters::put(int key, const java::Object& value) {
    // HashMap.put returns the value that the key had before; the Local takes that reference and is
    // dropped at once.
    map_.call<java::Local<>>("put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;", boxed(key), value);
}

} // namespace adsystem
