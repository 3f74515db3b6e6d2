#include "tools/walker/Player.h"

#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "tools/walker/Sight.h"

using engine::Node;
using engine::TouchPhase;
using engine::Vec2;

namespace walker {

namespace {

constexpr float edge = 420;        // the HUD's share of the screen, on either side
constexpr double reactsAfter = 0.7, effectShowsWithin = 2; // seconds

auto& reflexes() {
    static std::multimap<int, std::pair<const char*, Reflex::React>> all;
    return all;
}

bool liesIn(const Node* node, const Node* outer) {
    while (node && node != outer) node = node->getParent();
    return node;
}

} // namespace

Reflex::Reflex(const char* name, int rank, React react) { reflexes().emplace(rank, std::pair(name, react)); }

bool Player::react() {
    for (const auto& habit : habits)
        if (habit()) return true;
    for (const auto& [rank, reflex] : reflexes())
        if (!ignoring.contains(reflex.first) && reflex.second(*this)) {
            busyWith_ = reflex.first;
            return true;
        }
    busyWith_.clear();
    return false;
}

bool Player::wait(const std::string& what, const std::function<bool(bool)>& isDone) {
    reason_.clear();
    const double begun = game_.time();
    double rested = 0, restedInAll = 0;
    while (!hasGivenUp_ && !isDone(rested >= restsFor)) {
        const bool isCalled = isCalledAway && isCalledAway();
        const bool takesTooLong = game_.time() - begun > std::max(10 * patience, 200.0);
        if (isCalled || game_.hasEnded() || restedInAll > patience || takesTooLong) {
            hasGivenUp_ = takesTooLong && restedInAll == 0;
            complaint_ = "waited in vain for " + what + (reason_.empty() ? "" : ": " + reason_) + (busyWith_.empty() ? "" : "; busy with " + busyWith_);
            return false;
        }
        game_.step();
        isAiming_ = false;
        isReacting_ = true;
        const bool isAtRest = !react() && sight::locks().empty();
        isReacting_ = false;
        if (!isAtRest && !isAiming_) aim_ = {}; // what was tapped has answered
        rested = isAtRest ? rested + GameRun::frameTime : 0;
        restedInAll += isAtRest ? GameRun::frameTime : 0;
    }
    return !hasGivenUp_;
}

bool Player::await(const std::string& what, const std::function<bool()>& goal) {
    return wait(what, [&](bool) { return goal(); });
}

bool Player::attempt(const std::string& what, const std::function<bool()>& once) {
    int frames = 0;
    aim_ = {};
    return wait(what, [&](bool atRest) { return atRest && frames++ % 10 == 0 && once(); });
}

bool Player::settle() {
    int frames = 0;
    return wait("the game to come to rest", [&](bool atRest) { return (frames = atRest ? frames + 1 : 0) > 45; });
}

void Player::touch(TouchPhase phase, const Vec2& place) {
    if (!game_.hasEnded()) engine::Stage::get().events().touch(phase, 0, place);
}

// Whoever takes his time sees a thing before he reacts to it, and then looks what becomes of his tap.
bool Player::mayTap(const Node* thing, const Vec2& place) {
    if (insists) return true;
    isAiming_ = true;
    const std::string lesson = sight::lesson();
    if (aim_.thing != thing || (!thing && aim_.place != place) || aim_.lesson != lesson) aim_ = {thing, place, lesson, game_.time()};
    const double waited = game_.time() - aim_.since;
    if (aim_.isTapped && waited > effectShowsWithin) return insistOn(thing && !thing->getName().empty() ? thing->getName() : "the screen");
    if (aim_.isTapped || (isReacting_ && waited < reactsAfter)) return false;
    aim_.since = game_.time();
    return aim_.isTapped = true;
}

bool Player::insistOn(const std::string& thing) {
    if (insists || hasGivenUp_) return insists;
    complaint_ = "a tap on " + thing + " came to nothing, and would have to be repeated" + (reason_.empty() ? "" : ": " + reason_);
    hasGivenUp_ = true;
    return false;
}

void Player::tapAt(const Vec2& place, double heldFor) {
    if (isReacting_ && !mayTap(nullptr, place)) return;
    touch(TouchPhase::Began, place);
    lift(place, heldFor + 0.05);
}

void Player::lift(const Vec2& place, double heldFor) {
    game_.pass(heldFor);
    if (rolls != Vec2()) touch(TouchPhase::Moved, place + rolls);
    touch(TouchPhase::Ended, place + rolls);
    game_.pass(0.05);
}

void Player::moveAlong(std::span<const Vec2> path, double seconds) {
    std::vector<Vec2> places(path.begin(), path.end());
    const Vec2 last = places.back() - places[places.size() - 2];
    if (dragsPastTheEnd && last.length() > 0) places.insert(places.end(), {path.back() + last.normalized() * 60, path.back()});
    float length = 0;
    for (size_t leg = 1; leg < places.size(); ++leg) length += places[leg].distance(places[leg - 1]);
    if (dragSpeed > 0) seconds = length / dragSpeed;
    const int steps = std::max(1, static_cast<int>(seconds / GameRun::frameTime) / static_cast<int>(places.size() - 1));
    for (size_t leg = 1; leg < places.size(); ++leg)
        for (int step = 1; step <= steps; ++step) {
            touch(TouchPhase::Moved, places[leg - 1] + (places[leg] - places[leg - 1]) * (static_cast<float>(step) / static_cast<float>(steps)));
            game_.step();
        }
    game_.pass(0.05);
    touch(TouchPhase::Ended, path.back());
    game_.pass(0.05);
}

void Player::slide(std::span<const Vec2> path, double seconds) {
    touch(TouchPhase::Began, path.front());
    game_.step();
    moveAlong(path, seconds);
}

bool Player::press(Node& node, const Vec2& place) {
    if (!sight::isOnScreen(place)) return because("it lies off the screen");
    const engine::RefPtr<Node> held(&node);
    const bool isControl = sight::isControl(node), wasActive = node.isActive();
    touch(TouchPhase::Began, place);
    const std::vector<Node*> takers = engine::Stage::get().events().getTouchedNodes();
    // What has gone, closed or come to a standstill at the touch has taken it.
    if (!isControl || std::ranges::count(takers, &node) || (wasActive && !node.isActive()) || !sight::takesTouches(node)) return true;
    std::string names;
    for (const Node* taker : takers) names += " " + (taker->getName().empty() ? taker->getDescription() : taker->getName());
    touch(TouchPhase::Cancelled, place);
    return because("the touch goes to" + (names.empty() ? " nobody" : names));
}

bool Player::tapNode(Node& node, double heldFor) {
    const Vec2 place = sight::placeToTouch(node);
    if (isReacting_ && !mayTap(&node, place)) return true;
    if (!press(node, place)) return false;
    lift(place, heldFor + touchesFor);
    if (tapsTwice) tapAt(place);
    return true;
}

void Player::pressBackKey() {
    for (const bool down : {true, false}) engine::Stage::get().events().dispatchKey(engine::KeyCode::Escape, down);
    game_.pass(0.05);
}

bool Player::bringIntoView(Node& node) {
    GameSession* session = sight::session();
    const auto* parallaxer = session && !sight::isInCloseup() && liesIn(&node, session) ? session->getSessionParallaxer() : nullptr;
    if (!parallaxer) return true;
    if (parallaxer->isMoving()) return because("the scene keeps moving");
    const float width = engine::Stage::get().screen().getDesignSize().width, x = sight::middleOf(node).x;
    // A tutorial holds the scene still while it points at something.
    if (parallaxer->isLocked() && x > 0 && x < width) return true;
    const float way = std::clamp(width / 2 - x, -width / 4, width / 4);
    if ((x > edge && x < width - edge) || std::abs(parallaxer->clampDeltaByCheckingBorders(way)) < 1) return true;
    slide(std::array{Vec2(width / 2, 120), Vec2(width / 2 + way, 120)});
    return because("it doesn't come into view");
}

Node* Player::reach(const std::string& name) {
    Node* node = sight::find(name);
    if (!node || !sight::takesTouches(*node)) because(node ? "it takes no touches" : "it isn't to be seen");
    else if (sight::isInCloseup() && liesIn(node, sight::session()) && !liesIn(node, sight::innermost()->getContainerNode())) pressBackKey();
    else if (bringIntoView(*node)) return node;
    return nullptr;
}

bool Player::tap(const std::string& name, double heldFor) {
    return attempt(name, [&] {
        Node* node = reach(name);
        return node && mayTap(node) && tapNode(*node, heldFor);
    });
}

bool Player::swipe(const std::string& name) {
    return attempt(name, [&] {
        auto* catcher = dynamic_cast<QVCatcherNode*>(reach(name));
        if (!catcher) return false;
        for (const auto& [id, gesture] : catcher->getGestures()) {
            if (!catcher->isGestureActive(id)) continue;
            std::vector<Vec2> path;
            for (const auto& point : gesture.points) path.push_back(catcher->convertToWorldSpace(point.position));
            if (!press(*catcher, path.front())) return false;
            moveAlong(path, 0.3);
            return true;
        }
        return because("it has no gesture");
    });
}

bool Player::drag(const std::string& name, const std::string& target) {
    return attempt(name + " and " + target, [&] {
        Node* node = reach(name);
        if (!node) return false;
        // A target may be hidden until something lands on it.
        Node* goal = sight::find(target);
        if (!goal) goal = sight::innermost()->getContainerNode()->getChildByName(target);
        if (!goal) return because(target + " isn't there");
        const std::array path{sight::placeToTouch(*node), sight::middleOf(*goal)};
        if (!press(*node, path.front())) return false;
        game_.step();
        moveAlong(path, 0.4);
        return true;
    });
}

bool Player::use(const std::string& item, const std::string& target) {
    return attempt(item + " and " + target, [&] {
        auto* bar = dynamic_cast<InventoryBar*>(sight::find("bar_inventory"));
        engine::Widget* cell = bar && !bar->isBusy() ? bar->getItemCellView(item) : nullptr;
        if (!cell) return because("the item isn't in the bar");
        if (!bar->isItemInVisibleArea(item)) {
            if (engine::Widget* arrow = bar->getArrowTowards(item)) tapNode(*arrow);
            return because("the bar doesn't scroll to the item");
        }
        // While a tutorial shows the way, the target comes alive only once the item is on it.
        const bool isShown = TutorialsSystem::getInstance().getRunningTutorialID() == "INVENTORY_ITEM_USE";
        Node* goal = reach(target);
        if (!goal && isShown) goal = sight::find(target);
        if (!goal) return false;
        // Out of the bar first: a move up or down would scroll it.
        const Vec2 from = sight::middleOf(*cell);
        slide(std::array{from, from + Vec2(300, 0), sight::middleOf(*goal)}, 0.4);
        return true;
    });
}

bool Player::closeCloseup() {
    return attempt("a close-up to close", [&] {
        if (sight::isInCloseup()) pressBackKey();
        return true;
    });
}

} // namespace walker
