/*
 * Turns touches and gestures on a container's catchers, and inventory items dropped over the
 * scene, into calls of script hooks and of the tutorial proxy. A touch first passes the
 * catchersLocked_ check; then it goes through route to a script or, by the catcher's type, takes
 * an item, opens a close-up, shows a text or starts a dialog. A drop runs from dropInvItem through
 * dropOnCatcher to consumeInvItem, on the last container of the chain. A hook may remove nodes
 * while it runs, so the handlers hold references to the container's node and to a catcher they
 * still need afterwards.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/Scripts/GameContainerDelegate.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "engine/core/Text.h"

#include <algorithm>

using namespace sessions;
using engine::Event;
using engine::Node;
using engine::RefPtr;
using engine::Touch;
using engine::Vec2;
using Script = GameContainerDelegate;
using enum eQVCatcherType;

namespace {

// Only these two types report a release or a cancel to the script.
bool isPlainTap(eQVCatcherType type) { return type == CLICK || type == INTERACTION; }

bool takesItems(eQVCatcherType type) { return type == ITEM_CONSUMER || type == ITEM_CHECKER; }

// The tutorial watches the session, and hears of the close-ups' catchers by another name.
template <class Hook> void tellTutorial(GameContainer& container, Hook own, Hook ofCloseup, const std::string& catcher) {
    // A container with a proxy of its own calls the plain hook on it. One without falls back on
    // the first container's proxy and the close-up hook; with neither, nobody is told.
    if (auto* proxy = container.getTutorialProxy()) (proxy->*own)(catcher);
    else if (auto* sessionProxy = container.getFirstContainer()->getTutorialProxy()) (sessionProxy->*ofCloseup)(catcher);
}

} // namespace

// Calls one of two hooks of the top script: the first where that is the container's own, else the second, which names the close-up.
template <class Own, class Outer, class... Arguments> bool GameContainer::route(Own own, Outer outer, Arguments&&... arguments) {
    // Null for the session, which then uses delegate_ directly. That script is its own, so the
    // outer branch below, which dereferences closeup, is reached only from a close-up.
    GameCloseup* closeup = asCloseup();
    // A finger may still lie on the scene when a close-up with a script of its own opens.
    Script* script = closeup ? getTopDelegate() : delegate_.get();
    if (!script) return false;
    // Take a close-up "box" without a script over a session with one: getTopDelegate gives the
    // session's script, isOwnDelegate says no, and the script hears the outer hook with "box" and
    // the close-up before the other arguments.
    if (isOwnDelegate(script)) (script->*own)(arguments...);
    else (script->*outer)(closeup->getName(), closeup, arguments...);
    return true;
}

void GameContainer::onQVCatcherNodeTouchBegan(QVCatcherNode* catcher, eQVCatcherType type, Touch* touch, Event* event) {
    if (catchersLocked_) return;
    // The node is the container itself, so holding it keeps this object valid if the hook closes
    // it. The catcher is held too, as its name is read after the hook.
    const RefPtr<Node> alive(&node_), touched(catcher);
    // Items are taken on the press, not on the release.
    if (type == ITEM) return takeItem(*catcher, touch, event);
    if (!isPlainTap(type) && !takesItems(type)) return;
    route(&Script::onCatcherClickDown, &Script::onCloseupCatcherClickDown, catcher, touch, event);
    tellTutorial(*this, &TutorialGameSessionProxy::onCatcherClickDown, &TutorialGameSessionProxy::onCloseupCatcherClickDown, catcher->getName());
}

void GameContainer::onQVCatcherNodeTouchMoved(QVCatcherNode* catcher, eQVCatcherType, Touch* touch, Event* event) {
    if (catchersLocked_) return;
    const RefPtr<Node> alive(&node_);
    // Nothing touches the catcher after this call, so only the container is held. The tutorial
    // isn't told of moves.
    route(&Script::onCatcherMoved, &Script::onCloseupCatcherMoved, catcher, touch, event);
}

void GameContainer::onQVCatcherNodeTouchEnded(QVCatcherNode* catcher, eQVCatcherType type, Touch* touch, Event* event) {
    if (catchersLocked_) return;
    const RefPtr<Node> alive(&node_), touched(catcher);
    if (isPlainTap(type)) {
        route(&Script::onCatcherClickUp, &Script::onCloseupCatcherClickUp, catcher, touch, event);
        return tellTutorial(*this, &TutorialGameSessionProxy::onCatcherClickUp, &TutorialGameSessionProxy::onCloseupCatcherClickUp, catcher->getName());
    }

    // From here on the custom ID says what to open: a close-up, a text or a dialog. Without one
    // the release does nothing.
    const std::string id = catcher->getCustomID();
    if (id.empty()) return;
    if (type == CLOSEUP) {
        // The name is looked up in lower case: "Box" opens "box". The start position is taken from
        // the catcher before the opening begins.
        openCloseup(engine::lowerCase(id), calculateCatcherStartPos(catcher));
    } else if (type == BBT) {
        if (Script* script = getTopDelegate()) script->onBBTCatcherTouched(catcher, id, touch, event);
    } else if (type == DIALOG) {
        // Held until play has been called, since the HUD is told of the dialog in between.
        const RefPtr<DialogNode> dialog(createDialogFromInfo(id));
        if (!dialog) return;
        if (hud()) hud()->onBeforeDialogCreate(id);
        dialog->play();
    }
}

void GameContainer::onQVCatcherNodeTouchCancelled(QVCatcherNode* catcher, eQVCatcherType type, Touch* touch, Event* event) {
    if (catchersLocked_ || !isPlainTap(type)) return;
    const RefPtr<Node> alive(&node_);
    route(&Script::onCatcherClickCanceled, &Script::onCloseupCatcherClickCanceled, catcher, touch, event);
}

void GameContainer::onQVCatcherNodeGestureReachPoint(QVCatcherNode* catcher, eQVCatcherType type, const std::string& gesture,
                                                     const sQVCatcherGesturePoint& point, Touch* touch, Event* event) {
    if (catchersLocked_) return;
    const RefPtr<Node> alive(&node_);
    route(&Script::onCatcherGestureReachPoint, &Script::onCloseupCatcherGestureReachPoint, catcher, type, gesture, point, touch, event);
}

void GameContainer::onQVCatcherNodeGestureCompleted(QVCatcherNode* catcher, eQVCatcherType type, const std::string& gesture, Touch* touch, Event* event) {
    if (catchersLocked_) return;
    const RefPtr<Node> alive(&node_), touched(catcher);
    const std::string completed = gesture; // the script may take the gesture away
    // Unlike with taps, the tutorial hears of a gesture only if there was a script to hear it
    // first.
    if (!route(&Script::onCatcherGestureCompleted, &Script::onCloseupCatcherGestureCompleted, catcher, type, completed, touch, event)) return;
    auto* proxy = tutorialProxy_ ? tutorialProxy_ : getFirstContainer()->tutorialProxy_;
    if (proxy) proxy->onCatcherGestureCompleted(catcher->getName(), completed);
}

void GameContainer::onQVStoryLineBBTTriggered(QVStoryLineBBT*, const std::string& textID) {
    if (textID.empty()) return;
    if (Script* script = getTopDelegate()) script->showIdleBBT(textID);
    // Only the container's own proxy is told; there is no fallback on the session's here.
    if (tutorialProxy_) tutorialProxy_->onQVStoryLineBBTTriggered();
}

// --- Items

void GameContainer::takeItem(QVCatcherNode& catcher, Touch* touch, Event* event) {
    // A copy, as the ID is still needed after the script's hooks have had the catcher in hand.
    const std::string item = catcher.getCustomID();
    Script* script = getTopDelegate();
    if (item.empty() || !script) return;

    // Switched off before the script is called, so that a second touch during the hook or the
    // flight of the item can't take it twice. This also hides the catcher and saves the state.
    setCatcherEnabled(catcher.getName(), false);
    // The hook may answer with a node that stands for the item; if it gives none, the catcher
    // itself is handed on as the source.
    const RefPtr<Node> picture(isOwnDelegate(script) ? script->onInvItemTaken(item, &catcher, touch, event)
                                                     : script->onCloseupInvItemTaken(node_.getName(), item, &catcher, touch, event));
    if (script->takeItemToInventory(item, picture ? picture.get() : &catcher)) return;
    // Without the energy for it the item stays where it is, or it could never be had.
    setCatcherEnabled(catcher.getName(), true);
    // The picture may have been hidden while the item was being taken, so it is shown again along
    // with the catcher.
    if (picture) picture->setVisible(true);
}

void GameContainer::dropInvItem(const std::string& item, const std::vector<Vec2>& points) {
    GameContainer& target = *getLastContainer();
    // While the overlay lies over the innermost container, drops are refused as touches are.
    if (target.isTouchLockOverlayExist()) return;
    const RefPtr<Node> alive(&node_), targetAlive(&target.node_);
    // A copy: the script may add and remove catchers.
    for (const auto& [name, weak] : Catchers(target.catchers_)) {
        const RefPtr<QVCatcherNode> catcher(weak.get());
        // Checked at each catcher's turn and not beforehand: one that a script has switched off in
        // answer to an earlier catcher is passed over, and so is one already destroyed.
        if (!catcher || !takesItems(catcher->getQVCatcherType()) || !catcher->isTouchEnabled()) continue;
        // A catcher gets the item once at most, with the first point that lies on it: if the
        // second and third of three points hit, it is told the second.
        const auto point = std::ranges::find_if(points, [&](const Vec2& p) { return catcher->checkTouchWorldPos(p); });
        if (point != points.end()) target.dropOnCatcher(*catcher, item, *point);
    }
}

void GameContainer::dropOnCatcher(QVCatcherNode& catcher, const std::string& item, const Vec2& point) {
    const std::vector<std::string> accepted = DataManager::parseCatcherCustomIDs(catcher.getCustomID());
    // A catcher that names no items ignores the drop; it doesn't even count as a wrong one.
    if (accepted.empty()) return;
    if (std::ranges::find(accepted, item) == accepted.end()) {
        Script* script = getTopDelegate();
        // The script gets the last accepted item as the expected one: with key and rope accepted
        // in that order, dropping a lamp reports rope and lamp.
        if (isOwnDelegate(script)) script->onWrongInvItemDrop(&catcher, accepted.back(), item, point);
        else if (script) script->onCloseupWrongInvItemDrop(node_.getName(), &catcher, accepted.back(), item, point);
        return;
    }

    InventorySystem& inventory = InventorySystem::getInstance();
    // Paid before anything changes, so an item that can't be paid for stays in the inventory and
    // no script hears of its use.
    if (!inventory.payForUseItem(item)) return inventory.onUseItemNotPaid(item);
    // A checker leaves the item in the inventory, but the steps below run for both types.
    if (catcher.checkQVCatcherType(ITEM_CONSUMER)) inventory.removeItem(item);
    if (auto* proxy = getFirstContainer()->tutorialProxy_) proxy->onInventoryItemConsumed(item);
    consumeInvItem(item, point);
}

void GameContainer::consumeInvItem(const std::string& item, const Vec2& point) {
    GameContainer& target = *getLastContainer();
    const RefPtr<Node> alive(&node_), targetAlive(&target.node_);
    Script* script = getTopDelegate();
    // The script may belong to a container further out; then it is told the name of the innermost
    // one, where the item was used. A null script is never its own, so it falls through to the
    // check below.
    if (target.isOwnDelegate(script)) script->onInvItemConsumed(item, point);
    else if (script) script->onCloseupInvItemConsumed(target.node_.getName(), item, point);
}
