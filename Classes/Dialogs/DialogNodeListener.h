#pragma once

#include <string>

class DialogNode;
struct sDialogSpeechInfo;

namespace engine {
class Node;
}

// Hears what happens in a running dialog.
class DialogNodeListener {
public:
    virtual ~DialogNodeListener() = default;

    virtual void onDialogStarts(DialogNode* node, const std::string& dialogID) {}
    virtual void onDialogSpeechMarkTriggered(DialogNode* node, const std::string& mark) {}
    // A speech with choices is shown twice: as a text, then with its buttons.
    virtual void onDialogShowNextSpeech(DialogNode* node, const sDialogSpeechInfo* speech) {}
    virtual void onDialogChoicesStartToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo* speech) {}
    virtual void onDialogChoicesFinishToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo* speech) {}
    virtual void onDialogChoiceSelected(DialogNode* node, const std::string& dialogID, const std::string& choiceID, const std::string& dependent) {}
    // The box begins to hide, and has hidden.
    virtual void onDialogStartCompleting(DialogNode* node, const std::string& dialogID) {}
    virtual void onDialogCompleted(DialogNode* node, const std::string& dialogID) {}
    virtual void onDialogCharacterChanged(DialogNode* node, const std::string& characterID) {}
    // A choice's button was let go too early, has filled and is paid, is touched.
    virtual void onDialogChoiceUnfinished(engine::Node* heldButton, engine::Node* otherButton) {}
    virtual void onDialogChoiceFinish() {}
    virtual void onDialogChoiceStart() {}
};
