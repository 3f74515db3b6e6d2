#pragma once

#include "corvel/effects/BVertexAnimationParams.h"
#include "corvel/nodes/BAnimationIface.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/scene/Protocols.h"

#include <utility>

enum eBVertexAnimationState { VAS_FORWARD = 0, VAS_REVERSE = 1, VAS_PAUSED = 2, VAS_STOPPED = 3 };
enum eBVertexAnimationPlayMode {
    VAM_CURRENT = 0,
    VAM_ONCE = 1,
    VAM_LOOP = 2,
    VAM_PING_PONG = 3, // forward, back, and so on
};

class BVertexAnimation;

class BVertexAnimationListener {
public:
    virtual void onVertexAnimationEnd(BVertexAnimation* animation) {}
    virtual void onVertexAnimationLoop(BVertexAnimation* animation) {}
    virtual void onVertexAnimationTurn(BVertexAnimation* animation) {}
    virtual void onVertexAnimationUpdate(BVertexAnimation* animation, float frame) {}
    virtual void onMarkerStart(BVertexAnimation* animation, engine::Node* marker, int id, int frame) {}
    virtual void onMarkerStop(BVertexAnimation* animation, engine::Node* marker, int id, int frame) {}
    virtual ~BVertexAnimationListener() = default;
};

// Plays a vertex animation. Other nodes can hang on its markers and move along.
class BVertexAnimation : public engine::Node, public engine::BlendProtocol, public BAnimationIface {
public:
    // By the path of its file, whose ending may be left out; its picture lies beside it. Null where one of them is missing or damaged.
    static engine::RefPtr<BVertexAnimation> create(const std::string& basePath, bool play, bool reverse);
    // With another picture than its own, unless the path is empty.
    static engine::RefPtr<BVertexAnimation> createWithTexture(const std::string& basePath, const std::string& texturePath, bool play, bool reverse);

    // --- What it shows. Where something is missing or damaged, all of these answer false and leave it as it was.

    // Keeps picture, place and size; initWithDefaultTexture and setDefaultPosAndSize take the new animation's own.
    bool loadNewAnimation(const std::string& basePath);
    bool initWithDefaultTexture();
    bool setTexture(const std::string& path);
    // For after the texture cache has been cleared.
    bool reloadTexture() { return setTexture(texturePath_); }
    engine::Texture* getTexture() const { return texture_.get(); }
    const std::string& getTexturePath() const { return texturePath_; }
    void setDefaultPosAndSize();
    void resetShaderProgram() override { setProgramState(nullptr); }
    // For packages whose pictures are all named in lower case.
    static inline bool mIsLowerCaseFilenames = false;

    // --- Playing. What is stopped begins at its first frame, or at its last when played in reverse.
    void play(eBVertexAnimationPlayMode mode = VAM_CURRENT);
    void playReverse(eBVertexAnimationPlayMode mode = VAM_CURRENT);
    void playFromFrame(int frame);
    void playFromTo(int from, int to);
    void pauseAnimation();
    void resumeAnimation();
    void setStopped();
    // Without touching time or markers.
    void setState(eBVertexAnimationState state) { pausedState_ = std::exchange(state_, state); }
    eBVertexAnimationState getState() const { return state_; }
    bool isAnimationPlaying() const { return state_ == VAS_FORWARD || state_ == VAS_REVERSE; }
    bool isReverse() const { return state_ == VAS_REVERSE || (state_ == VAS_PAUSED && pausedState_ == VAS_REVERSE); }
    void setLoopMode(eBVertexAnimationPlayMode mode) { loopMode_ = mode; }
    eBVertexAnimationPlayMode getLoopMode() const { return loopMode_; }
    bool isLooped() const { return loopMode_ == VAM_LOOP || loopMode_ == VAM_PING_PONG; }

    void setFrame(int frame);
    void setFirstFrame() { setFrame(0); }
    void setLastFrame() { setFrame(params_.framesCount - 1); }
    int getCurrentFrame() const { return frame_; }
    int getFramesCount() const { return params_.framesCount; }
    // Rates below 1 are ignored.
    void setFPS(int fps);
    int getFps() const { return fps_; }
    float getAnimationTime() const { return time_; }
    float getAnimationLength() const { return static_cast<float>(params_.framesCount) / static_cast<float>(fps_); }
    void setListener(BVertexAnimationListener* listener) { listener_ = listener; }

    // --- Markers, by the number that the animation gives them
    engine::Node* addMarker(int id, engine::RefPtr<engine::Node> child = nullptr, int localZ = 0);
    engine::Node* getMarkerObj(int id) const;
    void mountToMarker(int id, engine::RefPtr<engine::Node> child);
    void deleteMarker(int id);
    // One that is disabled stays where it is, and the listener hears of its stop.
    void markerEnabled(int id) { enableMarker(id, true); }
    void markerDisabled(int id) { enableMarker(id, false); }
    // Has all of them start anew with the next frame.
    void clearMonitors();

    void onEnter() override;
    void update(float seconds) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform) override;
    void setBlendFunc(const engine::BlendFunc& blend) override { blend_ = blend; }
    const engine::BlendFunc& getBlendFunc() const override { return blend_; }

    void animIfaceSetIsLooped(bool looped) override { loopMode_ = looped ? VAM_LOOP : VAM_ONCE; }
    void animIfacePlay(bool looped, const std::string& track) override;
    void animIfaceStop() override;
    void animIfaceResume() override { resumeAnimation(); }
    void animIfacePause() override { pauseAnimation(); }
    bool animIfaceIsSupportTracks() override { return false; }
    bool animIfaceIsSupportFrames() override { return true; }
    float animIfaceGetCurrentFrame() override { return static_cast<float>(frame_); }
    float animIfaceGetMaxFrame() override { return static_cast<float>(params_.framesCount); }
    bool animIfaceIsFinished() override { return params_.framesCount - frame_ < 2; }
    void animIfaceSetCurrentFrame(float frame) override { setFrame(static_cast<int>(frame)); }

private:
    struct Marker {
        int id;
        engine::RefPtr<engine::Node> node;
        bool active = false, enabled = true;
    };

    void start(eBVertexAnimationState state, eBVertexAnimationPlayMode mode);
    void advance(float seconds);
    void passEnd();
    void updateMarkers();
    void enableMarker(int id, bool enabled);
    const BVertexAnimationParams::MarkerPoint* findPoint(int id, int frame) const;
    void place(engine::Node& marker, const BVertexAnimationParams::MarkerPoint& point) const;

    BVertexAnimationParams params_;
    std::string name_, defaultTexturePath_, texturePath_;
    engine::RefPtr<engine::Texture> texture_;
    engine::BlendFunc blend_;
    engine::Vec2 texShift_; // for pictures that were laid one tile too far

    eBVertexAnimationState state_ = VAS_STOPPED, pausedState_ = VAS_STOPPED;
    eBVertexAnimationPlayMode loopMode_ = VAM_CURRENT;
    int fps_ = 1, frame_ = 0;
    int stopFrame_ = -1;
    float time_ = 0;
    std::vector<Marker> markers_;
    BVertexAnimationListener* listener_ = nullptr;
};
