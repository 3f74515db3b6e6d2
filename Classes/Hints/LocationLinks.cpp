/*
 * Turns a tree of nested scene names into neighbour lists and finds ways through them.
 * parseLocationsLinks fills links_ by a recursive walk and has to run before the queries can find
 * anything. The queries read links_ by way of getNeighborScenes, and the search goes depth first,
 * so it answers the first way it meets.
 */
#include "Classes/Hints/LocationLinks.h"

#include "Classes/Data/JsonFields.h"

namespace {

// A holding B, which holds C, gives A: B, then B: A, C, and C: B. The reference to the own list is
// held while the recursion adds further names, so ById has to keep its elements in place on
// insertion.
void parseLocationLinks(const std::string& name, const std::string& parent, const rapidjson::Value& nested, ById<std::vector<std::string>>& links) {
    if (!nested.IsObject()) return;
    std::vector<std::string>& own = links[name];
    if (!parent.empty()) own.push_back(parent);
    for (const auto& member : nested.GetObject()) {
        parseLocationLinks(nameOf(member), name, member.value, links);
        own.push_back(nameOf(member));
    }
}

} // namespace

void LocationLinks::parseLocationsLinks(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    if (!file.IsObject()) return;
    links_.clear();
    for (const auto& member : file.GetObject()) parseLocationLinks(nameOf(member), "", member.value, links_);
}

std::vector<std::string> LocationLinks::getNeighborScenes(const std::string& sceneID) const {
    const auto* neighbours = findById(links_, sceneID);
    return neighbours ? *neighbours : std::vector<std::string>();
}

void LocationLinks::getPathBetweenLocs(const std::string& from, const std::string& skipped, const std::string& to, std::vector<std::string>& path) const {
    // Both count as visited beforehand, so a target equal to either of them leaves the path as it
    // was.
    std::set<std::string> visited{from, skipped};
    search(from, to, visited, path);
}

std::vector<std::string> LocationLinks::getPath(const std::string& from, const std::string& to) const {
    std::vector<std::string> path;
    getPathBetweenLocs(from, "", to, path);
    return path;
}

bool LocationLinks::search(const std::string& from, const std::string& to, std::set<std::string>& visited, std::vector<std::string>& path) const {
    for (const std::string& next : getNeighborScenes(from)) {
        if (!visited.insert(next).second || (next != to && !search(next, to, visited, path))) continue;
        // Steps go in as the recursion unwinds, the target first, hence the insertion at the
        // front.
        path.insert(path.begin(), next);
        return true;
    }
    return false;
}
