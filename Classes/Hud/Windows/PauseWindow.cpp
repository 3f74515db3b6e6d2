#include "Classes/Hud/Windows/PauseWindow.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Energy/EnergyBank.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Server/ServerOfferInfo.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Text.h"
#include "engine/ui/Widget.h"

#include <algorithm>

namespace {

const std::string memoriesTutorial = "MEMORIES_BEFORE_HO";

engine::Node* findBelow(const engine::Node& node, const std::string& name) {
    if (engine::Node* child = node.getChildByName(name)) return child;
    for (const auto& child : node.getChildren())
        if (engine::Node* found = findBelow(*child, name)) return found;
    return nullptr;
}

} // namespace

PauseWindow::PauseWindow(const sWindowInfo& info) : BaseWindow(info) {
    AchievementsManager::getInstance().addListener(this);
    AdsManager::getInstance().addAdsManagerListener(this);
    GameDirector::getInstance().addListener(this);
    TutorialsSystem::getInstance().addTutorialSystemListener(this);
    if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui()) gui->addMainGuiListener(this);
}

PauseWindow::~PauseWindow() {
    AchievementsManager::getInstance().delListener(this);
    AdsManager::getInstance().delAdsManagerListener(this);
    if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui()) gui->delMainGuiListener(this);
}

// --- Its nodes

engine::RefPtr<engine::Node> PauseWindow::onCreateNodeHook(const Path&, sBGDNodeInfo& info, const std::string&) {
    if (info.name != "energy_bank") return nullptr;
    const auto bank = engine::make<EnergyBank>();
    energyBank_ = bank;
    return bank;
}

void PauseWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    setCascadeOpacity(true);
    setOpacity(0);
}

engine::Node* PauseWindow::find(const std::string& name) const { return findBelow(*this, name); }

void PauseWindow::setNodeVisible(const std::string& name, bool visible) {
    if (Node* node = find(name)) node->setVisible(visible);
}

void PauseWindow::setNodeTouchEnabled(const std::string& name, bool enabled) {
    if (auto* widget = dynamic_cast<engine::Widget*>(find(name))) widget->setTouchEnabled(enabled);
}

// --- Opening and closing

void PauseWindow::runOpenAction() {
    setOpacity(255);
    setVisible(true);
    for (const auto& child : getChildren()) {
        child->setOpacity(0);
        child->runAction(engine::fadeIn(getOpenTime()));
    }
    runAction(engine::sequence(engine::delay(getOpenTime()), engine::call([this] { openActionFinish(); })));
}

void PauseWindow::onStartOpening(const BValue& params) {
    const bool memoriesMenuOpen = isWindowOpen("WND_MEMORIES_MENU");
    needToBeClosed_ = params.at("need_to_be_closed").getBool();
    pauseForStore_ = !memoriesMenuOpen && params.at("show_hint").getBool();
    if (!memoriesMenuOpen && params.isStringMap() && params.getValueMap().contains("open_memories")) openMemories_ = true;
    runTutorial_ = !pauseForStore_ && needToRunMemBeforeHOTutorial();

    setMenuUIVisible(params.at("show_labels_near_buttons") != BValue(false));
    updateVisibleContent();
    setMenuButtonsVisible(!params.at("hide_buttons").getBool(), false);
    if (const BValue& tabs = params.at("highlighted_windows_buttons"); tabs.checkType(BValue::VECTOR))
        for (const BValue& id : tabs.getValueVector()) highlightBtn(getWndType(id.getString()));
    setButtonsTouchEnabled(!runTutorial_);
    updateCollectiblesNotificationMark();
    updateEnergyBank();
}

void PauseWindow::onFinishOpening() {
    if (openMemories_ && !runTutorial_) openWindow("WND_MEMORIES_MENU");
}

void PauseWindow::onStartClosing(const BValue&) {
    if (energyBank_) energyBank_->onParentWindowStartClose();
}

void PauseWindow::onFinishClosing() {
    for (const Tab& tab : getTabs()) unhighlightBtn(getWndType(tab.window));
    openMemories_ = false;
}

// --- Tabs

const std::vector<PauseWindow::Tab>& PauseWindow::getTabs() {
    static const std::vector<Tab> tabs = {
        {.window = "WND_SETTINGS", .pages = {"WND_INFO", "WND_SUPPORT", "WND_ACCOUNT_DELETION"}, .hasNews = offerServices::isAccountOnOffer},
        {.window = "WND_STORE", .button = TabButton::OnlyLights}, // the HUD's energy button opens it
        {.window = "WND_ACHIEVEMENTS", .hasNews = [] { return AchievementsManager::getInstance().areThereFulfilledAchievements(); }},
        {.window = "WND_COLLECTIBLES", .hasNews = [] { return CollectiblesManager::getInstance().isThereAnyCollectionsReadyForClaim(); }},
        {.window = "WND_MEMORIES_MENU"},
        {.window = "WND_MEMORIES_MAP", .button = TabButton::None}, // it takes the menu's place
    };
    return tabs;
}

const PauseWindow::Tab* PauseWindow::findTabOfWindow(const std::string& windowID) {
    const auto& tabs = getTabs();
    const auto found = std::ranges::find_if(tabs, [&](const Tab& tab) { return tab.window == windowID || std::ranges::count(tab.pages, windowID) > 0; });
    return found == tabs.end() ? nullptr : &*found;
}

const PauseWindow::Tab* PauseWindow::findTabOpenedBy(const std::string& buttonName) {
    const auto& tabs = getTabs();
    const auto found = std::ranges::find_if(tabs, [&](const Tab& tab) { return tab.button == TabButton::Opens && tab.getButtonName() == buttonName; });
    return found == tabs.end() ? nullptr : &*found;
}

std::vector<std::string> PauseWindow::getWindowsToClose() {
    std::vector<std::string> windows = {"WND_NO_ENERGY"};
    for (const Tab& tab : getTabs()) {
        windows.push_back(tab.window);
        windows.insert(windows.end(), tab.pages.begin(), tab.pages.end());
    }
    return windows;
}

std::string PauseWindow::getWndType(const std::string& windowID) {
    constexpr std::string_view prefix = "WND_";
    const size_t start = windowID.find(prefix);
    return start == std::string::npos ? "" : engine::lowerCase(windowID.substr(start + prefix.size()));
}

bool PauseWindow::isAnyNestedWindowOpen() const {
    return std::ranges::any_of(getTabs(), [this](const Tab& tab) { return isWindowOpen(tab.window); });
}

void PauseWindow::onWindowStartOpen(const std::string& windowID) {
    const Tab* tab = findTabOfWindow(windowID);
    highlightBtn(getWndType(tab ? tab->window : windowID));
    if (tab) hideMenuUI();
}

void PauseWindow::onWindowStartClose(const std::string& windowID) {
    const Tab* tab = findTabOfWindow(windowID);
    unhighlightBtn(getWndType(tab ? tab->window : windowID));
    if (tab && !needToBeClosed_) setMenuUIVisible(true);
    if (windowID == "WND_COLLECTIBLES" || windowID == "WND_ACHIEVEMENTS") updateCollectiblesNotificationMark();
    if (windowID == "WND_MEMORIES_MAP") unlockButtons();
}

void PauseWindow::setBtnHighlighted(const std::string& type, bool highlighted) {
    Node *plain = find("btn_" + type), *light = find("btn_" + type + "_light");
    if (!plain || !light) return;
    plain->setVisible(!highlighted);
    light->setVisible(highlighted);
}

// Inside a memory the way back to the story takes the place of the memories' tab.
std::vector<std::string> PauseWindow::getMenuButtons() {
    std::vector<std::string> names = {"btn_play"};
    for (const Tab& tab : getTabs())
        if (tab.button != TabButton::None) names.push_back(tab.getButtonName());
    if (MemoriesManager::getInstance().isCurrentlyInMemories()) std::ranges::replace(names, "btn_memories_menu", "btn_exit");
    return names;
}

void PauseWindow::updateVisibleContent() {
    const bool inMemories = MemoriesManager::getInstance().isCurrentlyInMemories();
    for (const char* name : {"btn_exit", "btn_exit_lbl", "lbl_exit"}) setNodeVisible(name, inMemories);
    for (const char* name : {"btn_memories_menu", "btn_memories_menu_lbl", "lbl_memories"}) setNodeVisible(name, !inMemories);
}

void PauseWindow::setMenuButtonsVisible(bool visible, bool withLightTwins) {
    for (const std::string& name : getMenuButtons()) {
        setNodeVisible(name, visible);
        if (withLightTwins) setNodeVisible(name + "_light", visible);
    }
}

void PauseWindow::setButtonsTouchEnabled(bool enabled) {
    std::vector<std::string> names = getMenuButtons();
    std::erase(names, "btn_store");
    names.insert(names.end(), {"cross_promotion", "cross_promotion_energy", "btn_memories_menu_map"});
    for (const std::string& name : names)
        for (const char* twin : {"", "_light", "_lbl"}) setNodeTouchEnabled(name + twin, enabled);
}

// --- Marks on the tabs

void PauseWindow::updateCollectiblesNotificationMark() {
    for (const Tab& tab : getTabs()) {
        if (!tab.hasNews) continue;
        const bool hasNews = tab.hasNews();
        for (const char* twin : {"", "_light"}) {
            Node* mark = NodeHelper::getChild("notification", find(tab.getButtonName() + twin));
            if (!mark) continue;
            mark->setVisible(hasNews);
            mark->setOpacity(255);
        }
    }
}

void PauseWindow::onAchievementStateChanged(const AchievementObject*) {
    Node* mark = NodeHelper::getChild("notification", find("btn_achievements_light"));
    if (mark && mark->isVisible() && !AchievementsManager::getInstance().areThereFulfilledAchievements())
        BGameManager::getInstance()->getBGDManager()->playActionTrack(mark, "hide");
}

void PauseWindow::onSablewrightIDInfoUpdated() {
    postbox_.post([this] { updateCollectiblesNotificationMark(); });
}

// --- What surrounds the tabs

void PauseWindow::setMenuUIVisible(bool visible) {
    setLabelsLayerVisible(visible);
    setEnergyBankVisible(visible);
    updateInterstitialBanners(!visible);
}

void PauseWindow::setLabelsLayerVisible(bool visible) {
    const MemoriesManager& memories = MemoriesManager::getInstance();
    setNodeVisible("layer_labels", visible);
    setNodeVisible("icon_ticket", visible && memories.isFirstMemoryUnlocked() && !memories.isCurrentlyInMemories() && InventorySystem::getInstance().getTickets() > 0);
}

bool PauseWindow::isLabelsLayerVisible() const {
    const Node* labels = find("layer_labels");
    return labels && labels->isVisible();
}

void PauseWindow::setEnergyBankVisible(bool visible) {
    if (!energyBank_) return;
    const PlayerProfile& profile = PlayerProfile::getInstance();
    const bool unlocked = AdsManager::getInstance().isServerOfferEnabled(SOI_ENERGY_BANK) && profile.getBoolFromTag("STATIC_VAR", "ENERGY_BANK_UNLOCK", false);
    const bool exploring = profile.getCurrentGamePart().find("EXPLORATION") != std::string::npos; // it fills no more then
    const bool shown = visible && unlocked && (!exploring || EnergyBank::isEnergyBankFilled());
    energyBank_->setVisible(shown);
    energyBank_->setTouchEnabled(shown);
    energyBank_->playAnimatedParticles();
}

void PauseWindow::updateEnergyBank() {
    if (energyBank_) energyBank_->setEnergy(static_cast<int>(InventorySystem::getInstance().getEnergySpent()));
}

void PauseWindow::resetEnergyBank() {
    if (energyBank_) energyBank_->setEnergy(0);
}

void PauseWindow::updateInterstitialBanners(bool hide) {
    const AdsManager& ads = AdsManager::getInstance();
    const sServerOfferInfo* offer = !hide && ads.isServerOfferRewardAvailable(SOI_INTERSTITIAL) ? ads.getServerOfferInfo(SOI_INTERSTITIAL) : nullptr;
    std::string type;
    if (offer) readValue(offer->params, "banner_type", type);
    const std::string shown = type.empty() || type == "cross_promotion" ? type : "cross_promotion_energy";
    for (const char* banner : {"cross_promotion", "cross_promotion_energy"}) {
        setNodeVisible(banner, shown == banner);
        setNodeTouchEnabled(banner, shown == banner);
    }
}

void PauseWindow::onServerOfferStateChanged(eServerOfferId offer, eServerOfferState) {
    if (offer == SOI_INTERSTITIAL && (checkState(WS_OPENING) || checkState(WS_OPENED)) && !isAnyNestedWindowOpen()) updateInterstitialBanners(false);
}

// --- The tutorial that leads to the memories

bool PauseWindow::needToRunMemBeforeHOTutorial() const {
    const TutorialsSystem& tutorials = TutorialsSystem::getInstance();
    const MemoriesManager& memories = MemoriesManager::getInstance();
    return tutorials.isTutorialEnabled() && tutorials.getRunningTutorialID().empty() && !tutorials.isTutorialCompleted(memoriesTutorial) &&
           memories.isAnyMemoryActive() && memories.isFirstMemoryUnlocked() && !isWindowOpen("WND_STORE");
}

void PauseWindow::onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState) {
    if (current != MGVS_PAUSE || !needToRunMemBeforeHOTutorial()) return;
    TutorialsSystem::getInstance().runTutorial(memoriesTutorial);
    runTutorial_ = false;
}

void PauseWindow::onTutorialStepStart(const std::string& id, int step) {
    if (id != memoriesTutorial || step != 1) return;
    setNodeTouchEnabled("btn_memories_menu", true);
    setNodeTouchEnabled("btn_memories_menu_lbl", true);
    setEnergyBankVisible(false);
}

const WindowClass<PauseWindow> pauseWindowClass{"WND_PAUSE"};
