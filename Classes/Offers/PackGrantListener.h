#pragma once

#include <string>

// Leaves the grant when it is destroyed.
class PackGrantListener {
public:
    virtual ~PackGrantListener();
    virtual void onPackCreditStarted(const std::string& packID) {}
    // The special offers have heard of it by now, and its contents are in the air.
    virtual void onPackCredited(const std::string& packID) {}
};
