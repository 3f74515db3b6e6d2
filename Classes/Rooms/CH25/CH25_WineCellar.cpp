// The door to the Haven doesn't answer Zivuz. Radoz prises its panel open and changes the burnt controller.

#include "Classes/Locations/House/LC_WineCellar.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH25_WineCellar : public LC_WineCellar {
    // It only moves forward.
    enum eCH25WineCellarState {
        NotBegun, ZivuzWaits, Searching, Searched, ChiselFound, ZivuzFumbles, ControllerOffered, ControllerHandedOver, CoverShut,
        CoverOpening = 10, CoverOpen, DamageSeen, PullingOut, SocketEmpty, ControllerBrought, Fitting, Done
    };
    enum Track { PanelTrack, LogoTrack };
    static constexpr Saved<eCH25WineCellarState> savedState{"STATE"};
    static constexpr Deed pullingOut{"CONTROLLER_ANIM_STARTED", "CONTROLLER_ANIM_FINISHED", "CH25_IN_WINE_CU_2", {"25_WINE_CHIP_OFF"}};
    static constexpr const char* panel = "anim_clipper/anim_panel_cu";

    eCH25WineCellarState state_ = NotBegun;

    void onLCLogicOpened() override {
        setCUStateFunc("cu_panel", [this] { onSceneStateChanged(); });
        state_ = savedState;
        sideScenesDependencies();
        repair(pullingOut);
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void sideScenesDependencies() {
        if (before("DLG_CH25_11@END") && before("DLG_CH25_12@END")) return;
        if (after("HO_WINE_CELLAR@TPL_3@COMPLETE")) {
            disable("cr_ho_wine_cellar");
            if (before("DLG_CH25_10@START")) advance(after("CHISEL@TAKEN") ? ChiselFound : Searched);
        } else if (before("DLG_CH25_09@END")) {
            placeHere("CHAR_ZIVUZ");
            state_ = ZivuzWaits;
        }
    }

    void updateSceneStaticState() {
        if (state_ == NotBegun) return;
        if (state_ >= CoverOpen) setShown("bad_controller", state_ < SocketEmpty);
        if (state_ == Done) disable("cr_controller_consumer");
        if (state_ == ZivuzFumbles || state_ == ControllerHandedOver) {
            play("anim_panel", state_ == ZivuzFumbles ? "action_2" : "action_3").thenLoop("idle_3");
            return;
        }
        loop("anim_panel", {{state_ == ZivuzWaits, "idle_1"},
                            {state_ <= ChiselFound, "idle_2"},
                            {state_ < CoverOpen, "idle_3"},
                            {state_ < Done, "idle_4"},
                            {true, "idle_5"}});
    }

    void updateCharIdleStates() {
        if (state_ == ZivuzFumbles) play("CHAR_ZIVUZ", "action_2").then([this] { changeSceneState(ControllerOffered); });
        else if (state_ == ControllerHandedOver) play("CHAR_ZIVUZ", "action_3").then([this] { takeController(); });
        else loop("CHAR_ZIVUZ", {{state_ == ZivuzWaits || state_ >= CoverShut, "idle_1"}, {state_ == ControllerOffered, "idle_3"}, {true, "idle_2"}});
    }

    void updateSceneDynamicState() override {
        if (state_ == ZivuzWaits) return runStoryDialog("DLG_CH25_09");
        if (state_ == ChiselFound) return runStoryDialog("DLG_CH25_10");
        if (state_ == CoverOpen) return showStoryBBT("BB_25_08");
        if (state_ == Done) return enterHaven();
    }

    void enterHaven() {
        if (!payFor("CS_HAVEN_DOOR")) return;
        openChapter("CH26");
        addTransitionCS("ENTRANCE_HALL", "CH26", "CS_HAVEN_DOOR", OnTheWay::Mandatory);
        teleportToScene("ENTRANCE_HALL", "CH26");
    }

    // --- The state

    bool advance(eCH25WineCellarState state) {
        if (state_ >= state) return false;
        savedState.set(state_ = state);
        return true;
    }

    void changeSceneState(eCH25WineCellarState state) {
        if (advance(state)) onSceneStateChanged();
    }

    void onSceneStateChanged() {
        updateSceneStaticState();
        updateCharIdleStates();
        if (state_ == Searching) openErrand("HO_WINE_CELLAR", "cr_ho_wine_cellar");
        if (state_ == CoverShut) enable("cr_cu_panel", "cr_panel_item");
        if (state_ >= CoverOpen) disable("cr_panel_item");
        if (state_ == SocketEmpty) enable("cr_controller_consumer");
        if (state_ == Done) disable("cr_cu_panel");
        if (checkCUName("cu_panel")) updateCUPanel();
        continueStory();
    }

    void updateCUPanel() {
        switch (state_) {
        case CoverShut:
            loop(cu(panel), "idle_1", PanelTrack);
            enable(cu("cr_cover"), cu("cr_cover_item"));
            break;
        case CoverOpening:
            disable(cu("cr_cover"));
            workOnPanel("action_1", CoverOpen);
            break;
        case CoverOpen:
        case DamageSeen:
            loop(cu(panel), "idle_2", PanelTrack);
            disable(cu("cr_cover"), cu("cr_cover_item"));
            enable(cu("cr_inner_panell_bbt"));
            setSwipeable(cu("cr_controller_off"), true);
            break;
        case PullingOut:
            begin(pullingOut);
            savedState.set(SocketEmpty);
            workOnPanel("action_2", SocketEmpty);
            break;
        case SocketEmpty:
            loop(cu(panel), "idle_3", PanelTrack);
            enable(cu("cr_controller_off_bbt"), cu("cr_controller_off_item"));
            disable(cu("cr_controller_off"), cu("cr_inner_panell_bbt"));
            break;
        case Fitting:
            loop(cu(panel), "logo_anim", LogoTrack);
            workOnPanel("action_3", Done);
            break;
        case Done:
            loop(cu(panel), "idle_4", PanelTrack);
            closeCU(0.3f);
            break;
        default: break;
        }
    }

    void workOnPanel(Name track, eCH25WineCellarState next) {
        play(cu(panel), track, PanelTrack).locked().then([this, next] {
            repair(pullingOut);
            changeSceneState(next);
        });
    }

    // --- Zivuz, items and taps

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        if (state_ == ControllerOffered) return changeSceneState(ControllerHandedOver);
        chat({{state_ == Searching, "DLG_CH25_IDLE_ZIVUZ_03"}, {state_ >= CoverShut, "DLG_CH25_IDLE_ZIVUZ_04"}});
    }

    void takeController() {
        receive("CONTROLLER");
        checkReceivedItems();
        changeSceneState(CoverShut);
    }

    void onIBItemAdded(Name item) override {
        LC_WineCellar::onIBItemAdded(item);
        if (item == "CHISEL" && state_ == Searched && advance(ChiselFound)) continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "CHISEL" && item != "CONTROLLER") return;
        openCloseupFrom("cu_panel");
        changeSceneState(item == "CHISEL" ? CoverOpening : ControllerBrought);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_panel" && state_ == ControllerBrought) changeSceneState(Fitting);
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "CHISEL") changeSceneState(CoverOpening);
        if (item == "CONTROLLER") changeSceneState(Fitting);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_controller_off") changeSceneState(PullingOut);
    }

    // --- Dialogs and texts

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH25_09" || mark != "SCREEN") return;
        for (const char* thing : {"CHAR_ZIVUZ", "anim_panel"}) play(thing, "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH25_09") changeSceneState(Searching);
        if (dialog == "DLG_CH25_10") changeSceneState(ZivuzFumbles);
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_25_08") changeSceneState(DamageSeen);
    }
};

const SceneLogic<CH25_WineCellar> ch25WineCellar{"WINE_CELLAR", {"CH25"}};
