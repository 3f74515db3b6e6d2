// The suit goes on, the mask comes down over the scene, and the splash is heard on into the next one.

#include "Classes/Rooms/CH10/CH10_Boathouse.h"

#include "Classes/Audio/HoldSound.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SceneTransformationUseView.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Sessions/TeleportsController.h"

CH10_Boathouse::CH10_Boathouse() { cacheSpecSound(SSG_TRANSITIONS, splash); }

CH10_Boathouse::~CH10_Boathouse() { freeSpecSound(SSG_TRANSITIONS, splash); }

// The text before it leaves the player free: Kat may be speaking by now, or the phone be out.
void CH10_Boathouse::diveWhenFree() {
    if (isBeingLeft()) return;
    const DialogElementsContainer* dialogs = getContainer()->getDialogElementsContainer();
    const bool isBusy = getCU() || (dialogs && dialogs->isDialogActive()) || (hud() && hud()->isPhoneGuiOpened());
    isBusy ? runAfter(0.25f, [this] { diveWhenFree(); }) : showMaskAndTeleportToUnder();
}

void CH10_Boathouse::showMaskAndTeleportToUnder() {
    if (std::exchange(isDiving_, true)) return;
    lockMainGui();
    if (hud()) hud()->lockGuiElements(); // the scene under the water frees them
    playSound("RADOZ_PUTS_ON_SCUBA_GEAR");
    act("cr_underwater_teleport", "hide_suit").locked().then([this] {
        act(addHiddenMask(), "show").locked().then([this] {
            unlockMainGui();
            teleportToUnder();
        });
    });
}

// Over the scene, but under its exits.
engine::Node* CH10_Boathouse::addHiddenMask() {
    const auto view = engine::refCast<SceneTransformationUseView>(ViewsLoader::getInstance().createGUIView("MSK_UNDERWATER"));
    const TeleportsController* exits = getSession()->getTeleportsController();
    Node* mask = view ? getChildByPath(view.get(), "mask") : nullptr;
    if (!mask || !exits) return nullptr;
    view->setAnchorPoint(sessions::middle);
    view->setFixedPosition(sessions::middleOf(sessions::screenSize()));
    getSession()->addChild(view, exits->getTeleportLocalZOrder("DOCKS") - 1);
    mask->setVisible(false);
    mask->setOpacity(0);
    return mask;
}

void CH10_Boathouse::teleportToUnder() {
    playSpecSound(SSG_TRANSITIONS, splash);
    runSpecSoundAction(SSG_TRANSITIONS, splash, HoldSound::create(10).get());
    teleportToSceneWithVisualEffect("UNDERWATER", profile().getSceneMode("UNDERWATER"));
}
