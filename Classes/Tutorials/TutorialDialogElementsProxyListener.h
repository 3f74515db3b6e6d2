/*
 * Receives the dialog events that TutorialDialogElementsProxy forwards. The bodies are empty, so a
 * tutorial overrides just those it needs.
 */
#pragma once

#include <string>

// Declarations are enough here, as these types are passed only by pointer or reference; an
// override that looks inside them needs their headers.
class DialogNode;
struct sDialogSpeechInfo;
namespace engine {
class Node;
}

// What a tutorial hears of the dialogs.
class TutorialDialogElementsProxyListener {
public:
    virtual ~TutorialDialogElementsProxyListener() = default;

    virtual void onDialogStart() {}
    virtual void onDialogFinish() {}
    virtual void onDialogChoicesStartToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo& speech) {}
    virtual void onDialogChoicesFinishToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo& speech) {}
    virtual void onDialogChoiceStart() {}
    virtual void onDialogChoiceUnfinished(engine::Node* button, engine::Node* otherButton) {}
    virtual void onDialogChoiceFinish() {}
    virtual void onDialogHistoryViewerStartOpen() {}
    virtual void onDialogHistoryViewerStartClosing() {}
};
