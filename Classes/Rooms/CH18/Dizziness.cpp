#include "Classes/Rooms/CH18/Dizziness.h"

#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/view/BGDManager.h"

bool headDizziness(RoomLogic& room, std::function<void()> sequel, RoomLogic::Name skin) {
    static constexpr const char *overlay = "a_dizziness", *barLock = "HEAD_DIZZINESS";
    engine::Node* veil = room.nodeOf("dizziness_node");
    if (!veil) return false;

    engine::Node* scene = room.getContainer()->getContainerNode();
    if (const sBGDNodeInfo* info = sessions::views().getNodeInfo({scene->getName()}, overlay, skin))
        room.show(SceneHelper::createNodeWithInfo(*info, scene).get());
    room.loop("a_dizziness/anim_doors_cp", "idle_1");
    veil->setOpacity(0);

    if (hud()) hud()->addGuiElementUniqueLock(MGE_BAR_INVENTORY, barLock);
    room.act(overlay, "dizziness").locked().hudLocked().then([&room, sequel = std::move(sequel)] {
        room.removeNode(overlay);
        if (hud()) hud()->delGuiElementUniqueLock(MGE_BAR_INVENTORY, barLock);
        sequel();
    });
    return true;
}

void setTeleportArrowEnabled(RoomLogic& room, RoomLogic::Names exits, bool enabled) {
    for (const char* name : exits)
        if (auto* exit = room.nodeOf<QVSceneTeleport>(name)) exit->setArrowAndNameEnable(enabled);
}
