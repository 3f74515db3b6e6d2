#include "Classes/HiddenObjects/Rooms/CreativeHub/HOCreativeHub.h"

#include "Classes/HiddenObjects/Ring.h"

namespace {

constexpr int hologramCount = 4, sky = 1, dog = 3;
const std::string holograms[hologramCount]{"castle", "sky", "atom", "dog"};
constexpr Flag switchPaid{"PILLOWS_INTERACTION_PAID"};

} // namespace

void HOCreativeHub::updateCUPillows() {
    currentHologram.set(ring::step(currentHologram, 0, hologramCount));
    showProjector();

    const bool hasLaser = templateNumber() == 4 && !isHOTaken("laser_pointer");
    setShown("laser_pointer/laser_pointer_1", hasLaser);
    setShown(cu("laser_pointer/laser_pointer_l"), hasLaser);
    if (hasLaser) act(cu("laser_pointer/laser_pointer_l"), "action");
    else hide(cu("anim_lazer"));
}

void HOCreativeHub::onProjectorTap(Name catcher) {
    if (catcher == "cr_button_on_off" && !projectorSwitches_ && payOnce(switchPaid)) switchProjector();
    if (catcher != "cr_arrow_left" && catcher != "cr_arrow_right") return;
    stopSound("HOLOGRAM_CHANGE");
    playSound("HOLOGRAM_CHANGE");
    turnHolograms(catcher == "cr_arrow_right" ? 1 : -1);
}

void HOCreativeHub::onSwipe(Name, Name gesture) {
    if (checkCUName("cu_pillows") && (gesture == "GE_SWIPE_RIGHT" || gesture == "GE_SWIPE_LEFT")) turnHolograms(gesture == "GE_SWIPE_RIGHT" ? 1 : -1);
}

ScriptWords::Thing HOCreativeHub::hologram() const { return cu("anim_clipper/" + holograms[currentHologram]); }

void HOCreativeHub::switchProjector() {
    projectorOn.set(!projectorOn);
    projectorSwitches_ = true;
    interruptAllHints();
    setGatherable({"baloon", "bone"}, false);
    playSound(projectorOn ? "HOLOGRAM_ON" : "HOLOGRAM_OFF");
    act(cu(projectorOn ? "button_off" : "button_on"), projectorOn ? "light_on" : "light_off").locked().then([this] {
        projectorSwitches_ = false;
        showProjector();
    });
}

void HOCreativeHub::showProjector() {
    applyHologram();
    if (!checkCUName("cu_pillows")) return;
    const bool isOn = isProjecting();
    enable(cu("cr_button_on_off"));
    for (const char* catcher : {"cr_arrow_left", "cr_arrow_right", "cr_hologram"}) setTouchable(cu(catcher), isOn);
    for (const char* node : {"arrow_btn_l", "arrow_btn_r", "anim_clipper/light_hologram", "anim_clipper/light_hologram_l", "button_on"}) setShown(cu(node), isOn);
    for (Name name : holograms) hide(cu("anim_clipper/" + name));
    if (!isOn) return show(cu("button_off"));
    show(hologram());
    stop(hologram(), "blink");
    act(hologram(), "blink");
}

// To its objects, and to the scene.
void HOCreativeHub::applyHologram() {
    setGatherable({"baloon"}, isProjecting() && currentHologram == sky);
    setGatherable({"bone"}, isProjecting() && currentHologram == dog);

    const auto setPlaying = [this](Name node, Name track, bool plays) {
        stop(node, track);
        setShown(node, plays);
        if (plays) act(node, track);
    };
    setPlaying("light_hologram", "fade", isProjecting());
    for (int i = 0; i < hologramCount; ++i) setPlaying(holograms[i], "blink", isProjecting() && i == currentHologram);
}

Playing HOCreativeHub::hideHologram(const Thing& shown) {
    stop(shown, "blink", "show");
    return act(shown, "hide");
}

void HOCreativeHub::showHologram() {
    if (projectorOn) act(hologram(), "show");
    applyHologram();
}

void HOCreativeHub::turnHolograms(int step) {
    interruptAllHints();
    const Thing shown = hologram();
    currentHologram.set(ring::step(currentHologram, step, hologramCount));
    hideHologram(shown).locked().then([this] { showHologram(); });
}

HORoom::HintRules HOCreativeHub::projectorHints() const {
    // The one on the list goes first.
    const int wanted = isAnyListed({"baloon"}) || (isHOCanBeTaken("baloon") && !isAnyListed({"bone"})) ? sky : dog;
    const bool isAnyWanted = isAnyLeft({"baloon", "bone"}), mustTurn = isAnyWanted && wanted != currentHologram;
    return {{isAnyWanted && !projectorOn, {"cr_button_on_off"}, "TURN_ON_THE_HOLOGRAM"},
            {mustTurn && ring::isNearerForward(currentHologram, wanted, hologramCount), {"cr_arrow_right"}, "SWITCH_HOLOGRAM_TO_NEXT"},
            {mustTurn, {"cr_arrow_left"}, "SWITCH_HOLOGRAM_TO_PREVIOUS"}};
}
