#pragma once

#include "Classes/Locations/House/LC_RavodavuKeep.h"

// Genie the chimpanzee lives here. She is won over with a treat, and turns out to have taken Zivuz's phone.
class CH26_RavodavuKeep : public LC_RavodavuKeep {
    static constexpr Flag partyPlaced{"LOGIC_INITED_A"}, partyGone{"CHARS_TO_VOID"}, zivuzGone{"ZIVUZ_TO_VOID_A"};
    static constexpr Flag zivuzBack{"LOGIC_INITED_B"}, zivuzGoneAgain{"ZIVUZ_TO_VOID_B"};

    void onLCLogicOpened() override;
    void sideScenesDependencies();
    void updateCharIdleStates();
    void updateSceneStaticState();
    void updateGenieInBushOnScene();
    void updateSceneDynamicState() override;

    void lockInteractions();
    void unlockInteractions();
    void zivuzMoves(Name action, Name idle);
    void zivuzFinishes(Name action, Name idle);
    void onQVCharSATouched(Name character, Name state) override;
    void onIBItemAdded(Name item) override;
    void onInvItemConsumed(Name item) override;
    void zivuzOffersTreat();

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onSceneCurtainFadeInFinish(Name curtain) override;
    void onSceneCurtainFadeOutFinish(Name curtain) override;
    void onCameraTemplateFinish(Name photo) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- The bush

    enum class Bush { Closed, LeftAside, RightAside, Parted, TreatGiven, GenieOut };
    enum class Pose { AsFound, Moved = 2 };
    static constexpr Saved<Bush> bush{"CU_BUSH_STATE"};
    static constexpr Saved<Pose> genie{"CU_GENIE_STATE"};

    // The layers of the close-up's skeleton.
    enum eCUGenieInBushAnim { GENIE_ANIM_NONE, GENIE_ANIM_LEFT_BUSH, GENIE_ANIM_RIGHT_BUSH, GENIE_ANIM_GENIE };
    struct Branch {
        const char *catcher, *inPlace, *action, *aside;
        eCUGenieInBushAnim layer;
        Bush alone;
        Saved<Pose> pose;
        Deed pulling;
    };
    static const Branch branches[2];
    const Branch* pulled_ = nullptr; // holds the close-up's lock

    void updateCUGenieInBush();
    void updateBushCatchers();
    void pullAside(const Branch& branch);
    void letGo(const Branch& branch);
    void giveTreat();
    void bringGenieOut();
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onSpineAnimTrackEvent(Name node, Name track, Name event) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void onCloseupWrongInvItemDrop(Name closeup, QVCatcherNode* catcher, Name expected, Name item, const Vec2& point) override;
    void onCloseupClosed(Name closeup) override;
};
