// The Admiral lets Radoz search the collection of finds for the skull insignia.

#include "Classes/Locations/House/LC_CaveRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH17_CaveRoom : public LC_CaveRoom {
    static constexpr Flag admiralPlaced{"LOGIC_START"}, skullShown{"DLG_CH17_D11_END"}, wayOnTold{"BBT_SHOWM"};

    void onLCLogicOpened() override {
        if (after("DLG_CH17_D04@END") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        if (between("HO_CAVE_ROOM@TPL_3@COMPLETE", "SKULL_INSIGNIA@TAKEN")) loop("CHAR_ADMIRAL", "idle_2", 0);
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (admiralPlaced && before("DLG_CH17_D10@END")) return runStoryDialog("DLG_CH17_D10");
        if (after("SKULL_INSIGNIA@TAKEN") && once(skullShown))
            return runStoryDialog(
                firstOf({{after("TREE_INSIGNIA@USED"), "DLG_CH17_D11_03"}, {after("TREE_INSIGNIA@TAKEN"), "DLG_CH17_D11_01"}, {true, "DLG_CH17_D11_02"}}));
        if (after("DLG_CH17_D11_02@END") && once(wayOnTold))
            return showStoryBBT(firstOf({{after("FOREST_DOOR_OPENED"), "BB_17_22"}, {after("DLG_CH17_D05@END"), "BB_17_44"}, {true, "BB_17_11"}}));
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ADMIRAL") return;
        const bool hasSeenSkull = after("DLG_CH17_D11_01@END") || after("DLG_CH17_D11_02@END") || after("DLG_CH17_D11_03@END");
        chat({{hasSeenSkull, "DLG_CH17_IDLE_ADMIRAL_02"}, {after("DLG_CH17_D10@END"), "DLG_CH17_IDLE_ADMIRAL_01"}});
    }

    void admiralMoves(Name track, Name idle) {
        play("CHAR_ADMIRAL", track, 0).locked().then([this, idle] { loop("CHAR_ADMIRAL", idle, 0); });
    }

    void onIBItemAdded(Name item) override {
        LC_CaveRoom::onIBItemAdded(item);
        continueStory();
    }

    void onDialogStarts(Name dialog) override {
        if (dialog.starts_with("DLG_CH17_D11_")) admiralMoves("action_2", "idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH17_D10") {
            openErrand("HO_CAVE_ROOM", "cr_caveroom_ho");
            admiralMoves("action_1", "idle_2");
        }
        continueStory();
    }
};

const SceneLogic<CH17_CaveRoom> ch17CaveRoom{"CAVE_ROOM", {"CH17"}};
