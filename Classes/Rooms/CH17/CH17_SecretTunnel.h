#pragma once

#include "Classes/Locations/House/LC_SecretTunnel.h"

#include <optional>

// Radoz lights an oil lamp, and finds a door whose two rings each want an insignia and half a turn.
class CH17_SecretTunnel : public LC_SecretTunnel {
    static constexpr Deed scaringBat{"BAT_FLEW_AWAY_START", "BAT_FLEW_AWAY_END"};
    static constexpr const char *lampCloseup = "cu_oil_lamp", *doorCloseup = "cu_door";

    void onLCLogicOpened() override;
    void updateSceneStaticState();
    void switchOffLight();
    void updateSceneDynamicState() override;
    void scareBat(float delay);
    void onCatcherClickUp(Name catcher) override;
    void onIBItemAdded(Name item) override;
    void onInvItemConsumed(Name item) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void onCloseupOpened(Name closeup) override;
    void onCloseupClosed(Name closeup) override;
    void onCloseupCatcherClickDown(Name closeup, Name catcher) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onBlackBarFinish(Name text) override;
    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override;
    void onCameraTemplateFinish(Name) override { continueStory(); }
    void onBeforeTeleportToScene(std::string& scene, std::string&) override;
    void onLeaveCurrentScene(Name) override;

    // --- The lamp. A step counts from its start, and nothing can be touched until it ends.

    enum eAnimTunnelIndex { Lamp, Bottle };
    static constexpr Flag lampShaken{"LAMP_SHAKED"}, glassOff{"GLASS_REMOVED"}, valveTurned{"CIRCLE_ROTATED"}, oilPoured{"OIL_POURED_INTO_LAMP"},
        coverOn{"COVER_PUT_ON_LAMP"}, lampLit{"LAMP_LIT"};
    static constexpr const char* lampHints = "CH17_COMPLETE_CU_LAMP";

    static Thing lamp() { return cu("anim_clipper/anim_tunnel"); }
    static Thing part(Name name) { return cu("anim_clipper/content/" + name); }
    void updateCUOilLamp();
    void updateCUOilLampCatchers();
    void updateCUOilLampVisualState();
    void updateCUOilLampBBTs();
    void onLampTapped(Name catcher);
    void workOnLamp(const Flag& done, Name hint, Name track, eAnimTunnelIndex index);
    void pourOilIntoLamp() { workOnLamp(oilPoured, "HT_USE_OIL_CU", "bottle_action_1", Bottle); }
    void lightLamp();
    void onLampPressed(Name catcher);
    void onDraggerSuccessDragNodeToDest(Node* node) override;
    void onDraggerReturnDragNodeToOrigin(Node* node) override;
    void onSpineAnimTrackEvent(Name node, Name track, Name event) override;

    int sparksCount_ = 0;

    // --- The door

    struct Ring {
        const char *item, *consumer, *hint, *aloneText;
        const char *skeleton, *tracks, *catcher, *sound, *hintZone;
        Flag consumerOffered, hasInsignia, isRight;
        Saved<float> turn; // as a share of a whole one

        bool isGiven() const { return after(item + std::string("@USED")); }
        std::string track(const char* name) const { return tracks + std::string(name); }
    };
    static constexpr Ring rings[]{
        {"SKULL_INSIGNIA", "cr_scull_consumer", "HT_INSIGNIAS_INSERTING_2", "BB_17_34",
         "anim_inner_circle", "skull_", "cr_inner_circle", "CU_DOOR_ROTATE_INNER", "hint_in_inner",
         {"SKULL_CONSUMER_ENABLED"}, {"SKULL_USED"}, {"INNER_CIRCLE_IN_FINAL_POS"}, {"INNER_CIRCLE_TIME"}},
        {"TREE_INSIGNIA", "cr_tree_consumer", "HT_INSIGNIAS_INSERTING_1", "BB_17_33",
         "anim_outer_circle", "plate_", "cr_outer_circle", "CU_DOOR_ROTATE_OUTER", "hint_in_outer",
         {"TREE_CONSUMER_ENABLED"}, {"TREE_USED"}, {"OUTER_CIRCLE_IN_FINAL_POS"}, {"OUTER_CIRCLE_TIME"}},
    };
    static constexpr Flag doorTried{"TRIED_TO_OPEN_DOOR"}, ringsTouched{"CIRCLES_START_ROTATION"}, doorUnlocked{"CIRCLES_IN_FINAL_STATE"},
        doorOpened{"DOOR_OPENED"};

    static bool areBothGiven() { return rings[0].isGiven() && rings[1].isGiven(); }
    // By its item or its catcher; null for any other name.
    static const Ring* ringOf(Name name);
    static Thing door() { return cu("anim_clipper/anim_door"); }
    // Running, also if it was held at an angle.
    Node* released(const Ring& ring) const;
    BSpineAnimation* skeletonOf(const Ring& ring) const;
    void updateCUDoor();
    void updateCUDoorCatchers();
    void updateCUDoorVisualState();
    void updateCUDoorStory();
    void onDoorTapped(Name catcher);
    void tryToOpenDoor();
    void rattleRings();
    void openDoor();
    void useGivenInsignia();
    void useInsignia(const Ring& ring);
    void onCloseupCatcherMoved(Name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override;
    void onCloseupCatcherClickCanceled(Name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) override;
    void rotateCircle(BSpineAnimation& skeleton, const Node& catcher, const Touch& touch);
    void grind(const Ring& ring, float seconds);
    void letGo(const Ring& ring);
    bool updateCircleFinalPos(const Ring& ring);
    void recheckCUDoorFinalCondition();
    void generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) override;

    std::optional<Vec2> lastFinger_; // a catcher keeps quiet about tiny moves, so the touch's previous place won't do
    bool hasTurned_ = false;         // since the finger came down
    std::string grinding_;           // the sound of a ring that is being turned
};
