#pragma once

class CollectibleObject;

class CollectibleObjectListener {
public:
    virtual ~CollectibleObjectListener() = default;
    virtual void onCollectibleObjectTaken(CollectibleObject* object) {}
    // Later, when it has flown to the HUD.
    virtual void onCollectibleFlyAnimationCompleted(CollectibleObject* object) {}
};
