#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/Lessons/HintButtonTutorial.h"

namespace {

bool isAmong(const std::string& name, std::initializer_list<std::string_view> names) { return std::ranges::count(names, name) > 0; }

// Presents the hint button to a player who has got nowhere in a room for five seconds.
class SceneHintTutorial : public HintButtonTutorial {
public:
    SceneHintTutorial() : HintButtonTutorial(5, {"SCENE_HINT_PRIMARY", "SCENE_HINT_SECONDARY", "lbl_lc", 19, 21}) {}

private:
    int getStartStepNum() override { return isSecondary() ? 2 : 1; }

    void onTutorialStart() override {
        HintButtonTutorial::onTutorialStart();
        if (isSecondary()) return sendMetric(20);
        startIdleTimer();
        if (getGameSession().isAnyTouchLayerExists()) addTimerLock("ANY_TOUCH_LAYER");
        if (getMainGui().isCSRunning()) addTimerLock("CUTSCENE");
    }

    void onTutorialStepStart(int step) override {
        if (step == 2) presentHintButton();
    }

    void onTimerCountdownFinish(SimpleTimer*) override {
        lockAllInteractions();
        sendHintMetric();
        showNextStep();
    }

    void sendHintMetric() {
        if (const int position = getStoryPosition()) sendMetric(position);
    }

    // Where the player got stuck; 0 where that isn't asked.
    int getStoryPosition() {
        const auto reached = [](std::string_view point) { return StoryLine::getInstance().isPointReached(point); };
        const auto between = [&](std::string_view from, std::string_view until) { return reached(from) && !reached(until); };
        const auto byScene = [scene = getSceneName()](int patio, int foyer, int terrace) {
            return scene == "SCN_POOL_PATIO" ? patio : scene == "SCN_FOYER" ? foyer : scene == "SCN_TERRACE" ? terrace : 0;
        };
        if (between("BB_1_03@END", "DLG_CH1_D4@END")) return 1;
        if (between("DLG_CH1_D4@END", "MG_KAT_SUITCASE@END")) return 2;
        if (closeupOpening_) {
            for (int position = 4; const char* hint : {"FOLD_ENVELOPES", "TAKE_ENVELOPE", "OPEN_ENVELOPE_ARROW", "TAKE_KEY"}) {
                if (InterestPointsManager::getInstance().checkIsHintActive("CH01_FOYER_KEYS", hint)) return position;
                ++position;
            }
            return 0;
        }
        if (between("CS_ZIVUZ_WELCOME@END", "CS_LUKAS_MURDER@END")) return 3;
        if (between("CS_LUKAS_MURDER@END", "FOYER_SHELF_HO@TPL_1@COMPLETE")) return byScene(8, 9, 10);
        if (between("FOYER_SHELF_HO@TPL_1@COMPLETE", "CS_LUKAS_DEAD@END")) return byScene(12, 11, 13);
        if (between("CS_LUKAS_DEAD@END", "DLG_CH1_D6@END")) return byScene(14, 15, 16);
        return reached("DLG_CH1_D6@END") ? byScene(17, 18, 0) : 0;
    }

    // --- What holds the countdown

    void onAnyTouchLayerCreated() override { addTimerLock("ANY_TOUCH_LAYER"); }
    void onAnyTouchLayerRemoved() override { removeTimerLock("ANY_TOUCH_LAYER"); }
    void onCSOpen(const std::string&) override { resetAndLockTimer("CUTSCENE"); }
    void onCSFinish(const std::string&) override { removeTimerLock("CUTSCENE"); }
    void onCollectibleObjectTaken(CollectibleObject*) override { resetAndLockTimer("COLLECTIBLE"); }
    void onCollectibleFlyAnimationCompleted(CollectibleObject*) override { removeTimerLock("COLLECTIBLE"); }
    void onSpecialOfferWindowStartOpening() override { resetAndLockTimer("SPECIAL_OFFER_WND"); }
    void onSpecialOfferWindowClosed() override { removeTimerLock("SPECIAL_OFFER_WND"); }
    void onInfoBadgeShowAnimStart() override { resetAndLockTimer("INFO_BADGE"); }
    void onInfoBadgeHideAnimFinish() override { removeTimerLock("INFO_BADGE"); }
    void onStartDragItem() override { addTimerLock("ITEM_DRAG"); }
    void onFinishDragItem() override { removeTimerLock("ITEM_DRAG"); }
    void onItemReceivedWndOpening() override { resetAndLockTimer("RECEIVE_ITEM"); }
    void onItemReceivedWndClosed() override { removeTimerLock("RECEIVE_ITEM"); }
    void onPhoneGuiStartOpen() override { resetAndLockTimer("PHONE"); }
    void onPhoneGuiFinishClose() override { removeTimerLock("PHONE"); }
    void onDialogStart() override { resetAndLockTimer("DIALOG"); }
    void onDialogHistoryViewerStartOpen() override { resetAndLockTimer("DIALOG_HISTORY"); }

    void onBBTStarted(const std::string& id) override {
        if (isAmong(id, {"BB_1_03", "BB_1_14", "BB_1_09", "BB_1_10"})) resetIdleTimer();
        addTimerLock("BBT");
    }

    void onSpineAnimTrackStart(const std::string& node, const std::string& track) override {
        if (track == "action" && isAmong(node, {"anim_fish", "anim_orange", "anim_butterfly", "anim_telescope"})) addTimerLock("animation_" + node + "_" + track);
    }

    void onSpineAnimTrackComplete(const std::string& node, const std::string& track) override { removeTimerLock("animation_" + node + "_" + track); }

    // --- What counts as getting on

    void onCatcherInteractionComplete(const std::string& catcher) {
        if (isAmong(catcher, {"cr_open", "cr_take", "cr_shift"})) resetIdleTimer();
    }

    void onCloseupCatcherClickDown(const std::string& catcher) override { onCatcherInteractionComplete(catcher); }
    void onCloseupCatcherClickUp(const std::string& catcher) override { onCatcherInteractionComplete(catcher); }
    void onCloseupCatcherGestureCompleted(const std::string& catcher, const std::string&) override { onCatcherInteractionComplete(catcher); }
    void onCUStartOpening(const std::string&) override { setCloseupOpening(true); }
    void onCUStartClosing(const std::string&) override { setCloseupOpening(false); }
    void onAnimateSceneAppearanceEnded() override { resetIdleTimer(); }

    void setCloseupOpening(bool opening) {
        closeupOpening_ = opening;
        resetIdleTimer();
    }

    bool closeupOpening_ = false;
};

const TutorialClass<SceneHintTutorial> sceneHintClass{"SCENE_HINT_PRIMARY", "SCENE_HINT_SECONDARY"};

} // namespace
