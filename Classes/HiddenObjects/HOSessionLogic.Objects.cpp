#include "Classes/HiddenObjects/HOSessionLogic.h"

#include "Classes/HiddenObjects/HObjSprite.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/view/BGDInfo.h"

using namespace sessions;
using engine::Node;

namespace {

const std::string findable = "HIDDEN"; // a custom id

} // namespace

// --- How they stand

bool HOSessionLogic::isTemplateHO(const std::string& name) const { return mode_ && mode_->isGHOExistInTemplate(name); }
bool HOSessionLogic::isHOTaken(const std::string& name) const { return mode_ && mode_->isGHOTaken(name); }
bool HOSessionLogic::isTrashHO(const std::string& name) const { return mode_ && mode_->isTrashObjectExistInTemplate(name); }
bool HOSessionLogic::isHORecorded(const std::string& name) const { return mode_ && mode_->isGHORecorded(name); }
bool HOSessionLogic::isHOGatharable(const std::string& name) const { return mode_ && mode_->isGHOGatherable(name); }
bool HOSessionLogic::isAnyHOSelected() const { return mode_ && mode_->isAnyHOSelected(); }

std::vector<sGHObjInfo> HOSessionLogic::getRecordedHOList() const { return mode_ ? mode_->getRecordedHOList() : std::vector<sGHObjInfo>(); }

std::string HOSessionLogic::getNextReleatedObjectName(const std::string& name) const { return mode_ ? mode_->getNextReleatedObjectName(name) : ""; }

void HOSessionLogic::setHOGatherable(const std::string& name, bool gatherable) {
    if (mode_) mode_->setGHOGatherable(name, gatherable);
}

void HOSessionLogic::takeHOAutomatically(const std::string& name) {
    if (isHOCanBeTaken(name)) mode_->takeHOAutomatically(name);
}

// --- What is kept

bool HOSessionLogic::checkIsItemTaken(const std::string& name) const { return trackTakenObjects_ && profile().getSessionBool(takenKey(name), false); }

void HOSessionLogic::setupItemTaken(const std::string& name) { profile().setSessionBool(takenKey(name), trackTakenObjects_); }

void HOSessionLogic::onSessionSaveTagPushed() {
    // A close-up's script may push a tag of its own later, under which nothing has been found.
    if (!mode_ || !savesFinds() || getCU()) return;
    for (const std::string& name : mode_->getTemplateGHO()) mode_->setHidenObjIsTaken(name, checkIsItemTaken(name));
}

// --- Their nodes

engine::RefPtr<Node> HOSessionLogic::onBGDFactoryCreateNodeHook(const Strings&, sBGDNodeInfo& info, const std::string&, const std::string& closeup) {
    if (info.customId != findable || info.intTypeId != NT_SPRITE || !isTemplateHO(info.name)) return nullptr;
    const auto sprite = HObjSprite::create(info.creation);
    mode_->createGHObjInstance(info.name, sprite.get(), closeup);
    onHiddenObjectInstanceCreated(info.name, sprite.get());
    return sprite;
}

void HOSessionLogic::onBGDFactoryNodeConstructed(Node* node, const std::string& closeup) {
    if (!node || !mode_) return;
    if (auto* animation = dynamic_cast<BSpineAnimation*>(node)) setupConstructedSpineAnim(*animation, closeup);
    else setupConstructedHONode(*node, closeup);
}

// Whatever else bears an object's name is its clone, and goes with it.
void HOSessionLogic::setupConstructedHONode(Node& node, const std::string& closeup) {
    const std::string& name = node.getName();
    if (!mode_->isGHObjExists(name)) return;
    node.setVisible(isToBeSeen(name));
    if (!isTemplateHO(name)) return;
    if (node.getCustomID() == findable) mode_->setupGHObjInstance(name);
    else if (node.isVisible()) mode_->addGHObjClone(name, &node, closeup);
}

void HOSessionLogic::setupConstructedSpineAnim(BSpineAnimation& animation, const std::string& closeup) {
    for (const std::string& slot : animation.getSlotsNames()) {
        if (!mode_->isGHObjExists(slot)) continue;
        setSlotShown(&animation, slot, isToBeSeen(slot));
        if (isHOCanBeTaken(slot)) mode_->addGHObjClone(slot, &animation, closeup);
    }
}

void HOSessionLogic::hideHOClones(const std::string& name) {
    for (const auto& [container, clone] : mode_->getGHObjClones(name)) {
        if (dynamic_cast<BSpineAnimation*>(clone)) setSlotShown(clone, name, false);
        else clone->setVisible(false);
    }
}

void HOSessionLogic::onBGDFactoryCUNodeSkipped(const sBGDNodeInfo& info) {
    if (mode_) setContainerNameAndTypeToAllHOChildren(info, info);
    closeupContainerNames_.push_back(info.name);
}

void HOSessionLogic::setContainerNameAndTypeToAllHOChildren(const sBGDNodeInfo& closeup, const sBGDNodeInfo& below) {
    for (const auto& [key, child] : below.children.nodes) {
        if (child.customId == findable) mode_->setGHObjectContainerNameAndType(child.name, closeup.name, closeup.customId);
        else setContainerNameAndTypeToAllHOChildren(closeup, child);
    }
}
