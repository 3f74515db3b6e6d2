#include "Classes/Rooms/CH1/CH1_PoolPatio.h"

#include "Classes/Sessions/Scripts/Room.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

void CH1_PoolPatio::onCloseupBeforeOpened(Name closeup) {
    if (closeup == "cu_aquarium_door" && once(doorSeen)) enable(cu("cr_press_handle"), cu("cr_key_consumer"));
    if (closeup != "cu_pool_grate") return;
    if (!unscrewing.started) stopGlintAnim("anim_grate_glint");
    if (reportOnce("LATTICE_CU_OPENED")) leavesMoved.set(0);
    for (const char* catcher : {"cr_screwout", "cr_screw_consumer"}) setEnabled(cu(catcher), before("SCREWDRIVER@USED"));
    updateCULeavesState();
}

void CH1_PoolPatio::onCloseupOpened(Name closeup) {
    if (closeup == "cu_pool_grate") runUseScrewdriverAnim(itemUseDelay());
    if (closeup == "cu_aquarium_door") runUseKeyAnim(itemUseDelay());
}

void CH1_PoolPatio::onCloseupBeforeClosed(Name closeup) {
    if (closeup != "cu_pool_grate") return;
    delLeafCUCallbacks();
    updateSceneStaticState();
}

void CH1_PoolPatio::onCloseupClosed(Name closeup) {
    if (closeup == "cu_pool_grate" && !unscrewing.started) playGlintAnim("anim_grate_glint");
    if (closeup == "cu_aquarium_door" && after("AQUARIUM_KEY@USED")) openSuite();
}

void CH1_PoolPatio::onCloseupCatcherClickUp(Name, Name catcher) {
    if (catcher == "cr_pin") takePin();
    if (catcher == "cr_press_handle") pressHandle();
    if (catcher != "cr_screwout") return;
    reportOnce("PP_GRATE_CLOSEUP_GRATE_TAPPED");
    act(cu("anim_grate"), "shake");
    playSound("CU_GRATE_SHAKE");
    showIdleBBT("BB_1_23");
}

void CH1_PoolPatio::onCloseupInvItemConsumed(Name, Name item) {
    if (item == "AQUARIUM_KEY") runUseKeyAnim(0);
    if (item != "SCREWDRIVER") return;
    disable("cr_screwdriver_consumer");
    updateSceneStaticState();
    updateCUGrateState();
    runUseScrewdriverAnim(0);
}

// --- The grate

void CH1_PoolPatio::playGlintAnim(const Thing& glint) {
    Node* node = nodeOf(glint);
    show(node);
    if (node && !node->isScheduled("glint")) node->schedule("glint", [this, node](float) { play(node, "glint"); }, 3);
}

void CH1_PoolPatio::stopGlintAnim(const Thing& glint) {
    hide(glint);
    if (Node* node = nodeOf(glint)) node->unschedule("glint");
}

void CH1_PoolPatio::updateCUGrateState() {
    show(cu("anim_grate"));
    if (before("SCREWDRIVER@USED")) {
        show(cu("cr_screwout"));
        play(cu("anim_grate"), "idle_1");
        return;
    }
    if (isLastReceived("GLOSSY_PIN")) return;
    show(cu("glossy_pin"));
    if (!unscrewing.started) return;
    play(cu("anim_grate"), "idle_2");
    setEnabled(cu("cr_leaves"), leavesMoved < leaves);
    addLeafCUCallbacks();
}

void CH1_PoolPatio::runUseScrewdriverAnim(float delay) {
    if (before("SCREWDRIVER@USED")) return playGlintAnim(cu("anim_glint"));
    if (unscrewing.started) return;
    begin(unscrewing);
    stopGlintAnim("anim_grate_glint");
    stopGlintAnim(cu("anim_glint"));
    lockTouches();
    runAfter(delay, [this] {
        playSound("CU_GRATE_UNSCREW");
        disable(cu("cr_screwout"), cu("cr_screw_consumer"));
        play(cu("anim_grate"), "use_screwdriver").then([this] {
            finish(unscrewing);
            updateSceneStaticState();
            updateCUGrateState();
            unlockTouches();
        });
    });
}

// Any touch on the heap pushes a leaf aside, a tap as well as a stroke.
void CH1_PoolPatio::addLeafCUCallbacks() {
    delLeafCUCallbacks();
    Node* heap = leavesMoved < leaves ? nodeOf(cu("cr_leaves")) : nullptr;
    if (!heap) return;
    // It is a catcher, which would keep the touch to itself.
    if (auto* catcher = dynamic_cast<QVCatcherNode*>(heap)) catcher->setIsSwallowTouches(false);
    leafTouches_ = engine::TouchListener::create();
    leafTouches_->setSwallowing(true);
    leafTouches_->onBegan = [heap](Touch& touch, Event&) { return engine::Rect({}, heap->getContentSize()).contains(heap->convertToNodeSpace(touch.location)); };
    leafTouches_->onEnded = leafTouches_->onCancelled = [this](Touch&, Event&) { moveCULeaf(); };
    engine::Stage::get().events().add(leafTouches_, *heap);
}

void CH1_PoolPatio::delLeafCUCallbacks() {
    if (leafTouches_) engine::Stage::get().events().remove(std::exchange(leafTouches_, nullptr).get());
}

void CH1_PoolPatio::moveCULeaf() {
    const int number = leavesMoved + 1;
    if (!leaf(number) || !leaf(number, "_nextpos")) return;
    leavesMoved.set(number);
    playSound("CU_GRATE_LEAF" + std::to_string(number));
    delLeafCUCallbacks();
    leaf(number)->runAction(engine::sequence(engine::moveTo(0.2, leaf(number, "_nextpos")->getPosition()), engine::call([this] { addLeafCUCallbacks(); })));
    if (number < leaves) return;
    completeHint(grateHints, "MOVE_TRASH");
    showIdleBBT("BB_1_24");
    enable(cu("cr_pin"));
    disable(cu("cr_leaves"));
}

void CH1_PoolPatio::updateCULeavesState() {
    for (int number = 1; number <= leavesMoved && leavesMoved <= leaves; ++number)
        if (leaf(number) && leaf(number, "_nextpos")) leaf(number)->setPosition(leaf(number, "_nextpos")->getPosition());
}

void CH1_PoolPatio::takePin() {
    begin(takingPin);
    disable("cr_cu_pool_grate", cu("cr_pin"));
    receive("GLOSSY_PIN");
    playSound("CU_GRATE_PIN_TAKE");
    act(cu("glossy_pin"), "pin_anim").hudLocked().then([this] {
        finish(takingPin);
        closeCU();
    });
}

// --- The door of the aquarium suite

void CH1_PoolPatio::updateCUDoorState() {
    if (before("AQUARIUM_KEY@USED")) play(cu("anim_door"), "idle_1");
}

void CH1_PoolPatio::pressHandle() {
    showIdleBBT("BB_1_15");
    playSound("CU_AQUAROOM_LOCKED");
    play(cu("anim_door"), "tap_action").locked().then([this] { updateCUDoorState(); });
}

void CH1_PoolPatio::runUseKeyAnim(float delay) {
    if (before("AQUARIUM_KEY@USED") || unlocking.started || !checkCUName("cu_aquarium_door")) return;
    begin(unlocking);
    disable(cu("cr_press_handle"), cu("cr_key_consumer"), "cr_cu_aquarium_door");
    lockTouches();
    runAfter(delay, [this] {
        playSound("CU_AQUAROOM_UNLOCKED");
        play("anim_door_0", "action_1").thenLoop("idle");
        play(cu("anim_door"), "use_key").then([this] {
            finish(unlocking);
            updateSceneStaticState();
            unlockTouches();
            closeCU();
        });
    });
}

// The key on the door itself: it must be paid for together with the close-up, or it would be gone with the door still shut.
void CH1_PoolPatio::onSceneTeleportDisabledDropItem(Name item, int, QVSceneTeleport* teleport) {
    if (item != "AQUARIUM_KEY" || !teleport->checkCatcherName("cr_aquarium")) return;
    if (before("CS_ZIVUZ_RETURN@END")) return showIdleBBT("BB_1_14");
    int cost = inventory().getEnergyConsumptionByType(eEnergyOperationType::PAY_FOR_USE_ITEM);
    if (!profile().isCloseupFirstEnterPayed("cu_aquarium_door")) cost += inventory().getEnergyConsumptionByType(eEnergyOperationType::PAY_FOR_FIRST_CU_ENTER);
    if (inventory().getEnergy() < cost) return InventorySystem::showNotEnoughEnergyNotify(cost);
    if (!inventory().payForUseItem(item)) return;
    removeItemFromInventory(item);
    openCloseupFrom("cu_aquarium_door", "cr_aquarium");
    runUseKeyAnim(0);
}

void CH1_PoolPatio::openSuite() {
    suiteOpen.set();
    report("CH1_AR_TRIGER_UNLOCK");
    unlockScene("AQUA_ROOM");
    enable("cr_aquarium");
}
