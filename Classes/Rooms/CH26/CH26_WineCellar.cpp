#include "Classes/Locations/House/LC_WineCellar.h"
#include "Classes/Sessions/Scripts/Room.h"

// On her way up from the Haven, Radoz thinks of the green stick.
class CH26_WineCellar : public LC_WineCellar {
    enum class eCH26WineCellarState { Silent, FirstShown, SecondShown, Told };
    using enum eCH26WineCellarState;
    static constexpr Saved<eCH26WineCellarState> state{"STATE"};

    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (before("DLG_CH26_D16@END")) return;
        if (state < SecondShown) return changeSceneState(state == Silent ? FirstShown : SecondShown);
        // The game may have stopped while it showed.
        if (before("BB_26_03@END")) showStoryBBT("BB_26_03");
    }

    void changeSceneState(eCH26WineCellarState next) {
        if (state >= next) return;
        state.set(next);
        if (next == FirstShown) showIdleBBT("BB_26_02");
        if (next == SecondShown) showStoryBBT("BB_26_03");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_26_02") changeSceneState(SecondShown);
        if (text == "BB_26_03") changeSceneState(Told);
    }
};

const SceneLogic<CH26_WineCellar> ch26WineCellar{"WINE_CELLAR", {"CH26"}};
