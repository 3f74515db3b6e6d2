// Q's pry bar lies at the bottom of the toolbox, under four other tools.

#include "Classes/Locations/Island/LC_Greenhouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_Greenhouse : public LC_Greenhouse {
    struct Tool {
        Flag moved;
        const char* sound;
    };
    // From the top down.
    static constexpr Tool tools[]{
        {{"HAMMER_MOVED"}, "CU_TOOL_HAMMER_MOVE"},
        {{"CUTTERS_MOVED"}, "CU_TOOL_BOLTCUTTER_MOVE"},
        {{"PLIERS_MOVED"}, "CU_TOOL_PLIERS_MOVE"},
        {{"WRENCH_MOVED"}, "CU_TOOL_WRENCH_MOVE"},
    };
    static constexpr Flag toolboxOffered{"CU_WOODEN_TOOLBOX_INITED"}, toolboxSeen{"CR_TAP_INITED"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_wooden_toolbox", [this] { updateCUWoodenToolbox(); });
        if (after("PRY_BAR@CHOICE") && once(toolboxOffered)) enable("cr_cu_wooden_toolbox");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("PRY_BAR@TAKEN", "BB_6_06@END")) return showStoryBBT("BB_6_06");
    }

    void onIBItemAdded(Name item) override {
        LC_Greenhouse::onIBItemAdded(item);
        if (item == "PRY_BAR") continueStory();
    }

    // --- The toolbox

    static size_t toolsMoved() {
        return std::ranges::count_if(tools, [](const Tool& tool) -> bool { return tool.moved; });
    }

    void updateCUWoodenToolbox() { loop(cu("clipper/anim_hammer"), "idle_" + std::to_string(toolsMoved() + 1)); }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_wooden_toolbox" && once(toolboxSeen)) enable(cu("cr_tap"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_wooden_toolbox") return;
        if (catcher == "cr_tap") before("BB_6_23@START") ? showStoryBBT("BB_6_23") : moveNextTool();
        if (catcher == "cr_mount") takeMount();
    }

    void moveNextTool() {
        const size_t next = toolsMoved();
        if (next == std::size(tools)) return;
        tools[next].moved.set();
        if (next + 1 == std::size(tools)) {
            disable(cu("cr_tap"));
            enable(cu("cr_mount"));
        }
        playSound(tools[next].sound);
        play(cu("clipper/anim_hammer"), "action_" + std::to_string(next + 1)).locked().then([this] { updateCUWoodenToolbox(); });
    }

    void takeMount() {
        receive("PRY_BAR");
        disable(cu("cr_mount"), "cr_cu_wooden_toolbox");
        playSound("CU_TOOL_PRYBAR_FOUND");
        act(cu("mount"), "take").locked().then([this] { closeCU(0.3f); });
    }
};

const SceneLogic<CH6_Greenhouse> ch6Greenhouse{"GREENHOUSE", {"CH6"}};
