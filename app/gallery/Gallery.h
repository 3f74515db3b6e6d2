#pragma once

#include "engine/host/Application.h"

// Shows what the engine can do, one stage after the other.
class GalleryApplication : public engine::Application {
public:
    bool onLaunched() override;
};
