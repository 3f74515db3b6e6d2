#include "Classes/Rooms/CH17/CH17_SecretTunnel.h"

#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/Room.h"

void CH17_SecretTunnel::onLCLogicOpened() {
    setCUStateFunc(lampCloseup, [this] { updateCUOilLamp(); });
    setCUStateFunc(doorCloseup, [this] { updateCUDoor(); });
    switchOffLight();
    for (const Ring& ring : rings)
        if (holds(ring.item) && once(ring.consumerOffered)) enable(ring.consumer);
    if (isUnfinished(scaringBat)) scareBat(0);
    updateSceneStaticState();
    continueStory();
}

void CH17_SecretTunnel::updateSceneStaticState() {
    for (const char* emblem : {"compas_skull", "compas_south"}) setShown(emblem, lampLit && !doorOpened);
    setShown("compas_skull/skull", after("SKULL_INSIGNIA@USED"));
    setShown("compas_south/south", after("TREE_INSIGNIA@USED"));
    setShown("door", doorOpened);
    setShown("door3", !doorOpened);
    setShown("glass_on_lamp", !lampLit && !glassOff);
    setShown("glass_on_barrel", !lampLit && glassOff);
    setShown("cover_on_lamp", coverOn);
    setShown("cover_on_barrel", !coverOn);
    setShown("oil_bottle", before("OIL_BOTTLE@TAKEN"));
    setShown("oil_bottle_on_barrel", !lampLit && oilPoured);
    setShown("back_light", lampLit);
    setShown("fire_n_flint", !lampLit);
}

void CH17_SecretTunnel::switchOffLight() {
    for (const auto& node : getContainer()->getContainerNode()->getChildren()) {
        if (node->getCustomID() == "LIGHT_ON") node->setVisible(lampLit);
        if (node->getCustomID() == "LIGHT_OFF") node->setVisible(!lampLit);
    }
    if (!lampLit || scaringBat.finished) loop("anim_bat", lampLit ? "idle_2" : "idle_1");
}

void CH17_SecretTunnel::updateSceneDynamicState() {
    if (between("BB_17_02@END", "BB_17_12@END")) return showStoryBBT("BB_17_12");
    if (scaringBat.finished && before("BB_17_64@END")) return showStoryBBT("BB_17_64");
    if (between("CAMERA@SECRET_TUNNEL_DOOR@END", "BB_17_05@END")) return showStoryBBT("BB_17_05");
    if (!doorOpened || after("BB_17_30@END")) return;
    showStoryBBT("BB_17_30");
    unlockScene("CAVERN");
}

void CH17_SecretTunnel::scareBat(float delay) {
    begin(scaringBat);
    lockTouches();
    lockMainGui();
    runAfter(delay, [this] {
        play("anim_bat", "action").locked().thenLoop("idle_2").then([this] {
            unlockTouches();
            unlockMainGui();
            finish(scaringBat);
            continueStory();
        });
    });
}

// --- Taps and items

void CH17_SecretTunnel::onCatcherClickUp(Name catcher) {
    if (catcher != "cr_bottle") return;
    disable(catcher);
    receive("OIL_BOTTLE");
    act("oil_bottle", "take").hudLocked().then([this] {
        hide("oil_bottle");
        checkReceivedItems();
    });
}

void CH17_SecretTunnel::onIBItemAdded(Name item) {
    LC_SecretTunnel::onIBItemAdded(item);
    if (item != "OIL_BOTTLE") return;
    hide("oil_bottle"); // it may have been on its way when the game was left
    enable("cr_bottle_consumer");
}

// The close-up takes the item once it has opened.
void CH17_SecretTunnel::onInvItemConsumed(Name item) {
    if (item == "OIL_BOTTLE") openCloseupFrom(lampCloseup);
    if (ringOf(item)) openCloseupFrom(doorCloseup);
}

// --- The close-ups

void CH17_SecretTunnel::onCloseupInvItemConsumed(Name closeup, Name item) {
    if (closeup == lampCloseup && item == "OIL_BOTTLE") return pourOilIntoLamp();
    if (closeup != doorCloseup || !ringOf(item)) return;
    useInsignia(*ringOf(item));
    if (areBothGiven()) updateCUDoorStory();
}

void CH17_SecretTunnel::onCloseupOpened(Name closeup) {
    if (closeup == lampCloseup && after("OIL_BOTTLE@USED") && !oilPoured) return pourOilIntoLamp();
    if (closeup == doorCloseup) useGivenInsignia();
}

void CH17_SecretTunnel::onCloseupClosed(Name closeup) {
    if (closeup == doorCloseup && doorUnlocked) continueStory();
}

void CH17_SecretTunnel::onCloseupCatcherClickDown(Name closeup, Name catcher) {
    lastFinger_.reset();
    hasTurned_ = false;
    if (closeup == lampCloseup) onLampPressed(catcher);
    if (closeup == doorCloseup && ringOf(catcher) && once(ringsTouched)) disable(cu("cr_ring"));
}

void CH17_SecretTunnel::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup == lampCloseup) onLampTapped(catcher);
    if (closeup == doorCloseup) onDoorTapped(catcher);
}

// --- Texts, the photo and leaving

void CH17_SecretTunnel::onBlackBarFinish(Name text) {
    if (text == "BB_17_12") enable("cr_cu_oil_lamp");
    if (text == "BB_17_18") {
        if (before("OIL_BOTTLE@TAKEN") && !isLastReceived("OIL_BOTTLE")) enable("cr_bottle");
        updateCUOilLamp();
    }
    if (text == "BB_17_64") {
        enable("cr_cu_door");
        continueStory();
    }
    if (isOneOf(text, {"BB_17_16", "BB_17_04", "BB_17_21", "BB_17_05", "BB_17_35", "BB_17_36"})) {
        updateCUDoorCatchers();
        updateCUDoorStory();
    }
}

void CH17_SecretTunnel::onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) {
    if (screen == PGST_CAMERA) closeCU();
}

void CH17_SecretTunnel::onBeforeTeleportToScene(std::string& scene, std::string&) {
    if (!doorOpened || scene != "CAVERN") return;
    // The way opens as this text begins, but the cavern waits for its end.
    reportOnce("BB_17_30@END");
    enterChapter("CH18");
}

void CH17_SecretTunnel::onLeaveCurrentScene(Name) {
    if (after("BB_17_05@END")) reportOnce("CH17_SECRET_LEAVE");
}

const SceneLogic<CH17_SecretTunnel> ch17SecretTunnel{"SECRET_TUNNEL", {"CH17"}};
