#pragma once

#include <jni.h>

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The Java virtual machine inside the process, in which the Java halves of the services live.
//
// A native method needs no registration: define the function under its JNI name anywhere in the program,
//     extern "C" JNIEXPORT void JNICALL Java_corvel_CorvelAndroid_systemVideoEnd(JNIEnv*, jclass) { ... }
// and Java finds it there. One that doesn't exist yet is logged once when Java calls it.
namespace engine::java {

struct MachineSettings {
    std::string archive;                 // the jar with all our classes; empty: the one beside the program
    std::vector<std::string> properties; // "name=value", read by the Java halves
};

// Starts the machine, once for the process; false, with a log line, where there is none.
bool start(const MachineSettings& settings);
// No native is called once this has returned. Call it before the objects go that natives reach.
void stop();
JavaVM* machine();
// Gives Java the time of a frame. Where the setting "callbacks" is "frames", its answers arrive within this call.
void frame(double seconds);

// The calling thread's way into the machine. A thread is attached on its first call and detached at its end.
// Null while no machine runs.
JNIEnv* environment();

// Logs and clears a pending exception; true if there was one. Call it after every call into Java.
bool clearException(std::string_view during);

// A local reference, dropped with its holder: native threads never return to Java, where that would happen by itself.
template <class T = jobject> class Local {
public:
    Local() = default;
    explicit Local(T object) : object_(object) {}
    Local(Local&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    Local& operator=(Local&& other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }
    ~Local() {
        if (object_ && environment()) environment()->DeleteLocalRef(object_);
    }

    T get() const { return object_; }
    T detach() { return std::exchange(object_, nullptr); }
    explicit operator bool() const { return object_ != nullptr; }

private:
    T object_ = nullptr;
};

// A reference that any thread may use for as long as it is held.
template <class T = jobject> class Global {
public:
    Global() = default;
    explicit Global(T object) : object_(object ? static_cast<T>(environment()->NewGlobalRef(object)) : nullptr) {}
    Global(const Global& other) : Global(other.object_) {}
    Global(Global&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    Global& operator=(Global other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }
    ~Global() {
        if (object_ && environment()) environment()->DeleteGlobalRef(object_);
    }

    T get() const { return object_; }
    explicit operator bool() const { return object_ != nullptr; }

private:
    T object_ = nullptr;
};

// Texts cross as UTF-16: the JNI's own "modified UTF-8" damages characters beyond U+FFFF.
std::string text(jstring string);
Local<jstring> string(std::string_view text);

std::vector<unsigned char> bytes(jbyteArray array);
Local<jbyteArray> byteArray(std::string_view bytes);

// Finds one of our classes by its path, slashes or dots; null, without a pending exception, where there is none.
// Classes are looked up once and kept.
jclass findClass(std::string_view path);

// Calls a static method. Arguments are JNI values, texts as they are, or references of any kind; the result is
// nothing, a number, a flag, a std::string, a Local<> or an Object.
// A missing class or method, arguments that don't suit the signature, and an exception thrown in Java give an empty
// result and a log line.
template <class Result = void, class... Arguments>
Result call(std::string_view classPath, const char* name, const char* signature, const Arguments&... arguments);

} // namespace engine::java

#include "engine/host/JavaCall.inl"
