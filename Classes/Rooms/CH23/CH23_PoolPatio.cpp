// Diruzo stands in the rain, and has a word to say about the dose.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH23_PoolPatio : public LC_PoolPatio {
    enum Track { PoseTrack, RainTrack };

    static bool hasSpoken() { return after("DLG_CH23_10J@START") || after("DLG_CH23_10M@START"); }
    static bool isHerDialog(Name dialog) { return isOneOf(dialog, {"DLG_CH23_10J", "DLG_CH23_10M"}); }

    void onLCLogicOpened() override {
        if (after("BB_23_09@END")) removeCharFromCurrentScene("CHAR_DIRUZO");
        else if (after("DLG_CH23_09@END") && !hasSpoken()) placeHere("CHAR_DIRUZO");
        updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() {
        loop("CHAR_DIRUZO", "idle_1", PoseTrack);
        loop("CHAR_DIRUZO", "rain", RainTrack);
    }

    void updateSceneDynamicState() override {
        if (before("DLG_CH23_09@END")) return;
        if (between("CHOICE_ZOD@CHOICE", "DLG_CH23_10J@START")) return runStoryDialog("DLG_CH23_10J");
        if (between("CHOICE_DIRUZO@CHOICE", "DLG_CH23_10M@START")) return runStoryDialog("DLG_CH23_10M");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_DIRUZO" && hasSpoken()) runIdleDialog("DLG_CH23_IDLE_DIRUZO_01");
    }

    void onDialogStarts(Name dialog) override {
        if (isHerDialog(dialog)) play("CHAR_DIRUZO", "action_1", PoseTrack).then([this] { loop("CHAR_DIRUZO", "idle_2", PoseTrack); });
    }

    void onDialogCompleted(Name dialog) override {
        if (isHerDialog(dialog)) play("CHAR_DIRUZO", "action_2", PoseTrack).then([this] { updateCharsIdleStates(); });
    }
};

const SceneLogic<CH23_PoolPatio> ch23PoolPatio{"POOL_PATIO", {"CH23"}};
