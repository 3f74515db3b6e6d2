/*
 * Declares one room class whose methods are split between the scene and the inside of the
 * wardrobe. Both halves share their progress through the named flags and deeds below, and the
 * class has no data members of its own. A flag set in the closeup, such as buttonPressed,
 * therefore decides what the scene shows and which story step comes next.
 */
#pragma once

#include "Classes/Locations/House/LC_CaveRoom.h"

// Freddie's suite. A jacket in his wardrobe has lost its pin, and a button behind the clothes opens a hatch under the rug.
class CH4_CaveRoom : public LC_CaveRoom {
    static constexpr Flag doorOpen{"DOOR_OPENED"}, buttonPressed{"BUTTON_PRESSED"}, searchClosed{"HO_CAVE_ROOM_DISABLED"};
    // A deed has a mark for its start and one for its end. moveRug sets them through begin and
    // finish, and onLCLogicOpened repairs a move that was cut short.
    static constexpr Deed movingRug{"BEAR_MOVED", "BEAR_DISABLED"};

    static bool keptPin() { return after("LEAVE_PIN@CHOICE"); }
    // Both parts are needed: a glossy pin used after GIVE_PIN does not count as spent here.
    static bool isPinSpent() { return keptPin() && after("GLOSSY_PIN@USED"); }
    // The photo has a different template for each choice, and either one will do.
    static bool hasPhoto() { return after("CAMERA@CAVE_SUITE_EVIDENCES_GIVE_PIN@END") || after("CAMERA@CAVE_SUITE_EVIDENCES_LEAVE_PIN@END"); }

    void onLCLogicOpened() override;
    // Not an override, unlike updateSceneDynamicState, so this class has to call it after changing
    // a flag it draws.
    void updateSceneStaticState();
    void updateSceneDynamicState() override;
    void onCatcherClickUp(Name catcher) override;
    void moveRug();
    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override;
    void onIBItemAdded(Name item) override;
    void onCloseupClosed(Name closeup) override;
    void onBlackBarFinish(Name text) override;
    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue& params) override;
    void onCameraTemplateFinish(Name photo) override;

    // --- Inside the wardrobe (CH4_CaveRoom.Wardrobe.cpp)
    static constexpr const char* hints = "CH04_CAVE_CUPBOARD";
    static constexpr Flag sportOffered{"SPORT_ENABLED"}, jacketChecked{"JACKET_CHECKED"}, checkFollowedUp{"PIN_CHECKED"}, zoomedOut{"ZOOM_COMPLETE"},
        tshirtMoved{"TSHIRT_MOVED"}, towelMoved{"TOWEL_MOVED"};
    static constexpr Flag pinAttached{"PIN_ATTACHED"}, pinCameEarly{"PIN_ATTACHED_EARLY"}, pinCameFromScene{"PIN_CONSUMED_FROM_SCENE"},
        pinTargetsClosed{"PIN_ANIMATION_COMPLETED"}, variantSaved{"PIN_CHOICE_SAVED"};
    // These deeds also carry the hints name and a hint step. movingJacket ends on a Mark::point
    // instead of a plain name.
    static constexpr Deed movingSport{"SPORT_MOVED", "ANIM_1_FINISHED", hints, {"TAP_CLOTH1"}},
        movingJacket{"JACKET_MOVED", Mark::point("CH4_ZOOM_ON_JACKET"), hints, {"TAP_CLOTH2"}},
        checkingJacket{"ANIM_3_STARTED", "ANIM_3_FINISHED", hints, {"TAP_JACKET"}},
        pinning{"ANIM_3_PIN_STARTED", "ANIM_3_PIN_FINISHED", hints, {"PUT_PIN"}};

    // Looked up through cu on each call instead of being kept in a member.
    static Thing clothes() { return cu("anim_clipper/anim_cupboard"); }
    void repairWardrobe();
    void onCloseupBeforeOpened(Name closeup) override;
    void updateCUCupboardVisualState();
    void updateCUCupboardLogicState();
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void push(Name catcher, Name nextCatcher, Name sound, Name track, std::function<void()> sequel);
    void restClothes(Name track);
    void zoomIn();
    void zoomOut();
    void checkJacket();
    void askForPin();
    void pressButton();

    static void saveVariant(Name variant);
    void onInvItemConsumed(Name item) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void onCloseupOpened(Name closeup) override;
    void attachPin();
    void playPinning();
};
