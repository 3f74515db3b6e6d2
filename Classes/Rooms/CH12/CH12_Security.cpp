#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Rooms/CH12/CH12_CU_OpenRazore.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/Scripts/Room.h"

// A sticker on the desk has the computer's password. The computer opens Razore's door, and later the cover of a safe with a gun in it.
class CH12_Security : public LC_Security, public CH12_CU_OpenRazoreListener {
    using Computer = CH12_CU_OpenRazore;

    static constexpr Flag stickerTaken{"STICKER_TAKEN"}, deskSeen{"CU_STICKERS_INIT"}, coverMoved{"SAFE_DOOR_ANIMATION_PLAYED"},
        admiralPlaced{"LOGIC_B_INITED"}, admiralGone{"ADMIRAL_REMOVED"}, camerasTapped{"CS_FREDDIE_LYING_TRIGGERED"},
        paidForDoor{"CU_OPEN_RAZORE_PAID_FIRST"}, paidForSafe{"CU_OPEN_RAZORE_PAID_SECOND"};

    void onLCLogicOpened() override {
        if (after("DLG_CH12_D06@END") && once(admiralPlaced)) {
            placeHere("CHAR_ADMIRAL");
            enable("cr_cameras");
        }
        if (after("HANDGUN@TAKEN")) lockScene("MG_CRACK_THE_SAFE"); // it may have landed in the next room
        if (between(Computer::safeOpened, "MG_CRACK_THE_SAFE@END")) {
            // The game may have stopped before the cover had moved, or the computer was closed.
            coverMoved.set();
            offerSafe();
        }
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void offerSafe() {
        Computer::savedScreen.set(Computer::Workspace);
        disable("cr_safe", "cr_cu_open_razore");
        enable("cr_mg_crack_safe");
    }

    void updateSceneStaticState() {
        const Computer::eScreenState screen = Computer::savedScreen;
        setShown("monitor_screen", screen == Computer::Welcome);
        setShown("monitor_workspace", screen == Computer::Workspace);
        setShown("monitor_search", screen == Computer::Search && !Computer::savedSuggestions);
        setShown("monitor_search_2", screen == Computer::Search && Computer::savedSuggestions);
        setShown("monitor_system", screen == Computer::Security);
        setShown("monitor_doors", screen == Computer::Doors);
        setShown("monitor_safe", screen == Computer::Safe);
        setShown("sticker", !stickerTaken);
        if (before(Computer::safeOpened)) {
            show("safe_door_closed");
            return hide("door_closed");
        }
        if (coverMoved) hide("safe_door_closed");
        // The game may have stopped while the door was still opening.
        const bool isCracked = after("MG_SAFE_OPENED") || after("MG_CRACK_THE_SAFE@END");
        for (const char* node : {"door_closed", "handle_1"}) setShown(node, !isCracked);
        for (const char* node : {"handle_2", "door_open", "door_open_s"}) setShown(node, isCracked);
        setShown("gun", isCracked && before("MG_CRACK_THE_SAFE@END"));
        setShown("strap_open", isCracked && after("MG_CRACK_THE_SAFE@END"));
    }

    void updateVisualState() override {
        updateSceneStaticState();
        if (after(Computer::safeOpened) && once(coverMoved)) act("safe_door_closed", "move_to_side");
    }

    void updateCharIdleStates() {
        const bool gives = after("GIVE_GUN@CHOICE");
        loop("CHAR_ADMIRAL", {{between("DLG_CH12_D06@END", "DLG_CH12_D07@END"), "idle_1"},
                              {between("DLG_CH12_D07@END", "HANDGUN@TAKEN"), "idle_2"},
                              {after("HANDGUN@TAKEN") && (before("DLG_CH12_D08@END") || after("KEEP_GUN@CHOICE")), "idle_1"},
                              {gives && between("DLG_CH12_D08@END", "HANDGUN@USED"), "idle_4"},
                              {gives && after("HANDGUN@USED"), "idle_1"}});
    }

    void updateSceneDynamicState() override {
        if (between("BB_12_01@END", "BB_12_28@END")) return showStoryBBT("BB_12_28");
        if (between(Computer::doorOpened, "BB_12_12@END")) return showStoryBBT("BB_12_12");
        if (between("BB_12_12@END", "BB_12_02@END")) return showStoryBBT("BB_12_02");
        if (camerasTapped && before("CS_FREDDIE_LYING@END")) return runCutscene("CS_FREDDIE_LYING");
        if (between("CS_FREDDIE_LYING@END", "DLG_CH12_D07@START")) return runStoryDialog("DLG_CH12_D07");
        if (between(Computer::safeOpened, "BB_12_34@END")) return showStoryBBT("BB_12_34");
        if (between("BB_12_34@END", "BB_12_39@END")) return showStoryBBT("BB_12_39");
        if (between("HANDGUN@TAKEN", "DLG_CH12_D08@START")) return runStoryDialog("DLG_CH12_D08");
        if (after("DLG_CH12_D08@END") && after("GIVE_GUN@CHOICE") && between("HANDGUN@USED", "DLG_CH12_D08_01@START"))
            return runStoryDialog("DLG_CH12_D08_01");
    }

    // --- The Admiral, taps and items

    void admiralMoves(Name track) {
        play("CHAR_ADMIRAL", track).then([this] { updateCharIdleStates(); });
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ADMIRAL") return;
        const bool hasAsked = between("DLG_CH12_D08@END", "DLG_CH12_D08_01@END");
        chat({{between("DLG_CH12_D06@END", "DLG_CH12_D07@END"), "DLG_CH12_IDLE_ADMIRAL_03"},
              {between("DLG_CH12_D07@END", Computer::safeOpened), "DLG_CH12_IDLE_ADMIRAL_04"},
              {between(Computer::safeOpened, "MG_CRACK_THE_SAFE@END"), "DLG_CH12_IDLE_ADMIRAL_11"},
              {after(hasAsked ? "KEEP_GUN@CHOICE" : "DLG_CH12_D08_01@END"), "DLG_CH12_IDLE_ADMIRAL_07"},
              {hasAsked && after("GIVE_GUN@CHOICE"), "DLG_CH12_IDLE_ADMIRAL_06"}});
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_cu_open_razore") openCUOpenRazore();
        if (catcher != "cr_cameras") return;
        camerasTapped.set();
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_Security::onIBItemAdded(item);
        if (item == "STICKER") enable("cr_cu_open_razore", "cr_sticker_consumer");
        if (item != "HANDGUN") return;
        lockScene("MG_CRACK_THE_SAFE");
        admiralMoves("action_2");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "STICKER") {
            openCUOpenRazore();
            disable("cr_sticker_consumer");
        }
        if (item != "HANDGUN") return;
        disable("cr_handgun_consumer");
        admiralMoves("action_5");
        playSound("ADMIRAL_TAKES_GUN");
        continueStory();
    }

    // --- The desk and the computer

    void openCUOpenRazore() { openCloseupFrom("cu_open_razore"); }

    // The computer is paid for twice: for the door, and for the safe.
    bool checkCloseupOpenConditions(Name closeup, const sBGDNodeInfo& info) override {
        if (closeup != "cu_open_razore") return LC_Security::checkCloseupOpenConditions(closeup, info);
        const Flag& paid = after("DLG_CH12_D07@END") ? paidForSafe : paidForDoor;
        if (!paid && inventory().payForInteraction(eEnergyOperationType::PAY_FOR_FIRST_CU_ENTER)) paid.set();
        return paid;
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_stickers" && once(deskSeen)) enable(cu("cr_take"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_stickers" || catcher != "cr_take") return;
        stickerTaken.set();
        updateSceneStaticState();
        disable("cr_cu_stickers", "cr_trash", "cr_folders", "cr_docs", cu("cr_take"));
        playSound("CU_CODE_TAKEN");
        receive("STICKER");
        act(cu("sticker"), "take").locked().then([this] { closeCU(); });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_open_razore") return;
        if (after("STICKER@USED")) disable("cr_sticker_consumer");
        if (after(Computer::safeOpened)) offerSafe();
        else if (!between("BB_12_12@END", "BB_12_02@END")) return;
        updateSceneStaticState();
        continueStory();
    }

    // --- Dialogs, texts, the comic and leaving

    // The Admiral won't have to ask again: that choice is skipped.
    void onDialogChoiceSelected(Name dialog, Name answer) override {
        if (dialog == "DLG_CH12_D08" && answer == "GIVE_GUN") profile().addNewSignificantForStoryChoiceVariant("S");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH12_D07") {
            admiralMoves("action_1");
            unlockScene("MG_CRACK_THE_SAFE");
            enable("cr_safe");
        }
        if (dialog == "DLG_CH12_D08" && after("GIVE_GUN@CHOICE")) {
            admiralMoves("action_3");
            playSound("ADMIRAL_HAND_OUT");
            enable("cr_handgun_consumer");
        }
    }

    void onAttentionPointerEnded() override {
        LC_Security::onAttentionPointerEnded();
        showStoryBBT("BB_12_28");
    }

    void onBlackBarStart(Name text) override {
        if (text == "BB_12_28") enable("cr_trash", "cr_folders", "cr_docs", "cr_cu_stickers");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_12_34") disable("cr_safe");
        if (text == "BB_12_12" || text == "BB_12_34") isRoomCUOpen() ? closeCU() : continueStory();
    }

    void onCSEnded(Name cutscene) override {
        LC_Security::onCSEnded(cutscene);
        if (cutscene != "CS_FREDDIE_LYING") return;
        disable("cr_cameras");
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        const bool isSettled = (after("DLG_CH12_D08@END") && after("KEEP_GUN@CHOICE")) || (after("DLG_CH12_D08_01@END") && after("GIVE_GUN@CHOICE"));
        if (isSettled && once(admiralGone)) sendAway("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH12_Security> ch12Security{"SECURITY", {"CH12"}};
