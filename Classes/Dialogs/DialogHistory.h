#pragma once

#include "Classes/Story/DialogsDataManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/core/ListenerList.h"

#include <deque>
#include <optional>
#include <string>

class DialogNode;

struct sDialogHistorySpeechInfo {
    std::string dialogID;
    sDialogSpeechInfo speech;
};

class DialogHistoryListener {
public:
    virtual ~DialogHistoryListener() = default;
    virtual void onSpeechPushedToViewedSpeeches(const sDialogHistorySpeechInfo& entry) {}
    // Rebuilt, or longer by several.
    virtual void onViewedSpeechesUpdated() {}
};

// The last speeches that the player has read. Only the ids of their dialogs and the answers given are saved;
// the speeches are found again from those.
class DialogHistory : private BStringManagerListener {
public:
    static DialogHistory& getInstance();

    void loadProgress();
    void resetProgress();

    // One that was broken off begins again, and so does what is written down of it.
    void onDialogStarted(DialogNode* node, const std::string& dialogID);
    // A dialog that is played again adds nothing.
    void onDialogShowNextSpeech(DialogNode* node, const sDialogSpeechInfo* speech);
    void onDialogChoiceSelected(DialogNode* node, const std::string& dialogID, const std::string& choiceID);
    void onDialogCompleted(DialogNode* node, const std::string& dialogID);
    // What was said in a cutscene is written down as a dialog.
    void notifyCSEnded(const std::string& cutsceneID);

    void addCompletedDialog(const std::string& dialogID);
    // The one shown so far moves into the history.
    void setCurrentlyShownSpeech(const sDialogSpeechInfo* speech);
    void pushCurrentlyShownSpeechToViewedSpeeches();
    void setChoiceForCurrentlyShownSpeech(const std::string& dialogID, const std::string& choiceID);

    int getViewedSpeechesCount() const { return static_cast<int>(viewedSpeeches_.size()); }
    // 0 is the newest; null beyond the ends.
    const sDialogHistorySpeechInfo* getViewedSpeechInfo(int index) const;
    int getMaxViewedSpeechesCount() const;

    void addListener(DialogHistoryListener* listener) { listeners_.add(listener); }
    void removeListener(DialogHistoryListener* listener) { listeners_.remove(listener); }

    // Reads all speeches anew, in the language that the dialogs have now.
    void translateDialogHistory();

private:
    DialogHistory() = default;

    void onBStringManagerLanguageChanged(LanguageType, const std::string&) override { translateDialogHistory(); }
    bool isCompleted(const std::string& dialogID) const;
    // False where the history keeps nothing.
    bool remember(sDialogHistorySpeechInfo entry);
    void loadCompletedDialogsID();
    void loadViewedSpeeches();
    void clearUnusedCompletedDialogsID();
    void saveCompletedDialogsIDToProfile() const;

    engine::ListenerList<DialogHistoryListener> listeners_;
    // Both with the newest in front.
    std::deque<sDialogHistorySpeechInfo> viewedSpeeches_;
    std::deque<std::string> completedDialogIDs_;
    std::optional<sDialogHistorySpeechInfo> shownSpeech_;
    std::string currentDialogID_;
};
