/*
 * Combines a skeleton renderer with the general animation interface, and adds slot changes and
 * markers on top. Playing goes through an AnimationState held in state_, whose events reach one
 * BSpineAnimationListener. Slot changes are kept by slot name and take effect when the renderer
 * calls the overridden slot queries, so the skeleton's own data stays untouched. Markers are child
 * nodes that the animation node moves after each pose; they read the bones directly and have to be
 * cut off before the skeleton goes.
 */
#pragma once

#include "corvel/nodes/BAnimationIface.h"
#include "corvel/nodes/BSpineAnimationListener.h"
#include "engine/skeleton/AnimationState.h"
#include "engine/skeleton/SkeletonRenderer.h"

#include <map>
#include <unordered_map>

class BSpineAnimationMarker;

// SLM_DEFAULT in a call stands for the node's own loop mode. If that is SLM_DEFAULT too, the
// animation plays once, because only SLM_LOOP makes it loop.
enum eSpineLoopMode { SLM_DEFAULT = 0, SLM_ONCE = 1, SLM_LOOP = 2 };

// What a slot shows in place of what the skeleton says.
struct sBSpineSlotModifier {
    // Counts only while useColor is set; getSlotModifier fills it with the slot's colour
    // beforehand.
    engine::Color4F color;
    // Overrides the renderer's answer as soon as the modifier exists, even if it was made just for
    // a colour or shader.
    bool visible = true;
    bool useColor = false;
    // Null leaves the choice to the renderer.
    engine::RefPtr<engine::ProgramState> shader;
    engine::RefPtr<engine::SpriteFrame> spriteFrame;
    // Corners of a mesh fitted to spriteFrame; null for a region, which needs none.
    std::unique_ptr<engine::AttachmentVertices> vertices;
    const engine::SkeletonAttachment* verticesOf = nullptr; // the one attachment that they fit
};

// A skeleton that plays one animation at a time, with slots that can be changed and markers that follow its limbs.
class BSpineAnimation : public engine::SkeletonRenderer, public BAnimationIface {
public:
    // Always a node; where loading failed, an empty one that says why.
    static engine::RefPtr<BSpineAnimation> createWithData(engine::RefPtr<const engine::SkeletonData> data);
    static engine::RefPtr<BSpineAnimation> createWithJsonFile(const std::string& skeleton, engine::RefPtr<engine::SkeletonAtlas> atlas, float scale = 1);
    static engine::RefPtr<BSpineAnimation> createWithJsonFile(const std::string& skeleton, const std::string& atlas, float scale = 1);
    static engine::RefPtr<BSpineAnimation> createWithBinaryFile(const std::string& skeleton, engine::RefPtr<engine::SkeletonAtlas> atlas, float scale = 1);
    static engine::RefPtr<BSpineAnimation> createWithBinaryFile(const std::string& skeleton, const std::string& atlas, float scale = 1);
    const std::string& getLastErrorStr() const { return getLoadError(); }

    BSpineAnimation();

    // --- Playing. Track 0 is meant where none is named.
    engine::TrackEntry* playTrack(const std::string& name, eSpineLoopMode mode = SLM_DEFAULT);
    // After what plays already.
    engine::TrackEntry* playTrackDelayed(const std::string& name, eSpineLoopMode mode = SLM_DEFAULT);
    engine::TrackEntry* setAnimation(int track, const std::string& name, bool loop);
    engine::TrackEntry* addAnimation(int track, const std::string& name, bool loop, float delay = 0);
    const engine::SkeletonAnimation* findAnimation(const std::string& name) const;
    engine::TrackEntry* getCurrent(int track) const;
    void clearTrack(int track);
    void clearTracks();
    std::string getCurTrackName() const;
    void setMix(const std::string& from, const std::string& to, float seconds);
    // Starts over with a new state, so entries obtained earlier don't belong to the node's current
    // one.
    void setAnimationStateData(engine::RefPtr<engine::MixTimes> times);
    engine::AnimationState* getState() const { return getSPState(); }
    // Only stores the state. To have its events arrive here, the state needs its owner and
    // callback set, as setAnimationStateData does.
    virtual void setSPState(engine::RefPtr<engine::AnimationState> state) { state_ = std::move(state); }
    virtual engine::AnimationState* getSPState() const { return state_.get(); }

    // Read when an animation is started with SLM_DEFAULT; one that already plays isn't changed.
    void setLoopMode(eSpineLoopMode mode) { loopMode_ = mode; }
    eSpineLoopMode getLoopMode() const { return loopMode_; }
    // Queues each new animation behind the running one and fades over.
    void setIsGlobalMixEnabled(bool enabled) { globalMix_ = enabled; }
    bool isGlobalMixEnabled() const { return globalMix_; }
    // In seconds. Taken up by the next animation played while global mix is on and something runs
    // on track 0; fades set before keep their length.
    void setGlobalMixDuration(float seconds) { globalMixDuration_ = seconds; }
    float getGlobalMixDuration() const { return globalMixDuration_; }
    void setAnimationPaused(bool paused) { animationPaused_ = paused; }
    bool isAnimationPaused() const { return animationPaused_; }
    void pauseAnimation() { animationPaused_ = true; }
    void resumeAnimation() { animationPaused_ = false; }
    // The listener isn't owned: it must outlive the node or be taken off with null.
    void setBSpineAnimationListener(BSpineAnimationListener* listener) { spineListener_ = listener; }
    BSpineAnimationListener* getBSpineAnimationListener() const { return spineListener_; }
    // The node on which an entry plays, for listeners that hear of several.
    static BSpineAnimation* getNodeOf(const engine::TrackEntry* entry);

    // A time past the end of the animation on track 0 sets it back to 0.
    void setCurTrackTime(float seconds);
    float getCurTrackTime() const;
    float getMaxTrackTime() const;
    std::vector<std::string> getTrackNames() const;
    std::vector<std::string> getSlotsNames() const;
    engine::Size getSkeletonSize() const;

    // --- Slots
    sBSpineSlotModifier* getSlotModifier(const std::string& slot, bool create);
    // Drops colour, shader, picture and visibility of the slot together. Pointers that
    // getSlotModifier gave out for it are invalid afterwards.
    void clearSlotModifier(const std::string& slot) { modifiers_.erase(slot); }
    void setColorInSlot(const std::string& slot, const engine::Color4F& color);
    void clearSlotColor(const std::string& slot);
    void setShaderInSlot(const std::string& slot, engine::RefPtr<engine::ProgramState> shader);
    void clearSlotShader(const std::string& slot);
    void setSpriteFrameInSlot(const std::string& slot, engine::RefPtr<engine::SpriteFrame> frame);
    void clearSlotSpriteFrame(const std::string& slot);
    // Invalidates every pointer got from getSlotModifier.
    void clearAllSlotsMotifiers() { modifiers_.clear(); }

    // --- Markers: nodes that follow a point of the skeleton
    BSpineAnimationMarker* createSpineMarker(const std::string& bone, const std::string& slot, const std::string& point, const std::string& name);
    BSpineAnimationMarker* getSpineMarker(const std::string& name) const;
    bool removeSpineMarker(const std::string& name);
    void removeAllMarkers();

    // Whether the atlas seems to belong to the skeleton.
    bool checkAtlasCompatibility() const;

    void update(float seconds) override;
    // This and the next four are the renderer's questions about a slot, answered from modifiers_
    // where the slot has an entry.
    bool isSlotVisible(const std::string& slot) override;
    const engine::AttachmentVertices* getSlotAttachmentVertices(const engine::SkeletonSlot* slot) override;
    void fillSlotColor4F(const engine::SkeletonSlot* slot, engine::Color4F& color) override;
    engine::ProgramState* getSlotGLProgramState(const engine::SkeletonSlot* slot) override;
    engine::SpriteFrame* getSlotSpriteFrame(const engine::SkeletonSlot* slot) override;

    // Sets the mode for later plays that name none; animIfacePlay brings its own.
    void animIfaceSetIsLooped(bool looped) override { loopMode_ = looped ? SLM_LOOP : SLM_ONCE; }
    void animIfacePlay(bool looped, const std::string& track) override;
    void animIfaceStop() override;
    void animIfaceResume() override { resumeAnimation(); }
    void animIfacePause() override { pauseAnimation(); }
    bool animIfaceIsSupportTracks() override { return true; }
    bool animIfaceIsSupportFrames() override { return true; }
    bool animIfaceIsFinished() override;
    // Frames in this interface are times of track 0 in seconds, not counted pictures.
    float animIfaceGetCurrentFrame() override { return getCurTrackTime(); }
    float animIfaceGetMaxFrame() override { return getMaxTrackTime(); }
    void animIfaceSetCurrentFrame(float frame) override { setCurTrackTime(frame); }
    void animIfaceFillTracksList(Tracks& tracks) override { tracks = getTrackNames(); }

    // Hears the events of all tracks of the state, while onTrackEntryEvent hears those of single
    // entries. An override that doesn't call this one keeps them from the listener.
    virtual void onAnimationStateEvent(engine::TrackEventKind kind, engine::TrackEntry* entry, const engine::SkeletonEvent* event);
    virtual void onTrackEntryEvent(engine::TrackEventKind kind, engine::TrackEntry* entry, const engine::SkeletonEvent* event);

protected:
    // Protected, so that a node can't be put on the stack or deleted from outside; it lives by its
    // references.
    ~BSpineAnimation() override;
    void initialize() override;

private:
    void tell(engine::TrackEventKind kind, engine::TrackEntry& entry, const engine::SkeletonEvent* event, bool withName);
    const sBSpineSlotModifier* modifierOf(const engine::SkeletonSlot* slot, const char* operation) const;

    BSpineAnimationListener* spineListener_ = nullptr;
    bool animationPaused_ = false, globalMix_ = false;
    eSpineLoopMode loopMode_ = SLM_DEFAULT;
    float globalMixDuration_ = 0.25f;
    // Keyed by slot name. This map keeps its elements in place when it grows, which the pointers
    // from getSlotModifier rely on.
    std::unordered_map<std::string, sBSpineSlotModifier> modifiers_;
    // Null until setSPState is called, so users of getSPState() have to test it.
    engine::RefPtr<engine::AnimationState> state_;
    // Holds its own reference beside the parent's, so a marker moved to another parent is still
    // updated until it is removed here or the node is destroyed.
    std::map<std::string, engine::RefPtr<BSpineAnimationMarker>> markers_;
};

// Hands the events of a single entry to the node that plays it.
void trackEntryCallback(engine::AnimationState& state, engine::TrackEventKind kind, engine::TrackEntry& entry, const engine::SkeletonEvent* event);

// Follows a point of a skeleton, so that other nodes can hang on a moving limb.
class BSpineAnimationMarker : public engine::Node {
public:
    // Null unless there is a bone and the attachment is a point.
    static engine::RefPtr<BSpineAnimationMarker> create(const engine::SkeletonBone* bone, const engine::SkeletonAttachment* point);

    // Turn this off to place the marker by hand; the next update would otherwise overwrite the
    // position.
    void setIsTrackingPosition(bool tracking) { trackingPosition_ = tracking; }
    bool isTrackingPosition() const { return trackingPosition_; }
    void setIsTrackingRotation(bool tracking) { trackingRotation_ = tracking; }
    bool isTrackingRotation() const { return trackingRotation_; }
    void updateMarker();
    // Stays where it is from now on.
    void cleanupMarker();

private:
    // Both pointers are borrowed from the skeleton, and are set and cleared together.
    const engine::SkeletonAttachment* point_ = nullptr;
    const engine::SkeletonBone* bone_ = nullptr;
    bool trackingPosition_ = true, trackingRotation_ = true;
};
