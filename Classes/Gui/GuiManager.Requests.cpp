#include "Classes/Gui/GuiManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/Windows/AutoPlayWindow.h"
#include "Classes/Gui/Windows/ErrorPopupWindow.h"
#include "Classes/Gui/Windows/QuestionDialogWindow.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/Windows/MemStoryPopup.h"
#include "Classes/MiniGames/MGInfoWindow.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/ViewsLoader.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "engine/text/Label.h"

#include <climits>

namespace {

const std::string errorPopupID = "WND_ERROR_POPUP";

} // namespace

void GuiManager::openQuestionDialog(QuestionWindowListener* listener, eQuestionDialogView view, const BValue& userData) {
    if (auto* dialog = getWindowAs<QuestionDialogWindow>("WND_QUESTION_DIALOG")) {
        dialog->setView(view);
        dialog->setListener(listener);
        dialog->setUserData(userData);
    }
    addOpenWndAction("WND_QUESTION_DIALOG");
}

void GuiManager::openMGInfo(const sMinigameInfo& info) {
    if (auto* window = getWindowAs<MGInfoWindow>("WND_MG_INFO")) window->initWithInfo(info);
    addOpenWndAction("WND_MG_INFO");
}

void GuiManager::openMemoriesInfoWindow(eScrollToElement element, bool isSlotMachine) {
    addOpenWndAction("WND_MEM_INFO", BValue::Map{{"scroll_to", MemoriesManager::getStringFromScrollToElement(element)}, {"is_sm", isSlotMachine}});
}

void GuiManager::showMemStoryPopup(const std::string& memoryID) {
    const auto& memories = MemoriesManager::getInstance().getMemoriesInfoMap();
    const auto memory = memories.find(memoryID);
    if (memory == memories.end()) return;
    const std::string id = windowIDOf(memory->second.popupMemories);
    if (const auto* popup = getWindowAs<MemStoryPopup>(id); popup && popup->checkState(WS_CLOSED)) addOpenWndAction(id, BValue::Map{{"name", memoryID}});
}

void GuiManager::showAutoPlayWindow() {
    if (!dynamic_cast<AutoPlayWindow*>(findWindow("WND_AUTO_PLAY"))) return;
    addOpenWndAction("WND_AUTO_PLAY");
    PlayerProfile::getInstance().setBoolToTag("STATIC_VAR", "apw_showed", true);
}

void GuiManager::showLinkExpiredErrorPopup() {
    if (!findWindow(errorPopupID)) createLinkExpiredErrorPopup();
    addOpenWndAction(errorPopupID);
}

// The loading screen's popup, in a skin of its own.
void GuiManager::createLinkExpiredErrorPopup() {
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    views.loadSingleViewInfo(ViewsLoader::getViewsPath(), "wnd_error_popup.json", true);
    const sWindowInfo* info = DataManager::getInstance().getWindowInfo(errorPopupID);
    sBGDViewInfo* view = views.getViewInfo(errorPopupID);
    const auto popup = info && view && mainGui_ && views.getFactory() ? GuiClasses::construct<ErrorPopupWindow>(*info) : nullptr;
    if (!popup) return;

    windowsMap_[errorPopupID] = popup.get();
    popup->setNotifier(this);
    views.getFactory()->setupNodeInstanceFromInfo(popup.get(), view->nodeInfo, "DEEP_LINK");
    hangUnderMainGui(*popup, INT_MAX - 1);
    popup->setAnchorPoint({0.5f, 0.5f});
    popup->setPosition(mainGui_->getContentSize().toVec() / 2);
    popup->setCascadeOpacity(true);
    popup->checkAndRegisterWidgets(popup.get());
    if (auto* label = NodeHelper::getChild<engine::Label>("background|lbl_question", popup.get()))
        label->setString(BGameManager::getInstance()->getStringManager()->getString("TT_DEEP_LINK_NO_OFFER_TEXT"));
}
