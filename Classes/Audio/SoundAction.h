#pragma once

#include "Classes/Audio/CueListener.h"
#include "Classes/Audio/SoundActionListener.h"
#include "engine/actions/Action.h"

#include <vector>

// A step of a track that has somebody to tell. Whoever builds the track says whom; without one it does nothing.
class SoundActionFunc : public engine::InstantAction {
public:
    void setSoundActionListener(const CueListener<SoundActionListener>& listener) { listener_ = listener; }
    SoundActionListener* getSoundActionListener() const { return listener_.get(); }

protected:
    CueListener<SoundActionListener> listener_;
};

// Plays, pauses, resumes or stops a sound when its track gets there.
class SoundAction : public SoundActionFunc {
public:
    // One that is made behind the title card of a memory stays silent.
    static engine::RefPtr<SoundAction> create(eSoundType type, eSoundActionType action, const std::string& group, const std::string& sound);

    engine::RefPtr<engine::Action> clone() const override;
    engine::RefPtr<engine::Action> reverse() const override { return clone(); }

    // What is unknown reads as the first of each list.
    static const std::vector<std::string>& getStringListFromSoundTypeEnum();
    static const std::vector<std::string>& getStringListFromActionTypeEnum();
    static eSoundType getSoundTypeFromString(const std::string& name);
    static eSoundActionType getActionTypeFromString(const std::string& name);
    static std::string getStringFromSoundTypeEnum(eSoundType type);
    static std::string getStringFromActionTypeEnum(eSoundActionType action);

private:
    void perform() override;

    eSoundType type_ = SOUND_CASUAL;
    eSoundActionType action_ = SOUND_PLAY;
    std::string group_, sound_;
    bool silent_ = false;
};
