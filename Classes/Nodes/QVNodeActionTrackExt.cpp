#include "Classes/Nodes/QVNodeActionTrackExt.h"

#include "Classes/Nodes/GameAdapters.h"
#include "Classes/Sessions/GameSession.h"
#include "engine/render/ClippingNode.h"

void QVNodeActionTrackExt::onNodeSetup() {
    Node* target = getParent();
    // The children of a mask hang under its inner node.
    if (dynamic_cast<engine::ClippingNode*>(target)) target = target->getParent();
    if (target) attachLockModule(*target, GNM_ACTION_TRACK_LOCK, GameSession::getCurrent());
}

namespace {

const NTypeInfo actionTrackExtInfo{
    .type = NT_NODE_ACTION_TRACK_EXT, .name = "QVNodeActionTrackExt", .schema = {NT_NODE_ACTION_TRACK_EXT, NT_NODE},
    .edit = {0, 1}, .save = {0, 1}, .crossTarget = {0, 1},
};
const std::vector<NParam<QVNodeActionTrackExt>> actionTrackExtParams{
    param("lock_hint_btn_tracks", "", &TrackLockExt::setTracksForLockHintBtn, &TrackLockExt::getTracksForLockHintBtn),
    param("lock_touches", false, &TrackLockExt::setIsLockTouches, &TrackLockExt::isLockTouches),
};

class NAQVNodeActionTrackExt : public NAGameNode<QVNodeActionTrackExt> {
public:
    NAQVNodeActionTrackExt() : NAGameNode(actionTrackExtInfo, actionTrackExtParams) {}
};
const GameNodeAdapter<NAQVNodeActionTrackExt> actionTrackExtAdapter;

} // namespace
