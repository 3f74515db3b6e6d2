#pragma once

#include "Classes/Locations/House/LC_DinningHall.h"

// Zod is sobered up, and the guests are called together. When Vovir is found too, the whole case is told, and two notes are compared.
class CH36_DinningHall : public LC_DinningHall {
    static constexpr Flag menPlaced{"CHARS_A_INIT"}, guestsPlaced{"CHARS_INIT_AFTER_TT"}, allPlaced{"CHARS_INIT_B"};
    static constexpr const char *handwriting = "MG_COMPARE_HANDWRITING", *timeSkip = "TT_CH36_01";

    static bool isZodThanked() { return after("CS_THANK_YOU_ZOD_A@END") || after("CS_THANK_YOU_ZOD_B@END"); }

    void onLCLogicOpened() override;
    static void initMGLanguageMode();
    void updateSceneStaticState();
    void updateSceneDynamicState() override;
    void reveal();
    void onInvItemConsumed(Name item) override;
    void layNoteDown(Name note, Name otherItem);
    void onDialogCompleted(Name dialog) override;
    void onCSStartShowFirstPage(Name cutscene) override;
    void onCSFinishShowLastPage(Name cutscene) override;
    void onCSEnded(Name cutscene) override;
    void onTransitionEffectHideBegin(Name effect) override;
    void onTransitionEffectFinish(Name effect) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- Characters

    void sideScenesDependencies();
    void initCharsAfterTimeskip();
    void updateCharsIdleStates();
    void updateGatheringIdleStates();
    void onQVCharSATouched(Name character, Name state) override;
    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void runZodAvatarAnimation(Name action, Name idle);
    void playRandomZodAnimation();
    int drawRepeats(Name idle) const;
};
