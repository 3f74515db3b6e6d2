// The second vial is in the ruins. Radoz holds it up before the scene, takes its cap off and pours the first one in.

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Hints/HighlightInvItemComp.h"
#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"

#include <utility>

class CH22_Ruins : public LC_Ruins, private GuiManagerListener {
public:
    CH22_Ruins() { GuiManager::getInstance().addGuiManagerListener(this); }

private:
    enum class eHandWithMixtureState { Away, ComingIn, Capped, Uncapping, Uncapped, Pouring, Mixing, Done };
    using enum eHandWithMixtureState;
    enum Track { HandTrack, VialsTrack };
    // While the hand moves, what follows that.
    static constexpr Saved<eHandWithMixtureState> savedHand{"MIXTURE_STATE"};
    static constexpr Deed takingVialInHand{"SECOND_VIAL_ADDED", "SECOND_VIAL_REMOVED"};
    static constexpr const char* vials = "anim_hand/anim_mix_vials";

    eHandWithMixtureState hand_ = Away;
    bool isUIHidePending_ = false;

    void onLCLogicOpened() override {
        holdUp({"anim_hand", "cr_bottle_cap"}, handSteadiness());
        hand_ = savedHand;
        if (between("BB_22_06@END", "SECOND_VIAL@TAKEN") && !profile().isSceneUnlock("HO_RUINS")) openErrand("HO_RUINS", "cr_ho_ruins");
        if (after("HO_RUINS@TPL_3@COMPLETE")) {
            closeErrand("HO_RUINS", "cr_ho_ruins");
            reportOnce("HO_RUINS@TPL_3@LEAVE_ON_FINISH");
        }
        if (between("SECOND_VIAL@TAKEN", "ANTIDOTE_MIXTURE@TAKEN")) updateHandWithMixture(hand_, true);
        takeVialFromBar();
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (hand_ == Capped && between("BB_22_06@END", "BB_22_20@END")) return showStoryBBT("BB_22_20");
        if (between("ANTIDOTE_MIXTURE@TAKEN", "BB_22_08@END")) return showStoryBBT("BB_22_08");
        if (between("BB_22_08@END", "BB_22_34@END")) return showStoryBBT("BB_22_34");
    }

    // --- The hand

    // One for both, or the cap would drift off the hand.
    float handSteadiness() const {
        const SessionParallaxerNode* parallaxer = getParallaxer();
        const Node* hand = nodeOf("anim_hand");
        if (!parallaxer || !hand) return 1;
        const engine::Rect visible = parallaxer->getSessionVisibleRect();
        const float overhang = (getSession()->getBoundingBox().size.width - visible.size.width) / 2;
        return overhang > 0 ? std::max(1 - (visible.maxX() - hand->getBoundingBox().maxX()) / overhang, 0.9f) : 1;
    }

    void updateHandWithMixture(eHandWithMixtureState state, bool restartIdle = false) {
        hand_ = state;
        if (restartIdle && (state == Capped || state == Uncapped || state == Mixing)) loop(vials, "idle_hand", HandTrack);
        switch (state) {
        case Away: play(vials, "idle_1").locked(); break;
        case ComingIn:
            savedHand.set(Capped);
            setUIVisible(false);
            play(vials, "action_1").locked().then([this] {
                updateHandWithMixture(Capped, true);
                continueStory();
            });
            break;
        case Capped:
            holdStill("idle_2");
            enable("cr_vial_consumer", "cr_bbt");
            setSwipeable("cr_bottle_cap", true);
            break;
        case Uncapping:
            savedHand.set(Uncapped);
            takeCapOff();
            break;
        case Uncapped: holdStill("idle_3"); break;
        case Pouring:
            savedHand.set(Mixing);
            play(vials, "action_3", VialsTrack).locked().then([this] { updateHandWithMixture(Mixing); });
            break;
        case Mixing:
            setUIVisible(true);
            play(vials, "action_4", VialsTrack).locked().then([this] { updateHandWithMixture(Done); });
            break;
        case Done:
            disable("cr_vial_consumer");
            setUIVisible(true);
            receive("ANTIDOTE_MIXTURE");
            checkReceivedItems();
            savedHand.set(hand_ = Away);
            break;
        }
    }

    void holdStill(Name idle) {
        loop(vials, idle, VialsTrack);
        setUIVisible(false);
    }

    // The first vial may be waiting by the time that it is off.
    void takeCapOff() {
        Playing uncapping = play(vials, "action_2", VialsTrack);
        if (hand_ == Pouring) uncapping.locked();
        uncapping.then([this] {
            if (hand_ == Pouring) return updateHandWithMixture(Pouring);
            updateHandWithMixture(Uncapped);
            showIdleBBT("BB_22_37");
        });
    }

    void setUIVisible(bool visible) {
        if (!hud()) return;
        if (visible) return hud()->switchGuiViewFromCustomState();
        const BaseWindow* pause = GuiManager::getInstance().getWindow("WND_PAUSE");
        isUIHidePending_ = pause && (pause->checkState(WS_OPENED) || pause->checkState(WS_OPENING));
        if (!isUIHidePending_) hud()->switchGuiViewToCustomState({MGE_BAR_INVENTORY, MGE_BTN_MENU, MGE_BTN_ENERGY, MGE_BTN_HINT});
    }

    void onWindowStartClose(Name window) override {
        if (window == "WND_PAUSE" && std::exchange(isUIHidePending_, false)) setUIVisible(false);
    }

    // --- Taps. The scene doesn't pan while the cap is held.

    void setCapHeld(Name catcher, bool held) {
        if (catcher == "cr_bottle_cap" && getSession()) getSession()->setParallaxerLocked("TOUCHING_CAP", held);
    }

    void onCatcherClickDown(Name catcher) override { setCapHeld(catcher, true); }
    void onCatcherClickCanceled(QVCatcherNode* catcher, Touch*, Event*) override { setCapHeld(catcher->getName(), false); }

    void onCatcherClickUp(Name catcher) override {
        LC_Ruins::onCatcherClickUp(catcher);
        setCapHeld(catcher, false);
        if (catcher == "cr_bbt" && (hand_ == Capped || hand_ == Uncapped)) showIdleBBT(hand_ == Capped ? "BB_22_36" : "BB_22_31");
        if (catcher != "cr_bottle_cap" || !inventory().payForLocationInteraction()) return;
        report("THE_CAP_OF_VIAL_OPENED");
        disable(catcher);
        updateHandWithMixture(Uncapping);
    }

    // --- Items

    void onIBItemAdded(Name item) override {
        LC_Ruins::onIBItemAdded(item);
        if (item == "ANTIDOTE_MIXTURE") continueStory();
        if (item != "SECOND_VIAL") return;
        begin(takingVialInHand);
        runAfter(0.5f, takeVialFromBar);
        updateHandWithMixture(ComingIn);
    }

    static void takeVialFromBar() {
        if (repair(takingVialInHand)) inventory().removeItem("SECOND_VIAL");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "FIRST_VIAL") return;
        disable("cr_bbt");
        if (hand_ == Uncapped) return updateHandWithMixture(Pouring);
        if (hand_ != Capped && hand_ != Uncapping) return;
        savedHand.set(Mixing);
        if (std::exchange(hand_, Pouring) == Uncapping) return;
        disable("cr_bottle_cap");
        takeCapOff();
    }

    // --- Texts and the hint

    void onBlackBarFinish(Name text) override {
        LC_Ruins::onBlackBarFinish(text);
        if (text == "BB_22_08") continueStory();
    }

    void generateHintComponents(Name hint, HintComponents& components) override {
        if (hint != "CH22_IN_RUINS_VIALS_22_RUINS_VIALS") return;
        const auto vial = HighlightInvItemComp::create("FIRST_VIAL");
        vial->setName("first_vial");
        components.push_back(vial);
        components.push_back(heldZoneHint(*getContainer(), "anim_hand", "hint_vial"));
    }
};

const SceneLogic<CH22_Ruins> ch22Ruins{"RUINS", {"CH22"}};
