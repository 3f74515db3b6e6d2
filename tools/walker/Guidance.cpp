#include "tools/walker/Guidance.h"

#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Hints/LocationsNavigator.h"
#include "Classes/Hints/StoryHintsService.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Story/StoryLine.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

#include <algorithm>
#include <climits>
#include <cstdio>
#include <set>

namespace walker {

namespace {

PlayerProfile& profile() { return PlayerProfile::getInstance(); }

// Where the player can walk to, from where he is.
std::vector<std::string> openRooms() {
    std::vector<std::string> rooms = {profile().loadLastVisitScene()};
    for (size_t i = 0; i < rooms.size(); ++i)
        for (const std::string& next : LocationsNavigator::getInstance().getNeighborScenes(rooms[i]))
            if (profile().isSceneUnlock(next) && !std::ranges::count(rooms, next)) rooms.push_back(next);
    return rooms;
}

bool hasStepLeft(const sInterestPoint& point) {
    return std::ranges::any_of(point.hints, [&](const sHintInfo& step) { return !profile().getHintCompleteProgress(point.id, step.id); });
}

// Of "CH05_BEDSIDE" and "CH5"; what belongs to none comes last.
int chapterOf(const std::string& id) {
    if (id == "CH16_GO_TO_ABANDONED") return 17; // its script calls it so
    int number = 0;
    return std::sscanf(id.c_str(), "CH%d", &number) == 1 ? number : INT_MAX;
}

std::set<std::string> activePoints() {
    std::set<std::string> ids;
    for (const sInterestPoint& point : InterestPointsManager::getInstance().getActiveInterestPoints()) ids.insert(point.id);
    return ids;
}

bool isShut(const std::string& room) {
    return std::ranges::none_of(sight::session()->getTeleportsController()->getTeleports(),
                                [&](QVSceneTeleport* exit) { return exit->getTeleportSceneID() == room && exit->isTeleportEnabled(); });
}

// The story's hints, asked for in that room. Doors further on may open as the player comes there.
std::string hintsFaultIn(const StoryHintsService& hints, const std::string& room, bool isPlayerThere) {
    const std::string id = hints.getNearestInterestPointID();
    const sInterestPoint* point = InterestPointsManager::getInstance().findInterestPointInfo(id);
    if (!point) return "no hint leads on from " + room;
    if (!hasStepLeft(*point)) return "a hint in " + room + " has nothing to show, for " + id + " is done";
    const std::vector<std::string> way = hints.getPath(room, point->sceneID);
    if (isPlayerThere && !way.empty() && isShut(way.front())) return "a hint to " + id + " leads from " + room + " to the shut way to " + way.front();
    return {};
}

std::string list(const std::set<std::string>& ids) {
    std::string all;
    for (const std::string& id : ids) all += " " + id;
    return all.empty() ? " nothing" : all;
}

// Rereads quests and hints as a restart does, so that they can be compared only once.
std::string whatRestartsChange() {
    QuestsManager& quests = QuestsManager::getInstance();
    const sQuestsContent shown = quests.getActiveContent();
    quests.loadProgress();
    if (quests.getActiveContent() != shown) return "after a restart the quests panel shows " + quests.getActiveQuestID() + " in place of " + shown.questID;

    InterestPointsManager& points = InterestPointsManager::getInstance();
    const std::set<std::string> active = activePoints();
    points.resetProgress();
    points.loadProgress();
    return activePoints() == active ? "" : "after a restart hints lead to" + list(activePoints()) + " in place of" + list(active);
}

std::string hintsFault() {
    for (const std::string& id : activePoints())
        if (chapterOf(id) < chapterOf(profile().getCurrentChapterID())) return "hints still lead to " + id;

    const auto* hints = dynamic_cast<const StoryHintsService*>(&InterestPointsManager::getInstance().getHintsService());
    const std::vector<std::string> rooms = openRooms();
    std::string fault;
    for (size_t i = 0; hints && i < rooms.size() && fault.empty(); ++i) {
        profile().saveLastVisitScene(rooms[i]);
        fault = hintsFaultIn(*hints, rooms[i], i == 0);
    }
    profile().saveLastVisitScene(rooms.front());
    return fault;
}

std::string findFault() { return QuestsManager::getInstance().getActiveContent().objectives.empty() ? "the quests panel names no task" : hintsFault(); }

// In a chapter, once there are quests.
bool isLed() { return chapterOf(profile().getCurrentChapterID()) != INT_MAX && StoryLine::getInstance().isPointReached("QUESTS_BTN_UNLOCK"); }

} // namespace

std::string findFaultOfGuidance(Player& player, const Walkthrough::Line& line) {
    static const std::set<std::string> asksForNoDeed = {"expect", "choose", "mind", "forget"};
    if (asksForNoDeed.contains(line.verb) || !line.applies() || !player.settle() || sight::isInCloseup() || !isLed()) return {};
    if (std::string change = whatRestartsChange(); !change.empty()) return change;
    // Ways open and texts begin a moment after a room has come to rest.
    std::string fault = findFault();
    for (int moments = 0; !fault.empty() && moments < 3; ++moments) {
        player.game().pass(2);
        fault = player.settle() && isLed() ? findFault() : "";
    }
    return fault;
}

} // namespace walker
