#pragma once

#include "Classes/HiddenObjects/HORoom.h"

// The gothic suite's wardrobe. Its two central doors swing over the side compartments, so what can be reached depends on all four.
// Inside are a doll house with a witch to dress, a jewellery shelf whose drawers block one another, and a rail of hangers.
class HOGothicRoom : public HORoom {
    enum class Hangers { Home = 0, OneShifted = 3, BothShifted = 6 };

    // How a door or a drawer must stand. Lists of them are in the order in which that can be brought about.
    struct Need {
        const Lid* lid;
        bool open;
    };
    using Needs = std::vector<Need>;
    struct Place {
        Strings objects;
        Needs needs;
    };

    // --- The wardrobe
    void onRoomOpened() override;
    void readHOParams();
    void initStates();
    bool isMet(const Needs& needs) const;
    void showWardrobe();
    void showGiftBox();
    void showDollHouse();
    void openGreenBag();
    void useOpenBagTracks();
    void forgiveDoorTouch(const QVCatcherNode* catcher, Event* event);
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherGestureCompleted(QVCatcherNode* catcher, eQVCatcherType type, Name gesture, Touch* touch, Event* event) override;
    void onTap(Name catcher) override;
    void onFound(Name object) override;
    void onHiddenObjectSetRecorded(Name object) override { showWardrobe(); }
    void onAllHiddenObjectsTaken() override;

    // --- Close-ups
    void addCloseupProps();
    void onCloseupOpened(Name name, GameCloseup* closeup) override;
    void hideDrawn(Name skeleton, const Strings& objects);
    int countWitchPieces() const { return hat.saved + broom.saved + dress.saved; }
    void showWitch();
    void takeWitch();
    void showDrawers();
    void loopCat();
    void openMedallion();
    void showHangers();
    void shiftHangers(bool toRight);

    // --- Hints
    HintRules sceneHints() override;
    HintRules closeupHints(Name closeup) override;
    void addSteps(HintRules& rules, bool wanted, const Needs& needs) const;
    HintRule stepTo(const Need& need) const;
    HintRules hangerHints() const;
    HintRules dollHouseHints() const;
    void generateHintsDataForInteractiveObjAfterAutoGenerateHintFailed(Hints& hints) override;

    static constexpr Flag seeded{"HO_STATES_INITED"}, mirrorTurned{"MIRROR_ROTATED"}, medallionOpened{"MEDALLION_OPENED"};
    Flag bagOpened{"GREEN_BAG_STATE"};

    const Then showDoors = [this] { showWardrobe(); };
    Lid leftSide{.saved = numbered("LEFT_SIDE_DOOR_ST", 2), .skeletons = {"anim_door_left"}, .opener = "cr_left_side_door", .locks = true,
                 .hint = "LEFT_SIDE_DOOR", .show = showDoors};
    Lid rightSide{.saved = numbered("RIGHT_SIDE_DOOR_ST", 2), .skeletons = {"anim_door_right"}, .opener = "cr_right_side_door", .locks = true,
                  .hint = "RIGHT_SIDE_DOOR", .show = showDoors};
    Lid leftCentre{.saved = numbered("LEFT_CENTRAL_DOOR_ST", 2), .skeletons = {"anim_c_door_left"},
                   .tracks = {.opening = "action_1_bag_closed", .closing = "action_2_bag_closed"}, .opener = "cr_left_centr_door_op",
                   .closer = "cr_left_centr_door_cl", .locks = true, .hint = "LEFT_CENTRAL_DOOR", .show = showDoors};
    const Lid rightCentre{.saved = numbered("RIGHT_CENTRAL_DOOR_ST", 2), .skeletons = {"anim_c_door_right"},
                          .tracks = {.opening = "door_action_1", .closing = "door_action_2"}, .opener = "cr_right_centr_door_op",
                          .closer = "cr_right_centr_door_cl", .locks = true, .hint = "RIGHT_CENTRAL_DOOR", .show = showDoors};
    Lid giftBox{.saved = {"GIFTBOX_GATHERED"}, .skeletons = {"anim_bow"}, .locks = true, .show = showDoors};
    Lid mirror{.saved = mirrorTurned, .skeletons = {"anim_mirror"}, .opener = "cr_mirror_op", .locks = true, .show = showDoors};
    Lid dollHouse{.saved = {"DOLLHOUSE_OPENED"}, .skeletons = {"anim_dollhouse"}, .opener = "cr_doll_house", .locks = true, .show = showDoors};

    const Needs leftOpen{{&leftCentre, true}}, rightOpen{{&rightCentre, true}};
    const Needs inLeftSide{{&leftCentre, false}, {&leftSide, true}}, inRightSide{{&rightCentre, false}, {&rightSide, true}};
    const std::vector<Place> compartments{
        {{"bridal_veil", "cathedral", "flower_crown", "make_up_box", "suspenders", "spider_web", "phoenix", "croissant", "headphones", "pointe_shoes",
          "plague_mask"},
         rightOpen},
        {{"skeleton", "ghost_2", "spirit_board", "wolf", "sock_2", "epilator"}, leftOpen},
        {{"black_rose_3", "pomegranate", "gargoyle"}, {{&leftCentre, false}}},
        {{"ghost_3", "placeholder", "carriage", "scroll"}, inLeftSide},
        {{"chimney", "piggy_bank", "top_hat", "peppermint_candy"}, {{&leftSide, true}}},
        {{"crystal_shoe", "mandrake", "wet_wipes"}, {{&rightSide, true}}},
        {{"wig", "magic_wand"}, inRightSide},
        {{"dove"}, {{&rightCentre, false}}},
        {{"heart"}, {{&rightCentre, false}, {&leftCentre, false}}}};

    const Lid curtain{.saved = {"CURTAIN_OPENED"}, .in = "cu_dollhouse", .skeletons = {"anim_shower_curtain"}, .tracks = {.opening = "action_1"},
                      .opener = "cr_curtain_op", .holds = {"soap_bubbles"}, .locks = true, .show = [this] { setShown("curtain_cl", !isOpen(curtain)); }};
    const Lid lowerBlind{.saved = {"BOT_JALOUSIE_STATE"}, .in = "cu_dollhouse", .skeletons = {"anim_blinds_down"}, .tracks = {.opening = "action_1"},
                         .opener = "cr_bot_jalousie_up", .holds = {"bird_cage"}, .locks = true,
                         .show = [this] { setShown("cu_jalousie_d_1", !lowerBlind.saved); }};
    const Lid upperBlind{.saved = {"UP_JALOUSIE_STATE"}, .in = "cu_dollhouse", .skeletons = {"anim_blinds_up"}, .tracks = {.opening = "action_1"},
                         .opener = "cr_up_jalousie_up", .holds = {"cello"}, .locks = true,
                         .show = [this] { setShown("cu_jalousie_up_1", !upperBlind.saved); }};
    const Lid closet{.saved = {"WARDROBE_OPENED"}, .in = "cu_dollhouse", .skeletons = {"anim_door"}, .tracks = {.opening = "action_1"},
                     .opener = "cr_wardrobe_op", .locks = true, .show = [this] { showWitch(); }};
    Lid witchPiece(const char* flag, Name name, int index);
    const Lid dress = witchPiece("JACKET_ON", "jacket", 1), broom = witchPiece("BROOM_ON", "broom", 2), hat = witchPiece("HAT_ON", "hat", 3);

    Lid drawer(const char* flag, Name skeleton, Name catchers, Name hint, Lid::Tracks tracks = {.opening = "action_1", .closing = "action_2"});
    const Lid leftDrawer = drawer("LEFT_SHELF_OP", "left", "left", "FIRST_SHELF");
    const Lid centreDrawer = drawer("CENTER_SHELF_OP", "center", "center", "SECOND_SHELF",
                                    {"drawer_idle_1", "drawer_action_1", "drawer_idle_2", "drawer_action_2", 0});
    const Lid rightDrawer = drawer("RIGHT_SHELF_OP", "right", "right", "THIRD_SHELF");
    const Lid bottomDrawer = drawer("BOTTOM_SHELF_OP", "bottom", "bot", "BOTTOM_SHELF");

    const Needs inCentreDrawer{{&leftDrawer, false}, {&centreDrawer, true}};
    const std::vector<Place> drawerPlaces{{{"dna_sample", "thimble", "usb_cable", "devils_horn"}, {{&leftDrawer, true}}},
                                          {{"black_rose_2"}, {{&leftDrawer, false}, {&centreDrawer, false}, {&bottomDrawer, true}}},
                                          {{"sharpener", "key_card_replicator"}, {{&leftDrawer, false}, {&bottomDrawer, true}}},
                                          {{"sewing_thread", "gothic_key", "cat"}, inCentreDrawer},
                                          {{"perfume"}, {{&leftDrawer, false}, {&centreDrawer, false}, {&rightDrawer, true}}},
                                          {{"mandrake"}, {{&leftDrawer, false}, {&centreDrawer, false}, {&bottomDrawer, false}}}};

    const Prop<Hangers> hangers{.saved = {"HANGER_STATE"}, .in = "cu_hangers", .skeleton = "anim_clipper/anim_hanger",
                                .rests = {{Hangers::Home, "idle_1"}, {Hangers::OneShifted, "idle_2"}, {Hangers::BothShifted, "idle_3"}},
                                .locks = true, .show = [this] { showHangers(); }};
    Lid jacket{.saved = {"TOP_OPENED"}, .in = "cu_hangers", .skeletons = {"anim_clipper/anim_jacket"}, .opener = "cr_jacket",
               .price = Price::Interaction, .locks = true, .show = [this] { showHangers(); }};

    bool isMemory_ = false, isDollHouseCovered_ = false;
    bool bagMoves_ = false, medallionMoves_ = false, witchIsBeingDressed_ = false;
};
