// A locked case is found and, with a crowbar from the overlook, forced. It holds a rifle, and under that half an emblem.

#include "Classes/Locations/Island/LC_Lighthouse.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH24_Lighthouse : public LC_Lighthouse {
    enum class Case { Closed, Forced, Opened };
    enum class Emblem { Absent = 0, Lying = 1, Taken = 3 };
    static constexpr Saved<Case> caseState{"CASE_STATE"};
    static constexpr Saved<Emblem> emblemState{"EMBLEM_STATE"};
    static constexpr Flag firstVisit{"LOGIC_START_A"}, secondVisit{"LOGIC_START_B"}, zivuzAtOverlook{"ZIVUZ_MOVED_VOID_A"},
        zivuzGone{"ZIVUZ_MOVED_VOID_B"}, admiralGone{"ADMIRAL_MOVED_VOID"};
    static constexpr const char *zivuz = "CHAR_ZIVUZ", *admiral = "CHAR_ADMIRAL";
    static constexpr const char *caseFront = "anim_clipper/anim_case", *caseBack = "anim_clipper/anim_case_2";

    static bool isRifleGone() { return after("CS_BYE_BYE_SNIPER_A@END") || after("CS_BYE_BYE_SNIPER_B@END"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_locked_case", [this] { updateCULockedCase(); });
        setCUStateFunc("cu_eye_emblem", [this] { updateCUEyeEmblem(); });
        if (after("DLG_CH24_04@END") && once(firstVisit)) placeHere({zivuz, admiral});
        else if (after("DLG_CH24_10@END") && once(secondVisit)) placeHere({zivuz, admiral}, "State2");
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("locked_case", after("LOCKED_CASE@USED") && caseState != Case::Opened);
        setShown("opened_case", caseState == Case::Opened && emblemState == Emblem::Absent);
        setShown("emblem", emblemState == Emblem::Lying);
    }

    void updateCharIdleStates() {
        if (!firstVisit || admiralGone) return;
        if (isRifleGone() && once(zivuzGone)) removeCharFromCurrentScene(zivuz);
        if (after("DLG_CH24_15@END")) return pose(admiral, "State4", "idle_1");
        if (isRifleGone()) return pose(admiral, "State3", firstOf({{after("EYE_EMBLEM@USED"), "idle_3"}, {after("DLG_CH24_14@END"), "idle_2"}, {true, "idle_1"}}));
        const char* state = secondVisit ? "State2" : "State1";
        const bool isAdmiralBusy = between("DLG_CH24_05@END", "DLG_CH24_06@END") || between("LOCKED_CASE@USED", "DLG_CH24_07@END");
        if (secondVisit || !zivuzAtOverlook) pose(zivuz, state, "idle_1");
        pose(admiral, state, isAdmiralBusy ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (firstVisit && before("DLG_CH24_05@END")) return runStoryDialog("DLG_CH24_05");
        if (between("LOCKED_CASE@TAKEN", "DLG_CH24_06@END")) return runStoryDialog("DLG_CH24_06");
        if (between("LOCKED_CASE@USED", "DLG_CH24_07@END")) return runStoryDialog("DLG_CH24_07");
        if (secondVisit && before("DLG_CH24_11@END")) return runStoryDialog("DLG_CH24_11");
        if (between("CAMERA@LOCKED_CASE@END", "DLG_CH24_12@END")) return runStoryDialog("DLG_CH24_12");
        if (after("DLG_CH24_12@END") && !isRifleGone()) return disposeOfRifle();
        if (isRifleGone() && before("DLG_CH24_13@END")) return runStoryDialog("DLG_CH24_13");
        if (between("EYE_EMBLEM@TAKEN", "DLG_CH24_14@END")) return runStoryDialog("DLG_CH24_14");
        if (between("EYE_EMBLEM@USED", "DLG_CH24_15@END")) return runStoryDialog("DLG_CH24_15");
    }

    void disposeOfRifle() {
        if (after("THROW@CHOICE")) return runCutscene("CS_BYE_BYE_SNIPER_A");
        if (after("KEEP@CHOICE")) return runCutscene("CS_BYE_BYE_SNIPER_B");
    }

    // --- Characters. An avatar may have a twin, drawn as it looks out of the beam, which moves with it.

    Node* shownTwinOf(Name character) {
        const Node* avatar = nodeOf(character);
        return avatar ? shown(avatar->getName() + "/" + avatar->getName() + "_n") : nullptr;
    }

    void rest(Name character, Name idle) {
        loop(shownTwinOf(character), idle);
        loop(character, idle);
    }

    void pose(Name character, Name state, Name idle) {
        setCharState(character, state);
        rest(character, idle);
    }

    Playing playCharAnim(Name character, Name track) {
        play(shownTwinOf(character), track);
        return play(character, track);
    }

    void admiralMoves(Name track, Name idle) {
        playCharAnim(admiral, track).then([this, idle] { rest(admiral, idle); });
    }

    void onQVCharSATouched(Name character, Name) override {
        const bool searching = between("DLG_CH24_05@END", "LOCKED_CASE@TAKEN"), carrying = between("DLG_CH24_06@END", "DLG_CH24_07@END"),
                   forcing = after("DLG_CH24_11@END") && caseState != Case::Opened;
        if (character == zivuz)
            chat({{searching, "DLG_CH24_IDLE_ZIVUZ_02"},
                  {carrying, "DLG_CH24_IDLE_ZIVUZ_4"},
                  {after("DLG_CH24_07@END") && !zivuzAtOverlook, "DLG_CH24_IDLE_ZIVUZ_5"},
                  {forcing, "DLG_CH24_IDLE_ZIVUZ_9"}});
        if (character == admiral)
            chat({{searching, "DLG_CH24_IDLE_ADMIRAL_9"},
                  {carrying, "DLG_CH24_IDLE_ADMIRAL_4"},
                  {between("DLG_CH24_07@END", "DLG_CH24_10@END"), "DLG_CH24_IDLE_ADMIRAL_5"},
                  {forcing, "DLG_CH24_IDLE_ADMIRAL_10"},
                  {between("DLG_CH24_13@END", "EYE_EMBLEM@TAKEN"), "DLG_CH24_IDLE_ADMIRAL_6"},
                  {between("DLG_CH24_14@END", "EYE_EMBLEM@USED"), "DLG_CH24_IDLE_ADMIRAL_7"},
                  {after("DLG_CH24_15@END") && !admiralGone, "DLG_CH24_IDLE_ADMIRAL_08"}});
    }

    // --- Items

    void onIBItemAdded(Name item) override {
        LC_Lighthouse::onIBItemAdded(item);
        if (item == "EYE_EMBLEM") disable("cr_cu_eye_emblem");
        if (item == "EYE_EMBLEM" || item == "LOCKED_CASE") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "LOCKED_CASE") {
            disable("cr_case_consumer");
            admiralMoves("action_1", "idle_2");
            act("locked_case", "show");
            continueStory();
        }
        if (item == "CROWBAR") {
            disable("cr_crowbar_consumer");
            caseState.set(Case::Forced);
            openCloseupFrom("cu_locked_case");
        }
        if (item == "EYE_EMBLEM") {
            disable("cr_emblem_consumer");
            playCharAnim(zivuz, "action_2");
            admiralMoves("action_2", "idle_3");
            continueStory();
        }
    }

    // --- The case and the emblem

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item != "CROWBAR") return;
        disable(cu("cr_case_cover"), cu("cr_crowbar_consumer"));
        forceCase();
    }

    void updateCULockedCase() {
        if (caseState == Case::Forced) return forceCase();
        for (const char* part : {caseFront, caseBack}) loop(cu(part), caseState == Case::Closed ? "idle_1" : "idle_2");
        if (caseState == Case::Closed) {
            enable(cu("cr_crowbar_consumer"));
            return setSwipeable(cu("cr_case_cover"), true);
        }
        if (before("BB_24_09@END")) return showStoryBBT("BB_24_09");
        if (before("CAMERA@LOCKED_CASE@END")) return runCameraWithTemplate("LOCKED_CASE");
    }

    void forceCase() {
        caseState.set(Case::Opened);
        play(cu(caseBack), "action_1");
        play(cu(caseFront), "action_1").locked().hudLocked().then([this] {
            updateSceneStaticState();
            updateCULockedCase();
        });
    }

    void updateCUEyeEmblem() {
        if (emblemState != Emblem::Lying) return;
        show(cu("emblem"), cu("emblem_s"));
        setSwipeable(cu("cr_emblem"), true);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_case_cover" && caseState == Case::Closed) showIdleBBT("BB_24_08");
        if (catcher == "cr_emblem") takeEmblem();
    }

    void takeEmblem() {
        disable(cu("cr_emblem"), "cr_cu_eye_emblem");
        emblemState.set(Emblem::Taken);
        receive("EYE_EMBLEM");
        act(cu("emblem"), "take").locked().hudLocked().then([this] {
            updateSceneStaticState();
            closeCU();
        });
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_24_09") updateCULockedCase();
    }

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen == PGST_CAMERA && getCU()) closeCU();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo != "LOCKED_CASE") return;
        disable("cr_cu_locked_case");
        continueStory();
    }

    // --- Dialogs, comics and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH24_06") admiralMoves("action_2", "idle_1");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH24_15" || mark != "CH24_EMBLEM_SWITCH") return;
        setCharState(admiral, "State3");
        admiralMoves("action_3", "idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH24_05") {
            openErrand("HO_LIGHTHOUSE", "cr_ho_lighthouse");
            admiralMoves("action_1", "idle_2");
        }
        if (dialog == "DLG_CH24_06") enable("cr_case_consumer");
        if (dialog == "DLG_CH24_07") admiralMoves("action_2", "idle_1");
        if (dialog == "DLG_CH24_11") enable("cr_cu_locked_case", "cr_crowbar_consumer");
        if (dialog == "DLG_CH24_12") continueStory();
        if (dialog == "DLG_CH24_13") enable("cr_cu_eye_emblem");
        if (dialog == "DLG_CH24_14") {
            playCharAnim(zivuz, "action_1");
            admiralMoves("action_1", "idle_2");
            enable("cr_emblem_consumer");
        }
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Lighthouse::onCSFinishShowLastPage(cutscene);
        if (!isOneOf(cutscene, {"CS_BYE_BYE_SNIPER_A", "CS_BYE_BYE_SNIPER_B"})) return;
        emblemState.set(Emblem::Lying);
        updateCharIdleStates();
        updateSceneStaticState();
    }

    void onCSEnded(Name cutscene) override {
        LC_Lighthouse::onCSEnded(cutscene);
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH24_07@END") && once(zivuzAtOverlook)) return removeCharFromCurrentScene(zivuz);
        if (after("DLG_CH24_15@END") && once(admiralGone)) return removeCharFromCurrentScene(admiral);
    }
};

const SceneLogic<CH24_Lighthouse> ch24Lighthouse{"LIGHTHOUSE", {"CH24"}};
