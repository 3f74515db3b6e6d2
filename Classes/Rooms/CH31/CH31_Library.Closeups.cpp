#include "Classes/Rooms/CH31/CH31_Library.h"

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/Scripts/Room.h"

void CH31_Library::updateSceneStaticState() {
    setShown("tablecloth", tree == Tree::Covered);
    setShown("tablecloth_on_floor", tree != Tree::Covered);
    setShown("pieces_wrong_order", tree == Tree::PiecesLaid);
    setShown("pieces_right_order", tree == Tree::Solved);
    setShown("drawer_cu/left_door_op", left != Left::Shut);
    setShown("drawer_cu/right_door_op", right == Right::Open);
    setShown("drawer_cu/no_handle_drag", right == Right::NoHandle);
    setShown("drawer_cu/bot_doors_op", bottom == Bottom::Open);
    setShown("album/closed_photo_album", album == Album::Shut);
    setShown("album/page1", album == Album::FirstSpread);
    setShown("album/page2", album.get() >= Album::SecondSpread);
    setShown("album/mam_photo", album == Album::SecondSpread || album == Album::PhotoSeen);
    show("notebook");
}

void CH31_Library::onCloseupBeforeOpened(Name closeup) {
    if (closeup == "cu_family_tree") updateCUFamTree();
    if (closeup == "cu_photo_album") updateCUPhotoAlbum();
    if (closeup == "cu_drawer") updateCUDrawer();
}

void CH31_Library::onCloseupClosed(Name closeup) {
    if (closeup == "cu_family_tree" && between("BB_31_07@END", "BB_31_08@END")) continueStory();
}

void CH31_Library::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup == "cu_family_tree") touchTree(catcher);
    if (closeup == "cu_photo_album") touchAlbum(catcher);
    if (closeup == "cu_drawer") touchDrawer(catcher);
}

// --- The family tree

void CH31_Library::updateCUFamTree() {
    play(cloth(), tree == Tree::Covered ? "idle_1" : "idle_2");
    setEnabled(cu("cr_tablecloth"), tree == Tree::Covered);
    setEnabled(cu("cr_whole_cu"), tree == Tree::Uncovered);
    setEnabled(cu("cr_pieces_consumer_cu"), tree == Tree::Uncovered && after("TREE_PIECES@TAKEN"));
}

void CH31_Library::touchTree(Name catcher) {
    if (catcher == "cr_whole_cu") showIdleBBT(after("TREE_PIECES@TAKEN") ? "BB_31_21" : "BB_31_29");
    if (catcher != "cr_tablecloth") return;
    tree.set(Tree::Uncovered);
    disable(cu(catcher));
    play(cloth(), "action_1").then([this] {
        updateCUFamTree();
        continueStory();
        updateSceneStaticState();
    });
}

void CH31_Library::onCloseupInvItemConsumed(Name closeup, Name item) {
    if (closeup == "cu_family_tree" && item == "TREE_PIECES") layPieces();
}

void CH31_Library::layPieces() {
    tree.set(Tree::PiecesLaid);
    updateSceneStaticState();
    updateCUFamTree();
    disable("cr_pieces_consumer", "cr_cu_family_tree");
    openErrand("MG_FAMILY_TREE", "cr_fam_tree_mg");
    if (!payForPuzzle("MG_FAMILY_TREE")) return closeCU();
    teleportToScene("MG_FAMILY_TREE", "DEFAULT");
}

// --- The album

void CH31_Library::updateCUPhotoAlbum() {
    const Album state = album;
    loop(pages(), {{state == Album::Shut, "idle_1"}, {state == Album::FirstSpread, "idle_2"}, {true, "idle_3"}});
    setSwipeable(cu("cr_open_album"), state == Album::Shut);
    setSwipeable(cu("cr_right_edge"), state == Album::FirstSpread);
    for (const char* picture : {"cr_right_top_bbt", "cr_right_bottom_bbt", "cr_left_bbt"}) setEnabled(cu(picture), state == Album::FirstSpread);
    for (const char* catcher : {"cr_take_photo", "cr_whole_cu_bbt"}) setEnabled(cu(catcher), state == Album::PhotoSeen);
    if (state >= Album::FirstSpread) completeHint("CH31_LIBRARY_CU_PHOTO_ALBUM", "31_LIBRARY_CU_PHOTO_ALBUM_OPEN");
    if (state >= Album::PhotoSeen) completeHint("CH31_LIBRARY_CU_PHOTO_ALBUM", "31_LIBRARY_CU_PHOTO_ALBUM_SCROLL");
    if (state != Album::SecondSpread) return;
    act(cu("anim_clipper"), "zoom_in").locked().then([this] {
        if (checkCUName("cu_photo_album")) showStoryBBT("BB_31_13");
    });
}

void CH31_Library::touchAlbum(Name catcher) {
    if (catcher == "cr_open_album" || catcher == "cr_right_edge") {
        const bool opens = catcher == "cr_open_album";
        album.set(opens ? Album::FirstSpread : Album::SecondSpread);
        disable(cu(catcher), cu("cr_right_top_bbt"), cu("cr_right_bottom_bbt"), cu("cr_left_bbt"));
        play(pages(), opens ? "action_1" : "action_2").locked().then([this] { updateCUPhotoAlbum(); });
    }
    if (catcher == "cr_take_photo") {
        album.set(Album::PhotoTaken);
        disable(cu(catcher), "cr_cu_photo_album");
        receive("PICTURE_OF_MOM");
        play(pages(), "action_3").locked().then([this] { closeCU(0.3f); });
    }
    updateSceneStaticState();
}

// --- The cabinet. The handle from the bottom opens the right door, and the key from there the box on the left.

void CH31_Library::updateCUDrawer() {
    hide(cu("clipp_anim/key_drag"), cu("clipp_anim/handle_drag"));
    updateLeftShelf();
    updateRightShelf();
    updateBottomDoors();
}

void CH31_Library::updateLeftShelf() {
    loop(leftDoor(), {{left == Left::Shut, "idle_1"},
                      {left == Left::Open, "idle_2"},
                      {left == Left::BoxUnlocked, "idle_3"},
                      {left == Left::BoxOpen, "idle_4"},
                      {true, "idle_5"}});
    setSwipeable(cu("cr_left_door_op"), left == Left::Shut);
    setSwipeable(cu("cr_left_door_cl"), left == Left::Open);
    setEnabled(cu("cr_box_bbt"), left == Left::Open);
    setSwipeable(cu("cr_box_open"), left == Left::BoxUnlocked);
    setEnabled(cu("cr_take_cards"), left == Left::BoxOpen);
}

void CH31_Library::updateRightShelf() {
    const bool isKeyUnused = left.get() < Left::BoxUnlocked;
    loop(rightDoor(), {{right == Right::NoHandle, "idle_1"}, {right == Right::Shut, "idle_2"}, {true, "idle_3"}});
    setSlotShown(rightDoor(), "key", isKeyUnused);
    setEnabled(cu("cr_right_door_bbt"), right == Right::NoHandle);
    setEnabled(cu("cr_right_door_op"), right != Right::Open);
    if (right == Right::Shut) enableGestures(cu("cr_right_door_op"));
    setSwipeable(cu("cr_right_door_cl"), right == Right::Open);
    setEnabled(cu("cr_key_dragger"), right == Right::Open && isKeyUnused);
}

// The open left door is in the way of everything down here.
void CH31_Library::updateBottomDoors() {
    const bool isHandleLoose = right == Right::NoHandle;
    setEnabled(cu("cr_bottom_doors_bbt"), left == Left::Open && (bottom == Bottom::Shut || isHandleLoose));
    loop(bottomDoors(), bottom == Bottom::Shut ? "idle_1" : "idle_2");
    setShown(cu("clipp_anim/handle"), isHandleLoose);
    setSwipeable(cu("cr_bottom_doors_op"), bottom == Bottom::Shut && left == Left::Shut);
    setEnabled(cu("cr_handle_dragger"), bottom == Bottom::Open && left == Left::Shut && isHandleLoose);
}

void CH31_Library::moveInDrawer(const Thing& part, Name track) {
    play(part, track).locked().then([this, moved = part.name] {
        if (moved == leftDoor().name) updateLeftShelf();
        if (moved == rightDoor().name) updateRightShelf();
        updateBottomDoors();
        updateSceneStaticState();
        if (left == Left::BoxOpen) continueStory();
        if (left == Left::Empty) closeCU();
    });
}

void CH31_Library::touchDrawer(Name catcher) {
    static constexpr struct {
        const char *catcher, *track;
        Left next;
    } leftMoves[] = {{"cr_left_door_op", "action_1", Left::Open},
                     {"cr_left_door_cl", "action_2", Left::Shut},
                     {"cr_box_open", "action_4", Left::BoxOpen},
                     {"cr_take_cards", "action_5", Left::Empty}};

    if (catcher == "cr_take_cards") {
        receive("TREE_PIECES");
        disable("cr_cu_drawer");
    }
    for (const auto& move : leftMoves) {
        if (catcher != move.catcher) continue;
        left.set(move.next);
        disable(cu(catcher));
        return moveInDrawer(leftDoor(), move.track);
    }
    if (catcher == "cr_right_door_op" && right == Right::NoHandle) return moveInDrawer(rightDoor(), "action_1");
    if (catcher == "cr_right_door_op") {
        right.set(Right::Open);
        keySeen.set();
        moveInDrawer(rightDoor(), "action_3");
    }
    if (catcher == "cr_right_door_cl") {
        right.set(Right::Shut);
        disable(cu("cr_key_dragger"));
        moveInDrawer(rightDoor(), "action_4");
    }
    if (catcher == "cr_bottom_doors_op") {
        bottom.set(Bottom::Open);
        moveInDrawer(bottomDoors(), "action_1");
    }
}

void CH31_Library::onCloseupCatcherClickDown(Name, Name catcher) {
    if (catcher == "cr_key_dragger") {
        setSlotShown(rightDoor(), "key", false);
        playSound("KEY_DRAG");
        carry(cu("clipp_anim/key_drag"), left == Left::Open);
    }
    if (catcher == "cr_handle_dragger") {
        hide(cu("clipp_anim/handle"));
        playSound("HANDLE_DRAG");
        carry(cu("clipp_anim/handle_drag"));
    }
}

void CH31_Library::onDraggerSuccessDragNodeToDest(Node* node) {
    hide(node);
    if (node->getName() == "key_drag") {
        left.set(Left::BoxUnlocked);
        disable(cu("cr_key_dragger"));
        moveInDrawer(leftDoor(), "action_3");
    }
    if (node->getName() == "handle_drag") {
        right.set(Right::Shut);
        disable(cu("cr_handle_dragger"));
        moveInDrawer(rightDoor(), "action_2");
    }
}

void CH31_Library::onDraggerReturnDragNodeToOrigin(Node* node) {
    const bool isKey = node->getName() == "key_drag";
    playSound(isKey ? "KEY_BACK" : "HANDLE_BACK");
    hide(node);
    isKey ? updateRightShelf() : updateBottomDoors();
}

void CH31_Library::generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) {
    if (hint != "CH31_LIBRARY_CU_DRAWER_31_LIBRARY_CU_DRAWER_TAP" || !getCU()) return;
    for (const std::string& zone : getHintedNodeID()) components.push_back(zoneHint(*getCU(), zone));
}

std::vector<std::string> CH31_Library::getHintedNodeID() {
    if (left == Left::Empty) return {};
    if (left.get() >= Left::BoxUnlocked) return {"hint_cu_drawer_box"};
    const bool isLeftOpen = left == Left::Open;
    if (right == Right::Open && isLeftOpen) return {"hint_cu_drawer_key", "hint_cu_drawer_box_drag"};
    if (right == Right::Open) return {"hint_cu_drawer_left_open"};
    if (isLeftOpen && !keySeen) return {"hint_cu_drawer_left_close"};
    if (right == Right::Shut) return {"hint_cu_drawer_right"};
    if (bottom == Bottom::Open) return {"hint_cu_drawer_handle", "hint_cu_drawer_use_handle"};
    return {"hint_cu_drawer_bottom"};
}
