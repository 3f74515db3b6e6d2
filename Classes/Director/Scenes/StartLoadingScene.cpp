#include "Classes/Director/Scenes/StartLoadingScene.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Director/FirebaseConfigHelper.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/LoadingScreen.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Gui/Windows/UseEarphonesWindow.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Resources/Preloading/PreloadScenesResLogic.h"
#include "Classes/Resources/ResourcesManageToolset.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Server/ServerCommunicator.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/social/BGameService.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

#include <climits>

namespace {

constexpr const char* noticeName = "headphones";

BProfileManager& deviceSettings() { return *BGameManager::getInstance()->getProfileManager(); }
PreloadScenesResLogic* preloader() { return ResourcesManageToolset::getInstance().getPreloadScenesResLogic(); }

} // namespace

StartLoadingScene::StartLoadingScene() { GameDirector::getInstance().addListener(this); }

StartLoadingScene::~StartLoadingScene() {
    if (preloader()) preloader()->delPreloadScenesResLogicListener(this);
}

LoadingScreen* StartLoadingScene::getLoadingScreen() const { return screen_.get(); }

void StartLoadingScene::onSceneInit(const BValue& params) {
    BaseScene::onSceneInit(params);
    if (!std::exchange(sHeadphonesShowed, true) && deviceSettings().getBool("SHOW_EARPHONES_B", false)) runHeadphonesLogic();
    else runStartLogic();
}

void StartLoadingScene::onSceneOpen(const BValue&) { GameDirector::requestPushNotificationPermissions(); }

// --- What is seen

void StartLoadingScene::runHeadphonesLogic() {
    const std::optional<double> seconds = showHeadphonesNotice();
    if (!seconds) return runStartLogic();
    // The player's data may have come during the notice.
    const auto catchUp = [this] {
        if (step_ == Step::NotBegun && GameDirector::getInstance().getState() == GameDirector::State::PlayerLoaded) runLoadingLogic();
    };
    runAction(engine::sequence(engine::delay(*seconds), engine::call([this] { runStartLogic(); }), engine::call(catchUp)));
}

std::optional<double> StartLoadingScene::showHeadphonesNotice() {
    const std::string id = "WND_USE_EARPHONES";
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    DataManager::getInstance().loadSingleWindowInfo("data/windows/wnd_use_earphones.json");
    ViewsLoader::getInstance().loadCustomView(id);
    const sWindowInfo* info = DataManager::getInstance().getWindowInfo(id);
    sBGDViewInfo* view = views.getViewInfo(id);
    const auto notice = info && view ? GuiClasses::construct<UseEarphonesWindow>(*info) : nullptr;
    if (!notice) return std::nullopt;

    views.getFactory()->setupNodeInstanceFromInfo(notice.get(), view->nodeInfo, GuiManager::getUISkinAdaptive());
    notice->setVisible(true);
    notice->setCascadeOpacity(true);
    notice->setName(noticeName);
    addCentred(notice, INT_MAX);
    const auto* track = dynamic_cast<engine::FiniteTimeAction*>(views.playActionTrack(notice->getChildByName("background"), "action"));
    if (!track || track->getDuration() >= engine::FiniteTimeAction::endless) return std::nullopt;
    return track->getDuration();
}

void StartLoadingScene::runStartLogic() {
    if (Node* notice = getChildByName(noticeName)) notice->removeFromParent();
    KeyboardManager::getInstance().addHandlerToChain(this);
    if (screen_) return;
    const auto screen = engine::refCast<LoadingScreen>(ViewsLoader::getInstance().createGUIView("LOADING_SCREEN"));
    if (!screen) return;
    screen->getDLCLoadViewer().addDlcLoadViewerListener(this);
    screen->setLoadingScreenListener(this);
    addCentred(screen, 50);
    screen_ = screen;
}

// --- The steps

void StartLoadingScene::runLoadingLogic() {
    // Packs need the loading screen, and that can't be built while views are being loaded.
    if (getChildByName(noticeName)) return;
    if (screen_) screen_->stopTapToContinueLogic();
    FirebaseConfigHelper::getInstance().init();
    loadBalanceDlcGroup();
}

void StartLoadingScene::loadBalanceDlcGroup() {
    const std::string balance = "BALANCE";
    DlcGroupsManager& packs = DlcGroupsManager::getInstance();
    packs.init();
    if (screen_) screen_->setSpinerVisible(true);
    step_ = Step::BalancePack;
    if (packs.isDLCGroupReady(balance)) return loadPlayerRequireGroups();
    packs.saveDLCGroupAsRequired(balance);
    fetchGroups({balance});
}

void StartLoadingScene::loadPlayerRequireGroups() {
    step_ = Step::RequiredPacks;
    const std::vector<std::string> missing = DlcGroupsManager::getInstance().loadAndProcessPlayerRequiredGroups();
    if (missing.empty()) loadConfigs();
    else fetchGroups(missing);
}

void StartLoadingScene::fetchGroups(const std::vector<std::string>& groups) {
    if (screen_) screen_->getDLCLoadViewer().runWithDLCGroups(groups);
}

void StartLoadingScene::onDLCLoadViewDlcGroupsFinishloading() {
    if (step_ == Step::BalancePack) loadPlayerRequireGroups();
    else if (step_ == Step::RequiredPacks) loadConfigs();
    else if (step_ == Step::MemoriesPacks) runTapToContinueLogic();
}

void StartLoadingScene::loadConfigs() {
    GameDirector& director = GameDirector::getInstance();
    director.onAfterGainFocus();
    step_ = Step::DataAndProgress;
    if (screen_) screen_->setSpinerVisible(true);
    if (director.isGameDataLoaded()) {
        director.reloadProgressAsync();
    } else {
        director.loadGameDataAsync();
        SeasonOffersManager::getInstance().checkSeasonOfferSystemEnabled();
    }
    director.getServerCommunicator()->initSablewrightID();
    director.getServerCommunicator()->queryGetPlayerProfileVXN();
    DlcGroupsManager::getInstance().restoreBackgroundDLCDownloadAndProcessing(true);
}

// In any other step these two belong to a run that a later one has overtaken.
void StartLoadingScene::onAllGameDataLoaded() {
    if (step_ == Step::DataAndProgress) GameDirector::getInstance().reloadProgressAsync();
}

void StartLoadingScene::onProgressReloaded() {
    if (step_ == Step::DataAndProgress) loadFirstSceneRes();
}

void StartLoadingScene::loadFirstSceneRes() {
    GameDirector::getInstance().startProcessPoints();
    PreloadScenesResLogic* logic = preloader();
    if (logic) logic->preloadResForFirstScene();
    SOffersManager::getInstance().restoreOffersState();
    SOffersManager::getInstance().preloadCurrentOfferRes();
    if (!logic || logic->isOpeningSceneResPreload()) return loadMemoriesGroups();
    step_ = Step::FirstScene;
    logic->addPreloadScenesResLogicListener(this);
}

void StartLoadingScene::onResForFirstScenePreloaded() {
    if (step_ == Step::FirstScene) loadMemoriesGroups();
}

void StartLoadingScene::loadMemoriesGroups() {
    const std::vector<std::string> missing = getRequiredMemoriesDlcGroups();
    if (!screen_ || missing.empty()) return runTapToContinueLogic();
    step_ = Step::MemoriesPacks;
    fetchGroups(missing);
}

std::vector<std::string> StartLoadingScene::getRequiredMemoriesDlcGroups() {
    const MemoriesManager& memories = MemoriesManager::getInstance();
    std::vector<std::string> groups;
    for (const auto& [id, memory] : memories.getMemoriesInfoMap())
        if (memories.isMemoryActive(id) && !DlcGroupsManager::getInstance().isDLCGroupReady(memory.dlcPackId)) groups.push_back(memory.dlcPackId);
    return groups;
}

void StartLoadingScene::runTapToContinueLogic() {
    step_ = Step::Ready;
    deviceSettings().setString("HO_seed", "");
    if (!screen_) return;
    screen_->runTapToContinueLogic();
    screen_->setSpinerVisible(false);
}

void StartLoadingScene::onLoadingScreenAnyTapLogicFinish() {
    if (step_ != Step::Ready) return;
    if (!deviceSettings().getBool("push_new", false)) {
        BGameService::getInstance().requestNotificationPermission(false);
        InventorySystem::getInstance().setEnergyNotificationShown();
    }
    GameDirector::getInstance().openLastVisitedStoryScene();
}
