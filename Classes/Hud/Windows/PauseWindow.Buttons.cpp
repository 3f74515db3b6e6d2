// What the buttons of the pause menu do.
#include "Classes/Hud/Windows/PauseWindow.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/SceneTools/SceneCurtain.h"
#include "Classes/Settings/SettingsWindow.h"
#include "Classes/Tutorials/TutorialGuiManagerProxy.h"
#include "engine/ui/Widget.h"

namespace {

const std::string returnCurtain = "RETURN_TO_STORY";

// The button that a caption stands for; empty for all else.
std::string captionedButton(const std::string& name) {
    constexpr std::string_view suffix = "_lbl";
    return name.ends_with(suffix) ? name.substr(0, name.size() - suffix.size()) : "";
}

bool isBanner(const std::string& name) { return name == "cross_promotion" || name == "cross_promotion_energy"; }

std::string timeUpPopup() { return InventorySystem::getInstance().getTimeBoosters() > 0 ? "MEM_HO_POPUP_TIME_UP_BOOSTER" : "MEM_HO_POPUP_TIME_UP_GO_SHOP"; }

} // namespace

void PauseWindow::onWidgetClickDown(engine::Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    const std::string &name = widget->getName(), captioned = captionedButton(name);
    const bool isCaption = (captioned == "btn_exit" || findTabOpenedBy(captioned)) && isLabelsLayerVisible();
    if (name == "btn_exit" || isBanner(name) || isCaption) playSpecSound(SSG_GUI, "GUI_TAP");
}

void PauseWindow::onWidgetClickUp(engine::Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    const std::string name = widget->getName(), captioned = captionedButton(name);
    if (captioned.empty()) onButtonClicked(name);
    else if (captioned == "btn_exit" && isLabelsLayerVisible()) returnToStory();
    else if (findTabOpenedBy(captioned) && isLabelsLayerVisible()) onButtonClicked(captioned);
    if (TutorialGuiManagerProxy* tutorial = GuiManager::getInstance().getGuiManagerProxy()) tutorial->onPauseWndBtnPressed();
}

void PauseWindow::onButtonClicked(const std::string& name) {
    if (const Tab* tab = findTabOpenedBy(name)) return openTab(tab->window);
    if (name == "btn_play") return onPlayClicked();
    if (name == "btn_collectibles_light") return closeWindow("WND_COLLECTIBLES");
    if (name == "btn_memories_menu_light") return closeWindow("WND_MEMORIES_MENU");
    if (name == "btn_achievements_light" || name == "btn_store_light") return closeTabs();
    if (name == "btn_settings_light") {
        closeSettingsPanels(false);
        closeTabs();
    } else if (name == "btn_memories_menu_map") {
        const std::string pack = MemoriesManager::getInstance().getMemoryInfoByPriority(0).second.dlcPackId;
        if (!DlcGroupsManager::getInstance().isDLCGroupReady(pack)) return openTab("WND_MEMORIES_MENU"); // whose own button fetches it
        lockButtons(); // until the map closes
        closeTabs();
        GuiManager::getInstance().openMemoriesMap();
    } else if (name == "btn_exit") {
        if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui())
            gui->runSceneCurtain({.curtainID = returnCurtain, .fadeInTime = 0.3f, .holdTime = 0.6f, .fadeOutTime = 0.3f});
    } else if (isBanner(name)) {
        AdsManager::getInstance().showInterstitialAds();
    }
}

void PauseWindow::openTab(const std::string& windowID) {
    if (windowID != "WND_SETTINGS") closeSettingsPanels(false);
    if (!isWindowOpen(windowID)) openWndWithCloseWindowsTogetherAction(getWindowsToClose(), windowID);
    else if (windowID == "WND_ACHIEVEMENTS") closeTabs();
}

void PauseWindow::replaceWith(const std::string& windowID) {
    std::vector<std::string> closing = getWindowsToClose();
    closing.push_back(getID());
    openWndWithCloseWindowsTogetherAction(closing, windowID);
}

bool PauseWindow::closeSettingsPanels(bool animated) {
    auto* settings = isWindowOpen("WND_SETTINGS") ? GuiManager::getInstance().getWindowAs<SettingsWindow>("WND_SETTINGS") : nullptr;
    return settings && settings->closeOpennedPanel(animated);
}

// One step back towards the game.
void PauseWindow::onPlayClicked() {
    if (const HOMemories* round = HOMemories::getCurrent(); round && round->getSessionTimeLeft() == 0) {
        replaceWith(timeUpPopup());
        if (Node* list = GuiManager::getInstance().getMainGui()->getHidenListBar()) list->setVisible(true);
        return;
    }
    if (isWindowOpen("WND_STORE")) return openWndWithCloseWindowsTogetherAction(getWindowsToClose(), getID());
    if (isWindowOpen("WND_INFO")) return openWndWithCloseWindowsTogetherAction({"WND_INFO"}, "WND_SETTINGS"); // they led to it
    if (!closeSettingsPanels(true)) closeOverWindowsTogether("");
}

void PauseWindow::updateStoreWindowState() {
    std::vector<std::string> closing = getWindowsToClose();
    std::erase(closing, "WND_MEMORIES_MAP");
    closing.emplace_back("WND_DIALOG_HISTORY");
    setMenuButtonsVisible(true, false);
    if (!isWindowOpen("WND_STORE")) return openWndWithCloseWindowsTogetherAction(closing, "WND_STORE", BValue::Map{{"metric_type", "OPEN"}});

    closing.push_back(getID());
    const HOMemories* round = HOMemories::getCurrent();
    openWndWithCloseWindowsTogetherAction(closing, !round ? "" : round->getSessionTimeLeft() > 0 ? "MEM_HO_POPUP_PAUSE" : timeUpPopup(), BValue::Map());
}

// --- Back to the story, behind a curtain

void PauseWindow::returnToStory() {
    const engine::RefPtr<PauseWindow> alive = this;
    closeTabs();
    closeThisWindow();
    MemoriesManager::getInstance().returnToStory(false);
}

void PauseWindow::onSceneCurtainFadeInFinish(const std::string& curtainID) {
    if (curtainID == returnCurtain) returnToStory();
}

void PauseWindow::onSceneCurtainFadeOutBegin(const std::string& curtainID) {
    const IMainSessionGui* gui = GuiManager::getInstance().getMainGui();
    if (curtainID != returnCurtain || !gui || checkState(WS_OPENED)) return;
    if (auto* curtain = dynamic_cast<SceneCurtain*>(gui->getSessionSceneCurtain())) curtain->setFadeOutDelayed();
}
