/*
 * Plays the library's scenes: a talk, the slide puzzle, a comic and a second talk. The puzzle's
 * saved level decides which slide the room's screen shows, and the story marks decide whether the
 * screen is lit at all. The pose and the screen are both worked out afresh from saved state on
 * entry and again at the comic's last page.
 */
#include "Classes/Locations/House/LC_Library.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz tells of his past over old slides. The screen in the room shows the one that the puzzle has come to.
class CH28_Library : public LC_Library {
    static constexpr Flag zivuzPlaced{"CHARS_INIT"}, slidesOver{"MG_DISABLED"};
    static constexpr Saved<int> level{"MG_PHOTOSLIDES_CURRENT_LEVEL", 0, "GLOBAL"};

    struct Slide {
        const char *photo, *track;
    };
    // One for each level, and the last for the talk after the comic.
    static constexpr Slide slides[]{{"canvas3/photo_3", "action_3"},
                                    {"canvas3/photo_2_2", "action_2_2"},
                                    {"canvas3/photo_1_1", "action_1_1"},
                                    {"canvas3/photo_1", "action_1"},
                                    {"canvas3/photo_2", "action_2"}};
    // The highest level the puzzle can be on. The table has one more row, index 4, which is
    // reached through the comic's mark and not through a level.
    static constexpr int lastLevel = 3;

    void onLCLogicOpened() override {
        if (after("ZIVUZ@BLOCK_ID13@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (after("MG_PHOTO_SLIDES@END") && once(slidesOver)) closeErrand("MG_PHOTO_SLIDES", "cr_mg_photo_slides");
        updateCharsIdleStates();
        updatePhotoSlidesOnScene();
        continueStory();
    }

    void updateCharsIdleStates() {
        // After D10 the character is left in idle_3, where the ZIVUZ_TURN mark put it; going on
        // would set an earlier pose.
        if (!zivuzPlaced || after("DLG_CH28_D10@END")) return;
        setCharState("CHAR_ZIVUZ", "State1");
        loop("CHAR_ZIVUZ", after("CS_ZIVUZ_PAST@END") ? "idle_2" : "idle_1");
    }

    void updatePhotoSlidesOnScene() {
        // The screen stays lit from the puzzle's start, through the comic, until D10 ends.
        const bool isOver = after("DLG_CH28_D10@END"), isShowing = after("MG_PHOTO_SLIDES@START") && !isOver;
        setShown("canvas2", isOver);
        setShown("canvas3", !isOver);
        setShown("mg2_4/light", isShowing);
        for (const Slide& slide : slides) hide(slide.photo);
        if (!isShowing) return;

        // Stopped first so that a second call in the same visit starts the track afresh instead of
        // adding another.
        stop("mg2_4", "action");
        act("mg2_4", "action");
        // Any of the slide tracks may be running from the last call, so they are all stopped
        // without asking which.
        if (Node* screen = nodeOf("canvas3")) screen->stopAllActions();
        // The level comes from the save and indexes the table below. Outside 0 to 3 the slides
        // stay hidden.
        if (level < 0 || level > lastLevel) return;
        // Level 3 gives row 3 before the comic and row 4 after it; level 2 gives row 2 either way.
        const Slide& slide = slides[level == lastLevel && after("CS_ZIVUZ_PAST@END") ? lastLevel + 1 : level.get()];
        show(slide.photo);
        act("canvas3", slide.track);
    }

    void updateSceneDynamicState() override {
        if (between("ZIVUZ@BLOCK_ID13@END", "DLG_CH28_D09@END")) return runStoryDialog("DLG_CH28_D09");
        if (between("MG_PHOTO_SLIDES@END", "CS_ZIVUZ_PAST@END")) return runCutsceneOnArrival("CS_ZIVUZ_PAST");
        if (between("CS_ZIVUZ_PAST@END", "DLG_CH28_D10@END")) return runStoryDialog("DLG_CH28_D10");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") runIdleDialog(after("CS_ZIVUZ_PAST@END") ? "DLG_CH28_IDLE_ZIVUZ_02" : "DLG_CH28_IDLE_ZIVUZ_01");
    }

    // --- Dialogs, the comic and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH28_D10" && mark == "ZIVUZ_TURN") play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH28_D09") openErrand("MG_PHOTO_SLIDES", "cr_mg_photo_slides");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Library::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_ZIVUZ_PAST") return;
        // The room is brought up to date at the last page, and the story goes on later, in
        // onCSEnded().
        updateCharsIdleStates();
        updatePhotoSlidesOnScene();
    }

    void onCSEnded(Name cutscene) override {
        LC_Library::onCSEnded(cutscene);
        if (cutscene == "CS_ZIVUZ_PAST") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        // Left until the player goes, so the character doesn't vanish in view.
        if (after("DLG_CH28_D10@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH28_Library> ch28Library{"LIBRARY", {"CH28"}};
