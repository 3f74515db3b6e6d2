#pragma once

#include "corvel/particles/MP_POSITION.h"

#include <string>

class BMagicManager;
class MP_Copy;

enum eMagicEmitterState {
    MES_STOPPED = 0,
    MES_PLAYING = 1,
    MES_INTERRUPTED = 2, // the living go on, nobody is born
};

// Of a way on the screen, in radians anticlockwise from the right, below a full turn.
float GetRotationAngle(MP_POSITION way);

// One effect of the particle kit and how it plays. The manager makes and owns them.
class BMagicEmitter {
public:
    // Takes the kit's emitter over, and puts it out of sight.
    BMagicEmitter(BMagicManager& manager, int handle);
    // With an emitter of the kit's of its own, which plays as the model does.
    BMagicEmitter(const BMagicEmitter& model);
    BMagicEmitter& operator=(const BMagicEmitter&) = delete;
    ~BMagicEmitter();

    int getHandle() const { return handle_; }
    std::string getEmitterName() const;
    const std::string& getPtcPath() const { return ptcPath_; }
    void setPtcPath(std::string path) { ptcPath_ = std::move(path); }

    // Of all that one play shows; duplicates have it from their model.
    void calculateBoundingSize();
    const engine::Size& getBoundingSize() const { return boundingSize_; }

    // Living particles come along or stay, by the modes of the effect's parts. Depth is only remembered.
    void setPosition(const MP_POSITION& position);
    MP_POSITION getPosition() const;
    void offset(const MP_POSITION& by) { setPosition(getPosition() + by); }
    // Angles are radians, 0 as the effect was drawn.
    void setDirection(float angle);
    float getDirection() const;
    void rotate(float by) { setDirection(getDirection() + by); }
    // Living particles come along in any case, unless the effect begins anew there.
    void move(const MP_POSITION& position, bool restart);
    void direct(float angle, bool restart);
    void setScale(float scale);
    float getScale() const;
    void setIsLooped(bool looped);
    bool isLooped() const;
    // Whether living particles come along when the emitter moves, and when it turns.
    void setEmitterPositioningMode(bool follow);
    bool getEmitterPositioningMode() const;
    void setEmitterDirectionMode(bool follow);
    bool getEmitterDirectionMode() const;

    void restart();
    void setState(eMagicEmitterState state);
    eMagicEmitterState getState() const { return state_; }
    void update(double milliseconds);
    // The step that the effect was made for.
    double getUpdateTime() const;
    // Lets the particles alone go on.
    void setUpdateTime(double milliseconds);
    // Draws at once, as a picture does that shows the world like this. Answers how many particles there are to see.
    int render(const engine::Mat4& view = {});

private:
    BMagicManager& manager_;
    const int handle_;
    std::string ptcPath_;
    engine::Size boundingSize_;
    float depth_ = 0;
    MP_Copy* copy_ = nullptr; // the manager's; effects that begin with nothing have none
    eMagicEmitterState state_ = MES_PLAYING;
    bool restartPending_ = true;
};
