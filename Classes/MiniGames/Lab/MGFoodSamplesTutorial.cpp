#include "Classes/Sessions/Scripts/GameContainerDelegate.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"

#include <optional>

// Lets the picture of a sample fly from the list into a merger, again whenever the puzzle asks, until the player has done the same.
class MGFoodSamplesTutorial : public TutorialBase {
    void onTutorialStepStart(int step) override {
        if (step == 2) return finishTutorial();
        if (step != 1) return;
        showSpotlights();
        moveNodeToTarget();
    }

    void onReciveUniformEventFromSessionLogic(const std::string& name, const BValue&) override {
        if (name == "MG_FOOD_SAMPLES_REPEAT_TUTORIAL") moveNodeToTarget();
        else if (name == "MG_FOOD_SAMPLES_TUTORIAL_END") showNextStep();
    }

    // Of a node of the puzzle, on the tutorial's layer.
    std::optional<Vec2> placeOf(const std::string& path) {
        const Node* node = GameContainerDelegate::getChildByPath(getGameSession().getContainerNode(), path);
        if (!node || !getTutorialLayer()) return std::nullopt;
        return getTutorialLayer()->convertToNodeSpace(node->getParent()->convertToWorldSpace(node->getPosition()));
    }

    void showSpotlights() {
        if (Node* target = getTutorialElement("spotlight_2")) target->setPosition(placeOf("merge_point_2").value_or(Vec2()));
        for (const char* spotlight : {"spotlight_1", "spotlight_2"}) {
            setShown(getTutorialElement(spotlight), true);
            playTrack(getTutorialElement(spotlight), "show");
        }
    }

    void moveNodeToTarget() {
        constexpr double pace = 15.0 / 11; // for 1.5 s in all
        sampleStart_ = placeOf("samples_panel/sample_1").value_or(sampleStart_);
        // Where its view gives it no place of its own.
        if (Node* source = getTutorialElement("spotlight_1"); source && source->getPosition() == Vec2()) source->setPosition(sampleStart_);
        Node *sample = getTutorialElement("sample"), *target = getTutorialElement("spotlight_2");
        if (!sample || !target) return unlockAllInteractions();
        if (sample->getNumberOfRunningActions() > 0) return;
        sample->setPosition(sampleStart_);
        sample->setVisible(true);
        sample->runAction(engine::sequence(engine::delay(0.3 * pace), engine::call([this] { runTutorialLayerFade(150); }), engine::fadeIn(0.2 * pace),
                                           engine::eased(engine::Ease::CubicInOut, engine::moveTo(0.4 * pace, target->getPosition())),
                                           engine::fadeOut(0.2 * pace), engine::callWithNode([this](Node& flown) { onSampleReachedEnd(flown); })));
        lockAllInteractions();
    }

    void onSampleReachedEnd(Node& sample) {
        runTutorialLayerFade(0);
        sample.setPosition(sampleStart_);
        unlockAllInteractions();
    }

    void runTutorialLayerFade(uint8_t opacity) { getTutorialLayer()->runAction(engine::fadeTo(0.2, opacity)); }

    Vec2 sampleStart_;
};

const TutorialClass<MGFoodSamplesTutorial> foodSamplesTutorial{"MG_FOOD_SAMPLES"};
