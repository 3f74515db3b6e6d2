#pragma once

#include <string>

// Both are numbered as views store them.
enum eSoundType : int { SOUND_CASUAL = 0, SOUND_SPEC = 1 };
enum eSoundActionType : int { SOUND_PLAY = 0, SOUND_PAUSE = 1, SOUND_RESUME = 2, SOUND_STOP = 3 };

// Does what the sound actions in a view's tracks ask for.
class SoundActionListener {
public:
    virtual ~SoundActionListener() = default;
    virtual void runSoundAction(eSoundType type, eSoundActionType action, const std::string& group, const std::string& sound) {}
};
