/*
 * Shows a hint zone node and ends when its "show" track completes. doVisualPreparation() finds the
 * container that knows the zone and may answer with a scroll that brings it into view. On start a
 * tail flies to the zone and its arrival calls runHintZoneAction(); without a tail that is called
 * directly. The steps share the node through zone_, which is found or built on first need, and a
 * touch lock taken for the flight is released on arrival or at cleanup.
 */
#include "Classes/Hints/HintZoneComp.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Hints/HintBoards.h"
#include "Classes/Hints/SceneAlignmentComp.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/QAAChessBoard.h"
#include "Classes/Sessions/SessionServices.h"

using namespace sessions;
using engine::Node;

namespace {
const std::string touchLock = "HINT_ZONE_COMP";
}

HintZoneComp::HintZoneComp() : HintVisualComponentBase(HINT_COMP_ZONE), AudioProvider(AudioManager::getInstance()) {}

engine::RefPtr<HintZoneComp> HintZoneComp::create(const std::string& zoneName) {
    const auto component = engine::RefPtr<HintZoneComp>::adopt(new HintZoneComp);
    component->setHintZoneName(zoneName);
    return component;
}

HintVisualComponentBase::Ptr HintZoneComp::doVisualPreparation() {
    GameSession* session = getGameSession();
    if (!session) return nullptr;
    GameContainer* holder = session->getLastContainer();
    while (holder && !holder->getHintZoneNodeInfo(zoneName_)) holder = holder->getPrevContainer();
    // With no holder the association set from outside stays as it is, and the last container
    // serves for the alignment.
    if (holder) {
        setContainerNodeName(holder->getContainerNode()->getName());
        setAssociatedNodeParents({zoneName_});
    }
    const Node* zone = getHintZoneNode();
    if (!zone) return nullptr;
    // Two opposite corners of the zone, its origin and its full size, both in world space.
    return SceneAlignmentComp::bringIntoView(holder ? *holder : *session->getLastContainer(),
                                             {zone->convertToWorldSpace({}), zone->convertToWorldSpace(zone->getContentSize().toVec())}, zone->getPositionX());
}

Node* HintZoneComp::getHintZoneNode() {
    // A node that the scene already has is preferred; one is built only if there is none.
    if (!zone_) zone_ = getAssociatedNode();
    if (!zone_) createHintZoneNode();
    return zone_.get();
}

void HintZoneComp::createHintZoneNode() {
    GameContainer* container = getAssociatNodeContainer();
    Node* parent = getAssociatedNodeParent();
    const sBGDNodeInfo* info = parent ? container->getHintZoneNodeInfo(getAssociatedNodeName()) : nullptr;
    zone_ = info ? SceneHelper::createNodeWithInfo(*info, parent) : nullptr;
    if (!zone_) return;
    zone_->setPositionX(zone_->getPositionX() + shift_);
    setHintZoneNodeNewPositionWithParallax(*zone_);
    if (info->name == "hint_perimeter") return;
    QAAChessBoard* board = hintBoards::provide(*container, *zone_);
    if (board && board->getName() == "default_ch") board->setFrame(rotated_ ? "ch_catcher" : "ch_tap");
}

// Subtracts the parallax shift for the node's depth. With the session at x 700 and a screen 1200
// wide, 700 - 600 = 100 goes into the calculation; if that gives a shift of 30, a node at 400
// moves to 370.
void HintZoneComp::setHintZoneNodeNewPositionWithParallax(Node& node) const {
    const GameSession* session = getGameSession();
    const SessionParallaxerNode* parallaxer = session ? session->getSessionParallaxer() : nullptr;
    if (!parallaxer) return;
    node.setPositionX(node.getPositionX() - parallaxer->calcNodeParallaxShift(node.getLocalZ(), session->getPositionX() - screenSize().width / 2));
}

void HintZoneComp::onStartExecuting() {
    const Node* zone = getHintZoneNode();
    if (!zone) return;
    if (const GameContainer* container = getAssociatNodeContainer()) hintBoards::show(container->getCreatedChessBoardNode(zone->getName()));
    if (!showTail_) return runHintZoneAction();
    Node* parent = getComponentParentOverSession();
    if (!parent) return;
    // Taken before the launch, since the arrival is what releases it.
    if (locksTouches_) lockScreenTouches();
    HintTail::launch(*parent, zone->convertToWorldSpace(middleOf(zone->getContentSize())), this);
}

void HintZoneComp::runHintZoneAction() {
    if (Node* zone = getHintZoneNode()) {
        zone->setNodeExtListener(this);
        zone->setVisible(true);
        views().playActionTrack(zone, "show");
        playSpecSound(SSG_GUI, "HINT_ROUND");
    }
    // Outside the condition, so the lock is released even if the zone vanished during the flight.
    unlockScreenTouches();
}

void HintZoneComp::onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) {
    if (node == zone_.get() && track == "show") onFinishExecuting();
}

void HintZoneComp::onCleanup() {
    unlockScreenTouches();
    removeHintZoneNode();
}

void HintZoneComp::removeHintZoneNode() {
    // zone_ is emptied first, so a late track callback no longer matches it, while the local
    // reference keeps the node alive through the removal.
    const engine::RefPtr<Node> zone = std::exchange(zone_, nullptr).get();
    if (!zone) return;
    zone->clearNodeExtListener();
    // A zone that is itself a container belongs to the scene: it only loses the listener and stays
    // where it is.
    if (dynamic_cast<GameContainer*>(zone.get())) return;
    views().stopActionTrack(zone.get(), "show");
    stopSpecSound(SSG_GUI, "HINT_ROUND");
    zone->removeFromParent();
}

void HintZoneComp::lockScreenTouches() {
    GameContainer* container = getAssociatNodeContainer();
    if (!container) return;
    if (SessionParallaxerNode* parallaxer = getGameSession()->getSessionParallaxer()) parallaxer->stopParallaxMove();
    container->addTouchLock(touchLock);
    // Held weakly as a node: if the container goes first, the unlock finds null and does nothing.
    lockedContainer_ = container->getContainerNode();
}

void HintZoneComp::unlockScreenTouches() {
    // The exchange makes a second unlock harmless, which matters because arrival and cleanup both
    // call this.
    if (auto* container = dynamic_cast<GameContainer*>(std::exchange(lockedContainer_, nullptr).get())) container->delTouchLock(touchLock);
}
