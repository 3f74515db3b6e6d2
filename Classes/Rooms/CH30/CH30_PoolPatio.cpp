#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

// The chapter ends as Radoz goes to bed.
class CH30_PoolPatio : public LC_PoolPatio {
    static bool endsChapter(Name scene) { return scene == "AQUA_ROOM" && after("DLG_CH30_D17@END"); }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_PoolPatio::onBeforeTeleportToScene(scene, mode);
        if (endsChapter(scene)) mode = "CH31";
    }

    void onLeaveCurrentScene(Name nextScene) override {
        if (endsChapter(nextScene)) enterChapter("CH31");
    }
};

const SceneLogic<CH30_PoolPatio> ch30PoolPatio{"POOL_PATIO", {"CH30"}};
