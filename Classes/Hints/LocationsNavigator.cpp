#include "Classes/Hints/LocationsNavigator.h"

LocationsNavigator& LocationsNavigator::getInstance() {
    static LocationsNavigator navigator;
    return navigator;
}

void LocationsNavigator::parseLocationsLinks(const std::string&) {}

std::vector<std::string> LocationsNavigator::getNeighborScenes(const std::string&) const { return {}; }

void LocationsNavigator::getPathBetweenLocs(const std::string&, const std::string&, const std::string&, std::vector<std::string>&) const {}
