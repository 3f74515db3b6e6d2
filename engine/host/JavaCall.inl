#pragma once

#include <cstdint>
#include <type_traits>

namespace engine::java {

namespace detail {

// An argument on its way into Java, with the letter that signatures use for its type.
struct Argument {
    jvalue value{};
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
    template <class T> Argument(const Local<T>& v) : Argument(static_cast<jobject>(v.get())) {}
    template <class T> Argument(const Global<T>& v) : Argument(static_cast<jobject>(v.get())) {}
};

template <class T> constexpr bool isLocal = false;
template <class T> constexpr bool isLocal<Local<T>> = true;

// The letter of a result type, as signatures write it.
template <class Result> constexpr char resultType() {
    if constexpr (std::is_void_v<Result>) return 'V';
    else if constexpr (std::is_same_v<Result, bool> || std::is_same_v<Result, jboolean>) return 'Z';
    else if constexpr (std::is_same_v<Result, jint>) return 'I';
    else if constexpr (std::is_same_v<Result, jlong>) return 'J';
    else if constexpr (std::is_same_v<Result, jfloat>) return 'F';
    else if constexpr (std::is_same_v<Result, jdouble>) return 'D';
    else {
        static_assert(std::is_same_v<Result, std::string> || isLocal<Result>, "Java returns no such thing");
        return 'L';
    }
}

// Finds the method if the arguments and the result suit its signature, else logs what is wrong.
StaticMethod prepare(std::string_view classPath, const char* name, const char* signature, const Argument* arguments,
                     size_t count, char result);

template <class Result> Result invoke(const StaticMethod& method, const jvalue* values) {
    auto* const env = method.env;
    constexpr char type = resultType<Result>();
    if constexpr (type == 'V') env->CallStaticVoidMethodA(method.type, method.id, values);
    else if constexpr (type == 'Z') return env->CallStaticBooleanMethodA(method.type, method.id, values) != JNI_FALSE;
    else if constexpr (type == 'I') return env->CallStaticIntMethodA(method.type, method.id, values);
    else if constexpr (type == 'J') return env->CallStaticLongMethodA(method.type, method.id, values);
    else if constexpr (type == 'F') return env->CallStaticFloatMethodA(method.type, method.id, values);
    else if constexpr (type == 'D') return env->CallStaticDoubleMethodA(method.type, method.id, values);
    else if constexpr (isLocal<Result>)
        return Result(static_cast<decltype(Result().get())>(env->CallStaticObjectMethodA(method.type, method.id, values)));
    else {
        const Local<jstring> result(static_cast<jstring>(env->CallStaticObjectMethodA(method.type, method.id, values)));
        return env->ExceptionCheck() ? Result() : text(result.get());
    }
}

} // namespace detail

template <class Result, class... Arguments>
Result call(std::string_view classPath, const char* name, const char* signature, const Arguments&... arguments) {
    // One more than needed: there are no empty arrays.
    const detail::Argument passed[] = {detail::Argument(arguments)..., detail::Argument(nullptr)};
    constexpr size_t count = sizeof...(Arguments);
    const StaticMethod method = detail::prepare(classPath, name, signature, passed, count, detail::resultType<Result>());
    if (!method) return Result();

    jvalue values[count + 1];
    for (size_t i = 0; i < count; ++i) values[i] = passed[i].value;
    if constexpr (std::is_void_v<Result>) {
        detail::invoke<void>(method, values);
        clearException(name);
    } else {
        Result result = detail::invoke<Result>(method, values);
        return clearException(name) ? Result() : std::move(result);
    }
}

} // namespace engine::java
