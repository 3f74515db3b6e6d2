// Everybody says good-bye. After the last word the epilogue plays, and the island is left to explore.

#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH40_Terrace : public LC_Terrace {
    // Each happens behind the curtain of its name.
    static constexpr Deed hostsLeaving{"REMOVE_CHARACTERS_1_START", "REMOVE_CHARACTERS_1_END"}, zivuzReturning{"SHOW_ZIVUZ_1_START", "SHOW_ZIVUZ_1_END"},
        zivuzLeaving{"REMOVE_ZIVUZ_1_START", "REMOVE_ZIVUZ_1_END"};
    static constexpr Flag epilogueSet{"FINAL_CS_INIT"};

    static bool isPaddlesUsed() { return after("PADDLES1@USED") && after("PADDLES2@USED") && after("PADDLES3@USED"); }
    static bool hasBirdSpoken() { return after("DLG_CH40_D07_B1@END") || after("DLG_CH40_D07_B2@END"); }
    static bool isTrioDLGEnd() { return after("DLG_CH40_D07_K@END") && after("DLG_CH40_D07_Q@END") && hasBirdSpoken(); }
    static bool isRunning(Name dialog) { return between(dialog + "@START", dialog + "@END"); }

    static std::string byEnding(const char* lie, const char* truth) {
        return firstOf({{after("LIE_ENDING@CHOICE"), lie}, {after("TRUTH_ENDING@CHOICE"), truth}});
    }

    void onLCLogicOpened() override {
        sideScenesDependencies();
        if (isUnfinished(hostsLeaving)) sendHostsIn();
        if (isUnfinished(zivuzReturning)) bringZivuzBack();
        if (isUnfinished(zivuzLeaving)) sendZivuzAhead();
        updateCharIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependencies() {
        if (before("DLG_CH40_D04@END") && !isPaddlesUsed()) return;
        for (const char* guest : {"CHAR_KAT", "CHAR_Q", "CHAR_BIRD", "CHAR_VOVIR"}) bring(guest);
        if (isPaddlesUsed()) {
            if (before("DLG_CH40_D10@END")) bring("CHAR_ZIVUZ");
            return bring("CHAR_ADMIRAL");
        }
        if (after("DLG_CH40_D08@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
        else if (before("DLG_CH40_D06@END") || isTrioDLGEnd()) bring("CHAR_ZIVUZ");
        if (before("DLG_CH40_D06@END")) bring("CHAR_ADMIRAL");
    }

    void updateSceneStaticState() { setShown("carlas_luggage", after("CARLAS_LUGGAGE@USED")); }

    void updateSceneDynamicState() override {
        if (between("DLG_CH40_D04@END", "DLG_CH40_D05@END")) return runStoryDialog("DLG_CH40_D05");
        if (between("CARLAS_LUGGAGE@USED", "DLG_CH40_D06@END")) return runStoryDialog("DLG_CH40_D06");
        if (after("DLG_CH40_D06@END") && !hostsLeaving.started) return beginBehindCurtain(hostsLeaving, "REMOVE_CHARACTERS_1");
        if (hostsLeaving.finished && before("BB_40_03@END")) return showStoryBBT("BB_40_03");
        if (isTrioDLGEnd() && !zivuzReturning.started) return beginBehindCurtain(zivuzReturning, "SHOW_ZIVUZ_1");
        if (zivuzReturning.finished && before("DLG_CH40_D08@END")) return runStoryDialog("DLG_CH40_D08");
        if (isPaddlesUsed() && before("DLG_CH40_D10@END")) return runStoryDialog("DLG_CH40_D10");
        if (after("DLG_CH40_D10@END") && !zivuzLeaving.started) return beginBehindCurtain(zivuzLeaving, "REMOVE_ZIVUZ_1");
        if (zivuzLeaving.finished && before("DLG_CH40_D11@END")) return runStoryDialog("DLG_CH40_D11");
        if (after("DLG_CH40_D11@END") && before("CS_EPILOGUE_A@END") && before("CS_EPILOGUE_B@END")) return endStory();
    }

    // --- Characters

    void bring(Name character) {
        if (!isHere(character)) placeHere(character);
    }

    void updateCharIdleStates() {
        if (before("DLG_CH40_D04@END")) return;
        const auto pose = [this](Name character, bool isTalking = false) {
            if (!isHere(character)) return;
            setCharState(character, "State1");
            loop(character, isTalking ? "idle_2" : "idle_1");
        };
        pose("CHAR_VOVIR");
        pose("CHAR_Q", isRunning("DLG_CH40_D07_Q"));
        pose("CHAR_KAT", isRunning("DLG_CH40_D07_K"));
        pose("CHAR_BIRD", isRunning("DLG_CH40_D07_B1") || isRunning("DLG_CH40_D07_B2"));
        for (const char* host : {"CHAR_ADMIRAL", "CHAR_ZIVUZ"}) pose(host); // they stand in front
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH40_D05@END")) return;
        if (character == "CHAR_ZIVUZ") runIdleDialog(after("DLG_CH40_D08@END") ? "DLG_CH40_IDLE_ZIVUZ_05" : "DLG_CH40_IDLE_ZIVUZ_04");
        if (character == "CHAR_ADMIRAL") runIdleDialog("DLG_CH40_IDLE_ADMIRAL_01");
        if (character == "CHAR_VOVIR") runIdleDialog("DLG_CH40_IDLE_VOVIR_02");
        if (character == "CHAR_Q") {
            const bool hasSpoken = after("DLG_CH40_D07_Q@END");
            sayGoodbye(character, hasSpoken, "DLG_CH40_D07_Q", hasSpoken ? "DLG_CH40_IDLE_Q_02" : "DLG_CH40_IDLE_Q_01");
        }
        if (character == "CHAR_KAT") sayGoodbye(character, after("DLG_CH40_D07_K@END"), "DLG_CH40_D07_K", "DLG_CH40_IDLE_KAT_01");
        if (character == "CHAR_BIRD") sayGoodbye(character, hasBirdSpoken(), byEnding("DLG_CH40_D07_B1", "DLG_CH40_D07_B2"), "DLG_CH40_IDLE_BIRD_01");
    }

    void sayGoodbye(Name character, bool hasSpoken, Name farewell, Name smallTalk) {
        if (hasSpoken || before("BB_40_03@START")) return runIdleDialog(smallTalk);
        play(character, "action_1").thenLoop("idle_2");
        if (!farewell.empty()) runStoryDialog(farewell);
    }

    // --- Items, dialogs and texts

    void onInvItemConsumed(Name item) override {
        if (item != "CARLAS_LUGGAGE") return;
        disable("cr_luggage_consumer");
        updateSceneStaticState();
        act("carlas_luggage", "action").locked().then([this] { continueStory(); });
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH40_D05") enable("cr_luggage_consumer");
        if (dialog == "DLG_CH40_D07_Q") play("CHAR_Q", "action_2").thenLoop("idle_1");
        if (dialog == "DLG_CH40_D07_K") play("CHAR_KAT", "action_2").thenLoop("idle_1");
        if (isOneOf(dialog, {"DLG_CH40_D07_B1", "DLG_CH40_D07_B2"})) play("CHAR_BIRD", "action_2").thenLoop("idle_1");
        continueStory();
    }

    void onBlackBarFinish(Name) override { continueStory(); }

    // --- Behind the curtains

    static void beginBehindCurtain(const Deed& change, Name curtain) {
        begin(change);
        runCurtain(curtain);
    }

    void sendHostsIn() {
        removeCharFromCurrentScene("CHAR_ADMIRAL");
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        finish(hostsLeaving);
    }

    void bringZivuzBack() {
        bring("CHAR_ZIVUZ");
        finish(zivuzReturning);
    }

    void sendZivuzAhead() {
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        finish(zivuzLeaving);
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        LC_Terrace::onSceneCurtainFadeInFinish(curtain);
        if (curtain == "EXPLORATION") return beginExploring();
        if (curtain == "REMOVE_ZIVUZ_1") return sendZivuzAhead();
        if (curtain == "REMOVE_CHARACTERS_1") sendHostsIn();
        else if (curtain == "SHOW_ZIVUZ_1") bringZivuzBack();
        else return;
        if (GameSession* session = getSession()) session->applyCurrentSceneModeSPAlignment();
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        LC_Terrace::onSceneCurtainFadeOutFinish(curtain);
        if (curtain != "EXPLORATION") continueStory();
    }

    // --- The end

    // The epilogue's energy is only looked at here. It is charged on the way.
    static void endStory() {
        const std::string epilogue = byEnding("CS_EPILOGUE_A", "CS_EPILOGUE_B");
        if (once(epilogueSet)) addTransitionCS("TERRACE", "EXPLORATION", epilogue, OnTheWay::Mandatory);
        if (!inventory().isCutSceneViewPayed(epilogue) && !inventory().isEnoughEnergyForCutscene()) {
            inventory().payForCutScene(epilogue);
            return;
        }
        runCurtain("EXPLORATION", 1, 0.5f, 0);
        inventory().resetLastNotPaidCSInfo();
    }

    void beginExploring() {
        profile().switchGamePart("EXPLORATION_1", false, false);
        teleportToScene("TERRACE", "EXPLORATION");
        DlcGroupsManager::getInstance().saveAllNotReusableGroupsAsObsolete(); // no chapter is still to come
    }

    void onLeaveCurrentScene(Name nextScene) override {
        if (nextScene != "TERRACE" || before("DLG_CH40_D11@END")) return;
        removeItemFromInventory("OLD_BOOK_NEW");
        inventory().forceClearInventoryPanel();
    }
};

const SceneLogic<CH40_Terrace> ch40Terrace{"TERRACE", {"CH40"}};
