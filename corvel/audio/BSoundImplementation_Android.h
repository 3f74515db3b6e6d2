#pragma once

#include "corvel/audio/BSound.h"
#include "corvel/audio/BSoundManagerImplementation.h"
#include "corvel/audio/BWorkQueue.h"

#include <map>

// Sound on the phone: music and voices are played by Java objects, sounds are decoded here.
// The caller never waits for Java, a file or a decoder: what he asks for is done in its order on other threads, and a
// sound that is still loading begins once it is there. Only questions wait, for what was asked before them.
class BSoundImplementation_Android : public BSoundManagerImplementation {
public:
    void playBackgroundMusic(const std::string& path, long volume, bool loop, eSoundManagerMusicChannel channel) override;
    void setPausedBackgroundMusic(bool paused, eSoundManagerMusicChannel channel) override;
    void stopBackgroundMusic(eSoundManagerMusicChannel channel) override;
    bool isBackgroundMusicPlaying(eSoundManagerMusicChannel channel) override;
    void setBackgroundMusicVolume(long volume, eSoundManagerMusicChannel channel) override;

    // True where there is such a file; whether it is sound turns out later.
    bool loadSound(const std::string& path, int volume, bool loop, short voices) override;
    void playSound(const std::string& path, bool loop, int ownVolume, short voices) override;
    void pauseSound(const std::string& path) override;
    void resumeSound(const std::string& path) override;
    void pauseAllSounds() override;
    void resumeAllSounds() override;
    void stopSound(const std::string& path) override;
    bool isSoundPlaying(const std::string& path) override;
    void setSoundsVolume(int volume) override;
    void setSoundOwnVolume(const std::string& path, int volume) override;
    void stopAllSounds() override;

    void suspendManager() override { setAllMusicPaused(true); }
    void resumeManager() override { setAllMusicPaused(false); }

    void freeSound(const std::string& path) override;
    void freeAllSounds() override;
    // Waits until the sound is loaded.
    BValue getSoundInfo(const std::string& path) override;

private:
    struct Sound {
        std::unique_ptr<BSound> sample; // null while it is loading
        int ownVolume = 100;
        bool loop = false;
        bool due = false, held = false; // to begin once it is loaded, unless paused
        std::vector<std::shared_ptr<std::promise<BValue>>> questions; // for its info
    };

    void setAllMusicPaused(bool paused);

    // These run on the thread of the voices, which alone knows the sounds.
    Sound& load(const std::string& path, short voices);
    void onLoaded(const std::string& path, std::unique_ptr<BSound> sample);
    void beginIfDue(const std::string& path, Sound& sound);
    void setPaused(const std::string& path, Sound& sound, bool paused);
    void stop(Sound& sound);
    void applyVolume(Sound& sound) const;
    template <class Call> void on(const std::string& path, Call call);
    template <class Call> void onAll(Call call);

    std::map<std::string, Sound> sounds_;
    int soundsVolume_ = 50;

    // The threads end before what they use does.
    BWorkQueue music_, voices_, loading_;
};
