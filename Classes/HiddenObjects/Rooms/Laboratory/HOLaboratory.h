#pragma once

#include "Classes/HiddenObjects/HORoom.h"

// The laboratory: water to boil on a burner that has no gas yet, a fridge door to clean, lockers, a cell with a key card, and an x-ray in
// three parts. Its close-ups hold a container to smash, a laptop with a gallery, and a device whose windows cover its readings.
class HOLaboratory : public HORoom {
    enum class Balloon { InBox, Carried, Fixed };
    enum class Burner { NoGas = 0, Cold = 3, Burning = 5 };
    enum class Flask { OnShelf = 0, OnBurner = 3, Boiled = 5 };
    enum class Card { Lying = 0, Carried = 1, Used = 3 };

    struct sLaptopPhoto {
        std::string name;
        Strings objects;
    };
    struct sWindow {
        LidFlag closed;
        std::string node;
        Strings objects;
        bool isClosing = false;
    };

    // --- The room
    void onRoomOpened() override;
    void initInteractiveStates();
    Lid xRayPhoto(const char* flag, int number);
    void showXRay();
    void setCard(Card state);
    void onTap(Name catcher) override;
    void onFound(Name object) override;
    void onHiddenObjectSetRecorded(Name object) override { showArchive(); }
    void showArchive() { setReachable("cu_pulse", isShut(archive)); }
    HintRules sceneHints() override;

    // --- The burner
    void addBurner();
    void setBalloon(Balloon state);
    void showBurner();
    void showFlask();
    void showBurnerCatchers();
    void placeFlask();
    void turnGas();
    void putOutFlame();
    void remarkOnBurner();
    void onSpineAnimTrackComplete(Name node, Name track) override;

    // --- Close-ups
    void addCloseupProps();
    void onCloseupBeforeClosed(Name name, GameCloseup* closeup) override;
    void showContainer();
    void showCD();
    void initLaptopPhotos();
    void showLaptopScreen();
    void showPhoto(int index);
    void restartTrack(Name node, Name track);
    void browse(int step);
    void showWindows();
    void closeWindow(sWindow& window);
    HintRules closeupHints(Name closeup) override;
    HintRules laptopHints() const;

    static constexpr Saved<Balloon> balloon{"BALON_STATE"};
    static constexpr Saved<Card> card{"CARD_STATE"};
    const LidFlag sprayerUsed = numbered("SPRAY_STATE", 3), galleryOn = numbered("LAPTOP_STATE", 2);

    const Lid bananaBox{.saved = numbered("BANANA_STATE", 3), .skeletons = {"anim_banana_box"}, .holds = {"banana"}};
    const Lid gasBox{.saved = numbered("BOX_WITH_GAS_STATE", 2), .skeletons = {"anim_gas_box"}, .tracks = {.opening = "action_1"},
                     .opener = "cr_box_with_balons", .works = [this] { return isTemplateHO("boiled_water"); },
                     .show = [this] { setBalloon(balloon); }};
    const Prop<Burner> burner{.saved = {"GAS_FIRE_STATE"}, .skeleton = "anim_gas",
                              .rests = {{Burner::NoGas, "idle_0"}, {Burner::Cold, "idle_balon_on"}, {Burner::Burning, "idle_flame_on"}},
                              .show = [this] { showBurner(); }};
    const Prop<Flask> flask{.saved = {"WATER_CUP_STATE"}, .skeleton = "anim_flask",
                            .rests = {{Flask::OnBurner, "idle_flame_off"}, {Flask::Boiled, "idle_boiling"}}, .show = [this] { showFlask(); }};
    const Lid cell{.saved = numbered("CELL_STATE", 2), .skeletons = {"anim_glowing_door"}, .tracks = {.opening = "action_1"}, .opener = "cr_liquid_open",
                   .holds = {"glowing_liquid"}, .works = [] { return card == Card::Used; },
                   .show = [this] { setTouchable("cr_liquid_close", isOpen(cell)); }};
    const Lid locker{.saved = numbered("DOOR_SPRAY_STATE", 2), .skeletons = {"anim_door_spray"}, .tracks = {"idle1", "action_1", "idle2", "action_2"},
                     .opener = "cr_door_spray_op", .closer = "cr_door_spray_cl", .works = [this] { return !isHOCanBeTaken("crutch"); },
                     .show = [this] { setTouchable("cr_spray_drag", fridge.works() && isShut(fridge)); }};
    const Lid fridge{.saved = numbered("ANALYSIS_DOOR", 2), .skeletons = {"anim_spray_door"}, .leadsTo = "cu_analysis",
                     .works = [this] { return isCUEnabled("cu_analysis") && isOpen(locker); },
                     .show = [this] { setTouchable("cr_right_door_bbt", isCUEnabled("cu_analysis") && !fridge.saved); }};
    const Lid archive{.saved = numbered("ARCHIVE_DOOR_STATE", 3), .skeletons = {"anim_door"}, .tracks = {.opening = "action_1", .closing = "action_2"},
                      .opener = "cr_archive_closed_door", .closer = "cr_archive_open_door", .hides = {"tablet", "spring_balance"},
                      .leadsTo = "cu_archive", .liesOver = "cu_archive", .hint = "OPEN_LARGE_LOCKER", .show = [this] { showArchive(); }};
    // A part is "open" when it is on the light box.
    const std::array<Lid, 3> xRay{xRayPhoto("XRAY_PHOTO_1", 1), xRayPhoto("XRAY_PHOTO_2", 2), xRayPhoto("XRAY_PHOTO_3", 3)};

    const Lid container{.saved = numbered("SYRINGE_STATE", 3), .in = "cu_analysis", .skeletons = {"anim_cup"}, .tracks = {.opening = "action_1"},
                        .holds = {"syringe"}, .works = [this] { return isTemplateHO("syringe"); }, .show = [this] { showContainer(); }};
    const Lid cd{.saved = numbered("CD_STATE", 3), .in = "cu_laptop", .skeletons = {"anim_laptop"}, .tracks = {"idle_2", "action_2", "idle_3"},
                 .show = [this] { showCD(); }};

    // The first lies under the second. The third stays closed from one template to the next.
    std::array<sWindow, 3> windows_{{{numbered("WINDOW_1", 2), "w1", {"virus", "wave_function"}},
                                     {numbered("WINDOW_2", 2), "w2", {"fingerprint"}},
                                     {numbered("WINDOW_3", 2, "GLOBAL"), "w3", {"blood_cell"}}}};
    std::vector<sLaptopPhoto> photos_;
    bool lightsOnceFlaskRests_ = false, boilsOnceFlaskRests_ = false;
};
