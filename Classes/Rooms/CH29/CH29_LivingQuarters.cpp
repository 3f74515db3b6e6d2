/*
 * Shows Bird and Zivuz in the living quarters, takes them away behind a curtain, and then runs the
 * search of the trash bin. Dialog endings and the used blackjack drive the first half. The second
 * half is driven by updateCUBinState(), which is called again after each zoom, text or reopening
 * and picks the next step from the story marks. Touches and the HUD are held from the opening of
 * the lid until the camera opens, the close-up closes or the photo is not paid for.
 */
#include "Classes/Locations/House/LC_LivingQuarters.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

// The intruder is Bird. Once Zivuz has led her away, Radoz finds chloroform in the bin.
class CH29_LivingQuarters : public LC_LivingQuarters {
    static constexpr Flag binOpen{"TRASH_BIN_OPEN"};
    // One skeleton shows them both, each on a layer.
    static constexpr const char* pair = "c_bird_and_zivuz_s1";
    enum Layer { Zivuz, Bird };

    // updateCUBinState() is also registered as the state function of the close-up. This lets it
    // set up the nodes without starting zooms, texts or the camera before the close-up has opened.
    bool isCloseupOpen_ = false;
    bool isHeldAtBin_ = false; // scene and HUD, from the lid to the photo

    void onLCLogicOpened() override {
        setCUStateFunc("cu_trash_bin", [this] { updateCUBinState(); });
        if (between("CS_WATCH_OUT@END", "DLG_CH29_D20@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        restoreNoneFinishStates();
        updateCharIdleStates();
        setShown("trash_bin_open", binOpen);
        continueStory();
    }

    void restoreNoneFinishStates() {
        // Stands in for the end of the curtain if the scene was left after DLG_CH29_D20 but before
        // the fade-out reported them gone. Without it the bin would stay shut off.
        if (after("DLG_CH29_D20@END") && reportOnce("CH29_ZIVUZ_AND_BIRD_GONE")) {
            removeCharFromCurrentScene("CHAR_ZIVUZ");
            enable("cr_cu_trash_bin");
        }
        // The bin was being photographed when the scene was left, so its close-up comes back to
        // carry on from there.
        if (between("BB_29_14@END", "BB_29_15@END")) openCloseupFrom("cu_trash_bin");
    }

    void updateCharIdleStates() {
        if (!isHere("CHAR_ZIVUZ")) return;
        // Latest mark first, for after() stays true: once the blackjack is used, DLG_CH29_D19 has
        // ended as well.
        loop(pair, firstOf({{after("BLACKJACK_NEW@USED"), "bird_idle_3"}, {after("DLG_CH29_D19@END"), "bird_idle_2"}, {true, "bird_idle_1"}}), Bird);
        loop(pair, after("DLG_CH29_D20@END") ? "zivuz_idle_2" : "zivuz_idle_1", Zivuz);
    }

    void updateSceneDynamicState() override {
        if (between("CS_WATCH_OUT@END", "DLG_CH29_D19@END")) return runStoryDialog("DLG_CH29_D19");
        if (between("BLACKJACK_NEW@USED", "DLG_CH29_D20@END")) return runStoryDialog("DLG_CH29_D20");
        if (between("CHLOROFORM@TAKEN", "BB_29_09@END")) return showStoryBBT("BB_29_09");
    }

    void move(Layer who, Name action, Name idle) {
        // The idle goes on the same layer as the action, so the other figure on the skeleton keeps
        // its own animation.
        play(pair, action, who).then([this, who, idle] { loop(pair, idle, who); });
    }

    void onCatcherClickUp(Name catcher) override {
        chat({{catcher == "cr_idle_zivuz", "DLG_CH29_IDLE_ZIVUZ_20"}, {catcher == "cr_idle_bird", "DLG_CH29_IDLE_BIRD_01"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "BLACKJACK_NEW") return;
        disable("cr_blackjack_consumer", "cr_idle_bird", "cr_idle_zivuz");
        move(Bird, "bird_action_2", "bird_idle_3");
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_LivingQuarters::onIBItemAdded(item);
        if (item == "CHLOROFORM") continueStory();
    }

    // --- The bin

    void updateCUBinState() {
        setShown(cu("anim_clipper/content/lid"), !binOpen);
        if (!binOpen) return enable(cu("cr_lid"));
        show(cu("anim_clipper/content/lid_2"));
        // The bottle can be taken only once it has been photographed.
        if (between("CAMERA@TRASH_BIN_WITH_CHLOROFORM@END", "BB_29_15@END")) enable(cu("cr_bottle"));
        if (!isCloseupOpen_) return;
        // The steps run in this order: zoom in and BB_29_08, zoom out, BB_29_14, the photo,
        // BB_29_15. With BB_29_08 ended and BB_29_14 not, the first test fails and the second
        // shows BB_29_14.
        if (before("BB_29_08@END")) return zoomIn();
        if (before("BB_29_14@END")) return showStoryBBT("BB_29_14");
        if (before("CAMERA@TRASH_BIN_WITH_CHLOROFORM@END")) return runCameraWithTemplate("TRASH_BIN_WITH_CHLOROFORM");
        if (before("BB_29_15@END")) return showStoryBBT("BB_29_15");
    }

    void zoomIn() {
        act(cu("anim_clipper"), "zoom_in").locked().then([this] {
            // The close-up may have been closed during the zoom. The text is then skipped, and the
            // next opening zooms in again.
            if (isCloseupOpen_) showStoryBBT("BB_29_08");
        });
    }

    void onCloseupOpened(Name closeup) override {
        isCloseupOpen_ = closeup == "cu_trash_bin";
        if (isCloseupOpen_) updateCUBinState();
    }

    void onCloseupClosed(Name) override {
        isCloseupOpen_ = false;
        letGoOfBin();
        checkReceivedItems();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_lid") openTrashBin();
        if (catcher == "cr_bottle") takeBottle();
    }

    void openTrashBin() {
        // Set before the lid animation, because updateCUBinState() runs after it and would
        // otherwise show the lid again.
        binOpen.set();
        disable(cu("cr_lid"));
        isHeldAtBin_ = true;
        lockTouches();
        lockMainGui();
        act(cu("anim_clipper/content/lid"), "hide").locked().then([this] { updateCUBinState(); });
        show("trash_bin_open");
    }

    void letGoOfBin() {
        // Several events may end the hold. The exchange lets only the first of them unlock, so
        // each lock is undone once.
        if (!std::exchange(isHeldAtBin_, false)) return;
        unlockTouches();
        unlockMainGui();
    }

    void takeBottle() {
        receive("CHLOROFORM");
        disable(cu("cr_bottle"), "cr_cu_trash_bin");
        act(cu("anim_clipper/content/bottle"), "take").locked().then([this] { closeCU(); });
    }

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen != PGST_CAMERA) return;
        // Closing the close-up already lets go of the bin; the call below then does nothing unless
        // the hold is still on.
        closeCU();
        letGoOfBin();
    }

    void onCameraTemplateNotPayed() override {
        LC_LivingQuarters::onCameraTemplateNotPayed();
        letGoOfBin();
    }

    void onCameraTemplateFinish(Name) override {
        // The close-up was closed for the camera, and BB_29_15 is shown only while it is open.
        if (between("CAMERA@TRASH_BIN_WITH_CHLOROFORM@END", "BB_29_15@END")) openCloseupFrom("cu_trash_bin");
    }

    // --- Dialogs, texts and the curtain

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH29_D20" && mark == "CHANGE_POSE_ZIVUZ") move(Zivuz, "zivuz_action_1", "zivuz_idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH29_D20") runCurtain("BIRD_ZIVUZ_GONE", 0.25f, 0.25f, 0.25f);
        if (dialog != "DLG_CH29_D19") return;
        enable("cr_blackjack_consumer", "cr_idle_bird", "cr_idle_zivuz");
        move(Bird, "bird_action_1", "bird_idle_2");
    }

    void onBlackBarFinish(Name text) override {
        // The next text has to wait for the zoom out, so the state is updated only when that is
        // done.
        if (text == "BB_29_08") act(cu("anim_clipper"), "zoom_out").locked().then([this] { updateCUBinState(); });
        if (text == "BB_29_14") updateCUBinState();
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        if (curtain != "BIRD_ZIVUZ_GONE") return LC_LivingQuarters::onSceneCurtainFadeInFinish(curtain);
        // They are removed while the curtain covers the scene, between its fade-in and its
        // fade-out.
        removeCharFromCurrentScene("CHAR_BIRD");
        removeCharFromCurrentScene("CHAR_ZIVUZ");
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        if (curtain != "BIRD_ZIVUZ_GONE") return LC_LivingQuarters::onSceneCurtainFadeOutFinish(curtain);
        // The hallway waits for this mark to unlock the entrance hall.
        report("CH29_ZIVUZ_AND_BIRD_GONE");
        enable("cr_cu_trash_bin");
        continueStory();
    }
};

const SceneLogic<CH29_LivingQuarters> ch29LivingQuarters{"LIVING_QUARTERS", {"CH29"}};
