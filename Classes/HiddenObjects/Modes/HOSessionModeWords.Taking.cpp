/*
 * A find runs from the touch to the landing on its panel. takeHiddenObject marks the object as
 * taken; onHiddenObjectTaken finds the panel, saves what comes next there, and sends the object
 * off. The flight's last action calls onHOTakenAnimEnded, which clears it out of takeAnimations_
 * and starts the panel's turn. The round is over only when all is taken, no panel is playing and
 * none has a name left, so the landing and the panel's last animation both come before
 * completeIfAtRest succeeds.
 */
#include "Classes/HiddenObjects/Modes/HOSessionModeWords.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/particles/BMagicParticle.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/text/Label.h"

using namespace sessions;
using namespace engine;

namespace {

constexpr float growTime = 0.5f, growth = 1.3f, shadowFadeTime = 0.3f;
constexpr float timeAcrossScreenHeight = 0.5f;

std::string flightLock(const std::string& name) { return "HO_TAKEN_ANIM_" + dataHelper::upperCase(name); }

} // namespace

// --- The find

void HOSessionModeWords::takeHiddenObject(HiddenObject* object) {
    if (!object) return;
    const sUIPanel* panel = getPanelByObjName(object->getObjectName());
    // HOM_WORDS is the one mode where a take has to be paid for; if that fails, the object stays
    // as it was.
    if (currentHOMode() != HOM_WORDS || InventorySystem::getInstance().payForHOTaken()) {
        object->setIsTouchEnabled(false);
        object->setIsObjectTaken(true, true);
    }
    if (!panel || panels_.empty()) return;
    // The turn moves on by counting what is untaken, so this has to follow setIsObjectTaken.
    updateSequencePanelIndex(*panel);
    if (isModifierActive(HOGM_SEQUENCE)) updateGatherablePanels();
}

void HOSessionModeWords::onHiddenObjectTaken(HiddenObject* object, const std::string& name) {
    HOSessionModeBase::onHiddenObjectTaken(object, name);
    if (!object) return;
    lockMemoriesHintForLastOfPage(name);
    sUIPanel* panel = getPanelByObjName(name);
    if (!panel && HiddenObject::isInDebug()) panel = borrowPanelForDebug(name);
    if (!panel) return takeUnlisted(*object->getVisualNode(), name);

    sHOTakeAnimData& flight = takeAnimations_[name];
    flight.visualNode = object->getVisualNode();
    // The skeletons are left as they are, so that the warning or the glow can be paused where it
    // stands.
    stopPanelAnimations(*panel, false);
    // An object without a parent lands within this call and takes its entry out of
    // takeAnimations_, so flight must not be used after it.
    runReplacePanelAnimation(*panel, flight, name);
    if (isModifierActive(HOGM_BLITZ)) checkReplacingPanel(*panel);
    if (isLucky(*panel)) onLuckyObjectTaken(*panel);

    if (!isAllGHOTaken()) return;
    lockMainGui(); // until the scene goes: nobody may leave before the reward
    const bool isListStill = std::ranges::none_of(panels_, [](const sUIPanel& other) { return other.panelNode->getNumberOfRunningActions() > 0; });
    // With panels in motion, the end of their animations reports it through completeIfAtRest.
    if (isListStill) reportAllTaken();
}

// Until a panel has shown something new, there would be nothing to point at.
void HOSessionModeWords::lockMemoriesHintForLastOfPage(const std::string& name) {
    const auto isDone = [&](const sUIPanel& panel) { return panel.objectName.empty() || panel.objectName.starts_with(kindOf(name)); };
    const bool endsPage = isModifierActive(HOGM_SEQUENCE) && std::ranges::all_of(panels_, isDone);
    // With HOGM_DOUBLE_TIME one other object must be in the air already, or two in HOM_MEM_PAIRS;
    // this find has no flight yet.
    const bool emptiesBoth = isModifierActive(HOGM_DOUBLE_TIME) && getHOsInAnimCount() > (currentHOMode() == HOM_MEM_PAIRS ? 1 : 0);
    if (hud() && (endsPage || emptiesBoth)) hud()->lockGuiElement(MGE_BTN_HO_MEM_HINT);
}

HOSessionModeWords::sUIPanel* HOSessionModeWords::borrowPanelForDebug(const std::string& name) {
    if (panels_.empty()) return nullptr;
    // A panel of the same kind is preferred, then an empty one, then the first.
    auto panel = std::ranges::find_if(panels_, [&](const sUIPanel& each) { return showsKindOf(each, name); });
    if (panel == panels_.end()) panel = std::ranges::find(panels_, "", &sUIPanel::objectName);
    if (panel == panels_.end()) panel = panels_.begin();
    panel->panelNode->setVisible(true);
    panel->panelNode->setOpacity(255);
    if (panel->labelNode) panel->labelNode->setVisible(false);
    panel->objectName = name;
    return &*panel;
}

// A script has taken it before the list came to it.
void HOSessionModeWords::takeUnlisted(Node& node, const std::string& name) {
    clearGHObject(name);
    node.removeFromParent();
    // A panel may have it saved as its next object, though it does not show it yet.
    for (const sUIPanel& panel : panels_)
        if (getGHObjNameForUIPanel(panel) == name) setGHObjNameForUIPanel(panel, followingGHObjName(name));
    // No flight and no landing will follow, so the end is tested here.
    completeIfAtRest();
}

std::string HOSessionModeWords::followingGHObjName(const std::string& name) const {
    // A set keeps the name while any of it is left, so the panel goes on asking for it: with 3 in
    // the set and 1 taken, name comes back.
    if (const sGHObjInfo* taken = getGHObjInfo(name); taken && !taken->setName.empty() && getNonTakenItemsCountForSet(taken->setName) > 0) return name;
    const sGHObjInfo* next = getNextNonTakenGHObjInfoByTakenHOName(name);
    if (!next) next = getNextNonTakenGHObjInfo();
    return next ? next->info.id : emptyPanelName;
}

void HOSessionModeWords::runReplacePanelAnimation(sUIPanel& panel, sHOTakeAnimData& flight, const std::string& name) {
    const std::string next = followingGHObjName(name);
    bool classicEnd = true;
    if (isModifierActive(HOGM_SEQUENCE)) {
        // In a sequence the panel turns at the landing only while its set has more to find; else
        // it goes dark and waits for the page. A pair is left to wait in either case.
        classicEnd = currentHOMode() != HOM_MEM_PAIRS && getNonTakenItemsCountForSet(panel.objectName) > 0;
        // It waits for its panel's turn.
        if (const sGHObjInfo* waiting = next != name ? getGHObjInfo(next) : nullptr)
            for (const sGHObjInfo* member : getMembers(listedAs(*waiting))) setGHOGatherable(member->info.id, false);
    }
    // Only the saved name changes. panel.objectName stays until the landing, which finds the panel
    // by it.
    setGHObjNameForUIPanel(panel, next);
    playHOTakenAnimation(flight, name, panel.panelNode->convertToWorldSpace(middleOf(panel.panelNode->getContentSize())), classicEnd);
}

// --- The flight

void HOSessionModeWords::playHOTakenAnimation(sHOTakeAnimData& flight, const std::string& name, const Vec2& target, bool classicEnd) {
    Node& node = *flight.visualNode;
    if (!node.getParent()) return onHOTakenAnimEnded(name, classicEnd);
    if (getHintGHObjInfoVec().empty() && !isThereRecordedNonTakenItemsInContainer(getCurContainerName())) locker_.addLock(flightLock(name));
    // The trail takes its parent and position from the node, so it is made before both move to the
    // list bar.
    createAndSetupHOTakenAnimPtc(flight);

    // Until now a skeleton may have drawn it.
    node.setVisible(true);
    node.setOpacity(255);
    for (const auto& child : node.getChildren()) {
        if (child->getName() == "SHADOW") child->runAction(fadeOut(shadowFadeTime));
        if (child->getName() == "PATCH") child->setVisible(false);
    }
    if (hud()) {
        hud()->putNodeToHiddenListBar(&node, currentHOMode());
        hud()->putNodeToHiddenListBar(flight.particle.get(), currentHOMode());
    }
    runHOTakenAnimActions(flight, name, target, classicEnd);
}

void HOSessionModeWords::createAndSetupHOTakenAnimPtc(sHOTakeAnimData& flight) {
    const auto trail = BMagicParticle::createWithEmitterName("ho_fly");
    if (!trail) return;
    Node& node = *flight.visualNode;
    node.getParent()->addChild(trail, node.getLocalZ() - 1);
    trail->setPosition(node.getPosition());
    trail->setAnchorPoint(node.getAnchorPoint());
    trail->setScale(SceneHelper::getContentScaleFactor());
    trail->setIsLooped(true);
    flight.particle = trail;
}

void HOSessionModeWords::runHOTakenAnimActions(sHOTakeAnimData& flight, const std::string& name, const Vec2& target, bool classicEnd) {
    Node& node = *flight.visualNode;
    // This is measured after the move to the list bar, since the position is relative to the
    // parent.
    const Vec2 way = target - node.getParent()->convertToWorldSpace(node.getPosition());
    // The time grows with the distance, so all objects fly equally fast: half a screen height
    // takes 0.25 seconds.
    const float seconds = way.length() / screenSize().height * timeAcrossScreenHeight;

    // The factor goes on the node's own scale, so a mirrored object at -1 grows to -1.3.
    const auto grow = scaleTo(growTime, growth * node.getScaleX(), growth * node.getScaleY());
    node.runAction(sequence(eased({Ease::PowerOut, 2}, grow), call([this] { onHOStartFly(); }),
                            spawn(moveBy(seconds, way), eased({Ease::PowerIn, 4}, scaleTo(seconds, 0))),
                            call([this, name, classicEnd] { onHOTakenAnimEnded(name, classicEnd); })));
    // The trail waits while the object grows, then moves by the same way in the same time, so the
    // two stay together.
    if (auto* trail = static_cast<BMagicParticle*>(flight.particle.get()))
        trail->runAction(sequence(delay(growTime), call([trail] { trail->play(); }), moveBy(seconds, way), call([trail] { trail->stop(); })));
    lastTakeAnimation_ = name;
}

void HOSessionModeWords::onHOStartFly() {
    stopSpecSound(SSG_HO_ITEMS, "HOS_ITEM_FLY");
    playSpecSound(SSG_HO_ITEMS, "HOS_ITEM_FLY");
}

void HOSessionModeWords::hideActiveAnimTakenHiddenObject() {
    const sHOTakeAnimData* flight = findById(takeAnimations_, lastTakeAnimation_);
    if (!flight) return;
    flight->visualNode->setVisible(false);
    if (flight->particle) flight->particle->setVisible(false);
}

void HOSessionModeWords::clearHOTakeAnimData(const sHOTakeAnimData& flight) {
    clearGHObject(flight.visualNode->getName());
    flight.visualNode->removeFromParent();
    if (flight.particle) flight.particle->removeFromParent();
}

// --- The landing

void HOSessionModeWords::onHOTakenAnimEnded(const std::string& landed, bool classicEnd) {
    const std::string name = landed; // it may go with the flight's action
    locker_.delLock(flightLock(name));
    lastTakeAnimation_.clear();
    // The panel is looked up first: a member of a set is found through its object info, which may
    // go with the flight.
    sUIPanel* panel = getPanelByObjName(name);
    if (const auto flight = takeAnimations_.extract(name)) clearHOTakeAnimData(flight.mapped());
    setGHORecorded(name, false);
    if (!panel) return;

    // Out of takeAnimations_, the object no longer counts as flying. Of a pair with one landed and
    // one in the air this gives 1, and the name stays.
    if (getNonRegisteredItemsCountForSet(panel->objectName) == 0) panel->objectName.clear();
    if (const sGHObjInfo* next = getSavedObject(*panel)) setGHORecordedByInfo(*next);
    if (isLucky(*panel)) {
        playLuckyReceiveAnimation(*panel);
        stopPanelAnimations(*panel, true);
        luckyPanelIndex_ = -1;
    }
    // Two objects of a set may land shortly after each other; the second must not restart the
    // panel's turn.
    if (classicEnd && !panel->isPlayingOrAwaiting({REMOVE_ITEM_LABEL, CLASSIC_ITEM_RECEIVED})) turnToNextObject(*panel, name);
    else if (isModifierActive(HOGM_SEQUENCE)) waitForNextPage(*panel);
}

void HOSessionModeWords::turnToNextObject(sUIPanel& panel, const std::string& taken) {
    if (!getSavedObject(panel) && HiddenObject::isInDebug()) {
        const Names spawned = getAllSpawnedItems();
        const auto alike = std::ranges::find_if(spawned, [&](const std::string& name) { return name.find(kindOf(taken)) != std::string::npos; });
        if (alike != spawned.end()) setGHObjNameForUIPanel(panel, panel.objectName = *alike);
    }
    stopPanelAnimations(panel, true);
    if (getSavedObject(panel)) runAnimationOnPanel(panel, {REMOVE_ITEM_LABEL, CLASSIC_ITEM_RECEIVED, UPDATE_INFO});
    else runAnimationOnPanel(panel, {REMOVE_ITEM_LABEL, CLASSIC_FADEOUT});
}

void HOSessionModeWords::waitForNextPage(sUIPanel& panel) {
    updateGatherablePanel(panel);
    if (panel.isPlayingOrAwaiting({REMOVE_ITEM_LABEL, SEQUENCE_ITEM_RECEIVED, SEQUENCE_ALL_SWITCH})) return;
    // canShowNextPanels holds only with all panels idle, so there is nothing to stop then.
    if (!canShowNextPanels()) stopPanelAnimations(panel, true);
    runAnimationOnPanel(panel, {REMOVE_ITEM_LABEL, SEQUENCE_ITEM_RECEIVED});
}

// --- The end

void HOSessionModeWords::reportAllTaken() {
    stopTimer(replaceTimer);
    lockMainGui();
    notifyListenerSessionModeAllHOsTaken();
}

bool HOSessionModeWords::completeIfAtRest() {
    if (!std::ranges::all_of(panels_, [](const sUIPanel& panel) { return panel.isIdle() && panel.objectName.empty(); }) || !isAllGHOTaken()) return false;
    reportAllTaken();
    notifyListenerSessionModeHidenCompleted();
    return true;
}
