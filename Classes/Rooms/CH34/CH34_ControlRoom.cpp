#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/House/LC_ControlRoom.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/Scripts/Room.h"

// The GPS receiver is set up, plugged in and tuned to channel two: then the screen shows Genie in the vents.
class CH34_ControlRoom : public LC_ControlRoom {
    static constexpr Flag receiverPut{"GPS_RECEIVER_USED"}, plugged{"GPS_RECEIVER_PLUGGED"}, tuned{"GPS_RECEIVER_COMPLETED"}, cheered{"MG_R_ACTION"};
    static constexpr Flag buttons[]{{"BTN_1"}, {"BTN_2"}, {"BTN_3"}, {"BTN_4"}, {"BTN_5"}};
    static constexpr int rightButton = 2;

    static bool isOn(int button) { return buttons[button - 1]; }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_gps_receiver", [this] { updateCUGPSReceiver(); });
        if (between("DLG_CH34_D04@END", "DLG_CH34_D07@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        if (after("MG_GENIE@END")) closeErrand("MG_GENIE", "cr_mg_genie");
        updateCharIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        const bool showsVents = tuned && before("MG_GENIE@END");
        setShown("gps_receiver", after("GPS_RECEIVER@USED"));
        setShown("display_light", tuned);
        setShown("screen3", !showsVents);
        setShown("screen4_patch_mg", showsVents);
    }

    void updateCharIdleStates() {
        if (!isHere("CHAR_ZIVUZ")) return;
        if (after("MG_GENIE@END") && once(cheered)) return gesture("action_0");
        loop("CHAR_ZIVUZ", between("BB_34_01@END", "MG_GENIE@END") ? "idle_1" : "idle_0");
    }

    void updateSceneDynamicState() override {
        if (between("BB_34_01@END", "DLG_CH34_D05@END")) return runStoryDialog("DLG_CH34_D05");
        if (tuned && before("DLG_CH34_D06@END")) return runStoryDialog("DLG_CH34_D06");
        if (between("MG_GENIE@END", "DLG_CH34_D07@END")) return runStoryDialog("DLG_CH34_D07");
    }

    // --- Zivuz

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        if (between("DLG_CH34_D05@END", "DLG_CH34_D06@END")) {
            runIdleDialog("DLG_CH34_IDLE_ZIVUZ_04");
            return pointAtDesk();
        }
        chat({{between("DLG_CH34_D04@END", "BB_34_01@END"), "DLG_CH34_IDLE_ZIVUZ_09"},
              {after("DLG_CH34_D07@END"), "DLG_CH34_IDLE_ZIVUZ_06"},
              {after("DLG_CH34_D06@END"), "DLG_CH34_IDLE_ZIVUZ_05"}});
    }

    void pointAtDesk() {
        setCharacterSAEnable("CHAR_ZIVUZ", false);
        gesture("action_1");
    }

    void gesture(Name track) {
        play("CHAR_ZIVUZ", track).thenLoop("idle_1").then([this] { setCharacterSAEnable("CHAR_ZIVUZ", true); });
    }

    // --- The receiver

    static Thing receiver() { return cu("anim_clipper/anim_gps"); }

    void onInvItemConsumed(Name item) override {
        if (item != "GPS_RECEIVER") return;
        openCloseupFrom("cu_gps_receiver");
        if (isOn(rightButton)) disable("cr_cu_gps_consumer");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item != "GPS_RECEIVER") return;
        putGPSReceiver();
        if (isOn(rightButton)) disable("cr_cu_gps_consumer");
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_gps_receiver" && after("GPS_RECEIVER@USED") && !receiverPut) putGPSReceiver();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_gps_receiver" && tuned) continueStory();
    }

    void updateCUGPSReceiver() {
        if (!nodeOf(receiver())) return;
        setEnabled(cu("cr_bbt"), !receiverPut);
        setEnabled(cu("cr_consumer"), !receiverPut);
        setEnabled(cu("cr_gps_bbt"), receiverPut && !tuned);
        setSwipeable(cu("cr_gps_plug"), receiverPut && !plugged);
        loop(receiver(), {{!receiverPut, "idle_1"}, {!plugged, "idle_2"}, {true, "idle_3"}});
        for (int button = 1; button <= std::ssize(buttons); ++button) {
            const std::string number = std::to_string(button);
            enable(cu("cr_button" + number));
            setShown(cu("button" + number), !isOn(button));
            setShown(cu("indicator_" + number), isOn(button));
        }
        if (tuned && isOn(rightButton)) play(receiver(), "action_3").locked().thenLoop("idle_4").then([this] { closeCU(1); });
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_gps_bbt") showIdleBBT(plugged ? "BB_34_09" : "BB_34_08");
        if (catcher == "cr_gps_plug") plugInGPSReceiver();
        if (catcher.starts_with("cr_button")) pressButton(std::atoi(nodeOf(cu(catcher))->getCustomID().c_str()));
    }

    void putGPSReceiver() {
        receiverPut.set();
        play(receiver(), "action_1").locked().then([this] { updateCUGPSReceiver(); });
        updateSceneStaticState();
    }

    void plugInGPSReceiver() {
        plugged.set();
        checkTuning();
        play(receiver(), "action_2").locked().then([this] {
            updateCUGPSReceiver();
            updateSceneStaticState();
        });
    }

    void checkTuning() {
        if (!plugged || !isOn(rightButton)) return;
        tuned.set();
        disable("cr_cu_gps_receiver");
    }

    void pressButton(int button) {
        if (button < 1 || button > std::ssize(buttons)) return;
        const bool wasOn = isOn(button), isRight = button == rightButton;
        buttons[button - 1].set(!wasOn);
        checkTuning();
        const std::string track = firstOf({{isRight && plugged, "press_2"}, {!wasOn, "press"}, {isRight, "press_3"}, {true, "press_2"}});
        act(cu("button" + std::to_string(button)), track).locked().then([this, button] { onButtonPressed(button); });
    }

    void onButtonPressed(int button) {
        updateCUGPSReceiver();
        updateSceneStaticState();
        if (button == rightButton && isOn(button) && !plugged) showIdleBBT("BB_34_06");
    }

    static std::string getHintedNodeID() {
        return firstOf({{receiverPut && !plugged, "hint_cu_gps_receiver_cbl"}, {!tuned && !isOn(rightButton), "hint_cu_gps_receiver_on"}});
    }

    void generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) override {
        if (hint != "CH34_CONTROL_CU_34_CONTROL_CU_CABLE_AND_SWITCH" || !getCU()) return;
        if (const std::string zone = getHintedNodeID(); !zone.empty()) components.push_back(zoneHint(*getCU(), zone));
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (mark != "POSE_1") return;
        if (dialog == "DLG_CH34_D05") pointAtDesk();
        if (dialog == "DLG_CH34_D06") play("CHAR_ZIVUZ", "action_2").thenLoop("idle_0");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH34_D05") enable("cr_cu_gps_receiver", "cr_cu_gps_consumer");
        if (dialog == "DLG_CH34_D06") openErrand("MG_GENIE", "cr_mg_genie");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH34_D07@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH34_ControlRoom> ch34ControlRoom{"CONTROL_ROOM", {"CH34"}};
