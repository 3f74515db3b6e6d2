#include "Classes/Director/GameDirector.h"
#include "Classes/Hints/CircleTailPtcWithRepeatingComp.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/Lessons/IdlingTutorial.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/core/Random.h"

using sessions::profile;

namespace {

const std::string stepKey = "HO_SEAPLANE_TUTORIAL_STEP", zoomLessonKey = "ZOOM_TUTORIAL_STARTED";

// What is reported when the hand points at an object: one number while its container is shut, one from outside, one from inside.
struct Zone {
    std::string_view object;
    int reached;
    std::string opened = {};
    int shut = 0, outside = reached;
};

const Zone zones[] = {
    {"photo", 1}, {"water", 12}, {"origami", 8}, {"sunglasses", 10}, {"toothpaste", 11}, {"luggage_tag", 6}, {"slipping_mask", 9},
    {"hair_dryer", 2, "NET_OPENED", 65},
    {"headphones", 3, "RADOZ_SUITCASE_HO_BAG_OPENED", 66},
    {"keys", 4, "PURSE_OPENED", 63, 64},
    {"chewing_gum", 13, "PURSE_OPENED", 63, 64},
    {"lipstick", 5, "RADOZ_SUITCASE_HO_CASE_OPENED", 61, 62},
    {"makeup_brush", 7, "RADOZ_SUITCASE_HO_CASE_OPENED", 61, 62},
};

bool isWideScreen() { return GameDirector::getInstance().getAdaptiveScreenRatio(); }

// True the first time in this scene.
bool once(const std::string& key) {
    if (profile().getSessionBool(key, false)) return false;
    profile().setSessionBool(key, true);
    return true;
}

// Explains the first hidden-object scene, and on a wide screen how to zoom. Then it points at an object whenever the player rests.
class HOSeaplaneTutorial : public IdlingTutorial, public BSpineAnimationListener {
public:
    HOSeaplaneTutorial() : IdlingTutorial(10) {}

private:
    struct sHOTutorialInfo {
        std::string object, container;
    };

    static bool isZoomLessonStarted() { return profile().getSessionBool(zoomLessonKey, false); }
    Node* popup() const { return getTutorialElement("popup_window"); }
    BSpineAnimation* zoomHand() const { return dynamic_cast<BSpineAnimation*>(getTutorialElement("zoom_hand_anim")); }

    int getStartStepNum() override {
        const int saved = profile().getSessionInt(stepKey, 1);
        if (isWideScreen()) return saved == 2 && once(zoomLessonKey) ? 1 : saved;
        return saved == 1 && isZoomLessonStarted() ? 2 : saved;
    }

    void onTutorialStart() override {
        if (getStartStepNum() == 1) lockAllInteractions();
    }

    void onTutorialStepStart(int step) override {
        profile().setSessionInt(stepKey, step);
        if (step == 2) return startFreePlay();
        swallowTouches(popup(), [this](const engine::Touch& touch) { onTouchEnded(touch); });
        if (isZoomLessonStarted()) showZoomTutorialWindow();
        else showHOTutorialWindow();
    }

    void onAllHiddenObjectsTaken() override {
        stopIdleTimer();
        sendCustomMetric(0);
        finishTutorial();
    }

    void onCleanup() override {
        if (zoomHand()) zoomHand()->setBSpineAnimationListener(nullptr);
    }

    bool handleBackButtonReleaseEvent() override { return bool(shownHand_); }

    // --- The window

    void showHOTutorialWindow() {
        getGameSession().setSessionZoomerEnabled(false);
        if (popup()) setShown(popup()->getChildByName("lbl1"), true);
        fadeIn(popup(), 0.25f);
    }

    void onTouchEnded(const engine::Touch& touch) {
        if (getCurrentStep() != 1) return;
        if (!isZoomLessonStarted()) return onHOTutorialWindowTouched();
        sendMetric(touch.start.distance(touch.location) >= sessions::screenSize().height * 10 / 1536 ? 2 : 3);
        stopZoomTutorial();
    }

    void onHOTutorialWindowTouched() {
        sendMetric(1);
        if (!isWideScreen()) return closeWindow();
        setShown(popup()->getChildByName("lbl1"), false);
        showZoomTutorialWindow();
    }

    void showZoomTutorialWindow() {
        getGameSession().setSessionZoomerEnabled(true);
        profile().setSessionBool(zoomLessonKey, true);
        setShown(zoomHand(), true);
        if (!popup()) return;
        setShown(popup()->getChildByName("lbl2"), true);
        if (!popup()->isVisible()) return fadeIn(popup(), 0.25f, [this] { runSpineTrack("action_1"); });
        popup()->setOpacity(255);
        runSpineTrack("action_1");
    }

    void runSpineTrack(const std::string& track) {
        if (!zoomHand()) return;
        zoomHand()->setBSpineAnimationListener(this);
        zoomHand()->animIfacePlay(false, track);
    }

    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) override {
        if (getCurrentStep() != 1) return;
        if (track == "action_1") runSpineTrack("action_zoom_in");
        else if (track == "action_zoom_in") runSpineTrack("action_zoom_out");
        else if (track == "action_zoom_out") playTrack(zoomHand(), "wait");
    }

    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override {
        if (node != zoomHand()) return;
        if (track == "hide") return setShown(zoomHand(), false);
        runSpineTrack("action_1");
        zoomHand()->setOpacity(255);
    }

    void stopZoomTutorial() {
        closeWindow();
        stopTrack(zoomHand(), "wait");
        setShown(zoomHand(), false);
        getGameSession().setSessionZoomerEnabled(true);
    }

    void closeWindow() {
        showNextStep();
        releaseTouches(popup());
        fadeOut(popup(), 0.25f);
    }

    // --- Which object to point at

    void startFreePlay() {
        unlockAllInteractions();
        getGameSession().setCatcherLockEnabled(false);
        startIdleTimer();
        listed_.clear();
        for (const auto& [object, container] : getGameSession().getRecordedHOList()) listed_.push_back({object, container});
        setupRandomHO();
    }

    void setupRandomHO() {
        if (!listed_.empty()) target_ = listed_[static_cast<size_t>(engine::randomInt(0, static_cast<int>(listed_.size()) - 1))];
    }

    void setupHOForCurrentCloseup() { chooseTarget(openCloseup_, &sHOTutorialInfo::container); }

    void chooseTarget(const std::string& name, std::string sHOTutorialInfo::*member) {
        if (const auto found = std::ranges::find(listed_, name, member); found != listed_.end()) target_ = *found;
    }

    void onHiddenObjectSetRecorded(const std::string& object, const std::string& container) override {
        listed_.push_back({object, container});
        if (target_.object.empty() && !openCloseup_.empty()) setupHOForCurrentCloseup();
    }

    void onHiddenObjectTaken(const std::string& object) override {
        resetIdleTimer();
        hideHandAnim();
        std::erase_if(listed_, [&](const sHOTutorialInfo& info) { return info.object == object; });
        if (object != target_.object) return;
        target_ = {};
        if (!openCloseup_.empty()) {
            if (listed_.size() <= 5) setupHOForCurrentCloseup();
            return;
        }
        const std::string related = getGameSession().getNextReleatedObjectName(object);
        related.empty() ? setupRandomHO() : chooseTarget(related, &sHOTutorialInfo::object);
    }

    void onCUStartOpening(const std::string& closeup) override {
        onInteraction();
        openCloseup_ = closeup;
        if (target_.container != closeup) setupHOForCurrentCloseup();
    }

    void onCUStartClosing(const std::string&) override {
        onInteraction();
        openCloseup_.clear();
        if (target_.object.empty()) setupRandomHO();
    }

    // --- The hand

    void onTimerCountdownFinish(SimpleTimer*) override {
        if (!isWideScreen() || zoomedOut_ || !openCloseup_.empty()) return setupTutorialHand();
        getGameSession().normalizeSessionZoomerPosAndScale(0.25f, 0);
        getGameSession().setSessionZoomerEnabled(false);
        zoomedOut_ = true;
    }

    void setupTutorialHand() {
        Node* object = getGameSession().getHONodeToHint(target_.object);
        if (!object) return;
        const Vec2 place = CircleTailPtcWithRepeatingComp::getHintPosForNode(object);
        const char* hand = place.x > sessions::screenSize().width / 2 ? "hand_anim" : "hand_anim_left";
        moveElement(hand, place);
        sendMetricByZone(target_.object);
        if (once("HAND_METRIC_SEND")) sendMetric(4);
        showHandAnim(getTutorialElement(hand));
    }

    void showHandAnim(Node* hand) {
        if (shownHand_) return;
        shownHand_ = hand;
        setShown(hand, true);
        playTrack(hand, "show");
    }

    void hideHandAnim() {
        Node* hand = std::exchange(shownHand_, nullptr).get();
        stopTrack(hand, "show");
        playTrack(hand, "hide");
    }

    void sendMetricByZone(const std::string& object) {
        const Zone* zone = std::ranges::find(zones, object, &Zone::object);
        if (zone == std::end(zones)) return;
        const bool isShut = !zone->opened.empty() && !profile().getSessionBool(zone->opened, false);
        sendCustomMetric(isShut ? zone->shut : openCloseup_.empty() ? zone->outside : zone->reached);
    }

    static void sendCustomMetric(int number) {
        if (once("TUTORIAL_STEP_" + std::to_string(number))) sendMetric("HOFIRSTOPICK", number);
    }

    // --- What the player does

    void onInteraction() {
        resetIdleTimer();
        hideHandAnim();
    }

    void holdFor(const std::string& reason) {
        onInteraction();
        addTimerLock(reason);
    }

    void onCatcherClickDown(const std::string&) override { onInteraction(); }
    void onCatcherClickUp(const std::string&) override { onInteraction(); }
    void onCatcherGestureCompleted(const std::string&, const std::string&) override { onInteraction(); }
    void onCloseupCatcherClickDown(const std::string&) override { onInteraction(); }
    void onCloseupCatcherClickUp(const std::string&) override { onInteraction(); }
    void onCloseupCatcherGestureCompleted(const std::string&, const std::string&) override { onInteraction(); }
    void onDraggerStartDragNode(Node*) override { holdFor("DRAG"); }
    void onDraggerSuccessDragNodeToDest(Node*) override { removeTimerLock("DRAG"); }
    void onDraggerFailDragNodeToDest(Node*) override { removeTimerLock("DRAG"); }

    void onSessionPaused() override {
        onInteraction();
        IdlingTutorial::onSessionPaused();
    }

    void onSessionZoomerEndsZoomUp() override { removeTimerLock("ZOOM"); }
    void onSessionZoomerStartZoomDown() override { resetAndLockTimer("ZOOM"); }

    void onSessionZoomerStartZoomUp() override {
        if (getCurrentStep() == 1) {
            stopZoomTutorial();
            return sendMetric(2);
        }
        zoomedOut_ ? getGameSession().setSessionZoomerEnabled(false) : holdFor("ZOOM");
    }

    void onSessionZoomerEndsZoomDown() override {
        // What the hand pointed at has moved.
        if (zoomedOut_ || shownHand_) {
            hideHandAnim();
            setupTutorialHand();
        }
        if (std::exchange(zoomedOut_, false)) getGameSession().setSessionZoomerEnabled(true);
        removeTimerLock("ZOOM");
    }

    std::vector<sHOTutorialInfo> listed_;
    sHOTutorialInfo target_;
    std::string openCloseup_;
    engine::WeakPtr<Node> shownHand_;
    bool zoomedOut_ = false; // it waits for the whole scene to come into view
};

const TutorialClass<HOSeaplaneTutorial> hoSeaplaneClass{"HO_SEAPLANE"};

} // namespace
