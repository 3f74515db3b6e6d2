#include "Classes/Sessions/Scripts/GameContainerDelegate.h"
#include "Classes/Tutorials/TutorialBase.h"

// Shows a swipe on one of the box's tiles, until the player has made one.
class MGAntiqueBoxTutorial : public TutorialBase {
    void onTutorialStepStart(int step) override {
        if (step == 1) initSpotlight();
        if (step == 2) finishTutorial();
    }

    void onReciveUniformEventFromSessionLogic(const std::string& name, const BValue&) override {
        if (name == "MG_ANTIQUE_BOX_TUTORIAL_END") showNextStep();
    }

    void initSpotlight() {
        if (const Node* tile = GameContainerDelegate::getChildByPath(getGameSession().getContainerNode(), "field/attention_tile"))
            moveElement("spotlight", tile->getParent()->convertToWorldSpace(tile->getPosition()), {"hand_anim_swipe", "swipe_anim"});
    }
};

const TutorialClass<MGAntiqueBoxTutorial> antiqueBoxTutorial{"MG_ANTIQUE_BOX"};
