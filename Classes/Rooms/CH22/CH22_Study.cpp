#include "Classes/Locations/LC_Study.h"
#include "Classes/Rooms/Room.h"

// Chapter 21 ends by walking in here.
const SceneLogic<LC_Study> ch22Study{"STUDY", {"CH22"}};
