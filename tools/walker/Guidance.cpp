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

std::string questsFault() {
    QuestsManager& quests = QuestsManager::getInstance();
    const sQuestsContent shown = quests.getActiveContent();
    quests.loadProgress();
    if (quests.getActiveContent() != shown) return "after a restart the quests panel shows " + quests.getActiveQuestID() + " in place of " + shown.questID;
    return shown.objectives.empty() ? "the quests panel names no task" : "";
}

std::string hintsFault() {
    InterestPointsManager& points = InterestPointsManager::getInstance();
    const std::set<std::string> active = activePoints();
    for (const std::string& id : active)
        if (chapterOf(id) < chapterOf(profile().getCurrentChapterID())) return "hints still lead to " + id;
    points.resetProgress();
    points.loadProgress();
    if (activePoints() != active) return "after a restart hints lead elsewhere";

    const auto* hints = dynamic_cast<const StoryHintsService*>(&points.getHintsService());
    const std::vector<std::string> rooms = openRooms();
    std::string fault;
    for (size_t i = 0; hints && i < rooms.size() && fault.empty(); ++i) {
        profile().saveLastVisitScene(rooms[i]);
        fault = hintsFaultIn(*hints, rooms[i], i == 0);
    }
    profile().saveLastVisitScene(rooms.front());
    return fault;
}

std::string findFault() {
    if (chapterOf(profile().getCurrentChapterID()) == INT_MAX || !StoryLine::getInstance().isPointReached("QUESTS_BTN_UNLOCK")) return {};
    const std::string fault = questsFault();
    return fault.empty() ? hintsFault() : fault;
}

} // namespace

std::string findFaultOfGuidance(Player& player, const Walkthrough::Line& line) {
    static const std::set<std::string> asksForNoDeed = {"expect", "choose", "mind", "forget"};
    if (asksForNoDeed.contains(line.verb) || !line.applies() || !player.settle() || sight::isInCloseup()) return {};
    // Ways open and texts begin a moment after a room has come to rest.
    std::string fault = findFault();
    for (int moments = 0; !fault.empty() && moments < 3; ++moments) {
        player.game().pass(2);
        fault = player.settle() ? findFault() : "";
    }
    return fault;
}

} // namespace walker
