#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walkthrough.h"

using engine::Vec2;

namespace walker {

namespace {

using Words = Verb::Words;

bool awaitPoint(Player& player, const std::string& point) {
    return player.await(point, [&] { return StoryLine::getInstance().isPointReached(point); });
}

const Verb go{"go", "SCENE", [](Player& player, const Words& words) { return player.go(words[0]); }};

const Verb tap{"tap", "THING [THING...]", [](Player& player, const Words& words) {
    return std::ranges::all_of(words, [&](const std::string& name) { return player.tap(name); });
}};

// On a keypad, where x takes a digit back. Whoever comes back to it clears it first.
const Verb enter{"enter", "CODE", [](Player& player, const Words& words) {
    return std::ranges::all_of((player.isExploring ? "xxxx" : "") + words[0], [&](char key) { return player.tap(std::string("cr_button_") + key); });
}};

const Verb hold{"hold", "THING SECONDS", [](Player& player, const Words& words) { return player.tap(words[0], std::atof(words[1].c_str())); }};
const Verb swipe{"swipe", "CATCHER", [](Player& player, const Words& words) { return player.swipe(words[0]); }};
const Verb drag{"drag", "THING to THING", [](Player& player, const Words& words) { return player.drag(words[0], words[2]); }};
const Verb use{"use", "ITEM on THING", [](Player& player, const Words& words) { return player.use(words[0], words[2]); }};
const Verb close{"close", "", [](Player& player, const Words&) { return player.closeCloseup(); }};

// The places are shares of the thing's width and height, and may lie outside it.
const Verb slide{"slide", "THING X,Y X,Y [X,Y...]", [](Player& player, const Words& words) {
    return player.attempt(words[0], [&] {
        const engine::Node* node = player.reach(words[0]);
        if (!node) return false;
        std::vector<Vec2> path;
        for (const std::string& word : std::span(words).subspan(1)) {
            Vec2 share;
            std::sscanf(word.c_str(), "%f,%f", &share.x, &share.y);
            path.push_back(node->convertToWorldSpace({share.x * node->getContentSize().width, share.y * node->getContentSize().height}));
        }
        player.slide(path, 0.3 * static_cast<double>(path.size()));
        return true;
    });
}};

// The player has the answer in mind from the start; here it must have been given.
const Verb choose{"choose", "ANSWER", [](Player& player, const Words& words) { return awaitPoint(player, words[0] + "@CHOICE"); }};

const Verb wait{"wait", "[SECONDS]", [](Player& player, const Words& words) {
    const double end = player.game().time() + (words.empty() ? 0 : std::atof(words[0].c_str()));
    return player.await("time to pass", [&] { return player.game().time() >= end; }) && player.settle();
}};

const Verb back{"back", "", [](Player& player, const Words&) {
    return player.attempt("the back key", [&] { return player.pressBackKey(), true; });
}};

// A window's id, or a reflex's name: the lines that follow deal with it themselves.
const Verb mind{"mind", "WINDOW", [](Player& player, const Words& words) { return player.ignoring.insert(words[0]), true; }};
const Verb forget{"forget", "WINDOW", [](Player& player, const Words& words) { return player.ignoring.erase(words[0]), true; }};

const Verb expect{"expect", "[chapter|scene|item|sight] WHAT", [](Player& player, const Words& words) {
    if (words.size() == 1) return awaitPoint(player, words[0]);
    const auto& [kind, what] = std::tie(words[0], words[1]);
    return player.await(kind + " " + what, [&] {
        return kind == "chapter" ? PlayerProfile::getInstance().getCurrentChapterID() == what
             : kind == "scene"   ? sight::sceneID() == what
             : kind == "item"    ? InventorySystem::getInstance().getItemCount(what) > 0
                                 : kind == "sight" && sight::find(what);
    });
}};

} // namespace

} // namespace walker
