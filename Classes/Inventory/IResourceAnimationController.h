#pragma once

#include "Classes/Inventory/GivenResourceType.h"

namespace engine {
class Node;
}
class ResourceAnimation;

// Keeps flights while they run, and makes their icons.
class IResourceAnimationController {
public:
    virtual void onResourceAnimationFinished(ResourceAnimation* flight) = 0;
    // Under the parent, or under the controller where there is none. Null where the kind's template is missing.
    virtual engine::Node* createAnimNode(eGivenResourceType type, engine::Node* parent) = 0;

protected:
    ~IResourceAnimationController() = default;
};
