#include "Classes/Memories/Windows/MemoriesMenuWindow.h"

#include "Classes/Director/Scenes/LoadingScreen.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Widgets/StatesReplacementButton.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVScrollView.h"
#include "engine/actions/Changes.h"
#include "engine/core/Text.h"

using namespace memoryWindows;
using engine::Node;

MemoriesMenuWindow::MemoriesMenuWindow(const sWindowInfo& info) : BaseWindow(info) {
    inventory().addInventorySystemListener(this);
    tutorials().addTutorialSystemListener(this);
    if (hud()) hud()->addMainGuiListener(this);
}

MemoriesMenuWindow::~MemoriesMenuWindow() {
    inventory().delInventorySystemListener(this);
    if (hud()) hud()->delMainGuiListener(this);
    if (loadingScreen_) loadingScreen_->getDLCLoadViewer().delDlcLoadViewerListener(this);
}

// --- States

MemoriesMenuWindow::eMemoryType MemoriesMenuWindow::getMemoryNodeType(Name memory) {
    const auto& all = memories().getMemoriesInfoMap();
    if (!all.contains(memory)) return MT_NONE;
    if (all.at(memory).memNodeName.empty()) return MT_COMING_SOON;
    if (!memories().isMemoryActive(memory) || !memories().isMemoryStoryPopupShown(memory)) return MT_LOCKED;
    return memories().checkIsMemoryCompleted(memory) ? MT_COMPLETED : MT_AVAILABLE;
}

std::string MemoriesMenuWindow::getMemoryStringFromType(eMemoryType type) {
    return type == MT_AVAILABLE || type == MT_COMPLETED ? "on_history" : type == MT_COMING_SOON ? "coming_soon_history" : "off_history";
}

eMemActState MemoriesMenuWindow::getMemoryActState(Name memory, Name act) {
    const eMemActState state = memories().getMemActState(memory, act);
    return state == MAS_PLAYABLE && memories().checkIsActCompleted(memory, act) ? MAS_FINISHED : state;
}

std::string MemoriesMenuWindow::getActStringFromType(eMemActState state) {
    return state >= MAS_PLAYABLE ? "playable_act" : state == MAS_WAITING ? "inactive_act" : "for_sale_act";
}

bool MemoriesMenuWindow::isPreviousActPurchased(Name memory, Name act) {
    const std::string previous = memories().getPreviousActName(memory, act);
    return previous.empty() || memories().isMemActPurchased(memory, previous);
}

Node* MemoriesMenuWindow::getCurrentMemoryActiveNode(Node* memory, std::string_view path) {
    Node* face = memory ? memory->getChildByName(getMemoryStringFromType(getMemoryNodeType(memory->getName()))) : nullptr;
    return path.empty() ? face : NodeHelper::getChild(path, face);
}

Node* MemoriesMenuWindow::stripOf(Node* memory) { return NodeHelper::getChild("clipper|act_scroll|act_scroll_container", memory); }
Node* MemoriesMenuWindow::actNodeOf(Node* memory, Name act) { return NodeHelper::getChild(engine::lowerCase(act), stripOf(memory)); }

// --- Opening and closing

void MemoriesMenuWindow::onStartOpening(const BValue&) {
    setLocalZ(underStoreZ); // just over the pause menu, with the counters in reach
    parseWindowParams();
    firstTutorialPending_ = tutorials().isTutorialEnabled() && !tutorials().isTutorialCompleted(menuTutorial) && memories().isAnyMemoryActive();
    Node* background = findPart("background");
    if (!background) return;
    background->setCascadeOpacity(false);
    const bool isNew = !list_;
    if (isNew) fillList(*background);
    if (!list_) return;
    if (firstTutorialPending_) {
        list_->jumpToPercentHorizontal(0); // the tutorial needs the first memory, and locks the list
        updateSlider();
    }

    for (const auto& [id, memory] : memories().getMemoriesInfoMap())
        if (auto* node = dynamic_cast<Widget*>(list_->getChildByName(id))) setupMemoryNode(*node, memory);
    playButton_ = NodeHelper::getChild<StatesReplacementButton>("btn_play", background);
    setShown(playButton_, memories().isFirstMemoryUnlocked());
    enableMemoryInfoButtons(true);
    setCatcherEnabled(false);
    updateBorderShadows();
    // Comics unload this window, and with it the strip that stood open.
    Node* last = isNew && !firstTutorialPending_ ? list_->getChildByName(memories().getCurrentMemID()) : nullptr;
    if (last && memories().isMemoryActive(last->getName())) switchOpenMemory(*last);
}

void MemoriesMenuWindow::fillList(Node& background) {
    slider_ = NodeHelper::getChild<SliderWithMoveLimiter>("slider_cp", &background);
    list_ = slider_ ? NodeHelper::getChild<QVScrollView>("mem_scroll", &background) : nullptr;
    if (!list_) return;
    leftShadow_ = background.getChildByName("left_shadow");
    rightShadow_ = background.getChildByName("right_shadow");
    list_->setScrollBarEnabled(false);
    list_->setTouchEnabled(true);
    list_->setDirection(engine::ScrollView::Direction::Horizontal);
    list_->setBounceEnabled(true);
    list_->setEventCallback([this](engine::ScrollView&, engine::ScrollEvent event) { scrollViewMovementCallback(event); });
    slider_->setEventCallback([this](engine::Slider&, engine::SliderEvent event) {
        if (event == engine::SliderEvent::PercentChanged) sliderCallback();
    });

    const int count = static_cast<int>(memories().getMemoriesInfoMap().size());
    float x = 0;
    for (int priority = 0; priority < count; ++priority) {
        const auto [id, memory] = memories().getMemoryInfoByPriority(priority);
        const engine::RefPtr<Node> node = dynamic_cast<Widget*>(findPart(memory.memNodeName));
        if (!node) continue;
        node->removeFromParent(false);
        list_->addChild(node, count - priority, id); // a strip slides out under the memory before it, too
        node->setPositionX(basePositions_[node.get()] = x);
        x += node->getBoundingBox().size.width + motion_.memoryGap;
        if (Node* strip = stripOf(node.get())) strip->setPositionX((stripBaseX_ = strip->getPositionX()) - stripWidthOf(node.get()));
    }
    closedListWidth_ = x - motion_.memoryGap;
    list_->setInnerContainerSize({closedListWidth_, list_->getInnerContainerSize().height});
}

void MemoriesMenuWindow::onStartClosing(const BValue&) {
    setCatcherEnabled(true);
    enableMemoryInfoButtons(false);
}

void MemoriesMenuWindow::runOpenAction() {
    setCascadeOpacity(false);
    setVisible(true);
    fadeInAllChildren(*this);
    after(*this, getOpenTime(), [this] { openActionFinish(); });
}

void MemoriesMenuWindow::runCloseAction() {
    fadeOutAllChildren(*this);
    after(*this, getCloseTime(), [this] { closeActionFinish(); });
}

// The shadows follow the list, whose own ground is never seen, and the ground of a strip comes and goes with that.
void MemoriesMenuWindow::fadeInAllChildren(Node& node) {
    for (const auto& child : node.getChildren()) {
        fadeInAllChildren(*child);
        const bool isShutGround = child->getName() == "core" && child->getParent() != stripOf(openMemory_);
        if (child == leftShadow_ || child == rightShadow_ || isShutGround) continue;
        child->setOpacity(0);
        child->runAction(engine::fadeTo(getOpenTime(), child == list_ ? 1 : 255));
    }
}

void MemoriesMenuWindow::fadeOutAllChildren(Node& node) {
    for (const auto& child : node.getChildren()) {
        fadeOutAllChildren(*child);
        child->runAction(engine::fadeOut(getCloseTime()));
    }
}

// --- Memories and acts

void MemoriesMenuWindow::setupMemoryNode(Widget& node, const sMemoriesInfo& memory) {
    const eMemoryType type = getMemoryNodeType(memory.id);
    node.setCascadeOpacity(false);
    node.setVisible(true);
    node.setTouchCallback([this](Widget& sender, engine::TouchPhase phase) { onMemoryWidgetEvent(sender, phase); });
    node.setTouchEnabled(type == MT_AVAILABLE || type == MT_COMPLETED);
    for (const eMemoryType other : {MT_AVAILABLE, MT_LOCKED, MT_COMING_SOON}) show(&node, getMemoryStringFromType(other), false);

    Node* face = getCurrentMemoryActiveNode(&node);
    setShown(face, true);
    for (const char* label : {"lbl_character", "lbl_character_cp"}) setText(face, label, MemoriesManager::getString(memory.strCharacter));
    for (const char* label : {"lbl_memories", "lbl_memories_cp", "lbl_coming_soon"}) setText(face, label, MemoriesManager::getString(memory.strMemories));
    if (auto* catcher = NodeHelper::getChild<QVCatcherNode>("cr_info_button", face)) catcher->setCatcherNodeListener(this);
    if (auto* button = NodeHelper::getChild<StatesReplacementButton>("bttn_i_memories", face)) button->setCustomSwitchLogic(true);

    if (Node* clipper = node.getChildByName("clipper")) clipper->setLocalZ(-1);
    setShown(stripOf(&node), true);
    if (Node* ground = NodeHelper::getChild("core", stripOf(&node))) ground->setOpacity(0);
    updateMemoryFrame(node);
    setupActNodes(node);
}

void MemoriesMenuWindow::updateMemoryFrame(Node& node) {
    const eMemoryType type = getMemoryNodeType(node.getName());
    const bool allBought = memories().isAllMemoryActsPurchased(node.getName()), forSale = type == MT_AVAILABLE && !allBought;
    show(&node, "pct_golden_frame", allBought);
    show(&node, "pct_green_frame", forSale);
    show(&node, "clipper", type != MT_LOCKED);
    show(stripOf(&node), "gold", allBought);
    show(stripOf(&node), "green", forSale);
}

void MemoriesMenuWindow::setupActNodes(Node& memory) {
    for (const sMemoriesActInfo& act : memories().getMemoryActs(memory.getName()))
        if (auto* node = dynamic_cast<Widget*>(actNodeOf(&memory, act.id))) setupActNode(*node, act, memory.getName());
    setTouchEnabled(&memory, &memory == openMemory_);
}

void MemoriesMenuWindow::setupActNode(Widget& node, const sMemoriesActInfo& act, Name memory) {
    const eMemActState state = getMemoryActState(memory, act.id);
    const bool isNext = isPreviousActPurchased(memory, act.id);
    Node* face = node.getChildByName(getActStringFromType(state));
    node.setVisible(true);
    node.setSwallowingTouches(false);
    node.setTouchCallback([this](Widget& sender, engine::TouchPhase phase) { onActWidgetEvent(sender, phase); });
    for (const auto& child : node.getChildren())
        child->setVisible(child == face || child->getName() == "pct_shine" || child->getName() == (isNext ? "pct_act" : "pct_act_ds"));

    show(face, "pct_play", state != MAS_FINISHED);
    for (const char* name : {"pct_replay", "lbl_again", "lbl_again_cp"}) show(face, name, state == MAS_FINISHED);
    for (const char* name : {"lbl_continue", "lbl_continue_cp"}) show(face, name, state == MAS_STARTED);
    std::string title = MemoriesManager::getString(act.lblAct);
    std::ranges::replace(title, '_', ' ');
    for (const char* label : {"number_act", "number_act_cp"}) {
        setText(face, label, title);
        show(face, label);
    }

    auto* button = NodeHelper::getChild<Widget>("btn_buy", face);
    if (!button) return;
    registerWidget(button);
    button->setEnabled(isNext);
    setNumber(button, "lbl_cost_act", act.cost);
    show(button, "pct_logo", isNext);
    show(button, "pct_logo_ds", !isNext);
}

void MemoriesMenuWindow::onInventorySystemPurchaseMemoryAct(Name memory, Name) {
    Node* node = list_ ? list_->getChildByName(memory) : nullptr;
    if (!node) return;
    updateMemoryFrame(*node);
    setupActNodes(*node);
}

const WindowClass<MemoriesMenuWindow> memoriesMenuClass{"WND_MEMORIES_MENU"};
