#pragma once

#include "Classes/Cutscenes/CSPlayerListener.h"
#include "Classes/Cutscenes/CSResourcesPreloader.h"
#include "Classes/Cutscenes/Transitions/PlayCSTransitionLogicListener.h"
#include "Classes/Cutscenes/Transitions/PreloadScenesResConditionChecker.h"
#include "Classes/Cutscenes/Transitions/TransitionLogicBase.h"

class CSPlayer;

// Plays the cutscene that the story has put on the way into a location, if there is one.
class PlayCSTransitionLogic : public TransitionLogicBase,
                              public PreloadScenesResConditionChecker,
                              private CSPlayerListener,
                              private CSResourcesPreloader,
                              private CSResourcesPreloaderListener {
public:
    static engine::RefPtr<PlayCSTransitionLogic> create(const std::string& sceneID, const std::string& modeID);

    void setPlayCSTransitionLogicListener(PlayCSTransitionLogicListener* listener) { listener_ = listener; }
    std::string getCSForPlay() const;
    // Null unless it is playing.
    CSPlayer* getCSPlayer() const;

    int getExecutionPriotiry() const override { return 10; }
    void onTransitionFadeInStart() override;
    void onTransitionFadeInFinish() override;
    void runLogic() override;
    bool isLogicFinish() override { return state_ == State::Over; }
    void onBeforeDeletingLogic() override;

    bool isEnablePreloadSceneRes() override { return isAllPagesResLoaded(); }

private:
    enum class State { Waiting, Playing, Over };

    PlayCSTransitionLogic();
    ~PlayCSTransitionLogic() override;

    void onInit() override;
    bool play();
    void endCutscene();
    void onCSStartShowFirstPage(const std::string& cutsceneID) override;
    void onCSFinishShowLastPage(const std::string& cutsceneID) override;
    void onCSEnded(const std::string& cutsceneID) override;
    void onResForAllCSPagesPreloaded() override { onPreloadScenesResConditionComplete(); }

    std::string cutsceneID_;
    State state_ = State::Over;
    engine::WeakPtr<CSPlayer> player_;
    PlayCSTransitionLogicListener* listener_ = nullptr;
};
