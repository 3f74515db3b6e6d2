#pragma once

#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Rooms/CH21/Suspect.h"

// Zivuz and Radoz question the guests one by one: the Admiral, two suspects, Q, and the third suspect.
// The chapter ends as she goes back to the study.
class CH21_MasterSuite : public LC_MasterSuite {
    static constexpr Flag admiralIn{"CHARS_INITED_A"}, admiralRecalled{"CHARS_INITED_B"}, diruzoIn{"DIRUZO_INITED_C"}, qIn{"CHARS_INITED_E"},
        qRecalled{"CHARS_INITED_F"}, keyGiven{"DIRUZO_GAVE_KEY"};
    static constexpr Flag leftForSecurity{"ZIVUZ_MOVED_VOID_A"}, admiralOut{"CHARS_MOVED_VOID_B"}, leftForGothicSuite{"ZIVUZ_MOVED_VOID_C"},
        qOut{"CHARS_MOVED_VOID_F"};

    struct Hearing {
        const Suspect& suspect;
        Flag begun, cleared;

        bool isOnRecord() const { return suspect.isPhotographed() && !cleared; }
    };
    static constexpr Hearing zods{suspects::zod, {"ZOD_INITED_C"}, {"CHARS_MOVED_VOID_C2"}}, birds{suspects::bird, {"BIRD_INITED_C"}, {"CHARS_MOVED_VOID_C3"}},
        diruzos{suspects::diruzo, {"DIRUZO_INITED_D"}, {"CHARS_MOVED_VOID_D"}};
    static constexpr std::array hearings{&zods, &birds, &diruzos};

    static bool isLastHearing() { return after("DLG_CH21_D26@END"); }

    void onLCLogicOpened() override;
    void sideScenesDependencies();
    void bringIn(const Suspect& suspect);
    void updateSceneDynamicState() override;
    bool goOnWith(const Hearing& hearing);

    void onCatcherClickUp(Name catcher) override;
    void onIBItemAdded(Name item) override;
    void onInvItemConsumed(Name item) override;
    void onCameraTemplateFinish(Name photo) override { continueStory(); }
    void onDialogStarts(Name dialog) override;
    void onDialogCompleted(Name dialog) override;
    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override;
    void onLeaveCurrentScene(Name nextScene) override;
    void seeOut(Names characters);

    // --- Poses and idle talk

    void updateCharIdleStates();
    void pose(Names characters, Name idle);
    // The action, and then what follows from it.
    void move(Name character, Name action);
    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void onQVCharSATouched(Name character, Name state) override;
};
