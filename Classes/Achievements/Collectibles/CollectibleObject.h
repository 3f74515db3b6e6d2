#pragma once

#include "engine/scene/Node.h"

#include <string>

class CollectibleObjectListener;
struct sCollectibleInfo;

// Makes a node of the scene a collectible that can be taken.
class CollectibleObject {
public:
    CollectibleObject(sCollectibleInfo* info, engine::Node* node) : info_(info), node_(node) {}

    // Shows it, or not, as its record says.
    void init();
    void setGatherable(bool gatherable);
    bool isGatherable() const { return gatherable_; }
    void setTouchEnabled(bool enabled);

    void setCollectibleObjectListener(CollectibleObjectListener* listener) {
        if (listener) listener_ = listener;
    }
    // Of the catcher that leads to its close-up.
    void setCUCatcherName(const std::string& name) { closeupCatcherName_ = name; }
    const std::string& getCUCatcherName() const { return closeupCatcherName_; }
    sCollectibleInfo* getCollectibleInfo() const { return info_; }

private:
    sCollectibleInfo* info_;
    engine::WeakPtr<engine::Node> node_;
    CollectibleObjectListener* listener_ = nullptr;
    std::string closeupCatcherName_;
    bool gatherable_ = false;
};
