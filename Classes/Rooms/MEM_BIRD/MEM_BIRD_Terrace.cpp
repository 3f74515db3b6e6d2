#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Rooms/MemoryScene.h"

// Bird has brought Zivuz a souvenir. It lies at the bottom of her luggage, whose key she has lost.
class MEM_BIRD_Terrace : public MemoryScene<LC_Terrace> {
    // One step of unpacking: three open the suitcase, three take things out.
    struct Step {
        ActFlag done;
        const char* catcher;
    };
    static constexpr Step steps[] = {{"CU_LUGGAGE_SUITCASE_1", "cr_suitcase_1"}, {"CU_LUGGAGE_SUITCASE_2", "cr_suitcase_2"},
                                     {"CU_LUGGAGE_SUITCASE_3", "cr_suitcase_3"}, {"CU_LUGGAGE_ITEM_1", "cr_item_1"},
                                     {"CU_LUGGAGE_ITEM_2", "cr_item_2"},         {"CU_LUGGAGE_ITEM_3", "cr_item_3"}};
    static constexpr int stepsToOpen = 3, stepsToEmpty = std::size(steps);
    static constexpr ActFlag pocketOpen{"CU_LUGGAGE_POCKET"}, lockTried{"CU_LUGGAGE_CASE"}, boxOpen{"CU_LUGGAGE_BOX"}, souvenirTaken{"BIRDS_SOUVENIR_TAKEN"};
    static constexpr const char *luggage = "clip_anim/anim_luggage", *pocket = "clipping/anim_pocket";

    static bool isUnlocked() { return after("MG_BIRD_LUGGAGE@END"); }
    static int stepsDone() { return static_cast<int>(std::ranges::find_if_not(steps, &Step::done) - steps); }

    void setUpScene() override {
        updateCollectiblePictures();
        if (!isAct(1)) return;
        if (!isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        updateSceneStaticState();
        if (!isUnlocked()) loop("CHAR_ZIVUZ", after("BB_M_02_01@END") ? "idle_2" : "idle_1");
        else loop("CHAR_ZIVUZ", {{!souvenirTaken, "idle_2"}, {before("BIRDS_SOUVENIR@USED"), "idle_3"}, {before("DLG_MEM2_D3@END"), "idle_4"}, {true, "idle_1"}});
    }

    void updateSceneStaticState() {
        setShown("bag", !isUnlocked());
        setShown("bag_2", isUnlocked());
        setShown("cu_pocket_1", !isUnlocked() && !pocketOpen);
        setShown("cu_pocket_2", !isUnlocked() && pocketOpen);
        setEnabled("cr_cu_luggage", before("BB_M_02_01@END"));
        setEnabled("cr_mg_luggage", after("DLG_MEM2_D2@END") && !isUnlocked());
        setEnabled("cr_cu_luggage_2", isUnlocked() && !souvenirTaken);
        if (after("DLG_MEM2_D2@END") && !isUnlocked()) {
            profile().setSceneMode("MG_BIRD_LUGGAGE", getSessionSceneModeID());
            unlockScene("MG_BIRD_LUGGAGE");
        }
        if (isUnlocked()) updateUnpackedThings();
        if (!souvenirTaken || after("BIRDS_SOUVENIR@USED")) return;
        enable("cr_zivuz");
        if (Node* zivuz = nodeOf("cr_zivuz")) zivuz->setCustomID("BIRDS_SOUVENIR");
    }

    void updateUnpackedThings() {
        const int done = stepsDone();
        const bool isOpen = done >= stepsToOpen;
        setShown("cu_case_1", done == 0);
        setShown("cu_case_2", done == 1);
        setShown("cu_case_3", done >= 2);
        setShown("cu_belt_1", done == 2);
        setShown("cu_belt_2", isOpen);
        setShown("anim_box_p", isOpen);
        setShown("cu_box_1", isOpen && !boxOpen);
        setShown("cu_box_2", isOpen && boxOpen);
        for (int item = 1; item <= stepsToEmpty - stepsToOpen; ++item) setShown("cu_item_" + std::to_string(item), done == stepsToOpen + item - 1);
    }

    void updateCollectiblePictures() {
        const auto isTaken = [](Name piece) {
            const sCollectibleInfo* info = CollectiblesManager::getInstance().getCollectibleInfo("MEMBIRD", piece);
            return info && info->state != COLLECTIBLE_NOT_TAKEN;
        };
        if (isTaken("MEMPHOTO")) hide("cu_pocket_2/photo_collectable");
        if (isTaken("MEMRING")) hide("cu_box_2/cu_box_ring");
    }

    void onCollectibleFlyAnimationCompleted(CollectibleObject* object) override {
        MemoryScene::onCollectibleFlyAnimationCompleted(object);
        updateCollectiblePictures();
    }

    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) override {
        MemoryScene::onMainGuiViewSwitchingEnded(current, previous);
        if (current == MGVS_LOCATION && isUnlocked()) reportOnce("MG_BIRD_LUGGAGE_COMPLETED");
    }

    void updateSceneDynamicState() override {
        if (!isAct(1)) return;
        if (before("DLG_MEM2_D1@END")) return runStoryDialog("DLG_MEM2_D1");
        if (between("BB_M_02_01@END", "DLG_MEM2_D2@END")) {
            runStoryDialog("DLG_MEM2_D2");
            return gesture("action_1", "idle_2");
        }
        if (souvenirTaken && before("BIRDS_SOUVENIR@USED")) return gesture("action_2", "idle_3");
        if (between("BIRDS_SOUVENIR@USED", "DLG_MEM2_D3@END")) return runStoryDialog("DLG_MEM2_D3");
        if (between("DLG_MEM2_D3@END", "DLG_MEM2_D4@END")) return runStoryDialog("DLG_MEM2_D4");
    }

    // --- Zivuz and the souvenir

    void gesture(Name action, Name rest) { play("CHAR_ZIVUZ", action).thenLoop(rest); }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{between("DLG_MEM2_D1@END", "DLG_MEM2_D2@END"), "DLG_MEM2_IDLE_ZIVUZ_1"},
              {after("DLG_MEM2_D2@END") && !isUnlocked(), "DLG_MEM2_IDLE_ZIVUZ_2"},
              {after("MG_BIRD_LUGGAGE_COMPLETED") && !souvenirTaken, "DLG_MEM2_IDLE_ZIVUZ_3"},
              {isUnlocked() && souvenirTaken && before("DLG_MEM2_D3@END"), "DLG_MEM2_IDLE_ZIVUZ_5"}});
    }

    void onInventorySystemAddItem(Name item) override {
        if (item != "BIRDS_SOUVENIR") return;
        souvenirTaken.set();
        updateSceneStaticState();
        gesture("action_2", "idle_3");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "BIRDS_SOUVENIR" || !isEnabled("cr_zivuz")) return;
        disable("cr_zivuz");
        gesture("action_3", "idle_4");
        runStoryDialog("DLG_MEM2_D3");
    }

    // --- The luggage, locked and unlocked

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_luggage_horizont") {
            updateLuggage2State();
            updateBoxState();
        }
        if (closeup != "cu_birds_luggage") return;
        const bool knowsLock = after("BB_M_02_01@END");
        loop(cu("anim_lock"), knowsLock ? "idle_2" : "idle_1");
        setEnabled(cu("cr_case"), !knowsLock);
        setEnabled(cu("cr_bbt"), knowsLock);
        updatePocketState();
    }

    void updatePocketState() {
        loop(cu(pocket), pocketOpen ? "idle_2" : "idle_1");
        setEnabled(cu("cr_pocket"), !pocketOpen);
        setCollectibleGatherable("MEMBIRD", "MEMPHOTO", pocketOpen);
    }

    void updateLuggage2State() {
        const int done = stepsDone();
        for (int step = 0; step < stepsToEmpty; ++step) setSwipeable(cu(steps[step].catcher), step == done);
        if (done < stepsToEmpty) loop(cu(luggage), "idle_" + std::to_string(done + 1));
        if (done < stepsToOpen) return;
        enable(cu("cr_sunglasses"), cu("cr_purse"), cu("cr_umbrella"), cu("cr_notebook"));
        setEnabled(cu("cr_tickets"), done == stepsToOpen + 1);
        if (Node *box = nodeOf(cu("anim_box")), *belt = nodeOf(cu("cr_suitcase_3")); box && belt) box->setLocalZ(belt->getLocalZ());
    }

    void updateBoxState() {
        if (stepsDone() < stepsToOpen) return;
        loop(cu("anim_box"), boxOpen ? "idle_2" : "idle_1");
        setEnabled(cu("cr_box"), !boxOpen);
        setCollectibleGatherable("MEMBIRD", "MEMRING", boxOpen);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        setSwipeable(cu(catcher), false);
        if (catcher == "cr_bbt") showIdleBBT("BB_M_02_17");
        if (catcher == "cr_case" && before("BB_M_02_01@END")) tryLock();
        if (catcher == "cr_pocket")
            play(cu(pocket), "action_1").then([this] {
                pocketOpen.set();
                updatePocketState();
                updateSceneStaticState();
            });
        if (catcher == "cr_box")
            play(cu("anim_box"), "action").then([this] {
                boxOpen.set();
                updateBoxState();
                updateUnpackedThings();
            });
        if (const int step = stepsDone(); step < stepsToEmpty && catcher == steps[step].catcher) unpack(step);
    }

    void tryLock() {
        showStoryBBT("BB_M_02_01");
        play(cu("anim_lock"), "action_shake").thenLoop("idle_2").then([] {
            completeHint("MEM2_ACT1_VERANDA_CU", "CU_LUGGAGE_CASE");
            lockTried.set();
        });
    }

    void unpack(int step) {
        const bool isLast = step == stepsToEmpty - 1;
        Playing unpacking = play(cu(luggage), "action_" + std::to_string(step + 1));
        if (isLast) unpacking.hudLocked();
        unpacking.then([this, step, isLast] {
            steps[step].done.set();
            updateLuggage2State();
            updateUnpackedThings();
            if (step == stepsToOpen - 1) updateBoxState();
            isLast ? takeSouvenir() : completeHint("MEM_B_ACT1_VERANDA_CU_AGAIN", steps[step].done.name);
        });
    }

    void takeSouvenir() {
        if (souvenirTaken) return;
        receive("BIRDS_SOUVENIR");
        play(cu(luggage), "idle_7").hudLocked().then([this] {
            act(cu(luggage), "delay").locked();
            isRoomCUOpen() ? closeCU() : checkReceivedItems();
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_birds_luggage") return;
        disable(cu("cr_bbt"));
        continueStory();
    }

    // --- Dialogs and texts

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_MEM2_D3" && mark == "ON_BIRD") gesture("action_4", "idle_1");
        if (dialog != "DLG_MEM2_D4") return;
        if (mark == "NEUTRAL") gesture("action_1", "idle_2");
        if (mark == "END_MUSIC") reportOnce("END_MUSIC_BIRD_MEM");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM2_D2") updateSceneStaticState();
        if (dialog == "DLG_MEM2_D3") showStoryBBT("BB_M_02_02");
        if (dialog == "DLG_MEM2_D4") finishAct();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_02_01") disable(cu("cr_case"));
        if (text == "BB_M_02_01" || text == "BB_M_02_17") enable(cu("cr_bbt"));
        if (text == "BB_M_02_02" || (text == "BB_M_02_01" && !getCU())) continueStory();
    }
};

const SceneLogic<MEM_BIRD_Terrace> memBirdTerrace{"TERRACE", {"MEM_BIRD"}};
