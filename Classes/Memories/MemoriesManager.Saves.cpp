/*
 * Keeps the saved values of every act and mirrors them into the player's profile. loadProgress
 * fills memSaves_ from one profile tag per configured act, and the setters write to both places at
 * once. Readers start at the current act and may fall back to earlier ones, so later acts inherit
 * what they have not set themselves. Values shared by all memories lie under the "MEMORIES" tag.
 * Clearing an act empties its values but leaves the keys in place.
 */
#include "Classes/Memories/MemoriesManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Profile/PlayerProfile.h"

#include <algorithm>

namespace {

PlayerProfile& profile() { return PlayerProfile::getInstance(); }

// So that what these points drew the eye to does so again.
void forgetAttentionPoints(const std::string& memory, const std::vector<std::string>& points) {
    DataManager& data = DataManager::getInstance();
    const sStoryJumpInfo* jump = data.getStoryJumpInfo(memory);
    // An unknown memory or an act without story points leaves nothing to reset.
    if (!jump || points.empty()) return;
    for (const auto& [sceneID, states] : jump->scenesStates) {
        const sSceneInfo* scene = data.getSceneInfo(sceneID);
        if (!scene) continue;
        // Only modes whose id contains the memory's id are touched, and in them only points whose
        // start condition is among the given story points. Their "@SHOWED" flag in the session
        // goes back to false.
        for (const auto& [modeID, mode] : scene->modes)
            for (const sSceneAttentionPoint& attention : mode.attentionPoints)
                if (modeID.find(memory) != std::string::npos && std::ranges::count(points, attention.startCondition))
                    profile().setBoolToTag("SESSION", mode.saveKey + "|" + attention.id + "@SHOWED", false);
    }
}

} // namespace

BValue MemoriesManager::loadShared(ID key) { return profile().getValueFromTag("MEMORIES", key, BValue::Null); }
void MemoriesManager::saveShared(ID key, const BValue& value) { profile().setValueToTag("MEMORIES", key, value); }

void MemoriesManager::setProgressLoaded(bool loaded) {
    progressLoaded_ = loaded;
    // Setting false lets the next loadProgress read the profile again, and also ends the waiting
    // for a content pack.
    if (!loaded) waitingForContentPack_ = false;
}

void MemoriesManager::loadProgress() {
    // Further calls do nothing until setProgressLoaded(false), so values in memory are not
    // overwritten by a second load.
    if (std::exchange(progressLoaded_, true)) return;
    // Every configured act gets an entry, even with nothing saved. findSaved needs that, as it
    // gives up when the current act has none.
    for (const auto& [id, memory] : memoriesInfo_)
        for (const sMemoriesActInfo& act : memory.acts) memSaves_[id][act.id] = membersOf(profile().getValueTag(actTag(id, act.id)));
    readText(loadShared("CUR_MEM"), currentMemId_);
    readText(loadShared("CUR_ACT"), currentActId_);

    shownPopupIds_.clear();
    // Only a real true counts as shown.
    for (const auto& [id, shown] : membersOf(loadShared("POPUP_SHOWED")))
        if (shown == BValue(true)) shownPopupIds_.push_back(id);
    // Must follow the rebuilding of shownPopupIds_, from which the locks are derived.
    updateAchievementRevelationLocks();
    completedActPoints_ = textsOf(loadShared("COMPLETED"));

    purchasedTemplates_.clear();
    for (const BValue& id : elementsOf(loadShared("PURCH_HO_TPL")))
        if (id.checkType(BValue::INT)) purchasedTemplates_.push_back(id.getInt());
    // A profile without purchases starts with the templates of the configuration, and these are
    // saved at once.
    if (purchasedTemplates_.empty()) addPurchasedTemplates(defaultTemplates_);
}

void MemoriesManager::saveProgress() const {
    // Writes all acts, not just the current one, which carries over changes made directly in
    // memSaves_, as clearSaveForAct does.
    for (const auto& [memory, acts] : memSaves_)
        for (const auto& [act, values] : acts)
            for (const auto& [key, value] : values) profile().setValueToTag(actTag(memory, act), key, value);
}

// --- The current act's values

const BValue* MemoriesManager::findSaved(ID key, bool currentActOnly) const {
    // Returns a pointer into memSaves_, or null if the key is not found or the current memory or
    // act has no entry.
    const auto memory = memSaves_.find(currentMemId_);
    if (memory == memSaves_.end()) return nullptr;
    const auto& acts = memory->second;
    // Goes backwards through the acts in the order of the map's keys. If ACT_3 is current and
    // lacks the key, ACT_2 and then ACT_1 are asked, and the nearest one answers.
    for (auto act = acts.find(currentActId_); act != acts.end(); --act) {
        if (const auto found = act->second.find(key); found != act->second.end()) return &found->second;
        // Stopping at the first act is essential, since stepping back from begin() is undefined.
        if (currentActOnly || act == acts.begin()) break;
    }
    return nullptr;
}

void MemoriesManager::setMemSaveValue(ID key, const BValue& value) {
    // Only the current act is written. A value inherited from an earlier act stays there and is
    // hidden by the new one from now on.
    memSaves_[currentMemId_][currentActId_][key] = value;
    profile().setValueToTag(actTag(currentMemId_, currentActId_), key, value);
}

BValue MemoriesManager::getMemSaveValue(ID key, bool currentActOnly) const {
    const BValue* value = findSaved(key, currentActOnly);
    return value ? *value : BValue();
}

BValue MemoriesManager::getMemSaveBValue(ID key, const BValue& otherwise) const {
    const BValue* value = findSaved(key, false);
    return value ? *value : otherwise;
}

bool MemoriesManager::getMemSaveBool(ID key, bool otherwise) const {
    // The nearest value decides: if it has the wrong type, the default is returned and earlier
    // acts are not asked for a better one.
    const BValue* value = findSaved(key, false);
    return value && value->checkType(BValue::BOOL) ? value->getBool() : otherwise;
}

int MemoriesManager::getMemSaveInt(ID key, int otherwise) const {
    const BValue* value = findSaved(key, false);
    return value && value->checkType(BValue::INT) ? value->getInt() : otherwise;
}

std::string MemoriesManager::getMemSaveString(ID key, const std::string& otherwise) const {
    // Unlike the boolean and integer readers, this one looks in the current act only.
    const BValue* value = findSaved(key, true);
    return value && value->checkType(BValue::STRING) ? value->getString() : otherwise;
}

void MemoriesManager::setMemPayedSave(ID key, const BValue& value) {
    // Payments count for the current act only, so those of earlier acts are not carried over.
    BValue::Map paid = membersOf(getMemSaveValue("PAYED", true));
    paid[key] = value;
    setMemSaveValue("PAYED", paid);
}

bool MemoriesManager::getMemPayedSave(ID key, bool otherwise) const {
    const BValue paid = getMemSaveValue("PAYED", true).at(key);
    return paid.checkType(BValue::BOOL) ? paid.getBool() : otherwise;
}

void MemoriesManager::setMemDialogHistory(ID key, const BValue& value) {
    // Without a current memory and act, the write would create an entry under empty ids.
    if (currentMemId_.empty() || currentActId_.empty() || key.empty()) return;
    // The history is read with inheritance but written to the current act. The first new entry
    // therefore copies the earlier dialogs forward, while the earlier act keeps its own history.
    BValue::Map history = membersOf(getMemSaveValue("DIALOG_HISTORY", false));
    history[key] = value;
    setMemSaveValue("DIALOG_HISTORY", history);
}

BValue MemoriesManager::getMemDialogHistory(ID key, const BValue& otherwise) const {
    const BValue entry = getMemSaveValue("DIALOG_HISTORY", false).at(key);
    // A missing entry shows as the type NONE, which is when the default applies.
    return entry.checkType(BValue::NONE) ? otherwise : entry;
}

// --- Forgetting. The server never drops a key, so what is to go is emptied.

void MemoriesManager::clearSaveForAct(ID memory, ID act, bool keepCompletion) {
    // The steps up to the loop read the old values, so they have to stay before it.
    BValue::Map& values = memSaves_[memory][act];
    const std::string endKey = actStateKey(memory, act, "END"), availableKey = actStateKey(memory, act, "AVAILABLE");
    // Without keepCompletion the act's end point is taken off the completed list. With it, the
    // point is added if the act had a nonzero END, because that value is about to be emptied.
    if (!keepCompletion) setCompletedMemoryActPoint(endKey, true);
    else if (values.contains(endKey) && values.at(endKey) != BValue(0)) setCompletedMemoryActPoint(endKey, false);
    if (values.contains("story_points")) forgetAttentionPoints(memory, textsOf(values.at("story_points")));

    for (auto& [key, value] : values)
        if (key != availableKey) value = value.isStringMap() ? BValue(BValue::Map()) : BValue(0);
    clearCompletedHintsForAct(memory, act);
    saveProgress();
    // The tag goes to the server only after saveProgress has put the emptied values into the
    // profile.
    profile().replaceTagOnServer(actTag(memory, act));
}

void MemoriesManager::setCompletedMemoryActPoint(ID point, bool remove) {
    // Erasing removes every copy of the point, which matters because adding does not look for
    // duplicates.
    if (remove) std::erase(completedActPoints_, point);
    else completedActPoints_.push_back(point);
    saveShared("COMPLETED", BValue::Vector(completedActPoints_.begin(), completedActPoints_.end()));
}

// Most of their keys begin like "MEM3_ACT2".
void MemoriesManager::clearCompletedHintsForAct(ID memory, ID act) const {
    // The prefix is built from the memory's priority, which an unknown memory does not have.
    if (!find(memory)) return;
    std::string compactAct = act;
    std::erase(compactAct, '_');
    // Priority 2 and "ACT_2" give "MEM3_ACT2", so the prefix depends on the memory's place in the
    // configuration.
    const std::string prefix = "MEM" + std::to_string(getMemoryPriority(memory) + 1) + "_" + compactAct;
    // Hints that lack the prefix are matched through InterestPointsManager. The state is
    // overwritten with an empty value instead of removing the key.
    for (const auto& [key, state] : membersOf(profile().getValueTag("HINTS")))
        if (key.starts_with(prefix) || InterestPointsManager::getInstance().isPointOfMemoriesAct(key, prefix))
            profile().setValueToTag("HINTS", key, BValue());
}

void MemoriesManager::clearGlobalValue(ID memory) {
    for (const char* base : {"TP", "LOC", "CHARS", "SESSION"}) {
        // The inner brackets make a std::string first; without them two plain character pointers
        // would be added, which does not compile.
        const std::string tag = base + ("_" + shortName(memory));
        profile().clearTag(tag);
        // Pushes the tag after it was cleared in the profile, so that the server's copy is
        // replaced too.
        profile().replaceTagOnServer(tag);
    }
}

void MemoriesManager::saveNewUnlockedContent(ID kind, ID name) {
    BValue::Map content = membersOf(loadShared("REWARDS_NEW"));
    // One name is kept per kind: a newer one replaces the older, and the other kinds stay.
    content[kind] = name;
    saveShared("REWARDS_NEW", content);
}
