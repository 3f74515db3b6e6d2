#pragma once

#include "Classes/HiddenObjects/HORoom.h"

#include <bitset>

// The vault's curiosities: a cuckoo clock, a mechanism, an evolution ladder, an astrolabe, a painting and a pharaoh's skull. Its close-ups
// hold a gate that a sword opens, a pyramid under a rag, and four strips that make two pictures.
class HOVault : public HORoom {
    enum class Pyramid { Apart = 0, Assembled = 3, Open = 5 };

    // --- The vault
    void onRoomOpened() override;
    Lid figure(const char* flag, int number);
    void showLadder();
    void moveBellOnPaintings(bool up);
    void onTap(Name catcher) override;
    void onFound(Name object) override;
    void onAllHiddenObjectsTaken() override;
    HintRules sceneHints() override;

    // --- The gate and the pyramid
    void addCloseupProps();
    void showSword();
    void showPyramid();
    void tapPyramid();
    HintRules closeupHints(Name closeup) override;

    // --- The strips, numbered from 1
    static constexpr int stripCount = 4;
    static bool isRaised(int strip);
    void setInitPuzzleStates();
    void pressStripButton(int strip);
    void updatePuzzleGatherables();
    void updatePuzzleHOElementsVisibility();
    void updatePuzzleOnScene();
    HintRules stripHints() const;

    Condition wanted(const char* object) { return [this, object] { return isHOCanBeTaken(object); }; }

    const Lid::Tracks tracks{.opening = "action_1", .closing = "action_2"};
    const Lid clock{.saved = {"CUCKOO_SHOWN"}, .skeletons = {"anim_cuckoo"}, .tracks = tracks, .opener = "cr_cuckoo_key", .price = Price::Interaction,
                    .holds = {"cuckoo"}, .works = wanted("cuckoo"),
                    .show = [this] { setTouchable("cr_cuckoo_bbt", isShut(clock) && isHOCanBeTaken("cuckoo")); }};
    const Lid mechanism{.saved = {"MECH_ROTATED"}, .skeletons = {"anim_bracelet"}, .tracks = tracks, .holds = {"beads_bracelet"},
                        .works = wanted("beads_bracelet")};
    // A figure is "open" when it stands on the ladder.
    const std::array<Lid, 2> figures{figure("FIRST_FIGURE_PLACED", 1), figure("SECOND_FIGURE_PLACED", 2)};
    const Lid galaxy{.saved = {"GALAXY_OPEN"}, .skeletons = {"anim_blue_topaz"}, .tracks = tracks, .opener = "cr_galaxy", .closer = "cr_galaxy",
                     .holds = {"blue_topaz"}};
    const Lid painting{.saved = {"PAINTING_UP"}, .skeletons = {"anim_bell"}, .tracks = tracks, .opener = "cr_painting_up", .closer = "cr_painting_bot",
                       .holds = {"dagger"}, .onMove = [this](bool up) { moveBellOnPaintings(up); }};
    const Lid skull{.saved = {"EYE_INSTALED"}, .skeletons = {"anim_pharaon"}, .tracks = tracks, .holds = {"pharaon_whip"}, .works = wanted("pharaon_whip")};

    // The sword goes in, and then the gate opens; they are saved as one.
    const Lid sword{.saved = numbered("GATE_STATE", 4), .in = "cu_lost_ark", .skeletons = {"anim_sword"}, .tracks = tracks, .works = wanted("hairpin_2"),
                    .onMove = [this](bool) { gateWaitsForSword_ = true; }, .show = [this] { showSword(); }};
    const Lid gate{.saved = sword.saved, .in = "cu_lost_ark", .skeletons = {"anim_gate"}, .tracks = tracks, .holds = {"hairpin_2"}};
    const Lid rag{.saved = {"RAG_PULLED"}, .in = "cu_overseers_statue", .skeletons = {"anim_rag_clip/anim_rag"}, .tracks = tracks, .opener = "cr_rag",
                  .price = Price::Interaction, .holds = {"keys"}, .show = [this] { showPyramid(); }};
    const Prop<Pyramid> pyramid{.saved = {"PYRAMID_STATE"}, .in = "cu_overseers_statue", .skeleton = "anim_pyramid_clip/anim_pyramid",
                                .rests = {{Pyramid::Apart, "idle_1"}, {Pyramid::Assembled, "idle_2"}, {Pyramid::Open, "idle_3"}},
                                .show = [this] { showPyramid(); }};

    std::bitset<stripCount + 1> movingStrips_;
    bool gateWaitsForSword_ = false;
};
