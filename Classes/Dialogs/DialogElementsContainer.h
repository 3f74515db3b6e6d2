#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Dialogs/DialogElementsContainerListener.h"
#include "Classes/Dialogs/DialogHistoryViewerListener.h"
#include "Classes/Gui/Locks/LockersTracker.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Gui/UIAdaptiveView.h"
#include "engine/core/ListenerList.h"
#include "engine/input/Events.h"

#include <optional>
#include <string>

class DialogHistoryViewer;
class GameSession;
class IMainSessionGui;
class SessionParallaxerNode;
class SessionWidgetsActionsController;
class TutorialDialogElementsProxy;

namespace engine {
class Widget;
}

// The game scene's layer for dialogs, which stays while sessions come and go. It runs one dialog at a time, makes taps its
// steps, holds the history's viewer, and tells all who care what happens. The camera stands still for both.
class DialogElementsContainer : public UIAdaptiveView, private DialogNodeListener, private DialogHistoryViewerListener,
                                public MainSessionGuiListener, private AudioProvider, public LockersTracker {
public:
    DialogElementsContainer();

    // Once its view is built.
    void setup();
    void onMainGuiCreated(IMainSessionGui* gui);
    void setGameSession(GameSession* session);
    GameSession* getGameSession() const;
    void setTutorialProxy(TutorialDialogElementsProxy* proxy) { tutorialProxy_ = proxy; }
    void setSessionWidgetsActionsController(SessionWidgetsActionsController* controller) { storyActions_ = controller; }
    void addDialogElementsContainerListener(DialogElementsContainerListener* listener) { listeners_.add(listener); }
    void removeDialogElementsContainerListener(DialogElementsContainerListener* listener) { listeners_.remove(listener); }

    // --- Dialogs. While one runs, both answer that one. Null, with a line in the log, where its view or record is missing.
    DialogNode* createDialog(const std::string& dialogID);
    // Ready to be played.
    DialogNode* createDialogFromInfo(const std::string& dialogID);
    DialogNode* getDialogNode() const { return dialog_.get(); }
    bool isDialogActive() const { return getDialogNode(); }
    std::string getRunningDialogID() const;
    void continueDialog();
    void setDialogStepDelayed(bool delayed);
    // Hidden and frozen meanwhile.
    void setDialogPaused(bool paused);
    float getChoiceButtonsWorldPosY() const;
    // Both break the dialog off, and nobody hears of it.
    void reset();
    void clearDialogNode();

    // --- The history
    void setDialogHistoryViewer(DialogHistoryViewer* viewer);
    DialogHistoryViewer* getDialogHistoryViewer() const { return viewer_.get(); }
    void closeDialogHistoryViewer();
    bool isHistoryShown() const;
    void setDialogHistoryButtonEnabled(bool enabled);

    void resumeAutoPlay() override;
    // By the phone, or by the question whether to quit. No dialog moves on by itself beneath them.
    bool isCovered() const;
    void onPhoneFinishClose() override { onUncovered(); }
    void onQuitGameWindowStartOpening() override { quitAsked_ = true; }
    void onQuitGameWindowStartClosing() override;
    void onMainGuiViewSwitchingStart(eMainGuiViewState from, eMainGuiViewState to) override;
    void onCUClosedFast(const std::string& closeupID) override;
    void onLocked() override { setDialogHistoryButtonEnabled(false); }
    void onUnlocked() override { setDialogHistoryButtonEnabled(true); }

protected:
    ~DialogElementsContainer() override;

private:
    void onDialogStarts(DialogNode* node, const std::string& dialogID) override;
    void onDialogSpeechMarkTriggered(DialogNode* node, const std::string& mark) override;
    void onDialogShowNextSpeech(DialogNode* node, const sDialogSpeechInfo* speech) override;
    void onDialogChoicesStartToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo* speech) override;
    void onDialogChoicesFinishToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo* speech) override;
    void onDialogChoiceSelected(DialogNode* node, const std::string& dialogID, const std::string& choiceID, const std::string& dependent) override;
    void onDialogStartCompleting(DialogNode* node, const std::string& dialogID) override;
    void onDialogCompleted(DialogNode* node, const std::string& dialogID) override;
    void onDialogCharacterChanged(DialogNode* node, const std::string& characterID) override;
    void onDialogChoiceUnfinished(engine::Node* heldButton, engine::Node* otherButton) override;
    void onDialogChoiceFinish() override;
    void onDialogChoiceStart() override;
    void onViewerSwitchedState(eDialogHistoryViewerState state) override;

    template <class Event, class... Arguments> void tell(Event event, const Arguments&... arguments) {
        listeners_.each([&](DialogElementsContainerListener& listener) { (listener.*event)(arguments...); });
    }
    SessionParallaxerNode* getCamera() const;
    // The tap layer and the camera's lock follow from what is on the screen.
    void updateLocks();
    void forgetDialog();
    void reportLine(const std::string& dialogID, const sDialogSpeechInfo& speech, const std::string* branchID);

    void onLockLayerTouch(engine::TouchPhase phase);
    void onSceneDialogHistoryButtonTouch(engine::TouchPhase phase);
    void onDialogNodeDialogHistoryButtonTouch(engine::TouchPhase phase);
    void onDialogHistoryCloseButtonTouch(engine::TouchPhase phase);
    // Sounds when the button is pressed; true when it is clicked.
    bool isClick(engine::TouchPhase phase);
    void onUncovered();
    void onHistoryOpening();
    void onHistoryClosing();

    engine::WeakPtr<GameSession> session_;
    engine::WeakPtr<SessionParallaxerNode> lockedCamera_, followedCamera_; // the dialog listens to the latter
    TutorialDialogElementsProxy* tutorialProxy_ = nullptr;
    SessionWidgetsActionsController* storyActions_ = nullptr;
    engine::ListenerList<DialogElementsContainerListener> listeners_;

    engine::WeakPtr<DialogNode> dialog_;
    engine::WeakPtr<DialogHistoryViewer> viewer_;
    engine::WeakPtr<engine::Widget> tapLayer_, sceneHistoryButton_;
    std::optional<std::string> closeupClosedForHistory_;
    int lineCounter_ = 0; // for reports
    bool stepDelayed_ = true, dialogStarted_ = false, dialogPaused_ = false, quitAsked_ = false;
};
