#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Rooms/MemoryScene.h"
#include "engine/core/Random.h"

// The last act begins with how Diruzo came by the gun. A drink with Bird, before and after, is her alibi.
class MEM_DIRUZO_ClubRoom : public MemoryScene<LC_ClubRoom> {
    static bool isOpeningSeen() { return after("CS_MEM_ADMIRAL_INVITE@END") || after("CS_MEM_SNEAKY_DIRUZO@END"); }
    static bool isOpeningCard(Name effect) { return isOneOf(effect, {"TT_MEM_M_06_A", "TT_MEM_M_06_B"}); }
    static std::string openingCard() { return after("CS_MEM_ADMIRAL_INVITE@END") ? "TT_MEM_M_06_A" : "TT_MEM_M_06_B"; }

    void setUpScene() override {
        if (!isAct(5)) return;
        sideScenesDependences();
        if (!isOpeningSeen()) runDiruzoCS();
    }

    void sideScenesDependences() {
        const char* state = after("TT_MEM_M_07_END") ? "State2" : "State1";
        if (!isHere("CHAR_BIRD")) placeHere("CHAR_BIRD", state);
        else if (!isHere("CHAR_BIRD", state)) setCharState("CHAR_BIRD", state);
    }

    // From the Admiral if the story has left the gun with him, else from Radoz's room.
    void runDiruzoCS() {
        runCSPlayer(firstOf({{after("CS_MEM_ADMIRAL_INVITE@START") || after("SECOND_GIVE_GUN@CHOICE") || after("GIVE_GUN@CHOICE"), "CS_MEM_ADMIRAL_INVITE"},
                             {after("CS_MEM_SNEAKY_DIRUZO@START") || after("SECOND_KEEP_GUN@CHOICE"), "CS_MEM_SNEAKY_DIRUZO"},
                             {true, engine::randomInt(0, 1) == 0 ? "CS_MEM_ADMIRAL_INVITE" : "CS_MEM_SNEAKY_DIRUZO"}}),
                    false, false);
    }

    void takeTheGun() {
        if (inventory().getItemCount("FLASHLIGHT") > 0) inventory().removeItem("FLASHLIGHT");
        if (after("HANDGUN_M@TAKEN")) return;
        inventory().addItem("HANDGUN_M", {});
        reportOnce("INVENTORY_BAR_UNLOCK");
    }

    void updateSceneDynamicState() override {
        if (!isAct(5) || !isOpeningSeen()) return;
        if (before("DIRUZO_ACT_5_CLUB_START")) {
            if (isTitleCardRunning()) return;
            // Its card was cut short.
            takeTheGun();
            reportOnce(openingCard() + "@END");
            report("DIRUZO_ACT_5_CLUB_START");
        }
        if (between("DLG_MEM5_D18@END", "CS_MEM_OOPS_I_SPILLED@END")) return spillTheWine();
        if (between("TT_MEM_M_07_END", "DLG_MEM5_D19@END")) return runStoryDialog("DLG_MEM5_D19");
    }

    void spillTheWine() {
        unlockScene("DINNING_HALL");
        addTransitionCS("DINNING_HALL", "MEM_DIRUZO_S", "CS_MEM_OOPS_I_SPILLED", OnTheWay::Mandatory);
        teleportToScene("DINNING_HALL", "MEM_DIRUZO_S");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD" && before("DLG_MEM5_D18@END")) runStoryDialog("DLG_MEM5_D18");
    }

    void onDialogSpeechMarkTriggered(Name, Name mark) override {
        if (mark == "ON_PLAYER") play("CHAR_BIRD", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM5_D18") continueStory();
        if (dialog == "DLG_MEM5_D19") finishAct();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        MemoryScene::onCSFinishShowLastPage(cutscene);
        if (isOneOf(cutscene, {"CS_MEM_ADMIRAL_INVITE", "CS_MEM_SNEAKY_DIRUZO"})) showTitleCard(openingCard());
    }

    void onTransitionEffectHideBegin(Name effect) override {
        MemoryScene::onTransitionEffectHideBegin(effect);
        if (isOpeningCard(effect)) takeTheGun();
        if (effect == "TT_MEM_M_07") continueStory();
    }

    void onTransitionEffectFinish(Name effect) override {
        MemoryScene::onTransitionEffectFinish(effect);
        if (!isOpeningCard(effect)) return;
        report("DIRUZO_ACT_5_CLUB_START");
        continueStory();
    }
};

const SceneLogic<MEM_DIRUZO_ClubRoom> memDiruzoClubRoom{"CLUB_ROOM", {"MEM_DIRUZO"}};
