#pragma once

#include <string>
#include <vector>

// Knows which locations lie next to each other.
class LocationsNavigator {
public:
    static LocationsNavigator& getInstance();

    void parseLocationsLinks(const std::string& path);
    std::vector<std::string> getNeighborScenes(const std::string& sceneID) const;
    // From the first step to the target, never by way of the skipped scene; empty where there is no way.
    void getPathBetweenLocs(const std::string& from, const std::string& skipped, const std::string& to, std::vector<std::string>& path) const;

private:
    LocationsNavigator() = default;
};
