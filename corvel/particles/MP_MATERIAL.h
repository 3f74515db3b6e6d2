#pragma once

#include "engine/particles/ParticleKit.h"

// How particles look, and the program that draws them so.
struct MP_MATERIAL {
    engine::MagicMaterial description;
    int technique;
};
