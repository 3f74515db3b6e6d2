#include "Classes/Gui/Helper.h"
#include "Classes/MiniGames/Vents/MGVentNavigation.h"
#include "Classes/Sessions/GameContainer.h"
#include "engine/core/Text.h"
#include "engine/scene/Node.h"

using engine::Node;

namespace {

Node* showChildNode(Node* parent, const std::string& name) {
    Node* child = parent && !name.empty() ? parent->getChildByName(name) : nullptr;
    if (child) child->setVisible(true);
    return child;
}

} // namespace

void MGVentNavigation::hideAllChildNodes(Node* node) {
    if (!node) return;
    for (const auto& child : node->getChildren()) child->setVisible(child->getName().find("static") != std::string::npos);
}

Node* MGVentNavigation::showGroup(Node* parent, Name name, const Texts& children) {
    Node* group = showChildNode(parent, name);
    hideAllChildNodes(group);
    for (const std::string& child : children) showChildNode(group, child);
    return group;
}

Node* MGVentNavigation::createScreen(Name name, int z) {
    Node* screen = build("screen", getContainer()->getContainerNode());
    if (!screen) return nullptr;
    hideAllChildNodes(screen);
    screen->setLocalZ(z);
    screen->setVisible(true);
    screen->setName(name);
    if (Node* wires = screen->getChildByName("wires"))
        for (const auto& wire : wires->getChildren())
            if (wire->getName() != "0") Helper::cloneActions(wires->getChildByName("0"), wire.get());
    return screen;
}

void MGVentNavigation::initVentScreen(Node* screen) {
    const Cell& cell = *currentCell_;
    disable("cr_gate_bbt", "cr_gate_switch", "cr_gate_switch_blocker", "cr_genie_bbt_0", "cr_genie_bbt_1", "cr_exit", "cr_dead_end_bbt");
    hideAllChildNodes(screen);
    showChildNode(screen, cell.directions[TOP] ? "top" : "front_wall");
    if (cell.directions[RIGHT]) showChildNode(screen, "right");
    if (cell.directions[LEFT]) showChildNode(screen, "left");
    initInterior(screen);

    switch (cell.type) {
    case VentGrid::EXIT:
        showChildNode(screen, "finish");
        return setEnabled("cr_exit", !isMGSkipping());
    case VentGrid::FAN:
        showChildNode(screen, "blocker_fan");
        [[fallthrough]];
    case VentGrid::REGULAR: return setEnabled("cr_dead_end_bbt", cell.isDeadEnd);
    case VentGrid::WINDOW:
        showGroup(screen, "window", {"location_" + cell.id, "gate"});
        return enable("cr_dead_end_bbt");
    case VentGrid::GATE_SWITCH: return initGateSwitchSection(screen);
    case VentGrid::GATE: return gateOf(cell) ? initGateSection(screen, *gateOf(cell)) : void();
    case VentGrid::START:
    case VentGrid::NONE: return;
    }
}

void MGVentNavigation::initInterior(Node* screen) const {
    const Setting interiors = setting("interior_info"), ofLayout = interiors[stand_.position.key() + "_" + std::to_string(layoutIndex_)];
    const Setting record = ofLayout.exists() ? ofLayout : interiors[stand_.position.key()];
    if (!record.exists()) return;
    Node* interior = showGroup(screen, "interior");
    for (const char* group : {"red_wires", "green_wires", "yellow_wires", "web"})
        if (const std::string names = record[group].valueOr(std::string()); !names.empty()) showGroup(interior, group, engine::split(names, '_'));
}

void MGVentNavigation::initGateSwitchSection(Node* screen) {
    Node* cable = showChildNode(showGroup(screen, "gate_switch"), "anim_cable");
    if (!cable) return;
    loop(cable, isThrown(currentCell_->id) ? "idle_2" : "idle_1");
    if (isThrown(currentCell_->id)) return;
    // Nobody throws a switch without knowing what it might be for.
    const bool isTooEarly = currentCell_->id == "0" && !firstGateDiscovered;
    if (isTooEarly) firstSwitchDiscovered.set();
    enable(isTooEarly ? "cr_gate_switch_blocker" : "cr_gate_switch");
}

void MGVentNavigation::initGateSection(Node* screen, const sGateInfo& info) {
    Node* gate = showGroup(screen, "gate");
    const auto showLock = [gate](const std::string& side, const std::string& unlocker) {
        return !unlocker.empty() && showChildNode(gate, side + (isThrown(unlocker) ? "_lock_open" : "_lock_closed")) && isThrown(unlocker);
    };
    const bool leftOpen = showLock("left", info.leftUnlocker), rightOpen = showLock("right", info.rightUnlocker);
    const bool locked = isGateLocked(*currentCell_);
    const std::string picture = firstOf({{!locked, "gate_open"}, {leftOpen, "gate_open_left"}, {rightOpen, "gate_open_right"}, {true, "gate_closed"}});
    const std::string look = picture + "_" + info.gateType;
    // An open gate may have one look for all.
    if (locked || getChildByPath(gate, picture + "/" + look)) showGroup(gate, picture, {look});
    else showChildNode(gate, picture);
    setEnabled("cr_gate_bbt", locked);

    Node* patches = showGroup(gate, "patches");
    for (const std::string& patch : info.patches) showChildNode(patches, "patch_" + patch);
}
