// Radoz sets the diagnostic kit up on Zivuz's bed: a clip for his finger and a cuff for his arm.

#include "Classes/Data/ValueFields.h"
#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH3_MasterSuite : public LC_MasterSuite {
    static constexpr Flag kitOnBed{"DIAGNOSTIC_KIT_SETTED_ON_BED"}, kitPutDown{"ANIM_1_PLAYED"}, posesChanged{"POSES_CHANGED"},
        wiredUp{"DIAGNOSTIC_SETUP_CU_PASSED"};
    static constexpr const char *hints = "CH03_MASTER_DIAGNOSTIK_CU", *curtain = "AFTER_DLG_CH3_D5";
    static constexpr Deed openingKit{"KIT_OPENED", "OPEN_CASE_HINT_COMPLETE", hints, {"OPEN_CASE"}};

    struct Sensor {
        Deed attaching;
        const char *slot, *catcher, *carried, *attached, *flicker, *sounds;
    };
    static constexpr Sensor clip{{"HEART_RATE_USED", "CHECK_PULSE_HINT_COMPLETE", hints, {"CHECK_PULSE"}},
                                 "clip", "cr_take_heart_rate", "drag_heart_rate", "anim_clip", "flicker_clip", "CU_DIAGNOS_FINGER"},
        cuff{{"CUFF_USED", "CHECK_PRESSURE_HINT_COMPLETE", hints, {"CHECK_PRESSURE"}},
             "cuff", "cr_take_cuff", "drag_cuff", "anim_cuff", "flicker_cuff", "CU_DIAGNOS_WRIST"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_diagnostic_setup", [this] { updateCUDiagnosticSetupState(); });
        repair(openingKit, clip.attaching, cuff.attaching);
        if (after("DLG_CH3_D5@END") && reportOnce("CH3_MASTER_CURTAIN_SHOWED")) sendAway({"CHAR_ADMIRAL", "CHAR_ZOD"});
        if (after("DIAGNOSTIC_KIT@TAKEN") && reportOnce("VISIT_M_SUITE_WITH_DIAGN_KIT"))
            placeHere({"CHAR_ZOD", "CHAR_ADMIRAL", "CHAR_ZIVUZ", "CHAR_KAT", "CHAR_RAZORE"});
        updateCharactersAnimations();
        updateSceneStaticState();
        continueStory();
    }

    void updateCharactersAnimations() {
        loop("CHAR_ADMIRAL", "idle");
        loop("CHAR_ZOD", "idle");
        const bool waits = between("DIAGNOSTIC_KIT@TAKEN", "DLG_CH3_D3@END");
        loop("CHAR_RAZORE", {{posesChanged && !wiredUp, "idle_2"}, {waits, "idle_1"}});
        loop("CHAR_KAT", {{wiredUp, "idle_2"}, {posesChanged, waits ? "idle_2" : "idle_3"}, {waits, "idle_1"}});
    }

    void updateSceneStaticState() {
        if (before("CS_ZIVUZ_CARRIED_OUT@END")) return;
        const bool isOpen = kitOnBed && openingKit.started;
        for (const char* drip : {"iv_bottle", "iv_cord"}) setShown(drip, after("DIAGNOSTIC_KIT@TAKEN"));
        setShown("closed_ds", kitOnBed && !isOpen);
        setShown("opened_ds", isOpen);
        setShown("bandage_state1", isOpen && !cuff.attaching.started);
        setShown("firger_cord_state1", isOpen && !clip.attaching.started);
        for (const char* node : {"bandage", "working_ds"}) setShown(node, isOpen && cuff.attaching.started);
        for (const char* node : {"finger_cord_1", "working_ds_2"}) setShown(node, isOpen && clip.attaching.started);
    }

    void updateSceneDynamicState() override {
        if (between("VISIT_M_SUITE_WITH_DIAGN_KIT", "DLG_CH3_D3@END")) return runStoryDialog("DLG_CH3_D3");
        if (wiredUp && before("DLG_CH3_D5@END")) return runStoryDialog("DLG_CH3_D5");
    }

    // --- Characters

    void onQVCharSATouched(Name character, Name) override {
        const bool asked = after("DLG_CH3_D3@END"), kitUsed = after("DIAGNOSTIC_KIT@USED"), examined = after("DLG_CH3_D5@END");
        if (character == "CHAR_KAT") chat({{examined, "DLG_CH3_IDLE_KAT_05"}, {kitUsed, "DLG_CH3_IDLE_KAT_01"}, {asked, "DLG_CH3_IDLE_KAT_02"}});
        if (character == "CHAR_RAZORE") chat({{examined, "DLG_CH3_IDLE_RAZORE_03"}, {asked, "DLG_CH3_IDLE_RAZORE_02"}});
        if (character == "CHAR_ZOD" && !examined) runIdleDialog("DLG_CH3_IDLE_ZOD_01");
        if (character == "CHAR_ADMIRAL" && !examined) runIdleDialog("DLG_CH3_IDLE_ADMIRAL_03");
        if (character == "CHAR_ZIVUZ" && (kitUsed || asked)) showIdleBBT(kitUsed ? "BB_3_70" : "BB_3_68");
    }

    // --- The kit

    static Thing part(Name name) { return cu("anim_clipper/" + name); }

    void onInvItemConsumed(Name item) override {
        if (layOnBed(item)) openCloseupFrom("cu_diagnostic_setup");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (layOnBed(item)) putKitDown();
    }

    bool layOnBed(Name item) {
        if (item != "DIAGNOSTIC_KIT" || !once(kitOnBed)) return false;
        updateSceneStaticState();
        disable("cr_drop_diagnostic_setup");
        return true;
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_diagnostic_setup") before("DIAGNOSTIC_KIT@USED") ? enable(cu("cr_consumer")) : putKitDown();
    }

    void putKitDown() {
        if (!once(kitPutDown)) return;
        disable(cu("cr_consumer"));
        playSound("CU_DIAGNOS_DOWN");
        play(part("anim_box"), "action_1").locked().then([this] { updateCUDiagnosticSetupState(); });
    }

    void updateCUDiagnosticSetupState() {
        if (!shown(cu("anim_clipper"))) return;
        loop(part("anim_box"), {{openingKit.started, "idle_2"}, {kitPutDown, "idle_1"}, {true, "idle_0"}});
        setSwipeable(cu("cr_diagnostic_kit"), kitPutDown && !openingKit.started);
        enable(cu("cr_bbt"));
        for (const Sensor* sensor : {&clip, &cuff}) {
            const bool isAttached = sensor->attaching.started;
            setEnabled(cu(sensor->catcher), openingKit.started && !isAttached);
            loop(part(sensor->attached), isAttached ? "idle_1" : "idle_0");
            if (!isAttached) continue;
            setSlotShown(part("anim_box"), sensor->slot, false);
            show(part(sensor->flicker));
            act(part(sensor->flicker), "action");
        }
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_diagnostic_kit") openDiagnosticKit();
        if (catcher == "cr_bbt") showIdleBBT(after("DIAGNOSTIC_KIT@USED") ? "BB_3_72" : "BB_3_68");
    }

    void openDiagnosticKit() {
        begin(openingKit);
        disable(cu("cr_diagnostic_kit"));
        updateSceneStaticState();
        playSound("CU_DIAGNOS_OPEN");
        play(part("anim_box"), "open").locked().then([this] {
            finish(openingKit);
            updateCUDiagnosticSetupState();
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_diagnostic_setup" && wiredUp) continueStory();
    }

    // --- The clip and the cuff

    static const Sensor& sensorOf(const Node& carried) { return carried.getName() == clip.carried ? clip : cuff; }
    static std::string soundOf(const Sensor& sensor, Name what) { return sensor.sounds + what; }

    void onCloseupCatcherClickDown(Name, Name catcher) override {
        const Sensor& sensor = catcher == clip.catcher ? clip : cuff;
        if (catcher != sensor.catcher || !isDraggerEmpty()) return;
        carry(cu(sensor.carried));
        setSlotShown(part("anim_box"), sensor.slot, false);
        stopSound(soundOf(sensor, "_BACK"));
        playSound(soundOf(sensor, "_UP"));
    }

    void onDraggerReturnDragNodeToOrigin(Node* node) override {
        hide(node);
        playSound(soundOf(sensorOf(*node), "_BACK"));
        setSlotShown(part("anim_box"), sensorOf(*node).slot, true);
    }

    void onDraggerSuccessDragNodeToDest(Node* node) override {
        const Sensor& sensor = sensorOf(*node);
        hide(node);
        begin(sensor.attaching);
        if (clip.attaching.started && cuff.attaching.started) {
            loop("CHAR_KAT", "idle_2");
            wiredUp.set();
            disable("cr_cu_diagnostic_setup");
        }
        updateSceneStaticState();
        playSound(soundOf(sensor, "_ATT"));
        play(part(sensor.attached), "action_1").locked().then([this, &sensor] {
            finish(sensor.attaching);
            updateCUDiagnosticSetupState();
            if (wiredUp) showIdleBBT("BB_3_74");
        });
    }

    // --- Dialogs and texts

    void onDialogSpeechMarkTriggered(Name, Name mark) override {
        if (mark != "CHANGE_POSE") return;
        posesChanged.set();
        for (const char* character : {"CHAR_KAT", "CHAR_RAZORE"}) play(character, "action_1").thenLoop("idle_2");
        playSound("KAT_CHECKS_ZIVUZ");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH3_D3") {
            play("CHAR_KAT", "action_2").thenLoop("idle_3");
            playSound("KAT_MOVES_BACK_CHECKS_DRIP");
            enable("cr_drop_diagnostic_setup", "cr_cu_diagnostic_setup");
        }
        if (dialog == "DLG_CH3_D5") {
            runCurtain(curtain, seconds("curtain_fade_in_time"), seconds("curtain_show_time"), seconds("curtain_fade_out_time"));
            enable("cr_whole_scene");
            lockScene("MASTER_SUITE");
            continueStory();
        }
        updateSceneStaticState();
    }

    float seconds(std::string_view parameter) const { return numberOf(getSessionParam(parameter)); }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id == curtain) sendAway({"CHAR_ADMIRAL", "CHAR_ZOD"});
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) report("CH3_MASTER_CURTAIN_SHOWED");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_3_74") closeCU();
    }
};

const SceneLogic<CH3_MasterSuite> ch3MasterSuite{"MASTER_SUITE", {"CH3"}};
