// The drawer with the guests' files has a lock whose cover snaps shut again. Its key is at the bottom of the bin.

#include "Classes/Hints/HintZoneComp.h"
#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Nodes/QVTutorialArrow.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH8_Security : public LC_Security {
    static constexpr Flag binOffered{"LOGIC_A1_INITED"}, drawerOpened{"CU_DRAWER_END"}, keyRemarkOffered{"CR_BBT_INITED"}, keyOffered{"CR_KEY_INITED"},
        keyInLock{"MASTER_KEY_ANIMATION_SHOWN"}, binSeen{"CU_TRASH_BIN_INITED"}, trashMoved{"TRASH_MOVED"}, splinterMoved{"SPLINTER_MOVED"};
    static constexpr const char* hints = "CH08_SECURITY_DRAWER_OPEN_CU";

    // What lies on top in the bin, and hides nothing.
    struct Litter {
        Flag moved;
        const char *catcher, *node, *text, *sound;
    };
    static constexpr Litter litter[]{
        {{"RED_NOTE_MOVED"}, "cr_red_note", "note_clipping/anim_note1", "BB_8_18", "CU_TRASHBIN_NOTEPAD_RIGHT_MOVE"},
        {{"BLUE_NOTE_MOVED"}, "cr_blue_note", "note_clipping/anim_note2", "BB_8_18", "CU_TRASHBIN_NOTEPAD_LEFT_MOVE"},
        {{"BOWL_MOVED"}, "cr_bowl", "chalice_clipping/anim_chalice", "BB_8_31", "CU_TRASHBIN_TROPHY_MOVE"},
    };

    bool isCoverOpen_ = false;

    void onLCLogicOpened() override {
        setCUStateFunc("cu_drawer", [this] { updateCUDrawer(); });
        setCUStateFunc("cu_trash_bin", [this] { updateCUTrashBin(); });
        if (after("DLG_CH8_D03@END") && once(binOffered)) enable("cr_cu_trash_bin");
        if (holds("MASTER_KEY")) enable("cr_consumer"); // the game may have stopped while the key was on its way to the bar
        updateSceneStaticState();
        if (isHere("CHAR_RAZORE")) razoreFumes();
        continueStory();
    }

    void updateSceneStaticState() {
        if (after("DLG_CH8_D03@END")) show("scattered_trash");
        setShown("lock_closure", !drawerOpened);
        setShown("lock_closure_open", drawerOpened);
        const bool glints = between("BB_8_21@END", "MASTER_KEY@TAKEN");
        setShown("glint", glints);
        stop("glint", "shine_forever");
        if (glints) act("glint", "shine_forever");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH8_D03@END", "BB_8_02@END")) return showStoryBBT("BB_8_02");
        if (between("CH8_CU_DRAWER_VIEWED", "BB_8_21@END")) return showStoryBBT("BB_8_21");
        if (between("MASTER_KEY@TAKEN", "BB_8_23@END")) return showStoryBBT("BB_8_23");
        if (drawerOpened && before("CS_RADOZ_VIP@END")) return runCutscene("CS_RADOZ_VIP");
        if (between("CS_RADOZ_VIP@END", "BB_8_03@END")) return showStoryBBT("BB_8_03");
    }

    // --- Razore, taps and the key

    void razoreFumes() {
        loop("CHAR_RAZORE", "idle");
        playSound("RAZORE_ANGRY");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node == "c_razore_s1" && track == "idle") replaySound("RAZORE_ANGRY");
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_cu_trash_bin") return;
        if (before("CH8_CU_DRAWER_VIEWED")) return showIdleBBT("BB_8_22");
        openCloseupFrom("cu_trash_bin");
    }

    void onIBItemAdded(Name item) override {
        LC_Security::onIBItemAdded(item);
        if (item != "MASTER_KEY") return;
        enable("cr_consumer");
        updateSceneStaticState();
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (useKey(item)) openCloseupFrom("cu_drawer");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (useKey(item)) putKeyInLock();
    }

    bool useKey(Name item) {
        if (item != "MASTER_KEY") return false;
        completeHint(hints, "PUT_KEY");
        disable("cr_consumer");
        return true;
    }

    // --- Both close-ups

    void onCloseupBeforeOpened(Name closeup) override {
        isCoverOpen_ = false;
        if (closeup == "cu_drawer" && after("MASTER_KEY@USED")) disable(cu("cr_consumer"), cu("cr_bbt"));
        if (closeup != "cu_trash_bin") return;
        reportOnce("CH8_CU_TRASH_BIN_VIEWED");
        for (const Litter& piece : litter) enableGestures(cu(piece.catcher));
        enableGestures(cu("cr_trash"));
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_drawer") return;
        enableGestures(cu("cr_cover"));
        if (reportOnce("CU_DRAWER_START") || (holds("MASTER_KEY") && once(keyRemarkOffered))) enable(cu("cr_bbt"));
        if (before("MASTER_KEY@USED")) return;
        keyInLock ? enableGestures(cu("cr_use_key")) : putKeyInLock();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_drawer") tapDrawer(catcher);
        if (closeup == "cu_trash_bin") rummage(catcher);
    }

    void onCloseupBeforeClosed(Name closeup) override {
        if (closeup == "cu_drawer" && drawerOpened && inventory().isEnoughEnergyForCutscene()) inventory().payForCutScene("CS_RADOZ_VIP");
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_drawer") return;
        isCoverOpen_ = false;
        if (drawerOpened || between("CH8_CU_DRAWER_VIEWED", "BB_8_21@END")) continueStory();
    }

    // --- The drawer

    static Thing part(Name name) { return cu("anim_clipper/" + name); }

    void updateCUDrawer() {
        loop(part("anim_keyhole"), "idle_1");
        loop(part("anim_key"), keyInLock ? "idle_2" : "idle_1");
    }

    void playDrawerSound(Name sound) {
        for (const char* each : {"CU_DRAWER_INSERT_KEY", "CU_DRAWER_LOCK_CLOSING", "CU_DRAWER_LOCK_OPENING", "CU_DRAWER_TURNING_KEY", "CU_DRAWER_USING_KEY"})
            stopSound(each);
        playSound(sound);
    }

    void tapDrawer(Name catcher) {
        if (catcher == "cr_bbt") remarkOnDrawer();
        if (catcher == "cr_use_key") isCoverOpen_ ? insertKey() : tryKeyOnCover();
        if (catcher != "cr_cover") return;
        if (!isCoverOpen_) return openCover();
        if (after("MASTER_KEY@USED")) return insertKey();
        if (before("MASTER_KEY@TAKEN")) showIdleBBT("BB_8_17");
    }

    void remarkOnDrawer() {
        if (after("MASTER_KEY@TAKEN")) return showIdleBBT("BB_8_27");
        if (!reportOnce("CH8_SCRT_CU_DRAWER_INITED")) return;
        enable(cu("cr_cover"));
        showIdleBBT("BB_8_32");
    }

    void openCover() {
        isCoverOpen_ = true;
        reportOnce("CH8_CU_DRAWER_VIEWED");
        stopArrow(cu("help_2"));
        act(cu("background"), "timer").then([this] { closeCover(); });
        playDrawerSound("CU_DRAWER_LOCK_OPENING");
        play(part("anim_cover"), "action_1").locked().then([this] { play(part("anim_cover"), "idle_2"); });
    }

    void closeCover() {
        isCoverOpen_ = false;
        if (drawerOpened || !nodeOf(part("anim_cover"))) return;
        playDrawerSound("CU_DRAWER_LOCK_CLOSING");
        play(part("anim_cover"), "action_2").locked().then([this] { play(part("anim_cover"), "idle_1"); });
    }

    void putKeyInLock() {
        keyOffered.set();
        keyInLock.set();
        disable(cu("cr_consumer"), cu("cr_bbt"));
        enable(cu("cr_cover"));
        setSwipeable(cu("cr_use_key"), true);
        playDrawerSound("CU_DRAWER_USING_KEY");
        play(part("anim_key"), "action_1").locked().then([this] { isCoverOpen_ ? insertKey() : loop(part("anim_key"), "idle_2"); });
    }

    void tryKeyOnCover() {
        playSound("CU_DRAWER_KEY_LOCK_HIT");
        play(part("anim_key"), "action_wrong").locked().thenLoop("idle_2").then([this] { showIdleBBT("BB_8_19"); });
    }

    void insertKey() {
        disable("cr_cu_drawer", cu("cr_cover"), cu("cr_use_key"));
        drawerOpened.set();
        updateSceneStaticState();
        stop(cu("background"), "timer");
        playDrawerSound("CU_DRAWER_INSERT_KEY");
        playSound("CU_DRAWER_TURNING_KEY");
        play(part("anim_keyhole"), "action_right");
        play(part("anim_key"), "action_right").locked().then([this] {
            completeHint(hints, "OPEN_DRAWER_LOGIC");
            closeCU(1);
        });
    }

    void generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) override {
        if (hint != "CH08_SECURITY_DRAWER_OPEN_CU_OPEN_DRAWER_LOGIC") return;
        const auto zone = HintZoneComp::create(isCoverOpen_ ? "hint_use_key" : "hint_lock");
        zone->setShowTail(isCoverOpen_);
        components.push_back(zone);
    }

    // --- The bin

    void updateCUTrashBin() {
        if (once(binSeen)) enable(cu("cr_blue_note"), cu("cr_red_note"), cu("cr_trash"), cu("cr_bowl"), cu("cr_bbt"));
        for (const Litter& piece : litter) loop(cu(piece.node), piece.moved ? "idle_2" : "idle_1");
        loop(cu("anim_trash_bin"), {{splinterMoved, "idle_3"}, {trashMoved, "idle_2"}, {true, "idle_1"}});
    }

    void rummage(Name catcher) {
        const auto move = [&](const Flag& moved, Name node, Name track, Name sound) {
            disable(cu(catcher));
            moved.set();
            playSound(sound);
            play(cu(node), track).locked().then([this] { updateCUTrashBin(); });
        };
        for (const Litter& piece : litter) {
            if (catcher != piece.catcher) continue;
            showIdleBBT(piece.text);
            move(piece.moved, piece.node, "action", piece.sound);
        }
        if (catcher == "cr_trash") {
            enable(cu("cr_splinter"));
            move(trashMoved, "anim_trash_bin", "action_1", "CU_TRASHBIN_MOVE_PAPER");
        }
        if (catcher == "cr_splinter") {
            enable(cu("cr_key"));
            showIdleBBT("BB_8_25");
            move(splinterMoved, "anim_trash_bin", "action_2", "CU_TRASHBIN_BROKEN_CUP");
        }
        if (catcher != "cr_key") return;
        disable(cu("cr_key"), "cr_cu_trash_bin");
        receive("MASTER_KEY");
        playSound("CU_TRASHBIN_TAKING_KEY");
        act(cu("key"), "key_take").locked().then([this] { closeCU(); });
    }

    // --- Texts and the comic

    void onBlackBarFinish(Name text) override {
        if (text == "BB_8_02") enable("cr_cu_drawer");
        if (text == "BB_8_21") updateSceneStaticState();
        if (text == "BB_8_23") continueStory();
        if (text != "BB_8_32" || after("CH8_CU_DRAWER_VIEWED")) return;
        if (auto* arrow = dynamic_cast<QVTutorialArrow*>(shown(cu("help_2")))) arrow->play();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Security::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_RADOZ_VIP") return;
        placeHere("CHAR_RAZORE");
        razoreFumes();
        lockScene("SECURITY");
    }

    void onCSEnded(Name cutscene) override {
        LC_Security::onCSEnded(cutscene);
        if (cutscene == "CS_RADOZ_VIP") continueStory();
    }
};

const SceneLogic<CH8_Security> ch8Security{"SECURITY", {"CH8"}};
