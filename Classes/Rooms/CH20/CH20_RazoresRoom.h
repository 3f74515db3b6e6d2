/*
 * Declares the scene logic of one room in two halves that share story flags. The first half
 * overrides hooks for opening, items, dialogs, photos, cutscenes and leaving, backed by helpers
 * that place and pose characters. The second half handles close-ups, with update and touch
 * routines for the body, the pillow, the laptop and the table corner beside the general onCloseup
 * hooks.
 */
#pragma once

#include "Classes/Locations/House/LC_RazoresRoom.h"

// Razore has been shot in her bed. Radoz examines the body, the pillow, the laptop and what lies under the table.
class CH20_RazoresRoom : public LC_RazoresRoom {
    // These constexpr objects can't change, so the progress they stand for is kept outside them.
    // The quoted key and the C++ name can differ, as with keysGiven and USBS_USED, so search for
    // both.
    static constexpr Flag allPlaced{"CHARS_INITED"}, backWithCane{"LOGIC_B_INITED"}, keysGiven{"USBS_USED"}, zivuzGone{"ZIVUZ_MOVED_VOID_PORT_ROOM"},
        roomDone{"LOGIC_ENDED"};

    void onLCLogicOpened() override;
    void sideScenesDependencies();
    void updateSceneStaticState();
    void updateCharIdleStates();
    void updateKatPoly();
    void updateKeysInHand();
    void updateSceneDynamicState() override;

    void katMoves(Name action);
    void zivuzMoves(Name action, Name idle);
    void onQVCharSATouched(Name character, Name state) override;
    void talkToZivuz();
    void onIBItemAdded(Name item) override;
    void onInvItemConsumed(Name item) override;
    void giveKey(Name catcher, Name colour);

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue& params) override;
    void onCameraTemplateFinish(Name photo) override;
    void onDialogStarts(Name dialog) override;
    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onCSEnded(Name cutscene) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- The close-ups. A step counts from its start; the text that it leads to is made up for at the next opening.

    static constexpr Flag handMoved{"RAZORE_HAND_MOVED"}, hairMoved{"RAZORE_HAIR_MOVED"}, feathersShifted{"FEATHERS_SHIFTED"}, lampMoved{"LAMP_MOVED"},
        blackKeyTaken{"USB_TAKEN"}, folderMoved{"FOLDER_STAYED"}, caneUsed{"CANE_MOVED"}, lostKeyTaken{"CORNER_USB_PICKED"};
    // The layers of the body's skeleton.
    enum eRazoreBodyAnim { HandIdle, HairIdle, HandAction, HairAction };

    // These handles are asked for by path at the moment of use and aren't stored in the class.
    // Body and lamp share the root anim_clipper, while pillow and corner have roots of their own.
    static Thing body() { return cu("anim_clipper/content/anim_body"); }
    static Thing pillow() { return cu("anim_clipper_pillow/content/anim_pillow"); }
    static Thing lamp() { return cu("anim_clipper/content/anim_lamp"); }
    static Thing corner() { return cu("anim_clipper_corner/content/anim_table_corner"); }

    static void completeHints();
    void onCloseupBeforeOpened(Name closeup) override;
    void onCloseupOpened(Name closeup) override;
    void onCloseupClosed(Name closeup) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void zoomIn(Name clipper, Name track, Name text);

    void updateCURazoreBody();
    void lookAtWounds();
    void checkCURazoreBodyLogicFinished();
    void touchBody(Name catcher);
    // Flag, track and layer come from the caller and must belong to the same part of the body.
    // Layers count from 0 in declared order, so HairAction is 3, and a value inserted before it
    // would shift that.
    void uncover(const Flag& moved, Name track, eRazoreBodyAnim layer);
    void updateCURippedPillow();
    void shiftFeathers();
    void updateCUBrokenLaptop();
    void touchLaptop(Name catcher);
    void updateCUTableCorner();
    void touchCorner(Name catcher);
    void useCUCane();
};
