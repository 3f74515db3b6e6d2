#pragma once

#include "Classes/Resources/Preloading/PreloadScenesResLogicListener.h"
#include "engine/core/ListenerList.h"

// Has the pictures of the scenes that the player is likely to open next in memory, and tells when a scene's are there.
class PreloadScenesResLogic {
public:
    virtual ~PreloadScenesResLogic() = default;

    // Whether a scene may open. Only the first one of a run is waited for.
    virtual bool isOpeningSceneResPreload() { return true; }
    virtual void preloadResForFirstScene() {}
    virtual bool isResForFirstScenePreloaded() { return true; }

    void addPreloadScenesResLogicListener(PreloadScenesResLogicListener* listener) { listeners_.add(listener); }
    void delPreloadScenesResLogicListener(PreloadScenesResLogicListener* listener) { listeners_.remove(listener); }

protected:
    // By value: a listener may go on to open another scene.
    void onOpeningSceneResPreloadFinish(std::string sceneID) {
        listeners_.each([&](auto& listener) { listener.onOpeningSceneResPreloadFinish(sceneID); });
    }
    void onResForFirstSceneProloaded() {
        listeners_.each([](auto& listener) { listener.onResForFirstScenePreloaded(); });
    }

private:
    engine::ListenerList<PreloadScenesResLogicListener> listeners_;
};
