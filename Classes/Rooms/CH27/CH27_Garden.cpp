#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

// Either Zod and Zivuz are shown the false nail here, or Zod has locked his suite and Radoz climbs in by the window.
class CH27_Garden : public LC_Garden {
    static constexpr Flag bothPlaced{"CHARS_INIT_B"}, bothGone{"CHARS_TO_VOID"};
    static constexpr Flag windowOpen{"SAFARI_WINDOW_OPENED"}, windowDone{"CU_WINDOW_DISABLED"};

    static bool isLockedOut() { return after("CS_SPEAKING_OUT_LOUD_B@END"); }
    static bool areBothWaiting() { return after("CS_SPEAKING_OUT_LOUD_A@END") && after("HO_SAFARI@TPL_2@COMPLETE"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_safari_window", [this] { updateCUSafariWindowState(); });
        if (isLockedOut() && after("BB_27_04@END") && once(windowDone)) disable("cr_cu_safari_window");
        if (!isLockedOut() && areBothWaiting() && once(bothPlaced)) placeHere({"CHAR_ZOD", "CHAR_ZIVUZ"});
        updateSceneStaticState();
        for (const char* character : {"CHAR_ZOD", "CHAR_ZIVUZ"}) loop(character, "idle_1");
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("half_opened", isLockedOut() && !windowOpen);
        setShown("opened_window", isLockedOut() && windowOpen);
    }

    void updateSceneDynamicState() override {
        if (isLockedOut()) {
            if (before("BB_27_14@END")) return showStoryBBT("BB_27_14");
            if (before("BB_27_15@END")) return showStoryBBT("BB_27_15");
        } else {
            if (areBothWaiting() && before("DLG_CH27_D06@END")) return runStoryDialog("DLG_CH27_D06");
            if (between("DLG_CH27_D06@END", "BB_27_07@END")) return showStoryBBT("BB_27_07");
        }
    }

    void onQVCharSATouched(Name character, Name) override {
        chat({{character == "CHAR_ZIVUZ", "DLG_CH27_IDLE_ZIVUZ_02_2"}, {character == "CHAR_ZOD", "DLG_CH27_IDLE_ZOD_01_2"}});
    }

    // --- The window

    void updateCUSafariWindowState() {
        setShown(cu("anim_clipper/half_opened"), !windowOpen);
        setShown(cu("anim_clipper/opened_window"), windowOpen);
        setEnabled(cu("cr_open"), !windowOpen);
        setEnabled(cu("cr_safari"), windowOpen);
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_safari_window") return;
        if (catcher == "cr_safari") teleportToScene("SAFARI", "CH27");
        if (catcher != "cr_open") return;
        windowOpen.set();
        act(cu("anim_clipper/half_opened"), "action").locked().then([this] {
            updateCUSafariWindowState();
            updateSceneStaticState();
        });
    }

    // --- Dialogs, texts and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH27_D06") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (isOneOf(text, {"BB_27_14", "BB_27_15"})) continueStory();
        if (text != "BB_27_16") return;
        enable("cr_cu_safari_window");
        report("CH27_SAFARI_CLOSED");
    }

    void onLeaveCurrentScene(Name) override {
        if (before("BB_27_07@END") || !once(bothGone)) return;
        for (const char* character : {"CHAR_ZIVUZ", "CHAR_ZOD"}) removeCharFromCurrentScene(character);
    }
};

const SceneLogic<CH27_Garden> ch27Garden{"GARDEN", {"CH27"}};
