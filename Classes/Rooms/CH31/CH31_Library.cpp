#include "Classes/Rooms/CH31/CH31_Library.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH31_Library::onLCLogicOpened() {
    if (after("DLG_CH31_D04@END") && reportOnce("CH31_ZIVUZ_GONE")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    sideSceneDependencies();
    updateCharsIdleStates();
    updateSceneStaticState();
    continueStory();
}

void CH31_Library::sideSceneDependencies() {
    if ((after("ZIVUZ@BLOCK_ID14@END") && once(firstVisit)) || (after("BB_31_02@END") && once(secondVisit))) placeHere("CHAR_ZIVUZ");
    if (before("MG_FAMILY_TREE@END") || tree == Tree::Solved) return;
    tree.set(Tree::Solved);
    disable("cr_fam_tree_mg");
}

void CH31_Library::updateCharsIdleStates() {
    loop("CHAR_ZIVUZ", {{before("CS_RING_OF_POISON@END"), "idle_1"},
                        {before("DLG_CH31_D03@END"), "idle_2"},
                        {before("FISHLINE@USED"), "idle_4"},
                        {before("DLG_CH31_D04@END"), "idle_5"}});
}

void CH31_Library::updateSceneDynamicState() {
    if (between("ZIVUZ@BLOCK_ID14@END", "DLG_CH31_D01@END")) return runStoryDialog("DLG_CH31_D01");
    if (between("DLG_CH31_D01@END", "CS_RING_OF_POISON@END")) return runCutscene("CS_RING_OF_POISON");
    if (between("CS_RING_OF_POISON@END", "DLG_CH31_D02@END")) return runStoryDialog("DLG_CH31_D02");
    if (between("BB_31_02@END", "DLG_CH31_D03@END")) return runStoryDialog("DLG_CH31_D03");
    if (between("FISHLINE@USED", "DLG_CH31_D04@END")) return runStoryDialog("DLG_CH31_D04");
    if (between("CH31_ZIVUZ_GONE", "BB_31_04@END")) return showIdleBBT("BB_31_03");
    if (between("BB_31_04@END", "CAMERA@LIBRARY_BOOKS_AND_TREE@END")) return runCameraWithTemplate("LIBRARY_BOOKS_AND_TREE");
    if (tree == Tree::Uncovered && before("BB_31_07@END")) return showStoryBBT("BB_31_07");
    if (between("BB_31_07@END", "BB_31_08@END")) return showStoryBBT("BB_31_08");
    if (left == Left::BoxOpen && before("TREE_PIECES_FOUND")) return report("TREE_PIECES_FOUND");
    if (tree == Tree::Solved && before("BB_31_10@END")) return showStoryBBT("BB_31_10");
    if (between("BB_31_10@END", "CAMERA@LIBRARY_FAMILY_TREE@END")) return runCameraWithTemplate("LIBRARY_FAMILY_TREE");
    if (between("CAMERA@LIBRARY_FAMILY_TREE@END", "BB_31_11@END")) return showStoryBBT("BB_31_11");
}

void CH31_Library::onQVCharSATouched(Name, Name) {
    chat({{between("DLG_CH31_D02@END", "BB_31_02@END"), "DLG_CH31_IDLE_ZIVUZ_01"}, {between("DLG_CH31_D03@END", "FISHLINE@USED"), "DLG_CH31_IDLE_ZIVUZ_02"}});
}

void CH31_Library::onIBItemAdded(Name item) {
    LC_Library::onIBItemAdded(item);
    if (item == "PICTURE_OF_MOM") continueStory();
    if (item == "TREE_PIECES") enable("cr_pieces_consumer");
}

void CH31_Library::onInvItemConsumed(Name item) {
    if (item == "TREE_PIECES") layPieces();
    if (item != "FISHLINE") return;
    disable("cr_fishline_consumer");
    play("CHAR_ZIVUZ", "action_4").thenLoop("idle_5");
    continueStory();
}

void CH31_Library::onCameraTemplateFinish(Name photo) {
    if (photo == "LIBRARY_FAMILY_TREE") continueStory();
}

void CH31_Library::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    if (mark != "CHANGE_POSE") return;
    if (isOneOf(dialog, {"DLG_CH31_D02", "DLG_CH31_D03"})) play("CHAR_ZIVUZ", "action_1").thenLoop("idle_3");
    if (dialog == "DLG_CH31_D04") play("CHAR_ZIVUZ", "action_5").thenLoop("idle_1");
}

void CH31_Library::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH31_D01") continueStory();
    if (dialog == "DLG_CH31_D02") play("CHAR_ZIVUZ", "action_2").thenLoop("idle_2");
    if (dialog == "DLG_CH31_D03") {
        play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4");
        enable("cr_fishline_consumer");
    }
    if (dialog == "DLG_CH31_D04") runCurtain("ZIVUZ_GONE");
}

void CH31_Library::onBlackBarFinish(Name text) {
    if (text == "BB_31_03") showStoryBBT("BB_31_04");
    if (text == "BB_31_04" || text == "BB_31_10") continueStory();
    if (text == "BB_31_06") enable("cr_cu_family_tree");
    // The player may have shut the close-up while it was showing.
    if (text == "BB_31_07") isRoomCUOpen() ? closeCU() : continueStory();
    if (text == "BB_31_08") enable("cr_cu_drawer");
    if (text == "BB_31_12") enable("cr_cu_photo_album");
    if (text == "BB_31_13") act(cu("anim_clipper"), "zoom_out").locked().then([this] { showStoryBBT("BB_31_23"); });
    if (text != "BB_31_23" || album != Album::SecondSpread) return;
    album.set(Album::PhotoSeen);
    updateCUPhotoAlbum();
}

void CH31_Library::onCSStartShowFirstPage(Name cutscene) {
    if (cutscene == "CS_RING_OF_POISON") inventory().removeItem("SAPPHIRE_RING");
}

void CH31_Library::onCSFinishShowLastPage(Name cutscene) {
    LC_Library::onCSFinishShowLastPage(cutscene);
    if (cutscene == "CS_RING_OF_POISON") updateCharsIdleStates();
}

void CH31_Library::onCSEnded(Name cutscene) {
    LC_Library::onCSEnded(cutscene);
    if (cutscene == "CS_RING_OF_POISON") continueStory();
}

void CH31_Library::onSceneCurtainFadeInFinish(Name curtain) {
    if (curtain != "ZIVUZ_GONE") return LC_Library::onSceneCurtainFadeInFinish(curtain);
    removeCharFromCurrentScene("CHAR_ZIVUZ");
    report("CH31_ZIVUZ_GONE");
}

void CH31_Library::onSceneCurtainFadeOutFinish(Name curtain) {
    if (curtain != "ZIVUZ_GONE") return LC_Library::onSceneCurtainFadeOutFinish(curtain);
    runSceneCustomScroll(0, "SCENE_ALIGN");
}

void CH31_Library::onSceneCustomScrollFinished(Name scroll) {
    if (scroll == "SCENE_ALIGN") continueStory();
}

const SceneLogic<CH31_Library> ch31Library{"LIBRARY", {"CH31"}};
