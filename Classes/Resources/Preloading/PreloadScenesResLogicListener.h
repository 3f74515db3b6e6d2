/*
 * Empty default bodies let a listener override just the notices it needs.
 */
#pragma once

#include <string>

class PreloadScenesResLogicListener {
public:
    virtual ~PreloadScenesResLogicListener() = default;
    virtual void onOpeningSceneResPreloadFinish(const std::string& sceneID) {}
    virtual void onResForFirstScenePreloaded() {}
};
