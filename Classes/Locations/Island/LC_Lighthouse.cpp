/*
 * Hands the action tracks of the SCN_LIGHTHOUSE view to a light map node when it is created.
 */
#include "Classes/Locations/Island/LC_Lighthouse.h"

#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"

void LC_Lighthouse::onLightMapNodeCreated(Node* node) {
    // Without that view's info, the node is left as it came.
    if (const sBGDViewInfo* view = sessions::views().getViewInfo("SCN_LIGHTHOUSE"))
        BGDHelper::getModuleActionTracks(node, true)->setActionsTracksMap(view->nodeInfo.tracks);
}

const SceneLogic<LC_Lighthouse> lighthouseLocation{"LIGHTHOUSE", {"DEFAULT", "NIGHT", "STORM_NIGHT", "STORM_DAY", "LIGHT_DAY", "LIGHT_NIGHT", "EXPLORATION"}};
