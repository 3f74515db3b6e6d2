#include "corvel/audio/AndroidSound.h"

#include "engine/core/Log.h"
#include "engine/core/Trace.h"

namespace java = engine::java;

namespace {

// Calls one of the object's methods; false, with a log line, where there is none or where it throws.
template <class Call> bool on(const ObjectContainer& voice, const char* name, const char* signature, const Call& call) {
    JNIEnv* const env = java::environment();
    if (!env || !voice.object) return false;
    const java::Local<jclass> type(env->GetObjectClass(voice.object.get()));
    jmethodID const method = env->GetMethodID(type.get(), name, signature);
    if (java::clearException(name) || !method) {
        engine::logError("%s methodID not found", name);
        return false;
    }
    call(env, voice.object.get(), method);
    return !java::clearException(name);
}

bool callPlain(const ObjectContainer& voice, const char* name) {
    return on(voice, name, "()V", [](JNIEnv* env, jobject object, jmethodID method) { env->CallVoidMethod(object, method); });
}

} // namespace

std::unique_ptr<ObjectContainer> androidSoundCreate(int frequency, int channels, int bits, int bufferSize, bool looped, bool staticMode) {
    const auto object = java::call<java::Local<jobject>>("corvel/CorvelAndroid", "androidCreateSound", "(IIIIZZ)Lcorvel/BSound;", frequency,
                                                         channels, bits, bufferSize, looped, staticMode);
    if (!object) {
        engine::logError("%s %d: error to get methodInfo", __FILE__, __LINE__);
        return nullptr;
    }
    engine::trace("NEW Android sound created");
    return std::make_unique<ObjectContainer>(java::Global<jobject>(object.get()));
}

bool androidSoundWriteSamples(const ObjectContainer& voice, const std::string& samples) {
    const java::Local<jbyteArray> bytes = samples.empty() ? java::Local<jbyteArray>() : java::byteArray(samples);
    if (!bytes) {
        engine::logError("androidSound ERROR WriteSamples");
        return false;
    }
    return on(voice, "writeSamples", "([BI)V", [&](JNIEnv* env, jobject object, jmethodID method) {
        env->CallVoidMethod(object, method, bytes.get(), static_cast<jint>(samples.size()));
    });
}

bool androidSoundSetVolume(const ObjectContainer& voice, float left, float right) {
    const bool done = on(voice, "setVolume", "(FF)V", [&](JNIEnv* env, jobject object, jmethodID method) {
        env->CallVoidMethod(object, method, static_cast<double>(left), static_cast<double>(right));
    });
    if (!done) engine::logError("setVolume throw exception");
    return done;
}

bool androidSoundSetIsLooped(const ObjectContainer& voice, bool looped) {
    engine::trace("androidSoundSetIsLooped 12312312312312313"); // easy to find in a phone's log
    const bool done = on(voice, "setIsLooped", "(Z)V", [&](JNIEnv* env, jobject object, jmethodID method) {
        env->CallVoidMethod(object, method, static_cast<jboolean>(looped));
    });
    if (!done) engine::logError("setIsLooped throw exception");
    return done;
}

bool androidSoundPlay(const ObjectContainer& voice) { return callPlain(voice, "play"); }
void androidSoundStop(const ObjectContainer& voice) { callPlain(voice, "stop"); }
void androidSoundPause(const ObjectContainer& voice) { callPlain(voice, "pause"); }
void androidSoundRelease(const ObjectContainer& voice) { callPlain(voice, "release"); }

bool androidSoundIsPlaying(const ObjectContainer& voice) {
    bool playing = false;
    on(voice, "isPlaying", "()Z", [&](JNIEnv* env, jobject object, jmethodID method) { playing = env->CallBooleanMethod(object, method); });
    return playing;
}
