#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Inventory/ResourceAnimationListener.h"
#include "Classes/Story/StoryPointDistributeHandler.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/input/Events.h"

#include <string>

class CollectibleObjectListener;
class ResourceAnimator;
struct sCollectibleInfo;

// Makes a node of the scene a collectible that can be taken. From the tap until it has flown to the menu button, the HUD is locked:
// the next tap ends the flight, and then does what it was meant for.
class CollectibleObject : public StoryPointDistributeHandler, private BSpineAnimationListener, private ResourceAnimationListener,
                          private MSGTouchesLockProvider, private engine::NodeExtListener {
public:
    CollectibleObject(sCollectibleInfo* info, engine::Node* node);
    ~CollectibleObject() override;

    // Shows it, or not, as its record says.
    void init();
    void setGatherable(bool gatherable);
    bool isGatherable() const { return gatherable_; }
    // A lock of the room's, beside that.
    void setTouchEnabled(bool enabled) { touchEnabled_ = enabled; }
    void takeCollectible();

    void setCollectibleObjectListener(CollectibleObjectListener* listener) {
        if (listener) listener_ = listener;
    }
    // Of the catcher that leads to its close-up.
    void setCUCatcherName(const std::string& name) { closeupCatcherName_ = name; }
    const std::string& getCUCatcherName() const { return closeupCatcherName_; }
    sCollectibleInfo* getCollectibleInfo() const { return info_; }

    int getPriority() override { return CollectiblePriority; }
    bool isStoryPointDelayed(const std::string& point) override;

private:
    enum class Flight { Due, UnderWay, Over };

    void initTouchListener();
    bool takesTouchAt(const engine::Vec2& world) const;
    bool checkTouchPosition(const engine::Vec2& world) const;
    void recalcPolies();

    void runTakeAnimation();
    void runTakeActionAnim(engine::Node& node);
    void hideShadowsAndPatches();
    void onTakeAnimationCompleted();
    void stopListening();
    void completeTakeAfter(float seconds);
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) override;
    void onBSpineAnimationTrackEvent(const std::string& track, engine::TrackEntry*, const std::string& name, const engine::SkeletonEvent*) override;
    void onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) override;

    engine::Vec2 getParticlesStartWorldPosition() const;
    void runFlyAnimation();
    void lockHud();
    void unlockHud();
    void onResAnimFinished(eGivenResourceType type) override;

    sCollectibleInfo* info_;
    engine::WeakPtr<engine::Node> node_, before_, after_;
    engine::RefPtr<engine::TouchListener> touches_, nextTap_;
    engine::WeakPtr<ResourceAnimator> animator_;
    CollectibleObjectListener* listener_ = nullptr;
    std::string closeupCatcherName_;
    Flight flight_ = Flight::Due;
    bool gatherable_ = false, touchEnabled_ = true, takeAnimationCompleted_ = false;
};
