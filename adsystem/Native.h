#pragma once

#include "adsystem/JSONObject.h"
#include "adsystem/JavaValues.h"

#include <atomic>
#include <type_traits>

// Native methods made from operations: native<&IOffers::OnOffersExpired>("nativeOnOffersExpired") is a method that
// calls the operation of the object whose address Java passes as the first argument.
namespace adsystem {

// How a value arrives from Java, and how signatures write its type.
template <class Value> struct Arriving;

template <class Value, class Java> struct ArrivingNumber {
    using Type = Java;
    static Value read(Java value) { return static_cast<Value>(value); }
};
template <> struct Arriving<bool> : ArrivingNumber<bool, jboolean> { static constexpr auto signature = "Z"; };
template <> struct Arriving<int> : ArrivingNumber<int, jint> { static constexpr auto signature = "I"; };
template <> struct Arriving<int64_t> : ArrivingNumber<int64_t, jlong> { static constexpr auto signature = "J"; };
template <class Value>
    requires std::is_enum_v<Value>
struct Arriving<Value> : ArrivingNumber<Value, jint> { static constexpr auto signature = "I"; };

template <> struct Arriving<void*> {
    using Type = jlong;
    static constexpr auto signature = "J";
    static void* read(jlong address) { return reinterpret_cast<void*>(address); }
};
template <> struct Arriving<std::string> {
    using Type = jstring;
    static constexpr auto signature = "Ljava/lang/String;";
    static std::string read(jstring string) { return java::text(string); }
};
template <> struct Arriving<Bytes> {
    using Type = jbyteArray;
    static constexpr auto signature = "[B";
    static Bytes read(jbyteArray array) { return java::bytes(array); }
};
template <> struct Arriving<std::vector<std::string>> {
    using Type = jobjectArray;
    static constexpr auto signature = "[Ljava/lang/String;";
    static std::vector<std::string> read(jobjectArray array) { return texts(elements(array)); }
};
template <class Value> struct Arriving<std::map<std::string, Value>> {
    using Type = jobject;
    static constexpr auto signature = "Ljava/util/Map;";
    static std::map<std::string, Value> read(jobject map) { return readMap<Value>(java::Object(map)); }
};
template <> struct Arriving<JSONObject> {
    using Type = jobject;
    static constexpr auto signature = "Lorg/json/JSONObject;";
    static JSONObject read(jobject object) { return JSONObject(object); }
};

// Java hands listeners on to its threads, and waits for their calls, in ways that C++ doesn't know of. So each side also
// passes here, and sees what was written by those who passed before.
struct Crossing {
    Crossing() { ++passed; }
    ~Crossing() { ++passed; }
    static inline std::atomic<unsigned> passed = 0;
};

template <auto operation> struct Native;

template <class Target, class Result, class... Values, Result (Target::*operation)(Values...)>
struct Native<operation> {
    using Answer = std::conditional_t<std::is_void_v<Result>, void, jboolean>;

    // The target may be gone when its operation returns.
    static Answer JNICALL call(JNIEnv*, jobject, jlong target, typename Arriving<std::remove_cvref_t<Values>>::Type... values) {
        const Crossing crossing;
        return (reinterpret_cast<Target*>(target)->*operation)(Arriving<std::remove_cvref_t<Values>>::read(values)...);
    }

    static std::string signature() {
        return (std::string("(J") + ... + Arriving<std::remove_cvref_t<Values>>::signature) + (std::is_void_v<Result> ? ")V" : ")Z");
    }
};

template <auto operation> JNINativeMethod native(const char* name) {
    static std::string signature = Native<operation>::signature();
    return {const_cast<char*>(name), signature.data(), reinterpret_cast<void*>(&Native<operation>::call)};
}

} // namespace adsystem
