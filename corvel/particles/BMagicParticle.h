#pragma once

#include "corvel/nodes/BAnimationIface.h"
#include "corvel/particles/BMagicEmitter.h"
#include "engine/scene/Node.h"

// Numbered as view files have them.
enum eEmitterPositionMode : int {
    EPM_EMITTER_ONLY = 0,          // living particles stay where they are when the node moves
    EPM_PARTICLES_AND_EMITTER = 1, // they come along
};

// Shows a particle effect in the middle of the node's box. Its tracks are the effects of its file.
class BMagicParticle : public engine::Node, public BAnimationIface {
public:
    // Stopped. Null where there is no such effect; without a name, the file's first is meant.
    static engine::RefPtr<BMagicParticle> create(const std::string& path, const std::string& name);
    static engine::RefPtr<BMagicParticle> create(BMagicEmitter* emitter);
    static engine::RefPtr<BMagicParticle> create(int emitter);
    static engine::RefPtr<BMagicParticle> createWithEmitterName(const std::string& name);
    // Without an effect, for initEmitter to give one.
    BMagicParticle() = default;
    void onEnter() override;

    // Shows a duplicate of the emitter in place of what it showed.
    void initEmitter(const BMagicEmitter* source);
    void changeEmitter(const std::string& name);
    void freeEmitter();
    BMagicEmitter* getEmitter() const { return emitter_; }
    // Takes an emitter as it is, and forgets one without deleting it.
    void setEmitter(BMagicEmitter* emitter) { emitter_ = emitter; }
    void resetEmitter() { emitter_ = nullptr; }

    void setEmitterPositionMode(eEmitterPositionMode mode);
    eEmitterPositionMode getEmitterPositionMode() const { return positionMode_; }
    void setIsLooped(bool looped);
    bool isLooped() const { return looped_; }
    void play() { setState(MES_PLAYING); }
    void stop() { setState(MES_STOPPED); }
    // Lets the living particles finish.
    void pauseAnimation() { setState(MES_INTERRUPTED); }
    void resumeAnimation();
    int getDrawParticlesCount() const { return drawn_; }

    void update(float seconds) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform) override;

    void animIfaceSetIsLooped(bool looped) override { setIsLooped(looped); }
    void animIfacePlay(bool looped, const std::string& track) override;
    void animIfaceStop() override { stop(); }
    void animIfaceResume() override { resumeAnimation(); }
    void animIfacePause() override { pauseAnimation(); }
    bool animIfaceIsSupportTracks() override { return true; }
    bool animIfaceIsSupportFrames() override { return false; }
    void animIfaceSetTrackID(const std::string& track) override { changeEmitter(track); }
    void animIfaceFillTracksList(Tracks& tracks) override;
    void animIfaceStateChanged(eAnimationIfaceState state) override { setState(state == AIS_PLAYED ? MES_PLAYING : MES_STOPPED); }

protected:
    ~BMagicParticle() override;

private:
    void setState(eMagicEmitterState state);

    BMagicEmitter* emitter_ = nullptr; // the manager's, for this node alone
    std::string ptcPath_;
    eEmitterPositionMode positionMode_ = EPM_EMITTER_ONLY;
    bool looped_ = false;
    int drawn_ = 0;
    int updatesUndrawn_ = 0;
};
