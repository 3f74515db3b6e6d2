// The cracked phone has dropped off the island's network. Radoz holds it up, and goes nowhere until it is back on.

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH24_Garden : public LC_Garden, private GuiManagerListener {
public:
    CH24_Garden() { GuiManager::getInstance().addGuiManagerListener(this); }

private:
    static bool isPhoneUp() { return between("DLG_CH24_01@END", "MG_NETWORK_LOGIN@END"); }

    void onLCLogicOpened() override {
        holdUp({"hand_phone", "cr_mg"}, 0.7f);
        if (between("BB_24_02@END", "DLG_CH24_01@END")) placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
        for (const char* character : {"CHAR_ZIVUZ", "CHAR_ADMIRAL"})
            loop(character, {{after("MG_NETWORK_LOGIN@END"), "idle_3"}, {after("DLG_CH24_01@END"), "idle_2"}, {true, "idle_1"}});
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("hand_phone", isPhoneUp());
        if (!isPhoneUp()) return;
        act("hand_phone", "idle");
        profile().isSceneUnlock("MG_NETWORK_LOGIN") ? setUIVisible(false) : setMGLogicEnabled(true);
    }

    void updateSceneDynamicState() override {
        if (between("BB_24_02@END", "DLG_CH24_01@END")) return runStoryDialog("DLG_CH24_01");
        if (between("MG_NETWORK_LOGIN@END", "DLG_CH24_02@END")) return runStoryDialog("DLG_CH24_02");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH24_01@END")) return;
        if (before("DLG_CH24_02@END")) return showIdleBBT("BB_24_11");
        chat({{character == "CHAR_ZIVUZ", "DLG_CH24_IDLE_ZIVUZ_01"}, {character == "CHAR_ADMIRAL", "DLG_CH24_IDLE_ADMIRAL_01"}});
    }

    // --- The phone in the hand

    void setMGLogicEnabled(bool enabled) {
        setUIVisible(!enabled);
        // "SAFARI_SUITE" names no scene, and so the safari suite stays shut until its own chapter.
        for (const char* scene : {"DINNING_HALL", "FOREST", "SAFARI_SUITE", "BACKYARD"}) profile().setSceneUnlock(scene, !enabled);
        enabled ? openErrand("MG_NETWORK_LOGIN", "cr_mg") : closeErrand("MG_NETWORK_LOGIN", "cr_mg");
    }

    void setUIVisible(bool visible) {
        if (hud()) visible ? hud()->switchGuiViewFromCustomState() : hud()->switchGuiViewToCustomState({MGE_BTN_ENERGY, MGE_BTN_HINT, MGE_BTN_MENU});
        setEnabled("cr_cu_garden_coin", visible);
    }

    void onWindowClosed(Name) override {
        if (getContainer() && isPhoneUp() && !GuiManager::getInstance().areThereStartingWindowsForHandle()) setMGLogicEnabled(true);
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_mg" || !payForPuzzle("MG_NETWORK_LOGIN")) return;
        teleportToScene("MG_NETWORK_LOGIN", "DEFAULT");
    }

    void generateHintComponents(Name hint, HintComponents& components) override {
        if (hint == "CH24_IN_GARDEN_24_GARDEN") components.push_back(heldZoneHint(*getContainer(), "hand_phone", "hint_mg"));
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH24_01" && mark == "CH24_PHONE") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH24_02") setMGLogicEnabled(false);
        if (dialog != "DLG_CH24_01") return;
        play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        act("hand_phone", "show").locked().then([this] {
            act("hand_phone", "idle");
            setMGLogicEnabled(true);
            continueStory();
        });
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport*) override {
        if (isPhoneUp()) showIdleBBT("BB_24_07");
    }

    void onLeaveCurrentScene(Name) override {
        if (before("DLG_CH24_02@END")) return;
        removeCharFromCurrentScene("CHAR_ADMIRAL");
        removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH24_Garden> ch24Garden{"GARDEN", {"CH24"}};
