// What Java asks of the program around it; the other half is corvel/desktop/Host.java.

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/host/Alerts.h"
#include "engine/host/JavaMachine.h"
#include "engine/host/Platform.h"
#include "engine/host/Window.h"

#include <SDL.h>
#include <pthread.h>
#include <sys/prctl.h>

#include <csignal>

#include <ctime>

using namespace engine;

extern "C" {

JNIEXPORT void JNICALL Java_corvel_desktop_Host_log(JNIEnv*, jclass, jstring line) { log("%s", java::text(line).c_str()); }

JNIEXPORT void JNICALL Java_corvel_desktop_Host_logError(JNIEnv*, jclass, jstring line) {
    logError("%s", java::text(line).c_str());
}

JNIEXPORT jstring JNICALL Java_corvel_desktop_Host_packageFolder(JNIEnv*, jclass) {
    // detach() keeps the holder from deleting the local reference at the end of the statement.
    // Java needs it as the result and drops it itself afterwards.
    return java::string(Files::get().packageFolder()).detach();
}

JNIEXPORT jstring JNICALL Java_corvel_desktop_Host_writableFolder(JNIEnv*, jclass) {
    return java::string(Files::get().writableFolder()).detach();
}

JNIEXPORT jlong JNICALL Java_corvel_desktop_Host_upTime(JNIEnv*, jclass) {
    timespec time{};
    // This clock goes on counting while the computer sleeps. Seconds and nanoseconds become whole
    // milliseconds, so 12 s and 345678901 ns give 12345.
    clock_gettime(CLOCK_BOOTTIME, &time);
    return static_cast<jlong>(time.tv_sec) * 1000 + time.tv_nsec / 1000000;
}

JNIEXPORT void JNICALL Java_corvel_desktop_Host_setClipboard(JNIEnv*, jclass, jstring text) {
    platform::copyToClipboard(java::text(text));
}

JNIEXPORT jboolean JNICALL Java_corvel_desktop_Host_hasDisplay(JNIEnv*, jclass) { return !Window::isHeadless(); }

// Returns the index of the chosen caption, -1 if the box was closed without a button, or -2 if it
// couldn't be shown. An answer from Alerts comes first, and then no box appears.
JNIEXPORT jint JNICALL Java_corvel_desktop_Host_showMessage(JNIEnv* env, jclass, jstring title, jstring message, jobjectArray captions) {
    Alert alert{java::text(title), java::text(message), {}};
    for (jsize i = 0; i < env->GetArrayLength(captions); ++i)
        alert.answers.push_back(java::text(java::Local(static_cast<jstring>(env->GetObjectArrayElement(captions, i))).get()));
    if (const auto answer = Alerts::get().ask(alert)) return static_cast<jint>(*answer);

    std::vector<SDL_MessageBoxButtonData> buttons;
    // The size is read before the button is added, so the ids are 0, 1, 2 and match the indices of
    // the captions. The buttons point into alert.answers, which must not change while the box is
    // open.
    for (const auto& text : alert.answers) buttons.push_back({0, static_cast<int>(buttons.size()), text.c_str()});
    const SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION, nullptr, alert.title.c_str(), alert.message.c_str(),
                                 static_cast<int>(buttons.size()), buttons.data(), nullptr};
    // The box may be a process of its own, which must not outlive a game that is closed while it asks.
    static thread_local bool asking = false;
    // Being static, this registers the handler once for the process. The handler runs in each
    // forked child, on a copy of the forking thread, so it sees that thread's own asking and
    // leaves children forked by other threads alone.
    [[maybe_unused]] static const int watching = pthread_atfork(nullptr, nullptr, [] {
        if (asking) prctl(PR_SET_PDEATHSIG, SIGKILL);
    });
    int pressed = -1;
    asking = true;
    const bool shown = SDL_ShowMessageBox(&box, &pressed) == 0;
    asking = false;
    return shown ? pressed : -2;
}
}
