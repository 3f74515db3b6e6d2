#pragma once

#include <string>

class CSResourcesPreloaderListener {
public:
    virtual ~CSResourcesPreloaderListener() = default;
    virtual void onResForPagePreloaded(const std::string& page) {}
    virtual void onResForAllCSPagesPreloaded() {}
    // The preloader is going.
    virtual void onCSResourcesPreloaderDestructed() {}
};
