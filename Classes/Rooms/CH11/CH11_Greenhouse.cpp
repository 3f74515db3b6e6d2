// Q is gone, and has left his tool belt behind. Radoz opens it only when she needs his mallet.

#include "Classes/Locations/Island/LC_Greenhouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH11_Greenhouse : public LC_Greenhouse {
    static constexpr Flag malletWanted{"SECOND_STATE_INITED"}, beltSeen{"CU_TOOLSET_BELT_STATE_1_INITED"}, mayOpenBelt{"CU_TOOLSET_BELT_STATE_2_INITED"};
    static constexpr const char* hints = "CH11_GREENHOUSE_MALLET";
    static constexpr Deed takingMallet{"HAMMER_TAKING_IN_CU", "HAMMER_TAKEN_IN_CU", hints, {"TAKE_MALLET", "OPEN_CU_TOOLSET"}};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_toolset_belt", [this] { updateCUToolsetBeltState(); });
        if (after("BB_11_16@END") && once(malletWanted)) enable("cr_cu_toolset_belt");
        repair(takingMallet);
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        if (!malletWanted) return;
        setShown("tool_belt", before("TOOLSET_BELT_OPEN"));
        setShown("tool_belt_1", after("TOOLSET_BELT_OPEN"));
    }

    void updateSceneDynamicState() override {
        if (between("BB_11_02@END", "BB_11_03@END")) return showStoryBBT("BB_11_03");
        if (between("BB_11_34@START", "BB_11_34@END")) return showStoryBBT("BB_11_34");
        if (between("BB_11_34@END", "BB_11_05@END")) return showStoryBBT("BB_11_05");
        if (between("MALLET@TAKEN", "BB_11_11@END")) return showStoryBBT("BB_11_11");
    }

    void onIBItemAdded(Name item) override {
        LC_Greenhouse::onIBItemAdded(item);
        if (item == "MALLET") continueStory();
    }

    // --- The belt

    static Thing belt() { return cu("anim_clipper/anim_belt"); }

    void updateCUToolsetBeltState() { loop(belt(), {{takingMallet.finished, "idle_3"}, {after("TOOLSET_BELT_OPEN"), "idle_2"}, {true, "idle_1"}}); }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_toolset_belt") return;
        if (once(after("BB_11_16@END") ? mayOpenBelt : beltSeen)) {
            enable(cu("cr_belt"));
            disable(cu("cr_all"));
        }
        enableGestures(cu("cr_belt"));
        enableGestures(cu("cr_hammer"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_toolset_belt") return;
        if (catcher == "cr_hammer") return pickHummer();
        if (catcher != "cr_belt") return;
        disable(cu("cr_belt"));
        if (mayOpenBelt) return openToolsetBelt();
        enable(cu("cr_all"));
        showStoryBBT("BB_11_34");
    }

    void openToolsetBelt() {
        enable(cu("cr_hammer"));
        report("TOOLSET_BELT_OPEN");
        completeHint(hints, "OPEN_TOOLSET");
        updateSceneStaticState();
        playSound("CU_TOOLS_OPEN");
        play(belt(), "action_1").locked().then([this] { updateCUToolsetBeltState(); });
    }

    void pickHummer() {
        begin(takingMallet);
        disable("cr_cu_toolset_belt", cu("cr_hammer"));
        receive("MALLET");
        playSound("CU_MALLET_TAKEN");
        play(belt(), "action_2").locked().then([this] {
            finish(takingMallet);
            updateCUToolsetBeltState();
            closeCU(1);
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_toolset_belt" && between("BB_11_34@END", "BB_11_05@START")) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_11_34") isRoomCUOpen() ? closeCU() : continueStory();
        if (text != "BB_11_04") return;
        enable("cr_cu_toolset_belt");
        lockTouches(); // while the view draws back from the belt
        unlockTouches(1.3f);
    }
};

const SceneLogic<CH11_Greenhouse> ch11Greenhouse{"GREENHOUSE", {"CH11"}};
