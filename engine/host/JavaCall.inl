#pragma once

#include <cstdint>
#include <type_traits>

namespace engine::java {

namespace detail {

// An argument on its way into Java, with the letter that signatures use for its type.
struct Argument {
    jvalue value{.j = 0}; // the widest member: empty braces clear only the first
    char type = 'L';
    Local<jstring> text;

    Argument(bool v) : type('Z') { value.z = v; }
    Argument(jboolean v) : type('Z') { value.z = v; }
    Argument(jint v) : type('I') { value.i = v; }
    Argument(jlong v) : type('J') { value.j = v; }
    Argument(long long v) : Argument(static_cast<jlong>(v)) {}
    Argument(jfloat v) : type('F') { value.f = v; }
    Argument(jdouble v) : type('D') { value.d = v; }
    Argument(jobject v) { value.l = v; }
    Argument(std::nullptr_t) {}
    Argument(std::string_view v) : text(string(v)) { value.l = text.get(); }
    Argument(const std::string& v) : Argument(std::string_view(v)) {}
    Argument(const char* v) : Argument(std::string_view(v)) {}
    // Whatever holds a reference.
    template <class T>
        requires requires(const T& v) { static_cast<jobject>(v.get()); }
    Argument(const T& v) : Argument(static_cast<jobject>(v.get())) {}
};

template <size_t count> struct Arguments {
    Argument passed[count + 1]; // one more than needed: there are no empty arrays
    jvalue values[count + 1];

    template <class... Values> explicit Arguments(const Values&... given) : passed{Argument(given)..., Argument(nullptr)} {
        for (size_t i = 0; i < count; ++i) values[i] = passed[i].value;
    }
};
template <class... Values> Arguments(const Values&...) -> Arguments<sizeof...(Values)>;

template <class T> constexpr bool isLocal = false;
template <class T> constexpr bool isLocal<Local<T>> = true;

// A kind of result: its letter in signatures, and how a static method and one of an object are called for it.
template <char kind, auto callStatic, auto callObject> struct Kind {
    static constexpr char letter = kind;
    static auto call(jclass type, jobject object, jmethodID id, const jvalue* values) {
        JNIEnv* const env = environment();
        return object ? (env->*callObject)(object, id, values) : (env->*callStatic)(type, id, values);
    }
};
template <class Result> struct KindOf : Kind<'L', &JNIEnv::CallStaticObjectMethodA, &JNIEnv::CallObjectMethodA> {};
template <> struct KindOf<void> : Kind<'V', &JNIEnv::CallStaticVoidMethodA, &JNIEnv::CallVoidMethodA> {};
template <> struct KindOf<bool> : Kind<'Z', &JNIEnv::CallStaticBooleanMethodA, &JNIEnv::CallBooleanMethodA> {};
template <> struct KindOf<jboolean> : KindOf<bool> {};
template <> struct KindOf<jint> : Kind<'I', &JNIEnv::CallStaticIntMethodA, &JNIEnv::CallIntMethodA> {};
template <> struct KindOf<jlong> : Kind<'J', &JNIEnv::CallStaticLongMethodA, &JNIEnv::CallLongMethodA> {};
template <> struct KindOf<jfloat> : Kind<'F', &JNIEnv::CallStaticFloatMethodA, &JNIEnv::CallFloatMethodA> {};
template <> struct KindOf<jdouble> : Kind<'D', &JNIEnv::CallStaticDoubleMethodA, &JNIEnv::CallDoubleMethodA> {};

// Finds the method, one of an object or a static one, if the arguments and the result suit its signature; else logs
// what is wrong.
jmethodID prepare(jclass type, bool ofObject, const char* name, const char* signature, const Argument* arguments,
                  size_t count, char result);
void logMissing(std::string_view classPath, const char* name, const char* signature);

// Calls a method of an object, or a static one where there is no object.
template <class Result> Result invoke(jclass type, jobject object, jmethodID id, const jvalue* values) {
    if constexpr (KindOf<Result>::letter != 'L') {
        return static_cast<Result>(KindOf<Result>::call(type, object, id, values));
    } else {
        Local<> result(KindOf<Result>::call(type, object, id, values));
        if (environment()->ExceptionCheck()) return Result();
        if constexpr (std::is_same_v<Result, std::string>) return text(static_cast<jstring>(result.get()));
        else if constexpr (isLocal<Result>) return Result(static_cast<decltype(Result().get())>(result.detach()));
        else return Result(result.get());
    }
}

template <class Result, class... Values>
Result call(jclass type, jobject object, const char* name, const char* signature, const Values&... values) {
    const Arguments arguments(values...);
    const jmethodID id = prepare(type, object != nullptr, name, signature, arguments.passed, sizeof...(Values), KindOf<Result>::letter);
    if (!id) return Result();
    if constexpr (std::is_void_v<Result>) {
        invoke<void>(type, object, id, arguments.values);
        clearException(name);
    } else {
        Result result = invoke<Result>(type, object, id, arguments.values);
        return clearException(name) ? Result() : std::move(result);
    }
}

} // namespace detail

template <class Result, class... Values>
Result call(std::string_view classPath, const char* name, const char* signature, const Values&... values) {
    const jclass type = findClass(classPath);
    if (type) return detail::call<Result>(type, nullptr, name, signature, values...);
    detail::logMissing(classPath, name, signature);
    return Result();
}

} // namespace engine::java
