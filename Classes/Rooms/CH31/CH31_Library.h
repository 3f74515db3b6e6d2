#pragma once

#include "Classes/Locations/House/LC_Library.h"

// Zivuz opens the sapphire ring. Left alone, Radoz pieces his family tree together, and finds her mother in his album.
class CH31_Library : public LC_Library {
    static constexpr Flag firstVisit{"LOGIC_A_INITED"}, secondVisit{"LOGIC_B_INITED"};

    void onLCLogicOpened() override;
    void sideSceneDependencies();
    void updateSceneDynamicState() override;
    void onQVCharSATouched(Name character, Name state) override;
    void onIBItemAdded(Name item) override;
    void onInvItemConsumed(Name item) override;
    void onCameraTemplateFinish(Name photo) override;
    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onCSStartShowFirstPage(Name cutscene) override;
    void onCSFinishShowLastPage(Name cutscene) override;
    void onCSEnded(Name cutscene) override;
    void onSceneCurtainFadeInFinish(Name curtain) override;
    void onSceneCurtainFadeOutFinish(Name curtain) override;
    void onSceneCustomScrollFinished(Name scroll) override;
    void updateCharsIdleStates();

    // --- The close-ups. A move saves the state that it leads to as it begins; the numbers left out are those of the moves.

    enum class eCUFamTreeState { Covered, Uncovered = 2, PiecesLaid, Solved = 5 };
    enum class eCUPhotoAlbumState { Shut, FirstSpread = 2, SecondSpread = 4, PhotoSeen, PhotoTaken };
    enum class eCUDrawerLeftShelfState { Shut, Open = 2, BoxUnlocked = 5, BoxOpen = 7, Empty = 9 };
    enum class eCUDrawerRightShelfState { NoHandle, Shut = 2, Open = 5 };
    enum class eCUDrawerBottomDoorsState { Shut, Open = 2 };
    using Tree = eCUFamTreeState;
    using Album = eCUPhotoAlbumState;
    using Left = eCUDrawerLeftShelfState;
    using Right = eCUDrawerRightShelfState;
    using Bottom = eCUDrawerBottomDoorsState;

    static constexpr Saved<Tree> tree{"CU_FAM_TREE_STATE"};
    static constexpr Saved<Album> album{"CU_PHOTO_ALBUM_STATE"};
    static constexpr Saved<Left> left{"CU_L_DOOR_STATE"};
    static constexpr Saved<Right> right{"CU_R_DOOR_STATE"};
    static constexpr Saved<Bottom> bottom{"CU_B_DOORS_STATE"};
    static constexpr Flag keySeen{"IS_CU_R_DOOR_FIRST_OPEN"};

    static Thing cloth() { return cu("clip_anim/anim_cloth"); }
    static Thing pages() { return cu("anim_clipper/content/anim_album"); }
    static Thing leftDoor() { return cu("clipp_anim/anim_driver_l"); }
    static Thing rightDoor() { return cu("clipp_anim/anim_driver_r"); }
    static Thing bottomDoors() { return cu("clipp_anim/anim_driver_d"); }

    void updateSceneStaticState();
    void onCloseupBeforeOpened(Name closeup) override;
    void onCloseupClosed(Name closeup) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;

    void updateCUFamTree();
    void touchTree(Name catcher);
    void layPieces();
    void updateCUPhotoAlbum();
    void touchAlbum(Name catcher);
    void updateCUDrawer();
    void updateLeftShelf();
    void updateRightShelf();
    void updateBottomDoors();
    void touchDrawer(Name catcher);
    void moveInDrawer(const Thing& part, Name track);
    void onCloseupCatcherClickDown(Name closeup, Name catcher) override;
    void onDraggerSuccessDragNodeToDest(Node* node) override;
    void onDraggerReturnDragNodeToOrigin(Node* node) override;
    void generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) override;
    static std::vector<std::string> getHintedNodeID();
};
