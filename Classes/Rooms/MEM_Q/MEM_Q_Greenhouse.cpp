#include "Classes/Hints/HintComponentsExecutor.h"
#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/Island/LC_Greenhouse.h"
#include "Classes/Rooms/MemoryScene.h"
#include "Classes/Sessions/GameSession.h"

// Q gathers his tools and plants the seedlings. Zivuz comes to watch, and stays until the rain stops.
class MEM_Q_Greenhouse : public MemoryScene<LC_Greenhouse> {
    struct Tool {
        std::string item, node, catcher, trackPrefix, hintZone;
        ActFlag taken;
    };
    static inline const Tool tools[] = {
        {"SHOVEL", "shovel", "cr_cupboard", "shovel", "hint_shovel", "SHOVEL_TAKEN"},
        {"SOIL_BAG", "soil_bag", "cr_tables", "bag", "hint_bag", "SOIL_BAG_TAKEN"},
        {"TOOLSET_BELT", "toolset_belt", "cr_up_drawer", "tools", "hint_up_drawer", "TOOLSET_BELT_TAKEN"},
    };
    static constexpr const char* rainNodes[] = {"anim_rain_roof", "anim_rain_roof_2", "anim_rain_roof_3", "anim_rain_roof_4", "anim_rain_wind",
                                                "anim_rain_wind_2", "anim_rain_wind_3", "anim_rain_wind_4", "anim_rain_wind_5"};

    static bool isUsed(const Tool& tool) { return after(tool.item + "@USED"); }
    static bool areAllUsed() { return std::ranges::all_of(tools, isUsed); }
    static bool areAllFound() { return std::ranges::all_of(tools, &Tool::taken); }

    void setUpScene() override {
        sideScenesDependencies();
        updateSceneStaticState();
        loop("anim_tools", "idle_0");
        for (const Tool& tool : tools) {
            if (!tool.taken) enable(tool.catcher);
            if (isUsed(tool)) loop("anim_tools", tool.trackPrefix + "_idle_1");
            setShown(tool.node + "_2", isUsed(tool));
        }
        if (areAllFound() && before("BB_M_01_04@END")) showStoryBBT("BB_M_01_04");
        setEnabled("cr_wheelbarrow", areAllFound() && before("BB_M_01_31@END"));
        if (after("DLG_MEM1_D4@END")) hide("chair_1");
    }

    void sideScenesDependencies() {
        if (!isAct(2)) return;
        if (!between("BB_M_01_31@END", "DLG_MEM1_D6_0@END")) return removeCharFromCurrentScene("CHAR_ZIVUZ");
        placeHere("CHAR_ZIVUZ", after("TT_MEM_Q_GREENHOUSE") ? "State2" : "State1");
        loop("CHAR_ZIVUZ", between("TT_MEM_Q_GREENHOUSE", "DLG_MEM1_D5@END") ? "idle_2" : "idle_1");
    }

    void updateSceneStaticState() {
        for (const Tool& tool : tools) setShown(tool.node, !tool.taken);
    }

    void updateSceneDynamicState() override {
        if (!isAct(2)) return;
        if (before("BB_M_01_03@END")) return showStoryBBT("BB_M_01_03");
        if (areAllUsed() && before("BB_M_01_31@END")) return showStoryBBT("BB_M_01_31");
        if (isHere("CHAR_ZIVUZ") && before("DLG_MEM1_D4@END")) return runStoryDialog("DLG_MEM1_D4");
        if (between("TT_MEM_Q_GREENHOUSE", "DLG_MEM1_D5@END")) return runStoryDialog("DLG_MEM1_D5");
        if (between("DLG_MEM1_D5@END", "BB_M_01_05@END")) return showStoryBBT("BB_M_01_05");
        if (between("BB_M_01_05@END", "DLG_MEM1_D6_0@END")) return runStoryDialog("DLG_MEM1_D6_0");
    }

    // --- The tools

    void onCatcherClickUp(Name catcher) override {
        const auto tool = std::ranges::find(tools, catcher, &Tool::catcher);
        if (tool == std::end(tools) || !once(tool->taken)) return;
        receive(tool->item);
        disable(catcher);
        act(tool->node, "anim").hudLocked().then([this] {
            updateSceneStaticState();
            checkReceivedItems();
        });
    }

    void onItemReceivedWndClosed() override {
        if (!areAllFound()) return;
        showStoryBBT("BB_M_01_04");
        enable("cr_wheelbarrow");
    }

    void onInvItemConsumed(Name item) override {
        const auto tool = std::ranges::find(tools, item, &Tool::item);
        if (tool == std::end(tools)) return continueStory();
        play("anim_tools", tool->trackPrefix + "_action").hudLocked().thenLoop(tool->trackPrefix + "_idle_1").then([this, tool] {
            show(tool->node + "_2");
            if (!areAllUsed()) return continueStory();
            lockMainGui();
            showStoryBBT("BB_M_01_31");
        });
    }

    void generateHintComponents(Name hint, HintComponents& components) override {
        const auto missing = std::ranges::find_if_not(tools, &Tool::taken);
        if (hint != "MEM1_ACT2_GREENHOUSE_FIND_ITEMS" || missing == std::end(tools)) return;
        const auto zone = zoneHint(*getContainer(), missing->hintZone);
        zone->setScreenTouchesLockedWhileHint(true);
        components.push_back(zone);
    }

    // --- Zivuz comes in, and sits down

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_01_05") continueStory();
        if (text != "BB_M_01_31") return;
        unlockMainGui();
        disable("cr_wheelbarrow");
        runCurtain("GREENHOUSE_ZIVUZ");
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeInFinish(curtain);
        if (curtain != "GREENHOUSE_ZIVUZ") return;
        report("FADE_MEM_Q_GREENHOUSE");
        placeHere("CHAR_ZIVUZ");
        loop("CHAR_ZIVUZ", "idle_1");
        getSession()->applyCurrentSceneModeSPAlignment();
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeOutFinish(curtain);
        if (curtain == "GREENHOUSE_ZIVUZ") continueStory();
    }

    void setZivuzOnChair() {
        hide("chair_1");
        setCharState("CHAR_ZIVUZ", "State2");
        getSession()->applyCurrentSceneModeSPAlignment();
        loop("CHAR_ZIVUZ", "idle_2");
    }

    void onTransitionEffectFinish(Name effect) override {
        MemoryScene::onTransitionEffectFinish(effect);
        if (effect == "TT_MEM_Q_01") continueStory();
    }

    // --- Dialogs

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        const bool isWatching = isOneOf(dialog, {"DLG_MEM1_D4", "DLG_MEM1_D6_0"});
        if (isWatching && mark == "UP") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if ((isWatching && mark == "DOWN") || (dialog == "DLG_MEM1_D5" && mark == "ON_Q")) play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
        if (dialog == "DLG_MEM1_D6_0" && mark == "RAIN") stopRain();
    }

    void stopRain() {
        for (const char* name : rainNodes) {
            auto* rain = nodeOf<BSpineAnimation>(name);
            if (!rain) continue;
            rain->setTimeScale(0.3f);
            rain->setOpacity(150);
        }
        act("anim_rain_all", "action").then([this] { hide("anim_rain_all", "anim_rain_wind_5"); });
        stopAmbient();
        playSound("GREENHOUSE_RAIN_TO_DAY");
        playAmbient("GREENHOUSE_DAY_MEM");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM1_D4") {
            report("TT_MEM_Q_GREENHOUSE");
            showTitleCard("TT_MEM_Q_01");
            runAfter(0.5f, [this] { setZivuzOnChair(); });
        }
        if (dialog == "DLG_MEM1_D5") continueStory();
        if (dialog == "DLG_MEM1_D6_0") finishAct();
    }
};

const SceneLogic<MEM_Q_Greenhouse> memQGreenhouse{"GREENHOUSE", {"MEM_Q"}};
