/*
 * The panels are built here from the list bar, filled when the session opens, and asked throughout
 * the round which object they show. onSetupModeUI has to come before onHOSessionOpened, which sets
 * templateID_, a part of the key of each saved name. A panel carries two names: objectName, the
 * object or set it shows now, and the saved one in the profile, which a find moves on to the next
 * object. An object answers to touch while it is both recorded and gatherable, so these flags
 * decide what can be found.
 */
#include "Classes/HiddenObjects/Modes/HOSessionModeWords.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/text/BStringManager.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

using namespace sessions;
using engine::Label;
using engine::Node;

bool HOSessionModeWords::sUIPanel::isPlayingOrAwaiting(std::initializer_list<ePanelAnimationType> types) const {
    return std::ranges::any_of(types, [this](ePanelAnimationType type) { return currentAnimation == type || std::ranges::count(animationQueue, type) > 0; });
}

BSpineAnimation* HOSessionModeWords::sUIPanel::skeleton(const std::string& name) const { return NodeHelper::getChild<BSpineAnimation>(name, panelNode.get()); }

// The label comes first where there is one. onSetupModeUI refuses panels without a face, so
// front() is valid for those in panels_.
std::vector<Node*> HOSessionModeWords::sUIPanel::faces() const {
    std::vector<Node*> nodes{labelNode, iconNode};
    std::erase(nodes, nullptr);
    return nodes;
}

HOSessionModeWords::HOSessionModeWords() = default;

HOSessionModeWords::~HOSessionModeWords() {
    // The actions hold this and references to the panels, so they are stopped before either goes.
    dropPanelsAndFlights();
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unscheduleAll(this);
}

void HOSessionModeWords::cleanupSessionMode() {
    dropPanelsAndFlights();
    HOSessionModeBase::cleanupSessionMode();
}

// The panels are the HUD's, and outlive the scene.
void HOSessionModeWords::dropPanelsAndFlights() {
    // The members are emptied first, so that what clearing a flight sets off finds no panels or
    // flights left.
    for (const sUIPanel& panel : std::exchange(panels_, {})) {
        panel.panelNode->stopAllActions();
        for (Node* face : panel.faces()) face->stopAllActions();
    }
    for (const auto& [name, flight] : std::exchange(takeAnimations_, {})) clearHOTakeAnimData(flight);
}

// --- Opening

void HOSessionModeWords::onSetupModeUI(Node* bar) {
    if (!bar) return;
    bar->setOpacity(255);
    Node* shown = bar;
    for (int level = 0; level < 3 && shown; ++level, shown = shown->getParent()) shown->setVisible(true);

    panels_.clear();
    // Panels are counted from panel_1 to the first number missing. One without both backgrounds
    // and a face is left out and uses up no index: if panel_2 is refused, panel_3 gets index 1.
    for (int number = 1; Node* node = bar->getChildByName("panel_" + std::to_string(number)); ++number) {
        sUIPanel panel;
        panel.panelNode = node;
        panel.activeBackground = node->getChildByName("background_active");
        panel.inactiveBackground = node->getChildByName("background_not_active");
        panel.labelNode = NodeHelper::getChild<Label>("label", node);
        panel.iconNode = NodeHelper::getChild<engine::Sprite>("icon", node);
        if (auto* turn = NodeHelper::getChild<Label>("number", node)) {
            turn->setVisible(isModifierActive(HOGM_SEQUENCE));
            turn->setString(std::to_string(number));
        }
        if (panel.iconNode) panel.iconNode->setScale(1);
        if (!panel.activeBackground || !panel.inactiveBackground || panel.faces().empty()) continue;

        panel.panelIndex = static_cast<int>(panels_.size());
        if (panel.labelNode) panel.labelNode->setOpacityModifiesColor(true);
        stopPanelAnimations(panel, true);
        panels_.push_back(std::move(panel));
    }
    setupTimer(luckyStartTimer);
}

void HOSessionModeWords::onHOSessionOpened(HOSessionLogic* logic) {
    if (!logic) return;
    luckyShown_ = false;
    templateID_ = logic->getTemplateID();
    if (hud()) locker_.addLockersTracker(hud()->getHintButtonLockersTracker());

    // What was saved comes first, or an empty panel would take what a later one has.
    std::vector<sUIPanel*> empty;
    for (sUIPanel& panel : panels_) {
        panel.panelNode->setVisible(false);
        const sGHObjInfo* saved = getSavedObject(panel);
        // A saved object is also dropped if an earlier panel in this loop has recorded it or
        // nothing of its set is left.
        if (!saved || !saved->recordable || saved->recorded || getNonTakenItemsCountForSet(listedAs(*saved)) == 0) {
            empty.push_back(&panel);
            continue;
        }
        setGHOPreSeted(saved->info.id, true);
        showAtOnce(panel, *saved);
    }
    for (sUIPanel* panel : empty) {
        const sGHObjInfo* next = getNextNonTakenGHObjInfo();
        setGHObjNameForUIPanel(*panel, next ? next->info.id : emptyPanelName);
        if (next) showAtOnce(*panel, *next);
        else showBackground(*panel, false);
    }
    updateGatherablePanels();

    if (!HiddenObject::isInDebug()) return;
    for (sUIPanel& panel : panels_) {
        panel.panelNode->setVisible(true);
        showBackground(panel, true);
        if (panel.labelNode) panel.labelNode->setVisible(false);
    }
}

void HOSessionModeWords::showAtOnce(sUIPanel& panel, const sGHObjInfo& object) {
    panel.panelNode->setVisible(true);
    // A fade-out or a shrink may have left the nodes unseen, and they are used again.
    for (const auto& node : {panel.panelNode, panel.activeBackground, panel.inactiveBackground}) node->setOpacity(255);
    for (Node* face : panel.faces()) {
        face->setOpacity(255);
        face->setScale(1);
    }
    if (panel.labelNode) panel.labelNode->setVisible(true);
    // updateObject, called from the next line, lets only recorded objects be touched.
    setGHORecordedByInfo(object);
    updatePanelAndObjWithInfo(panel, object);
    updatePanelBackground(panel, object);
}

void HOSessionModeWords::updatePanelWithNewDebugObject(sUIPanel& panel, const std::string& name) {
    if (const sGHObjInfo* object = getGHObjInfo(name)) {
        showAtOnce(panel, *object);
        showBackground(panel, true);
    }
}

// --- Which panel has what

HOSessionModeWords::sUIPanel* HOSessionModeWords::getPanelByObjName(const std::string& name) {
    const sGHObjInfo* object = getGHObjInfo(name);
    // A set's panel is found by any of its members. Empty panels are passed over, since an object
    // of no set would match them by its empty setName.
    for (sUIPanel& panel : panels_)
        if (!panel.objectName.empty() && (panel.objectName == name || (object && panel.objectName == object->setName))) return &panel;
    return nullptr;
}

HOSessionModeWords::sUIPanel* HOSessionModeWords::getPanelByIndex(int index) {
    const auto panel = std::ranges::find(panels_, index, &sUIPanel::panelIndex);
    // -1 stands for no panel and also marks the panels centralizePanels has put out of use, so it
    // must not match.
    return index >= 0 && panel != panels_.end() ? &*panel : nullptr;
}

std::string HOSessionModeWords::getGHObjNameForUIPanel(const sUIPanel& panel) const {
    return profile().getSessionString(templateID_ + "!" + panel.panelNode->getName(), "");
}

void HOSessionModeWords::setGHObjNameForUIPanel(const sUIPanel& panel, const std::string& name) {
    profile().setSessionString(templateID_ + "!" + panel.panelNode->getName(), name);
    setGHOPreSeted(name, true);
}

bool HOSessionModeWords::isObjectPlacedOnPanel(const std::string& name) const {
    return std::ranges::any_of(panels_, [&](const sUIPanel& panel) { return showsKindOf(panel, name); });
}

// An object in flight still counts. Of a set of 3 with one landed and one in the air this gives 2,
// where getNonTakenItemsCountForSet gives 1.
int HOSessionModeWords::getNonRegisteredItemsCountForSet(const std::string& name) const {
    return static_cast<int>(std::ranges::count_if(getMembers(name), [this](const sGHObjInfo* member) { return !member->taken || isHOInTakeAnim(member->info.id); }));
}

int HOSessionModeWords::getNonTakenItemsCountForSet(const std::string& name) const {
    return static_cast<int>(std::ranges::count(getMembers(name), false, &sGHObjInfo::taken));
}

void HOSessionModeWords::setGHORecordedByInfo(const sGHObjInfo& object) {
    for (const sGHObjInfo* member : getMembers(listedAs(object))) setGHORecorded(member->info.id, true);
}

// --- What a panel shows

void HOSessionModeWords::updatePanelOf(const std::string& name) {
    sUIPanel* panel = getPanelByObjName(name);
    if (panel && isGHObjExists(name)) updatePanelAndObjWithInfo(*panel, *getGHObjInfo(name));
}

void HOSessionModeWords::onCurContainerChanged(const std::string&) {
    // The first member stands for its set, as the background goes by the set's name.
    for (sUIPanel& panel : panels_)
        if (const Objects members = getMembers(panel.objectName); !members.empty()) updatePanelBackground(panel, *members.front());
}

void HOSessionModeWords::updatePanelAndObjWithInfo(sUIPanel& panel, const sGHObjInfo& object) {
    panel.objectName = listedAs(object);
    // In a memories scene the callers see to the background themselves.
    if (!MemoriesManager::getInstance().isCurrentlyInMemoriesHO()) updatePanelBackground(panel, object);
    if (panel.labelNode) updateLabelText(*panel.labelNode, object);
    for (const sGHObjInfo* member : getMembers(panel.objectName)) updateObject(*member);
}

void HOSessionModeWords::updateLabelText(Label& label, const sGHObjInfo& object) const {
    const BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    if (object.setName.empty()) return label.setString(strings.getString(object.info.strID));
    if (!getObjectSets().contains(object.setName)) return;
    const std::string& text = strings.getString(getObjectSets().at(object.setName).strID);
    const int left = getNonRegisteredItemsCountForSet(object.setName);
    // The number falls as objects land, not as they are found, and a last one has none: x3, x2,
    // then the text alone.
    label.setString(left < 2 ? text : text + " x" + std::to_string(left));
}

// It is lit while its object can be taken as things are.
void HOSessionModeWords::updatePanelBackground(sUIPanel& panel, const sGHObjInfo& object) const {
    // A single object has to be in the container that is open; for a set one gatherable member
    // there is enough. In a memories scene a set's panel is also lit while it plays nothing. An
    // object in flight lights its panel too.
    const bool withinReach = object.setName.empty()
        ? object.containerName == getCurContainerName() && !object.instances.empty() && object.gatherable
        : isThereGatherableSetItemsInContainer(object.setName, getCurContainerName()) ||
              (MemoriesManager::getInstance().isCurrentlyInMemoriesHO() && panel.currentAnimation == NONE);
    showBackground(panel, withinReach || isAnyInFlight(listedAs(object)));
}

void HOSessionModeWords::showBackground(sUIPanel& panel, bool active) {
    panel.activeBackground->setVisible(active);
    panel.inactiveBackground->setVisible(!active);
}

void HOSessionModeWords::updateObject(const sGHObjInfo& object) {
    for (HiddenObject* instance : object.instances) instance->setIsTouchEnabled(object.recorded && object.gatherable);
}

// --- What the modifiers allow

void HOSessionModeWords::updateGatherablePanels() {
    for (const sUIPanel& panel : panels_) updateGatherablePanel(panel);
}

void HOSessionModeWords::updateGatherablePanel(const sUIPanel& panel) {
    const Objects members = getMembers(panel.objectName);
    const auto isAskedFor = [](const sGHObjInfo* member) { return !member->taken && member->preset; };
    for (const sGHObjInfo* member : members) {
        if (isModifierActive(HOGM_SEQUENCE)) setGHOGatherable(member->info.id, panel.panelIndex == sequencePanelIndex_);
        else if (!isModifierActive(HOGM_BLITZ)) return;
        else if (currentHOMode() == HOM_MEM_PAIRS) setGHOGatherable(member->info.id, std::ranges::any_of(members, isAskedFor));
        else if (isAskedFor(member)) setGHOGatherable(member->info.id, true);
    }
}

void HOSessionModeWords::updateSequencePanelIndex(const sUIPanel& panel) {
    // The turn moves on when nothing of what the panel shows is left, and goes round: with 6
    // panels, from 5 to 0.
    if (getNonTakenItemsCountForSet(panel.objectName) == 0) sequencePanelIndex_ = (sequencePanelIndex_ + 1) % static_cast<int>(panels_.size());
}

bool HOSessionModeWords::canShowNextPanels() const {
    if (!isModifierActive(HOGM_SEQUENCE)) return true;
    // A set has had one panel, however many of it were found.
    int panelsUsed = getTakenObjectsCount();
    // Finds beyond the first of a set are taken off. With 8 taken, among them a whole set of 3, 8
    // - 2 = 6 panels are used, which ends a page of 6. For an untouched set 3 - 3 - 1 = -1 would
    // add a panel, hence the limit at 0.
    for (const auto& [name, set] : getObjectSets()) panelsUsed -= std::max(0, static_cast<int>(getMembers(name).size()) - getNonTakenItemsCountForSet(name) - 1);
    // The last page may be short, so nothing left ends it too; a count of 0 would divide by zero.
    const bool isPageDone = getMaxPanelsCount() <= 0 || panelsUsed % getMaxPanelsCount() == 0 || getRemainingItemsCount() == 0;
    return isPageDone && std::ranges::all_of(panels_, &sUIPanel::isIdle);
}

// --- Touches

void HOSessionModeWords::onHiddenObjectTouchBegan(HiddenObject* object, engine::Touch*, engine::Event*) {
    // A second finger does not replace the object of the first.
    if (!selectedObject_) selectedObject_ = object;
}

void HOSessionModeWords::onHiddenObjectTouchEnded(HiddenObject* object, engine::Touch*, engine::Event*) {
    selectedObject_ = nullptr;
    // It is the object under this touch that is taken, whatever selectedObject_ held.
    takeHiddenObject(object);
}
