#include "Classes/Locations/House/LC_EntranceHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// The vault has a musical lock, and its key is the tune that Lucas wrote.
class CH30_EntranceHall : public LC_EntranceHall {
    static constexpr Flag zivuzPlaced{"CHARS_INIT"};

    void onLCLogicOpened() override {
        if (after("DLG_CH29_D22@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (after("MG_MUSICAL_VAULT@END") && profile().isSceneUnlock("MG_MUSICAL_VAULT")) closeErrand("MG_MUSICAL_VAULT", "cr_mg_musical_vault");
        if (between("DLG_CH29_D22@END", "MG_MUSICAL_VAULT@END")) setCharState("CHAR_ZIVUZ", "State1");
        if (between("MG_MUSICAL_VAULT@END", "DLG_CH30_D03@END")) setCharState("CHAR_ZIVUZ", "State2");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH29_D22@END", "CS_THE_VAULT@END")) return runCSPlayer("CS_THE_VAULT", false);
        if (between("CS_THE_VAULT@END", "DLG_CH30_D02@END")) return runStoryDialog("DLG_CH30_D02");
        if (between("MG_MUSICAL_VAULT@END", "DLG_CH30_D03@END")) return runStoryDialog("DLG_CH30_D03");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") chat({{after("DLG_CH30_D03@END"), "DLG_CH30_IDLE_ZIVUZ_03"}, {after("DLG_CH30_D02@END"), "DLG_CH30_IDLE_ZIVUZ_02"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "PIANO_NOTES") return;
        disable("cr_piano_notes_consumer", "cr_lock_bbt");
        openErrand("MG_MUSICAL_VAULT", "cr_mg_musical_vault");
        if (inventory().payForMiniGame("MG_MUSICAL_VAULT")) teleportToScene("MG_MUSICAL_VAULT");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH30_D02") enable("cr_piano_notes_consumer", "cr_lock_bbt");
        if (dialog != "DLG_CH30_D03") return;
        openErrand("VAULT", "cr_vault");
        act("room_right", "first_open");
    }

    void onCSEnded(Name cutscene) override {
        LC_EntranceHall::onCSEnded(cutscene);
        if (cutscene == "CS_THE_VAULT") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("BB_30_02@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
        if (after("DLG_CH30_D03@END")) reportOnce("CH30_VAULT_DOOR_OPEN");
    }
};

const SceneLogic<CH30_EntranceHall> ch30EntranceHall{"ENTRANCE_HALL", {"CH30"}};
