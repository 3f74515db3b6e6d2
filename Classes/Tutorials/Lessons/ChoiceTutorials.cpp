#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "corvel/nodes/BDrawNode.h"
#include "engine/ui/Widget.h"

namespace {

// Whether a place lies in the rectangle that a draw node shows.
bool checkTouchPos(const engine::Node* node, const engine::Vec2& place) {
    const auto* shape = dynamic_cast<const BDrawNode*>(node);
    if (!shape || !shape->getDrawInfo().checkType(BValue::INT_MAP)) return false;
    const BValue::IntMap& corners = shape->getDrawInfo().getValueIntMap();
    const auto isBetween = [&](float value, int one, int other) {
        return corners.contains(one) && corners.contains(other) && (value - corners.at(one).getFloat()) * (value - corners.at(other).getFloat()) <= 0;
    };
    return isBetween(place.x, 0, 2) && isBetween(place.y, 1, 3);
}

// Shows a player who has twice let go of an answer too early that it must be held until it has filled.
class DialogChoiceTutorial : public TutorialBase {
public:
    explicit DialogChoiceTutorial(int firstStep = 1) : firstStep_(firstStep) {}

protected:
    // Its steps, from the first on.
    enum Phase { Watching, SettingUp, Teaching, Leaving };

    int getPhase() const { return getCurrentStep() - firstStep_; }

    void onBeforeTutorialStepStart(int step) override {
        if (step == firstStep_ + SettingUp) lockTutorialTocuhes();
    }

    void onTutorialStepStart(int) override {
        if (getPhase() == SettingUp) {
            setupTuorialComponents();
            showNextStep();
        } else if (getPhase() == Teaching) {
            if (choiceButton_) choiceButton_->setTouchEnabled(true);
            playAnim();
        } else if (getPhase() == Leaving) {
            unlockTutorialTouches();
            if (!stopAnim()) finishTutorial();
        }
    }

    void onDialogChoiceStart() override {
        if (getPhase() == Teaching) stopAnim();
    }

    // For the time of a window, as after an answer that couldn't be paid for.
    void onSessionPaused() override { setLayerShown(false); }
    void onSessionResumed() override {
        setLayerShown(true);
        if (getPhase() == Teaching) playAnim();
    }

    bool handleBackButtonReleaseEvent() override { return getCurrentStep() > 2 || firstStep_ > 1; }

private:
    void onDialogChoiceUnfinished(Node* released, Node* other) override {
        if (getPhase() == Teaching) {
            sendMetric(1);
            return playAnim();
        }
        if (getPhase() != Watching || --unfinishedLeft_ > 0) return;
        choiceButton_ = dynamic_cast<engine::Widget*>(released);
        otherButton_ = dynamic_cast<engine::Widget*>(other);
        if (!choiceButton_ || !otherButton_) return;
        setButtonsEnabled(false);
        showNextStep();
    }

    void onDialogChoiceFinish() override {
        chosen_ = true;
        if (getPhase() == Teaching) {
            sendMetric(2);
            return showNextStep();
        }
        sendMetric(0);
        finishTutorial();
    }

    // Without a choice the room would stay locked.
    void onDialogFinish() override {
        if (!chosen_) interruptTutorial();
        else if (getPhase() == Leaving) finishTutorial();
    }

    void onCleanup() override {
        if (!chosen_) setButtonsEnabled(true);
        clearTuorialComponents();
    }

    void setButtonsEnabled(bool enabled) {
        for (const auto& button : {choiceButton_, otherButton_})
            if (button) button->setTouchEnabled(enabled);
    }

    void lockTutorialTocuhes() {
        getMainGui().setAllGuiElementsLocked(true);
        Node* lock = getTutorialElement("locklayer");
        // Beside a popup's area it lends only its space: it may cover the whole screen then, the answers too.
        const Node* area = getTutorialElement("cr_all");
        swallowTouches(lock, {}, [lock, shape = area ? area : lock](const Vec2& place) { return checkTouchPos(shape, lock->convertToNodeSpace(place)); });
    }

    void unlockTutorialTouches() {
        getMainGui().setAllGuiElementsLocked(false);
        releaseTouches(getTutorialElement("locklayer"));
    }

    void setupTuorialComponents() {
        if (!choiceButton_) return;
        const bool isFirst = choiceButton_->getTag() == 0;
        const Node* parts = getTutorialElement(isFirst ? "btn_tutor_1" : "btn_tutor_2");
        const auto lend = [&](const char* name) {
            Node* part = parts ? parts->getChildByName(name) : nullptr;
            if (part) BCommonHelper::changeParentNode(part, choiceButton_.get());
            return lent_.emplace_back(part).get();
        };
        setShown(lend("tutorial_lm"), true);
        if ((fill_ = lend("fill_tutor"))) {
            fillSize_ = fill_->getContentSize();
            fill_->setOpacity(0);
        }
        lend("fill_tutor_final");

        const auto [width, height] = choiceButton_->getContentSize();
        moveElement("spotlight", choiceButton_->convertToWorldSpace({width / 2, height / 2}));
        moveElement("hand_anim", choiceButton_->convertToWorldSpace({isFirst ? width - height / 2 : height / 2, height / 2}));
        if (hand() && isFirst) hand()->setScaleX(-hand()->getScaleX());
    }

    void clearTuorialComponents() {
        for (const auto& part : std::exchange(lent_, {}))
            if (part) part->removeFromParent();
    }

    Node* hand() const { return getTutorialElement("hand_anim"); }

    void playAnim() {
        stopTrack(hand(), "hide");
        stopTrack(hand(), "action");
        playTrack(hand(), "action");
    }

    // Whether the fill is fading out now.
    bool stopAnim() {
        stopTrack(hand(), "action");
        playTrack(hand(), "hide");
        stopTrack(fill_.get(), "action");
        return playTrack(fill_.get(), "hide");
    }

    void onNodeExtCallStrAction(engine::NodeExt* node, const std::string& text) override {
        if (node != hand() || text != "touch_end" || !fill_) return;
        fill_->setContentSize(fillSize_);
        playTrack(fill_.get(), "action");
    }

    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override {
        if (node != fill_.get() || track != "hide" || getPhase() != Leaving) return;
        clearTuorialComponents();
        finishTutorial();
    }

    const int firstStep_;
    int unfinishedLeft_ = 2;
    bool chosen_ = false;
    engine::WeakPtr<engine::Widget> choiceButton_, otherButton_;
    std::vector<engine::WeakPtr<Node>> lent_; // to the button
    engine::WeakPtr<Node> fill_;
    engine::Size fillSize_;
};

// Explains the story's first choice in a popup, and then is ready with that lesson.
class SeaplaneChoiceTutorial : public DialogChoiceTutorial {
public:
    SeaplaneChoiceTutorial() : DialogChoiceTutorial(3) {}

private:
    static constexpr int guardTag = 0;

    std::string getTutorialIDForMetrics() const override { return getPhase() < Watching ? getID() : "DIALOG_CHOICE_0"; }

    // A player who is tapping through the dialog mustn't hit an answer, or tap the popup away unread.
    void onDialogChoicesStartToShow(DialogNode*, const std::string&, const sDialogSpeechInfo&) override {
        touchGuard_ = true;
        runAfter(1.75f, [this] { touchGuard_ = false; }, guardTag);
        Node* area = getTutorialElement("cr_all");
        swallowTouches(area, [this](const engine::Touch&) { onPopupTapped(); }, [this, area](const Vec2& place) {
            return getPhase() != Teaching && (touchGuard_ || checkTouchPos(area, area->convertToNodeSpace(place)));
        });
    }

    void onDialogChoicesFinishToShow(DialogNode*, const std::string&, const sDialogSpeechInfo&) override {
        if (getCurrentStep() == 1) showNextStep();
    }

    void onTutorialStepStart(int step) override {
        if (step != 2) return DialogChoiceTutorial::onTutorialStepStart(step);
        fadeIn(getTutorialElement("popup_window"), 0.25f);
        if (Node* spotlight = getTutorialElement("spotlight_choices"))
            spotlight->setPositionY(getTutorialLayer()->convertToNodeSpace({0, getDialogElementsContainer().getChoiceButtonsWorldPosY()}).y);
    }

    void onPopupTapped() {
        if (getCurrentStep() != 2 || touchGuard_) return;
        sendMetric(1);
        MetricEventsManager::getInstance().reportEvent(eMetricType::TUTORIAL_END, {{"tutorial_id", getID()}});
        hidePopup();
    }

    void onDialogChoiceStart() override { getCurrentStep() == 2 ? hidePopup() : DialogChoiceTutorial::onDialogChoiceStart(); }

    void hidePopup() {
        releaseTouches(getTutorialElement("cr_all"));
        fadeOut(getTutorialElement("popup_window"), 0.25f);
        showNextStep();
    }

    bool touchGuard_ = false;
};

const TutorialClass<DialogChoiceTutorial> dialogChoiceClass{"DIALOG_CHOICE_1", "DIALOG_CHOICE_2"};
const TutorialClass<SeaplaneChoiceTutorial> seaplaneChoiceClass{"SEAPLANE_CHOICE"};

} // namespace
