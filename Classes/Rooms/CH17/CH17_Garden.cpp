// Vovir stands in the rain, locked out of her suite. Radoz brings the key.

#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH17_Garden : public LC_Garden {
    enum class eCUDoorState { Closed, Uncovering, Locked, Opening, Open };
    enum eAnimDoorIndex { Rain, Keyhole, Leaf };
    static constexpr Saved<eCUDoorState> savedDoor{"DOOR_STATE"}; // while the door moves, what it will be
    static constexpr Flag vovirPlaced{"LOGIC_START"}, vovirGone{"LOGIC_END"};
    static constexpr const char* closeup = "cu_forest_suite_door";

    eCUDoorState door_ = eCUDoorState::Closed;

    bool isDoorOpen() const { return door_ == eCUDoorState::Open; }

    void onLCLogicOpened() override {
        door_ = savedDoor;
        if (after("DLG_CH17_D04@END") && once(vovirPlaced)) placeHere("CHAR_VOVIR");
        if (isDoorOpen()) disable("cr_cu_forest_suite_door");
        loop("CHAR_VOVIR", "rain", 1);
        loop("CHAR_VOVIR", after("DLG_CH17_D05@END") ? "idle_2" : "idle_1", 0);
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("anim_door_r", !isDoorOpen());
        setShown("anim_door_r2", isDoorOpen());
        hide("anim_door_r_idle");
    }

    void updateSceneDynamicState() override {
        if (between("FOREST_SUITE_KEY@TAKEN", "DLG_CH17_D06@END")) return runStoryDialog("DLG_CH17_D06");
        if (!isDoorOpen() || !reportOnce("FOREST_DOOR_OPENED")) return;
        unlockScene("FOREST");
        addTransitionCS("FOREST", "CH17", "CS_THE_TRENCH_COAT_FOUND", OnTheWay::Optional);
    }

    // --- Vovir and her key

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_VOVIR") return;
        if (before("DLG_CH17_D05@END")) return runStoryDialog("DLG_CH17_D05");
        chat({{isDoorOpen(), "DLG_CH17_IDLE_VOVIR_03"}, {after("DLG_CH17_D06@END"), "DLG_CH17_IDLE_VOVIR_02"}, {true, "DLG_CH17_IDLE_VOVIR_01"}});
    }

    eCUDoorState stateAfterKey() const { return door_ >= eCUDoorState::Locked ? eCUDoorState::Opening : eCUDoorState::Uncovering; }

    void onInvItemConsumed(Name item) override {
        if (item != "FOREST_SUITE_KEY") return;
        disable("cr_key_consumer");
        savedDoor.set(eCUDoorState::Uncovering);
        door_ = stateAfterKey();
        openCloseupFrom(closeup);
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "FOREST_SUITE_KEY") updateCUDoor(stateAfterKey());
    }

    // --- The close-up

    static Thing door() { return cu("anim_clipper/cu_anim_door"); }

    void onCloseupBeforeOpened(Name name) override {
        if (name == closeup) loop(door(), "rain", Rain);
    }

    void onCloseupOpened(Name name) override {
        if (name == closeup) updateCUDoor(door_);
    }

    void updateCUDoor(eCUDoorState state) {
        using enum eCUDoorState;
        door_ = state;
        loop(cu("anim_clipper/anim_bush"), "idle_bush");
        switch (state) {
        case Closed:
        case Locked:
            loop(door(), state == Closed ? "idle_1" : "idle_2", Keyhole);
            enable(cu("cr_handle"), cu("cr_key_consumer"));
            setEnabled(cu("cr_keyhole"), state == Closed);
            break;
        case Uncovering: {
            const bool hasKey = after("FOREST_SUITE_KEY@USED");
            savedDoor.set(hasKey ? Open : Locked);
            play(door(), "action_1", Keyhole).locked().then([this, hasKey] { updateCUDoor(hasKey ? Opening : Locked); });
            break;
        }
        case Opening:
            disable("cr_cu_forest_suite_door");
            savedDoor.set(Open);
            play(door(), "action_2", Leaf).locked().then([this] { updateCUDoor(Open); });
            break;
        case Open:
            loop(door(), "idle_3", Keyhole);
            disable(cu("cr_handle"), cu("cr_keyhole"), cu("cr_key_consumer"));
            closeCU(0.5f);
            break;
        }
    }

    void onCloseupCatcherClickUp(Name name, Name catcher) override {
        if (name != closeup) return;
        if (catcher == "cr_keyhole") updateCUDoor(eCUDoorState::Uncovering);
        if (catcher != "cr_handle") return;
        showIdleBBT("BB_17_15");
        play(door(), "action_wrong", Leaf).locked();
    }

    void onCloseupClosed(Name name) override {
        if (name != closeup || !isDoorOpen()) return;
        play("anim_door_r", "action_1").locked().then([this] {
            hide("anim_door_r");
            show("anim_door_r_idle");
            loop("anim_door_r_idle", "idle_2");
        });
        swapForestDoorHint();
        continueStory();
    }

    // Hints find the door by the first name, and it has moved.
    void swapForestDoorHint() {
        Node *shut = nodeOf("hint_forest"), *open = nodeOf("hint_forest_op");
        if (!shut || !open) return;
        shut->setName("hint_forest_op");
        open->setName("hint_forest");
    }

    // --- Dialogs and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH17_D05") play("CHAR_VOVIR", "action_01", 0).locked().then([this] { loop("CHAR_VOVIR", "idle_2", 0); });
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH17_D06") enable("cr_cu_forest_suite_door", "cr_key_consumer");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("FOREST_DOOR_OPENED") && once(vovirGone)) sendAway("CHAR_VOVIR");
    }
};

const SceneLogic<CH17_Garden> ch17Garden{"GARDEN", {"CH17"}};
