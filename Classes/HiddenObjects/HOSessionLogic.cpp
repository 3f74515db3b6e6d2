#include "Classes/HiddenObjects/HOSessionLogic.h"

HOSessionLogic::~HOSessionLogic() = default;
