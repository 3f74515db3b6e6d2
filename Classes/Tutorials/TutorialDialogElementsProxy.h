/*
 * Stands between a tutorial and the dialogs in both directions. Controls and questions go down to
 * the container, which attach() sets and which may vanish at any time; events come up through the
 * on... methods and go straight on to the listener, unchanged and at once.
 */
#pragma once

#include "Classes/Tutorials/TutorialDialogElementsProxyListener.h"
#include "engine/core/RefCounted.h"

class DialogElementsContainer;

// The running tutorial's view of the dialogs. Without a container its controls do nothing.
class TutorialDialogElementsProxy {
public:
    explicit TutorialDialogElementsProxy(TutorialDialogElementsProxyListener& listener);
    // Defined in the source file, where DialogElementsContainer is a complete type for the weak
    // pointer to work with.
    ~TutorialDialogElementsProxy();
    // Gives the former one its history button back; null for none.
    void attach(DialogElementsContainer* container);

    void setDialogHistoryButtonEnable(bool enabled);
    void hideDialogHistoryViewer();
    bool isDialogActive() const;
    std::string getRunningDialogID() const;
    float getChoiceButtonsWorldPosY() const;

    // ===== What it passes on

    void onDialogStart() { listener_->onDialogStart(); }
    void onDialogFinish() { listener_->onDialogFinish(); }
    void onDialogChoicesStartToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo& speech) {
        listener_->onDialogChoicesStartToShow(node, dialogID, speech);
    }
    void onDialogChoicesFinishToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo& speech) {
        listener_->onDialogChoicesFinishToShow(node, dialogID, speech);
    }
    void onDialogChoiceStart() { listener_->onDialogChoiceStart(); }
    void onDialogChoiceUnfinished(engine::Node* button, engine::Node* otherButton) { listener_->onDialogChoiceUnfinished(button, otherButton); }
    void onDialogChoiceFinish() { listener_->onDialogChoiceFinish(); }
    void onDialogHistoryViewerStartOpen() { listener_->onDialogHistoryViewerStartOpen(); }
    void onDialogHistoryViewerStartClosing() { listener_->onDialogHistoryViewerStartClosing(); }

private:
    // Not owned, and never null, as the constructor takes a reference. The listener must outlive
    // the proxy; TutorialBase ensures this by holding the proxy as a member and passing itself.
    TutorialDialogElementsProxyListener* listener_;
    // Weak, so a container that is destroyed first reads as null and the tests in the methods
    // hold.
    engine::WeakPtr<DialogElementsContainer> container_;
    // False while the tutorial has the button disabled; attach() reads it to know whether there is
    // something to give back.
    bool historyButtonEnabled_ = true;
};
