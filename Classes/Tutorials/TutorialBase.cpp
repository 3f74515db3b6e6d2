/*
 * Runs a tutorial as a chain of numbered steps. init() reads the step records and attaches the
 * proxies, and run() must come after it; from there showNextStep() schedules showStep(), whose
 * fade-in leads to onStepShowAnimFinish(), and a step with a duration moves on through
 * onStepTimerTick(). A number without a record leads to finishTutorial(), which fades out through
 * interruptTutorial() and so reaches end() and cleanup(). currentStep_ carries the position
 * between these calls, ending_ bars further steps, and notifier_ is null once the tutorial has
 * been cleaned up.
 */
#include "Classes/Tutorials/TutorialBase.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/SceneTools/SpotlightSprite.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/ITutorialsSystemNotifier.h"

using sessions::hud;
using sessions::isDelay;
using sessions::profile;

namespace {

// The layer's z for a step with substrate_under_gui; the others get overHud, 5000.
constexpr int underHud = 1000;
constexpr char nextStepKey[] = "RUN_DELAYED_NEXT_STEP", stepTimerKey[] = "TUTORIAL_TIME_STEP";

engine::Scheduler& scheduler() { return engine::Stage::get().scheduler(); }

// Takes the number as either floating kind. Where neither is found, seconds keeps the default it
// came with.
void readSeconds(const BValue::Map& record, std::string_view key, float& seconds) {
    for (const BValue::Type type : {BValue::FLOAT, BValue::DOUBLE})
        if (const BValue* value = valueOf(record, key, type)) seconds = value->getFloat();
}

} // namespace

// --- Beginning

TutorialBase::TutorialBase() : AudioProvider(AudioManager::getInstance()) {}

TutorialBase::~TutorialBase() = default;

void TutorialBase::init(const std::string& id, const BValue& info, ITutorialsSystemNotifier* notifier) {
    id_ = id;
    notifier_ = notifier;
    if (info.isStringMap()) readValue(info.getValueMap(), "view_id", viewID_);
    if (info.at("priority").checkType(BValue::INT)) priority_ = static_cast<unsigned>(info.at("priority").getInt());
    params_ = info.at("params");
    if (info.at("steps").checkType(BValue::VECTOR))
        for (const BValue& step : info.at("steps").getValueVector())
            if (step.isStringMap()) readStep(step.getValueMap());

    const SessionLogic* logic = hud() ? hud()->getSessionLogic() : nullptr;
    if (GameSession* session = logic ? logic->getSession() : nullptr) {
        setupSession(session);
        setupDialogElementsContainer(session->getDialogElementsContainer());
    }
    mainGui_.attach(GuiManager::getInstance().getMainSessionGui());
    guiManager_.attach(&GuiManager::getInstance());
    onInit();
    // One below the first step, as showNextStep() adds one: a start at 4 gives 3 here. The clamp
    // keeps a start of 0 or less from going below 0, so the first step looked for is at least 1.
    // onInit() has run by now, so getStartStepNum() can depend on what it prepared.
    currentStep_ = std::max(getStartStepNum() - 1, 0);
    cacheCasualSoundGroup("TUTORIALS");
}

void TutorialBase::readStep(const BValue::Map& record) {
    const BValue* id = valueOf(record, "id", BValue::INT);
    // Assigning {} puts the defaults back first, so a second record with the same id replaces the
    // earlier one whole instead of mixing with it. Records without an id share the key -1, which
    // counting up from 0 does not reach.
    sStepInfo& step = steps_[id ? id->getInt() : -1] = {};
    if (const BValue* opacity = valueOf(record, "substrate_opacity", BValue::INT)) step.substrateOpacity = opacity->getInt();
    if (const BValue* under = valueOf(record, "substrate_under_gui", BValue::BOOL)) step.substrateUnderGui = under->getBool();
    readSeconds(record, "duration_time", step.durationTime);
    readSeconds(record, "delay_before_start", step.delayBeforeStart);
    readValues(record, "shown_nodes", step.shownNodes, readText);
}

// Null leaves the session that is attached in place; only cleanup() detaches it.
void TutorialBase::setupSession(GameSession* session) {
    if (session) session_.attach(session);
}

void TutorialBase::setupDialogElementsContainer(DialogElementsContainer* container) {
    if (container) dialogs_.attach(container);
}

void TutorialBase::run() {
    if (!layer_) createLayer();
    if (session_.hasSession()) {
        session_.lockAllCatchers();
        session_.lockAllCharacters();
        session_.setPrallaxActive(false);
        session_.setStoryLineBBTsLocked(true);
        mainGui_.setAllGuiElementsLocked(true);
    }
    KeyboardManager::getInstance().addHandlerToChain(this);
    onTutorialStart();
    if (notifier_) notifier_->onTutorialStart();
    showNextStep();
}

// --- Steps

void TutorialBase::showNextStep() {
    if (ending_) return;
    const auto next = steps_.find(currentStep_ + 1);
    const float delay = next == steps_.end() ? 0 : next->second.delayBeforeStart;
    // The step number is worked out when the call fires, not now, so it follows any change of
    // currentStep_ in between. Even without a delay the step comes through the scheduler, never
    // from inside this call.
    scheduler().schedule(this, nextStepKey, [this](float) { showStep(currentStep_ + 1); }, {.times = 1, .delay = delay});
    if (!isDelay(delay)) return;
    // During a real delay the former step must not linger: its elements go and the darkening fades
    // out, while currentStep_ still names it. With a delay of 2 seconds and a fade of 0.3, the
    // screen stays clear for about 1.7.
    changeElements(elementsOf(currentStep_), {});
    if (layer_) layer_->runAction(engine::fadeTo(getFadeActionTime(), 0));
    onHideTutorialPreviousStep();
}

// Counts the waiting step as passed without showing it, and starts nothing itself. With step 3
// current and 4 waiting, currentStep_ becomes 4 and the next showNextStep() leads to 5.
void TutorialBase::skipDelayedStep() {
    if (!scheduler().isScheduled(this, nextStepKey)) return;
    scheduler().unschedule(this, nextStepKey);
    ++currentStep_;
}

void TutorialBase::showStep(int step) {
    if (!layer_ || ending_) return;
    // The hook still finds the former step in currentStep_.
    onBeforeTutorialStepStart(step);
    // The exchange hands over the former number while storing the new one, so elements of both
    // steps can be compared. The second list uses the parameter, so the order in which the
    // arguments are evaluated does not matter.
    changeElements(elementsOf(std::exchange(currentStep_, step)), elementsOf(step));
    const auto found = steps_.find(step);
    // The layer is tested again because the hook may have called cleanup(). In that case
    // finishTutorial() finds neither layer nor notifier and does nothing.
    if (found == steps_.end() || !layer_) return finishTutorial();
    const sStepInfo& info = found->second;
    layer_->setLocalZ(info.substrateUnderGui ? underHud : overHud);
    fadeLayer(info.substrateOpacity, [this] { onStepShowAnimFinish(); });
    // The timer starts along with the fade-in, so the fade counts towards the duration. A step
    // without one stays until something else moves the tutorial on.
    if (isDelay(info.durationTime)) scheduler().schedule(this, stepTimerKey, [this](float seconds) { onStepTimerTick(seconds); });
}

void TutorialBase::onStepShowAnimFinish() {
    // Kept aside because the hook below may move to another step; the notifier must hear of the
    // same number as the hook.
    const int step = currentStep_;
    for (Node* element : elementsOf(step)) playTouchAnim(element);
    onTutorialStepStart(step);
    if (notifier_) notifier_->onTutorialStepStart(step);
}

void TutorialBase::onStepTimerTick(float seconds) {
    // Adds up the frame times until the duration is reached: for 2 seconds and ticks of 0.5, the
    // fourth tick moves on.
    if ((stepTime_ += seconds) < steps_[currentStep_].durationTime) return;
    stepTime_ = 0;
    scheduler().unschedule(this, stepTimerKey);
    showNextStep();
}

// --- Ending

void TutorialBase::finishTutorial() {
    interruptTutorial();
    // Completion is told as the fade-out begins, not after it, and once at most, even when this is
    // called again or during an interruption that is already fading.
    if (notifier_ && !std::exchange(completed_, true)) notifier_->onTutorialComplete();
}

void TutorialBase::interruptTutorial() {
    // The layer is tested first, so that without one ending_ stays unset. A second call during the
    // fade stops here, which keeps end() from being set off twice.
    if (!layer_ || std::exchange(ending_, true)) return;
    scheduler().unscheduleAll(this);
    // What shows fades along. Without its spotlight, the lit place would turn dark for a moment.
    for (const auto& element : layer_->getChildren())
        if (!element->getName().empty() && !dynamic_cast<SpotlightSprite*>(element.get())) hideElement(*element);
    fadeLayer(0, [this] { end(); });
}

void TutorialBase::end() {
    // A copy, because cleanup() empties notifier_ before the last call below needs it.
    ITutorialsSystemNotifier* notifier = notifier_;
    MetricEventsManager::getInstance().reportEvent(eMetricType::TUTORIAL_END, {{"tutorial_id", getTutorialIDForMetrics()}});
    onTutorialFinish();
    if (!notifier_) return; // that has made it give way to another
    cleanup();
    notifier->onTutorialRemove();
}

void TutorialBase::cleanup() {
    // An empty notifier_ marks a tutorial that is already cleaned up, so a repeated call does
    // nothing.
    if (!std::exchange(notifier_, nullptr)) return;
    ending_ = true;
    // Comes before the proxies are detached, so the hook can still reach the game through them,
    // and before unscheduleAll(), so nothing it schedules outlives the tutorial.
    onCleanup();
    scheduler().unscheduleAll(this);
    for (const auto& node : listenedNodes_)
        if (node) node->clearNodeExtListener();
    KeyboardManager::getInstance().delHandlerFromChain(this);
    // layer_ is emptied before the removal, so code that runs during it already finds no layer.
    if (layer_) std::exchange(layer_, nullptr)->removeFromParent();
    session_.attach(nullptr);
    dialogs_.attach(nullptr);
    guiManager_.attach(nullptr);
    // Has to precede attach(nullptr), while the proxy still has its GUI.
    mainGui_.delInfoBadgeLock("TUTORIAL");
    mainGui_.attach(nullptr);
}

// Silent once cleanup() has begun, onCleanup() included; the static overload has no such check.
void TutorialBase::sendMetric(int step) const {
    if (notifier_) sendMetric(getTutorialIDForMetrics(), step);
}

void TutorialBase::sendMetric(const std::string& tutorialID, int step) {
    MetricEventsManager::getInstance().reportEvent(eMetricType::TUTORIAL_STEP, {{"tutorial_id", tutorialID}, {"step", step}});
}

// --- Locks

void TutorialBase::setLayerShown(bool shown) {
    setShown(layer_.get(), shown);
    KeyboardManager& keys = KeyboardManager::getInstance();
    shown ? keys.addHandlerToChain(this) : keys.delHandlerFromChain(this);
}

void TutorialBase::lockAllInteraction() {
    session_.lockAllCatchers();
    session_.setPrallaxActive(false);
    session_.lockAllCharacters();
    session_.setStoryLineBBTsLocked(true);
    dialogs_.hideDialogHistoryViewer();
    dialogs_.setDialogHistoryButtonEnable(false);
    mainGui_.setAllGuiElementsLocked(true);
}

void TutorialBase::unlockAllInteraction() {
    session_.unlockAllCatchers();
    session_.setPrallaxActive(true);
    session_.unlockAllCharacters();
    session_.setStoryLineBBTsLocked(false);
    mainGui_.setAllGuiElementsLocked(false);
    dialogs_.setDialogHistoryButtonEnable(true);
}

void TutorialBase::lockAllInteractions() {
    session_.lockAllCollectibles();
    session_.lockTouches();
    session_.setSessionZoomerEnabled(false);
    mainGui_.addInfoBadgeLock("TUTORIAL");
    lockAllInteraction();
}

void TutorialBase::unlockAllInteractions() {
    session_.unlockAllCollectibles();
    session_.unlockTouches();
    session_.setSessionZoomerEnabled(true);
    unlockAllInteraction();
    mainGui_.delInfoBadgeLock("TUTORIAL");
}

// --- Parameters and saved values

float TutorialBase::getFloatParam(const std::string& name, float otherwise) const {
    return numberOf(params_.at(name), otherwise);
}

// The value comes back in whatever kind it was saved; getSaved() adds the check of the kind.
BValue TutorialBase::getProfileValue(const std::string& name, const BValue& otherwise) const {
    const BValue saved = profile().getValueFromTag("TUTORIAL", id_, BValue::Null);
    return saved.at(name).checkType(BValue::NONE) ? otherwise : saved.at(name);
}

// The kind of the fallback decides: a saved text "5" asked for with getInt(name, 3) gives 3.
BValue TutorialBase::getSaved(const std::string& name, const BValue& otherwise) const {
    const BValue value = getProfileValue(name, otherwise);
    return value.checkType(otherwise.getType()) ? value : otherwise;
}

void TutorialBase::setProfileValue(const std::string& name, const BValue& value) {
    // The profile keeps one record for the whole tutorial, so the entry is set in a copy and the
    // record is written back. Where nothing is saved yet the copy is Null, and it has to become a
    // map before getValueMap().
    BValue saved = profile().getValueFromTag("TUTORIAL", id_, BValue::Null);
    saved.reset(BValue::MAP, false);
    saved.getValueMap()[name] = value;
    profile().setValueToTag("TUTORIAL", id_, saved);
}
