/*
 * Turns touches, drags and close-up events into changes of the records that a room has added. Taps
 * and swipes are offered to the lids first and reach the room's hooks if no lid claims the
 * catcher. A drag runs from lift to a drop or a return, with drag_ marking the one under way. A
 * lid's move keeps it in moving_ until its animation ends, and update derives catchers, objects
 * and resting tracks from that set and the saved flag. Since a close-up's nodes are found only
 * while it is open, its updates run again each time it opens.
 */
#include "Classes/HiddenObjects/HORoom.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/core/Text.h"
#include "engine/skeleton/AnimationState.h"

#include <sstream>

using engine::Node;

void HORoom::onSessionLogicOpened(Name sceneID, const BValue::Map& params, GameSession* session) {
    HOSessionLogic::onSessionLogicOpened(sceneID, params, session);
    onRoomOpened();
}

// The lock's name contains the session's scene ID, so the button is released before the base class
// closes the session.
void HORoom::onSessionLogicClosed(Name sceneID, GameSession* session, Name nextSceneID) {
    unlockHintBtn();
    endSounding();
    HOSessionLogic::onSessionLogicClosed(sceneID, session, nextSceneID);
}

void HORoom::onCloseupBeforeOpened(Name name, GameCloseup* closeup) {
    HOSessionLogic::onCloseupBeforeOpened(name, closeup);
    for (const Drag& drag : drags_)
        if (drag.in == name) hideCarried(drag);
    for (const Double& drawn : doubles_)
        if (drawn.node.isInCloseup) showDouble(drawn);
    for (const auto& [in, update] : updates_)
        if (in == name) update();
}

void HORoom::onCloseupBeforeClosed(Name name, GameCloseup* closeup) {
    HOSessionLogic::onCloseupBeforeClosed(name, closeup);
    // The carried node may belong to this close-up, so the drag is stopped before the close-up
    // goes.
    stopDragNodeByDragger();
}

void HORoom::onBlackBarStart(Name text) {
    if (remarks_.contains(text)) reportCustomHOInteractionMetric(remarks_.at(text), 0);
}

// --- Small things

bool HORoom::pay(Price price) {
    InventorySystem& inventory = InventorySystem::getInstance();
    switch (price) {
    case Price::Interaction: return inventory.payForHoSceneInteraction();
    case Price::Combination: return inventory.payForHoSceneCombination();
    case Price::Multiple: return inventory.payForHoSceneMultiple();
    // Price::Free ends here: nothing is charged and the answer is yes.
    default: return true;
    }
}

bool HORoom::canPay(Price price) {
    InventorySystem& inventory = InventorySystem::getInstance();
    switch (price) {
    case Price::Interaction: return inventory.checkEnergyForHoInteraction();
    case Price::Combination: return inventory.checkEnergyForHoCombination();
    case Price::Multiple: return inventory.checkEnergyForHoSceneMultiple();
    default: return true;
    }
}

// Only the last character is read, so TPL_12 would give 2. An empty ID gives 0.
int HORoom::templateNumber() const { return getTemplateID().empty() ? 0 : engine::toInt(getTemplateID().substr(getTemplateID().size() - 1)); }

void HORoom::lockHintBtn() {
    // The HUD is checked first, so without one the flag stays false and a later call can still
    // lock. Repeated calls add a single lock.
    if (sessions::hud() && !std::exchange(locksHintBtn_, true)) sessions::hud()->addGuiElementLock(MGE_BTN_HINT, getSessionSceneID() + "_LOCK");
}

void HORoom::unlockHintBtn() {
    // Here the flag is cleared first, so it doesn't stay set when the HUD is already gone.
    if (std::exchange(locksHintBtn_, false) && sessions::hud()) sessions::hud()->delGuiElementLock(MGE_BTN_HINT, getSessionSceneID() + "_LOCK");
}

void HORoom::keepSounding(Name sound) {
    constexpr float lingers = 0.3f;
    // The same sound isn't started again while it lasts, but each call restarts the timer: calls
    // at 0, 0.2 and 0.4 seconds let it end at 0.7.
    if (std::exchange(sounding_, sound) != sound) playSound(sound);
    Node* scene = getContainer()->getContainerNode();
    scene->unschedule("CLOCK_SOUND_UPDATE");
    scene->scheduleOnce("CLOCK_SOUND_UPDATE", lingers, [this](float) { endSounding(); });
}

void HORoom::endSounding() {
    // Both the timer and the closing of the room come here, so the name is emptied and a second
    // call finds nothing to stop.
    if (!sounding_.empty()) stopSound(std::exchange(sounding_, {}));
}

void HORoom::runTutorial(Name tutorial) { TutorialsSystem::getInstance().runTutorial(tutorial); }

HORoom::Thing HORoom::thing(Name closeup, Name name) const {
    if (closeup.empty()) return name;
    return checkCUName(closeup) ? cu(name) : Thing("");
}

// --- Objects and catchers

void HORoom::setGatherable(const Strings& objects, bool gatherable) {
    for (Name object : objects) {
        if (!isHOCanBeTaken(object)) continue;
        // The hint goes out only as the object changes from gatherable to not, so repeated updates
        // don't interrupt it again.
        if (!gatherable && isHOGatharable(object)) interruptHintToNode(getNodeToHint(object));
        setHOGatherable(object, gatherable);
    }
}

bool HORoom::isAnyLeft(const Strings& objects) const {
    return std::ranges::any_of(objects, [this](Name object) { return isHOCanBeTaken(object); });
}

bool HORoom::isAnyListed(const Strings& objects) const {
    return std::ranges::any_of(objects, [this](Name object) { return isHORecorded(object) && isHOCanBeTaken(object); });
}

void HORoom::setTouchable(const Thing& thing, bool touchable, Name gesture) {
    auto* catcher = nodeOf<QVCatcherNode>(thing);
    // A catcher in a close-up that isn't open is not found; its state is set when the close-up
    // opens and the updates run.
    if (!catcher) return;
    setEnabled(catcher, touchable);
    if (!touchable) return interruptHintToNode(catcher);
    if (gesture.empty()) return catcher->enableAllGestures();
    catcher->disableAllGestures();
    catcher->enableGesture(gesture);
}

void HORoom::showDouble(const Double& drawn) {
    if (drawn.slots.empty()) setShown(drawn.node, isToBeSeen(drawn.object));
    for (Name slot : drawn.slots) setSlotShown(drawn.node, slot, isToBeSeen(drawn.object));
    // The object's own node is hidden only if its double is really there, or nothing of the object
    // would be seen.
    if (drawn.standsIn && isToBeSeen(drawn.object) && nodeOf(drawn.node)) hide(drawn.node.isInCloseup ? cu(drawn.object) : Thing(drawn.object));
}

void HORoom::onHiddenObjectTaken(HiddenObject* object) {
    if (!object) return;
    const std::string name = object->getObjectName();
    // Works on a copy, as the path is rewritten for this call alone: for an object KEY, the node
    // KEY/shine becomes the child shine of the object's visual node.
    for (Double drawn : doubles_) {
        if (drawn.object != name) continue;
        // What hangs under the object has left the scene with it.
        if (drawn.node.name.starts_with(name + "/")) drawn.node = getChildByPath(object->getVisualNode(), drawn.node.name.substr(name.size() + 1));
        showDouble(drawn);
    }
    onFound(name);
}

// --- Taps and swipes

void HORoom::onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) { onCloseupCatcherClickUp({}, nullptr, catcher, touch, event); }

void HORoom::onCloseupCatcherClickUp(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher && !workLid(closeup, catcher->getName())) onTap(catcher->getName());
}

void HORoom::onCatcherGestureCompleted(QVCatcherNode* catcher, eQVCatcherType type, Name gesture, Touch*, Event*) {
    if (!catcher) return;
    Name name = catcher->getName();
    if (type == eQVCatcherType::CLOSEUP) return void(openCloseup(engine::lowerCase(catcher->getCustomID()), calculateCatcherStartPos(name)));
    // Lids have the first say. After them, cr_cu_box loses its first 3 characters and cu_box is
    // opened; if that fails, the swipe goes to the room.
    if (workLid({}, name)) return;
    // A close-up that only a swipe opens has a catcher of the plain kind.
    if (!name.starts_with("cr_cu_") || !openCloseup(name.substr(3), calculateCatcherStartPos(name))) onSwipe(name, gesture);
}

void HORoom::onCloseupCatcherGestureCompleted(Name closeup, GameCloseup*, QVCatcherNode* catcher, eQVCatcherType, Name gesture, Touch*, Event*) {
    if (catcher && !workLid(closeup, catcher->getName())) onSwipe(catcher->getName(), gesture);
}

// --- Lids and props

void HORoom::addOne(const Lid& lid) {
    // The address is kept and also serves as the lid's identity in moving_ and in Drag::opens, so
    // a lid must neither move nor die before the room does.
    lids_.push_back(&lid);
    updates_.emplace(lid.in, [this, &lid] { update(lid); });
    update(lid);
}

bool HORoom::workLid(Name closeup, Name catcher) {
    for (const Lid* lid : lids_) {
        if (lid->in != closeup || (catcher != lid->opener && catcher != lid->closer)) continue;
        // One catcher may serve both ways, and the lid's state decides which. Paying is the last
        // condition, so a lid that is open or moving costs nothing.
        if (catcher == lid->closer && isOpen(*lid)) move(*lid, false);
        else if (catcher == lid->opener && isShut(*lid) && pay(lid->price)) move(*lid, true);
        // The touch counts as used even if the lid is moving or couldn't be paid for, so it never
        // reaches onTap or onSwipe.
        return true;
    }
    return false;
}

void HORoom::move(const Lid& lid, bool open) {
    lid.saved.set(open);
    moving_.insert(&lid);
    playSound(open ? lid.openSound : lid.closeSound);
    if (!lid.liesOver.empty()) stopHint(catcherOf(lid.liesOver));
    if (!lid.interaction.empty()) reportCustomHOInteractionMetric(lid.interaction, open ? 1 : 2);
    // The flag is saved and the lid is in moving_ by now, so this switches its catchers off for
    // the length of the move.
    update(lid);
    if (lid.onMove) lid.onMove(open);

    Name track = open ? lid.tracks.opening : lid.tracks.closing;
    Thing last("");
    // Each round plays the skeleton of the round before, which leaves the last one for playMove
    // and its callback. With A, B and C, the loop plays nothing, A and B, and playMove plays C.
    for (Name skeleton : lid.skeletons) play(std::exchange(last, thing(lid.in, skeleton)), track, lid.tracks.index);
    playMove(&lid, last, track, lid.locks, [this, &lid] { update(lid); }, lid.tracks.index);
}

void HORoom::playMove(const void* record, const Thing& skeleton, Name track, bool locks, Then atRest, int index) {
    Playing playing = play(skeleton, track, index);
    if (locks) playing.locked();
    // The record must leave moving_ before atRest runs, or the update in it would still see a move
    // and leave the catchers off.
    playing.then([this, record, atRest = std::move(atRest)] {
        moving_.erase(record);
        atRest();
    });
}

void HORoom::rest(const Thing& skeleton, Name track, bool once, int index) {
    if (once) stand(skeleton, track, index);
    else if (index < 0) loop(skeleton, track);
    else loop(skeleton, track, index);
}

void HORoom::stand(const Thing& thing, Name track, int index) {
    const auto* skeleton = nodeOf<BSpineAnimation>(thing);
    // An index of -1 means no particular track, and track 0 is looked at then. If the animation is
    // already there and not looped it is left alone, or each update would start it afresh.
    const engine::TrackEntry* current = skeleton ? skeleton->getCurrent(std::max(index, 0)) : nullptr;
    if (!current || current->isLooped() || current->getAnimation().name != track) play(thing, track, index);
}

void HORoom::update(const Lid& lid) {
    const Lid::Tracks& tracks = lid.tracks;
    Name track = lid.saved ? tracks.open : tracks.shut;
    // While the lid moves, its animation must not be replaced by a rest. An empty track name
    // leaves the skeletons as they are.
    for (Name skeleton : isMoving(&lid) || track.empty() ? Strings() : lid.skeletons)
        rest(thing(lid.in, skeleton), track, lid.saved ? tracks.openOnce : tracks.shutOnce, tracks.index);

    const bool works = !lid.works || lid.works();
    // If one catcher both opens and closes, just one of these two lines runs; otherwise the second
    // would switch off what the first had switched on.
    if (lid.opener != lid.closer || !lid.saved) setTouchable(thing(lid.in, lid.opener), works && isShut(lid), lid.openSwipe);
    if (lid.opener != lid.closer || lid.saved) setTouchable(thing(lid.in, lid.closer), works && isOpen(lid), lid.closeSwipe);

    for (const Drag& tool : drags_) {
        // The tool in the player's hand is left out, as its part would otherwise reappear at its
        // place while it is being carried.
        if (tool.opens != &lid || &tool == drag_) continue;
        showPart(tool, !lid.saved);
        for (Name catcher : {tool.catcher, tool.remark}) setTouchable(thing(tool.in, catcher), works && isShut(lid));
    }

    // The flag changes as a move begins, isOpen only when it ends. On closing both are false at
    // once, so the objects are out of reach from the start of that move.
    const bool givesWay = lid.atOnce ? bool(lid.saved) : isOpen(lid);
    setGatherable(lid.holds, givesWay);
    setGatherable(lid.hides, isShut(lid));
    if (!lid.leadsTo.empty()) setReachable(lid.leadsTo, givesWay);
    if (lid.show) lid.show();
}

// --- Drags

void HORoom::addOne(const Drag& drag) {
    // A deque doesn't move its elements when one is added at the end, so drag_ can point into it.
    drags_.push_back(drag);
    hideCarried(drag);
    // The lid may have been updated before this tool was known; a second update shows or hides the
    // tool's part to match.
    if (drag.opens) update(*drag.opens);
}

void HORoom::hideCarried(const Drag& drag) {
    // If the part itself is carried, hiding it here would remove it from its place.
    if (drag.carried != drag.part) hide(carriedBy(drag));
}

HORoom::Thing HORoom::carriedBy(const Drag& drag) const { return thing(drag.in, drag.carried.empty() ? drag.part + "_drag" : drag.carried); }

void HORoom::onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event*) {
    if (catcher && touch) lift({}, *catcher, *touch);
}

void HORoom::onCloseupCatcherClickDown(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) {
    if (catcher && touch) lift(closeup, *catcher, *touch);
}

void HORoom::lift(Name closeup, QVCatcherNode& catcher, const Touch& touch) {
    // Several drags may share a catcher; the first whose canLift allows it is taken.
    const auto drag = std::ranges::find_if(drags_, [&](const Drag& each) {
        return each.in == closeup && each.catcher == catcher.getName() && (!each.canLift || each.canLift());
    });
    if (drag == drags_.end() || !isDraggerEmpty()) return;
    Node* node = nodeOf(carriedBy(*drag));
    if (!node || !canPay(drag->price)) return;

    // Set before the hooks run, so that an update of the lid from onLift already passes over this
    // tool.
    drag_ = &*drag;
    dragHome_ = node->getPosition();
    stopHint(&catcher);
    stopHint(thing(closeup, drag->part));
    showPart(*drag, false);
    // Must follow showPart: where the carried node is the part itself, it has just been hidden.
    node->setVisible(true);
    playSound(drag->liftSound);
    if (drag->onLift) drag->onLift();

    constexpr auto tracking = eDragTrackingType::NODE_ANCHOR_OR_TOUCH;
    // canDrop is asked once, at the lift. If it refuses, the drag starts without a destination.
    const Strings to = !drag->canDrop || drag->canDrop() ? drag->to : Strings();
    if (to.size() > 1 || !drag->decoys.empty()) startMultipleDestDragger(touch.location, node, &catcher, to, drag->decoys, tracking);
    else startDragNodeByDragger(touch.location, node, &catcher, to.empty() ? "" : to.front(), tracking);
    if (!drag->interaction.empty()) reportCustomHOInteractionMetric(drag->interaction, drag->step);
}

void HORoom::showPart(const Drag& drag, bool shown) {
    if (drag.slotOf.empty()) setShown(thing(drag.in, drag.part), shown);
    else setSlotShown(thing(drag.in, drag.slotOf), drag.part, shown);
    for (Name shadow : drag.shadows) setShown(thing(drag.in, shadow), shown);
}

const HORoom::Drag* HORoom::endDrag(Node* node) {
    if (!drag_ || !node) return nullptr;
    node->setVisible(false);
    // The dragger has moved the node, so it goes back to where the next lift must find it.
    node->setPosition(dragHome_);
    return std::exchange(drag_, nullptr);
}

void HORoom::onMultipleDraggerSuccessDragNodeToDestPoly(Node* node, Name polygon) {
    // Payment comes before endDrag, because the return needs drag_ still set to put the part back
    // if the energy has run out on the way.
    if (drag_ && !pay(drag_->price)) return onDraggerReturnDragNodeToOrigin(node);
    const Drag* drag = endDrag(node);
    if (!drag) return;
    interruptAllHints();
    playSound(drag->dropSound);
    if (!drag->interaction.empty()) reportCustomHOInteractionMetric(drag->interaction, drag->step + 1);
    // move charges nothing, so a lid opened by a tool costs the drag's price and not its own.
    if (drag->opens) move(*drag->opens, true);
    // The dragger with a single destination names no polygon, so the first of the list stands for
    // it.
    if (drag->onDropAt) drag->onDropAt(polygon.empty() ? drag->to.front() : polygon);
    if (drag->onDrop) drag->onDrop();
}

void HORoom::onMultipleDraggerFakedDrag(Node*, Name polygon) {
    // drag_ stays set, so a return after this can still restore the part.
    if (drag_ && drag_->onDecoy) drag_->onDecoy(polygon);
}

void HORoom::onDraggerReturnDragNodeToOrigin(Node* node) {
    const Drag* drag = endDrag(node);
    if (!drag) return;
    showPart(*drag, true);
    playSound(drag->backSound);
    if (drag->onBack) drag->onBack();
}

// --- Hints

void HORoom::follow(const HintRules& rules, Name closeup, Hints& hints) {
    // The order of the rules is their priority: the first that applies gives its hints and ends
    // the search.
    for (const HintRule& rule : rules) {
        // A catcher that is switched off is invisible too.
        const Node* first = rule.applies && !rule.at.empty() ? nodeOf(thing(closeup, rule.at.front())) : nullptr;
        if (!first || (rule.first == HintRule::IsTouched && !first->isVisible())) continue;
        std::istringstream actions(rule.action);
        // An action of two words separated by a blank is reported as two.
        for (std::string action; actions >> action;) generateInteractiveHintMetric(action);
        for (Name name : rule.at)
            if (Node* node = nodeOf(thing(closeup, name))) hints.push_back(createHintData(HVT_CIRCLE, node));
        return;
    }
}

const HORoom::Lid* HORoom::shutLidOver(Name closeupID) const {
    // liesOver is raised to upper case, so the ID must come in upper case. The saved flag is what
    // counts: a lid that has begun to open no longer covers its close-up.
    const auto lid = std::ranges::find_if(lids_, [&](const Lid* each) { return dataHelper::upperCase(each->liesOver) == closeupID && !each->saved; });
    return lid != lids_.end() ? *lid : nullptr;
}

void HORoom::onGenerateHitOverCONotForOpenCU(Name closeup) {
    // A covering lid without a hint action is passed over in silence.
    if (const Lid* lid = shutLidOver(closeup); lid && !lid->hint.empty()) generateInteractiveHintMetric(lid->hint);
}
