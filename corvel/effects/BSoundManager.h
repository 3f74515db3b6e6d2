#pragma once

// The sound layer.
class BSoundManager {
public:
    virtual ~BSoundManager() = default;
};
