#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/House/LC_GameRoom.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz finds her way through the television's menus, and watches the video on the stick with Bird.
class CH27_GameRoom : public LC_GameRoom {
    // A screen of the menu is saved when the switch to it starts.
    enum class eCH27GameRoomState {
        TooEarly, Usable, RemoteUsed, SwitchingOn,
        Picture = 5, Sound = 7, Network = 9, Devices = 11, Files = 13,
        Watching = 15, Watched, Talking, TellingZivuz, TellingZod, BirdGone
    };
    using enum eCH27GameRoomState;
    static constexpr Saved<eCH27GameRoomState> state{"STATE"};
    static constexpr Deed switchingOn{"TV_ANIM_STARTED", "TV_ANIM_FINISHED", "CH27_IN_GAMEROOM", {"27_GAME_ROOM_IN_CU"}};

    struct Screen {
        eCH27GameRoomState state;
        const char *node, *button, *remark, *hint;
    };
    static constexpr Screen screens[]{
        {Picture, "picture_screen", "cr_picture_screen", "cr_picture_screen_bbt", "hint_devices"},
        {Sound, "sound_screen", "cr_sound_screen", "cr_sound_screen_bbt", "hint_devices"},
        {Network, "network_screen", "cr_network_screen", "cr_network_screen_bbt", "hint_devices"},
        {Devices, "dev_screen", "cr_dev_screen", "cr_dev_screen_bbt", "hint_usb"},
        {Files, "files", "cr_open_files", nullptr, "hint_video"},
    };

    void onLCLogicOpened() override {
        setCUStateFunc("cu_tv_navigation", [this] { updateCU(); });
        sideScenesDependencies();
        repair(switchingOn);
        updateSceneStaticState();
        updateCharIdleStates();
        if (state >= Usable && state <= Watching) loop("CHAR_BIRD", "idle_1");
        continueStory();
    }

    void sideScenesDependencies() {
        if (state == TooEarly && after("BB_26_08@END")) {
            state.set(Usable);
            enable("cr_cu_tv_navigation", "cr_cu_tv_navigation_item");
        }
        if (state == Watched && after("GREEN_USB_NEW@TAKEN")) state.set(Talking);
        if (after("CS_SPEAKING_OUT_LOUD_A@END") || after("CS_SPEAKING_OUT_LOUD_B@END")) {
            state.set(BirdGone);
            removeCharFromCurrentScene("CHAR_BIRD");
        }
    }

    void changeSceneState(eCH27GameRoomState next) {
        state.set(next);
        updateSceneStaticState();
        updateCharIdleStates();
        updateCU();
        continueStory();
    }

    void updateSceneStaticState() {
        if (state == SwitchingOn) act("picture_screen", "screen_on");
        if (state < Picture || state > Watched) return;
        const eCH27GameRoomState seen = state == Watching ? Files : state;
        for (const Screen& screen : screens) setShown(screen.node, screen.state == seen);
        setShown("tv_screen_back", state != Watched);
    }

    void updateCharIdleStates() {
        if (state == TooEarly || state == BirdGone) return;
        if (!isHere("CHAR_BIRD")) placeHere("CHAR_BIRD", "State2");
        if (state == Watched) setCharState("CHAR_BIRD", "State1");
    }

    void updateSceneDynamicState() override {
        if (state == Files && before("BB_27_27@END")) return showStoryBBT("BB_27_27");
        if (state == Watching && before("CS_WHATS_ON_THE_USB@END")) return runCutscene("CS_WHATS_ON_THE_USB");
        if (state == Talking && before("DLG_CH27_D01@END")) return runStoryDialog("DLG_CH27_D01");
        if (state == TellingZod && before("BB_27_03@END")) return showStoryBBT("BB_27_03");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_BIRD" || state == TooEarly) return;
        chat({{state <= Watched, "DLG_CH27_IDLE_BIRD_01"}, {after("TELL_ZIVUZ@CHOICE"), "DLG_CH27_IDLE_BIRD_03"}, {true, "DLG_CH27_IDLE_BIRD_02"}});
    }

    // --- The remote and the stick

    void onInvItemConsumed(Name item) override {
        if (item != "TV_REMOTE") return;
        state.set(RemoteUsed);
        openCloseupFrom("cu_tv_navigation");
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_tv_navigation" && state == RemoteUsed) changeSceneState(SwitchingOn);
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "TV_REMOTE") changeSceneState(SwitchingOn);
    }

    void onIBItemAdded(Name item) override {
        LC_GameRoom::onIBItemAdded(item);
        if (item == "GREEN_USB_NEW" && (state == Watched || state == Talking)) changeSceneState(Talking);
    }

    // --- The television

    void updateCU() {
        if (!checkCUName("cu_tv_navigation")) return;
        for (const char* catcher : {"cr_tv_remote", "cr_tv_remote_item"}) setEnabled(cu(catcher), state == Usable);
        if (const auto* off = nodeOf<QVCatcherNode>(cu("cr_controller_off")); off && off->isTouchEnabled()) enableGestures(cu("cr_controller_off"));
        if (state == SwitchingOn) switchOn();
        if (state < Picture || state > Files) return;

        hide(cu("anim_clip"));
        show(cu("tv_back"), cu("patch_2"));
        for (const Screen& screen : screens) {
            setShown(cu(screen.node), state == screen.state);
            setEnabled(cu(screen.button), screen.state == Files ? state == Devices : state != screen.state && state != Files);
            if (screen.remark) setEnabled(cu(screen.remark), state == screen.state);
        }
        for (const char* catcher : {"cr_video", "cr_back"}) setEnabled(cu(catcher), state == Files);
    }

    void switchOn() {
        begin(switchingOn);
        act(cu("anim_clip"), "action").locked().then([this] {
            finish(switchingOn);
            playSound("CU_TV_BUTTON");
            changeSceneState(Picture);
        });
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_tv_navigation") return;
        if (catcher == "cr_video") return playVideo();
        playSound("CU_TV_BUTTON");
        for (const Screen& screen : screens)
            if (catcher == screen.button || (catcher == "cr_back" && screen.state == Devices)) switchTo(screen);
    }

    void switchTo(const Screen& next) {
        for (const Screen& screen : screens)
            if (state == screen.state) act(cu(screen.node), "fade");
        state.set(next.state);
        if (state == Files) disable(cu("cr_open_files"));
        disable(cu("cr_video"), cu("cr_back"));
        act(cu(next.node), "action").locked().then([this] { changeSceneState(state); });
    }

    void playVideo() {
        if (!inventory().isEnoughEnergyForCutscene()) {
            // This spends nothing: it only has the lack shown.
            inventory().useEnergy(inventory().getEnergyConsumptionByType(eEnergyOperationType::PAY_FOR_CUTSCENE), eEnergyOperationType::NONE);
            return;
        }
        disable("cr_cu_tv_navigation", "cr_cu_tv_navigation_item");
        changeSceneState(Watching);
    }

    void generateHintComponents(Name hint, HintComponents& components) override {
        if (hint != "CH27_IN_GAMEROOM_27_GAME_ROOM_TAP" || !getCU()) return;
        for (const Screen& screen : screens)
            if (state == screen.state) components.push_back(zoneHint(*getCU(), screen.hint));
    }

    // --- The video, the dialog and leaving

    void onCSStartShowFirstPage(Name cutscene) override {
        if (cutscene != "CS_WHATS_ON_THE_USB") return;
        closeCU();
        runCharAvatarAnimation("CHAR_BIRD", "NONE");
        stopSound("BIRD_WIPES_DUST");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_GameRoom::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_WHATS_ON_THE_USB") return;
        changeSceneState(Watched);
        receive("GREEN_USB_NEW");
        checkReceivedItems();
        playAmbient("GAME");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH27_D01") return;
        if (after("TELL_ZIVUZ@CHOICE")) changeSceneState(TellingZivuz);
        else if (after("TELL_ZOD@CHOICE")) changeSceneState(TellingZod);
    }

    void onLeaveCurrentScene(Name) override {
        if (state == TellingZivuz || state == TellingZod) setCharState("CHAR_BIRD", "State2");
    }
};

const SceneLogic<CH27_GameRoom> ch27GameRoom{"GAME_ROOM", {"CH27"}};
