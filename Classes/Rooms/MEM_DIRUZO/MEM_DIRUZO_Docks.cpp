#include "Classes/Locations/Island/LC_Docks.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"
#include "Classes/Sessions/GameContainer.h"

// By the light of two torches, Diruzo and Freddie rig the boat.
class MEM_DIRUZO_Docks : public MemoryScene<LC_Docks> {
    static constexpr ActFlag torchesLit{"CU_TORCH_COMPLETED"};

    static Thing firstTorch() { return cu("anim_clipping/anim_torch_1"); }
    static Thing secondTorch() { return cu("anim_clipping/anim_torch_2"); }
    bool isDue() const { return isAct(3) && after("CS_MEM_CALLING_OVERSEERS@END"); }
    Node& room() const { return *getContainer()->getContainerNode(); }

    // She arrives behind a title card, and the story waits for its end.
    void onLCLogicOpened() override {
        if (!isDue()) return;
        diruzo::inventoryBarShown.set(false);
        if (!isHere("CHAR_FREDDIE")) placeHere("CHAR_FREDDIE");
        if (after("BB_M_05_54@END")) setEnabled("cr_cu_torch", !torchesLit);
        if (!isTitleCardRunning()) continueStory();
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect == "TT_MEM_M_04") continueStory();
    }

    void updateSceneDynamicState() override {
        if (!isDue()) return;
        if (before("DLG_MEM5_D12@END")) return runStoryDialog("DLG_MEM5_D12");
        if (torchesLit) return runCSPlayer("CS_MEM_SETTING_THE_BOAT");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_FREDDIE" && after("BB_M_05_54@END")) runIdleDialog("DLG_MEM5_IDLE_FREDDIE_04");
    }

    // --- The torches

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_torch") playFireSound();
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_torch") return;
        loop(firstTorch(), "idle_1");
        loop(secondTorch(), "idle_1");
        enable(cu("cr_torch"), cu("cr_all_cu"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_torch" && catcher == "cr_all_cu") showIdleBBT("BB_M_05_53");
        if (closeup == "cu_torch" && catcher == "cr_torch") lightTorches();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_torch") return;
        stopFireSound();
        if (torchesLit) disable("cr_cu_torch");
    }

    void lightTorches() {
        const Node* fire = nodeOf(cu("anim_clipping/anim_fire"));
        if (fire && flame()) {
            const Vec2 offset = fire->getPosition() - flame()->getWorldPosition();
            room().schedule("UPDATE_EMMITER_POS", [this, offset](float) { updateEmmiterPosition(offset); }, 0.02);
        }
        play(secondTorch(), "action").thenLoop("idle_2");
        play(firstTorch(), "action").hudLocked().thenLoop("idle_2").then([this] {
            stopFireSound();
            room().unschedule("UPDATE_EMMITER_POS");
            torchesLit.set();
            runCSPlayer("CS_MEM_SETTING_THE_BOAT");
        });
    }

    const engine::SkeletonBone* flame() const { return boneOfSlot(firstTorch(), "flame"); }

    void updateEmmiterPosition(const Vec2& offset) {
        Node* fire = nodeOf(cu("anim_clipping/anim_fire"));
        if (fire && flame()) fire->setPosition(flame()->getWorldPosition() + offset);
    }

    void playFireSound() {
        playCasualSound("MEM_M_DOCKS", "FLAME_LOOP");
        const float length = getCasualSoundDuration("MEM_M_DOCKS", "FLAME_LOOP");
        if (length > 0) room().schedule("FIRE_SOUND_UPDATE", [this](float) { replaySound("FLAME_LOOP"); }, length);
    }

    void stopFireSound() {
        stopCasualSound("MEM_M_DOCKS", "FLAME_LOOP");
        room().unschedule("FIRE_SOUND_UPDATE");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM5_D12") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_05_54") enable("cr_cu_torch");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        cutscene == "CS_MEM_SETTING_THE_BOAT" ? finishActWith(cutscene) : MemoryScene::onCSFinishShowLastPage(cutscene);
    }
};

const SceneLogic<MEM_DIRUZO_Docks> memDiruzoDocks{"DOCKS", {"MEM_DIRUZO"}};
