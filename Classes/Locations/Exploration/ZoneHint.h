#pragma once

#include "Classes/Hints/HintZoneComp.h"
#include "Classes/Sessions/GameContainer.h"

// Lights up a hint zone of a scene or of a close-up.
inline engine::RefPtr<HintZoneComp> zoneHint(const GameContainer& container, const std::string& zone) {
    const auto component = HintZoneComp::create();
    component->setContainerNodeName(container.getContainerNode()->getName());
    component->setAssociatedNodeParents({zone});
    component->setHintZoneName(zone);
    return component;
}

// A zone on something that is held up before the scene, which mustn't pan while the spark flies.
inline engine::RefPtr<HintZoneComp> heldZoneHint(const GameContainer& scene, const std::string& held, const std::string& zone) {
    const auto component = HintZoneComp::create();
    component->setContainerNodeName(scene.getContainerNode()->getName());
    component->setAssociatedNodeParents({held, zone});
    component->setScreenTouchesLockedWhileHint(true);
    return component;
}
