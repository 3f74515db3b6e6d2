// The last meeting of the chapter, which ends as Radoz walks out of it.

#include "Classes/Locations/House/LC_Workshop.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_Workshop : public LC_Workshop {
    static constexpr Flag gathered{"LOGIC_START"};

    static bool isMeetingOver() { return between("DLG_CH22_15@END", "DLG_CH23_01@END"); }

    void onLCLogicOpened() override {
        if (after("BB_22_11@END") && once(gathered)) placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_ZOD", "CHAR_DIRUZO"});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (gathered && before("DLG_CH22_15@END")) runStoryDialog("DLG_CH22_15");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH22_15@END")) return;
        chat({{character == "CHAR_ZOD", "DLG_CH22_IDLE_ZOD_02"},
              {character == "CHAR_ZIVUZ", "DLG_CH22_IDLE_ZIVUZ_10"},
              {character == "CHAR_DIRUZO", "DLG_CH22_IDLE_DIRUZO_02"},
              {character == "CHAR_ADMIRAL", "DLG_CH22_IDLE_ADMIRAL_02"}});
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene != "BASEMENT_HALL" || !isMeetingOver()) return;
        mode = "CH23";
        enterChapter("CH23");
    }

    void onLeaveCurrentScene(Name) override {
        if (!isMeetingOver()) return;
        for (const char* character : {"CHAR_ZIVUZ", "CHAR_DIRUZO", "CHAR_ZOD", "CHAR_ADMIRAL"}) removeCharFromCurrentScene(character);
    }
};

const SceneLogic<CH22_Workshop> ch22Workshop{"WORKSHOP", {"CH22"}};
