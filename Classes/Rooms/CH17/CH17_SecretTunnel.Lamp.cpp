// The lamp is shaken and found empty. Glass off, valve open, oil in, cover on; and then the flint.

#include "Classes/Rooms/CH17/CH17_SecretTunnel.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/particles/BMagicParticle.h"

void CH17_SecretTunnel::updateCUOilLamp() {
    updateCUOilLampCatchers();
    updateCUOilLampVisualState();
    updateCUOilLampBBTs();
}

void CH17_SecretTunnel::updateCUOilLampCatchers() {
    const bool isFilled = valveTurned && coverOn, isReady = isFilled && !lampLit;
    setEnabled(cu("cr_lamp"), (after("BB_17_12@END") && !lampShaken) || (after("OIL_BOTTLE@TAKEN") && !glassOff) || isReady);
    setEnabled(cu("cr_lamp_bbt"), between("BB_17_18@END", "OIL_BOTTLE@TAKEN"));
    setEnabled(cu("cr_fire_n_flint_bbt"), after("BB_17_18@END") && !isFilled);
    setEnabled(cu("cr_cover_bbt"), between("BB_17_18@END", "OIL_BOTTLE@USED"));
    setEnabled(cu("cr_cover"), after("OIL_BOTTLE@USED") && !coverOn);
    setEnabled(cu("cr_circle"), glassOff && !valveTurned);
    setEnabled(cu("cr_fire_n_flint"), isReady);
    if (holds("OIL_BOTTLE")) enable(cu("cr_bottle_consumer"));
    for (const char* name : {"cr_lamp", "cr_circle"})
        if (auto* catcher = nodeOf<QVCatcherNode>(cu(name))) lampShaken && !valveTurned ? catcher->enableAllGestures() : catcher->disableAllGestures();
}

void CH17_SecretTunnel::updateCUOilLampVisualState() {
    loop(lamp(), firstOf({{!oilPoured, "bottle_idle_0"}, {!coverOn, "bottle_idle_1"}, {true, "bottle_idle_2"}}), Bottle);
    loop(lamp(), firstOf({{!glassOff, "lamp_idle_1"}, {!valveTurned, "lamp_idle_2"}, {true, "lamp_idle_3"}}), Lamp);
    setShown(part("cover_on_barrel"), !coverOn);
    setShown(part("fire_n_flint"), !lampLit);
}

void CH17_SecretTunnel::updateCUOilLampBBTs() {
    if (lampShaken && before("BB_17_18@END")) {
        if (before("BB_17_18@START")) enable("cr_bottle");
        return showStoryBBT("BB_17_18");
    }
    if (valveTurned && coverOn && before("BB_17_37@END")) return showStoryBBT("BB_17_37");
}

// --- Taps

void CH17_SecretTunnel::onLampTapped(Name catcher) {
    if (catcher == "cr_circle") return workOnLamp(valveTurned, "HT_USE_VALVE", "lamp_action_3", Lamp);
    if (catcher == "cr_lamp" && !lampShaken) return workOnLamp(lampShaken, "", "lamp_action_1", Lamp);
    if (catcher == "cr_lamp" && !valveTurned) return workOnLamp(glassOff, "HT_REMOVE_GLASS", "lamp_action_2", Lamp);

    const bool hasOil = after("OIL_BOTTLE@TAKEN");
    if (catcher == "cr_lamp") showIdleBBT("BB_17_38");
    if (catcher == "cr_bbt") showIdleBBT(firstOf({{coverOn, "BB_17_17"}, {hasOil, "BB_17_20"}, {true, "BB_17_19"}}));
    if (catcher == "cr_lamp_bbt" && !hasOil) showIdleBBT("BB_17_19");
    if (catcher == "cr_cover_bbt" && before("OIL_BOTTLE@USED")) showIdleBBT(hasOil ? "BB_17_54" : "BB_17_49");
    if (catcher == "cr_fire_n_flint_bbt") showIdleBBT(coverOn ? "BB_17_24" : "BB_17_50");
}

void CH17_SecretTunnel::workOnLamp(const Flag& done, Name hint, Name track, eAnimTunnelIndex index) {
    done.set();
    if (!hint.empty()) completeHint(lampHints, hint);
    play(lamp(), track, index).locked().hudLocked().then([this] {
        updateCUOilLamp();
        updateSceneStaticState();
    });
}

// --- The cover and the flint

void CH17_SecretTunnel::onLampPressed(Name catcher) {
    const bool isCover = catcher == "cr_cover";
    if (!isDraggerEmpty() || (!isCover && catcher != "cr_fire_n_flint")) return;
    hide(part(isCover ? "cover_on_barrel" : "fire_n_flint"));
    carry(part(isCover ? "cover_drag" : "fire_n_flint_drag"));
    playSound(isCover ? "CU_OIL_LAMP_PLUG_UP" : "CU_OIL_LAMP_FLINT_UP");
}

void CH17_SecretTunnel::onDraggerReturnDragNodeToOrigin(Node* node) {
    const bool isCover = node->getName() == "cover_drag";
    hide(node);
    show(part(isCover ? "cover_on_barrel" : "fire_n_flint"));
    playSound(isCover ? "CU_OIL_LAMP_PLUG_BACK" : "CU_OIL_LAMP_FLINT_BACK");
}

void CH17_SecretTunnel::onDraggerSuccessDragNodeToDest(Node* node) {
    hide(node);
    node->getName() == "cover_drag" ? workOnLamp(coverOn, "HT_CLOSE_COVER", "bottle_action_2", Bottle) : lightLamp();
}

void CH17_SecretTunnel::lightLamp() {
    lampLit.set();
    completeHint(lampHints, "HT_USE_FLINT");
    disable("cr_cu_oil_lamp");
    sparksCount_ = 0;
    play(lamp(), "lamp_action_5", Lamp).locked().hudLocked().then([this] {
        closeCU();
        updateSceneStaticState();
    });
    const BValue& batDelay = getSessionParam("bat_delay");
    scareBat(batDelay.checkType(BValue::DOUBLE) ? batDelay.getFloat() : 0);
}

// The wick catches at the third stroke.
void CH17_SecretTunnel::onSpineAnimTrackEvent(Name node, Name track, Name event) {
    if (node != "anim_tunnel" || track != "lamp_action_5" || event != "sparks") return;
    if (auto* sparks = nodeOf<BMagicParticle>(cu("anim_clipper/anim_spark"))) sparks->play();
    if (++sparksCount_ < 3) return;
    switchOffLight();
    updateSceneStaticState();
}
