/*
 * Runs a hint in two phases, each with its own executor: first the preparations that its
 * components ask for, then the components themselves. Both executors report to
 * onComponentsExecutingFinish(), which tells the phases apart by hintState_. Each way to end a
 * hint leads to interruptProcessingHint(), which returns everything to Idle, so a new hint always
 * starts from there.
 */
#include "Classes/Hints/HintsServiceBase.h"

#include "Classes/Hints/HighlightInvItemComp.h"
#include "Classes/Hints/HighlightPhoneComp.h"
#include "Classes/Hints/SceneAlignmentComp.h"
#include "Classes/Hints/ScrollInventoryComp.h"
#include "Classes/Sessions/SessionServices.h"

using engine::refCast;
using engine::RefPtr;
using sessions::hud;

HintsServiceBase::~HintsServiceBase() { interruptProcessingHint(); }

bool HintsServiceBase::generateHint() {
    interruptProcessingHint();
    std::string id;
    HintComponents components;
    generateHintIDAndVisualComponents(id, components);
    // A subclass may leave nulls in the list; a list of nothing else counts as no hint.
    std::erase(components, nullptr);
    if (components.empty()) return false;

    // A running hint needs an id that isn't empty, since an empty one means that none runs.
    processingHintID_ = id.empty() ? "1" : id;
    if (hud()) hud()->addMainGuiListener(&sceneWatch_);
    for (const auto& component : components) hintExecutor_.addExecutingComponent(component);
    prepareFor(components);
    hintState_ = State::Preparing;
    if (preparationExecutor_.isExecutingComponentsExist()) preparationExecutor_.executeComponents();
    else executeProcessingHintComponents();
    return true;
}

// One zoom, one scroll of the room and one of the inventory bar serve them all.
void HintsServiceBase::prepareFor(const HintComponents& components) {
    bool zoomsOut = false;
    RefPtr<SceneAlignmentComp> alignment;
    const auto scroll = ScrollInventoryComp::create();
    for (const auto& component : components) {
        const auto preparation = component->doVisualPreparation();
        // The exchange answers false for the first zoom-out, which is kept, and true for later
        // ones, which are dropped.
        if (!preparation || (preparation->getType() == HINT_COMP_ZOOM_OUT && std::exchange(zoomsOut, true))) continue;
        const auto aligning = refCast<SceneAlignmentComp>(preparation);
        if (const auto scrolling = refCast<ScrollInventoryComp>(preparation)) scroll->addInventoryItemsToScroll(scrolling->getInventoryItemsToScroll());
        else if (aligning && alignment) alignment->addAlignmentOf(*aligning);
        else preparationExecutor_.addExecutingComponent(preparation);
        // The first alignment is already queued, and later ones are folded into that same object:
        // of three, one runs and covers all.
        if (!alignment) alignment = aligning;
    }
    if (scroll->isScrollRequired()) preparationExecutor_.addExecutingComponent(scroll);
}

void HintsServiceBase::executeProcessingHintComponents() {
    hintState_ = State::Executing;
    hintExecutor_.executeComponents();
}

void HintsServiceBase::onComponentsExecutingFinish() {
    if (hintState_ == State::Preparing) return executeProcessingHintComponents();
    if (hintState_ != State::Executing) return;
    // Copied because the interruption clears it. The subclass hears of the end only once the state
    // is Idle, so it may start another hint from there.
    const std::string id = processingHintID_;
    interruptProcessingHint();
    onHintFinishExecuting(id);
}

void HintsServiceBase::interruptProcessingHint() {
    // Idle is set before the executors are stopped, so a finish that they report meanwhile is
    // ignored and a nested call returns here.
    if (std::exchange(hintState_, State::Idle) == State::Idle) return;
    processingHintID_.clear();
    if (hud()) hud()->delMainGuiListener(&sceneWatch_);
    hintExecutor_.interruptComponentsExecuting();
    preparationExecutor_.interruptComponentsExecuting();
}

void HintsServiceBase::interruptHintComponent(const std::string& name) {
    hintExecutor_.interruptComponent(name);
    if (!hintExecutor_.isExecutingComponentsExist()) interruptProcessingHint();
}

void HintsServiceBase::interruptHintToPhone() { interruptHintComponent(HighlightPhoneComp::componentName); }

void HintsServiceBase::interruptHintToInvItem(const std::string& itemID) {
    const std::string name = HighlightInvItemComp::nameFor(itemID);
    // Without this check, an item that the hint doesn't show could reach the last test and end the
    // hint.
    if (!hintExecutor_.isExecutingComponentExist(name)) return;
    hintExecutor_.interruptComponent(name);
    if (!hintExecutor_.isExecutingComponentsByTypeExist()) interruptProcessingHint();
}
