#include "Classes/Locations/House/LC_Fridge.h"
#include "Classes/Rooms/MemoryScene.h"

// Lucas lies in the freezer, with his key card in his jacket. Diruzo copies it, and then looks for Bird's garlic.
class MEM_DIRUZO_Fridge : public MemoryScene<LC_Fridge> {
    static constexpr ActFlag doorOpened{"FRIDGE_DOOR_OPENED"}, doorClosedAgain{"FRIDGE_CLOSED"}, jacketOpen{"CU_JACKET_COMPLETED"},
        cardTaken{"CU_CARD_TAKEN"}, cardCopied{"CU_LUCKAS_JACKET_POCKET_COMPLETED"};

    static Thing lucas() { return cu("anim_clipper/background/anim_lukas"); }
    bool isDue() const { return isAct(1) && after("DLG_MEM5_D3@END"); }

    void setUpScene() override {
        if (isDue()) show("lukas_2");
    }

    void updateSceneDynamicState() override {
        if (!isDue()) return;
        setEnabled("cr_cu_lukas_jacket_consum", after("BB_M_05_37@END") && !cardCopied);
        setEnabled("cr_cu_lukas_jacket_pocket", doorOpened && !cardCopied);
        setEnabled("cr_door_freezer", !doorOpened);
        if (!cardCopied) {
            loop("anim_door", doorOpened ? "idle_2" : "idle_1");
            // The replicator is spent, and the player has left before it had finished.
            if (doorOpened && inventory().getItemCount("CARD_REPLICATOR") == 0 && inventory().getItemCount("KEY_CARD_REPLICA") == 0) giveReplica();
            return;
        }
        if (after("HO_FRIDGE@MEM_DIRUZO@COMPLETE")) return closeErrand("HO_FRIDGE", "cr_fridge_ho");

        if (doorClosedAgain) loop("anim_door", "idle_1");
        else play("anim_door", "close").hudLocked().thenLoop("idle_1").then([] { doorClosedAgain.set(); });
        if (before("BB_M_05_38@END")) return showStoryBBT("BB_M_05_38");
        profile().setSceneMode("HO_FRIDGE", "MEM_DIRUZO");
        openErrand("HO_FRIDGE", "cr_fridge_ho");
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_door_freezer") return;
        doorOpened.set();
        disable(catcher);
        play("anim_door", "open").hudLocked().thenLoop("idle_2").then([this] { enable("cr_cu_lukas_jacket_pocket"); });
    }

    void onInvItemConsumed(Name item) override {
        if (item != "CARD_REPLICATOR") return;
        openCloseupFrom("cu_lukas_jacket_pocket");
        handleCard("action_3", "BB_M_05_39");
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup == "cu_lukas_jacket_pocket" && item == "CARD_REPLICATOR") handleCard("action_3", "BB_M_05_39");
    }

    void handleCard(Name track, Name text) {
        play(lucas(), track).hudLocked().then([this, text] {
            cardTaken.set();
            play(lucas(), "idle_3").then([this, text] {
                if (before(text + "@END")) showStoryBBT(text);
            });
        });
    }

    void giveReplica() {
        if (!once(cardCopied)) return;
        receive("KEY_CARD_REPLICA");
        disable("cr_cu_lukas_jacket_pocket", "cr_cu_lukas_jacket_consum");
        isRoomCUOpen() ? closeCU() : checkReceivedItems();
    }

    void onItemReceivedWndClosed() override {
        if (cardCopied) updateSceneDynamicState();
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != "cu_lukas_jacket_pocket") return;
        loop(lucas(), {{!jacketOpen, "idle_1"}, {cardTaken, "idle_3"}, {true, "idle_2"}});
        setEnabled(cu("cr_lukas_all"), before("BB_M_05_35@END"));
        setEnabled(cu("cr_lukas_jacket"), after("BB_M_05_35@END") && !jacketOpen);
        setEnabled(cu("cr_take_card"), jacketOpen && before("BB_M_05_37@END"));
        for (const char* catcher : {"cr_use_replicator", "cr_use_replicator_consume"}) setEnabled(cu(catcher), after("BB_M_05_37@END"));
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_use_replicator") return showIdleBBT("BB_M_05_37");
        if (catcher == "cr_lukas_all") {
            disable(cu(catcher));
            showStoryBBT("BB_M_05_35");
        } else if (catcher == "cr_lukas_jacket") {
            disable(cu(catcher));
            play(lucas(), "action_1").hudLocked().thenLoop("idle_2").then([this] {
                jacketOpen.set();
                enable(cu("cr_take_card"));
            });
        } else if (catcher == "cr_take_card") {
            disable(cu(catcher));
            enable(cu("cr_use_replicator"), cu("cr_use_replicator_consume"), "cr_cu_lukas_jacket_consum");
            handleCard("action_2", "BB_M_05_37");
        }
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_05_35") act(cu("anim_clipper"), "zoom_in").then([this] { showStoryBBT("BB_M_05_36"); });
        if (text == "BB_M_05_36") act(cu("anim_clipper"), "zoom_out").then([this] { setEnabled(cu("cr_lukas_jacket"), !jacketOpen); });
        if (text == "BB_M_05_39") play(lucas(), "action_4").hudLocked().thenLoop("idle_1").then([this] { giveReplica(); });
        if (text == "BB_M_05_38") continueStory();
    }
};

const SceneLogic<MEM_DIRUZO_Fridge> memDiruzoFridge{"FRIDGE", {"MEM_DIRUZO"}};
