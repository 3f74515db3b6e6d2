// Radoz comes round under the fallen sacks, finds her phone and calls for help. Later Zivuz and the Admiral look at the place.

#include "Classes/Locations/Island/LC_Greenhouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH24_Greenhouse : public LC_Greenhouse {
    void onLCLogicOpened() override {
        if (between("HO_GREENHOUSE@TPL_4@COMPLETE", "BB_24_02@END")) {
            shutIn();
        } else if (between("DLG_CH24_02@END", "DLG_CH24_04@END")) {
            for (const char* character : {"CHAR_ZIVUZ", "CHAR_ADMIRAL"})
                if (!isHere(character)) placeHere(character);
        }
        if (after("ZIVUZ@BLOCK_ID11@END")) unlockScene("BACKYARD");
        setShown("phone", before("CRACK_PHONE"));
        loop("CHAR_ZIVUZ", {{after("CAMERA@SCATTERED_FERTILIZER@END"), "idle_3"}, {after("DLG_CH24_03@END"), "idle_2"}, {true, "idle_1"}});
        continueStory();
    }

    static void shutIn() {
        lockScene("BACKYARD");
        if (hud() && before("CRACK_PHONE")) hud()->setPhoneButtonEnabled(false);
    }

    void updateSceneDynamicState() override {
        if (before("CS_FERTILIZER_DOWN@END")) return runCSPlayer("CS_FERTILIZER_DOWN", false, false);
        if (before("TT_CH24_01@END")) return showTitleCard("TT_CH24_01");
        if (before("BB_24_01@END")) return showStoryBBT("BB_24_01");
        if (between("CRACK_PHONE", "BB_24_10@END")) return tryPhone();
        if (isCallDue()) return callForHelp(hud() ? hud()->getCurrentMainGuiViewState() : MGVS_HIDDEN);
        if (between("ZIVUZ@BLOCK_ID11@END", "BB_24_02@END")) return showStoryBBT("BB_24_02");
        if (between("DLG_CH24_02@END", "DLG_CH24_03@END")) return runStoryDialog("DLG_CH24_03");
        if (between("DLG_CH24_03@END", "CAMERA@SCATTERED_FERTILIZER@END")) return runCameraWithTemplate("SCATTERED_FERTILIZER");
        if (between("CAMERA@SCATTERED_FERTILIZER@END", "DLG_CH24_04@END")) return zivuzStandsUp();
    }

    // --- Characters

    void zivuzStandsUp() {
        play("CHAR_ZIVUZ", "action_2").locked().thenLoop("idle_3").then([this] { runStoryDialog("DLG_CH24_04"); });
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH24_04@END")) return;
        chat({{character == "CHAR_ADMIRAL", "DLG_CH24_IDLE_ADMIRAL_03"}, {character == "CHAR_ZIVUZ", "DLG_CH24_IDLE_ZIVUZ_03"}});
    }

    // --- The phone

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_phone" && before("CRACK_PHONE")) setSwipeable(cu("cr_phone"), true);
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_phone" && catcher == "cr_phone") takePhone();
    }

    void takePhone() {
        report("CRACK_PHONE");
        disable("cr_cu_phone", cu("cr_phone"));
        hide("phone");
        closeCU(act(cu("anim_clipper"), "take").locked().seconds());
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_phone" && after("CRACK_PHONE")) continueStory();
    }

    void tryPhone() {
        showIdleBBT("BB_24_04");
        if (hud()) hud()->setPhoneButtonEnabled(true);
    }

    static bool isCallDue() { return between("BB_24_10@END", "ZIVUZ@BLOCK_ID11@END"); }

    void callForHelp(eMainGuiViewState view) {
        if (view == MGVS_LOCATION) runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID11");
    }

    void onMainGuiViewSwitchingEnded(eMainGuiViewState view, eMainGuiViewState) override {
        if (isCallDue()) callForHelp(view);
    }

    void onPhoneFinishClose() override {
        LC_Greenhouse::onPhoneFinishClose();
        if (before("ZIVUZ@BLOCK_ID11@END")) return;
        unlockScene("BACKYARD");
        continueStory();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == "SCATTERED_FERTILIZER") continueStory();
    }

    // --- Dialogs, texts, the comic and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH24_03") return;
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_24_01") enable("cr_cu_phone");
        if (text == "BB_24_04") showStoryBBT("BB_24_10");
        if (text == "BB_24_10") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Greenhouse::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_FERTILIZER_DOWN") continueStory();
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect != "TT_CH24_01") return;
        shutIn();
        continueStory();
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport*) override { showIdleBBT(after("CRACK_PHONE") ? "BB_24_05" : "BB_24_03"); }

    void onLeaveCurrentScene(Name) override {
        if (after("BB_24_02@END") && reportOnce("CH24_GREENHOUSE_LEAVE")) return;
        if (before("DLG_CH24_04@END")) return;
        removeCharFromCurrentScene("CHAR_ADMIRAL");
        removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH24_Greenhouse> ch24Greenhouse{"GREENHOUSE", {"CH24"}};
