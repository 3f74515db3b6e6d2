#pragma once

#include "Classes/HiddenObjects/HORoom.h"

// The shed at the overlook, dark at first: a nail to pull, a cupboard, a vise to oil. Its close-ups have a file of their own:
// a box with four keys, a chest with a block to carve, and an organizer that turns.
class HOOverlook : public HORoom {
    enum class Vise { Locked = 0, Oiled = 4, Open = 6 };
    enum class Chest { Latched = 0, Unlatched = 3, Open = 5 };

    // --- The shed
    void onRoomOpened() override;
    void initHOParams();
    void showLight(bool lit);
    void switchLightOn();
    void showHammer();
    void pullNail();
    void showVise();
    void onTap(Name catcher) override;
    void tapVise();
    void onAllHiddenObjectsTaken() override;
    void generateHintsDataForInteractiveObjBeforeAutoGenerateHint(Hints& hints) override;
    HintRules sceneHints() override;

    // --- The close-ups
    void addCloseups();
    void tapInCloseup(Name catcher);
    void onFound(Name object) override;
    HintRules closeupHints(Name closeup) override;

    void addKeys();
    void showWoodBox();
    void tryWrongKey(Name key, Name backSound);
    void returnWrongKey(Name key, Name backSound);

    void showChest();
    void showFigurine();
    void moveChest(Chest state, Name track, Name sound);

    int shelfPosition() const { return std::clamp(shelf.get(), 0, shelfCount - 1); }
    void showShelf();
    void turnShelf(int step);
    void uncover(const Flag& uncovered, Name track, int trackIndex, Name sound);
    void moveShelf(Name track, int trackIndex, Name sound);
    void onCloseupOpened(Name name, GameCloseup* closeup) override;
    void onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherClickUp(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherClickCanceled(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherGestureCompleted(Name name, GameCloseup* closeup, QVCatcherNode* catcher, eQVCatcherType type, Name gesture, Touch* touch,
                                          Event* event) override;
    void excuseTurn(const QVCatcherNode* catcher, Event* event);

    Flag lightOn{"LIGHT_TURN_ON"}, ragOff{"RAG_OFFED"}, littleBoxOpen{"BOX_OPENED"};
    Lid drawer{.saved = {"DRAWER_DOOR_OPENED_"}, .skeletons = {"anim_drawer"}, .tracks = {.opening = "action_1", .closing = "action_2"},
               .opener = "cr_drawer_door_cl", .closer = "cr_drawer_door_op", .openSound = "LEFT_WOOD_OPEN", .closeSound = "LEFT_WOOD_CLOSE",
               .holds = {"mousetrap", "anvil_1", "wire_cutters"}};
    const Prop<Vise> vise{.saved = {"VISE_STATE"}, .skeleton = "anim_vise",
                          .rests = {{Vise::Locked, "idle_1"}, {Vise::Oiled, "idle_1"}, {Vise::Open, "idle_2"}}, .show = [this] { showVise(); }};

    static constexpr Flag keyTurned{"KEY_GATHERED"};
    Lid woodBox{.saved = keyTurned, .in = "cu_wood_box", .skeletons = {"anim_clipper/anim_key"}, .tracks = {.opening = "action_key_4"},
                .holds = {"wheel"}, .works = [this] { return isHOCanBeTaken("wheel") && !isKeyInLock_; }, .show = [this] { showWoodBox(); }};

    const Prop<Chest> chest{.saved = {"CHEST_STATE"}, .in = "cu_metal_chest", .skeleton = "anim_clipper/anim_box",
                            .rests = {{Chest::Latched, "idle_1"}, {Chest::Unlatched, "idle_2"}}, .show = [this] { showChest(); }};
    const Strings inChest{"airship", "horseshoe_1", "anvil_2", "flare_gun"};
    Lid figurine{.saved = {"KNIFE_GATHERED"}, .in = chest.in, .skeletons = {chest.skeleton}, .tracks = {.shut = "", .opening = "action_3", .open = ""},
                 .openSound = "KNIFE_USE", .works = [this] { return isAt(chest, Chest::Open) && isHOCanBeTaken("wooden_figurine"); },
                 .show = [this] { showFigurine(); }};

    static constexpr int shelfCount = 3;
    const Strings onShelves[shelfCount]{{"tape_measure", "scissors"}, {"anvil_3", "gold_tooth", "whistle"}, {"acorn", "eraser", "dart"}};
    Saved<int> shelf{};

    float keyReturnSpeed_ = 0.3f; // seconds for the screen's height
    bool isNailPulled_ = false, isKeyInLock_ = false, isShelfMoving_ = false;
};
