#include "Classes/Locations/House/LC_GameRoom.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/nodes/BSpineAnimation.h"

// Bird is dusting. The console has a port for the green stick, once a wire is out of the way.
class CH26_GameRoom : public LC_GameRoom {
    enum class Port { Blocked, Free, StickOnItsWay, StickIn };
    using enum Port;
    static constexpr Saved<Port> port{"SCENE_STATE"};

    static bool isTalkWithBird(Name dialog) { return isOneOf(dialog, {"DLG_CH26_D17", "DLG_CH26_D18"}); }
    static Thing socket() { return cu("anim_clipper/anim_usb"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_plug_in_usb", [this] { updateCUPlugInUSB(); });
        if (after("BB_26_06@END") && !isHere("CHAR_BIRD")) placeHere("CHAR_BIRD");
        if (after("DLG_CH26_D17@START")) loop("CHAR_BIRD", "idle_1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("BB_26_06@END", "DLG_CH26_D17@END")) return runStoryDialog("DLG_CH26_D17");
        if (port == Free && before("BB_26_15@END")) return showStoryBBT("BB_26_15");
        if (port == StickIn && before("BB_26_07@END")) return showStoryBBT("BB_26_07");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_BIRD") return;
        if (between("BB_26_07@END", "DLG_CH26_D18@START")) return runStoryDialog("DLG_CH26_D18");
        chat({{after("DLG_CH26_D18@END"), "DLG_CH26_IDLE_BIRD_05"}, {after("DLG_CH26_D17@END"), "DLG_CH26_IDLE_BIRD_04"}});
    }

    // --- The stick

    void onInvItemConsumed(Name item) override {
        LC_GameRoom::onInvItemConsumed(item);
        if (item != "GREEN_USB") return;
        port.set(StickOnItsWay);
        openCloseupFrom("cu_plug_in_usb");
    }

    void onWrongInvItemDrop(QVCatcherNode*, Name, Name item, const Vec2&) override {
        if (item == "GREEN_USB") showIdleBBT("BB_26_41");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "GREEN_USB") insertFlashDrive();
    }

    void onCloseupWrongInvItemDrop(Name closeup, QVCatcherNode* catcher, Name expected, Name item, const Vec2& point) override {
        LC_GameRoom::onCloseupWrongInvItemDrop(closeup, catcher, expected, item, point);
        if (item != "GREEN_USB" || !catcher) return;
        if (catcher->checkCatcherName("cr_usb_checker_all_cu")) showIdleBBT("BB_26_42");
        if (catcher->checkCatcherName("cr_usb_checker")) showIdleBBT("BB_26_17");
    }

    // --- The close-up

    void updateCUPlugInUSB() {
        for (const char* catcher : {"cr_usb_checker", "cr_usb_checker_all_cu", "cr_wire"}) setEnabled(cu(catcher), port == Blocked);
        for (const char* catcher : {"cr_usb_consumer", "cr_usb_entrance"}) setEnabled(cu(catcher), port == Free);
        setSwipeable(cu("cr_usb_ports"), port == Blocked);
        enable(cu("cr_all_place"));

        auto* light = nodeOf<BSpineAnimation>(cu("anim_clipper/anim_led"));
        const auto* machine = nodeOf<BSpineAnimation>("amo_game_moto_2");
        if (light && machine) light->setCurTrackTime(machine->getCurTrackTime());
        loop(socket(), {{port == Blocked, "idle_1"}, {port == StickIn, "idle_3"}, {true, "idle_2"}});
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_plug_in_usb" && port == StickOnItsWay) insertFlashDrive();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_plug_in_usb") return;
        if (catcher == "cr_usb_ports") showIdleBBT("BB_26_14");
        if (catcher == "cr_wire") removeWire();
    }

    void removeWire() {
        port.set(Free);
        disable(cu("cr_wire"));
        if (Node* consumer = nodeOf("cr_scene_usb_consumer")) consumer->setCustomID("GREEN_USB");
        play(socket(), "action_1").locked().then([this] {
            updateCUPlugInUSB();
            continueStory();
        });
    }

    void insertFlashDrive() {
        port.set(StickIn);
        disable("cr_cu_plug_in_usb", "cr_scene_usb_consumer");
        play(socket(), "action_2").locked().then([this] {
            updateCUPlugInUSB();
            closeCU(1);
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_plug_in_usb" && port == StickIn) continueStory();
    }

    // --- Dialogs and texts

    void onDialogStarts(Name dialog) override {
        if (!isTalkWithBird(dialog)) return;
        stopSound("BIRD_WIPES_DUST");
        play("CHAR_BIRD", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (isTalkWithBird(dialog)) play("CHAR_BIRD", "action_2").thenLoop("idle_1");
        if (dialog == "DLG_CH26_D17") enable("cr_cu_plug_in_usb", "cr_scene_usb_consumer");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_26_41" && !getCU() && port < StickOnItsWay) openCloseupFrom("cu_plug_in_usb");
    }
};

const SceneLogic<CH26_GameRoom> ch26GameRoom{"GAME_ROOM", {"CH26"}};
