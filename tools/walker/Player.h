#pragma once

#include "engine/input/Events.h"
#include "tools/walker/GameRun.h"

#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace walker {

class Player;

// What a player does without being told, such as tapping through a dialog. It answers whether it has the player's attention.
// A line beside the function registers it; the lowest rank comes first.
struct Reflex {
    using React = bool (*)(Player& player);
    Reflex(const char* name, int rank, React react);
};

// Plays as a person does: by looking at the screen and touching it.
// Each deed waits until the game is at rest and its target is there, and answers false when patience runs out: see complaint().
class Player {
public:
    explicit Player(GameRun& game) : game_(game) {}

    // --- Deeds. Names are those of sight::find.
    bool tap(const std::string& name, double heldFor = 0);
    // Along the catcher's gesture.
    bool swipe(const std::string& name);
    bool drag(const std::string& name, const std::string& target);
    bool use(const std::string& item, const std::string& target);
    // Through open exits.
    bool go(const std::string& sceneID);
    bool closeCloseup();
    // Asks for a hint, and taps where it points.
    bool followHint();
    // Into a memory that is open to the player, and back to the story in the middle of it. False where there is none.
    bool visitMemory();
    // Until nothing has stirred for a moment.
    bool settle();
    // Follows the reflexes until the goal holds, whether or not the game is at rest then.
    bool await(const std::string& what, const std::function<bool()>& goal);
    // Makes an attempt whenever the game is at rest, until one succeeds.
    bool attempt(const std::string& what, const std::function<bool()>& once);

    // --- The finger, at once
    void touch(engine::TouchPhase phase, const engine::Vec2& place);
    void tapAt(const engine::Vec2& place, double heldFor = 0);
    // Down at the first place, up at the last.
    void slide(std::span<const engine::Vec2> path, double seconds = 0.3);
    // False, with the finger gone again, when something else takes the touch.
    bool tapNode(engine::Node& node, double heldFor = 0);
    bool press(engine::Node& node, const engine::Vec2& place);
    void pressBackKey();
    // The node, if it can be touched now. Else it scrolls towards it, or closes the close-up that hides it, for the next attempt.
    engine::Node* reach(const std::string& name);
    bool bringIntoView(engine::Node& node);

    GameRun& game() { return game_; }
    const std::string& complaint() const { return complaint_; }
    void complain(std::string complaint) { complaint_ = std::move(complaint); }
    // For whoever would have to tap it again.
    bool insistOn(const std::string& thing);
    // Why an attempt came to nothing; answers false.
    bool because(std::string reason) { reason_ = std::move(reason); return false; }

    std::set<std::string> answers;   // the choices to take in dialogs, where they are offered; else the first
    std::set<std::string> ignoring;  // the names of reflexes that are switched off, and the ids of windows that are left open
    std::string memory;              // that which is to be played to its end, and gone back to whenever it is left
    double patience = 20;            // seconds of a game at rest; one that stays busy gets ten times as long
    double restsFor = 0.25;          // seconds without a lock before a deed
    double touchesFor = 0.05;        // seconds
    bool tapsTwice = false;
    engine::Vec2 rolls;              // what a tapping finger strays before it lifts
    float dragSpeed = 0;             // points a second; 0 for as quick as the deed asks
    bool dragsPastTheEnd = false;    // and back, before the finger is lifted
    bool isExploring = false;        // looks for a way where it knows none
    bool insists = true;             // taps at once, and again where that came to nothing; else he takes his time, and gives up over a lost tap
    std::vector<std::function<bool()>> habits; // go before the reflexes, and are like them
    std::function<bool()> isCalledAway; // ends any waiting

private:
    bool react();
    bool mayTap(const engine::Node* thing, const engine::Vec2& place = {});
    bool wait(const std::string& what, const std::function<bool(bool atRest)>& isDone);
    void lift(const engine::Vec2& place, double heldFor);
    void moveAlong(std::span<const engine::Vec2> path, double seconds);
    bool stepTowards(const std::string& sceneID);
    std::string nextOnTheWay(const std::string& sceneID);

    GameRun& game_;
    std::string complaint_, reason_, busyWith_;
    bool hasGivenUp_ = false;
    struct {
        const engine::Node* thing = nullptr; // null for a place by itself
        engine::Vec2 place;
        std::string lesson;
        double since = 0;
        bool isTapped = false;
    } aim_;
    bool isReacting_ = false, isAiming_ = false;
    std::map<std::string, std::set<std::string>> ways_;
    std::set<std::string> seen_; // the scenes whose exits are known
};

} // namespace walker
