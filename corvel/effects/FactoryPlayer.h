#pragma once

#include "corvel/effects/BVideoPlayerIntarface.h"

#include <memory>

class FactoryPlayer {
public:
    // "THEORA" is the one type there is; null for others.
    static std::unique_ptr<BVideoPlayerIntarface> CreatePlayer(const std::string& type);
};
