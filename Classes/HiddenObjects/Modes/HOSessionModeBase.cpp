#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/HiddenObjects/HOSessionModeBaseListener.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Random.h"

using engine::Node;

namespace {

constexpr int selectedZOrder = 10000;

// Still to be found, and promised to no panel.
bool isFree(const sGHObjInfo& object) { return object.recordable && !object.taken && !object.preset; }

HOSessionModeBase::Names namesOf(const HOSessionModeBase::Objects& objects) {
    HOSessionModeBase::Names names;
    for (const sGHObjInfo* object : objects) names.push_back(object->info.id);
    return names;
}

} // namespace

HOSessionModeBase::HOSessionModeBase() : AudioProvider(AudioManager::getInstance()) {}

HOSessionModeBase::~HOSessionModeBase() {
    for (HiddenObject* object : listenedObjects_) object->setHiddenObjectListener(nullptr);
}

// --- Setting up

void HOSessionModeBase::clearGHObjMap() {
    ghObjMap_.clear();
    requiredObjectsCount_ = 0;
}

void HOSessionModeBase::setupGHObjInfo(const sHiddenObjInfo& info, bool inTemplate) {
    if (!isGHObjExists(info.id)) ++requiredObjectsCount_;
    sGHObjInfo& object = ghObjMap_[info.id];
    object.info = info;
    object.recordable = inTemplate;
}

void HOSessionModeBase::setObjectsSets(const std::vector<sTemplateHOSet>& sets) {
    for (const sTemplateHOSet& set : sets) objectSets_[set.name] = set;
}

void HOSessionModeBase::setObjectSetName(const std::string& name, const std::string& set) {
    if (sGHObjInfo* object = find(name)) object->setName = set;
}

void HOSessionModeBase::setTemplateTrashObjects(const Names& names) {
    if (trashObjects_.empty()) trashObjects_ = names;
}

void HOSessionModeBase::setGHObjectContainerNameAndType(const std::string& name, const std::string& container, const std::string& type) {
    sGHObjInfo* object = find(name);
    if (!object) return;
    object->containerName = container;
    object->setContainerType(type);
}

void HOSessionModeBase::createGHObjInstance(const std::string& name, HiddenObject* instance, const std::string& container) {
    sGHObjInfo* object = find(name);
    if (!object || !instance || !instance->getVisualNode()) return;
    heldNodes_.emplace_back(instance->getVisualNode());
    listenedObjects_.push_back(instance);
    instance->setHiddenObjectListener(this);
    instance->setIsObjectVisible(!object->taken);
    instance->setIsObjectTaken(object->taken, false);
    object->instances.push_back(instance);
    object->containerName = container;
    onHiddenObjectCreateInstance(name, instance);
}

void HOSessionModeBase::setupGHObjInstance(const std::string& name) {
    const sGHObjInfo* object = find(name);
    if (!object) return;
    for (HiddenObject* instance : object->instances) instance->recalcPolies();
    if (object->recordable) cacheSpecSound(SSG_HO_ITEMS, object->info.pickupSoundID);
}

void HOSessionModeBase::addGHObjClone(const std::string& name, Node* node, const std::string& container) {
    if (!node || !isGHObjExists(name)) return;
    heldNodes_.emplace_back(node);
    find(name)->clones[container] = node;
}

// --- Changes

void HOSessionModeBase::setGHORecorded(const std::string& name, bool recorded) {
    sGHObjInfo* object = find(name);
    if (!object) return;
    object->recorded = recorded;
    onHiddenObjectSetRecorded(name, recorded);
    if (recorded && listener_) listener_->onSessionModeHiddenObjectSetRecorded(name, object->containerName);
}

void HOSessionModeBase::setGHOPreSeted(const std::string& name, bool preset) {
    if (sGHObjInfo* object = find(name)) object->preset = preset;
}

void HOSessionModeBase::setGHOGatherable(const std::string& name, bool gatherable) {
    sGHObjInfo* object = find(name);
    if (object && std::exchange(object->gatherable, gatherable) != gatherable) onHOGatherAbilityChanged(name);
}

void HOSessionModeBase::setHidenObjIsTaken(const std::string& name, bool taken) {
    sGHObjInfo* object = find(name);
    if (!object) return;
    object->taken = taken;
    // The rest of its set may still need a panel.
    if (taken && object->setName.empty()) object->preset = true;
}

void HOSessionModeBase::setCurContainerName(const std::string& container) {
    if (std::exchange(curContainerName_, container) != container) onCurContainerChanged(container);
}

void HOSessionModeBase::takeHOAutomatically(const std::string& name) {
    if (const sGHObjInfo* object = find(name); object && !object->instances.empty()) takeHiddenObject(object->instances.front());
}

void HOSessionModeBase::onHiddenObjectTaken(HiddenObject* instance, const std::string& name) {
    if (sGHObjInfo* object = find(name)) {
        object->taken = true;
        const bool inMemories = listener_ && listener_->isMemoriesRound();
        if (inMemories) cacheSpecSound(SSG_HO_MEM_ITEMS, object->info.pickupSoundID);
        playSpecSound(inMemories ? SSG_HO_MEM_ITEMS : SSG_HO_ITEMS, object->info.pickupSoundID);
    }
    if (!listener_) return;
    listener_->onSessionModeHiddenObjectTaken(instance);
    listener_->onRemovePatches(name);
}

void HOSessionModeBase::clearGHObject(const std::string& name) {
    if (sGHObjInfo* object = find(name)) object->instances.clear();
}

void HOSessionModeBase::clearGHObjectWithRemove(const std::string& name) {
    sGHObjInfo* object = find(name);
    if (!object) return;
    for (const HiddenObject* instance : std::exchange(object->instances, {})) instance->getVisualNode()->removeFromParent();
    if (listener_) listener_->onRemovePatches(name);
    onHiddenObjectRemovedWithClear(name);
}

void HOSessionModeBase::clearAllGHObjects() {
    for (const std::string& name : getTemplateGHO()) clearGHObjectWithRemove(name);
}

void HOSessionModeBase::clearGHObjectsAndClonesByContainerName(const std::string& container) {
    for (auto& [name, object] : ghObjMap_) {
        object.clones.erase(container);
        if (object.containerName != container) continue;
        if (!object.taken) onHiddenObjectSetCanBeTaken(name, false);
        object.instances.clear();
    }
}

float HOSessionModeBase::updateHiddenObject(HiddenObject* object, bool selected, bool restoreZOrder) {
    Node* node = object ? object->getVisualNode() : nullptr;
    if (!node) return 0;
    if (selected) {
        savedZOrder_ = node->getLocalZ();
        node->setLocalZ(selectedZOrder);
    } else {
        sessions::views().stopActionTrack(node, "selected");
        if (restoreZOrder) node->setLocalZ(savedZOrder_);
    }
    for (const auto& child : node->getChildren())
        if (child->getName() != "backlight") child->setVisible(!selected);
    return sessions::durationOf(sessions::views().playActionTrack(node, selected ? "selected" : "to_idle"));
}

void HOSessionModeBase::notifyListenerSessionModeAllHOsTaken() {
    if (listener_) listener_->onSessionModeAllHiddenObjectsTaken();
}

void HOSessionModeBase::notifyListenerSessionModeHidenCompleted() {
    if (listener_) listener_->onSessionModeHidenCompleted();
}

// --- Questions

HOSessionModeBase::Objects HOSessionModeBase::where(const std::function<bool(const sGHObjInfo&)>& fits) const {
    Objects objects;
    for (const auto& [name, object] : ghObjMap_)
        if (fits(object)) objects.push_back(&object);
    return objects;
}

HOSessionModeBase::Objects HOSessionModeBase::getSetMembers(const std::string& set) const {
    Objects members;
    for (const std::string& name : getObjectsSet(set).objects)
        if (isGHObjExists(name)) members.push_back(getGHObjInfo(name));
    return members;
}

HOSessionModeBase::Objects HOSessionModeBase::getMembers(const std::string& name) const {
    return isGHObjExists(name) ? Objects{getGHObjInfo(name)} : getSetMembers(name);
}

bool HOSessionModeBase::isGHOExistInTemplate(const std::string& name) const {
    if (isGHObjExists(name) && getGHObjInfo(name)->recordable) return true;
    return std::ranges::any_of(objectSets_, [&](const auto& set) { return std::ranges::count(set.second.objects, name) > 0; });
}

bool HOSessionModeBase::isTrashObjectExistInTemplate(const std::string& name) const { return std::ranges::count(trashObjects_, name) > 0; }

HOSessionModeBase::Names HOSessionModeBase::getTemplateGHO() const {
    return namesOf(where([](const sGHObjInfo&) { return true; }));
}

HOSessionModeBase::Names HOSessionModeBase::getAllSpawnedItems() const {
    return namesOf(where([](const sGHObjInfo& object) { return !object.instances.empty(); }));
}

std::vector<sGHObjInfo> HOSessionModeBase::getRecordedHOList() const {
    std::vector<sGHObjInfo> list;
    for (const sGHObjInfo* object : where(&sGHObjInfo::recorded)) list.push_back(*object);
    return list;
}

bool HOSessionModeBase::isWithinReach(const sGHObjInfo& object, const std::string& container) {
    return !object.taken && object.gatherable && object.containerName == container;
}

bool HOSessionModeBase::isThereGatherableSetItemsInContainer(const std::string& set, const std::string& container) const {
    return std::ranges::any_of(getSetMembers(set), [&](const sGHObjInfo* member) { return isWithinReach(*member, container); });
}

bool HOSessionModeBase::isThereRecordedItemsForSet(const std::string& set) const { return std::ranges::any_of(getSetMembers(set), &sGHObjInfo::recorded); }

bool HOSessionModeBase::isMiniCloseup(const std::string& container) const {
    const Objects inside = where([&](const sGHObjInfo& object) { return object.containerName == container; });
    return !inside.empty() && inside.front()->containerType == HCT_MINI_CLOSEUP;
}

bool HOSessionModeBase::isThereExistNonTakenItemsInContainer(const std::string& container) const {
    return !where([&](const sGHObjInfo& object) {
        return object.containerName == container && object.recordable && !object.taken && (object.containerType != HCT_MINI_CLOSEUP || object.recorded);
    }).empty();
}

bool HOSessionModeBase::isThereRecordedNonTakenItemsInContainer(const std::string& container) const {
    return !where([&](const sGHObjInfo& object) { return object.containerName == container && object.recorded && !object.taken; }).empty();
}

int HOSessionModeBase::getTakenObjectsCount() const {
    return static_cast<int>(where([](const sGHObjInfo& object) { return object.recordable && object.taken; }).size());
}

bool HOSessionModeBase::isAllGHOTaken() const {
    if (isAnyModifierActive() && !isModifierActive(HOGM_NONE)) return getRemainingItemsCount() <= 0;
    return where([](const sGHObjInfo& object) { return object.recordable && !object.taken; }).empty();
}

// --- What comes next

bool HOSessionModeBase::isFreeSet(const sTemplateHOSet& set) const {
    return std::ranges::all_of(set.objects, [this](const std::string& name) { return isGHObjExists(name) && isFree(*getGHObjInfo(name)); });
}

bool HOSessionModeBase::isThereAvailableObject() const {
    if (!isModifierActive(HOGM_BLITZ)) return true;
    const int reserve = static_cast<int>(std::floor(numberIn(getSpawnerInfo(), "additional_blitz_items")));
    if (currentHOMode() == HOM_MEM_PAIRS) return std::ranges::count_if(objectSets_, [this](const auto& set) { return isFreeSet(set.second); }) > reserve / 2;
    return std::ssize(where([](const sGHObjInfo& object) { return !object.taken && !object.preset; })) > reserve;
}

const sGHObjInfo* HOSessionModeBase::getGHObjInfoByCheckingCapabilityBeRecorded(const std::string& name) const {
    const sGHObjInfo* object = getGHObjInfo(name);
    if (!object) return findInSetNextNonTakenGHObjInfo(name);
    return isFree(*object) && isThereAvailableObject() ? object : nullptr;
}

const sGHObjInfo* HOSessionModeBase::findInSetNextNonTakenGHObjInfo(const std::string& set) const {
    const Objects members = getSetMembers(set);
    if (std::ranges::any_of(members, &sGHObjInfo::preset) || !isThereAvailableObject()) return nullptr;
    const auto first = std::ranges::find_if(members, [](const sGHObjInfo* member) { return isFree(*member); });
    return first != members.end() ? *first : nullptr;
}

const sGHObjInfo* HOSessionModeBase::getNextNonTakenGHObjInfo() const {
    for (const std::string& name : sequence_) {
        const sGHObjInfo* next = getGHObjInfoByCheckingCapabilityBeRecorded(name);
        if (!next && isGHOTaken(name)) next = getNextNonTakenGHObjInfoByTakenHOName(name);
        if (next) return next;
    }
    return nullptr;
}

const sGHObjInfo* HOSessionModeBase::getNextNonTakenGHObjInfoByTakenHOName(const std::string& name) const {
    for (const Names& related : relatedObjectsLists_) {
        if (std::ranges::count(related, name) == 0) continue;
        for (const std::string& other : related)
            if (const sGHObjInfo* next = other != name ? getGHObjInfoByCheckingCapabilityBeRecorded(other) : nullptr) return next;
    }
    return nullptr;
}

std::string HOSessionModeBase::getNextReleatedObjectName(const std::string& name) const {
    const sGHObjInfo* next = getNextNonTakenGHObjInfoByTakenHOName(name);
    return next ? next->info.id : std::string();
}

const sGHObjInfo* HOSessionModeBase::getObjectInfoForReplace() const {
    const Objects candidates = where([this](const sGHObjInfo& object) {
        if (currentHOMode() == HOM_MEM_PAIRS) return objectSets_.contains(object.setName) && isFreeSet(objectSets_.at(object.setName));
        return isFree(object) && (object.setName.empty() || canReplaceMultiObjectPanels());
    });
    return candidates.empty() ? nullptr : candidates[static_cast<size_t>(engine::randomInt(0, static_cast<int>(candidates.size()) - 1))];
}

int HOSessionModeBase::getAvailableReplacingObjectsCount() const {
    const auto& counts = getModifierSetings().replacingPanelsCount;
    if (!counts.contains(currentHOMode())) return 0;
    const int pool = static_cast<int>(currentHOMode() == HOM_MEM_PAIRS ? 2 * objectSets_.size() : ghObjMap_.size());
    return std::max(0, std::min(pool - requiredObjectsCount_, counts.at(currentHOMode())));
}

// --- Hints

const sGHObjInfo* HOSessionModeBase::getHintGHObjInfo(const std::string& name) const {
    const sGHObjInfo* object = getGHObjInfo(name);
    if (!object) return isThereRecordedItemsForSet(name) ? getHintGHObjInfoForSet(name) : nullptr;
    return object->recorded && !object->instances.empty() && isWithinReach(*object, curContainerName_) ? object : nullptr;
}

const sGHObjInfo* HOSessionModeBase::getHintGHObjInfoForSet(const std::string& set) const {
    for (const sGHObjInfo* member : getSetMembers(set))
        if (isWithinReach(*member, curContainerName_)) return member;
    return nullptr;
}

HOSessionModeBase::Objects HOSessionModeBase::getHintGHObjInfoVec() const {
    Objects objects;
    if (canGenerateHintsForAllSetObjects()) {
        getHintObjectsForNextSet(objects);
        return objects;
    }
    for (const std::string& name : sequence_)
        if (const sGHObjInfo* object = getHintGHObjInfo(name)) return {object};
    return objects;
}

void HOSessionModeBase::getHintObjectsForNextSet(Objects& objects) const {
    const sGHObjInfo* picked = getGHObjInfo(getPresavedSetObjectID());
    const size_t before = objects.size();
    for (const std::string& set : sequence_) {
        if ((picked && set != picked->setName) || !isThereRecordedItemsForSet(set)) continue;
        for (const sGHObjInfo* member : getSetMembers(set))
            if (isWithinReach(*member, curContainerName_)) objects.push_back(member);
        if (objects.size() > before) return;
    }
}
