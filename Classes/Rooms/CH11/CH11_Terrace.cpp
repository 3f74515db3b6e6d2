// The only umbrella in the stand has two bent ribs.

#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH11_Terrace : public LC_Terrace {
    enum class Umbrella { InStand, PulledOut, HalfMended, Mended };
    static constexpr Saved<Umbrella> umbrella{"UMBRELLA_STATE"};
    static constexpr Flag standOffered{"STATE_A_INITED"}, standSeen{"CU_UMBRELLA_STAND_INITED"};

    // Before the location looks for the yacht.
    void onLocationOpened() override {
        reportOnce("TERRACE_BOAT_SINK");
        LC_Terrace::onLocationOpened();
    }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_umbrella_stand", [this] { updateCUUmbrellaStandState(); });
        if (after("DLG_CH11_D05@END") && once(standOffered)) enable("cr_cu_umbrella_stand");
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() { setShown("umbrella_new", before("UMBRELLA@TAKEN") && !isLastReceived("UMBRELLA")); }

    void updateSceneDynamicState() override {
        if (between("UMBRELLA@TAKEN", "BB_11_08@END")) showStoryBBT("BB_11_08");
    }

    void onIBItemAdded(Name item) override {
        LC_Terrace::onIBItemAdded(item);
        if (item == "UMBRELLA") continueStory();
    }

    // --- The stand

    static Thing stand() { return cu("anim_clipper/anim_mbrella_stand"); }

    void updateCUUmbrellaStandState() { loop(stand(), "idle_" + std::to_string(static_cast<int>(umbrella.get()) + 1)); }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_umbrella_stand") return;
        if (once(standSeen)) enable(cu("cr_take"));
        for (const char* catcher : {"cr_take", "cr_needle_1", "cr_needle_2"}) enableGestures(cu(catcher));
    }

    // The umbrella itself stands for whatever is next.
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_umbrella_stand") return;
        if (catcher == "cr_take") {
            enable(cu("cr_umbrella"));
            return advance(Umbrella::PulledOut, "cr_take", "cr_needle_1", "CU_UMBRELLA_OUT");
        }
        if (umbrella == Umbrella::PulledOut && isOneOf(catcher, {"cr_needle_1", "cr_umbrella"}))
            return advance(Umbrella::HalfMended, "cr_needle_1", "cr_needle_2", "CU_UMBRELLA_FIX1");
        if (umbrella == Umbrella::HalfMended && isOneOf(catcher, {"cr_needle_2", "cr_umbrella"}))
            return advance(Umbrella::Mended, "cr_needle_2", "cr_take_aligned", "CU_UMBRELLA_FIX2");
        if (isOneOf(catcher, {"cr_take_aligned", "cr_umbrella"})) takeUmbrella();
    }

    void advance(Umbrella state, Name doneCatcher, Name nextCatcher, Name sound) {
        disable(cu(doneCatcher));
        enable(cu(nextCatcher));
        umbrella.set(state);
        playSound(sound);
        play(stand(), "action_" + std::to_string(static_cast<int>(state))).locked().then([this] { updateCUUmbrellaStandState(); });
    }

    void takeUmbrella() {
        disable(cu("cr_take_aligned"), cu("cr_umbrella"), "cr_cu_umbrella_stand");
        receive("UMBRELLA");
        playSound("CU_UMBRELLA_CLOSE");
        play(stand(), "action_4").locked().then([this] {
            updateSceneStaticState();
            closeCU();
        });
    }
};

const SceneLogic<CH11_Terrace> ch11Terrace{"TERRACE", {"CH11"}};
