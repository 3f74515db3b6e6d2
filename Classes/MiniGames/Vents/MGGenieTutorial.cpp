#include "Classes/MiniGames/Vents/MGGenie.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

// Waits for a tap on the first fan. After a tap elsewhere, or after a while, it says so in words.
class MGGenieTutorial : public TutorialBase {
    enum Step { Waiting = 1, Explaining };
    static constexpr int stepTag = 1;

    // It lies over windows, too, so that one that is due has to wait for its end.
    void onTutorialStart() override { getMainGui().addInfoBadgeLock("TUTORIAL"); }

    void onTutorialStepStart(int step) override {
        if (step == Waiting) {
            setup();
            unlockAllInteraction();
        } else if (step == Explaining) {
            explain();
        }
    }

    void setup() {
        initTouchListener();
        // Once it has run out, only a stray tap brings the words again.
        if (const float delay = getFloatParam("delay"); delay > 0 && !hasRunOut_) runAfter(delay, [this] { onTimerCountdownFinish(); }, stepTag);
        if (const BValue catcher = getTutorialParam("catcher"); catcher.checkType(BValue::STRING))
            moveElement("spotlight", getGameSession().getCatcherWorldPos(catcher.getString()));
    }

    void initTouchListener() {
        Node* spotlight = getTutorialElement("spotlight");
        if (!spotlight || touches_) return;
        touches_ = engine::TouchListener::create();
        touches_->onBegan = [this, spotlight](engine::Touch& touch, engine::Event& event) { return onTouchBegan(*spotlight, touch, event); };
        engine::Stage::get().events().add(touches_, *spotlight);
    }

    // The tap that ends the tutorial reaches the fan too.
    bool onTouchBegan(const Node& spotlight, engine::Touch& touch, engine::Event& event) {
        if (isEnding()) return false;
        if (spotlight.getBoundingBox().contains(spotlight.getParent()->convertToNodeSpace(touch.location))) {
            cancel(stepTag);
            finishTutorial();
            getMainGui().setAllGuiElementsLocked(false);
            return true;
        }
        event.stop();
        if (getCurrentStep() == Waiting) {
            cancel(stepTag);
            hasRunOut_ = false;
            showStep(Explaining);
        }
        return false;
    }

    void onTimerCountdownFinish() {
        hasRunOut_ = true;
        if (getCurrentStep() == Waiting) showStep(Explaining);
    }

    void explain() {
        const float seconds = getFloatParam("bbt_show_time", 1);
        getMainGui().setAllGuiElementsLocked(true);
        if (auto* game = dynamic_cast<MGGenie*>(sessions::hud() ? sessions::hud()->getSessionLogic() : nullptr)) game->runMainTutorialAction(seconds);
        runAfter(seconds, [this] { showStep(Waiting); }, stepTag);
    }

    void onCleanup() override {
        if (touches_) engine::Stage::get().events().remove(touches_.get());
    }

    engine::RefPtr<engine::TouchListener> touches_;
    bool hasRunOut_ = false;
};

const TutorialClass<MGGenieTutorial> genieTutorial{"MG_GENIE"};
