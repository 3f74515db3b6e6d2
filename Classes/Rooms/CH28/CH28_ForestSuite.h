/*
 * Declares one room's script for a chapter that takes effect here once either confession comic has
 * ended. The hand and UI fields last as long as the object, while the positions of the three
 * cupboard parts are saved. Touches, items, windows, dialogs and curtains come in through the
 * overrides.
 */
#pragma once

#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Locations/House/LC_ForestSuite.h"

// Zod's confession takes Vovir's breath away. Radoz finds her inhaler, and then a full canister for it.
class CH28_ForestSuite : public LC_ForestSuite, private GuiManagerListener {
public:
    CH28_ForestSuite();

private:
    enum class eHandState { Away, Waiting, Rising, Refilling };
    // Not a Saved value, so a new object starts with the hand Away, whatever it was doing when the
    // last one went.
    eHandState handState_ = eHandState::Away;
    bool hideUIPending_ = false; // until the pause window closes
    bool holdsInventoryBar_ = false;

    static bool logicStartCondition() { return after("CS_CONFESSION_A@END") || after("CS_CONFESSION_B@END"); }

    void onLCLogicOpened() override;
    void sideSceneDependencies();
    void updateVovirIdleStates();
    void updateZodIdleStates();
    void updateSceneDynamicState() override;

    void zodMoves(Name action);
    void vovirMoves(Name action);
    void vovirInhales();
    void onQVCharSATouched(Name character, Name state) override;
    void onCatcherClickUp(Name catcher) override;
    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override;
    void onIBItemAdded(Name item) override;
    void onInvItemConsumed(Name item) override;

    void switchHandState(eHandState state);
    void setUIVisible(bool visible);
    void holdInventoryBar(bool held);
    void onWindowStartClose(Name window) override;
    void onWindowOpened(Name window) override;
    void generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) override;

    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onSceneCurtainFadeInFinish(Name curtain) override;
    void onSceneCurtainFadeOutFinish(Name curtain) override;
    // Lets go of the bar whichever scene comes next, so that a hold doesn't outlast the visit.
    void onLeaveCurrentScene(Name nextScene) override { holdInventoryBar(false); }

    // --- The cupboard. A part is saved as where it is going.

    enum class Position { Shut, Open = 2 };
    struct Part {
        Saved<Position> position;
        const char *skeleton, *opening, *open, *closing;
        const char *opener, *closer;
        const char *seenOpen, *seenShut; // in the scene

        // True from the moment the opening is saved, while the part may still be moving. A stored
        // 1 would read as not open.
        bool isOpen() const { return position == Position::Open; }
    };
    // Const, though their positions change: Saved can be set through a constant object.
    static const Part upBox, leftDoor, rightDoor;

    void updateCupboardState();
    void updateCUCupboardState();
    void updateCupboardCatchers();
    void move(const Part& part);
    void takeInhaler();
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
};
