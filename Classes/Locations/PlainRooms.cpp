// Rooms in which nothing happens.

#include "Classes/Director/SceneLogic.h"
#include "Classes/Sessions/LCSessionLogic.h"

const SceneLogic<LCSessionLogic> plainShore{"SHORE", {"DEFAULT"}};
const SceneLogic<LCSessionLogic> plainShoreInTheStorm{"STORMY_SHORE", {"DEFAULT"}};
