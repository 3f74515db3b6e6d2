#include "Classes/Hud/Buttons/HintButton.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVHintZoneNode.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/particles/BMagicParticle.h"
#include "engine/core/Text.h"
#include "engine/scene/Stage.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walkthrough.h"

using engine::Node;

namespace walker {
namespace {

// What a hint has lit on the screen, as a set names it, in small letters.
void gatherLit(Node& node, std::set<std::string>& lit) {
    if (!node.isVisible()) return;
    const std::string name = engine::lowerCase(node.getName());
    const float x = sight::middleOf(node).x;
    if (node.getNumberOfRunningActions() > 0 && x > 0 && x < engine::Stage::get().screen().getDesignSize().width) {
        if (dynamic_cast<QVHintZoneNode*>(&node)) lit.insert(name.starts_with("hint_") ? name.substr(5) : name);
        if (dynamic_cast<BMagicParticle*>(&node) && name.ends_with("_hint")) lit.insert(name == "phone_btn_hint" ? "phone" : name.substr(0, name.size() - 5));
        if (const auto* exit = dynamic_cast<QVSceneTeleport*>(node.getParent()); exit && name == "hint") lit.insert(engine::lowerCase(exit->getTeleportSceneID()));
    }
    for (const auto& child : node.getChildren()) gatherLit(*child, lit);
}

bool askForHint(Player& player) {
    const auto isReady = [] {
        const auto* button = sight::hud() ? sight::hud()->getElement<HintButton>(MGE_BTN_HINT) : nullptr;
        return button && button->isEnableInteract();
    };
    if (!player.settle()) return false;
    // A walkthrough asks for more hints than a player owns, and sooner than the bulb fills: it is given one, and the wait passes in long frames.
    if (InventorySystem& owned = InventorySystem::getInstance(); owned.getHintsAmount() == 0) owned.addHints(1, eHintsOperationType::SET_BY_DEBUG);
    for (int frames = 0; frames < 200 && !isReady(); ++frames) engine::Stage::get().scheduler().tick(0.25);
    return player.await("the hint button to fill", isReady) && player.tap("btn_hint");
}

const Node* litZone(const Node& node) {
    if (!node.isVisible()) return nullptr;
    if (dynamic_cast<const QVHintZoneNode*>(&node) && node.getNumberOfRunningActions() > 0) return &node;
    for (const auto& child : node.getChildren())
        if (const Node* zone = litZone(*child)) return zone;
    return nullptr;
}

QVSceneTeleport* litExit(Node& node) {
    if (!node.isVisible()) return nullptr;
    if (auto* exit = dynamic_cast<QVSceneTeleport*>(node.getParent()); exit && node.getName() == "hint" && node.getNumberOfRunningActions() > 0) return exit;
    for (const auto& child : node.getChildren())
        if (QVSceneTeleport* exit = litExit(*child)) return exit;
    return nullptr;
}

// For a lock that the hints work out tap by tap, from wherever an interruption has left it.
const Verb heed{"heed", "POINT", [](Player& player, const Verb::Words& words) {
    for (int taps = 0; taps < 100 && player.settle(); ++taps) {
        if (StoryLine::getInstance().isPointReached(words[0])) return true;
        const Node* zone = nullptr;
        if (!askForHint(player) || !player.await("a hint to tap", [&] { return (zone = litZone(*engine::Stage::get().runningScene())); })) return false;
        player.tapAt(sight::middleOf(*zone));
    }
    return false;
}};

const Verb hint{"hint", "[THING]", [](Player& player, const Verb::Words& words) {
    if (!askForHint(player)) return false;
    std::string wanted = words.empty() ? "" : engine::lowerCase(words[0]);
    std::ranges::replace(wanted, '/', '_');
    std::set<std::string> lit;
    return player.await("a hint" + (words.empty() ? "" : " at " + words[0]), [&] {
        gatherLit(*engine::Stage::get().runningScene(), lit);
        std::string names;
        for (const std::string& name : lit) names += " " + name;
        player.because(lit.empty() ? "nothing was pointed at" : "it pointed at" + names);
        return wanted.empty() ? !lit.empty() : lit.contains(wanted);
    });
}};

} // namespace

bool Player::followHint() {
    const Node* zone = nullptr;
    QVSceneTeleport* exit = nullptr;
    const auto isLit = [&] {
        Node& scene = *engine::Stage::get().runningScene();
        zone = litZone(scene);
        exit = litExit(scene);
        return zone || exit;
    };
    if (!askForHint(*this) || !await("a hint to follow", isLit)) return false;
    return exit ? tapNode(*exit) : (tapAt(sight::middleOf(*zone)), true);
}

} // namespace walker
