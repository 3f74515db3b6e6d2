#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Rooms/MemoryScene.h"

// The first act ends with Zivuz's glass. In the last, Diruzo comes through here with wine on her top.
class MEM_DIRUZO_DinningHall : public MemoryScene<LC_DinningHall> {
    void setUpScene() override {
        // Left on the way in, it would play again in every act that hasn't seen it.
        if (after("CS_MEM_OOPS_I_SPILLED@END")) addTransitionCS("DINNING_HALL", "MEM_DIRUZO_S", "", OnTheWay::Optional);
    }

    void updateSceneDynamicState() override {
        if (isAct(1) && between("BB_M_05_13@END", "CS_MEM_POISONING_ZIVUZ@END") && !isTitleCardRunning()) return showTitleCard("TT_MEM_M_02");
        if (isAct(5) && between("CS_MEM_OOPS_I_SPILLED@END", "BB_M_05_19@END")) return showStoryBBT("BB_M_05_19");
    }

    void onTransitionEffectHideBegin(Name effect) override {
        MemoryScene::onTransitionEffectHideBegin(effect);
        if (effect == "TT_MEM_M_02") runCSPlayer("CS_MEM_POISONING_ZIVUZ", false);
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        cutscene == "CS_MEM_POISONING_ZIVUZ" ? finishActWith(cutscene) : MemoryScene::onCSFinishShowLastPage(cutscene);
    }
};

const SceneLogic<MEM_DIRUZO_DinningHall> memDiruzoDinningHall{"DINNING_HALL", {"MEM_DIRUZO_D", "MEM_DIRUZO_N", "MEM_DIRUZO_S"}};
