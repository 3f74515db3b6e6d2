/*
 * Declares the hall's logic and that of the door's close-up as one class, so both work from the
 * same story points and flags. The three static queries tell how far the search and the door have
 * come, and the scene's handlers choose poses, dialogs and lamp by them.
 */
#pragma once

#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Rooms/Keypad.h"

namespace engine {
class Label;
}

// The Admiral and Bird wait at the security room's door, which wants a key card and a code, in either order.
class CH4_BasementHall : public LC_BasementHall {
    // Each flag marks something that happens once in the story and is raised by once() or set().
    // The quoted text is the flag's key and is spelled as it stands, whatever the member is
    // called.
    static constexpr Flag placedAtFirst{"FIRST_INITED"}, placedForCard{"INITED_AFTER_CS_FRIDGE"}, placedForCode{"INITED_AFTER_CS_RAZORE"},
        placedForBoth{"INITED_AFTER_ALL_CS"}, birdWentAhead{"FIRST_EXTI_AFTER_CARD_CHOICE"}, bothGone{"EXIT_AFTER_SECURITY_DOOR_COMPLETED"},
        doorSwung{"DOOR_ANIM_COMPLETED"}, lampSwitched{"DOOR_LOCK_ANIMATED"};

    // Found means that the cutscene has ended, not that the card is still held: this stays true
    // after the card is used, so callers that care also test KEY_CARD@USED.
    static bool hasFoundCard() { return after("CS_FRIDGE_REVEAL@END"); }
    static bool hasFoundCode() { return after("CS_RAZORE_CONFRONT@END"); }
    // Stays true for good once the point is reached. Anything that should end with the footage
    // needs its own upper bound, as the lamp and the lock pieces have.
    static bool isDoorCompleted() { return after("CU_SECURITY_DOOR_COMPLETED"); }

    void onLCLogicOpened() override;
    void sideScenesDependences();
    void updateSceneStaticState();
    void updateCharsIdleStates();
    void onAnimateSceneAppearanceEnded() override;
    void updateSceneDynamicState() override;
    void switchLamp(Name track);
    void moveAdmiral(Name action, Name rest, Name sound);
    void onQVCharSATouched(Name character, Name state) override;
    void onSpineAnimTrackComplete(Name node, Name track) override;
    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override;
    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- The door's close-up (CH4_BasementHall.Door.cpp)
    static constexpr std::string_view doorCode = "4719";
    static constexpr Flag cardAsked{"CARD_CONSUMER_INITED"}, codeAsked{"CODE_CONSUMER_INITED"}, doorSeen{"CATCHERS_FIRST_INITED"}, cardInSlot{"CARD_USED"},
        paperInLock{"CODE_USED"};
    static constexpr Keypad keypad{{"RESTORED_CODE"}, {"RESTORED_ORDER"}};

    void updateCUSecurityDoorState();
    void onCloseupBeforeOpened(Name closeup) override;
    void onCloseupOpened(Name closeup) override;
    void onCloseupClosed(Name closeup) override;
    void onInvItemConsumed(Name item) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void completeDoor();
    void runUseKeyCardAnim();
    void runUseSecurityCodeAnim();
    void releaseLock(Name track, bool isOtherOpen, Name otherTrack, Name otherText);
    void runOpenDoorAnim();
    void remarkOnDoor(bool isOnNumpad);

    engine::Label* display() const;
    void showOnDisplay(Name text);
    void onCloseupCatcherClickDown(Name closeup, Name catcher) override;
    void onCloseupCatcherClickCanceled(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onEnterSuccess();
    void onEnterWrong();
    void interruptHintSequance();
};
