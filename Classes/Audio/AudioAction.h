#pragma once

#include "Classes/Audio/AudioTypes.h"
#include "corvel/audio/BSoundManagerImplementation.h"
#include "engine/core/RefCounted.h"

#include <string>

class IAudioManager;

// A job that takes its time on one sound, on the music or on the ambient, or on nothing at all: then it is a timer.
// The audio manager moves it on with every frame and drops it once it has finished.
class AudioAction : public engine::RefCounted {
public:
    void setDuration(float seconds) { duration_ = remaining_ = seconds; }
    void setName(const std::string& name) { name_ = name; }
    const std::string& getName() const { return name_; }
    void setSpecGroudID(eSpecSoundsGroup group) { specGroup_ = group; }
    eSpecSoundsGroup getSpecGroupID() const { return specGroup_; }
    void setCasualGroupID(const std::string& group) { casualGroup_ = group; }
    const std::string& getCasualGroupID() const { return casualGroup_; }
    void setSoundID(const std::string& id) { sound_ = id; }
    const std::string& getSoundID() const { return sound_; }
    void setMusicID(const std::string& id) { music_ = id; }
    const std::string& getMusicID() const { return music_; }
    void setAmbientID(const std::string& id) { ambient_ = id; }
    const std::string& getAmbientID() const { return ambient_; }
    void setAudioManager(IAudioManager* manager) { audioManager_ = manager; }
    IAudioManager* getAudioManager() const { return audioManager_; }
    // Follows the manager's changes of channel, unless the action was run with one of its own.
    eSoundManagerMusicChannel getMusicChannel() const;

    // Where several are set, the first counts.
    bool isTargetSoundSpecial() const { return specGroup_ != SSG_NONE && !sound_.empty(); }
    bool isTargetSoundCasual() const { return !casualGroup_.empty() && !sound_.empty(); }
    bool isTargetSoundMusic() const { return !music_.empty(); }
    bool isTargetSoundAmbient() const { return !ambient_.empty(); }
    bool isOn(eSpecSoundsGroup group, const std::string& id) const { return isTargetSoundSpecial() && specGroup_ == group && sound_ == id; }
    bool isOn(const std::string& group, const std::string& id) const { return isTargetSoundCasual() && casualGroup_ == group && sound_ == id; }

    void run();
    void runWithSound(eSpecSoundsGroup group, const std::string& id);
    void runWithSound(const std::string& group, const std::string& id);
    void runWithMusic(const std::string& id);
    void runWithMusic(const std::string& id, eSoundManagerMusicChannel channel);
    void runWithAmbient(const std::string& id);
    void update(float seconds);
    void stop() { onActionStop(); }

    virtual void onActionStart() {}
    virtual void onActionStop() {}
    virtual void onTick(float seconds, float remaining, float duration) {}
    virtual void onActionFinish() {}
    virtual bool isFinish() const;

private:
    std::string name_;
    float duration_ = 0, remaining_ = 0;
    eSpecSoundsGroup specGroup_ = SSG_NONE;
    std::string casualGroup_, sound_, music_, ambient_;
    IAudioManager* audioManager_ = nullptr;
    eSoundManagerMusicChannel musicChannel_ = SMMC_1;
    bool hasFixedChannel_ = false;
};
