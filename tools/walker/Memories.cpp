#include "Classes/Gui/BaseWindow.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/core/Text.h"
#include "engine/scene/Stage.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walkthrough.h"

using namespace memoryWindows;
using engine::Node;
using engine::Vec2;

namespace walker {
namespace {

bool tapIfThere(Player& player, const std::string& name, Node* root = nullptr) {
    Node* node = sight::find(name, root);
    return node && sight::isControl(*node) && sight::takesTouches(*node) && player.tapNode(*node);
}

// --- The tutorials. At all other steps a tap anywhere goes on.

constexpr struct {
    std::string_view tutorial;
    int step;
    const char* tapped;
} pointers[] = {
    {"MEMORIES_BEFORE_HO", 1, "btn_memories_menu"},  {"MEMORIES_BEFORE_HO", 2, "MEM_Q"},  {"MEMORIES_BEFORE_HO", 4, "background/btn_play"},
    {"MEMORIES_HO_OPEN", 1, "btn_action_ticket_tl"}, {"MEMORIES_HO_OPEN", 2, "btn_start"}, {"MEMORIES_HO_TIME_BOOST", 1, "hand_anim_booster"},
    {"MEMORIES_TICKETS", 2, "complete_btn"},         {"MEMORIES_AFTER_HO", 2, "btn_mem_scroll"}, {"MEMORIES_INFO", 4, "frame/btn_info"},
    {"MEMORIES_HO_NEW_ZONE", 1, "btn_key"},          {"MEMORIES_HO_NEW_ZONE", 3, "btn_action_2_3"},
};

const Reflex lessons{"memory-lessons", 12, [](Player& player) {
    if (!tutorials().getRunningTutorialID().starts_with("MEMORIES_")) return false;
    const int step = tutorials().getRunningTutorial()->getCurrentStep();
    player.game().pass(0.8); // time to read
    const TutorialBase* tutorial = tutorials().getRunningTutorial();
    if (!tutorial || tutorial->isEnding() || tutorial->getCurrentStep() != step) return true;
    const engine::Size& screen = engine::Stage::get().screen().getDesignSize();
    Vec2 place(screen.width / 2, screen.height * 0.99f);
    for (const auto& pointer : pointers)
        if (const Node* node = pointer.tutorial == tutorial->getID() && pointer.step == step ? sight::find(pointer.tapped) : nullptr)
            place = sight::middleOf(*node);
    player.tapAt(place);
    return true;
}};

// --- Playing a memory

bool wantsToRemember(const Player& player) {
    return !player.memory.empty() && !memories().isCurrentlyInMemories() && !memories().checkIsMemoryCompleted(player.memory);
}

// Before the story has asked the player to, the menu shows nothing to choose.
bool isInvited(const Player& player) { return memories().isMemoryStoryPopupShown(player.memory); }

// All acts are bought first, so that each leads into the next.
void chooseInMenu(Player& player, BaseWindow& menu) {
    Node *list = sight::find("mem_scroll", &menu), *memory = sight::find(player.memory, &menu);
    if (!list || !memory) return;
    std::string deed;
    for (const sMemoriesActInfo& act : memories().getMemoryActs(player.memory)) {
        if (!memories().isMemActPurchased(player.memory, act.id)) {
            deed = engine::lowerCase(act.id) + "/btn_buy";
            break;
        }
        if (deed.empty() && !memories().checkIsActCompleted(player.memory, act.id)) deed = engine::lowerCase(act.id);
    }

    const Vec2 middle = sight::middleOf(*list), card = sight::middleOf(*memory);
    if (Node* target = sight::find(deed, memory); target && sight::isControl(*target)) player.tapAt(sight::middleOf(*target));
    else if (static_cast<engine::Widget*>(list)->hitTest(card)) player.tapAt(card);
    else player.slide(std::array{middle, middle + Vec2(card.x < middle.x ? 500 : -500, 0)}, 0.8);
    player.game().pass(1.6);
}

// The menu has no way out of its own.
const Reflex menu{"memories-menu", 13, [](Player& player) {
    BaseWindow *pause = windows().findWindow("WND_PAUSE"), *menu = windows().findWindow(menuWindow);
    const bool wants = wantsToRemember(player) && isInvited(player), isOpen = windows().isWindowOpen(menuWindow);
    if (!windows().isWindowOpen("WND_PAUSE") || player.ignoring.contains(menuWindow) || (!wants && !isOpen)) return false;
    if (windows().isWindowActionRunning() || memories().isMemTransitionRunning()) return true; // what locks the room stands still behind the menu
    // An offer or the store may come up while the menu is opening, and a lesson in it.
    if (BaseWindow* top = windows().getOpennedWindows().back(); top != pause && top != menu) return false;
    if (wants && isOpen) chooseInMenu(player, *menu);
    else tapIfThere(player, wants ? "btn_memories_menu" : "btn_play", pause);
    return true;
}};

// No walkthrough asks for one: whom the lessons have led into it gives up, and goes back from the map to the story.
const Reflex round{"memories-round", 14, [](Player& player) {
    const auto& open = windows().getOpennedWindows();
    if (player.ignoring.contains(mapWindow) || (open.empty() ? sight::sceneID() != "HO_MEMORIES" : open.back()->getWindowID() != mapWindow)) return false;
    if (sight::locks().empty()) player.pressBackKey();
    return true;
}};

// After a restart too, which leaves the player in the story.
const Reflex wayToMemory{"memory", 90, [](Player& player) {
    if (memories().isMemTransitionRunning()) return true;
    if (!wantsToRemember(player) || !isInvited(player)) return false;
    if (sight::locks().empty() && !tapIfThere(player, "btn_menu") && (sight::isInCloseup() || !tapIfThere(player, "btn_back"))) player.pressBackKey();
    return true;
}};

// For a player who has learnt how, and has won the shards.
const Verb memoryVerb{"memory", "MEMORY", [](Player& player, const Verb::Words& words) {
    if (windows().checkWindowState("WND_PAUSE", WS_CLOSED)) // else one may be about to begin
        for (const std::string& lesson : {menuTutorial, actsTutorial}) tutorials().setTutorialCompleted(lesson, true);
    int price = 0;
    for (const sMemoriesActInfo& act : memories().getMemoryActs(words[0])) price += memories().isMemActPurchased(words[0], act.id) ? 0 : act.cost;
    if (inventory().getShards() < price) inventory().addShards(price - inventory().getShards(), eShardsOperationType::RECEIVED_FROM_PACK);
    player.memory = words[0];
    return player.await("the memory to begin", [&] { return !wantsToRemember(player); });
}};

} // namespace

bool Player::visitMemory() {
    const auto& all = memories().getMemoriesInfoMap();
    const auto open = std::ranges::find_if(all, [](const auto& entry) {
        return memories().isMemoryActive(entry.first) && memories().isMemoryStoryPopupShown(entry.first) && !memories().checkIsMemoryCompleted(entry.first);
    });
    if (open == all.end() || !memory.empty()) return false;
    memoryVerb.perform(*this, {open->first});
    memory.clear();
    return attempt("the way back to the story", [&] {
        if (!memories().isCurrentlyInMemories()) return true;
        if (!tapIfThere(*this, "btn_menu")) return because("the menu can't be opened");
        game_.passUntil([] { return windows().isWindowOpen("WND_PAUSE") && !windows().isWindowActionRunning(); }, 5);
        tapIfThere(*this, "btn_exit", windows().findWindow("WND_PAUSE"));
        return false;
    });
}

} // namespace walker
