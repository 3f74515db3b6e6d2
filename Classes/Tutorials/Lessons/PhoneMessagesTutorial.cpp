#include "Classes/Tutorials/TutorialBase.h"

namespace {

// Follows the player through the phone and, after five seconds on any screen, shows the next tap on the way to answering Zivuz.
// Each screen has two steps: the waiting, and the hand.
class PhoneMessagesTutorial : public TutorialBase {
    struct Screen {
        int step;
        const char* hand;
        int metric; // for following the hand
    };

    static constexpr Screen chats{1, "hand_anim_chats", 3}, rightChat{3, "hand_anim_type", 4}, wrongChat{5, "hand_anim_conversation", 1},
        elsewhere{7, "hand_anim_messages", 2};
    static constexpr std::array screens{&chats, &rightChat, &wrongChat, &elsewhere};
    static constexpr int timerTag = 0;

    bool isOn(const Screen& screen) const { return getCurrentStep() == screen.step || getCurrentStep() == screen.step + 1; }

    void onTutorialStepStart(int step) override {
        getMainGui().lockChatsScrollInteraction(step == chats.step + 1);
        if (step % 2) return runAfter(std::exchange(quickReturn_, false) ? 0.5f : 5, [this, step] { showStep(step + 1); }, timerTag);
        if (isOn(chats)) getMainGui().scrollChatsScrollToTop(0.2f);
        for (const Screen* screen : screens) {
            if (!isOn(*screen)) continue;
            handShown_ = true;
            pendingHands_.insert(screen);
            showTouchAnim(screen->hand, 0.2f);
        }
    }

    void onAbonentPanelPressed(const std::string& contact) override {
        if (contact == "ZIVUZ") follow(chats);
        enter(contact == "ZIVUZ" ? rightChat : wrongChat);
    }

    void onConversationScreenBackBtnPressed() override {
        if (isOn(wrongChat)) quickReturn_ = true;
        follow(wrongChat);
        enter(chats);
    }

    void onPhoneSectionClick(const std::string& section) override {
        if (section == "lock_layer") return;
        if (section != "btn_messages") return enter(elsewhere);
        follow(elsewhere);
        follow(wrongChat);
        enter(chats);
    }

    void onConversationScreenTextFieldPressed() override {
        if (!std::exchange(replyPressed_, true)) handShown_ ? follow(rightChat) : sendMetric(0);
        if (!isOn(rightChat)) return;
        hideAllTouchAnims();
        finishTutorial();
    }

    void onCleanup() override { getMainGui().lockChatsScrollInteraction(false); }

    void follow(const Screen& screen) {
        if (pendingHands_.erase(&screen)) sendMetric(screen.metric);
    }

    void enter(const Screen& screen) {
        hideAllTouchAnims();
        showStep(screen.step);
    }

    void hideAllTouchAnims() {
        for (const Screen* screen : screens) hideTouchAnim(screen->hand);
        cancel(timerTag);
    }

    std::set<const Screen*> pendingHands_; // shown, and not followed yet
    bool quickReturn_ = false, replyPressed_ = false, handShown_ = false;
};

const TutorialClass<PhoneMessagesTutorial> messagesClass{"PHONE_MESSAGES"};

} // namespace
