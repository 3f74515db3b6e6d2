#pragma once

#include "engine/host/JavaObject.h"

#include <map>
#include <string>
#include <vector>

// What the game and the Java side of the ad SDK hand to each other.
namespace adsystem {

namespace java = engine::java;

using Bytes = std::vector<unsigned char>;
using StringMap = std::map<std::string, std::string>;

// Stands for an ad network or an analytics service. The numbers are Java's, here and in the other enumerations.
enum EProviders : int {};

java::Object boxed(int number);
java::Local<jbyteArray> byteArray(const Bytes& bytes);
java::Local<jobjectArray> objectArray(std::string_view classPath, const std::vector<java::Object>& elements);
java::Local<jobjectArray> stringArray(const std::vector<std::string>& texts);

// A new HashMap from texts to texts or objects.
template <class Value> java::Object javaMap(const std::map<std::string, Value>& map) {
    const java::Object result = java::Object::create("java/util/HashMap", "()V");
    for (const auto& [key, value] : map)
        result.call<java::Local<>>("put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;", key, value);
    return result;
}

// The elements of an array, or of a collection as it is now. Nothing reads as empty, here and below.
std::vector<java::Object> elements(jobjectArray array);
std::vector<java::Object> elements(const java::Object& collection);
std::vector<std::string> texts(const std::vector<java::Object>& strings);

// One element of a map.
void read(const java::Object& object, std::string& text);
void read(const java::Object& object, Bytes& bytes);
template <class Number>
    requires std::is_enum_v<Number>
void read(const java::Object& object, Number& number) {
    number = static_cast<Number>(object.as("java/lang/Number").call<int>("intValue", "()I"));
}

// A Java map whose keys are texts. Of several keys that read alike the first stays.
template <class Value> std::map<std::string, Value> readMap(const java::Object& map) {
    std::map<std::string, Value> result;
    for (const auto& element : elements(map.as("java/util/Map").call<java::Object>("entrySet", "()Ljava/util/Set;"))) {
        const java::Object entry = element.as("java/util/Map$Entry");
        Value value;
        read(entry.call<java::Object>("getValue", "()Ljava/lang/Object;"), value);
        result.emplace(entry.call<java::Object>("getKey", "()Ljava/lang/Object;").text(), std::move(value));
    }
    return result;
}

} // namespace adsystem
