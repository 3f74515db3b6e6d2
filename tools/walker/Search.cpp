#include "tools/walker/Search.h"

#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeNight.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Story/StoryLine.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walkthrough.h"

using engine::Node;
using engine::Vec2;

namespace walker {

namespace {

using Hints = HOSessionLogic::Hints;

constexpr int mostTries = 8; // at the same thing, while nothing is found

auto& knacks() {
    static std::map<std::pair<std::string, std::string>, Knack::Work> all;
    return all;
}

HOSessionLogic* room() { return sight::session() ? dynamic_cast<HOSessionLogic*>(sight::session()->getSessionLogic()) : nullptr; }

std::string closeupName() { return sight::isInCloseup() ? sight::innermost()->getContainerNode()->getName() : ""; }

bool canBeTapped(const HiddenObject& object) {
    return object.isTouchEnabled() && !object.isObjectTaken() && object.checkTouchPos(sight::middleOf(*object.getVisualNode()));
}

std::string describeList() {
    std::string names;
    for (const sGHObjInfo& listed : room() ? room()->getRecordedHOList() : std::vector<sGHObjInfo>())
        if (!listed.taken) names += " " + listed.info.id;
    return "the list still asks for" + (names.empty() ? " nothing" : names);
}

// The listed objects that can be taken from here, those of a set together.
std::vector<HiddenObject*> withinReach() {
    std::vector<sGHObjInfo> list = room()->getRecordedHOList();
    std::ranges::stable_sort(list, {}, &sGHObjInfo::setName);
    std::vector<HiddenObject*> objects;
    for (const sGHObjInfo& listed : list)
        for (HiddenObject* object : listed.instances)
            if (!listed.taken && listed.containerName == closeupName() && canBeTapped(*object)) objects.push_back(object);
    return objects;
}

// In the dark a tap only brings the light.
void bringLight(Player& player, const Vec2& place) {
    const auto* night = dynamic_cast<HOSessionModeNight*>(room()->getSessionMode());
    if (!night || sight::isInCloseup() || night->isLit(place)) return;
    player.tapAt(place);
    player.game().pass(0.5);
}

void tapObject(Player& player, const HiddenObject& object) {
    const Vec2 place = sight::middleOf(*object.getVisualNode());
    bringLight(player, place);
    player.tapAt(place);
}

class Searcher {
public:
    explicit Searcher(Player& player) : player_(player) {}

    // One deed, or none where the game must be waited for.
    void step() {
        const int found = room()->getSessionMode()->getTakenObjectsCount();
        if (std::exchange(found_, found) != found) {
            tries_.clear();
            inVain_ = 0;
        }
        ++inVain_;
        if (take()) return;
        // The list may be about to ask for something that lies right here.
        if (std::exchange(hasActed_, false)) return player_.game().pass(1.6);
        if (const auto knack = knacks().find({sight::sceneID(), closeupName()}); knack != knacks().end() && knack->second(player_)) return;
        followHint();
    }

    bool isStuck() const { return inVain_ > 60; }

private:
    bool take() {
        for (const HiddenObject* object : withinReach())
            if (++tries_[object->getObjectName()] <= mostTries) {
                if (tries_[object->getObjectName()] > 1 && !player_.insistOn(object->getObjectName())) return false;
                tapObject(player_, *object);
                return hasActed_ = true;
            }
        return false;
    }

    void followHint() {
        Hints hint;
        room()->generateHintsDataToVisualization(hint);
        int& tries = tries_[closeupName() + (hint.empty() ? "" : hint.front().id)];
        if (hint.empty() || (sight::isInCloseup() && tries >= mostTries)) {
            tries = 0;
            if (sight::isInCloseup()) player_.pressBackKey();
            else player_.game().pass(0.5);
            return;
        }
        work(hint, tries++);
        player_.game().pass(0.8);
    }

    // Several things mean a drag from the first to the last. One is swiped and tapped by turns, where it has a gesture.
    void work(const Hints& hint, int triesBefore) {
        Node& first = *hint.front().node;
        bringLight(player_, sight::placeToTouch(first));
        if (hint.size() > 1 && triesBefore % 3 != 2) return player_.slide(std::array{sight::placeToTouch(first), sight::middleOf(*hint.back().node)}, 0.4);
        if (auto* catcher = dynamic_cast<QVCatcherNode*>(&first); catcher && triesBefore % 2 == 0)
            for (const auto& [name, gesture] : catcher->getGestures()) {
                if (!catcher->isGestureActive(name)) continue;
                std::vector<Vec2> path;
                for (const auto& point : gesture.points) path.push_back(catcher->convertToWorldSpace(point.position));
                return player_.slide(path);
            }
        player_.tapAt(sight::placeToTouch(first));
    }

    Player& player_;
    std::map<std::string, int> tries_;
    int found_ = 0;
    int inVain_ = 0; // deeds since the last find
    bool hasActed_ = false;
};

bool find(Player& player, const std::string& name) {
    return player.attempt(name, [&] {
        if (!room()) return player.because("no search is open");
        for (const HiddenObject* object : withinReach())
            if (object->getObjectName() == name) tapObject(player, *object);
        return !room() || room()->isHOTaken(name) || player.because("it isn't listed, or not within reach; " + describeList());
    });
}

// Until nothing has come within reach for a while.
bool findAll(Player& player) {
    double lastFind = player.game().time();
    return player.attempt("all that can be found", [&] {
        if (!room()) return true;
        if (withinReach().empty()) return player.game().time() > lastFind + 3;
        tapObject(player, *withinReach().front());
        lastFind = player.game().time();
        return player.because(describeList());
    });
}

const Verb findVerb{"find", "all|THING [THING...]", [](Player& player, const Verb::Words& words) {
    return words[0] == "all" ? findAll(player) : std::ranges::all_of(words, [&](const std::string& name) { return find(player, name); });
}};

// With a scene, the player goes there first, and again after a restart; nothing is done where it is finished and locked.
const Verb searchVerb{"search", "[SCENE]", [](Player& player, const Verb::Words& words) {
    if (!words.empty() && sight::sceneID() != words[0]) {
        const std::string finished = words[0] + "@" + PlayerProfile::getInstance().getSceneMode(words[0]) + "@COMPLETE";
        if (!player.settle()) return false;
        if (StoryLine::getInstance().isPointReached(finished) && !PlayerProfile::getInstance().isSceneUnlock(words[0])) return true;
        if (!player.go(words[0])) return false;
    }
    return search(player);
}};

} // namespace

Knack::Knack(const char* sceneID, const char* closeup, Work work) { knacks()[{sceneID, closeup}] = work; }

bool search(Player& player) {
    if (!player.attempt("a search", [&] { return room() || player.because("none is open"); })) return false;
    const std::string scene = sight::sceneID();
    Searcher searcher(player);
    // A deed at a time, so that patience starts anew with each.
    while (sight::sceneID() == scene && !searcher.isStuck())
        if (!player.attempt("the search to go on", [&] {
            if (sight::sceneID() == scene) searcher.step();
            return true;
        })) return false;
    return player.attempt("the search to end", [&] { return sight::sceneID() != scene || player.because("no hint leads on; " + describeList()); });
}

} // namespace walker
