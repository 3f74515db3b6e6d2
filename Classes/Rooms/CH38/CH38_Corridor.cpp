// The way to the pistol, and from there to Diruzo: once, the stairs to the foyer lead straight on to the club room.

#include "Classes/Locations/House/LC_Corridor.h"
#include "Classes/Rooms/CH38/Takedown.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH38_Corridor : public LC_Corridor {
    static constexpr Flag pistolSet{"INIT_A_LOGIC"}, takedownSet{"INIT_B_LOGIC"}, ledToClub{"TELEPORTED_TO_CLUB"};

    // Empty while the choices aren't made.
    static std::string takedownCutscene() {
        const bool byZivuz = after("ZIVUZ_TAKE@CHOICE");
        if (after("DLG_CH38_D02A@END")) return firstOf({{byZivuz, "CS_DIRUZO_TAKEDOWN_Q_R"}, {after("Q_TAKE@CHOICE"), "CS_DIRUZO_TAKEDOWN_Q_Q"}});
        if (after("DLG_CH38_D02B@END")) return firstOf({{byZivuz, "CS_DIRUZO_TAKEDOWN_J_R"}, {after("ZOD_TAKE@CHOICE"), "CS_DIRUZO_TAKEDOWN_J_J"}});
        return {};
    }

    // Again, where the game was stopped on the way.
    static bool leadsToClub(Name scene) { return scene == "FOYER" && takedownSet && (!ledToClub || !takedown::isOver()); }

    static void playOnTheWayTo(Name scene, Name cutscene) {
        if (!cutscene.empty()) addTransitionCS(scene, "CH38", cutscene, OnTheWay::Optional);
    }

    void onLCLogicOpened() override {
        if (takedown::afterDialog("D03")) {
            if (once(takedownSet)) playOnTheWayTo("CLUB_ROOM", takedownCutscene());
        } else if (after("DLG_CH38_D01@END") && once(pistolSet)) {
            playOnTheWayTo("STUDY", firstOf({{takedown::withQ(), "CS_PISTOL_WITH_Q"}, {takedown::withZod(), "CS_PISTOL_WITH_ZOD"}}));
        }
        continueStory();
    }

    bool isTeleportToSceneAllowed(Name scene, Name) override {
        const std::string cutscene = leadsToClub(scene) ? takedownCutscene() : "";
        return cutscene.empty() || after(cutscene + "@END") || inventory().payForCutSceneBeforeLeavingScene(cutscene);
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (leadsToClub(scene)) {
            ledToClub.set();
            scene = "CLUB_ROOM";
            mode = "CH38";
        }
        LC_Corridor::onBeforeTeleportToScene(scene, mode);
    }
};

const SceneLogic<CH38_Corridor> ch38Corridor{"CORRIDOR", {"CH38"}};
