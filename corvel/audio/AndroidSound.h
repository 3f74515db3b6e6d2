#pragma once

#include "engine/host/JavaMachine.h"

#include <memory>
#include <string>

// One sounding of a sound: an object of the Java class corvel.BSound.
struct ObjectContainer {
    engine::java::Global<jobject> object;
};

// Null where Java makes none. In static mode all samples are written before the sound plays.
std::unique_ptr<ObjectContainer> androidSoundCreate(int frequency, int channels, int bits, int bufferSize, bool looped, bool staticMode);

// False, with a log line, where Java refuses.
bool androidSoundWriteSamples(const ObjectContainer& voice, const std::string& samples);
bool androidSoundSetVolume(const ObjectContainer& voice, float left, float right);
bool androidSoundSetIsLooped(const ObjectContainer& voice, bool looped);
bool androidSoundPlay(const ObjectContainer& voice);
void androidSoundStop(const ObjectContainer& voice);
void androidSoundPause(const ObjectContainer& voice);
void androidSoundRelease(const ObjectContainer& voice);
inline void androidSoundDestroy(std::unique_ptr<ObjectContainer>& voice) { voice = nullptr; }
// Also while it is paused.
bool androidSoundIsPlaying(const ObjectContainer& voice);
