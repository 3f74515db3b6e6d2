/*
 * Declares the study room and holds its openable things as data. A Lid names its saved key,
 * skeletons and opening sound, and may add contents, a price and catchers; its works and show
 * callbacks tie it to the room's own methods. The overrides are the entry points, and the private
 * methods behind them are grouped by puzzle. Beyond the saved keys little state is shared: a count
 * of moving balls and two values for the loupe.
 */
#pragma once

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/HiddenObjects/Rooms/Study/MagneticLock.h"

// The study's desk: a drawer, boxes, scales and a document to stamp. Three puzzles have a file each: the magnetic lock on the stash,
// the clock whose hands carry the halves of a moon, and the chart that is read through a loupe.
class HOStudy : public HORoom {
    // --- The desk
    void onRoomOpened() override;
    void showDocument();
    void showPhoto();
    void showScales(bool tipped);
    void onTap(Name catcher) override;
    void onHiddenObjectTaken(HiddenObject* object) override;
    void onFound(Name object) override;
    // Stores the drawer as shut again once nothing is left to find.
    void onAllHiddenObjectsTaken() override { drawer.saved.set(false); }
    HintRules sceneHints() override;
    HintRules closeupHints(Name closeup) override;
    void onCloseupBeforeOpened(Name name, GameCloseup* closeup) override;
    void onCloseupOpened(Name name, GameCloseup* closeup) override;
    void onCloseupClosed(Name name, GameCloseup* closeup) override;

    // --- The lock
    void showLockInScene();
    // Does nothing while balls are moving or another close-up is open, so callers needn't check
    // for either.
    void updateCUMagneticLockState();
    void pressButton(int button);
    void solveLock();
    void onBlackBarFinish(Name text) override;
    // Empty when no button is lit, as on a solved lock.
    std::string anyLitButton() const;

    // --- The clock
    void updateCUClockState();
    void onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherMoved(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void joinMoon();
    void releaseMoon();

    // --- The chart
    void prepareChart(Node& closeup);
    void introduceLoupe();
    void addLoupeTouchListener(Node& loupe);
    bool onLoupeTouchBegan(Node& loupe, const Touch& touch);
    void onLoupeTouchMoved(Node& loupe, const Touch& touch);
    void onLoupeTouchAnyEnd(const Touch& touch, Event& event);
    void initCUMapLoupeDragField(Node& loupe);
    void updateCUMapZoomedMap();
    void updateCUMapBBTCatchers();
    void updateChestBoardPosForNode(const Node* node);
    void onFoundOnChart(const HiddenObject& found);
    void onHiddenObjectSetRecorded(Name object) override { updateCUMapBBTCatchers(); }
    void generateHintsDataForCUInteractiveObjBeforeAutoGenerateHint(Name closeup, Hints& hints) override;

    // Has neither opener nor closer: solveLock sets the saved state and onCloseupClosed starts the
    // opening. The lambdas in this and other lids capture this, so a room must stay at its
    // address.
    const Lid stash{.saved = {"CU_MAG_COMPLETE"}, .skeletons = {"anim_side"}, .openSound = "DRAWER_MECH_OPEN", .atOnce = true,
                    .leadsTo = "cu_hidden_stash", .show = [this] { showLockInScene(); }};
    // Not const, like jewelBox, wallet and photo, because onRoomOpened adjusts its saved state
    // before adding it.
    Lid cigarBox{.saved = {"CIGAR_BOX_OPENED"}, .skeletons = {"anim_cigar"}, .tracks = {.opening = "action_1", .closing = "action_2"},
                 .opener = "cr_cig_open", .closer = "cr_cig_close", .openSound = "CIGAR_BOX_OPEN", .closeSound = "CIGAR_BOX_CLOSE",
                 .holds = {"cuban_cigar"}, .atOnce = true, .interaction = "CIGARETTEBOX"};
    // holds is read in three places: onRoomOpened hides these objects, onFound shows the one taken
    // and sceneHints offers the drawer while some are left.
    const Lid drawer{.saved = {"DRAWER_OPENED"}, .skeletons = {"anim_drawer"}, .tracks = {.opening = "action_1", .closing = "action_2"},
                     .opener = "cr_box_open", .closer = "cr_box_close", .openSound = "DRAWER_OPENS", .closeSound = "DRAWER_CLOSES",
                     .holds = {"ashtray", "beetle", "rune_x3"}, .atOnce = true, .interaction = "DRAWER"};
    Lid jewelBox{.saved = {"HEART_SHAPED_BOX_OPENED"}, .skeletons = {"anim_earring"}, .opener = "cr_heart_open", .price = Price::Interaction,
                 .openSound = "JEWELRY_BOX_OPEN", .holds = {"earrings"}, .atOnce = true, .interaction = "EARRINGBOX",
                 .works = [this] { return isHOCanBeTaken("earrings"); }};
    Lid wallet{.saved = {"WALLET_OPENED"}, .skeletons = {"anim_wallet"}, .opener = "cr_wallet", .price = Price::Interaction,
               .openSound = "OPEN_WALLET", .holds = {"business_card"}, .atOnce = true, .interaction = "OPENWALLET",
               .works = [this] { return isHOCanBeTaken("business_card"); }};
    const Lid document{.saved = {"DOCUMENT_STAMPED"}, .skeletons = {"anim_stamp"}, .tracks = {.shut = "idle_0", .open = "idle_1"},
                       .openSound = "STAMPING", .holds = {"document"}, .works = [this] { return isHOCanBeTaken("document"); },
                       .show = [this] { showDocument(); }};
    // onFound takes the first skeleton as the picture to lift out of anim_clipper, so this path
    // has to stay in front.
    Lid photo{.saved = {"PHOTO_MERGED"}, .in = "cu_hidden_stash", .skeletons = {"photo_whole/anim_clipper/anim_photo"},
              .tracks = {.shut = "idle_0"}, .openSound = "BICYCLE_CONNECT", .holds = {"photo_whole"},
              .works = [this] { return isHOCanBeTaken("photo_whole"); }, .show = [this] { showPhoto(); }};

    // Above zero, presses are ignored and the lock isn't redrawn.
    int ballsMoving_ = 0;
    Vec2 loupeGrabOffset_;
    engine::Rect loupeRange_; // of its position
};
