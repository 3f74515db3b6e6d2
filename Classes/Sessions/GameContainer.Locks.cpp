#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/GameContainerDelegate.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/SessionSubstrate.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/TakeOut.h"
#include "engine/ui/Layout.h"

#include <algorithm>

using namespace sessions;
using engine::Node;
using engine::RefPtr;

namespace {

const std::string internalLock = "GAME_CONTAINER_INTERNAL_LOCK";
const std::string lockedSceneLock = "SCENE_LOCKED"; // on panning
constexpr int internalUnlockTag = 99;
constexpr std::string_view trackLocksWatch = "track_locks";

std::string trackLockName(const Node& node, const std::string& track) { return node.getName() + "_" + track + "_LOCK"; }

SessionParallaxerNode* parallaxerOf(GameContainer& container) {
    GameSession* session = container.getChainSession();
    return session ? session->getSessionParallaxer() : nullptr;
}

} // namespace

void GameContainer::runActionAfter(RefPtr<engine::FiniteTimeAction> action, float delay) {
    if (action) node_.runAction(engine::sequence(engine::delay(std::max(delay, 0.0f)), std::move(action)));
}

void GameContainer::unlockAfter(float delay, std::function<void()> unlock) {
    if (isDelay(delay)) runActionAfter(engine::call(std::move(unlock)), delay);
    else unlock();
}

void GameContainer::touchLock() {
    if (hud()) hud()->cancelInventoryItemDragging();
    node_.stopActionByTag(internalUnlockTag);
    touchLocker_.addUniqueLock(internalLock);
}

void GameContainer::touchUnlock(float delay) {
    node_.stopActionByTag(internalUnlockTag);
    if (!isDelay(delay)) return touchLocker_.delUniqueLock(internalLock);
    const auto unlock = engine::sequence(engine::delay(delay), engine::call([this] { touchLocker_.delUniqueLock(internalLock); }));
    unlock->setTag(internalUnlockTag);
    node_.runAction(unlock);
}

void GameContainer::delUniqueTouchLock(const std::string& name, float delay) {
    unlockAfter(delay, [this, name] { touchLocker_.delUniqueLock(name); });
}

void GameContainer::delTouchLock(float delay) {
    unlockAfter(delay, [this] { touchLocker_.delLock(); });
}

void GameContainer::delTouchLock(const std::string& name, float delay) {
    unlockAfter(delay, [this, name] { touchLocker_.delLock(name); });
}

void GameContainer::addParallaxerLock() {
    if (auto* parallaxer = parallaxerOf(*this)) parallaxer->addLock();
}

void GameContainer::removeParallaxerLock() {
    if (auto* parallaxer = parallaxerOf(*this)) parallaxer->delLock();
}

// --- Locks for the length of a track

void GameContainer::addTrackLock(Node& node, const std::string& track, engine::Action* action) {
    trackLocks_.push_back({trackLockName(node, track), &node, action});
    // A node that is removed, or whose actions are stopped, tells nobody.
    if (!node_.isScheduled(trackLocksWatch)) node_.schedule(trackLocksWatch, [this](float) { releaseOrphanedTrackLocks(); });
    touchLocker_.addLock(trackLockName(node, track));
}

void GameContainer::delTrackLock(const Node& node, const std::string& track) {
    if (trackLocks_.empty()) return;
    const std::string name = trackLockName(node, track);
    const auto lock = std::ranges::find_if(trackLocks_, [&](const TrackLock& held) { return held.node == &node && held.name == name; });
    if (lock == trackLocks_.end()) return;
    trackLocks_.erase(lock);
    touchLocker_.delLock(name);
}

void GameContainer::releaseOrphanedTrackLocks() {
    const RefPtr<Node> alive(&node_);
    const auto orphaned = engine::takeOut(trackLocks_, [](const TrackLock& lock) {
        return !lock.node || !lock.node->isRunning() || (lock.action && !lock.action->getTarget());
    });
    if (trackLocks_.empty()) node_.unschedule(trackLocksWatch);
    for (const TrackLock& lock : orphaned) touchLocker_.delLock(lock.name);
}

// --- What a lock does

void GameContainer::onLocked() {
    if (dialogElements_) dialogElements_->setDialogHistoryButtonEnabled(false);
    createTouchLockOverlay();
    applyTouchLock();
}

void GameContainer::applyTouchLock() {
    GameSession* session = getChainSession();
    if (!touchLockOverlay_ || !session) return;
    if (session == this) session->setParallaxerLocked(lockedSceneLock, true);
    SessionSubstrate* substrate = session->getSubstrate();
    if (!substrate || touchLockOverlay_->getParent()) return;
    touchLockOverlay_->setPosition(middleOf(substrate->getContentSize()));
    substrate->placeNodeOnSubstrate(touchLockOverlay_, SZO_TOUCH_LOCK);
}

void GameContainer::onUnlocked() {
    if (dialogElements_) dialogElements_->setDialogHistoryButtonEnabled(true);
    if (GameSession* session = asSession()) session->setParallaxerLocked(lockedSceneLock, false);
    clearTouchLockOverlay();
    if (hud()) hud()->checkAvailableStartingWindows();
}

void GameContainer::onPauseTurnOn() { touchLocker_.delLockersTracker(&KeyboardManager::getInstance()); }
void GameContainer::onPauseTurnOff() { touchLocker_.addLockersTracker(&KeyboardManager::getInstance()); }

void GameContainer::createTouchLockOverlay() {
    if (touchLockOverlay_) return;
    const auto overlay = engine::Layout::create();
    overlay->setName("touch_lock");
    overlay->setTypeID(NT_UI_LAYOUT);
    overlay->setAnchorPoint(middle);
    overlay->setContentSize(screenSize() * 2);
    overlay->setTouchEnabled(true);
    overlay->setTouchCallback([this](engine::Widget&, engine::TouchPhase phase) {
        if (phase != engine::TouchPhase::Ended) return;
        const RefPtr<Node> alive(&node_);
        // Whoever can do nothing else has read the text.
        if (auto* text = dynamic_cast<BlackBarNode*>(hud() ? hud()->getGuiElement(MGE_BLACK_BAR) : nullptr)) text->onTapped();
        if (delegate_) delegate_->onLockLayerTouched();
    });
    touchLockOverlay_ = overlay;
}

void GameContainer::clearTouchLockOverlay() {
    if (const RefPtr<Node> overlay = std::move(touchLockOverlay_)) overlay->removeFromParent();
}
