#pragma once

// Resources by id.
class BResourceManager {
public:
    virtual ~BResourceManager() = default;
    void init(bool editing) {}
};
