#include "Classes/Cutscenes/Transitions/LoadDLCTransitionLogic.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Director/Scenes/LoadingScreen.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "engine/core/Log.h"

#include <algorithm>

LoadDLCTransitionLogic::LoadDLCTransitionLogic() = default;

LoadDLCTransitionLogic::~LoadDLCTransitionLogic() {
    if (loadingScreen_) loadingScreen_->getDLCLoadViewer().delDlcLoadViewerListener(this);
}

engine::RefPtr<LoadDLCTransitionLogic> LoadDLCTransitionLogic::create(const std::string& sceneID, const std::string& modeID) {
    const auto logic = engine::RefPtr<LoadDLCTransitionLogic>::adopt(new LoadDLCTransitionLogic);
    logic->initWithTransitingSceneIDAndSceneMode(sceneID, modeID);
    return logic;
}

void LoadDLCTransitionLogic::onInit() {
    DlcGroupsManager& packs = DlcGroupsManager::getInstance();
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(getTransitingSceneID());
    if (const sSceneModeInfo* mode = scene ? findById(scene->modes, getTransitingSceneMode()) : nullptr) {
        for (const std::string& group : mode->backgroundGroups)
            if (!packs.isDLCGroupReady(group)) backgroundGroups_.push_back(group);
        for (const std::string& group : mode->requiredGroups) {
            if (!packs.isDLCGroupReady(group)) requiredGroups_.push_back(group);
            else if (!packs.isDLCGroupRequired(group)) packs.saveDLCGroupAsRequired(group);
        }
    }
    if (backgroundGroups_.empty()) packs.restoreBackgroundDLCDownloadAndProcessing(false);
}

bool LoadDLCTransitionLogic::isRequiredDLCGroupsReady() const {
    return std::ranges::all_of(requiredGroups_, [](const std::string& group) { return DlcGroupsManager::getInstance().isDLCGroupReady(group); });
}

void LoadDLCTransitionLogic::runLogic() {
    const bool ready = isRequiredDLCGroupsReady();
    if (!ready && !loadingScreen_) showLoadingScreen();
    if (backgroundGroups_.empty()) return;
    for (const std::string& group : std::exchange(backgroundGroups_, {})) DlcGroupsManager::getInstance().pushDLCGroupForBackgroundDownload(group);
    if (ready) DlcGroupsManager::getInstance().restoreBackgroundDLCDownloadAndProcessing(false);
}

void LoadDLCTransitionLogic::showLoadingScreen() {
    const auto screen = engine::refCast<LoadingScreen>(ViewsLoader::getInstance().createGUIView("LOADING_SCREEN"));
    if (!screen) {
        engine::logError("[LoadDLCTransitionLogic] there is no loading screen: \"%s\" opens without its content", getTransitingSceneID().c_str());
        return requiredGroups_.clear();
    }
    loadingScreen_ = screen;
    screen->setAnchorPoint({0.5f, 0.5f});
    screen->setPosition(getContentSize().toVec() / 2);
    addChild(screen);
    screen->getDLCLoadViewer().addDlcLoadViewerListener(this);
    screen->getDLCLoadViewer().runWithDLCGroups(requiredGroups_);
}

void LoadDLCTransitionLogic::hideLoadingScreen() {
    LoadingScreen* screen = std::exchange(loadingScreen_, nullptr).get();
    if (!screen) return;
    screen->getDLCLoadViewer().delDlcLoadViewerListener(this);
    screen->hideScreen();
}

void LoadDLCTransitionLogic::onDLCLoadViewDlcGroupsFinishloading() {
    hideLoadingScreen();
    DlcGroupsManager::getInstance().restoreBackgroundDLCDownloadAndProcessing(false);
    onPreloadScenesResConditionComplete();
    onTransitionLogicFinished();
}
