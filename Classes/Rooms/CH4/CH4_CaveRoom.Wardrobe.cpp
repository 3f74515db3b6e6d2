// The clothes are pushed aside one after another. The jacket is examined and photographed, with the pin on it if Radoz has kept that.

#include "Classes/Rooms/CH4/CH4_CaveRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

void CH4_CaveRoom::repairWardrobe() {
    // Progress is marked when an action starts, but its follow-up runs at the animation's end and
    // is lost if the game is left in between. The steps here catch up on that.
    repair(movingSport, movingJacket, checkingJacket, pinning);
    // checkJacket sets checkFollowedUp in its own follow-up, so this branch runs only when that
    // one never came, and then only once.
    if (jacketChecked && once(checkFollowedUp)) {
        completeHint(hints, "TAP_JACKET");
        keptPin() ? askForPin() : completeHint(hints, "PUT_PIN");
    }
    if (after("GLOSSY_PIN@USED")) disable("cr_pin_consumer");
    if (isPinSpent()) {
        pinAttached.set();
        completeHint(hints, "PUT_PIN");
    }
    if (tshirtMoved) completeHint(hints, "TAP_CLOTH3");
}

void CH4_CaveRoom::onCloseupBeforeOpened(Name closeup) {
    if (closeup != "cu_cupboard") return;
    updateCUCupboardVisualState();
    updateCUCupboardLogicState();
}

void CH4_CaveRoom::updateCUCupboardVisualState() {
    setSlotShown(clothes(), "spade", pinAttached);
    // The first stage not yet passed decides the pose. With the jacket examined but no photo it is
    // idle_4; with the photo taken and the T-shirt still in place it goes back to idle_3.
    play(clothes(), firstOf({{!movingSport.started, "idle_1"},
                             {!movingJacket.started, "idle_2"},
                             {!jacketChecked, "idle_3"},
                             {!hasPhoto(), "idle_4"},
                             {!tshirtMoved, "idle_3"},
                             {!towelMoved, "idle_5"},
                             {!buttonPressed, "idle_6"}}));
}

void CH4_CaveRoom::updateCUCupboardLogicState() {
    if (!movingSport.started && once(sportOffered)) enable(cu("cr_move_sport"));
    if (movingJacket.started && keptPin() && !pinAttached) enable(cu("cr_pin_consumer"));
    // The game may have been left between the photo and the camera's closing.
    if (hasPhoto() && !tshirtMoved) enable(cu("cr_move_tshirt"));
    for (const char* piece : {"cr_move_sport", "cr_move_jaket", "cr_move_tshirt", "cr_move_towel"}) enableGestures(cu(piece));
    // Stands for a pin that is spent but not yet marked as attached: the pinning is played and its
    // targets are closed at once, without waiting for the animation.
    if (isPinSpent() && !pinAttached) playPinning();
    if (isPinSpent() && once(pinTargetsClosed)) disable("cr_pin_consumer", cu("cr_pin_consumer"), cu("cr_bbt_4_29"));
}

// --- The clothes

void CH4_CaveRoom::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup != "cu_cupboard") return;
    // The clothes form a chain: each push closes its own catcher and opens the next. Flags are
    // checked and set before the animation, so a second swipe does nothing. The chain pauses at
    // the jacket; the T-shirt is opened by updateCUCupboardLogicState once there is a photo.
    if (catcher == "cr_move_sport" && !movingSport.started) {
        begin(movingSport);
        push(catcher, "cr_move_jaket", "CU_DRESSER_HANGER1_SLIDE", "action_1", [this] {
            finish(movingSport);
            restClothes("idle_2");
        });
    }
    if (catcher == "cr_move_jaket" && !movingJacket.started) {
        begin(movingJacket);
        push(catcher, "cr_check_jaket", "CU_DRESSER_HANGER2_SLIDE", "action_2", [this] {
            finish(movingJacket);
            restClothes("idle_3");
            zoomIn();
        });
    }
    if (catcher == "cr_bbt_4_58" && !jacketChecked) showIdleBBT("BB_4_58");
    if (catcher == "cr_check_jaket" && !jacketChecked) {
        playSound("CU_DRESSER_CHECK_JACKET");
        checkJacket();
    }
    if (catcher == "cr_move_tshirt" && once(tshirtMoved)) {
        push(catcher, "cr_move_towel", "CU_DRESSER_HANGER3_SLIDE", "action_4", [this] {
            completeHint(hints, "TAP_CLOTH3");
            restClothes("idle_5");
        });
    }
    if (catcher == "cr_move_towel" && once(towelMoved)) {
        push(catcher, "cr_button", "CU_DRESSER_CLOTH_SLIDE", "action_5", [this] { restClothes("idle_6"); });
        showIdleBBT("BB_4_56");
    }
    if (catcher == "cr_button" && once(buttonPressed)) pressButton();
}

// The catcher is closed before the animation starts, and sequel runs when the track is over.
// Whatever must survive leaving the game has to be recorded before this call.
void CH4_CaveRoom::push(Name catcher, Name nextCatcher, Name sound, Name track, std::function<void()> sequel) {
    disable(cu(catcher));
    setSwipeable(cu(nextCatcher), true);
    playSound(sound);
    play(clothes(), track).locked().then(std::move(sequel));
}

// The scene's own copy, where it has one; in the close-up they stay as the action has left them.
void CH4_CaveRoom::restClothes(Name track) { play("anim_cupboard", track); }

void CH4_CaveRoom::zoomIn() {
    act(cu("anim_clipper"), "zoom_in").locked().then([this] { showIdleBBT("BB_4_58"); });
}

void CH4_CaveRoom::zoomOut() {
    act(cu("anim_clipper"), "zoom_out").locked().then([this] {
        zoomedOut.set();
        // A quick player has examined the jacket by now, or has even put the pin on.
        if (!jacketChecked) enable(cu("cr_bbt_4_60"));
        if (keptPin() && !pinAttached) enable(cu("cr_pin_consumer"));
    });
}

void CH4_CaveRoom::checkJacket() {
    // Set before the animation, because attachPin tests it: when called from the follow-up below,
    // it then goes on to the pinning instead of coming back here.
    jacketChecked.set();
    disable(cu("cr_bbt_4_60"), cu("cr_check_jaket"));
    play(clothes(), "action_3").locked().then([this] {
        finish(checkingJacket);
        checkFollowedUp.set();
        // An early pin goes straight on to the jacket, which skips the request for it, the resting
        // pose and the remark.
        if (keptPin() && pinCameEarly) return attachPin();
        keptPin() ? askForPin() : completeHint(hints, "PUT_PIN");
        restClothes("idle_4");
        showIdleBBT(keptPin() ? "BB_4_29" : "BB_4_4");
    });
}

void CH4_CaveRoom::askForPin() {
    report("CH4_PIN_COMPARISON");
    enable(cu("cr_pin_consumer"), "cr_pin_consumer", cu("cr_bbt_4_29"));
}

void CH4_CaveRoom::pressButton() {
    doorOpen.set(false);
    act(cu("anim_clipper"), "press_button");
    disable("cr_cu_cupboard");
    // The button alone isn't enough: the scene is unlocked here only if moving the rug has been
    // started too.
    if (movingRug.started) unlockScene("HO_CAVE_ROOM");
    showIdleBBT("BB_4_9");
    playSound("CU_DRESSER_BTN_PRESS");
}

// --- The pin

void CH4_CaveRoom::saveVariant(Name variant) {
    // The first variant stands. Both ways of using the pin come through here, and a second call
    // changes nothing.
    if (once(variantSaved)) profile().addNewSignificantForStoryChoiceVariant(variant);
}

void CH4_CaveRoom::onInvItemConsumed(Name item) {
    if (item != "GLOSSY_PIN") return;
    // A pin used on the scene can't be attached until the close-up is there, so the flag carries
    // the request over to onCloseupOpened.
    pinCameFromScene.set();
    saveVariant("A");
    openCloseupFrom("cu_cupboard");
}

void CH4_CaveRoom::onCloseupInvItemConsumed(Name closeup, Name item) {
    if (closeup != "cu_cupboard" || item != "GLOSSY_PIN") return;
    saveVariant("A");
    attachPin();
}

void CH4_CaveRoom::onCloseupOpened(Name closeup) {
    // Without the check on pinAttached, each later opening would put the pin on again.
    if (closeup == "cu_cupboard" && pinCameFromScene && !pinAttached) attachPin();
}

void CH4_CaveRoom::attachPin() {
    // Set first, so that zoomOut, if it finishes later, doesn't open the pin's target again.
    pinAttached.set();
    disable("cr_pin_consumer", cu("cr_pin_consumer"), cu("cr_bbt_4_29"), cu("cr_bbt_4_60"));
    if (!jacketChecked) {
        // The jacket is examined first, which leads back here.
        begin(checkingJacket);
        // An early pin passes through twice: this round notes it and starts the examination, whose
        // follow-up calls attachPin again, now with jacketChecked set, and that round plays the
        // pinning.
        pinCameEarly.set();
        return checkJacket();
    }
    begin(pinning);
    setSlotShown(clothes(), "spade", true);
    playPinning();
}

// Also called without attachPin when a spent pin is restored on opening, so the follow-up closes
// its targets and ends the pinning by itself.
void CH4_CaveRoom::playPinning() {
    playSound("CU_DRESSER_ATTACH_PIN");
    play(clothes(), "action_3_pin").locked().then([this] {
        disable("cr_move_jaket");
        pinTargetsClosed.set();
        finish(pinning);
        showIdleBBT("BB_4_3");
    });
}
