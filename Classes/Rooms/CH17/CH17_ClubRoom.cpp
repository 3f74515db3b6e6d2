// Bird recognises the shapes on the tunnel's door.

#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH17_ClubRoom : public LC_ClubRoom {
    static constexpr Flag birdPlaced{"LOGIC_START"}, zodPlaced{"ZOD_INITED"};

    bool isBirdAsked_ = false; // until the next story step

    void onLCLogicOpened() override {
        sideScenesDependences();
        loop("CHAR_BIRD", between("DLG_CH17_D02@START", "DLG_CH17_D03@END") ? "idle_2" : "idle_1");
        loop("CHAR_ZOD", "idle");
        continueStory();
    }

    void sideScenesDependences() {
        if (after("DLG_CH17_D12@END") && once(birdPlaced)) {
            report("CH17_FOUND_BIRD");
            return placeHere("CHAR_BIRD");
        }
        if (after("DLG_CH17_D05@END") && once(zodPlaced)) return placeHere({"CHAR_BIRD", "CHAR_ZOD"});
    }

    void updateSceneDynamicState() override {
        if (std::exchange(isBirdAsked_, false) && before("DLG_CH17_D02@END")) return runStoryDialog("DLG_CH17_D02");
        if (between("DLG_CH17_D02@END", "CS_SHAPE_RECOGNITION@END")) return runCutscene("CS_SHAPE_RECOGNITION");
        if (between("CS_SHAPE_RECOGNITION@END", "DLG_CH17_D03@END")) return runStoryDialog("DLG_CH17_D03");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZOD") return runIdleDialog("DLG_CH17_IDLE_ZOD_03");
        if (character != "CHAR_BIRD") return;
        if (after("DLG_CH17_D02@END")) return runIdleDialog("DLG_CH17_IDLE_BIRD_01");
        isBirdAsked_ = true;
        play("CHAR_BIRD", "action_1").thenLoop("idle_2");
        continueStory();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH17_D03") play("CHAR_BIRD", "action_2").thenLoop("idle_1");
        continueStory();
    }

    void onCSEnded(Name cutscene) override {
        LC_ClubRoom::onCSEnded(cutscene);
        continueStory();
    }
};

const SceneLogic<CH17_ClubRoom> ch17ClubRoom{"CLUB_ROOM", {"CH17"}};
