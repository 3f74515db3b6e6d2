// Whoever knocked has taped an envelope to Radoz's door. She goes nowhere else until she has read it.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_PoolPatio : public LC_PoolPatio {
    enum eEnvelopeState { ENVELOPE_SEALED, ENVELOPE_LEFT_TORN, ENVELOPE_RIGHT_TORN, ENVELOPE_OPENED, ENVELOPE_EMPTY };
    enum eTrackIndex { LETTER_TRACK_BASE, LETTER_TRACK_RAIN };
    static constexpr Saved<eEnvelopeState> envelope{"ENVELOPE_STATE"};
    static constexpr Deed tearingLeft{"LEFT_STRIPE_START", "LEFT_STRIPE_FINISH", "CH22_TO_POOL_PATIO", {"22_POOL_CU_LEFT"}},
        tearingRight{"RIGHT_STRIPE_START", "RIGHT_STRIPE_FINISH", "CH22_TO_POOL_PATIO", {"22_POOL_CU_RIGHT"}};
    static constexpr const char* letter = "anim_clipper/anim_letter";

    void onLCLogicOpened() override {
        setCUStateFunc("cu_letter_on_door", [this] { updateCULetterOnDoor(); });
        if (between("BB_22_16@END", "ZIVUZ@BLOCK_ID8@END")) setWaysOpen(false); // left under that text, they are still open
        if (after("ZIVUZ@BLOCK_ID8@END") && !profile().isSceneUnlock("FOYER")) setWaysOpen(true);
        repair(tearingLeft, tearingRight);
        updateSceneStaticState();
        continueStory();
    }

    static void setWaysOpen(bool open) {
        for (const char* scene : {"GOTHIC_ROOM", "FOYER", "COURTYARD"}) open ? unlockScene(scene) : lockScene(scene);
    }

    void updateSceneStaticState() {
        setShown("envelope", envelope != ENVELOPE_EMPTY);
        hide("envelope_first_stripe", "envelope_second_stripe");
    }

    void updateSceneDynamicState() override {
        if (between("BB_22_13@END", "BB_22_14@END")) return showStoryBBT("BB_22_14");
        if (between("LETTER_FROM_DOOR@TAKEN", "BB_22_16@END")) return showStoryBBT("BB_22_16");
    }

    void onIBItemAdded(Name item) override {
        LC_PoolPatio::onIBItemAdded(item);
        if (item == "LETTER_FROM_DOOR") continueStory();
    }

    // --- The close-up

    void updateCULetterOnDoor() {
        const eEnvelopeState state = envelope;
        if (state == ENVELOPE_SEALED || state == ENVELOPE_RIGHT_TORN) setSwipeable(cu("cr_first_stripe"), true);
        if (state == ENVELOPE_SEALED || state == ENVELOPE_LEFT_TORN) setSwipeable(cu("cr_second_stripe"), true);
        setEnabled(cu("cr_envelope_bbt"), state < ENVELOPE_OPENED);
        loop(cu(letter),
             firstOf({{state == ENVELOPE_SEALED, "idle_1"},
                      {state == ENVELOPE_LEFT_TORN, "idle_2_left"},
                      {state == ENVELOPE_RIGHT_TORN, "idle_2_right"},
                      {state == ENVELOPE_OPENED, "idle_3"}}),
             LETTER_TRACK_BASE);
        if (state != ENVELOPE_OPENED) return;
        envelope.set(ENVELOPE_EMPTY);
        updateSceneStaticState();
        disable("cr_cu_letter_on_door");
        receive("LETTER_FROM_DOOR");
        closeCU(1);
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_letter_on_door") loop(cu(letter), "rain", LETTER_TRACK_RAIN);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_first_stripe") tearStripe(catcher, tearingLeft, ENVELOPE_LEFT_TORN, "left");
        if (catcher == "cr_second_stripe") tearStripe(catcher, tearingRight, ENVELOPE_RIGHT_TORN, "right");
    }

    void tearStripe(Name catcher, const Deed& tearing, eEnvelopeState halfTorn, Name side) {
        const bool isFirst = envelope == ENVELOPE_SEALED;
        envelope.set(isFirst ? halfTorn : ENVELOPE_OPENED);
        disable(cu(catcher));
        begin(tearing);
        play(cu(letter), (isFirst ? "action_1_" : "action_2_") + side, LETTER_TRACK_BASE).locked().hudLocked().then([this, &tearing] {
            finish(tearing);
            updateCULetterOnDoor();
        });
    }

    void onNodeActionTrackCompleted(Node* node, Name track) override {
        const bool isStripe = isOneOf(node->getName(), {"first_stripe", "second_stripe"}) && isOneOf(track, {"move", "move_last"});
        if (isStripe || (node->getName() == "envelope_2" && track == "letter")) updateCULetterOnDoor();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_letter_on_door" && envelope == ENVELOPE_EMPTY) continueStory();
    }

    // --- Texts and ways

    void onBlackBarFinish(Name text) override {
        // Already after the first one: the door behind the envelope would take the tap.
        if (isOneOf(text, {"BB_22_14", "BB_22_15"}) && envelope != ENVELOPE_EMPTY) enable("cr_cu_letter_on_door");
        if (text == "BB_22_16") setWaysOpen(false);
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport->checkTeleportSceneID("GOTHIC_ROOM")) playDoorAnimation("door_left_1");
        showIdleBBT("BB_22_17");
    }
};

const SceneLogic<CH22_PoolPatio> ch22PoolPatio{"POOL_PATIO", {"CH22"}};
