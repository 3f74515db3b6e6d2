/*
 * Sets a scene's container up, takes it apart, and keeps the register of what its view holds. The
 * constructor signs it up with the locker, the keyboard, the HUD and the GUI manager; dismantle
 * undoes that and must run from the derived destructor. Catchers, story texts and chess boards are
 * held by weak pointers, so each lookup may find a node gone. A catcher's enabled state lives both
 * in the node and in the saved session values, and the functions here keep the two in step.
 */
#include "Classes/Sessions/GameContainer.h"

#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Nodes/Animations/QVRandomActionsController.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Nodes/Story/QVStoryLineActionAnim.h"
#include "Classes/Nodes/Story/QVStoryLineAnim.h"
#include "Classes/Nodes/Story/QVStoryLineBBT.h"
#include "Classes/Nodes/Story/QVStoryLineSprite.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"

using namespace sessions;
using engine::Node;

namespace {

// The catcher "door" is saved under "door_E". Changing the suffix would orphan the values already
// saved.
std::string enabledKey(const std::string& catcher) { return catcher + "_E"; }

// Visibility and touch change together, which lets getCatcherEnabled read the touch flag alone.
void switchCatcher(QVCatcherNode& catcher, bool enabled) {
    catcher.setVisible(enabled);
    catcher.setIsTouchEnabled(enabled);
}

void restoreCatcher(const std::string& name, QVCatcherNode& catcher) {
    const auto* teleport = dynamic_cast<QVSceneTeleport*>(&catcher);
    const bool leadsToLocation = teleport && teleport->getTeleportSceneType() == ST_LOCATION;
    // The second argument is the default for a catcher with no saved value: on for a teleport to a
    // location, off for the rest.
    switchCatcher(catcher, profile().getSessionBool(enabledKey(name), leadsToLocation));
}

// After false the node may already be destroyed, as its parent may have held the last reference.
// Callers mustn't touch it then.
template <class StoryNode> bool keepIfTopical(StoryNode* node) {
    if (!node) return false;
    if (node->checkTopicalityForStoryLine()) return true;
    node->removeFromParent();
    return false;
}

} // namespace

GameContainer::GameContainer(Node& node) : node_(node) {
    touchLocker_.addLockersTracker(this);
    touchLocker_.addLockersTracker(&KeyboardManager::getInstance());
    if (hud()) hud()->addMainGuiListener(this);
    GuiManager::getInstance().addGuiManagerListener(this);
}

// Defined here because the header only declares GameContainerDelegate, and the unique_ptr needs
// the whole class to delete it.
GameContainer::~GameContainer() = default;

void GameContainer::dismantle() {
    touchLocker_.delLockersTracker(this, false);
    touchLocker_.delLockersTracker(&KeyboardManager::getInstance());
    clearTouchLockOverlay();
    // Comes before the script's end: a close-up without a script of its own relies on the one held
    // here.
    discardOpenedCloseup();

    if (hud()) hud()->delMainGuiListener(this);
    GuiManager::getInstance().delGuiManagerListener(this);
    if (dialogElements_) {
        dialogElements_->removeDialogElementsContainerListener(this);
        // Whoever held this session a little longer mustn't cost the next one its dialogs.
        if (!GameSession::getCurrent()) dialogElements_->setGameSession(nullptr);
    }
    // Compared while delegate_ is still set. Only the container whose script is the HUD's session
    // logic reports the removal, so a close-up's end leaves the session's logic in place.
    if (delegate_ && hud() && hud()->getSessionLogic() == delegate_.get()) GuiManager::getInstance().onCurSessionLogicRemove();

    // These nodes can outlive the container and would call a dead listener. One that has been
    // given another listener since is left alone.
    for (const auto& animation : listenedAnimations_)
        if (animation && animation->getBSpineAnimationListener() == this) animation->setBSpineAnimationListener(nullptr);
    for (const auto& node : listenedNodes_)
        if (node) node->clearNodeExtListener();
    for (const auto& [name, catcher] : catchers_)
        if (catcher && catcher->getCatcherNodeListener() == this) catcher->setCatcherNodeListener(nullptr);
    // Last, and by hand: reset empties the pointer before it deletes, so code run by the script's
    // destructor finds no delegate here.
    delegate_.reset();
}

// --- The chain

GameContainer* GameContainer::getFirstContainer() { return previous_ ? previous_->getFirstContainer() : this; }

GameContainer* GameContainer::getLastContainer() { return next_ ? next_->getLastContainer() : this; }

GameSession* GameContainer::getChainSession() { return getFirstContainer()->asSession(); }

void GameContainer::setContainerDelegate(GameContainerDelegate* delegate) {
    // Passing the script already held must do nothing, since reset with the same pointer would
    // delete it and keep the dangling address.
    if (delegate != delegate_.get()) delegate_.reset(delegate);
}

GameContainerDelegate* GameContainer::getTopDelegate() {
    // Walks outwards from the innermost layer. For a session with a script, a close-up with one
    // and a further close-up without, it answers the middle one's.
    GameContainer* container = getLastContainer();
    while (container && !container->delegate_) container = container->previous_;
    return container ? container->delegate_.get() : nullptr;
}

void GameContainer::setDialogElementsContainer(DialogElementsContainer* container) {
    if (!container) return;
    dialogElements_ = container;
    container->addDialogElementsContainerListener(this);
}

DialogElementsContainer* GameContainer::getDialogElementsContainer() const { return dialogElements_.get(); }

// --- Catchers

void GameContainer::addCatcherNode(const std::string& name, QVCatcherNode* catcher) {
    if (!catcher) return;
    catcher->setCatcherNodeListener(this);
    restoreCatcher(name, *catcher);
    catcher->setIsDrawVisible(false);
    // A name added again replaces the node but isn't listed twice, and it keeps its place in the
    // build order.
    if (catchers_.insert_or_assign(name, catcher).second) catcherNames_.push_back(name);
}

void GameContainer::restoreCatchers() {
    for (const auto& [name, catcher] : catchers_)
        if (catcher) restoreCatcher(name, *catcher);
}

void GameContainer::delCatcherNode(const std::string& name) {
    catchers_.erase(name);
    // The name is copied because it may be an element of this very list, handed out by
    // getCatcherNodesNames; erasing shifts the elements while they are compared.
    std::erase(catcherNames_, std::string(name));
}

QVCatcherNode* GameContainer::getCatcherNode(std::string_view name) const {
    const auto* catcher = findById(catchers_, name);
    // Null both for an unknown name and for a catcher that has been destroyed.
    return catcher ? catcher->get() : nullptr;
}

bool GameContainer::storeCatcherEnabled(const std::string& name, bool enabled) {
    QVCatcherNode* catcher = getCatcherNode(name);
    // Nothing is saved for a catcher that isn't there.
    if (!catcher) return false;
    profile().setSessionBool(enabledKey(name), enabled);
    switchCatcher(*catcher, enabled);
    return true;
}

void GameContainer::setCatcherEnabled(const std::string& name, bool enabled) {
    // The state is stored first, so the tutorial hears only of changes that took place.
    if (storeCatcherEnabled(name, enabled) && tutorialProxy_) tutorialProxy_->onCatcherSetEnable(name, enabled);
}

bool GameContainer::getCatcherEnabled(std::string_view name) const {
    const QVCatcherNode* catcher = getCatcherNode(name);
    return catcher && catcher->isTouchEnabled();
}

// --- Nodes that follow the story

void GameContainer::addStoryLineBBT(QVStoryLineBBT* text) {
    // A text whose time is over has been removed by now and gets neither listener nor entry.
    if (!keepIfTopical(text)) return;
    text->setQVStoryLineBBTListener(this);
    text->setIsDrawVisible(false);
    storyLineBBTs_.emplace_back(text);
}

void GameContainer::addStoryLineSprite(QVStoryLineSprite* sprite) { keepIfTopical(sprite); }

void GameContainer::addStoryLineAnim(QVStoryLineAnim* animation) { keepIfTopical(animation); }

bool GameContainer::addRandomActionsController(QVRandomActionsController* controller) { return keepIfTopical(controller); }

void GameContainer::addStoryLineActionAnim(QVStoryLineActionAnim* animation) {
    if (!animation) return;
    // These are judged by whether they will still be triggered, not by topicality as the others
    // are.
    if (animation->isWillBeTriggered()) animation->setIsDrawVisible(false);
    else animation->removeFromParent();
}

std::vector<QVStoryLineBBT*> GameContainer::getStoryLineBBTVec() const {
    std::vector<QVStoryLineBBT*> texts;
    for (const auto& text : storyLineBBTs_)
        if (text) texts.push_back(text.get());
    return texts;
}

// --- Chess boards

void GameContainer::addCreatedChessBoardNode(Node* board, const std::string& name) {
    // The first board of a name stays only as long as it lives; after that the name is free again.
    if (!board || name.empty() || getCreatedChessBoardNode(name)) return;
    // The board goes two levels above the container's node. Without such a node it stays where it
    // is and is merely registered, and the chosen name is kept.
    if (Node* top = node_.getParent() ? node_.getParent()->getParent() : nullptr) {
        if (board->getParent()) SceneHelper::changeParentNodeWithPositionRecalc(board, top);
        else top->addChild(board);
        // The choice is used up by the first board that matches it.
        if (name == chosenChessBoard_) {
            board->setCustomID("false");
            chosenChessBoard_.clear();
        }
    }
    // A weak entry: the board's life depends on its parent, not on this map.
    chessBoards_[name] = board;
}

Node* GameContainer::getCreatedChessBoardNode(std::string_view name) const {
    const auto* board = findById(chessBoards_, name);
    return board ? board->get() : nullptr;
}
