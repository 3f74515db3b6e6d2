/*
 * Builds the one shared navigator on the first call; its links start empty.
 */
#include "Classes/Hints/LocationsNavigator.h"

LocationsNavigator& LocationsNavigator::getInstance() {
    static LocationsNavigator navigator;
    return navigator;
}
