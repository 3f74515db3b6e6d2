#include "Classes/Rooms/MEM_DIRUZO/MEM_DIRUZO_Corridor.h"

#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/GameSession.h"

void MEM_DIRUZO_Corridor::setUpScene() {
    hide(phoneKeeper());
    if (isAct(5))
        for (const char* skeleton : {"diruzo_phone/anim_phone", "anim_hand"}) loop(skeleton, "idle_1");
    // The slider may have been swiped, and not have reached its end.
    switchDiruzoPhoneState(diruzoPhoneState == PhoneRaised && doorUnlocked ? PhoneLowering : diruzoPhoneState.get());
}

void MEM_DIRUZO_Corridor::updateSceneDynamicState() {
    if (!isAct(5)) return;
    setEnabled("cr_razore_trigger", before("BB_M_05_22@END"));
    setEnabled("cr_phone_bbt", after("BB_M_05_22@END") && !doorUnlocked);
    setShown("diruzo_phone", !doorUnlocked || diruzoPhoneState == PhoneLowering);
    setShown("anim_hand", before("GLOVES_USED") || diruzoPhoneState == HandLeaving);
    if (diruzoPhoneState != PhoneLowering) updateDoor();
}

void MEM_DIRUZO_Corridor::updateDoor() {
    const bool isOver = after("BB_M_05_24@END");
    if (isOver && !doorShutAgain) {
        play("anim_door_l_1", "action_close").locked().hudLocked().then([this] {
            doorShutAgain.set();
            continueStory();
        });
        return;
    }
    loop("anim_door_l_1", doorUnlocked && !isOver ? "idle_2" : "idle_1");
    if (isOver && before("BB_M_05_25@END")) return showStoryBBT("BB_M_05_25");
    if (isOver || !doorUnlocked) return;
    if (before("BB_M_05_181@END")) return showStoryBBT("BB_M_05_181");
    if (diruzoPhoneState < HandOut && before("GLOVES_USED")) return switchDiruzoPhoneState(HandOut);
}

void MEM_DIRUZO_Corridor::switchDiruzoPhoneState(eDiruzoPhoneState state) {
    diruzoPhoneState.set(state);
    switch (state) {
    case AtRest: break;
    case PhoneRaised:
        initParallax();
        enable("cr_phone_bbt");
        show("diruzo_phone");
        movePhone("action_1", [this] {
            report("DIRUZO_HAND_UP");
            updateUnlockTheDoorState();
        });
        break;
    case PhoneLowering:
        disable("cr_phone_bbt");
        movePhone("action_2", [this] { openDoor(); });
        break;
    case HandOut:
        initParallax();
        enable("cr_gloves", "cr_gloves_bbt");
        play("anim_hand", "action_1").locked().hudLocked().thenLoop("idle_2").then([] {
            report("INVENTORY_BAR_UNLOCK");
            if (hud()) hud()->setInventoryVisible(true);
        });
        break;
    case PuttingOnGloves:
        disable("cr_gloves", "cr_gloves_bbt");
        play("anim_hand", "action_2").locked().hudLocked().then([this] {
            switchDiruzoPhoneState(HandLeaving);
            report("GLOVES_USED");
        });
        break;
    case HandLeaving: play("anim_hand", "action_3").locked().hudLocked().then([this] { switchDiruzoPhoneState(AtRest); }); break;
    }
    updateUnlockTheDoorState();
}

// With its screen following.
void MEM_DIRUZO_Corridor::movePhone(Name track, std::function<void()> sequel) {
    getContainer()->getContainerNode()->schedule("UPDATE_SCREEN_POS", [this](float) { updateHandPosition(); }, 0.01);
    play("diruzo_phone/anim_phone", track).locked().hudLocked().then([this, sequel] {
        getContainer()->getContainerNode()->unschedule("UPDATE_SCREEN_POS");
        updateHandPosition();
        sequel();
    });
}

void MEM_DIRUZO_Corridor::openDoor() {
    hide(phoneKeeper(), "diruzo_phone");
    switchDiruzoPhoneState(AtRest);
    play("anim_door_l_1", "action_open").locked().hudLocked().thenLoop("idle_2").then([this] { showStoryBBT("BB_M_05_181"); });
    report("RAZORE_DOOR_OPEN_M");
}

void MEM_DIRUZO_Corridor::onCatcherClickUp(Name catcher) {
    if (catcher == "cr_phone_bbt") return showIdleBBT("BB_M_05_198");
    if (catcher == "cr_gloves_bbt") return showIdleBBT("BB_M_05_187");
    if (catcher == "cr_razore_trigger") {
        disable(catcher);
        return runSceneCustomScroll(doorAlignment, "MEM_Diruzo_Corridor_Scroll");
    }
    if (!isOneOf(catcher, {"cr_safe", "cr_doors"})) return;
    setPressed(nodeOf(catcher), false);
    catcher == "cr_safe" ? showIdleBBT("BB_M_05_182") : selectDoors();
}

void MEM_DIRUZO_Corridor::onInvItemConsumed(Name item) {
    if (item == "GLOVES_M") switchDiruzoPhoneState(PuttingOnGloves);
}

void MEM_DIRUZO_Corridor::onSceneCustomScrollFinished(Name scroll) {
    if (scroll == "MEM_Diruzo_Corridor_Scroll") showStoryBBT("BB_M_05_22");
}

void MEM_DIRUZO_Corridor::onBlackBarFinish(Name text) {
    if (text == "BB_M_05_181" && before("GLOVES_USED")) switchDiruzoPhoneState(HandOut);
    if (text != "BB_M_05_22") return;
    diruzo::inventoryBarShown.set(false);
    if (hud()) hud()->setInventoryVisible(false);
    switchDiruzoPhoneState(PhoneRaised);
}

// --- In front of the camera

SessionParallaxerNode* MEM_DIRUZO_Corridor::parallaxer() const { return getSession() ? getSession()->getSessionParallaxer() : nullptr; }

engine::Node* MEM_DIRUZO_Corridor::heldUpNode() const {
    return diruzoPhoneState == PhoneRaised ? nodeOf("diruzo_phone") : diruzoPhoneState == HandOut ? nodeOf("anim_hand") : nullptr;
}

// The view has the node where it belongs while the camera stands in the middle.
void MEM_DIRUZO_Corridor::initParallax() {
    const Node* node = heldUpNode();
    if (!node || !parallaxer()) return;
    const engine::Rect visible = parallaxer()->getSessionVisibleRect();
    const float leeway = (getSession()->getBoundingBox().size.width - visible.size.width) / 2;
    if (leeway <= 0) return;
    handParallaxFactor_ = std::max(0.95f, 1 - std::abs(visible.size.width - node->getBoundingBox().size.width) / 2 / leeway);
    lastVisibleX_ = leeway;
    visibleXAtDoor_ = leeway * (1 + doorAlignment);
    parallaxer()->addSessionParallaxerNodeListener(this);
    onsessionParallaxerUpdateVisibleRect(visible);
}

void MEM_DIRUZO_Corridor::onsessionParallaxerUpdateVisibleRect(const engine::Rect& rect) {
    if (Node* node = heldUpNode()) node->setPositionX(node->getPositionX() + (rect.minX() - lastVisibleX_) * handParallaxFactor_);
    lastVisibleX_ = rect.minX();
    if (diruzoPhoneState == PhoneRaised) updateHandPosition();
}

void MEM_DIRUZO_Corridor::onSessionParallaxerFinishMove(const Vec2&) {
    if (parallaxer()) onsessionParallaxerUpdateVisibleRect(parallaxer()->getSessionVisibleRect());
}

void MEM_DIRUZO_Corridor::updateHandPosition() {
    Node* keeper = phoneKeeper();
    show(keeper);
    const engine::SkeletonBone* screen = boneOfSlot("diruzo_phone/anim_phone", "screen");
    if (!keeper || !screen) return;
    keeper->setPosition(screen->getWorldPosition());
    keeper->setRotation(-screen->getRotation());
}

const SceneLogic<MEM_DIRUZO_Corridor> memDiruzoCorridor{"CORRIDOR", {"MEM_DIRUZO_N"}};
