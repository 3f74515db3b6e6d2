/*
 * Decides which tutorial runs. loadTutorialsConfig() fills the entries, loadProgress() marks those
 * already done, and then a story point, the phone's camera or an explicit call picks an entry.
 * runTutorial() weighs it against the running one and puts the one that must wait into deferred_,
 * from which onTutorialInterrupt() and runDelayedTutorial() take the next. The running tutorial
 * reports back through the onTutorial... methods, which tell the listeners. Story points held back
 * meanwhile are released on completion, or by the task that dropRunningTutorial() posts once
 * nothing runs or waits.
 */
#include "Classes/Tutorials/TutorialsSystem.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/JsonFields.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialBase.h"

using sessions::profile;
using sessions::story;

TutorialsSystemListener::~TutorialsSystemListener() { TutorialsSystem::getInstance().removeTutorialSystemListener(this); }

TutorialsSystem& TutorialsSystem::getInstance() {
    static auto* const instance = new TutorialsSystem; // outlives all who listen to it
    return *instance;
}

// Runs on the first getInstance() call, so the story must be available by then.
TutorialsSystem::TutorialsSystem() { story().addStoryLineListener(this); }

// Defined here, where TutorialBase is a complete type, because the unique_ptr needs that to delete
// it.
TutorialsSystem::~TutorialsSystem() = default;

// --- The configuration

void TutorialsSystem::loadTutorialsConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const rapidjson::Value* entries = memberOf(file, "tutorials_info");
    // Checked before the clearing, so a file without a usable list leaves the former entries in
    // place.
    if (!entries || !entries->IsObject()) return;
    // Pointers from getTutorialInfo() point into this vector and are void from here on.
    infos_.clear();
    for (const auto& member : entries->GetObject()) {
        sTutorialInfo& entry = infos_.emplace_back();
        entry.id = nameOf(member);
        readJson(member.value, entry.info);
        const BValue& condition = entry.info.at("start_tutorial_condition");
        entry.eventType = getStartConditionEventTypeByString(condition.at("event_type").getString());
        // An entry without a text here keeps an empty identifier, and one without a whole number
        // below keeps priority 0.
        if (condition.at("event_identifier").checkType(BValue::STRING)) entry.eventIdentifier = condition.at("event_identifier").getString();
        if (entry.info.at("priority").checkType(BValue::INT)) entry.priority = static_cast<unsigned>(entry.info.at("priority").getInt());
    }
}

TutorialsSystem::eStartConditionEventType TutorialsSystem::getStartConditionEventTypeByString(const std::string& text) {
    if (text == "STORY_POINT_REACHED") return STORY_POINT_REACHED;
    // Unknown texts count as EXPLICIT_START, so such an entry isn't started by story points.
    return text == "CAMERA_TEMPLATE_START" ? CAMERA_TEMPLATE_START : EXPLICIT_START;
}

const TutorialsSystem::sTutorialInfo* TutorialsSystem::getTutorialInfo(const std::string& id) const {
    const auto found = std::ranges::find(infos_, id, &sTutorialInfo::id);
    return found == infos_.end() ? nullptr : &*found;
}

BValue::Map TutorialsSystem::getTutorialParams(const std::string& id, const BValue::Map& otherwise) const {
    const sTutorialInfo* entry = getTutorialInfo(id);
    // An unknown id and params of another shape both give the caller's own map.
    return entry && entry->info.at("params").isStringMap() ? entry->info.at("params").getValueMap() : otherwise;
}

// --- Progress

void TutorialsSystem::loadProgress() {
    enabled_ = profile().getBoolFromTag("TUTORIAL", "SHOW_TUTORIALS", true);
    // Needs the configuration loaded first, since finished story points are looked up entry by
    // entry.
    loadCompletedTutorialsList();
}

void TutorialsSystem::loadCompletedTutorialsList() {
    const BValue saved = profile().getValueFromTag("STATIC_VAR", "COMPLETED_TUTORIALS", BValue::Null);
    // Saved ids go in unchecked, so one that the configuration doesn't know survives the next
    // save. Nothing is cleared before; the set drops duplicates.
    if (saved.checkType(BValue::VECTOR))
        for (const BValue& id : saved.getValueVector())
            if (id.checkType(BValue::STRING)) completed_.insert(id.getString());
    // The story counts as a second record: an entry "intro" is also done once the point
    // "intro@FINISH" has been reached, even if the saved list lacks it.
    for (const sTutorialInfo& entry : infos_)
        if (story().isPointReached(entry.id + "@FINISH")) terminateTutorial(entry.id);
}

void TutorialsSystem::saveCompletedTutorialsList() const {
    profile().setValueToTag("STATIC_VAR", "COMPLETED_TUTORIALS", BValue::Vector(completed_.begin(), completed_.end()));
}

void TutorialsSystem::resetProgress() {
    cleanupDeistributeCallbacks();
    dropRunningTutorial();
    // Only memory is reset; the saved list stays until the next setTutorialCompleted() writes over
    // it.
    completed_.clear();
    enabled_ = true;
}

void TutorialsSystem::setTutorialCompleted(const std::string& id, bool completed) {
    // Also stops the empty id that finishCurrentTutorial() passes when none runs, provided no
    // entry is named so.
    if (!getTutorialInfo(id)) return;
    if (completed) completed_.insert(id);
    else completed_.erase(id);
    saveCompletedTutorialsList();
}

void TutorialsSystem::setTutorialsEnabled(bool enabled) {
    // Affects later starts through runTutorial(); the one that runs isn't stopped.
    enabled_ = enabled;
    profile().setBoolToTag("TUTORIAL", "SHOW_TUTORIALS", enabled);
}

// --- Starting

void TutorialsSystem::runTutorial(const std::string& id) {
    const sTutorialInfo* entry = id.empty() ? nullptr : getTutorialInfo(id);
    // Entries bound to a story point or a camera template are refused here, as are completed ones
    // and the one already running.
    if (entry && entry->eventType == EXPLICIT_START && !isTutorialCompleted(id) && getRunningTutorialID() != id) runTutorial(*entry);
}

void TutorialsSystem::runTutorial(const sTutorialInfo& info) {
    // While switched off, a start is lost and not put off.
    if (!enabled_) return;
    const GuiManager& windows = GuiManager::getInstance();
    const bool windowsFirst = windows.areThereStartingWindowsForHandle() && windows.isStartingWindowsHandlingStarted();
    // A tie goes to the running one. With 5 running, a newcomer of 5 waits and one of 6 takes
    // over. While the starting windows are being handled, even a newcomer without a rival waits.
    if (windowsFirst || (running_ && running_->getPriority() >= info.priority)) return deferred_.push_back({info.id, info.priority});
    // The one pushed aside waits for another turn, unless it was marked completed while still
    // running. Its id has to be read before the drop below.
    if (running_ && !isTutorialCompleted(running_->getID())) deferred_.push_back({running_->getID(), running_->getPriority()});
    dropRunningTutorial();
    createTutorial(info);
}

void TutorialsSystem::createTutorial(const sTutorialInfo& info) {
    auto tutorial = TutorialClasses::create(info.id);
    tutorial->init(info.id, info.info, this);
    // Set before run(), because a report made during run() reads the tutorial's id from running_.
    running_ = std::move(tutorial);
    running_->run();
}

void TutorialsSystem::runTutorialFor(const std::string& event, std::optional<eStartConditionEventType> type) {
    // Goes in the order of the configuration and starts at most one. Completed entries are passed
    // over, so a later one with the same event gets its turn. Without a type, value_or() compares
    // the entry's type with itself, which fits every time.
    for (const sTutorialInfo& entry : infos_)
        if (entry.eventIdentifier == event && entry.eventType == type.value_or(entry.eventType) && !isTutorialCompleted(entry.id)) return runTutorial(entry);
}

bool TutorialsSystem::isStoryPointDelayed(const std::string& point) {
    // Starting comes before asking, so that a tutorial begun by this very point can already hold
    // it back. If another runs, none is started here.
    if (!running_) runTutorialFor(point, STORY_POINT_REACHED);
    // One that is ending holds no points back.
    return running_ && !running_->isEnding() && running_->isStopStoryPointPropagate(point);
}

// Unlike isStoryPointDelayed(), this tries even while a tutorial runs; the priorities then decide
// between replacing and waiting.
void TutorialsSystem::onSotryPointRepeated(const std::string& point) { runTutorialFor(point, STORY_POINT_REACHED); }

void TutorialsSystem::onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue& params) {
    const BValue& photo = params.at("template");
    // An empty name would fit the entries that have no event identifier, so it is kept out.
    if (screen == PGST_CAMERA && photo.checkType(BValue::STRING) && !photo.getString().empty()) runTutorialFor(photo.getString(), std::nullopt);
}

void TutorialsSystem::runDelayedTutorial() {
    if (!deferred_.empty()) return runTutorial(popMostPriorityTotorialFromDeferred());
    CollectiblesManager& collectibles = CollectiblesManager::getInstance();
    // Reached only with nothing waiting, so a waiting tutorial goes before the entering of the
    // scene.
    if (collectibles.isExplorationModeOn()) collectibles.executeSceneEnteringLogic();
}

std::string TutorialsSystem::popMostPriorityTotorialFromDeferred() {
    if (deferred_.empty()) return {};
    // Of equal priorities the first in the list wins: with A 2, B 5 and C 5 it is B.
    const auto first = std::ranges::max_element(deferred_, {}, &std::pair<std::string, unsigned>::second);
    // Copied, since the erasing below destroys the pair it stands in.
    const std::string id = first->first;
    deferred_.erase(first);
    return id;
}

// --- The running one

std::string TutorialsSystem::getRunningTutorialID() const { return running_ ? running_->getID() : ""; }
float TutorialsSystem::getFadeActionTime() const { return running_ ? running_->getFadeActionTime() : 0; }

void TutorialsSystem::notifyTutorial(eTutorialNotification notification, const BValue::Map& params) {
    if (running_) running_->notifyTutorial(notification, params);
}

void TutorialsSystem::onPlayerAction() {
    if (running_) running_->onPlayerAction();
}

void TutorialsSystem::onTutorialStart() {
    // The id is copied once before the round, so all listeners hear the same one even if a
    // listener ends the tutorial.
    listeners_.each([id = getRunningTutorialID()](TutorialsSystemListener& listener) { listener.onTutorialStart(id); });
}

void TutorialsSystem::onTutorialStepStart(int step) {
    listeners_.each([&, id = getRunningTutorialID()](TutorialsSystemListener& listener) { listener.onTutorialStepStart(id, step); });
}

void TutorialsSystem::onTutorialComplete() {
    const std::string id = getRunningTutorialID();
    // Recorded before the story points go out, so that one of them can't start the same tutorial
    // again.
    terminateTutorial(id);
    distributeAllStorypoints();
    listeners_.each([&](TutorialsSystemListener& listener) { listener.onTutorialComplete(id); });
}

void TutorialsSystem::onTutorialRemove() {
    // Read first, for the next line drops the tutorial. By the time the listeners hear of it, a
    // waiting one may already run.
    const std::string id = getRunningTutorialID();
    onTutorialInterrupt();
    listeners_.each([&](TutorialsSystemListener& listener) { listener.onTutorialRemoved(id); });
}

void TutorialsSystem::onTutorialInterrupt() {
    dropRunningTutorial();
    // Goes straight to createTutorial(), without weighing windows or priorities again. With
    // nothing waiting, the id is empty and no entry is looked for in vain beyond that.
    if (const sTutorialInfo* next = getTutorialInfo(popMostPriorityTotorialFromDeferred())) createTutorial(*next);
}

void TutorialsSystem::interruptActiveTutorials() {
    // Emptied so that nobody follows, and so that the task posted by the drop finds nothing
    // waiting and releases the held story points.
    deferred_.clear();
    dropRunningTutorial();
}

// It may be in the middle of a call, so it lives until the next frame. By then a scene that was closing has gone too,
// and story points that no tutorial is left to release travel on.
void TutorialsSystem::dropRunningTutorial() {
    // Moving empties running_ before cleanup() is called, so whatever asks during the cleanup
    // hears that none runs.
    const std::shared_ptr<TutorialBase> dropped = std::move(running_);
    if (!dropped) return;
    dropped->cleanup();
    // The task's copy of the pointer keeps the tutorial alive after this method returns.
    engine::Stage::get().scheduler().post([this, dropped] {
        // Asked when the task runs, not now: if a successor was created in between or one still
        // waits, the points stay held.
        if (!running_ && deferred_.empty()) distributeAllStorypoints();
    });
}
