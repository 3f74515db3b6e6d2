#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Rooms/MemoryScene.h"

// Zivuz broods beside the metronome, and won't say what has upset him.
class MEM_Razore_Parlor : public MemoryScene<LC_Parlor> {
    static constexpr ActFlag zivuzTouched{"ZIVUZ_TOUCHED"};
    static constexpr const char *scroll = "MEM_Razore_Parlor_Scroll", *metronomePath = "table/anim_metronom";

    bool metronomeStopRequested = false; // it stops at the end of its swing

    void setUpScene() override {
        if (after("DLG_MEM3_D1@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
        else placeHere("CHAR_ZIVUZ");
        loop("CHAR_ZIVUZ", "idle_1");
        initMetronomState();
    }

    void updateSceneDynamicState() override {
        if (before("BB_M_03_30@END")) showStoryBBT("BB_M_03_30");
    }

    // --- Zivuz

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        if (after("DLG_MEM3_D1@END")) return runIdleDialog("DLG_MEM3_IDLE_ZIVUZ_1");
        zivuzTouched.set();
        runSceneCustomScroll(-0.6f, scroll);
    }

    void onSceneCustomScrollFinished(Name point) override {
        if (point == scroll) runStoryDialog("DLG_MEM3_D1");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_MEM3_D1" && mark == "TURN") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_Parlor::onSpineAnimTrackComplete(node, track);
        if (node == "c_zivuz_s1" && track == "action_2") loop("CHAR_ZIVUZ", "idle_1");
    }

    // --- A metronome of its own, which earns no achievement

    BSpineAnimation* metronome() const { return nodeOf<BSpineAnimation>(metronomePath); }

    void initMetronomState() {
        show(metronomePath);
        loop(metronomePath, "idle");
        enable("cr_metronom");
        playSound("PARLOR_METRONOM");
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_metronom" || !metronome()) return;
        metronomeStopRequested = !metronome()->isAnimationPaused();
        if (metronomeStopRequested) return;
        metronome()->setAnimationPaused(false);
        playSound("PARLOR_METRONOM");
    }

    void onSpineAnimTrackEvent(Name node, Name, Name event) override {
        if (node != "anim_metronom" || !isOneOf(event, {"left_to_right", "right_to_left"}) || !std::exchange(metronomeStopRequested, false)) return;
        if (metronome()) metronome()->setAnimationPaused(true);
        stopSound("PARLOR_METRONOM");
    }
};

const SceneLogic<MEM_Razore_Parlor> memRazoreParlor{"PARLOR", {"MEM_RAZORE"}};
