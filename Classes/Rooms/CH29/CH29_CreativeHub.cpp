/*
 * Leads the player from a talk, through a search for the blackjack, to a second talk that opens
 * the living quarters. Story marks choose the dialog and the character's lines, and on entry the
 * scene puts the character back if it is missing.
 */
#include "Classes/Locations/House/LC_CreativeHub.h"
#include "Classes/Sessions/Scripts/Room.h"

// Somebody is moving about in the living quarters, and has dropped a blackjack on the way there.
class CH29_CreativeHub : public LC_CreativeHub {
    void onLCLogicOpened() override {
        // The keep may have had him meanwhile.
        if (between("DLG_CH29_D16@END", "CS_WATCH_OUT@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        if (after("CS_WATCH_OUT@END")) swapLivingQuartersDoorHint();
        if (isHere("CHAR_ZIVUZ")) {
            setCharState("CHAR_ZIVUZ", "State1");
            loop("CHAR_ZIVUZ", "idle_1");
        }
        continueStory();
    }

    // Hints find their zone by its name, and the door stands open now.
    void swapLivingQuartersDoorHint() {
        // Both nodes are found before either is renamed. In between they share a name, and a
        // lookup by name could then return the wrong one.
        Node *shut = nodeOf("hint_living_quart"), *open = nodeOf("hint_living_quart_op");
        if (!shut || !open) return;
        shut->setName("hint_living_quart_op");
        open->setName("hint_living_quart");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH29_D16@END", "DLG_CH29_D17@END")) return runStoryDialog("DLG_CH29_D17");
        if (between("BLACKJACK_NEW@TAKEN", "DLG_CH29_D18@END")) return runStoryDialog("DLG_CH29_D18");
    }

    void onQVCharSATouched(Name character, Name) override {
        // The later line stands first, because D17's mark still holds after D18.
        if (character == "CHAR_ZIVUZ") chat({{after("DLG_CH29_D18@END"), "DLG_CH29_IDLE_ZIVUZ_19"}, {after("DLG_CH29_D17@END"), "DLG_CH29_IDLE_ZIVUZ_18"}});
    }

    void onIBItemAdded(Name item) override {
        LC_CreativeHub::onIBItemAdded(item);
        if (item == "BLACKJACK_NEW") continueStory();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH29_D17") openErrand("HO_CREATIVE_HUB", "cr_ho_creative_hub");
        if (dialog != "DLG_CH29_D18") return;
        unlockScene("LIVING_QUARTERS");
        // Mandatory, and added as soon as the scene is unlocked, so the comic is in place before
        // the player can go through.
        addTransitionCS("LIVING_QUARTERS", "CH29", "CS_WATCH_OUT", OnTheWay::Mandatory);
    }

    void onLeaveCurrentScene(Name nextScene) override {
        // Going anywhere else leaves the character waiting here, as the comic is still to come.
        if (after("DLG_CH29_D18@END") && nextScene == "LIVING_QUARTERS") removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH29_CreativeHub> ch29CreativeHub{"CREATIVE_HUB", {"CH29"}};
