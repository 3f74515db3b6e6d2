// The only weapon left in the house is an old flintlock. Radoz decides who carries it.

#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Rooms/CH38/Takedown.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH38_Study : public LC_Study {
    static constexpr Flag everybodyPlaced{"LOGUC_INITED"}, everybodyGone{"CHARS_REMOVED"};

    // One who may be given the pistol.
    struct Bearer {
        const char *who, *catcher, *choice, *takes, *turns;
        Flag hasPistol;
    };
    static constexpr Bearer zivuz{"CHAR_ZIVUZ", "cr_zivuz", "ZIVUZ_TAKE@CHOICE", "action_2", "action_3", {"ZIVUZ_PISTOL"}},
        q{"CHAR_Q", "cr_q", "Q_TAKE@CHOICE", "action_2", "action_3", {"Q_PISTOL"}},
        zod{"CHAR_ZOD", "cr_zod", "ZOD_TAKE@CHOICE", "action_3", "action_4", {"ZOD_PISTOL"}};

    static const Bearer& companion() { return takedown::withQ() ? q : zod; }
    static bool hasArrived() { return after("CS_PISTOL_WITH_Q@END") || after("CS_PISTOL_WITH_ZOD@END"); }

    void onLCLogicOpened() override {
        if (hasArrived() && once(everybodyPlaced)) {
            placeHere({"CHAR_ADMIRAL", "CHAR_ZIVUZ"}, "State1");
            if (takedown::withQ() || takedown::withZod()) placeHere(companion().who);
            receive("FLINTLOCK_PISTOL");
        }
        updateCharIdleStates();
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (hasArrived() && before("FLINTLOCK_PISTOL@TAKEN")) return checkReceivedItems();
        if (between("Q_GUN@CHOICE", "DLG_CH38_D02A@END")) return runStoryDialog("DLG_CH38_D02A");
        if (between("ZOD_GUN@CHOICE", "DLG_CH38_D02B@END")) return runStoryDialog("DLG_CH38_D02B");
        if (zivuz.hasPistol && between("DLG_CH38_D02A@END", "DLG_CH38_D03A_R@END")) return runStoryDialog("DLG_CH38_D03A_R");
        if (q.hasPistol && before("DLG_CH38_D03A_Q@END")) return runStoryDialog("DLG_CH38_D03A_Q");
        if (zivuz.hasPistol && between("DLG_CH38_D02B@END", "DLG_CH38_D03B_R@END")) return runStoryDialog("DLG_CH38_D03B_R");
        if (zod.hasPistol && before("DLG_CH38_D03B_J@END")) return runStoryDialog("DLG_CH38_D03B_J");
    }

    // --- Characters

    void updateCharIdleStates() {
        if (everybodyGone) return;
        loop("CHAR_ADMIRAL", "idle_1");
        if (!takedown::afterDialog("D02")) {
            loop(zivuz.who, "idle_1");
            return loop(companion().who, "idle_0");
        }
        if (takedown::afterDialog("D03")) return;
        for (const Bearer* bearer : {&zivuz, &companion()})
            loop(bearer->who, {{bearer->hasPistol, "idle_3"}, {after(bearer->choice), "idle_2"}, {true, "idle_1"}});
    }

    void onQVCharSATouched(Name character, Name) override {
        const bool isWaiting = takedown::afterDialog("D02") && before("FLINTLOCK_PISTOL@USED");
        const std::string number = isWaiting ? firstOf({{after(zivuz.choice), "_02"}, {after(companion().choice), "_03"}})
                                             : firstOf({{takedown::afterDialog("D03"), "_04"}});
        if (!number.empty() && isOneOf(character, {"CHAR_ADMIRAL", zivuz.who, companion().who}))
            runIdleDialog("DLG_CH38_IDLE_" + character.substr(character.find('_') + 1) + number);
    }

    // --- Items, dialogs and leaving

    void onIBItemAdded(Name item) override {
        LC_Study::onIBItemAdded(item);
        if (item == "FLINTLOCK_PISTOL") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "FLINTLOCK_PISTOL") return;
        for (const Bearer* bearer : {&zivuz, &q, &zod}) {
            if (!isEnabled(bearer->catcher)) continue;
            bearer->hasPistol.set();
            disable(bearer->catcher);
            play(bearer->who, bearer->takes).thenLoop("idle_3");
            break;
        }
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (isOneOf(dialog, {"DLG_CH38_D02A", "DLG_CH38_D02B"}) && mark == "TO_RADOZ") play(companion().who, "action_0").thenLoop("idle_1");
        if (isOneOf(dialog, {"DLG_CH38_D03A_Q", "DLG_CH38_D03B_J"}) && mark == "TO_ZIVUZ") play(companion().who, companion().turns).thenLoop("idle_4");
        if (isOneOf(dialog, {"DLG_CH38_D03A_R", "DLG_CH38_D03B_R"}) && mark == "TO_RADOZ_2") play(zivuz.who, zivuz.turns).thenLoop("idle_4");
    }

    void onDialogCompleted(Name dialog) override {
        if (!isOneOf(dialog, {"DLG_CH38_D02A", "DLG_CH38_D02B"})) return;
        const Bearer& chosen = after(zivuz.choice) ? zivuz : companion();
        if (before(chosen.choice)) return;
        enable(chosen.catcher);
        play(chosen.who, "action_1").thenLoop("idle_2");
    }

    void onLeaveCurrentScene(Name) override {
        if (!takedown::afterDialog("D03") || !once(everybodyGone)) return;
        for (const char* character : {"CHAR_ADMIRAL", zivuz.who, q.who, zod.who}) removeCharFromCurrentScene(character);
    }
};

const SceneLogic<CH38_Study> ch38Study{"STUDY", {"CH38"}};
