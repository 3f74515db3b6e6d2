#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/Sessions/Scripts/Room.h"

// On the way home somebody jumps out of the bushes: the path into the jungle ends, this once, in the dining hall.
class CH14_Ruins : public LC_Ruins {
    static constexpr Flag comicSet{"CS_JUMPINT_OUT_BUSHES_INIT"}, ledToHall{"TELEPORTED_TO_DH"};

    // By who has the gun.
    static std::string comic() {
        return firstOf({{after("SECOND_KEEP_GUN@CHOICE"), "CS_JUMPING_OUT_BUSHES_A"},
                        {after("SECOND_GIVE_GUN@CHOICE") || after("GIVE_GUN@CHOICE"), "CS_JUMPING_OUT_BUSHES_B"}});
    }

    static bool isComicDue() { return comicSet && !comic().empty() && before(comic() + "@END"); }

    void onLCLogicOpened() override {
        if (before("BB_13_20@END") || !once(comicSet)) return;
        if (!comic().empty()) addTransitionCS("DINNING_HALL", "CH14", comic(), OnTheWay::Optional);
        report("CH14_ABANDONED_LEAVE");
    }

    bool isTeleportToSceneAllowed(Name scene, Name) override {
        return scene != "JUNGLE" || !isComicDue() || inventory().payForCutSceneBeforeLeavingScene(comic());
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene != "JUNGLE" || (!once(ledToHall) && !isComicDue())) return; // again, where the game was stopped on the way
        scene = "DINNING_HALL";
        mode = "CH14";
    }
};

const SceneLogic<CH14_Ruins> ch14Ruins{"RUINS", {"CH14"}};
