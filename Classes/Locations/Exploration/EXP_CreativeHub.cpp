// The Mahal is on the projector's last slide, and can be collected only while that shows.

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/House/LC_CreativeHub.h"
#include "Classes/Sessions/Scripts/Room.h"

class EXP_CreativeHub : public LC_CreativeHub {
    void onProjectorChanged() override { setCollectibleGatherable("WORLD", "MAHAL", canCollect("WORLD", "MAHAL") && isMahalVisibleOnScreen()); }

    void generateHintComponents(Name hint, HintComponents& components) override {
        if (hint == "3X") components.push_back(zoneHint(*getContainer(), isMahalVisibleOnScreen() ? "hint_mahal_3x_mahal" : "hint_mahal_3x_projector"));
    }
};

const SceneLogic<EXP_CreativeHub> creativeHubExplored{"CREATIVE_HUB", {"EXPLORATION"}};
