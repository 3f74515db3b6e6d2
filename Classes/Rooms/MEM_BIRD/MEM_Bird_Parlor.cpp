#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Rooms/MemoryScene.h"

// Over a cup of tea Bird tells Zivuz about Nigel. In the last act it is his turn to confess.
class MEM_Bird_Parlor : public MemoryScene<LC_Parlor> {
    static constexpr ActFlag milk{"MILK_POURED"}, water{"WATER_POURED"}, sugar{"SUGAR_DONE"}, stirred{"TEA_DONE"};
    static constexpr const char* hints = "MEM2_ACT2_PARLOR";

    std::string teaHintBBT = "BB_M_02_18"; // what the cup still lacks
    bool spoonDragging = false;

    void setUpScene() override {
        if (!isAct(2) && !isAct(3)) return;
        const bool holdsCup = between("CS_MEM_UNDER_NIGELS_WARRE@END", "CS_MEM_THE_TRAGEDY@END");
        placeHere("CHAR_ZIVUZ", holdsCup ? "State2" : "State1");
        updateSceneStaticState();
        if (holdsCup) hide("r_cup");
        if (between("DLG_MEM2_D5@END", "CU_BIRDS_TEA_COMPLETED")) enable("cr_cu_birds_tea", "cr_zivuz");
    }

    void updateSceneStaticState() {
        if (isAct(2)) {
            checkIfLogicCompleted();
            if (before("DLG_MEM2_D5@END")) loop("CHAR_ZIVUZ", "idle_1");
            if (between("CS_MEM_THE_TRAGEDY@END", "DLG_MEM2_D7@END")) play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        } else if (after("DLG_MEM2_D9@END")) {
            loop("CHAR_ZIVUZ", "idle_1");
        } else {
            show("r_cup");
            play("CHAR_ZIVUZ", "action_3").thenLoop("idle_3");
        }
    }

    void updateSceneDynamicState() override {
        if (isAct(2)) {
            if (before("DLG_MEM2_D5@END")) return runStoryDialog("DLG_MEM2_D5");
            if (before("CU_BIRDS_TEA_COMPLETED")) return;
            if (before("CS_MEM_UNDER_NIGELS_WARRE@END")) return runCutscene("CS_MEM_UNDER_NIGELS_WARRE");
            if (before("DLG_MEM2_D6@END")) return turnAndSay("DLG_MEM2_D6");
            if (before("CS_MEM_THE_TRAGEDY@END")) return runCutscene("CS_MEM_THE_TRAGEDY");
            if (before("DLG_MEM2_D7@END")) return turnAndSay("DLG_MEM2_D7");
            if (before("CS_MEM_THE_CONFRONTATION@END")) return runCutscene("CS_MEM_THE_CONFRONTATION");
            if (before("DLG_MEM2_D8@END")) return runStoryDialog("DLG_MEM2_D8");
        }
        if (isAct(3)) {
            if (before("DLG_MEM2_D9@END")) return runStoryDialog("DLG_MEM2_D9");
            if (before("CS_MEM_SINS_OF_THE_PAST@END")) return runCutscene("CS_MEM_SINS_OF_THE_PAST");
            if (before("DLG_MEM2_D10@END")) return runStoryDialog("DLG_MEM2_D10");
        }
    }

    void turnAndSay(Name dialog) {
        play("CHAR_ZIVUZ", "action_1").hudLocked().thenLoop("idle_2").then([this, dialog] { runStoryDialog(dialog); });
    }

    void onCatcherClickUp(Name catcher) override {
        LC_Parlor::onCatcherClickUp(catcher);
        if (catcher == "cr_cu_birds_tea" && before("CU_BIRDS_TEA_COMPLETED")) openCloseupFrom("cu_birds_tea");
        if (catcher == "cr_zivuz" && after("DLG_MEM2_D5@END")) runIdleDialog("DLG_MEM2_IDLE_ZIVUZ_4");
    }

    // --- The tea: milk, water and sugar in any order, and then the spoon

    static bool isAllIn() { return milk && water && sugar; }

    static std::string teaIdle() { return firstOf({{stirred, "idle_3"}, {milk && water, "idle_2"}, {milk, "idle_m1"}, {water, "idle_t1"}, {true, "idle_1"}}); }

    // The table as the room shows it, and what Bird has to say about the cup.
    void checkIfLogicCompleted() {
        const std::string lacking = firstOf({{isAllIn(), "BB_M_02_25"}, {milk && water, "BB_M_02_23"}, {sugar && water, "BB_M_02_22"}, {sugar && milk, "BB_M_02_24"}});
        if (!lacking.empty()) teaHintBBT = lacking;
        setShown("cu_tea", milk && water);
        setShown("cu_tongs", !sugar);
        if (!milk || !water) show("r_cup");
        const bool spoonInCup = stirred && before("CU_BIRDS_TEA_COMPLETED");
        setShown("cu_spoon_1", !spoonInCup);
        setShown("cu_spoon_2", spoonInCup);
        if (isAllIn() && !stirred && before("BB_M_02_06@END")) showStoryBBT("BB_M_02_06");
    }

    void updateCloseupState() {
        if (after("CU_BIRDS_TEA_COMPLETED")) return;
        enable(cu("cr_cup"));
        setEnabled(cu("cr_milk"), !milk);
        setEnabled(cu("cr_milk_1"), milk);
        setEnabled(cu("cr_teapot"), !water);
        setEnabled(cu("cr_teapot_1"), water);
        setEnabled(cu("cr_sugar"), !sugar);
        setEnabled(cu("cr_sugar_1"), sugar && !stirred);
        setEnabled(cu("cr_spoon"), !isAllIn());
        setEnabled(cu("cr_spoon_1"), isAllIn() && !stirred);
        setShown(cu("tongs_start"), !sugar);
        setShown(cu("spoon_start"), !stirred);
        hide(cu("tongs_drag"), cu("spoon_drag"));
        loop(cu("anim_tea"), teaIdle());
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_birds_tea") updateCloseupState();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_birds_tea") return;
        if (!spoonDragging && isAllIn() && !stirred) return showIdleBBT("BB_M_02_25");
        if (catcher == "cr_cup") stirred ? drink() : showIdleBBT(teaHintBBT);
        if (catcher == "cr_milk") {
            if (!water) teaHintBBT = "BB_M_02_21";
            addToCup(milk, water ? "action_m2" : "action_m1", "IN_CU_BIRD_TEA_MILK");
        }
        if (catcher == "cr_teapot") {
            if (!milk) teaHintBBT = "BB_M_02_20";
            addToCup(water, milk ? "action_t2" : "action_t1", "IN_CU_BIRD_TEA_TEAPOT");
        }
        if (catcher == "cr_spoon") showIdleBBT("BB_M_02_18");
        if (catcher == "cr_milk_1") showIdleBBT("BB_M_02_05");
        if (catcher == "cr_teapot_1") showIdleBBT("BB_M_02_04");
        if (catcher == "cr_sugar_1") showIdleBBT("BB_M_02_03");
    }

    void onCloseupCatcherClickDown(Name, Name catcher) override {
        if (catcher == "cr_spoon_1") spoonDragging = pickUp("spoon", "SPOON_UP");
        if (catcher == "cr_sugar") pickUp("tongs", "TONGS_UP");
    }

    bool pickUp(Name tool, Name sound) {
        Node *resting = nodeOf(cu(tool + "_start")), *carried = nodeOf(cu(tool + "_drag"));
        if (!resting || !carried) return false;
        playSound(sound);
        hide(resting);
        carried->setPosition(resting->getPosition());
        carry(carried);
        return true;
    }

    void onDraggerFailDragNodeToDest(Node* node) override {
        const bool isSpoon = node->getName() == "spoon_drag";
        playSound(isSpoon ? "SPOON_DOWN" : "TONGS_DOWN");
        show(cu(isSpoon ? "spoon_start" : "tongs_start"));
        hide(node);
        spoonDragging = false;
    }

    void onDraggerSuccessDragNodeToDest(Node* node) override {
        hide(node);
        spoonDragging = false;
        if (node->getName() == "spoon_drag") return addToCup(stirred, "action_1", "IN_CU_BIRD_TEA_SPOON");
        if (!milk && !water) teaHintBBT = "BB_M_02_19";
        addToCup(sugar, firstOf({{milk && water, "action_s4"}, {milk, "action_s3"}, {water, "action_s2"}, {true, "action_s1"}}), "IN_CU_BIRD_TEA_SUGAR");
    }

    void addToCup(const Flag& done, Name track, Name hint) {
        done.set();
        completeHint(hints, hint);
        play(cu("anim_tea"), track).hudLocked().then([this] {
            checkIfLogicCompleted();
            updateCloseupState();
        });
    }

    void drink() {
        play(cu("anim_tea"), "action_2").hudLocked().then([this] {
            play(cu("anim_tea"), "idle_4").hudLocked().then([this] { act(cu("anim_tea"), "delay").hudLocked().then([this] { finishTea(); }); });
        });
    }

    void finishTea() {
        report("CU_BIRDS_TEA_COMPLETED");
        checkIfLogicCompleted();
        disable("cr_cu_birds_tea", "cr_zivuz");
        isRoomCUOpen() ? closeCU() : continueStory();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_birds_tea" && after("CU_BIRDS_TEA_COMPLETED")) continueStory();
    }

    // --- Dialogs and comics

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_MEM2_D9" && mark == "MEM2_NORMAL") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM2_D5") enable("cr_cu_birds_tea", "cr_zivuz");
        if (isOneOf(dialog, {"DLG_MEM2_D6", "DLG_MEM2_D7", "DLG_MEM2_D9"})) continueStory();
        if (isOneOf(dialog, {"DLG_MEM2_D8", "DLG_MEM2_D10"})) finishAct();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        MemoryScene::onCSFinishShowLastPage(cutscene);
        if (!isOneOf(cutscene, {"CS_MEM_UNDER_NIGELS_WARRE", "CS_MEM_THE_TRAGEDY"})) return;
        const bool holdsCup = cutscene == "CS_MEM_UNDER_NIGELS_WARRE";
        setCharState("CHAR_ZIVUZ", holdsCup ? "State2" : "State1");
        setShown("r_cup", !holdsCup);
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (isOneOf(cutscene, {"CS_MEM_THE_TRAGEDY", "CS_MEM_THE_CONFRONTATION"})) playAmbient("AMB_PARLOR_BRIGHT_DAY");
        continueStory();
    }
};

const SceneLogic<MEM_Bird_Parlor> memBirdParlor{"PARLOR", {"MEM_BIRD"}};
