#pragma once

#include "Classes/Hints/LocationLinks.h"

// The island's links, for whoever guesses where the player goes next.
class LocationsNavigator : public LocationLinks {
public:
    static LocationsNavigator& getInstance();

private:
    LocationsNavigator() = default;
};
