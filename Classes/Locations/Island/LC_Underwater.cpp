/*
 * Lays a mask view over the scene and locks the phone button until the player leaves. The
 * achievement for the scary fish comes with its finish point.
 */
#include "Classes/Locations/Island/LC_Underwater.h"

#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SceneTransformationUseView.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Sessions/TeleportsController.h"

void LC_Underwater::onLocationOpened() {
    repair(meetingScaryFish);
    if (hud()) {
        // The general unlock goes first, as it could otherwise undo the phone's lock.
        hud()->unlockGuiElements();
        hud()->lockPhoneButton();
    }
    putMaskOn();
}

// Over the scene, but under its exits.
void LC_Underwater::putMaskOn() {
    const auto mask = engine::refCast<SceneTransformationUseView>(ViewsLoader::getInstance().createGUIView("MSK_UNDERWATER"));
    TeleportsController* exits = getSession() ? getSession()->getTeleportsController() : nullptr;
    // If any of these is absent, the scene opens without the mask.
    if (!mask || !exits) return;
    // With the BOATHOUSE exit at 10, the mask goes in at 9 and the exits are set to 10.
    const int z = exits->getTeleportLocalZOrder("BOATHOUSE");
    mask->setAnchorPoint(sessions::middle);
    mask->setFixedPosition(sessions::middleOf(sessions::screenSize()));
    getSession()->addChild(mask, z - 1);
    exits->setLocalZ(z);
}

void LC_Underwater::onStoryPointReached(Name point) {
    if (point == "SCARY_FISH_ACTION_FINISH") achieve("ACH_SEA_DEVIL");
}

void LC_Underwater::onLeaveCurrentScene(Name) {
    if (hud()) hud()->unlockPhoneButton();
}

const SceneLogic<LC_Underwater> underwaterLocation{"UNDERWATER", {"DEFAULT", "NIGHT", "EXPLORATION"}};
