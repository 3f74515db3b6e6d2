#pragma once

// The particle effects' manager.
class BMagicManager {
public:
    virtual ~BMagicManager() = default;
};
