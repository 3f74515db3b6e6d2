#include "Classes/Achievements/Collectibles/CollectibleObject.h"

void CollectibleObject::init() {}

void CollectibleObject::setGatherable(bool gatherable) { gatherable_ = gatherable; }

void CollectibleObject::setTouchEnabled(bool) {}
