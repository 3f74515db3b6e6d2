#pragma once

#include "Classes/Cutscenes/Transitions/PreloadScenesResConditionChecker.h"
#include "Classes/Cutscenes/Transitions/TransitionLogicBase.h"
#include "Classes/Resources/Packs/DlcLoadViewerListener.h"

class LoadingScreen;

// Fetches the content packs that the new scene can't do without, behind the loading screen, and queues those it will want later.
class LoadDLCTransitionLogic : public TransitionLogicBase, public PreloadScenesResConditionChecker, private DlcLoadViewerListener {
public:
    static engine::RefPtr<LoadDLCTransitionLogic> create(const std::string& sceneID, const std::string& modeID);

    bool isRequiredDLCGroupsReady() const;

    int getExecutionPriotiry() const override { return 100; }
    void runLogic() override;
    bool isLogicFinish() override { return isRequiredDLCGroupsReady() && backgroundGroups_.empty(); }
    void onTransitionFadeOutStart() override { hideLoadingScreen(); }

    bool isEnablePreloadSceneRes() override { return isRequiredDLCGroupsReady(); }

private:
    LoadDLCTransitionLogic();
    ~LoadDLCTransitionLogic() override;

    void onInit() override;
    void showLoadingScreen();
    void hideLoadingScreen();
    void onDLCLoadViewDlcGroupsFinishloading() override;

    std::vector<std::string> requiredGroups_, backgroundGroups_; // those that weren't ready
    engine::WeakPtr<LoadingScreen> loadingScreen_;
};
