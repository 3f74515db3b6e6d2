#pragma once

#include "Classes/Data/ById.h"

#include <set>
#include <string>
#include <vector>

// Which locations lie next to each other. The file nests each in the one that it is reached from.
class LocationLinks {
public:
    void parseLocationsLinks(const std::string& path);

    // The one that it is nested in comes first.
    std::vector<std::string> getNeighborScenes(const std::string& sceneID) const;
    // From the first step to the target, never by way of the skipped scene; empty where there is no way.
    void getPathBetweenLocs(const std::string& from, const std::string& skipped, const std::string& to, std::vector<std::string>& path) const;
    std::vector<std::string> getPath(const std::string& from, const std::string& to) const;

private:
    bool search(const std::string& from, const std::string& to, std::set<std::string>& visited, std::vector<std::string>& path) const;

    ById<std::vector<std::string>> links_;
};
