#pragma once

#include "engine/core/Geometry.h"

#include <string>

class BMagicManager;
namespace engine { class Renderer; }

enum eMagicEmitterState {
    MES_STOPPED = 0,
    MES_PLAYING = 1,
    MES_INTERRUPTED = 2, // the living go on, nobody is born
};

// One effect of the particle kit and how it plays. The manager makes and owns them.
class BMagicEmitter {
public:
    // Takes the kit's emitter over.
    BMagicEmitter(BMagicManager& manager, int handle, std::string ptcPath, const engine::Size& boundingSize = {});
    ~BMagicEmitter();
    BMagicEmitter(const BMagicEmitter&) = delete;
    BMagicEmitter& operator=(const BMagicEmitter&) = delete;

    int getHandle() const { return handle_; }
    std::string getEmitterName() const;
    const std::string& getPtcPath() const { return ptcPath_; }

    // Of all that one play shows; duplicates have it from their model.
    void calculateBoundingSize();
    const engine::Size& getBoundingSize() const { return boundingSize_; }

    // Living particles come along or stay, by the modes of the effect's parts.
    void setPosition(const engine::Vec2& position);
    engine::Vec2 getPosition() const;
    void offset(const engine::Vec2& by) { setPosition(getPosition() + by); }
    // Angles are radians, 0 as the effect was drawn.
    void setDirection(float angle);
    float getDirection() const;
    void rotate(float by) { setDirection(getDirection() + by); }
    // Living particles come along in any case, unless the effect begins anew there.
    void move(const engine::Vec2& position, bool restart);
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
    bool isShown() const;
    // Answers how many particles it shows.
    int render(float globalZ, engine::Renderer& renderer);

private:
    BMagicManager& manager_;
    const int handle_;
    const std::string ptcPath_;
    engine::Size boundingSize_;
    eMagicEmitterState state_ = MES_PLAYING;
    bool restartPending_ = true;
};
