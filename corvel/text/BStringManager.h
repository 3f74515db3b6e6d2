#pragma once

// Texts by language and key.
class BStringManager {
public:
    virtual ~BStringManager() = default;
    void init(bool createCache) {}
};
