/*
 * Keeps the speeches that the player has seen, newest first and up to a limit, along with the IDs
 * of the completed dialogs. The speech on the screen waits in shownSpeech_ and joins the list when
 * the next one shows or the dialog completes. The profile gets only the IDs and the answers given;
 * loadProgress rebuilds the speeches by walking those dialogs again.
 */
#include "Classes/Dialogs/DialogHistory.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/Profile/PlayerProfile.h"
#include "corvel/game/BGameManager.h"

#include <algorithm>

namespace {

// Along the answers that the player gave, or past all questions.
std::vector<const sDialogSpeechInfo*> spokenIn(const sDialogInfo& dialog, bool withAnswers) {
    // If the dialog's first speech can't be found, the walk begins at ID 0.
    const int first = dialog.findSpeech(dialog.firstSpeechID) ? dialog.firstSpeechID : 0;
    return dialog.walkSpeeches(first, [&](const sDialogSpeechInfo& speech) {
        // The answer's next ID is the one that setChoiceForCurrentlyShownSpeech saved. Without
        // answers a question is passed by its own next ID.
        return withAnswers && !speech.choices.empty() ? PlayerProfile::getInstance().getSpeechChoiceNextID(dialog.id, speech.id) : speech.next;
    });
}

void translateSpeech(sDialogHistorySpeechInfo& entry) {
    const sDialogInfo* dialog = DataManager::getInstance().getDialogInfo(entry.dialogID);
    // If the dialog or the speech is not found, the entry keeps its old text.
    if (const sDialogSpeechInfo* speech = dialog ? dialog->findSpeech(entry.speech.id) : nullptr) entry.speech = *speech;
}

} // namespace

DialogHistory& DialogHistory::getInstance() {
    // Never destroyed, like the listeners' lists that it stands in and that stand in it.
    static DialogHistory& history = *new DialogHistory;
    return history;
}

int DialogHistory::getMaxViewedSpeechesCount() const { return DataManager::getInstance().getGameMainInfo().dialogHistorySpeechesCount; }

const sDialogHistorySpeechInfo* DialogHistory::getViewedSpeechInfo(int index) const {
    // Index 0 is the newest speech. An index outside the list gives null.
    return index >= 0 && index < getViewedSpeechesCount() ? &viewedSpeeches_[index] : nullptr;
}

// --- While a dialog runs

void DialogHistory::onDialogStarted(DialogNode*, const std::string& dialogID) {
    currentDialogID_ = dialogID;
    // A completed dialog that is played again leaves the list as it is.
    if (isCompleted(dialogID)) return;
    const auto isOfThis = [&](const sDialogHistorySpeechInfo& entry) { return entry.dialogID == dialogID; };
    // A dialog that was broken off and begins anew would otherwise appear twice. Its waiting
    // speech has to go too, or the next one would push it into the list.
    if (shownSpeech_ && isOfThis(*shownSpeech_)) shownSpeech_.reset();
    if (std::erase_if(viewedSpeeches_, isOfThis) > 0) listeners_.each([](DialogHistoryListener& listener) { listener.onViewedSpeechesUpdated(); });
}

void DialogHistory::onDialogShowNextSpeech(DialogNode* node, const sDialogSpeechInfo* speech) {
    if (!node || !speech || isCompleted(node->getDialogID())) return;
    // The same speech shown twice in a row counts once.
    const bool shownAlready = shownSpeech_ && shownSpeech_->dialogID == currentDialogID_ && shownSpeech_->speech.id == speech->id;
    if (!shownAlready) setCurrentlyShownSpeech(speech);
}

void DialogHistory::setCurrentlyShownSpeech(const sDialogSpeechInfo* speech) {
    if (!speech) return;
    // The old speech must be stored before it is overwritten. After speeches 1, 2 and 3 the list
    // holds 2 and 1, while 3 still waits.
    pushCurrentlyShownSpeechToViewedSpeeches();
    shownSpeech_ = {currentDialogID_, *speech};
}

void DialogHistory::pushCurrentlyShownSpeechToViewedSpeeches() {
    if (!shownSpeech_ || !remember(*shownSpeech_)) return;
    // The listeners get a copy, so one that changes the shown speech doesn't change what the
    // others are told.
    listeners_.each([entry = *shownSpeech_](DialogHistoryListener& listener) { listener.onSpeechPushedToViewedSpeeches(entry); });
}

bool DialogHistory::remember(sDialogHistorySpeechInfo entry) {
    // With a limit of 3 and c, b, a in the list, adding d leaves d, c, b. With a limit of 0 the
    // new entry is dropped at once, and the false result keeps the listeners from being told.
    viewedSpeeches_.push_front(std::move(entry));
    while (!viewedSpeeches_.empty() && getViewedSpeechesCount() > getMaxViewedSpeechesCount()) viewedSpeeches_.pop_back();
    return !viewedSpeeches_.empty();
}

void DialogHistory::onDialogChoiceSelected(DialogNode*, const std::string& dialogID, const std::string& choiceID) {
    setChoiceForCurrentlyShownSpeech(dialogID, choiceID);
}

void DialogHistory::setChoiceForCurrentlyShownSpeech(const std::string& dialogID, const std::string& choiceID) {
    // Saves where the answer leads, not the answer itself, for the walk at loading. An unknown
    // choice saves nothing.
    if (const sDialogSpeechChoiceInfo* choice = shownSpeech_ ? shownSpeech_->speech.findChoice(choiceID) : nullptr)
        PlayerProfile::getInstance().saveSpeechChoiceNextID(dialogID, shownSpeech_->speech.id, choice->next);
}

void DialogHistory::onDialogCompleted(DialogNode*, const std::string& dialogID) {
    if (!isCompleted(dialogID)) {
        // No further speech will push the last one, so it is pushed here. This comes before
        // addCompletedDialog, which drops IDs without speeches in the list: a first dialog of a
        // single line would lose its ID at once.
        pushCurrentlyShownSpeechToViewedSpeeches();
        addCompletedDialog(dialogID);
    }
    shownSpeech_.reset();
    currentDialogID_.clear();
}

void DialogHistory::notifyCSEnded(const std::string& cutsceneID) {
    const DataManager& data = DataManager::getInstance();
    const sDialogInfo* dialog = data.getDialogInfo(data.getDialogIDByCSID(cutsceneID));
    if (!dialog) return;
    // A cutscene's speeches enter the list together, past its questions, and the listeners hear of
    // them once, at the end.
    for (const sDialogSpeechInfo* speech : spokenIn(*dialog, false)) remember({dialog->id, *speech});
    addCompletedDialog(dialog->id);
    listeners_.each([](DialogHistoryListener& listener) { listener.onViewedSpeechesUpdated(); });
}

// --- The completed dialogs

bool DialogHistory::isCompleted(const std::string& dialogID) const { return std::ranges::find(completedDialogIDs_, dialogID) != completedDialogIDs_.end(); }

void DialogHistory::addCompletedDialog(const std::string& dialogID) {
    completedDialogIDs_.push_front(dialogID);
    clearUnusedCompletedDialogsID();
    saveCompletedDialogsIDToProfile();
}

// Those older than the oldest speech. One of a dialog that was broken off says nothing about the list.
void DialogHistory::clearUnusedCompletedDialogsID() {
    // Searches from the oldest end. With the dialogs c, b, a and no speech of a left, it finds one
    // of b, and a is dropped below. The found ID is surely in the list, so the loop there ends.
    const auto oldest = std::find_if(viewedSpeeches_.rbegin(), viewedSpeeches_.rend(), [this](const auto& entry) { return isCompleted(entry.dialogID); });
    if (oldest == viewedSpeeches_.rend()) return completedDialogIDs_.clear();
    while (completedDialogIDs_.back() != oldest->dialogID) completedDialogIDs_.pop_back();
}

void DialogHistory::saveCompletedDialogsIDToProfile() const {
    PlayerProfile::getInstance().saveCompletedDialogsID(BValue::Vector(completedDialogIDs_.begin(), completedDialogIDs_.end()));
}

// --- Loading

void DialogHistory::resetProgress() {
    viewedSpeeches_.clear();
    completedDialogIDs_.clear();
    shownSpeech_.reset();
    currentDialogID_.clear();
}

void DialogHistory::loadProgress() {
    // Not before the dialogs are loaded, which must hear of another language first.
    if (BStringManager* strings = BGameManager::getInstance()->getStringManager()) strings->addBStringManagerListener(this);
    // Emptied first, so that loading twice doesn't double the entries.
    resetProgress();
    loadCompletedDialogsID();
    loadViewedSpeeches();
}

void DialogHistory::loadCompletedDialogsID() {
    const BValue saved = PlayerProfile::getInstance().getCompletedDialogsID(BValue::Null);
    const auto take = [this](const BValue& id) { completedDialogIDs_.push_back(id.checkType(BValue::STRING) ? id.getString() : ""); };
    // The IDs may be saved as a list or as a map. Anything else leaves no completed dialogs.
    if (saved.checkType(BValue::VECTOR)) std::ranges::for_each(saved.getValueVector(), take);
    if (saved.isStringMap())
        for (const auto& [key, id] : saved.getValueMap()) take(id);
}

void DialogHistory::loadViewedSpeeches() {
    // From the oldest dialog to the newest, because remember adds at the front and drops the
    // oldest beyond the limit. A dialog that is no longer in the data is passed over.
    for (auto id = completedDialogIDs_.rbegin(); id != completedDialogIDs_.rend(); ++id)
        if (const sDialogInfo* dialog = DataManager::getInstance().getDialogInfo(*id))
            for (const sDialogSpeechInfo* speech : spokenIn(*dialog, true)) remember({*id, *speech});
    listeners_.each([](DialogHistoryListener& listener) { listener.onViewedSpeechesUpdated(); });
}

void DialogHistory::translateDialogHistory() {
    // The entries are copies of the speeches, so after a change of language their text must be
    // fetched again.
    std::ranges::for_each(viewedSpeeches_, translateSpeech);
    if (shownSpeech_) translateSpeech(*shownSpeech_);
}
