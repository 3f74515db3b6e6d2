// The native half of corvel/desktop/Mixer.java.

#include "engine/host/JavaMachine.h"
#include "engine/host/Mixer.h"

#include <algorithm>

using engine::Mixer;

extern "C" {

// The music functions address what they change by channel, while those from write() on go by the
// number of a voice.
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_playMusic(JNIEnv*, jclass, jstring path, jint volume, jboolean loop, jint channel) {
    Mixer::get().playMusic(engine::java::text(path), volume, loop, channel);
}
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_pauseMusic(JNIEnv*, jclass, jboolean paused, jint channel) {
    Mixer::get().pauseMusic(paused, channel);
}
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_stopMusic(JNIEnv*, jclass, jint channel) { Mixer::get().stopMusic(channel); }
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_setMusicVolume(JNIEnv*, jclass, jint volume, jint channel) {
    Mixer::get().setMusicVolume(volume, channel);
}
JNIEXPORT jboolean JNICALL Java_corvel_desktop_Mixer_isMusicPlaying(JNIEnv*, jclass, jint channel) {
    return Mixer::get().isMusicPlaying(channel);
}

JNIEXPORT jint JNICALL Java_corvel_desktop_Mixer_createVoice(JNIEnv*, jclass, jint frequency, jint channels, jint bits, jboolean looped, jboolean whole) {
    // Anything but one channel counts as two, and anything but 8 bits as 16, so the mixer is given
    // just four kinds of format: 6 channels of 24 bits arrive as 2 of 16.
    return Mixer::get().createVoice({frequency, channels == 1 ? 1 : 2, bits == 8 ? 8 : 16}, looped, whole);
}
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_write(JNIEnv* env, jclass, jint voice, jbyteArray samples, jint length) {
    // The length is kept between 0 and that of the array. With 1024 bytes, a length of 4096 gives
    // 1024 and -1 gives none; without this, a negative one would turn into a huge size, and one
    // too long would raise an exception in Java.
    std::string bytes(static_cast<size_t>(std::clamp(length, 0, env->GetArrayLength(samples))), '\0');
    env->GetByteArrayRegion(samples, 0, static_cast<jsize>(bytes.size()), reinterpret_cast<jbyte*>(bytes.data()));
    // The mixer gets a copy of its own, so Java may fill the same array again as soon as this
    // returns.
    Mixer::get().write(voice, std::move(bytes));
}
// Left and right are set apart here, as floats, where music has one whole number for both.
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_setVolume(JNIEnv*, jclass, jint voice, jfloat left, jfloat right) {
    Mixer::get().setVolume(voice, left, right);
}
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_setLooped(JNIEnv*, jclass, jint voice, jboolean looped) { Mixer::get().setLooped(voice, looped); }
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_play(JNIEnv*, jclass, jint voice) { Mixer::get().play(voice); }
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_stop(JNIEnv*, jclass, jint voice) { Mixer::get().stop(voice); }
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_pause(JNIEnv*, jclass, jint voice) { Mixer::get().pause(voice); }
JNIEXPORT void JNICALL Java_corvel_desktop_Mixer_release(JNIEnv*, jclass, jint voice) { Mixer::get().release(voice); }
JNIEXPORT jboolean JNICALL Java_corvel_desktop_Mixer_isPlaying(JNIEnv*, jclass, jint voice) { return Mixer::get().isPlaying(voice); }
}
