#pragma once

#include "engine/core/Geometry.h"

#include <string>

class BMagicManager;

enum eMagicEmitterState {
    MES_STOPPED = 0,
    MES_PLAYING = 1,
    MES_INTERRUPTED = 2, // the living go on, nobody is born
};

// One effect of the particle kit and how it plays. The manager makes and owns them.
class BMagicEmitter {
public:
    // Takes the kit's emitter over.
    BMagicEmitter(BMagicManager& manager, int handle, std::string ptcPath);
    ~BMagicEmitter();
    BMagicEmitter(const BMagicEmitter&) = delete;
    BMagicEmitter& operator=(const BMagicEmitter&) = delete;

    int getHandle() const { return handle_; }
    std::string getEmitterName() const;
    const std::string& getPtcPath() const { return ptcPath_; }

    void setPosition(const engine::Vec2& position);
    void setScale(float scale);
    void setIsLooped(bool looped);
    bool isLooped() const;
    // Whether living particles come along when the emitter moves and turns.
    void setEmitterPositioningMode(bool follow);

    void restart();
    void setState(eMagicEmitterState state);
    eMagicEmitterState getState() const { return state_; }
    void update(double milliseconds);
    bool isShown() const;

private:
    BMagicManager& manager_;
    const int handle_;
    const std::string ptcPath_;
    eMagicEmitterState state_ = MES_PLAYING;
    bool restartPending_ = true;
};
