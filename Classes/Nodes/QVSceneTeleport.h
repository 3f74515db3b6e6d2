#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Data/SceneInfo.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVSceneTeleportListener.h"
#include "Classes/Nodes/TeleportSignpost.h"

class IGameSession;

// An exit of a scene. One to a location has a padlock that can be seen to close and open, one to a hidden-object scene
// sparkles. Its children "arrow" and "name" point the way, and "hint" lights up for a hint; each may be missing.
class QVSceneTeleport : public QVCatcherNode, public engine::NodeExtListener, public AudioProvider, public QVCatcherNodeListener {
public:
    using eTransitionEffectType = ::eTransitionEffectType;

    static engine::RefPtr<QVSceneTeleport> create() { return engine::make<QVSceneTeleport>(); }
    QVSceneTeleport();
    bool init() override;

    // Once. Arrow and name move under the parent, whose space is the session's.
    void setupWithGameSession(IGameSession* session, engine::Node* parent);
    void setQVSceneTeleportListener(QVSceneTeleportListener* listener) { teleportListener_ = listener; }
    // It stays its own.
    void setCatcherNodeListener(QVCatcherNodeListener*) override {}

    // --- Where it leads
    // Forgets the mode of another scene.
    void setTeleportSceneID(const std::string& id);
    const std::string& getTeleportSceneID() const { return sceneID_; }
    bool checkTeleportSceneID(const std::string& id) const { return sceneID_ == id; }
    void setTeleportSceneModeID(const std::string& id) { modeID_ = id; }
    const std::string& getTeleportSceneModeID() const { return modeID_; }
    bool checkTeleportSceneModeID(const std::string& id) const { return modeID_ == id; }
    eSceneType getTeleportSceneType() const;
    void setIsTeleportEnabled(bool enabled);
    bool isTeleportEnabled() const { return enabled_; }
    // The way back, which follows the screen.
    void setIsTeleportToPrevScene(bool back) { toPrevScene_ = back; }
    bool isTeleportToPrevScene() const { return toPrevScene_; }
    // A tap only asks for this item.
    void setFakeWithItem(const std::string& itemID) { fakeItemID_ = itemID; }
    const std::string& getItemIDForFake() const { return fakeItemID_; }

    // --- How it looks and sounds
    // Of the sparkles and the padlock, as fractions of its size.
    void setParticleRelPos(const engine::Vec2& position);
    const engine::Vec2& getParticleRelPos() const { return particlePosition_; }
    void setParticleScale(float scale);
    float getParticleScale() const { return particleScale_; }
    void setTransitionEffectType(eTransitionEffectType type) { transitionEffect_ = type; }
    eTransitionEffectType getTransitionEffectType() const { return transitionEffect_; }
    void setTransitionSoundID(const std::string& id);
    const std::string& getTransitionSoundID() const { return soundID_; }
    // In its place once the storm has begun.
    void setTransitionRainySoundID(const std::string& id);
    const std::string& getTransitionRainySoundID() const { return rainySoundID_; }
    void enablePlayHOSparksSound();
    void updateTeleport();
    void updateTeleportSceneNameLabel();

    // --- Arrow and name
    void setArrowAndNameEnable(bool allowed);
    void showTeleportArrow();
    // The name fades again by itself.
    void showTeleportArrowAndName();
    void hideTeleportArrowAndName();
    void runShowTeleportInfoAction();
    // In the session's space.
    void updateVisibleRect(const engine::Rect& rect);
    // Whether a finger at that place finds the arrow at the edge of the screen, while the exit can be tapped.
    bool isTouchedByArrow(const engine::Vec2& place) const;

    // --- The padlock. At the end of its closing or opening the scene is saved as locked or unlocked.
    // Whether an animation will tell of its end: not while another is under way, nor where there is no padlock and it is done at once.
    bool playLockAnimation() { return startLockAnimation(true); }
    bool playUnlockAnimation() { return startLockAnimation(false); }
    // Rattles it.
    void playLockedAnimation();
    // While something covers the scene; an animation starts over afterwards.
    void deferTrigeredLockerAnimation();
    void renewTrigeredLockerAnimation();
    // Ends one that waits, unseen.
    void completeTrigeredLockerAnimation();
    void onLockAnimCompleted();
    void onUnlockAnimCompleted();

    // --- Hints
    void runHighlight();
    void stopHighlight();
    void onHintHighlightFinish();

    void setContentSize(const engine::Size& size) override;
    void onNodeAddChild(engine::Node* child, const std::string& name, int tag) override;
    void onNodeRemoveChild(engine::Node* child, const std::string& name) override;
    void onNodeSetup() override;

protected:
    ~QVSceneTeleport() override;

private:
    enum class LockAnimation { Idle, Playing, Pending };

    void onQVCatcherNodeTouchEnded(QVCatcherNode*, eQVCatcherType, engine::Touch*, engine::Event*) override;
    void onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) override;

    void showSparkles();
    void showPadlock();
    void placeOnMark(engine::Node& node) const;
    const std::string& transitionSound() const { return stormBegun_ && !rainySoundID_.empty() ? rainySoundID_ : soundID_; }
    void playTransitionSounds(eSceneType target);
    void setSignsVisible(bool visible);
    bool canShowArrow() const { return enabled_ && arrowAllowed_ && lockAnimation_ == LockAnimation::Idle; }
    engine::Node* padlockPart(const std::string& name) const;
    bool playPadlockTrack(const std::string& name);
    bool startLockAnimation(bool locking);
    void runLockAnimation();
    void onInfoActionEnded();

    IGameSession* session_ = nullptr;
    QVSceneTeleportListener* teleportListener_ = nullptr;
    std::string sceneID_, modeID_, fakeItemID_;
    bool enabled_ = false, toPrevScene_ = false;

    engine::WeakPtr<engine::Node> sparkles_, padlock_, arrow_, nameLabel_;
    engine::Vec2 particlePosition_{0.5f, 0.5f};
    float particleScale_ = 1;
    TeleportSignpost signpost_;
    bool arrowAllowed_ = true, arrowAtEdge_ = false, padlockMissing_ = false;
    bool arrowMarksOpenWay_ = false; // its view keeps it unseen until the way is open

    LockAnimation lockAnimation_ = LockAnimation::Idle;
    bool locking_ = false, deferred_ = false;
    bool infoActionRunning_ = false; // the padlock rattles, or a new way is being announced

    eTransitionEffectType transitionEffect_ = eTransitionEffectType::NONE;
    std::string soundID_, rainySoundID_;
    bool playSparksSound_ = false, stormBegun_ = false;
};
