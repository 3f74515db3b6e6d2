#include "tools/walker/Wanderer.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/core/Text.h"
#include "tools/walker/Search.h"
#include "tools/walker/Sight.h"

namespace walker {

namespace {

// Hears what is told in a room, but not on the way there.
struct Ear : StoryLineListener {
    explicit Ear(std::string room) : room(std::move(room)) { StoryLine::getInstance().addStoryLineListener(this); }
    void onStoryPointReached(const std::string& point) override {
        if (point.ends_with("@START") && sight::sceneID() == room) heard += " " + point.substr(0, point.find('@'));
    }
    std::string room, heard;
};

std::string inSmallLetters(const std::string& textID) { return engine::lowerCase(BGameManager::getInstance()->getStringManager()->getString(textID)); }

// By a hint, or by the quest's words.
bool isPointedAt(const std::string& room) {
    if (InterestPointsManager::getInstance().isPointOfInterestSceneID(room)) return true;
    const QuestsManager& quests = QuestsManager::getInstance();
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(room);
    std::string name = scene ? inSmallLetters(scene->nameID) : "";
    if (name.starts_with("the ")) name.erase(0, 4);
    const sQuestsContent content = quests.getActiveContent();
    return std::ranges::any_of(content.objectives, [&](const std::string& id) {
        const sObjectiveInfo* objective = quests.getObjectiveInfo(content.questID, id);
        return objective && !name.empty() && inSmallLetters(objective->descriptionStrID).find(name) != std::string::npos;
    });
}

bool isInSearch() { return sight::session() && sight::session()->getSessionLogic()->getSceneType() == ST_HIDDEN; }

} // namespace

Wanderer::Wanderer(Player& player, const Walkthrough& walkthrough, const WalkOptions& options, Progress& progress)
    : lines_(walkthrough.lines), options_(options), progress_(progress), player_(player), chance_(options.game.seed * 1000 + progress.lives),
      bearings_(progress.lives++ > 0 ? Bearings::Lost : Bearings::Sure) {
    if (options.hasty) player_.habits.emplace_back([this] { return haste_(); });
    if (options.poor) player_.habits.emplace_back([this] { return poverty_(); });
    for (size_t line = 0; line < progress.line; ++line) {
        if (lines_[line].verb == "mind" || lines_[line].verb == "forget") attempt(line);
        if (lines_[line].verb == "memory") player_.memory = lines_[line].words[0];
    }
}

void Wanderer::takeUp() {
    if (options_.comparesLooks) looks_.compareWithKept();
    if (!options_.kills || bearings_ != Bearings::Lost) return;
    progress_.line = PlayerProfile::getInstance().getIntFromTag("PLAYER", "WALKER_LINE", 0);
    progress_.lastInPlainView = PlayerProfile::getInstance().getIntFromTag("PLAYER", "WALKER_PLAIN_VIEW", 0);
    // The shards for a memory are lost with the moments that were.
    const auto isMemory = [](const auto& line) { return line.verb == "memory"; };
    if (std::none_of(lines_.begin(), lines_.begin() + static_cast<std::ptrdiff_t>(progress_.line), isMemory)) player_.memory.clear();
}

// It is saved with the game's progress, and so tells after a kill how much has to be played again.
void Wanderer::putBookmark() const {
    PlayerProfile::getInstance().setIntToTag("PLAYER", "WALKER_LINE", static_cast<int>(progress_.line));
    PlayerProfile::getInstance().setIntToTag("PLAYER", "WALKER_PLAIN_VIEW", static_cast<int>(progress_.lastInPlainView));
}

Ending Wanderer::perform(size_t line) {
    if (options_.comparesLooks && line > 0 && player_.memory.empty() && looks_.haveChanged(lines_[line - 1].place + ": " + lines_[line - 1].text)) return Restarts;
    if (bearings_ != Bearings::Lost) {
        const Ending ending = follow(line);
        if (ending == Restarts || (ending == Failed && !mayGetLost(line))) return ending;
        if (ending == Failed) bearings_ = Bearings::Lost;
    }
    if (bearings_ == Bearings::Lost && !findBack(line)) return mayPassOver(line) ? Through : Failed;
    if (wasLeftAlone_) return Failed;
    if (!isExpectation(line)) return Through;
    hasPassedOver_ = false;
    if (bearings_ == Bearings::Unsure) bearings_ = Bearings::Sure;
    return Through;
}

// --- Along the walkthrough

Ending Wanderer::follow(size_t line) {
    if (!sight::isInCloseup()) progress_.lastInPlainView = line;
    if (options_.kills) putBookmark();
    haste_.setCalm(false);
    if (options_.hasty && expectsText(line) && chance_() % 2 && leavesForGood(line)) return Through;
    if (isLeftUnread(line) || hasMemoryRunOut(line)) return Through;
    if (options_.hasty && chance_() % 25 == 0 && player_.visitMemory()) std::printf("  %.1f was in a memory\n", player_.game().time());
    const Ending ending = performRestlessly(line);
    // A detour may have led through the next rooms' dialogs already; the hints go on from there.
    const bool hasRunAhead = progress_.lastDisturbed != SIZE_MAX && lines_[line].verb == "hint" && isNextPointReached(line);
    return ending == Failed && hasRunAhead ? Through : ending;
}

// Now and then, something else comes a moment after the last deed and in the middle of whatever that began; in haste, as soon as there is something to read.
Ending Wanderer::performRestlessly(size_t line) {
    const bool wasDisturbed = progress_.lastDisturbed != SIZE_MAX && line <= progress_.lastDisturbed;
    if ((!options_.restless && !options_.hasty) || wasDisturbed || chance_() % 5 != 0) return attempt(line) ? Through : Failed;
    const double moment = player_.game().time() + std::exponential_distribution(1.2)(chance_);
    bool isCalled = false;
    player_.isCalledAway = [&] { return isCalled = player_.game().time() > moment || (options_.hasty && sight::blackBar()); };
    const bool isDone = attempt(line);
    player_.isCalledAway = nullptr;
    if (isDone || !isCalled) return isDone ? Through : Failed;

    progress_.lastDisturbed = line;
    const bool restarts = options_.restless && chance_() % 2 == 0;
    std::printf("  %s at %s: %s\n", restarts ? "restarted" : "went away", lines_[line].place.c_str(), lines_[line].text.c_str());
    std::fflush(stdout);
    if (restarts && options_.kills) std::_Exit(Restarts);
    if (restarts) return Restarts;
    leaveAndReturn();
    bearings_ = Bearings::Lost;
    return Failed;
}

// What was refused for lack of energy is done again once there is some.
bool Wanderer::attempt(size_t line) {
    std::printf("%.1f %s: %s\n", player_.game().time(), lines_[line].place.c_str(), lines_[line].text.c_str());
    const double patience = player_.patience;
    bool isDone = false;
    for (int refusals = -1; refusals != poverty_.refusals(); player_.patience = 3) {
        refusals = poverty_.refusals();
        isDone |= lines_[line].perform(player_);
        // The refusal may come a moment after the deed.
        if (options_.poor && Poverty::isNear()) player_.settle();
    }
    player_.patience = patience;
    if (!isDone) std::printf("  %s\n%s", player_.complaint().c_str(), bearings_ == Bearings::Lost ? "" : sight::describe().c_str());
    return isDone;
}

// In haste, the next deed doesn't always wait for a text to end.
bool Wanderer::isLeftUnread(size_t line) { return options_.hasty && expectsText(line) && chance_() % 2; }

// Who waits until the deed is paid may have seen the memory end, and its points with it.
bool Wanderer::hasMemoryRunOut(size_t line) const {
    return options_.poor && expectsPoint(line) && isBackFromMemory() && MemoriesManager::getInstance().checkIsMemoryCompleted(player_.memory);
}

// Whoever has left a room and come back may find that people have gone, and that the hints have moved on.
// And a tap that was found again may do something else now, as where a lid has shut meanwhile.
bool Wanderer::mayGetLost(size_t line) const {
    if (options_.hasty || options_.poor || bearings_ != Bearings::Sure) return true;
    const size_t disturbed = progress_.lastDisturbed;
    if (disturbed >= line || isExpectation(line)) return false;
    return std::none_of(&lines_[disturbed + 1], &lines_[line] + 1, [](const auto& later) { return later.verb == "go"; });
}

// Whoever is ahead of a text may never read it, nor what follows from it at once. Whether the story goes on shows at the next lines.
bool Wanderer::mayPassOver(size_t line) {
    if (!options_.hasty || !expectsPoint(line) || line + 1 == lines_.size()) return false;
    return !std::exchange(hasPassedOver_, true) || isExpectation(line - 1);
}

bool Wanderer::isNextPointReached(size_t line) const {
    while (line < lines_.size() && !expectsPoint(line)) ++line;
    return line < lines_.size() && StoryLine::getInstance().isPointReached(lines_[line].words[0]);
}

// --- Away from it

// Under a text, the next way out may be taken at once, over all that only waits for the text or asks for a hint.
bool Wanderer::leavesForGood(size_t line) {
    size_t way = line;
    while (way + 1 < lines_.size() && (lines_[way].verb == "hint" || expectsText(way))) ++way;
    if (lines_[way].verb != "go" || !lines_[way].applies()) return false;
    if (!player_.await("a text", [&] { return sight::blackBar() || StoryLine::getInstance().isPointReached(lines_[line].words[0]); }) || !sight::blackBar()) return false;
    leftRoom_ = sight::sceneID();
    haste_.hurry();
    std::printf("  %.1f leaves %s for good under %s\n", player_.game().time(), leftRoom_.c_str(), sight::hud()->getRunningBBT().c_str());
    progress_.line = way - 1; // the way itself is next, and nothing comes between
    progress_.lastDisturbed = way;
    return true;
}

// In haste, perhaps from several rooms away.
void Wanderer::leaveAndReturn() {
    const std::string here = sight::sceneID();
    if (here.empty() || isBackFromMemory()) return;
    do leave();
    while (options_.hasty && chance_() % 2);
    player_.go(here);
}

void Wanderer::leave() {
    if (sight::sceneID().empty()) return;
    engine::Node* way = sight::find("btn_back");
    for (QVSceneTeleport* exit : sight::session()->getTeleportsController()->getTeleports())
        if (exit->isTeleportEnabled() && exit->getTeleportSceneType() == ST_LOCATION && (!way || chance_() % 2)) way = exit;
    if (!way || !sight::locks().empty() || !sight::takesTouches(*way) || !player_.tapNode(*way)) return;
    player_.settle();
}

// Whoever is back from a memory stays where that is, for the story may shut the ways behind him.
bool Wanderer::isBackFromMemory() const { return !player_.memory.empty() && !MemoriesManager::getInstance().isCurrentlyInMemories(); }

// --- And back

// False only for what was expected in vain.
bool Wanderer::findBack(size_t line) {
    haste_.setCalm(true);
    if (isPast(line)) return true;
    const double patience = std::exchange(player_.patience, 6);
    player_.isExploring = true;
    const bool isDone = retrace(line) || (!hasLedOn(line) && performInACloseup(line)) || followHints(line);
    player_.patience = patience;
    player_.isExploring = false;
    // What is expected may come anywhere, and so doesn't tell that the player is back. The hints may have led past it.
    if (isExpectation(line)) return isDone || isPast(line) || attempt(line);
    if (isDone) bearings_ = Bearings::Unsure;
    return true;
}

// A hint shows from anywhere; other lines may be for another way, or left behind by the story.
bool Wanderer::isPast(size_t line) {
    const std::string& verb = lines_[line].verb;
    if (verb == "hint") return true;
    if (isBackFromMemory() && MemoriesManager::getInstance().checkIsMemoryCompleted(player_.memory)) return true; // its story points are gone
    if (!lines_[line].onlyAfter.empty() && player_.settle() && !lines_[line].applies()) return true;
    return verb != "mind" && verb != "forget" && player_.settle() && isNextPointReached(line);
}

// Whether the line could be done only after a text or dialog in the room that was left for good. Something should have led there.
bool Wanderer::hadToComeBack(size_t line) {
    const std::string room = std::exchange(leftRoom_, {}), here = sight::sceneID();
    if (room.empty() || here.empty() || room == here || isPointedAt(room)) return false;
    const Ear ear(room);
    if (!player_.go(room) || !player_.settle() || ear.heard.empty() || !player_.go(here) || !attempt(line)) return false;
    wasLeftAlone_ = true;
    player_.complain("this came only after going back to " + room + ", to which neither a hint nor the quest leads, for" + ear.heard);
    return true;
}

// The line as it is; else after those since the last plain view, or since the room or the one before it was entered.
bool Wanderer::retrace(size_t line) {
    const auto enteredBefore = [this](size_t at) {
        while (at > 0 && (lines_[at].verb != "go" || !lines_[at].applies())) --at;
        return at;
    };
    const size_t entered = enteredBefore(line - (line > 0 && lines_[line].verb == "go")), enteredEarlier = enteredBefore(entered - (entered > 0));
    if (isExpectation(line) && lines_[line].words.front() == "scene") player_.go(lines_[line].words.back());
    for (const size_t from : {line, progress_.lastInPlainView, entered, enteredEarlier}) {
        repeat(from, line, {"hint"}, from == enteredEarlier);
        if (attempt(line) || hadToComeBack(line)) return true;
        if (hasLedOn(line)) return false;
    }
    return false;
}

bool Wanderer::followHints(size_t line) {
    for (int hints = 0; !hasLedOn(line) && !isBackFromMemory() && hints < 12 && player_.followHint(); ++hints) {
        if (hints % 2) player_.followHint(); // before a lid falls shut again
        if (player_.settle() && isInSearch()) search(player_); // it may be the only way out
        if (attempt(line)) return true;
    }
    return false;
}

void Wanderer::repeat(size_t from, size_t line, const std::set<std::string>& butFor, bool looksAround) {
    for (; from < line; ++from)
        if (!butFor.contains(lines_[from].verb) && !attempt(from) && looksAround) inEachCloseup([&] { return attempt(from); });
}

// An item that has opened a close-up is used up: the player looks into those of the room, and goes on there as before.
bool Wanderer::performInACloseup(size_t line) {
    return inEachCloseup([&] {
        if (attempt(line)) return true;
        repeat(progress_.lastInPlainView, line, {"hint", "close", "back", "go"});
        return attempt(line);
    });
}

// Until the deed is done in one, which stays open then.
bool Wanderer::inEachCloseup(const std::function<bool()>& deed) {
    if (!player_.settle() || sight::isInCloseup() || !sight::session()) return false;
    // One of them may lead out of the room.
    for (const std::string& name : std::vector(sight::session()->getCatcherNodesNames())) {
        engine::Node* opener = name.starts_with("cr_cu_") ? sight::find(name) : nullptr;
        if (!opener || !sight::takesTouches(*opener) || !player_.tap(name)) continue;
        if (deed()) return true;
        if (sight::isInCloseup()) player_.closeCloseup();
        player_.settle();
    }
    return false;
}

} // namespace walker
