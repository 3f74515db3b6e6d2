#pragma once

#include "Classes/Director/GameDirectorListener.h"
#include "Classes/Director/Scenes/BaseScene.h"
#include "Classes/Director/Scenes/LoadingScreenListener.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Resources/Packs/DlcLoadViewerListener.h"
#include "Classes/Resources/Preloading/PreloadScenesResLogicListener.h"

class LoadingScreen;

// What the player sees before the first room, and whenever the game loads anew. It fetches the content packs that are
// needed, has the data and the progress loaded and the first room's pictures made ready, and then waits for a tap.
class StartLoadingScene : public BaseScene,
                          public DlcLoadViewerListener,
                          public LoadingScreenListener,
                          public PreloadScenesResLogicListener,
                          public GameDirectorListener,
                          public KeyboardHandler {
public:
    enum class Step { NotBegun, BalancePack, RequiredPacks, DataAndProgress, FirstScene, MemoriesPacks, Ready };

    StartLoadingScene();
    static engine::RefPtr<StartLoadingScene> create(const BValue& params) { return engine::make<StartLoadingScene>(params); }

    // The notice that recommends headphones, then the next two.
    void runHeadphonesLogic();
    // Puts the loading screen up.
    void runStartLogic();
    // From the first step, wherever it stood.
    void runLoadingLogic();

    Step getStep() const { return step_; }
    // Null during the notice.
    LoadingScreen* getLoadingScreen() const;

    void onSceneInit(const BValue& params) override;
    void onSceneOpen(const BValue& params) override;
    int getKeyboardHandlerPriority() const override { return KP_TOPMOST; }
    bool handleBackButtonReleaseEvent() override { return true; }

private:
    ~StartLoadingScene() override;

    // Answers how long it lasts; nothing where the game's data doesn't have it.
    std::optional<double> showHeadphonesNotice();
    void loadBalanceDlcGroup();
    void loadPlayerRequireGroups();
    void loadConfigs();
    void loadFirstSceneRes();
    void loadMemoriesGroups();
    void runTapToContinueLogic();
    void fetchGroups(const std::vector<std::string>& groups);
    static std::vector<std::string> getRequiredMemoriesDlcGroups();

    void onDLCLoadViewDlcGroupsFinishloading() override;
    void onAllGameDataLoaded() override;
    void onProgressReloaded() override;
    void onResForFirstScenePreloaded() override;
    void onLoadingScreenAnyTapLogicFinish() override;

    static inline bool sHeadphonesShowed = false;
    Step step_ = Step::NotBegun;
    engine::WeakPtr<LoadingScreen> screen_;
};
