#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Tutorials/TutorialBase.h"

namespace {

// Leads into the phone's journal, where the selfie pulses until it is opened. The story goes on when the phone is closed.
class JournalManagementTutorial : public TutorialBase, public MSGTouchesLockProvider {
    enum Step { Starting = 1, PhoneButton, Journal };
    static constexpr char selfie[] = "PHONE_CAMERA_TERRACE_SELFIE_MEDIUM_WEBP|JN_1_1";

    bool isStopStoryPointPropagate(const std::string& point) override { return point == "SELFIE_MADE"; }

    void onTutorialStart() override { getGameSession().isSessionPaused() ? onSessionPaused() : lockMainGui(); }

    // Who couldn't pay for the selfie needs the windows' buttons and the back key, and finds no phone in the store.
    void onSessionPaused() override {
        unlockMainGui();
        getMainGui().setAllGuiElementsLocked(false);
        setLayerShown(false);
    }

    void onSessionResumed() override {
        setLayerShown(true);
        if (getCurrentStep() == Starting) showNextStep();
    }

    void onTutorialStepStart(int step) override {
        if (step == Starting && !getGameSession().isSessionPaused()) showNextStep();
        if (step == Journal) stopTouchAnim(getTutorialElement("touch_hand_anim_1"));
        if (step != PhoneButton) return;
        lockAllInteractions();
        unlockMainGui();
        getMainGui().setGuiElelmentLocked(MGE_BTN_PHONE, false);
    }

    void onPhoneGuiStartOpen() override {
        sendMetric(1);
        showNextStep();
    }

    void onPhoneBtnPressed(ePhoneGuiButtonID) override {
        if (getCurrentStep() == PhoneButton) showNextStep();
    }

    void onPhoneGuiFinishOpen() override {
        if (getCurrentStep() == Journal) getMainGui().sendEventToPhoneGui("JRNL_PHOTO_PULSE", selfie);
    }

    void onJournalOpenBigPhoto() override {
        sendMetric(2);
        getMainGui().sendEventToPhoneGui("JRNL_PHOTO_STOP_PULSE", selfie);
    }

    void onPhoneGuiStartClose() override {
        if (getCurrentStep() != Journal) return;
        sendMetric(3);
        unlockAllInteractions();
        finishTutorial();
    }
};

const TutorialClass<JournalManagementTutorial> journalClass{"JOURNAL_MANAGMENT"};

} // namespace
