#include "Classes/Gui/GuiManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Phone/PhoneGui.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/TexturesReserver.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneCurtain.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

namespace {

const std::string mapWindow = "WND_MEMORIES_MAP";

struct TimedStep {
    double time; // from the start
    std::function<void()> run;
};

// The curtain falls at once. One that is held stays until what comes next lets it go.
void runBehindCurtain(MainSessionGui* hud, const sSceneCutainShowInfo& curtain, bool held, const std::vector<TimedStep>& steps) {
    if (!hud) return;
    hud->runSceneCurtain(curtain);
    if (auto* fallen = hud->getElement<SceneCurtain>(MGE_SCENE_CURTAIN); fallen && held) fallen->setFadeOutDelayed();

    engine::Sequence::Actions actions;
    double time = 0;
    for (const TimedStep& step : steps) {
        actions.push_back(engine::delay(step.time - std::exchange(time, step.time)));
        actions.push_back(engine::call(step.run));
    }
    hud->runAction(engine::Sequence::create(actions));
}

} // namespace

void GuiManager::putPhoneAway() {
    if (auto* phone = dynamic_cast<PhoneGui*>(getGuiLayerByID("UI_PHONE"))) phone->hidePhoneGui();
}

void GuiManager::openMemoriesMap() {
    putPhoneAway();
    runBehindCurtain(mainGui_, {"OPEN_MEM_MAP", 0.3f, 0, 0.3f}, true, {
        {0.4, [] { GameDirector::getInstance().closeCurrentScene(); }},
        {0.5, [this] {
            preloadMemoryViews(ViewsLoader::getInstance().getMemoriesViews());
            addCloseWndAction("WND_MEMORIES_MENU");
            addCloseWndAction("WND_PAUSE");
            addOpenWndAction(mapWindow);
        }},
    });
}

void GuiManager::closeMemoriesMap() {
    runBehindCurtain(mainGui_, {"OPEN_MEM_MENU", 0.3f, 1.5f, 0.3f}, false, {
        {0.3, [this] { addCloseWndAction(mapWindow); }},
        {0.4, [this] { unloadMemoryViews(ViewsLoader::getInstance().getMemoriesViews()); }},
        {0.5, TexturesReserver::removeUnusedTextures},
        {0.6, [] { GameDirector::getInstance().openGameScene(PlayerProfile::getInstance().loadLastVisitScene(), "", true); }},
    });
}

void GuiManager::runMemMapToHOTransition(const std::string& modeID) {
    runBehindCurtain(mainGui_, {"OPEN_HO_MEMORIES", 0.7f, DataManager::getInstance().getGameMainInfo().sceneAppearanceTime, 0.7f}, true, {
        {0.7, [this] {
            for (const char* id : {"WND_MEMORIES_MAP", "MEM_HO_POPUP_SLOT_MACHINE", "WND_PAUSE"}) addCloseWndAction(id);
        }},
        {1.7, [this] {
            unregisterWindowAndCleanup(mapWindow);
            TexturesReserver::removeUnusedTextures();
        }},
        {1.8, [this, modeID] {
            MemoriesManager::getInstance().setUseDebugHOtemplates(false);
            mainGui_->closeReceivedItemWindow();
            preloadMemoryViews(ViewsLoader::getInstance().getMemoriesHOViews());
            GameDirector::getInstance().openGameScene("HO_MEMORIES", modeID, false);
        }},
    });
}

void GuiManager::runHOToMemMapTransition() {
    runBehindCurtain(mainGui_, {"OPEN_MEM_MAP", 0.7f, 1.5f, 0.7f}, false, {
        {0.7, [this] {
            unloadMemoryViews(ViewsLoader::getInstance().getMemoriesHOViews());
            GameDirector::getInstance().closeCurrentScene();
        }},
        {0.8, [this] {
            dropWindow(mapWindow);
            createViewWindow(mapWindow);
            addOpenWndAction(mapWindow);
            PlayerProfile& profile = PlayerProfile::getInstance();
            profile.setCurrentLocationID(profile.loadLastVisitScene());
        }},
    });
}

void GuiManager::preloadMemoryViews(const WindowIDs& viewIDs) {
    for (const std::string& id : viewIDs) {
        dropWindow(id);
        ViewsLoader::getInstance().preloadViewExternal(id);
        createViewWindow(id);
    }
}

void GuiManager::unloadMemoryViews(const WindowIDs& viewIDs) {
    for (const std::string& id : viewIDs) {
        ViewsLoader::getInstance().unloadViewExternal(id);
        dropWindow(id);
    }
}
