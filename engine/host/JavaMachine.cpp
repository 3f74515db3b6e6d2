/*
 * Starts a Java virtual machine inside the process and carries calls, texts and byte arrays
 * between it and native code. start() publishes the machine first, because environment(), on which
 * nearly everything else rests, reads it to find or make the calling thread's JNIEnv. Next it
 * keeps the loader of the archive, without which findClass() finds nothing. A call then passes
 * through prepare(), which compares the arguments with the signature and looks up the method.
 * Classes and method ids that were found stay in two maps under foundMutex, for all threads.
 */
#include "engine/host/JavaMachine.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <dlfcn.h>
#include <langinfo.h>

#include <algorithm>
#include <atomic>
#include <clocale>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <mutex>
#include <string_view>
#include <tuple>

// Makes the program itself a library that Java can load, under the name "program".
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad_program(JavaVM*, void*) { return JNI_VERSION_1_8; }

namespace engine::java {

namespace {

constexpr const char* hostClass = "corvel/desktop/Host";

// Held for the whole of start(), so a second thread waits for the first machine instead of
// creating another.
std::mutex startMutex;
std::atomic<JavaVM*> virtualMachine = nullptr;
jobject classLoader = nullptr;
jmethodID loadClass = nullptr;

// What was found so far: classes by name, methods by class, name and signature.
std::mutex foundMutex;
std::map<std::string, jclass, std::less<>> classes;
// The flag tells methods of objects from static ones, which JNI looks up through different
// functions. A class is known here by its pointer, so findClass() has to give the same one each
// time.
std::map<std::tuple<jclass, bool, std::string, std::string>, jmethodID, std::less<>> methods;

// A program at /opt/game/play gives /opt/game/game-java.jar. If the link can't be read, the path
// is empty rather than an exception, and the bare file name remains, relative to the working
// directory.
std::string archiveBesideProgram() {
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).replace_filename("game-java.jar");
}

// Java names files as the player's locale writes letters, and finds none with an umlaut where that knows only plain ones.
void makeLocaleUniversal() {
    // Takes on the locale of the environment first, since nl_langinfo() answers for the current
    // one. With any encoding but UTF-8, LC_ALL is overwritten for Java to read when it starts.
    std::setlocale(LC_ALL, "");
    if (std::string_view(nl_langinfo(CODESET)) != "UTF-8") setenv("LC_ALL", "C.UTF-8", 1);
}

JavaVM* createMachine(const MachineSettings& settings) {
    void* library = dlopen(JAVA_ROOT "/lib/server/libjvm.so", RTLD_NOW);
    if (!library) {
        logError("java::start: %s", dlerror());
        return nullptr;
    }
    const auto create = reinterpret_cast<jint (*)(JavaVM**, void**, void*)>(dlsym(library, "JNI_CreateJavaVM"));
    const std::string reports = "/tmp/java-breakdown-"; // TMPDIR may name a folder that has gone
    std::vector<std::string> lines = {
        "-Djava.class.path=" + (settings.archive.empty() ? archiveBesideProgram() : settings.archive),
        "-Djava.awt.headless=true",
        "-Dfile.encoding=UTF-8",
        "-Xrs", // leaves Ctrl+C and its like to us
        "-Xmx128m",
        "-Xss512k",
        "-XX:+UseSerialGC",
        "-XX:TieredStopAtLevel=1",
        "-XX:-UsePerfData",
        // What it writes when it breaks down, instead of into the folder that the program was started in.
        "-XX:ErrorFile=" + reports + "%p.log",
        "-XX:ReplayDataFile=" + reports + "replay-%p.log",
    };
    for (const auto& property : settings.properties) lines.push_back("-D" + property);

    std::vector<JavaVMOption> options;
    // The options point into the characters of lines, so no line may be added or changed from here
    // until the machine is created.
    for (auto& line : lines) options.push_back({line.data(), nullptr});
    // JNI_TRUE lets Java pass over "-X" options that it doesn't know instead of refusing to start.
    JavaVMInitArgs arguments{JNI_VERSION_1_8, static_cast<jint>(options.size()), options.data(), JNI_TRUE};
    JavaVM* created = nullptr;
    void* env = nullptr;
    makeLocaleUniversal();
    // dlsym() gives null where the library lacks the function, so create is tested before it is
    // called. The result is kept rather than returned at once, because the locale has to be set
    // back after a failure too.
    const bool works = create && create(&created, &env, &arguments) == JNI_OK;
    // Java takes over the player's language. Our files need a point in their numbers all the same, and names an I for an i.
    std::setlocale(LC_ALL, "C");
    if (works) return created;
    logError("java::start: the virtual machine in " JAVA_ROOT " doesn't start");
    return nullptr;
}

// A thread that wasn't started by Java sees only Java's own classes through the usual ways, so everybody asks the
// loader of our archive.
bool findClassLoader(JNIEnv* env) {
    // FindClass() is enough here, as ClassLoader is one of Java's own classes.
    const Local<jclass> type(env->FindClass("java/lang/ClassLoader"));
    const auto systemLoader = env->GetStaticMethodID(type.get(), "getSystemClassLoader", "()Ljava/lang/ClassLoader;");
    loadClass = env->GetMethodID(type.get(), "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;");
    const Local<> loader(env->CallStaticObjectMethod(type.get(), systemLoader));
    if (clearException("java::start")) return false;
    // A local reference holds only in this thread, while findClass() uses the loader from any.
    classLoader = env->NewGlobalRef(loader.get());
    return classLoader != nullptr;
}

std::u16string utf16FromUtf8(std::string_view utf8) {
    std::u16string result;
    result.reserve(utf8.size());
    for (char32_t code : utf32FromUtf8(utf8)) {
        // A code beyond U+FFFF becomes two units. 0xD7C0 is 0xD800 less 0x40, which takes off the
        // 0x10000 in the same step: U+1F600 gives 0xD7C0 + 0x7D = 0xD83D, then 0xDC00 + 0x200 =
        // 0xDE00.
        if (code > 0xFFFF) {
            result.push_back(static_cast<char16_t>(0xD7C0 + (code >> 10)));
            code = 0xDC00 + (code & 0x3FF);
        }
        result.push_back(static_cast<char16_t>(code));
    }
    return result;
}

std::string utf8FromUtf16(std::u16string_view utf16) {
    std::u32string result;
    result.reserve(utf16.size());
    for (size_t i = 0; i < utf16.size(); ++i) {
        // After the last unit, next is 0, which is never the second half of a pair, so a first
        // half at the end stands alone.
        const char32_t unit = utf16[i], next = i + 1 < utf16.size() ? utf16[i + 1] : 0;
        const bool pair = (unit & 0xFC00) == 0xD800 && (next & 0xFC00) == 0xDC00;
        // 0xD83D and 0xDE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600. A half without its partner is
        // passed on as a code of its own.
        result.push_back(pair ? 0x10000 + ((unit & 0x3FF) << 10) + (next & 0x3FF) : unit);
        i += pair;
    }
    return utf8FromUtf32(result);
}

// Detaches a thread when it ends. env is set only where environment() did the attaching, so
// threads that Java started, or that were attached before, are left alone.
struct Attachment {
    JNIEnv* env = nullptr;
    ~Attachment() {
        if (env) virtualMachine.load()->DetachCurrentThread();
    }
};

} // namespace

bool start(const MachineSettings& settings) {
    const std::lock_guard lock(startMutex);
    if (virtualMachine) return true;
    JavaVM* const created = createMachine(settings);
    if (!created) return false;
    // Has to be set before the next line, for environment() gives null until then.
    virtualMachine = created;
    if (!findClassLoader(environment())) return false;
    call(hostClass, "open", "()V");
    return true;
}

// The machine isn't destroyed and virtualMachine stays set, so holders that go later can still
// drop their references.
void stop() {
    if (virtualMachine) call(hostClass, "close", "()V");
}

JavaVM* machine() { return virtualMachine; }

void frame(double seconds) {
    if (virtualMachine) call("corvel/desktop/Callbacks", "frame", "(D)V", seconds);
}

JNIEnv* environment() {
    JavaVM* const vm = virtualMachine;
    if (!vm) return nullptr;
    void* env = nullptr;
    if (vm->GetEnv(&env, JNI_VERSION_1_8) == JNI_OK) return static_cast<JNIEnv*>(env);

    // Made only when a thread gets this far, and destroyed with that thread. As a daemon, the
    // thread isn't one that Java waits for when it shuts down.
    thread_local Attachment attachment;
    if (vm->AttachCurrentThreadAsDaemon(&env, nullptr) != JNI_OK) {
        logError("java::environment: the thread can't be attached");
        return nullptr;
    }
    return attachment.env = static_cast<JNIEnv*>(env);
}

bool clearException(std::string_view during) {
    JNIEnv* const env = environment();
    if (!env || !env->ExceptionCheck()) return false;
    const Local<jthrowable> thrown(env->ExceptionOccurred());
    // The exception is fetched before it is cleared, and cleared before toString() is called, as
    // JNI allows hardly any call while one is pending.
    env->ExceptionClear();
    const Local<jclass> type(env->GetObjectClass(thrown.get()));
    const auto toString = env->GetMethodID(type.get(), "toString", "()Ljava/lang/String;");
    const Local<jstring> description(static_cast<jstring>(env->CallObjectMethod(thrown.get(), toString)));
    env->ExceptionClear(); // a description may fail as well
    logError("%.*s: %s", static_cast<int>(during.size()), during.data(), text(description.get()).c_str());
    return true;
}

std::string text(jstring string) {
    JNIEnv* const env = environment();
    if (!env || !string) return {};
    // The length counts UTF-16 units, not characters. The region is copied without a closing zero,
    // so a zero inside the text survives.
    std::u16string units(static_cast<size_t>(env->GetStringLength(string)), u'\0');
    env->GetStringRegion(string, 0, static_cast<jsize>(units.size()), reinterpret_cast<jchar*>(units.data()));
    return utf8FromUtf16(units);
}

Local<jstring> string(std::string_view text) {
    JNIEnv* const env = environment();
    if (!env) return {};
    const std::u16string units = utf16FromUtf8(text);
    return Local(env->NewString(reinterpret_cast<const jchar*>(units.data()), static_cast<jsize>(units.size())));
}

std::vector<unsigned char> bytes(jbyteArray array) {
    JNIEnv* const env = environment();
    if (!env || !array) return {};
    std::vector<unsigned char> result(static_cast<size_t>(env->GetArrayLength(array)));
    env->GetByteArrayRegion(array, 0, static_cast<jsize>(result.size()), reinterpret_cast<jbyte*>(result.data()));
    return result;
}

Local<jbyteArray> byteArray(std::string_view bytes) {
    JNIEnv* const env = environment();
    if (!env) return {};
    Local<jbyteArray> array(env->NewByteArray(static_cast<jsize>(bytes.size())));
    // When Java has no memory for the array, there is nothing to copy into, and the exception must
    // not stay pending.
    if (clearException("java::byteArray")) return {};
    env->SetByteArrayRegion(array.get(), 0, static_cast<jsize>(bytes.size()), reinterpret_cast<const jbyte*>(bytes.data()));
    return array;
}

// The loader wants dots, so "corvel/desktop/Host" becomes "corvel.desktop.Host", and both
// spellings share one entry. The result is a global reference that is never deleted; callers may
// keep it and use it in any thread. A class that isn't found is not remembered, and the next call
// asks the loader again.
jclass findClass(std::string_view path) {
    JNIEnv* const env = environment();
    if (!env || !classLoader) return nullptr;
    std::string name(path);
    std::ranges::replace(name, '/', '.');
    {
        const std::lock_guard lock(foundMutex);
        if (const auto found = classes.find(name); found != classes.end()) return found->second;
    }
    // Called without the lock, so other threads can go on looking up classes while this one loads.
    const Local<jclass> found(static_cast<jclass>(env->CallObjectMethod(classLoader, loadClass, string(name).get())));
    if (env->ExceptionCheck()) {
        env->ExceptionClear();
        return nullptr;
    }
    const std::lock_guard lock(foundMutex);
    jclass& kept = classes[name];
    // Another thread may have stored the class in the meantime. Its reference then stays, since a
    // second one would be another key in methods.
    if (!kept) kept = static_cast<jclass>(env->NewGlobalRef(found.get()));
    return kept;
}

namespace detail {

// Whether the arguments are those of a signature such as "(ILjava/lang/String;[B)V". Java itself doesn't look.
static bool suits(std::string_view signature, const Argument* arguments, size_t count, char result) {
    size_t at = 1;
    for (size_t i = 0; i < count; ++i) {
        if (at >= signature.size()) return false;
        const char type = signature[at] == '[' ? 'L' : signature[at];
        if (type != arguments[i].type) return false;
        at = signature.find_first_not_of('[', at);
        if (at < signature.size() && signature[at] == 'L') at = signature.find(';', at);
        if (at == std::string_view::npos) return false;
        ++at;
    }
    // With too few arguments, at still stands on a type instead of the ")".
    if (at + 1 >= signature.size() || signature[at] != ')') return false;
    const char returned = signature[at + 1] == '[' ? 'L' : signature[at + 1];
    return returned == result;
}

static std::string className(jclass type) {
    return call<std::string>(findClass("java/lang/Class"), type, "getName", "()Ljava/lang/String;");
}

static jmethodID findMethod(jclass type, bool ofObject, const char* name, const char* signature) {
    {
        const std::lock_guard lock(foundMutex);
        // The map compares string views with its stored strings, so looking up a known method
        // copies no text.
        const auto found = methods.find(std::tuple(type, ofObject, std::string_view(name), std::string_view(signature)));
        if (found != methods.end()) return found->second;
    }
    JNIEnv* const env = environment();
    // GetStaticMethodID() may initialize the class and so run Java code. If that called a native
    // which came back here, it would wait forever for foundMutex, so the lock isn't held.
    const jmethodID id = ofObject ? env->GetMethodID(type, name, signature) : env->GetStaticMethodID(type, name, signature);
    if (env->ExceptionCheck()) {
        env->ExceptionClear();
        return nullptr;
    }
    const std::lock_guard lock(foundMutex);
    return methods[{type, ofObject, name, signature}] = id;
}

// Gives the id to call, or null after a log line, and then the caller must not call. The types are
// compared before the lookup, so a call that doesn't suit never reaches Java. A constructor is
// looked up as a method of an object with the result 'V'.
jmethodID prepare(jclass type, bool ofObject, const char* name, const char* signature, const Argument* arguments,
                  size_t count, char result) {
    if (!suits(signature, arguments, count, result)) {
        logError("java::call: %s.%s%s is called with other types", className(type).c_str(), name, signature);
        return nullptr;
    }
    const jmethodID method = findMethod(type, ofObject, name, signature);
    if (!method) logMissing(className(type), name, signature);
    return method;
}

void logMissing(std::string_view classPath, const char* name, const char* signature) {
    logError("java::call: there is no %.*s.%s%s", static_cast<int>(classPath.size()), classPath.data(), name, signature);
}

} // namespace detail

} // namespace engine::java
