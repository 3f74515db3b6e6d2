#include "tools/walker/Player.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/TeleportsController.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/files/Files.h"
#include "tools/walker/Sight.h"

#include <rapidjson/document.h>

#include <deque>

namespace walker {

namespace {

void readMap(const rapidjson::Value& branch, const std::string& outer, std::map<std::string, std::set<std::string>>& ways) {
    if (!branch.IsObject()) return;
    for (const auto& location : branch.GetObject()) {
        if (!outer.empty()) {
            ways[outer].insert(location.name.GetString());
            ways[location.name.GetString()].insert(outer);
        }
        readMap(location.value, location.name.GetString(), ways);
    }
}

} // namespace

// The player knows the island's map, and every exit seen since.
std::string Player::nextOnTheWay(const std::string& sceneID) {
    if (ways_.empty()) {
        rapidjson::Document map;
        map.Parse(engine::Files::get().readBytes("data/configs/locations_links.json").c_str());
        readMap(map, "", ways_);
    }
    const std::string here = sight::sceneID();
    seen_.insert(here);
    ways_[here].clear();
    for (QVSceneTeleport* exit : sight::session()->getTeleportsController()->getTeleports()) ways_[here].insert(exit->getTeleportSceneID());

    std::string intoTheUnknown;
    std::map<std::string, std::string> firstSteps{{here, ""}};
    for (std::deque<std::string> open{here}; !open.empty() && !firstSteps.contains(sceneID); open.pop_front())
        for (const std::string& next : ways_[open.front()]) {
            const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(next);
            const bool leadsOn = scene && scene->type == ST_LOCATION && PlayerProfile::getInstance().isSceneUnlock(next);
            if (!leadsOn && next != sceneID) continue;
            if (!firstSteps.emplace(next, open.front() == here ? next : firstSteps[open.front()]).second) continue;
            open.push_back(next);
            if (intoTheUnknown.empty() && !seen_.contains(next)) intoTheUnknown = firstSteps[next];
        }
    return isExploring && !firstSteps.contains(sceneID) ? intoTheUnknown : firstSteps[sceneID];
}

bool Player::stepTowards(const std::string& sceneID) {
    if (sight::isInCloseup() && !sight::session()->getTeleportsController()->getTeleportBySceneID(sceneID)) pressBackKey();
    if (sight::session()->getSessionLogic()->getSceneType() != ST_LOCATION) {
        engine::Node* back = reach("btn_back");
        return back && mayTap(back) && tapNode(*back);
    }
    const std::string next = nextOnTheWay(sceneID);
    QVSceneTeleport* exit = sight::session()->getTeleportsController()->getTeleportBySceneID(next);
    if (!exit) return because("no open way leads there");
    if (!exit->isTeleportEnabled()) return because("the way to " + next + " is shut");
    return reach(exit->getName()) && mayTap(exit) && tapNode(*exit);
}

bool Player::go(const std::string& sceneID) {
    int frames = 0;
    aim_ = {};
    return wait("the way to " + sceneID, [&](bool atRest) {
        if (sight::sceneID() == sceneID) return true;
        if (atRest && frames++ % 10 == 0) stepTowards(sceneID);
        return false;
    });
}

} // namespace walker
