#pragma once

#include "Classes/HiddenObjects/HORoom.h"

// The castle suite: a helmet, a sword box and a guillotine, and a fireplace behind a gate, which heats an iron, a kettle and a letter.
// Two puzzles have a file each: the pill box, and the triangles on the door of the stash.
class HOCastleSuite : public HORoom {
    // --- The room
    void onRoomOpened() override;
    void addDrags();
    void onTap(Name catcher) override;
    void onFound(Name object) override;
    void showGuillotine();
    void onSpineAnimTrackEvent(Name node, Name track, Name event) override;
    HintRules sceneHints() override;
    HintRules closeupHints(Name closeup) override;

    // --- The gate, and what is put into the fire
    bool hasLever() const;
    void showLever();
    void fitLever();
    void showGate();
    void moveGate(bool open);
    bool isShovelInFire() const { return coals.saved && !iron.saved && isHOCanBeTaken("hot_iron"); }
    void showIron();
    void showKettle();
    void showLetter();
    void heatLetter(Name polygon);

    // --- The pill box
    void addPills();
    void showPillBox();
    void dropPill(size_t index);
    HintRules pillHints() const;

    // --- The stash
    void showStash();
    void scrambleTriangles();
    bool isInPlace(size_t triangle) const;
    void releaseTriangle(const QVCatcherNode* catcher);
    HintRules stashHints() const;
    void onCloseupOpened(Name name, GameCloseup* closeup) override;
    void onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherMoved(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherClickUp(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherClickCanceled(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;

    Lid helmet{.saved = {"KNIGHTS_HELMET_OPENED"}, .skeletons = {"anim_helmet"}, .tracks = {.opening = "action_1"}, .opener = "cr_closed_hemlet",
               .price = Price::Interaction, .atOnce = true, .leadsTo = "cu_knights_hemlet"};
    Lid swordBox{.saved = {"SWORD_PULLED_OUT_THE_BOX"}, .skeletons = {"anim_box"}, .tracks = {.opening = "action_1"}, .opener = "cr_sword_box",
                 .price = Price::Interaction, .atOnce = true, .leadsTo = "cu_sword_in_the_box"};
    const Lid guillotine{.saved = {"GUILLOTINE_OMITTED"}, .skeletons = {"anim_guillotine"}, .tracks = {.opening = "action_1"},
                         .opener = "cr_guillotine_raised", .price = Price::Interaction, .holds = {"lime_half"},
                         .works = [this] { return templateNumber() == 4; }, .show = [this] { showGuillotine(); }};

    // True while it is up. What is on it can be taken only while it is down.
    Prop<bool> gate{.saved = {}, .skeleton = "anim_gate", .show = [this] { showGate(); }};
    const Strings onGate{"angel", "dragon", "crown"};

    // The shovel fetches coals, and then fills the iron with them.
    Lid coals{.saved = {"SHOVEL_1_GATHERED"}, .skeletons = {"anim_firwood", "anim_iron"}, .tracks = {.shut = "", .opening = "action_1", .open = ""},
              .works = [this] { return isHOCanBeTaken("hot_iron"); }, .show = [this] { update(iron); }};
    Lid iron{.saved = {"SHOVEL_2_GATHERED"}, .skeletons = coals.skeletons, .tracks = {.shut = "", .opening = "action_2", .open = "idle_3"},
             .holds = {"hot_iron"}, .works = [this] { return isOpen(coals) && isHOCanBeTaken("hot_iron"); }, .show = [this] { showIron(); }};

    Lid water{.saved = {"JUG_GATHERED"}, .skeletons = {"anim_kettle"}, .tracks = {.opening = "action_1", .open = ""},
              .works = [this] { return isHOCanBeTaken("boiling_kettle"); }, .show = [this] { update(kettle); }};
    // True on the fire.
    Prop<bool> kettle{.saved = {"KETTLE_GATHERED"}, .skeleton = "anim_kettle", .rests = {{true, "idle_3"}}, .show = [this] { showKettle(); }};

    Lid stash{.saved = {"HIDDEN_STASH_SOLVED"}, .in = "cu_hidden_stash", .skeletons = {"clipping_door/anim_door"},
              .tracks = {.shut = "", .opening = "action_1"}, .holds = {"handgun", "key_5", "photographic_film", "medal_2"}, .atOnce = true,
              .show = [this] { showStash(); }};

    bool isKettleHeard_ = false, canTurn_ = false;
    std::string letterHeatedBy_;       // the skeleton, until the letter is back
    std::set<std::string> fillingUp_;  // compartments into which a pill is falling
    Vec2 lastTouch_;
};
