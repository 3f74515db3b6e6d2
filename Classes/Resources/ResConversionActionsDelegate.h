#pragma once

#include "Classes/Resources/ResConversionActionsDelegateListener.h"
#include "engine/core/ListenerList.h"

// Whoever opens a scene, a close-up or a cutscene announces each phase here, and all listeners hear of it.
class ResConversionActionsDelegate {
public:
    using Listener = ResConversionActionsDelegateListener;

    void addResConversionActionsDelegateListener(Listener* listener) { listeners_.add(listener); }
    void delResConversionActionsDelegateListener(Listener* listener) { listeners_.remove(listener); }

    void onNewSceneStartOpening(const std::string& sceneID, const std::string& modeID) { tell(&Listener::onNewSceneStartOpening, sceneID, modeID); }
    void onTransitionFadeInFinish() { tell(&Listener::onTransitionFadeInFinish); }
    void onEnableLoadNewSceneResources() { tell(&Listener::onEnableLoadNewSceneResources); }
    void onBeforeCreateSceneLogic() { tell(&Listener::onBeforeCreateSceneLogic); }
    void onBeforeCreateOpeningSession();
    void onAfterOpeningSessionCreated() { tell(&Listener::onAfterOpeningSessionCreated); }
    void onStartFadeOut() { tell(&Listener::onStartFadeOut); }
    void onFinishFadeOut() { tell(&Listener::onFinishFadeOut); }

    void onBeforeCreateCU(const std::string& closeup) { tell(&Listener::onBeforeCreateCU, closeup); }
    void onAfterCreateCU(const std::string& closeup) { tell(&Listener::onAfterCreateCU, closeup); }

    void onBeforeOpenCS(const std::string& cutsceneID) { tell(&Listener::onBeforeOpenCS, cutsceneID); }
    void onCSRunFirstFrame(const std::string& cutsceneID) { tell(&Listener::onCSRunFirstFrame, cutsceneID); }
    void onAfterCloseCS() { tell(&Listener::onAfterCloseCS); }

    void onCurrentSceneForciblyClosed() { tell(&Listener::onCurrentSceneForciblyClosed); }
    void onGameSceneDestructed() { tell(&Listener::onGameSceneDestructed); }
    void onReceiveMemoryWarning() { tell(&Listener::onReceiveMemoryWarning); }

private:
    template <class Phase, class... Arguments> void tell(Phase phase, const Arguments&... arguments) {
        listeners_.each([&](Listener& listener) { (listener.*phase)(arguments...); });
    }

    engine::ListenerList<Listener> listeners_;
};
