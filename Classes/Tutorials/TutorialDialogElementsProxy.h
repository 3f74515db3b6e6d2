#pragma once

#include <string>

class DialogNode;
struct sDialogSpeechInfo;
namespace engine {
class Node;
}

// The running tutorial's view of the dialogs. There is one only while a tutorial runs.
class TutorialDialogElementsProxy {
public:
    void onDialogStart() {}
    void onDialogFinish() {}
    void onDialogChoicesStartToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo& speech) {}
    void onDialogChoicesFinishToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo& speech) {}
    void onDialogChoiceStart() {}
    void onDialogChoiceUnfinished(engine::Node* button, engine::Node* otherButton) {}
    void onDialogChoiceFinish() {}
    void onDialogHistoryViewerStartOpen() {}
    void onDialogHistoryViewerStartClosing() {}
};
