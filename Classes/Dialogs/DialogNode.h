#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Dialogs/DialogNodeListener.h"
#include "Classes/Gui/UIAdaptiveView.h"
#include "Classes/SceneTools/SessionParallaxerNodeListener.h"
#include "Classes/Story/DialogsDataManager.h"
#include "engine/input/Events.h"

#include <array>
#include <optional>
#include <string>

class PaymentSystem;

namespace engine {
class Widget;
}

// One dialog on the screen: speech after speech in a box with the speaker's portrait, and choices as two buttons, of which
// the player holds one until it has filled. It tells its listener, does nothing to the story itself, and leaves when it is over.
class DialogNode : public UIAdaptiveView, private engine::NodeExtListener, public SessionParallaxerNodeListener, private AudioProvider {
public:
    enum eDialogState {
        DS_IDLE,
        DS_NEXT_LINE,     // a choice has been taken
        DS_SPEECH,
        DS_CHOICE_SPEECH, // a speech with choices, whose buttons come with the next tap
        DS_CHOICES,
        DS_COMPLETING,
    };

    DialogNode();

    void setDialogID(const std::string& id) { dialogID_ = id; }
    const std::string& getDialogID() const { return dialogID_; }
    // It keeps a copy. Ignored once the dialog is playing.
    void pushDialogInfo(const sDialogInfo* info);
    void setDialogNodeListener(DialogNodeListener* listener) { listener_ = listener; }
    void setPaymentObject(PaymentSystem* payment) { payment_ = payment; }
    // A new speaker's line waits until the camera has got to them.
    void setIsStepDelayed(bool delayed) { stepDelayed_ = delayed; }
    // Only carried, for whoever listens.
    void setIsGenerateStoryPoints(bool generate) { generateStoryPoints_ = generate; }
    bool getIsGenerateStoryPoints() const { return generateStoryPoints_; }

    void play(float = 0);
    // The player's tap; ignored while something moves.
    void continueDialog();
    // Plays the line that waits for the camera, if one does.
    void playDelayedStep();
    void stop();
    // As if the finger were lifted from the choice that it holds.
    void releaseChoice();

    bool checkDialogState(eDialogState state) const { return state_ == state; }
    const sDialogSpeechInfo* getCurrentSpeechInfo() const { return speech_; }
    std::string getDialogSoundGroupID() const { return dialog_ ? dialog_->soundGroup : std::string(); }
    bool getIsCameraScrollDisabled() const { return dialog_ && dialog_->scrollDisabled; }
    // How many animations keep taps off.
    int getActionCount() const { return actionCount_; }
    void incrementActionCount() { ++actionCount_; }
    void decrementActionCount() { actionCount_ = std::max(actionCount_ - 1, 0); }
    // Setting it pays for the choice that is held, and holds only where that succeeds.
    void setIsSelected(bool selected);
    bool getIsSelected() const { return selected_; }

    engine::Rect getDialogBoxBoundingBox() const;
    float getChoiceButtonsWorldPosY() const;
    engine::Widget* getDialogHistoryButton() const;
    void showDialogHistoryButton();
    void hideDialogHistoryButton();
    // Out of sight and out of reach, while something lies over the dialog's scene.
    void setChoicesCovered(bool covered);

    void onNodeSetup() override;
    void onSessionParallaxerFinishMove(const engine::Vec2&) override { playDelayedStep(); }

private:
    // A node of the view, and how it stood when the view was built.
    struct sNodeParams {
        sNodeParams(engine::Node* part = nullptr);
        explicit operator bool() const { return bool(node); }
        engine::Node* operator->() const { return node.get(); }

        engine::WeakPtr<engine::Node> node;
        engine::Size size;
        engine::Vec2 position;
        float scale = 1;
    };
    struct sChoiceButton {
        sNodeParams button, fill;
    };

    template <class... Parameters, class... Arguments> void tell(void (DialogNodeListener::*event)(Parameters...), const Arguments&... arguments) {
        if (listener_) (listener_->*event)(arguments...);
    }
    void initDialogBoxParams();
    void initButtonsParams();
    void setDialogState(eDialogState state);
    void playNodeActionTrack(engine::Node* node, const std::string& track);
    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;
    void onTrackEnded(const std::string& track);

    // --- Speeches
    // Ends the dialog where it has no such speech.
    void setupLine(int speechID);
    std::string getFirstInterlocutor() const;
    void playLine();
    void updateMessageText();
    void updateDialogBoxText();
    void updateCharacterInfo();
    void updateCharacterAvatarImage();
    void showDialogBoxContent();

    // --- Choices
    const sDialogSpeechChoiceInfo* getSelectedChoice() const;
    // Selects the one that is.
    bool isDialogChoicePaid();
    void showButtons();
    void setButtonsTouchEnabled(bool enabled);
    void onChoiceButtonTouched(engine::Widget& button, engine::TouchPhase phase);
    void buttonFilling();
    void buttonClearing();
    void buttonStopActions();
    void buttonClearingEmmediately();
    void fixedButtonSelect();
    void hideButtons();
    void resetButtonsState();
    void setupChoicePath();
    void replaySound(const std::string& sound);

    std::string dialogID_;
    std::optional<sDialogInfo> dialog_;
    PaymentSystem* payment_ = nullptr;
    DialogNodeListener* listener_ = nullptr;
    bool stepDelayed_ = false, generateStoryPoints_ = false;

    eDialogState state_ = DS_IDLE;
    const sDialogSpeechInfo* speech_ = nullptr; // in the dialog
    std::string speaker_;
    eDialogSpeechCharacterEmotion lastEmotion_ = DSCE_DEFAULT;
    bool avatarChanged_ = false, nameChanged_ = false;
    bool lineWaits_ = false; // set up, but not played yet
    int actionCount_ = 0;
    size_t selectedChoice_ = 0;
    bool holding_ = false, selected_ = false, choicesCovered_ = false;

    sNodeParams container_, box_, portrait_, textBox_, name_, message_;
    std::array<sChoiceButton, 2> choices_;
};
