#pragma once

#include <string>

// How long a sound of a cutscene may last. Numbered as views store them.
enum eCSMaxSoundDuration : int { CSMSD_SINGLE_FRAME = 0, CSMSD_NOT_RESTRICTED = 1 };

// Does what the cues in a cutscene's tracks ask for.
class CSAudioListener {
public:
    virtual ~CSAudioListener() = default;

    virtual void runSound(const std::string& soundID, eCSMaxSoundDuration maxDuration, bool loop, float loopDelay) {}
    virtual void runAmbient(const std::string& ambientID) {}
    virtual void breakAmbient() {}
    virtual void playMusicCollage(const std::string& collageID) {}
    virtual void stopMusicCollage() {}
};
