// Freddie talks for a bottle of wine and a lost race, in either order. Then Zivuz's phone sends a message.

#include "Classes/Locations/House/LC_GameRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH8_GameRoom : public LC_GameRoom {
    static constexpr Flag freddiePlaced{"STATE_A_INITED"}, placedForWine{"STATE_C_INITED"}, placedAfterRace{"STATE_AFTER_MG_INITED"};

    static bool isWineFirst() { return after("EASY@CHOICE"); }
    static bool isRaceFirst() { return after("CHALLENGE@CHOICE"); }
    static bool isRaceWon() { return after("MG_FREDDIE_GAME@END"); }
    static bool hasTalked() { return after("DLG_CH8_D09@END") || after("DLG_CH8_D10@END"); }

    void onLCLogicOpened() override {
        reportOnce("GAME_ROOM_FIRST_ENTER");
        sideScenesDependencies();
        updateCharIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("DLG_CH8_D04@END") && once(freddiePlaced)) placeHere("CHAR_FREDDIE");
        if (after("SILVANER_WINE@TAKEN") && once(placedForWine)) placeHere("CHAR_FREDDIE");
        if (isRaceWon() && once(placedAfterRace)) {
            placeHere("CHAR_FREDDIE", isWineFirst() ? "State1" : "State2");
            disable("cr_video_mg");
        }
    }

    void updateCharIdleStates() {
        const auto isCutShort = [](Name dialog) { return between(dialog + "@START", dialog + "@END"); };
        if (isCutShort("DLG_CH8_D05") || isCutShort("DLG_CH8_D07")) return placeHere("CHAR_FREDDIE");
        if (between("DLG_CH8_D07@END", "SILVANER_WINE@USED")) return freddieRests("idle_3");
        if (between("BB_8_13@END", "SILVANER_WINE@TAKEN")) return placeHere("CHAR_FREDDIE");
        if (isCutShort("DLG_CH8_D09") || isCutShort("DLG_CH8_D10")) return placeHere("CHAR_FREDDIE", "State2");
        if (hasTalked()) return placeHere("CHAR_FREDDIE");
    }

    void updateSceneStaticState() {
        const bool waitsForRace = !isRaceWon() && after(isRaceFirst() ? "DLG_CH8_D05@END" : "DLG_CH8_D07@END");
        if (waitsForRace || (isRaceFirst() && between("DLG_CH8_D07@END", "DLG_CH8_D10@END"))) pauseVideogame();
        if (isRaceWon() && before(isRaceFirst() ? "DLG_CH8_D06@END" : "DLG_CH8_D09@END")) loop("anim_videogame", "win_screen");
    }

    void pauseVideogame() {
        if (auto* screen = nodeOf<BSpineAnimation>("anim_videogame")) screen->setAnimationPaused(true);
        show("pause", "pause_light", "pause_car_light_");
    }

    void updateSceneDynamicState() override {
        if (between("SILVANER_WINE@TAKEN", "DLG_CH8_D07@END")) return runStoryDialog("DLG_CH8_D07");
        if (isWineFirst() && before("DLG_CH8_D09@END")) return continueWineFirst();
        if (isRaceFirst() && before("DLG_CH8_D10@END")) return continueRaceFirst();
        if (hasTalked() && before("BB_8_05@END")) return showStoryBBT("BB_8_05");
        if (between("BB_8_05@END", "BB_8_28@END")) return announceMessage("BB_8_28");
        if (between("BB_8_28@END", "ZIVUZ@BLOCK_ID3@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID3");
    }

    void continueWineFirst() {
        if (before("BB_8_13@END")) return showStoryBBT("BB_8_13");
        if (between("SILVANER_WINE@USED", "DLG_CH8_D08@END")) return runStoryDialog("DLG_CH8_D08");
        if (between("DLG_CH8_D08@END", "BB_8_14@END")) return showStoryBBT("BB_8_14");
        if (isRaceWon()) return runStoryDialog("DLG_CH8_D09");
    }

    void continueRaceFirst() {
        if (before("BB_8_14@END")) return showStoryBBT("BB_8_14");
        if (isRaceWon() && before("DLG_CH8_D06@END")) return runStoryDialog("DLG_CH8_D06");
        if (between("DLG_CH8_D06@END", "BB_8_13@END")) return showStoryBBT("BB_8_13");
        if (after("SILVANER_WINE@USED")) return runStoryDialog("DLG_CH8_D10");
    }

    // --- Freddie

    void freddieRests(Name idle) {
        placeHere("CHAR_FREDDIE");
        play("CHAR_FREDDIE", idle);
    }

    void freddieMoves(Name state, Name track, const char* sound = nullptr) {
        placeHere("CHAR_FREDDIE", state);
        act("CHAR_FREDDIE", track);
        if (sound) playSound(sound);
    }

    void freddieLooksUp() {
        freddieMoves("State2", "turn_head");
        pauseVideogame();
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_FREDDIE") return;
        if (before("DLG_CH8_D05@END")) return runStoryDialog("DLG_CH8_D05");
        chat({{hasTalked(), "DLG_CH8_IDLE_FREDDIE_07"},
              {between("DLG_CH8_D07@END", "SILVANER_WINE@USED"), "DLG_CH8_IDLE_FREDDIE_10"},
              {between("DLG_CH8_D06@END", "SILVANER_WINE@TAKEN"), "DLG_CH8_IDLE_FREDDIE_08"},
              {(isRaceFirst() || after("SILVANER_WINE@USED")) && !isRaceWon(), "DLG_CH8_IDLE_FREDDIE_09"},
              {isWineFirst() && before("SILVANER_WINE@TAKEN"), "DLG_CH8_IDLE_FREDDIE_08"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "SILVANER_WINE") return;
        disable("cr_wine_consumer");
        freddieMoves("State2", "take", "FREDDIE_TAKES_WINE");
        continueStory();
    }

    // --- Dialogs, texts and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH8_D05") freddieLooksUp();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (mark != "CHANGE_POSE_FREDDIE") return;
        if (dialog == "DLG_CH8_D07") freddieLooksUp();
        if (dialog == "DLG_CH8_D09") freddieMoves("State5", "turn_head");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH8_D07") {
            freddieMoves("State4", "claim", "FREDDIE_HAND_OUT");
            return enable("cr_wine_consumer");
        }
        if (dialog == "DLG_CH8_D08") return showStoryBBT("BB_8_14");
        if (!isOneOf(dialog, {"DLG_CH8_D05", "DLG_CH8_D06", "DLG_CH8_D09", "DLG_CH8_D10"})) return;
        if (dialog == "DLG_CH8_D05" && !isWineFirst()) freddieMoves("State3", "point_on_screen", "FREDDIE_SHOWS_TO_SCREEN");
        else freddieRests("idle_2");
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_8_14") openErrand("MG_FREDDIE_GAME", "cr_video_mg");
        if (text == "BB_8_28") unlockMainGui();
        if (text == "BB_8_05" || text == "BB_8_28") continueStory();
    }

    void onConversationScreenOpened(Name contact) override {
        if (contact == "ZIVUZ" && after("ZIVUZ@BLOCK_ID3@START")) reportOnce("MESSAGE_BLOCK_ID3_OPENED");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene != "PARLOR" || before("ZIVUZ@BLOCK_ID3@END") || profile().getCurrentChapterID() != "CH8") return;
        mode = "CH9";
        enterChapter("CH9");
    }
};

const SceneLogic<CH8_GameRoom> ch8GameRoom{"GAME_ROOM", {"CH8"}};
