/*
 * Keeps the story points that the player has reached and tells others of new ones. A point is an
 * object and a state joined by "@", or a bare name, which is global; the states are ranked, and a
 * higher one implies those below. A reported point waits among the delayed ones until the chain of
 * handlers lets it go, and is then recorded, saved and passed to the listeners. States are kept by
 * chapter, and an earlier chapter decides where the current one has no entry. During a memory
 * pushStoryPoint adds nothing to the story's own records.
 */
#include "Classes/Story/StoryLine.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Story/StoryPointDistributeHandler.h"
#include "Classes/Tutorials/TutorialsSystem.h"

#include <algorithm>
#include <charconv>

namespace {

const std::string storyTag = "STR_LN";

// From the lowest.
constexpr std::string_view rankedStates[] = {
    "NONE", "START", "TAKEN", "TAKEN_ANIM", "USED", "FINISH", "COMPLETE", "COLLECTED", "END", "END_TRANSITION", "LEAVE_ON_FINISH", "PHONE_CLOSE",
};

bool isGlobal(std::string_view point) { return point.find('@') == std::string_view::npos; }
bool isChoice(std::string_view state) { return state.starts_with("CHOICE"); }
bool inMemories() { return MemoriesManager::getInstance().isCurrentlyInMemories(); }

// What stands behind the first two letters; 0 where that is no number.
int chapterNumber(std::string_view chapterID) {
    // The min keeps substr from throwing on an id shorter than two letters. "CH12" gives 12,
    // "CH3b" gives 0.
    const std::string_view digits = chapterID.substr(std::min<size_t>(2, chapterID.size()));
    int number = 0;
    const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return read.ptr == digits.data() + digits.size() ? number : 0;
}

BValue savedStory(const std::string& key) { return PlayerProfile::getInstance().getValueFromTag(storyTag, key, BValue::Null); }
void saveStory(const std::string& key, const BValue& value) { PlayerProfile::getInstance().setValueToTag(storyTag, key, value); }

// A map of states by object or, in older saves, a list of whole points, in which the first for an object counts.
ById<std::string> statesOf(const BValue& group) {
    ById<std::string> states;
    if (!group.isStringMap())
        for (const std::string& point : textsOf(group)) states.insert(StoryLine::divideSPString(point));
    for (const auto& [object, state] : membersOf(group))
        if (state.checkType(BValue::STRING)) states.emplace(object, state.getString());
    return states;
}

} // namespace

StoryLine& StoryLine::getInstance() {
    // Never destroyed: listeners and handlers that go as the program ends still leave it.
    static StoryLine& line = *new StoryLine;
    return line;
}

// The rank is the place in the list: "START" is 1, "END" is 8, and an unknown or empty state is 0,
// like "NONE". Saves hold names, not ranks, so a state put in between needs no conversion.
int StoryLine::getMagicStatus(std::string_view state) {
    const auto* found = std::ranges::find(rankedStates, state);
    return found == std::end(rankedStates) ? 0 : static_cast<int>(found - rankedStates);
}

// The last "@" divides, so an object may hold one itself: "CAT@BLOCK_ID2@END" gives
// "CAT@BLOCK_ID2" and "END".
std::pair<std::string, std::string> StoryLine::divideSPString(std::string_view point) {
    const size_t at = point.rfind('@');
    return {std::string(point.substr(0, at)), at == std::string_view::npos ? std::string() : std::string(point.substr(at + 1))};
}

// --- Asking

bool StoryLine::isPointReached(std::string_view point) const {
    const MemoriesManager& memories = MemoriesManager::getInstance();
    const size_t at = point.rfind('@');
    if (at == std::string_view::npos) return inMemories() ? memories.getMemSaveBool(std::string(point), false) : globalPoints_.contains(point);
    if (inMemories()) {
        // The act's list can only add points: one that is missing from it is still looked up in
        // the story's records below.
        const std::vector<std::string> ofAct = textsOf(memories.getMemSaveBValue("story_points", BValue::Null));
        if (std::ranges::find(ofAct, point) != ofAct.end()) return true;
    }
    const std::string_view object = point.substr(0, at), state = point.substr(at + 1);
    // An object at "END", rank 8, has "TAKEN", rank 2, reached as well. An object without a
    // deciding chapter has -1, so not even "NONE" holds.
    return state == "CHOICE" ? choicePoints_.contains(object) : getMagicStatus(state) <= getDecidingRank(object);
}

int StoryLine::getDecidingRank(std::string_view object) const {
    const std::string chapterID = PlayerProfile::getInstance().getCurrentChapterID();
    const States* group = findById(chapterGroups_, chapterID);
    // The current chapter's entry decides even where an earlier chapter got further.
    if (const std::string* state = group ? findById(*group, object) : nullptr) return getMagicStatus(*state);

    // Old saves may hold a memory's texts and dialogs among the story's own, where they would count in every replay.
    if (inMemories() && (object.starts_with("BB_M_") || object.starts_with("DLG_MEM"))) return -1;

    const auto known = ranksByChapter_.find(object);
    if (known == ranksByChapter_.end()) return -1;
    const int number = chapterNumber(chapterID);
    // The nearest earlier chapter decides, not the highest rank. With rank 8 in chapter 1 and 2 in
    // chapter 3, chapter 4 gets 2, chapter 2 gets 8 and chapter 1 gets -1. A chapter without a
    // number looks back from one past the last.
    const auto later = known->second.lower_bound(number == 0 ? getStoryChaptersCount() + 1 : number);
    return later == known->second.begin() ? -1 : std::prev(later)->second;
}

// Goals count a delayed point at once, while isPointReached still denies it.
bool StoryLine::checkCondition(const std::string& condition) { return isPointReached(condition) || delayedPoints_.contains(condition); }

// --- Reporting

void StoryLine::notifyStoryPointReached(const std::string& reported) {
    if (reported.empty()) return;
    const std::string point = reported; // a listener may end whoever reported it
    if (isPointReached(point)) return listeners_.each([&](StoryLineListener& listener) { listener.onSotryPointRepeated(point); });
    // A point that already waits is not handed on twice. It must be entered before the chain is
    // called, or a callback made at once would find nothing to erase and the point would stay
    // waiting.
    if (!delayedPoints_.insert(point).second) return;
    // Saved before the handlers run, so that loadProgress can pick up a point that was still
    // waiting when the game ended.
    saveDelayedPoints();
    if (distributeHandlersChain_) distributeHandlersChain_->handleDistributSotryPointCallback(point, [this, point] { storyPointReachedCallback(point); });
}

void StoryLine::storyPointReachedCallback(const std::string& point) {
    delayedPoints_.erase(point);
    saveDelayedPoints();
    // Comes before the listeners are told, so that one that asks isPointReached gets true.
    pushStoryPoint(point, true);
    // A memory's act must have the point on its list before any other listener looks for it there.
    if (inMemories()) MemoriesManager::getInstance().onStoryPointReached(point);
    listeners_.each([&](StoryLineListener& listener) { listener.onStoryPointReached(point); });
}

void StoryLine::createDistributeHandlersChain() {
    pushDistributeSPHandlerToChain(&QuestsManager::getInstance());
    pushDistributeSPHandlerToChain(&TutorialsSystem::getInstance());
}

void StoryLine::pushDistributeSPHandlerToChain(StoryPointDistributeHandler* handler) {
    StoryPointDistributeHandler* first = distributeHandlersChain_;
    // A handler linked in twice would turn the chain into a circle.
    if (!handler || (first && first->leadsTo(handler))) return;
    // Higher priorities stand nearer the front; a handler that ties with the first goes before it.
    if (first && first->getPriority() > handler->getPriority()) return first->pushHandlerToChain(handler);
    handler->setNextHandler(std::exchange(distributeHandlersChain_, handler));
}

void StoryLine::removeDistributeSPHandlerFromChain(StoryPointDistributeHandler* handler) {
    if (!distributeHandlersChain_ || !distributeHandlersChain_->leadsTo(handler)) return;
    handler->releaseForGood();
    // Those who heard of its points may have changed the chain.
    if (distributeHandlersChain_) distributeHandlersChain_ = distributeHandlersChain_->removeHandlerFromChain(handler);
}

// --- Recording

void StoryLine::addStoryPoint(const std::string& point) {
    // Recorded quietly: neither handlers nor listeners hear of it.
    if (!point.empty() && !isPointReached(point)) pushStoryPoint(point, true);
}

void StoryLine::addStoryPoints(const std::set<std::string>& points) {
    for (const std::string& point : points)
        if (!point.empty() && !isPointReached(point)) pushStoryPoint(point, false);
    // The points were pushed without saving, so that each group is written just once.
    saveAllPoints();
}

void StoryLine::pushStoryPoint(const std::string& point, bool save) {
    if (isGlobal(point)) {
        if (inMemories()) MemoriesManager::getInstance().setMemSaveValue(point, true);
        else globalPoints_.insert(point);
        if (save) saveGlobalStoryPointsGroup();
        return;
    }
    if (inMemories()) return; // they keep a list of their own, as listeners

    const auto [object, state] = divideSPString(point);
    if (isChoice(state)) {
        // emplace keeps the first choice made for an object; a later one changes nothing until
        // resetStoryPoint removes it.
        choicePoints_.emplace(object, state);
        if (save) saveStoryPointsGroup("CHOICES", choicePoints_);
        return;
    }
    const std::string chapterID = PlayerProfile::getInstance().getCurrentChapterID();
    States& group = chapterGroups_[chapterID];
    if (!group.contains(object)) setState(chapterID, object, {});
    // States only rise here: after "END" a "TAKEN", 2 against 8, is dropped.
    if (getMagicStatus(state) <= getMagicStatus(group[object])) return;
    setState(chapterID, object, state);
    if (save) saveStoryPointsGroup(chapterID, group);
}

// Writes both maps together, or later chapters would decide by an old rank. Unlike pushStoryPoint
// it accepts a lower state too.
void StoryLine::setState(const std::string& chapterID, const std::string& object, const std::string& state) {
    chapterGroups_[chapterID][object] = state;
    const int number = chapterNumber(chapterID);
    // "CH03" reads as 3 but isn't spelled "CH3", so it can't overwrite the rank of chapter 3.
    // Chapters with other ids count only while they are current.
    if (number > 0 && chapterID == "CH" + std::to_string(number)) ranksByChapter_[object][number] = getMagicStatus(state);
}

void StoryLine::updateStoryPoints(const std::string& chapterID, const BValue::Map& states) {
    // Overwrites what the chapter had, lower states included, and saves nothing.
    for (const auto& [object, state] : statesOf(states)) setState(chapterID, object, state);
}

bool StoryLine::resetStoryPoint(const std::string& point) {
    if (delayedPoints_.erase(point)) saveDelayedPoints();
    if (isGlobal(point)) {
        if (!globalPoints_.erase(point)) return false;
        saveGlobalStoryPointsGroup();
        return true;
    }
    const auto [object, state] = divideSPString(point);
    if (isChoice(state)) {
        // Whichever choice was recorded for the object goes, not just the one named.
        if (!choicePoints_.erase(object)) return false;
        saveStoryPointsGroup("CHOICES", choicePoints_);
        PlayerProfile::getInstance().replaceTagOnServer(storyTag);
        return true;
    }
    // The object stays in its chapter, so that earlier ones don't get to decide.
    const auto knowsIt = [&object](const auto& group) { return group.second.contains(object); };
    auto group = chapterGroups_.find(PlayerProfile::getInstance().getCurrentChapterID());
    // The current chapter's entry is the one that decides, so other chapters are searched only
    // where it has none.
    if (group == chapterGroups_.end() || !knowsIt(*group)) group = std::ranges::find_if(chapterGroups_, knowsIt);
    if (group == chapterGroups_.end()) return false;
    setState(group->first, object, "NONE");
    saveStoryPointsGroup(group->first, group->second);
    return true;
}

// Clears only what is in memory; the profile keeps its points until something is saved.
void StoryLine::reset() {
    forgetRecordedPoints();
    delayedPoints_.clear();
}

void StoryLine::forgetRecordedPoints() {
    chapterGroups_.clear();
    ranksByChapter_.clear();
    choicePoints_.clear();
    globalPoints_.clear();
}

// --- Saving

void StoryLine::saveAllPoints() {
    for (const auto& [chapterID, group] : chapterGroups_) saveStoryPointsGroup(chapterID, group);
    saveStoryPointsGroup("CHOICES", choicePoints_);
    saveGlobalStoryPointsGroup();
}

void StoryLine::forgetChapter(const std::string& chapterID) {
    chapterGroups_.erase(chapterID);
    // An empty map goes over the saved group, which would otherwise keep its old states for the
    // next load.
    saveStoryPointsGroup(chapterID, {});
    PlayerProfile::getInstance().replaceTagOnServer("STR_LN");
}

void StoryLine::saveStoryPointsGroup(const std::string& key, const States& states) { saveStory(key, BValue::Map(states.begin(), states.end())); }

// A list rather than a map, since a global point has no state.
void StoryLine::saveGlobalStoryPointsGroup() { saveStory("GLOBALS", BValue::Vector(globalPoints_.begin(), globalPoints_.end())); }

void StoryLine::saveDelayedPoints() {
    const BValue points = BValue::Vector(delayedPoints_.begin(), delayedPoints_.end());
    // A memory has a waiting list of its own, so the story's is not overwritten;
    // loadDelayedStoryPoints chooses in the same way.
    if (inMemories()) MemoriesManager::getInstance().setMemSaveValue("DELAY_POINTS", points);
    else saveStory("DELAY_POINTS", points);
}

// --- Loading

std::vector<std::string> StoryLine::loadDelayedStoryPoints() const {
    return textsOf(inMemories() ? MemoriesManager::getInstance().getMemSaveBValue("DELAY_POINTS", BValue::Null) : savedStory("DELAY_POINTS"));
}

void StoryLine::loadProgress() {
    forgetRecordedPoints();
    // Any count but 0 means numbered lists; converting them sets it to 0, so later loads go on
    // below.
    if (const int count = PlayerProfile::getInstance().getIntFromTag(storyTag, "GROUPS_COUNT", 0)) return loadNumberedGroups(count);

    const BValue choices = savedStory("CHOICES"), globals = savedStory("GLOBALS");
    choicePoints_ = statesOf(choices);
    // A list in place of a map marks an older save. statesOf reads both, and the whole is written
    // anew at the end.
    bool converted = choices.checkType(BValue::VECTOR);
    if (globals.checkType(BValue::VECTOR))
        for (const BValue& name : globals.getValueVector()) globalPoints_.insert(name.getString());
    else
        for (const auto& [key, name] : statesOf(globals)) globalPoints_.insert(name);

    for (const auto& [chapterID, jump] : DataManager::getInstance().getStoryJumpsInfos()) {
        if (jump.hidden) continue;
        const BValue group = savedStory(chapterID);
        for (const auto& [object, state] : statesOf(group)) setState(chapterID, object, state);
        converted = converted || group.checkType(BValue::VECTOR);
    }

    for (const std::string& point : loadDelayedStoryPoints()) {
        // Points left waiting are recorded without asking the handlers again. During a conversion
        // saveAllPoints writes them later.
        pushStoryPoint(point, !converted);
        listeners_.each([&](StoryLineListener& listener) { listener.onStoryPointReached(point); });
    }
    // The loaded points were not put into delayedPoints_ here, so this takes them off the saved
    // list.
    saveDelayedPoints();
    restoreIncompatibleStoryPoints();
    if (!converted) return;
    saveAllPoints();
    PlayerProfile::getInstance().replaceTagOnServer(storyTag);
}

// The oldest saves: lists of whole points under the keys "0", "1" ..., which knew no chapters.
void StoryLine::loadNumberedGroups(int count) {
    // pushStoryPoint files these under the current chapter and keeps an object's highest state:
    // "CAT@TAKEN" and "CAT@END" leave "END".
    for (int index = 0; index < count; ++index)
        for (const std::string& point : textsOf(savedStory(std::to_string(index)))) pushStoryPoint(point, false);
    for (const std::string& point : loadDelayedStoryPoints()) pushStoryPoint(point, false);
    saveStory("GROUPS_COUNT", 0);
    for (int index = 0; index < count; ++index) saveStory(std::to_string(index), BValue::Null);
    saveAllPoints();
}

void StoryLine::restoreIncompatibleStoryPoints() {
    PlayerProfile& profile = PlayerProfile::getInstance();
    // Runs once per profile, as the counter is set below even if nothing changed.
    if (profile.getIntFromTag("PLAYER", "RESTORE_SP_ITERATION", 0) >= 1) return;
    for (const auto& [chapterID, group] : chapterGroups_) {
        bool changed = false;
        for (const auto& [object, state] : group) {
            const bool messagesRead = state == "END" && object.find("@BLOCK_ID") != std::string::npos;
            if (!messagesRead && state != "TAKEN") continue;
            // Both changes go up, "END" from 8 to 11 and "TAKEN" from 2 to 3, so nothing reached
            // is lost. setState overwrites an existing entry and adds none to the groups being
            // looped over.
            setState(chapterID, object, messagesRead ? "PHONE_CLOSE" : "TAKEN_ANIM");
            changed = true;
        }
        if (changed) saveStoryPointsGroup(chapterID, group);
    }
    profile.setIntToTag("PLAYER", "RESTORE_SP_ITERATION", 1);
}
