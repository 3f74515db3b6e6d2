#include "Classes/Director/GameDirector.h"
#include "Classes/Locations/House/LC_EntranceHall.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/actions/Action.h"

// The Haven's alarm is going. Zivuz's card silences it, and the chapter ends.
class CH28_EntranceHall : public LC_EntranceHall {
    static constexpr Flag cardUsed{"CARD_USED"};
    static constexpr int alarmTag = 100, alarmTrackCount = 4;

    // The red light's track, which all others join in step. Null while the alarm is off.
    engine::RefPtr<engine::Action> alarmAction_;
    int alarmIndex_ = 0;

    static Thing panel() { return cu("root/anim_clipper/anim_panel"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_security_panel", [this] { updateCUSecurityPanel(); });
        updateSceneStaticState();
        if (after("BB_28_08@END") && !cardUsed) shutDoors();
        if (cardUsed && before("CH28_CU_PANEL_END")) return runAfter(0, [this] { changeChapter(); });
        continueStory();
    }

    void updateSceneStaticState() {
        if (before("BB_28_06@END")) return;
        deactivateFish();
        setShown("red_light", before("HAVEN_CARD@USED"));
        if (after("HAVEN_CARD@USED")) return;
        getSession()->setCascadeColor(true);
        act(getSession(), "action_tint");
        playRedLight(0);
        joinAlarm(getSession());
    }

    void deactivateFish() {
        for (const char* fish : {"fish_44", "fish_4", "fish_3", "fish_22", "fish_2", "fish_1"}) setSlotShown("anim_aquarium_left", fish, false);
        for (const char* fish : {"fish_1", "fish_11", "fish_22", "fish_2", "fish_33", "fish_3", "fish_4"}) setSlotShown("anim_aquarium_right", fish, false);
    }

    void updateSceneDynamicState() override {
        if (between("BB_28_06@END", "BB_28_07@END")) showStoryBBT("BB_28_07");
    }

    // --- The alarm

    engine::Action* playTrack(Node* node, int index) {
        if (!node) return nullptr;
        node->stopAllActionsByTag(alarmTag);
        engine::Action* action = playActionTrack(node, "alarm_" + std::to_string(index));
        if (action) action->setTag(alarmTag);
        return action;
    }

    void playRedLight(int index) {
        alarmIndex_ = index;
        alarmAction_ = engine::RefPtr<engine::Action>(playTrack(nodeOf("red_light"), index));
    }

    void joinAlarm(Node* node) {
        engine::Action* action = playTrack(node, alarmIndex_);
        if (!action || !alarmAction_) return;
        action->step(0);
        action->setElapsed(alarmAction_->getElapsed());
    }

    void onNodeActionTrackCompleted(Node* node, Name track) override {
        if (!node || !track.starts_with("alarm_")) return;
        const int next = (track.back() - '0' + 1) % alarmTrackCount;
        if (node->getName() == "red_light") playRedLight(next);
        else playTrack(node, next);
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node != "anim_panel" || track != "action_1" || event != "red_off") return;
        alarmAction_ = nullptr;
        const std::pair<Node*, const char*> endings[]{
            {getSession(), "all_normal"}, {nodeOf("red_light"), "hide"}, {nodeOf(cu("root/red_back")), "hide"}, {nodeOf(cu("root")), "all_normal"}};
        for (const auto& [reddened, ending] : endings) {
            if (!reddened) continue;
            reddened->stopAllActionsByTag(alarmTag);
            act(reddened, ending);
        }
    }

    // --- The card and the panel

    void onInvItemConsumed(Name item) override {
        if (item == "HAVEN_CARD") openCloseupFrom("cu_security_panel");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "HAVEN_CARD") useCard();
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_security_panel" && after("HAVEN_CARD@USED") && !cardUsed) useCard();
    }

    void updateCUSecurityPanel() {
        for (const char* catcher : {"cr_card_consumer", "cr_bbt"}) setEnabled(cu(catcher), !cardUsed);
        setShown(cu("root/red_back"), !cardUsed);
        if (cardUsed) return loop(panel(), "idle_2");
        loop(panel(), "idle_1", 0);
        if (!alarmAction_) return;
        for (const char* name : {"root/red_back", "root"}) joinAlarm(nodeOf(cu(name)));
    }

    void useCard() {
        cardUsed.set();
        disable(cu("cr_bbt"), cu("cr_card_consumer"), "cr_card_consumer", "cr_cu_security_panel");
        closeCU(play(panel(), "action_1", 1).then([this] { updateCUSecurityPanel(); }).seconds() + 0.5f);
    }

    void onCloseupClosed(Name) override {
        if (cardUsed) changeChapter();
    }

    // --- Texts and leaving

    void onBlackBarFinish(Name text) override {
        if (text != "BB_28_08") return;
        shutDoors();
        enable("cr_cu_security_panel", "cr_card_consumer");
    }

    static void shutDoors() {
        for (const char* scene : {"HALLWAY", "WINE_CELLAR"}) lockScene(scene);
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport*) override { showIdleBBT("BB_28_14"); }

    void changeChapter() {
        if (!reportOnce("CH28_CU_PANEL_END")) return;
        for (const char* scene : {"HALLWAY", "WINE_CELLAR"}) unlockScene(scene);
        enterChapter("CH29");
        GameDirector::getInstance().openGameScene("ENTRANCE_HALL", {}, true);
    }
};

const SceneLogic<CH28_EntranceHall> ch28EntranceHall{"ENTRANCE_HALL", {"CH28"}};
