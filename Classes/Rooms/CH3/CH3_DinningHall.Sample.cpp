// The container is put down and opened; the wine goes in, and two spoonfuls from the plate.

#include "Classes/Rooms/CH3/CH3_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

void CH3_DinningHall::restoreFoodCollection() {
    finishFoodCollection();
    repair(openingLid, puttingDown, scooping, emptyingFirst, emptyingSecond, pouring);
}

bool CH3_DinningHall::finishFoodCollection() {
    if (!isCUFoodCollectionCompleted()) return false;
    reportOnce("DINNING_HALL_FOOD_COLLECTED");
    disable("cr_cu_food_collection");
    return true;
}

// --- What is seen

void CH3_DinningHall::updateCUFoodCollectionState() {
    const bool stands = containerPlaced && !containerPending;
    setEnabled(cu("cr_container"), !stands);
    if (stands && once(tableOffered)) enable(cu("cr_cap"), cu("cr_spoon_take"), cu("cr_glass_take"));
    show(cu("anim_box"));
    play(cu("anim_box"), firstOf({{!stands, "idle_1"}, {!containerOpened, "idle_2"}, {true, "idle_3"}}));
    updateCUGlassState();
    updateCUFoodAndSpoonState();
    setEnabled(cu("cr_bbt"), !getCollectionRemark().empty());
    if (isCUFoodCollectionCompleted()) closeCU();
}

void CH3_DinningHall::updateCUGlassState() {
    if (!winePoured) show(cu("glass_2"), cu("glass_shadow"));
    setShown(cu("anim_glass"), containerOpened);
    play(cu("anim_glass"), winePoured ? "idle_2" : "idle_1");
}

void CH3_DinningHall::updateCUFoodAndSpoonState() {
    const int steps = spoonOnPlate + firstSpoonful + secondSpoonful;
    if (steps == 0) show(cu("spoon"), cu("spoon_shadow"));
    show(cu("anim_food"), cu("anim_spoon"));
    play(cu("anim_food"), "idle_" + std::to_string(2 * steps));
    play(cu("anim_spoon"), "idle_" + std::to_string(steps));
}

// --- The steps

void CH3_DinningHall::runStep(const Flag& done, const Deed& deed, Name sound, Name node, Name track) {
    done.set();
    begin(deed);
    playSound(sound);
    show(cu(node));
    play(cu(node), track).locked().hudLocked().then([this, &deed] {
        finish(deed);
        updateSceneStaticState();
        updateCUFoodCollectionState();
    });
}

void CH3_DinningHall::runBoxPutAnim() {
    disable("cr_consumer_fb");
    runStep(containerPlaced, puttingDown, "CU_FOODCOL_BOX_DOWN", "anim_box", "action");
}

void CH3_DinningHall::runBoxOpenAnim() {
    disable(cu("cr_cap"));
    runStep(containerOpened, openingLid, "CU_FOODCOL_BOX_OPEN", "anim_box", "open");
}

void CH3_DinningHall::runSpoonAnim() {
    if (!spoonOnPlate) {
        disable(cu("cr_spoon_take"));
        enable(cu("cr_spoon_food_take"));
        play(cu("anim_food"), "idle_1");
        runStep(spoonOnPlate, scooping, "CU_FOODCOL_SPOON_SCOOP1", "anim_spoon", "action_1");
    } else if (!firstSpoonful) {
        play(cu("anim_food"), "idle_3");
        runStep(firstSpoonful, emptyingFirst, "CU_FOODCOL_SPOON_EMPTY1", "anim_spoon", "action_2");
        playSound("CU_FOODCOL_SPOON_SCOOP2");
    } else if (!secondSpoonful) {
        disable(cu("cr_spoon_food_take"));
        play(cu("anim_food"), "idle_5");
        runStep(secondSpoonful, emptyingSecond, "CU_FOODCOL_SPOON_EMPTY2", "anim_spoon", "action_3");
    }
}

// --- The container

void CH3_DinningHall::onInvItemConsumed(Name item) {
    if (item != "FOOD_CONTAINER") return;
    containerPending.set();
    containerPlaced.set();
    openCloseupFrom("cu_food_collection");
}

void CH3_DinningHall::onCloseupInvItemConsumed(Name closeup, Name item) {
    if (closeup == "cu_food_collection" && item == "FOOD_CONTAINER") runBoxPutAnim();
}

void CH3_DinningHall::onCloseupOpened(Name closeup) {
    if (closeup != "cu_food_collection" || !containerPending) return;
    containerPending.set(false);
    runBoxPutAnim();
}

void CH3_DinningHall::onCloseupClosed(Name closeup) {
    if (closeup == "cu_food_collection" && finishFoodCollection()) continueStory();
}

void CH3_DinningHall::onCloseupCatcherClickUp(Name, Name catcher) {
    if (catcher == "cr_cap") runBoxOpenAnim();
    if (catcher == "cr_bbt") showIdleBBT(getCollectionRemark());
}

std::string CH3_DinningHall::getCollectionRemark() {
    return firstOf({{!containerPlaced, "BB_3_35"}, {!containerOpened, "BB_3_24"}, {!spoonOnPlate, "BB_3_26"}, {secondSpoonful && !winePoured, "BB_3_73"}});
}

// The lid also comes off with a stroke up and to the right.
void CH3_DinningHall::onCloseupCatcherMoved(Name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) {
    const Vec2 stroke = touch->location - touch->start;
    if (catcher->checkCatcherName("cr_cap") && stroke.x >= 0 && stroke.y >= 0 && stroke.length() > 100) runBoxOpenAnim();
}

// --- The glass and the spoon

void CH3_DinningHall::onCloseupCatcherClickDown(Name, Name catcher) {
    if (!isDraggerEmpty()) return;
    if (catcher == "cr_spoon_food_take") {
        playSound("CU_FOODCOL_SPOON_UP");
        return carry(cu("anim_spoon"), containerOpened);
    }
    const bool isSpoon = catcher == "cr_spoon_take";
    if (!isSpoon && catcher != "cr_glass_take") return;
    const std::string name = isSpoon ? "spoon" : "glass_2";
    Node *lying = nodeOf(cu(name)), *carried = nodeOf(cu("drag_" + name));
    hide(lying);
    if (lying && carried) carried->setPosition(lying->getPosition());
    playSound(isSpoon ? "CU_FOODCOL_SPOON_UP" : "CU_FOODCOL_GLASS_UP");
    carry(carried, isSpoon || containerOpened);
}

void CH3_DinningHall::putSpoonBack(Node& spoon) {
    show(&spoon);
    if (const Node* place = nodeOf(cu("anim_spoon_startpos"))) spoon.setPosition(place->getPosition());
}

void CH3_DinningHall::onDraggerSuccessDragNodeToDest(Node* node) {
    hide(node);
    if (node->getName() == "anim_spoon") putSpoonBack(*node);
    if (node->getName() != "drag_glass_2") return runSpoonAnim();
    disable(cu("cr_glass_take"));
    runStep(winePoured, pouring, "CU_FOODCOL_GLASS_POUR", "anim_glass", "action");
}

void CH3_DinningHall::onDraggerReturnDragNodeToOrigin(Node* node) {
    hide(node);
    if (node->getName() == "anim_spoon") putSpoonBack(*node);
    playSound(node->getName() == "drag_glass_2" ? "CU_FOODCOL_GLASS_BACK" : "CU_FOODCOL_SPOON_BACK");
    updateCUFoodCollectionState();
}
