// What nearly every file of the framework includes.
#include "engine/precompiled.h"
#include "engine/scene/Node.h"
