#pragma once

#include "engine/files/Files.h"
#include "engine/host/JavaMachine.h"
#include "engine/host/Mixer.h"

#include <unistd.h>

#include <filesystem>

// One process has one virtual machine: all tests share it, and an empty folder that Java writes in.
// Java's answers arrive in passTime().
inline void startJava() {
    if (engine::java::machine()) return;
    static const struct Home {
        const std::filesystem::path path = std::filesystem::temp_directory_path() / ("tollmere-test-" + std::to_string(getpid()));
        ~Home() { std::filesystem::remove_all(path); }
    } home;
    engine::Files::get().setWritableFolder(home.path.string());
    engine::Mixer::get().followFrames();
    engine::java::start({.properties = {"callbacks=frames"}});
}

inline void passTime(double seconds) { engine::java::frame(seconds); }

// What Java knows about the device, see Setting.java. An empty value is a value.
inline void setJava(std::string_view setting, std::string_view value) {
    engine::java::call<std::string>("java/lang/System", "setProperty", "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/String;", setting, value);
}
