#include "Classes/Locations/House/LC_LivingQuarters.h"
#include "Classes/Sessions/Scripts/Room.h"

// The book tells the Overseers' history, until Genie makes off with it.
class CH34_LivingQuarters : public LC_LivingQuarters {
    static constexpr Flag bookOpened{"LOGIC_INITED"}, zivuzGone{"LOGIC_ENDED"};

    void onLCLogicOpened() override {
        if (after("MG_OVERSEERS_BOOK_LOCK@END")) bookOpened.set();
        updateCharIdleStates();
        continueStory();
    }

    static void updateCharIdleStates() {
        if (between("CS_OVERSEER_HISTORY@END", "CS_SNEAKY_GENIE@END")) setCharState("CHAR_ZIVUZ", "State1");
        if (after("CS_SNEAKY_GENIE@END") && !zivuzGone) setCharState("CHAR_ZIVUZ", "State2");
    }

    void updateSceneDynamicState() override {
        if (bookOpened && before("CS_OVERSEER_HISTORY@END")) return runCutsceneOnArrival("CS_OVERSEER_HISTORY");
        if (between("CS_OVERSEER_HISTORY@END", "DLG_CH34_D01@END")) return runStoryDialog("DLG_CH34_D01");
        if (between("DLG_CH34_D01@END", "CS_SNEAKY_GENIE@END")) return runCutscene("CS_SNEAKY_GENIE");
        if (between("CS_SNEAKY_GENIE@END", "DLG_CH34_D02@END")) return runStoryDialog("DLG_CH34_D02");
    }

    void onQVCharSATouched(Name, Name) override {
        if (after("DLG_CH34_D02@END") && !zivuzGone) runIdleDialog("DLG_CH34_IDLE_ZIVUZ_01");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH34_D01") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_LivingQuarters::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_OVERSEER_HISTORY") placeHere("CHAR_ZIVUZ");
        updateCharIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_LivingQuarters::onCSEnded(cutscene);
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH34_D02@END") && once(zivuzGone)) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH34_LivingQuarters> ch34LivingQuarters{"LIVING_QUARTERS", {"CH34"}};
