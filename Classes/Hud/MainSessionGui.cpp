#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Energy/EnergyBar.h"
#include "Classes/Energy/EnergyTimer.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Hud/Buttons/HintButton.h"
#include "Classes/Hud/Buttons/InfoBadge.h"
#include "Classes/Hud/Buttons/ShardsButton.h"
#include "Classes/Hud/Buttons/TicketButton.h"
#include "Classes/Hud/Buttons/TimeBoostButton.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Memories/MemorySessionTimer.h"
#include "Classes/Offers/SpecialOfferButton.h"
#include "Classes/Phone/PhoneBtn.h"
#include "Classes/Phone/PhoneGui.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/adapters/WidgetAdapters.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

#include <algorithm>
#include <climits>

using engine::Node;
using engine::RefPtr;
using engine::Vec2;

namespace {

const struct ElementName {
    eMainGuiElementID id;
    std::string_view name;
    bool bothWays = true;
} elementNames[] = {
    {MGE_BAR_INVENTORY, "bar_inventory"},
    {MGE_BAR_HO, "bar_ho"},
    {MGE_CLASSICAL_MODE, "classical_mode", false},
    {MGE_SILHOUETTES_MODE, "silhouettes_mode", false},
    {MGE_PAIRS_MODE, "pairs_mode", false},
    {MGE_QUESTS, "quests"},
    {MGE_BTN_PHONE, "btn_phone"},
    {MGE_BTN_ENERGY, "btn_energy"},
    {MGE_BTN_HINT, "btn_hint"},
    {MGE_BTN_MENU, "btn_menu"},
    {MGE_BTN_BACK, "btn_back"},
    {MGE_BTN_SKIP, "btn_skip"},
    {MGE_BTN_INFO, "btn_info"},
    {MGE_ENERGY_TIMER, "energy_timer"},
    {MGE_BTN_SOFFER, "btn_soffer"},
    {MGE_INFO_BADGE, "info_badge"},
    {MGE_CHESS_BOARD, "chess_board"},
    {MGE_BTN_TIMER, "btn_timer"},
    {MGE_BTN_TIME_BOOST, "btn_time_boost"},
    {MGE_BTN_HO_MEM_TIME_BOOST, "btn_ho_mem_time_boost"},
    {MGE_BTN_HO_MEM_HINT, "btn_ho_mem_hint", false},
    {MGE_BTN_TICKET, "btn_ticket"},
    {MGE_BTN_SHARDS, "btn_shards"},
    {MGE_BTN_PAUSE, "btn_pause"},
};

const GuiLayerClass<MainSessionGui> mainSessionGuiClass{"UI_SCENE"};

} // namespace

MainSessionGui::MainSessionGui(const std::string& viewName) : BaseGuiLayer(viewName) {
    addMainGuiListener(&TutorialsSystem::getInstance());
    TutorialsSystem::getInstance().addTutorialSystemListener(this);
    InventorySystem::getInstance().addInventorySystemListener(this);
    StoryLine::getInstance().addStoryLineListener(this);
    AchievementsManager::getInstance().addListener(this);
    GameDirector::getInstance().addListener(this);
    // They were made before the window manager knew of this HUD.
    locker_.addLockProvider(&switcher_);
    locker_.addLockProvider(&locker_);
}

MainSessionGui::~MainSessionGui() {
    leaveServices();
    locker_.delLockProvider(&switcher_);
    locker_.delLockProvider(&locker_);
    // Now, while they can still call back.
    removeAllChildren();
}

void MainSessionGui::releaseMainGui() {
    if (tutorialProxy_) std::exchange(tutorialProxy_, nullptr)->setMainGui(nullptr);
    notifyListeners(&MainSessionGuiListener::onGuiBeforeRelease);
    // It lives to the end of the frame, and nobody can find it any more to take leave of it.
    leaveServices();
    listeners_.clear();
    sessionLogic_ = nullptr;
    if (quitWindow_) quitWindow_->removeFromParent();
    removeFromParent();
}

void MainSessionGui::leaveServices() {
    sceneStateTimer_.stop();
    releaseHandledStartingWindows();
    clearAllAssociatedWindows();
    TutorialsSystem::getInstance().removeTutorialSystemListener(this);
    InventorySystem::getInstance().delInventorySystemListener(this);
    StoryLine::getInstance().delStoryLineListener(this);
    AchievementsManager::getInstance().delListener(this);
    GameDirector::getInstance().delListener(this);
}

void MainSessionGui::setTutorialProxy(TutorialMainGuiProxy* proxy) {
    tutorialProxy_ = proxy;
    if (proxy) proxy->setMainGui(this);
}

// --- Being built

eMainGuiElementID MainSessionGui::getElementEnumFromStr(std::string_view name) {
    const auto found = std::ranges::find(elementNames, name, &ElementName::name);
    return found == std::end(elementNames) ? MGE_NONE : found->id;
}

std::string MainSessionGui::getElementStrFromEnum(eMainGuiElementID id) {
    const auto found = std::ranges::find(elementNames, id, &ElementName::id);
    return std::string(found != std::end(elementNames) && found->bothWays ? found->name : "");
}

RefPtr<Node> MainSessionGui::onCreateNodeHook(const Path&, sBGDNodeInfo& info, const std::string&) {
    if (InventoryBar* bar = inventoryBar(); bar && info.name == "panel_item_field") bar->setItemPanelInfo(info);
    switch (getElementEnumFromStr(info.name)) {
    case MGE_BAR_INVENTORY: return createInventoryBar(info);
    case MGE_BTN_ENERGY: return createEnergyBar(info);
    case MGE_BTN_HINT: case MGE_BTN_HO_MEM_HINT: return createHintButton(info);
    case MGE_BTN_PHONE: return engine::make<PhoneBtn>();
    case MGE_ENERGY_TIMER: return engine::make<EnergyTimer>();
    case MGE_BTN_SOFFER: return engine::make<SpecialOfferButton>();
    case MGE_INFO_BADGE: return engine::make<InfoBadge>();
    case MGE_BTN_TIMER: return engine::make<MemorySessionTimer>();
    case MGE_BTN_TIME_BOOST: case MGE_BTN_HO_MEM_TIME_BOOST: return engine::make<TimeBoostButton>();
    case MGE_BTN_TICKET: return engine::make<TicketButton>();
    case MGE_BTN_SHARDS: return engine::make<ShardsButton>();
    default: return nullptr;
    }
}

RefPtr<Node> MainSessionGui::createInventoryBar(sBGDNodeInfo& info) {
    const auto bar = InventoryBar::create(info);
    if (!bar) return nullptr;
    if (info.creation.isStringMap()) bar->setBackgroundOpacity(0);
    if (info.creation.at("Image").isStringMap() && bar->setBackgroundPicture(getCreationPicture(info.creation, "Image"))) {
        engine::Scale9Sprite& background = bar->getBackgroundSprite();
        background.getTexture()->setFilter(engine::Filter::Nearest);
        background.setCenterRect({{}, background.getUntrimmedSize()});
    }
    bar->addInventoryBarListener(this);
    elements_[MGE_BAR_INVENTORY] = bar.get();
    elementLockers_[MGE_BAR_INVENTORY].addLockersTracker(bar.get());
    return bar;
}

RefPtr<Node> MainSessionGui::createEnergyBar(const sBGDNodeInfo&) {
    const auto bar = engine::make<EnergyBar>();
    elementLockers_[MGE_BTN_ENERGY].addLockersTracker(bar.get());
    return bar;
}

RefPtr<Node> MainSessionGui::createHintButton(const sBGDNodeInfo& info) {
    const auto button = HintButton::create();
    if (!button) return nullptr;
    button->setPicture(engine::Button::Normal, getCreationPicture(info.creation, "Normal"));
    const eMainGuiElementID id = getElementEnumFromStr(info.name);
    elements_[id] = button.get();
    elementLockers_[id].addLockersTracker(button.get());
    return button;
}

void MainSessionGui::onNodeConstructed(Node* node) {
    const std::string& name = node->getName();
    const eMainGuiElementID id = getElementEnumFromStr(name);
    const bool takesOwnTouches = id == MGE_BTN_HINT || id == MGE_BTN_HO_MEM_HINT;
    if (id == MGE_BTN_ENERGY || name == "energy_icon" || name == "exit_zone" || name == "progress_bar_energy") registerWidget(dynamic_cast<engine::Widget*>(node));
    else if (!takesOwnTouches) BaseGuiLayer::onNodeConstructed(node);
    if (id != MGE_NONE) addExternalGuiElement(id, node);
}

bool MainSessionGui::onNodeSkipped(const Path& parents, sBGDNodeInfo& info, const std::string& skin) {
    BaseGuiLayer::onNodeSkipped(parents, info, skin);
    if (info.name == "btn_soffer" || info.name == "achievement_badge")
        BGameManager::getInstance()->getBGDManager()->getFactory()->addNodeInfoToCache(info.name, info, "");
    if (info.name != "item_catcher") return true;
    itemTemplate_ = std::make_shared<sBGDNodeInfo>(info); // the bar may be yet to be built
    return false;
}

void MainSessionGui::onSetupCompleted() {
    setupElements();
    setMailButtonEnabled(true);
    onInventorySystemSetEnergy(InventorySystem::getInstance().getEnergy());
    switcher_.setupStateSwitcher();
    switcher_.setMSGViewStateSwitcherListener(this);
    processCurrentDeviceOrientation(false, true);

    const auto animator = engine::refCast<ResourceAnimator>(ViewsLoader::getInstance().createView("ENERGY_ANIMATOR_LAYER", "DEFAULT"));
    if (animator) placeInMiddle(*animator, INT_MAX);
    resourceAnimator_ = animator;

    placeQuitWindow();
    updateNotificationMarks();
    setStartingWindowsController(&GuiManager::getInstance());
    gamePartAtLastAppearance_ = PlayerProfile::getInstance().getCurrentGamePart();
    if (gamePartAtLastAppearance_ == "MEMORIES") changeElementsPos();
}

void MainSessionGui::setupElements() {
    if (InventoryBar* bar = inventoryBar()) {
        if (const auto info = std::exchange(itemTemplate_, nullptr)) bar->setItemTemplateInfo(*info);
        bar->setReceivedItemPopupNode(getChildByName("received_item"));
        bar->initInventoryBar();
        bar->setSessionWidgetsActionsController(this);
    }
    for (const eMainGuiElementID id : {MGE_BTN_HINT, MGE_BTN_HO_MEM_HINT}) {
        auto* button = getElement<HintButton>(id);
        if (!button) continue;
        button->initHintButton();
        button->setSessionWidgetsActionsController(this);
    }
    for (const eMainGuiElementID id : {MGE_BTN_TIME_BOOST, MGE_BTN_HO_MEM_TIME_BOOST})
        if (auto* button = getElement<TimeBoostButton>(id)) button->initTimeBoostButton();
    if (auto* button = getElement<TicketButton>(MGE_BTN_TICKET)) button->initTicketButton();
    if (auto* button = getElement<ShardsButton>(MGE_BTN_SHARDS)) button->initShardsButton();

    phone_ = dynamic_cast<PhoneGui*>(GuiManager::getInstance().getGuiLayerByID("UI_PHONE"));
    if (phone_) phone_->addPhoneGuiListener(this);
    if (auto* button = getElement<PhoneBtn>(MGE_BTN_PHONE)) button->setSessionWidgetsActionsController(this);
    if (auto* quests = getElement<QuestsVisualisationOrderController>(MGE_QUESTS)) {
        quests->addQuestsVisualisationOrderControllerListener(this);
        quests->setQuestsPanelEnable(StoryLine::getInstance().isPointReached("QUESTS_BTN_UNLOCK"));
    }
    if (auto* button = getElement<SpecialOfferButton>(MGE_BTN_SOFFER)) button->initSpecialOfferButton();
    if (auto* badge = getElement<InfoBadge>(MGE_INFO_BADGE)) badge->setInfoBadgeListener(this);
}

// It lies on the scene itself, so that it can be answered over whatever covers or locks the HUD.
void MainSessionGui::placeQuitWindow() {
    const RefPtr<Node> window = GuiManager::getInstance().getWindow("WND_QUIT_GAME");
    GameScene* scene = GameDirector::getInstance().getGameScene();
    if (!window || !scene) return;
    window->removeFromParent(false);
    scene->placeElementOnScene(window);
    window->setAnchorPoint({0.5f, 0.5f});
    window->setPosition(scene->getContentSize().toVec() / 2);
    quitWindow_ = window;
}

// --- Elements

Node* MainSessionGui::getGuiElement(eMainGuiElementID id) const {
    const auto found = elements_.find(id);
    return found == elements_.end() ? nullptr : found->second.get();
}

InventoryBar* MainSessionGui::inventoryBar() const { return getElement<InventoryBar>(MGE_BAR_INVENTORY); }
MemorySessionTimer* MainSessionGui::getMemoryTimer() const { return getElement<MemorySessionTimer>(MGE_BTN_TIMER); }

void MainSessionGui::addExternalGuiElement(eMainGuiElementID id, Node* node) {
    if (!getGuiElement(id)) elements_[id] = node;
}

void MainSessionGui::addSecondaryNode(RefPtr<Node> node, const std::string& id) {
    if (!node || getSecondaryNode(id)) return;
    secondaryNodes_[id] = node;
    addChild(std::move(node));
}

Node* MainSessionGui::getSecondaryNode(const std::string& id) const {
    const auto found = secondaryNodes_.find(id);
    return found == secondaryNodes_.end() ? nullptr : found->second.get();
}

void MainSessionGui::delSecondaryNode(const std::string& id) {
    Node* node = getSecondaryNode(id);
    secondaryNodes_.erase(id);
    if (node) node->removeFromParent();
}

void MainSessionGui::playNodeActionTrack(Node* node, const std::string& track) {
    if (node) BGameManager::getInstance()->getBGDManager()->playActionTrack(node, track);
}

void MainSessionGui::runActionTrackForGuiElements(const std::string& track) {
    for (const auto& child : getChildren())
        if (const auto action = BGameManager::getInstance()->getBGDManager()->createActionTrack(child.get(), track)) child->runAction(action);
}

void MainSessionGui::runAfter(float seconds, std::function<void()> function) { runAction(engine::sequence(engine::delay(seconds), engine::call(std::move(function)))); }

// --- Places

Vec2 MainSessionGui::getElementWorldPosition(eMainGuiElementID id) const {
    const Node* element = getGuiElement(id);
    return element ? element->convertToWorldSpace(element->getContentSize().toVec() / 2) : Vec2();
}

Vec2 MainSessionGui::getChildWorldPos(eMainGuiElementID id, const std::string& childName) const {
    Node* element = getGuiElement(id);
    const Node* child = NodeHelper::getChild(childName, element);
    return child ? element->convertToWorldSpace(child->getPosition()) : Vec2();
}

Vec2 MainSessionGui::getInvItemCellWorldPos(const std::string& itemID) const {
    const InventoryBar* bar = inventoryBar();
    return bar ? bar->getItemCellWorldPos(itemID) : Vec2();
}

void MainSessionGui::placeInMiddle(Node& node, int localZ) {
    node.setAnchorPoint({0.5f, 0.5f});
    node.setPosition(getContentSize().toVec() / 2);
    addChild(&node, localZ);
}

void MainSessionGui::setElementZOrder(eMainGuiElementID id, int localZ) {
    if (Node* element = getGuiElement(id)) element->setLocalZ(localZ);
}

void MainSessionGui::changeElementsPos() {
    const char* track = PlayerProfile::getInstance().getCurrentGamePart() == "MEMORIES" ? "pos_mem" : "pos_story";
    for (const auto& [id, element] : elements_) playNodeActionTrack(element.get(), track);
}

void MainSessionGui::processCurrentDeviceOrientation(bool delayed, bool assumeLeft) {
    const GameDirector& director = GameDirector::getInstance();
    const eDeviceOrientation orientation = assumeLeft ? std::max(director.getCurrentOrientation(), DO_LANDSCAPE_LEFT) : director.getCurrentOrientation();
    if (director.getCutoutSize() <= 0 || (orientation != DO_LANDSCAPE_LEFT && orientation != DO_LANDSCAPE_RIGHT)) return;
    delayed ? setupUIOrientationDelayed(orientation) : setupUIOrientation(orientation);
    notifyListeners(&MainSessionGuiListener::onDeviceOrientationChanged, delayed);
    if (tutorialProxy_) tutorialProxy_->onDeviceOrientationChanged(orientation); // lessons point at what has just moved
}

// What stands in the middle of an edge makes way for the display's cut-out.
void MainSessionGui::setupUIOrientation(eDeviceOrientation orientation) {
    InventoryBar* bar = inventoryBar();
    auto* offer = getElement<SpecialOfferButton>(MGE_BTN_SOFFER);
    if (!bar || !offer) return;
    const auto cutout = static_cast<float>(GameDirector::getInstance().getCutoutSize());
    bar->setHorizontalOffset(orientation == DO_LANDSCAPE_LEFT ? cutout : 0);
    offer->setHorizontalOffset(orientation == DO_LANDSCAPE_LEFT ? 0 : -cutout);
}

void MainSessionGui::setupUIOrientationDelayed(eDeviceOrientation orientation) {
    runAfter(0.4f, [this, orientation] { setupUIOrientation(orientation); });
}
