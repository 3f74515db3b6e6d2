// The flower goes into the synthesizer, and the antidote comes out.

#include "Classes/Locations/House/LC_Workshop.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH11_Workshop : public LC_Workshop {
    static constexpr Flag flowerAwaited{"MIRACULUS_ENABLED"}, synthesizerDone{"MG_SYNTHESIZER_DISABLED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH11_D10@END") && once(flowerAwaited)) enable("cr_miraculus_bbt", "cr_miraculus_consumer");
        else if (after("MG_SYNTHESIZER@END") && once(synthesizerDone)) disable("cr_mg_synthesizer");
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("miraculus", after("MIRACULUS@USED"));
        if (after("MG_SYNTHESIZER@START")) hide("compartment_opened");
        if (after("MG_SYNTHESIZER@END")) {
            hide("compartment_closed_on");
            show("compartment_closed_off");
        }
        const bool isAtWork = between("MG_SYNTHESIZER@START", "MG_SYNTHESIZER@END");
        setShown("buttons", !isAtWork);
        setShown("mg", !isAtWork);
        setShown("synthesizer", isAtWork);
        for (const char* arrow : {"arrow_progress", "arrow_left", "arrow_right"}) {
            setShown(arrow, isAtWork);
            if (isAtWork) act(arrow, "action");
        }
    }

    void updateSceneDynamicState() override {
        if (between("NECTAR_ANTIDOTE@TAKEN", "BB_11_10@END")) showStoryBBT("BB_11_10");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "MIRACULUS") return;
        openErrand("MG_SYNTHESIZER", "cr_mg_synthesizer");
        disable("cr_miraculus_bbt", "cr_miraculus_consumer");
        updateSceneStaticState();
        teleportToScene("MG_SYNTHESIZER");
    }

    void onIBItemAdded(Name item) override {
        LC_Workshop::onIBItemAdded(item);
        if (item == "NECTAR_ANTIDOTE") continueStory();
    }
};

const SceneLogic<CH11_Workshop> ch11Workshop{"WORKSHOP", {"CH11"}};
