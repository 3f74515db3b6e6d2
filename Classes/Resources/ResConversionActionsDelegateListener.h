#pragma once

#include <string>

// Hears the phases in which scenes, close-ups and cutscenes open: the moments to load and to release their pictures.
class ResConversionActionsDelegateListener {
public:
    // --- A scene, in this order. Loading may be allowed at any time before the logic is made, and more than once.
    virtual void onNewSceneStartOpening(const std::string& sceneID, const std::string& modeID) {}
    virtual void onTransitionFadeInFinish() {}
    virtual void onEnableLoadNewSceneResources() {}
    virtual void onBeforeCreateSceneLogic() {}
    virtual void onBeforeCreateOpeningSession() {}
    virtual void onAfterOpeningSessionCreated() {}
    virtual void onStartFadeOut() {}
    virtual void onFinishFadeOut() {}

    virtual void onBeforeCreateCU(const std::string& closeup) {}
    virtual void onAfterCreateCU(const std::string& closeup) {}

    virtual void onBeforeOpenCS(const std::string& cutsceneID) {}
    virtual void onCSRunFirstFrame(const std::string& cutsceneID) {}
    virtual void onAfterCloseCS() {}

    virtual void onCurrentSceneForciblyClosed() {}
    virtual void onGameSceneDestructed() {}
    virtual void onReceiveMemoryWarning() {}

protected:
    ~ResConversionActionsDelegateListener() = default;
};
