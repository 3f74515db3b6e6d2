#include "Classes/Nodes/QVSpineAnimExt.h"

#include "Classes/Nodes/GameAdapters.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/core/Text.h"

void QVSpineAnimExt::onNodeSetup() {
    auto* skeleton = dynamic_cast<BSpineAnimation*>(getParent());
    if (!skeleton) return;
    attachLockModule(*skeleton, GNM_SPINE_TRACK_LOCK, findSession());
    if (!skeleton->getNodeModule(GNM_SPINE_EXTENDED)) {
        auto* mark = new engine::NodeModule;
        mark->setTargetNode(skeleton);
        skeleton->addNodeModule(GNM_SPINE_EXTENDED, mark);
    }
    if (mixedTracks_.empty()) return;
    int track = 0;
    for (const std::string& animation : engine::split(mixedTracks_, '|')) skeleton->setAnimation(track++, animation, true);
}

namespace {

const NTypeInfo spineExtInfo{
    .type = NT_SPINE_ANIM_EXT, .name = "QVSpineAnimExt", .schema = {NT_SPINE_ANIM_EXT, NT_NODE}, .edit = {0, 1, 2}, .save = {0, 1, 2}, .crossTarget = {0, 1, 2},
};
const std::vector<NParam<QVSpineAnimExt>> spineExtParams{
    param("lock_hint_btn_tracks", "", &QVSpineAnimExt::setTracksForLockHintBtn, &QVSpineAnimExt::getTracksFroLockHintBtn),
    param("lock_touches", false, &QVSpineAnimExt::setIsLockTouches, &QVSpineAnimExt::isLockTouches),
    param("mixed_tracks", "", &QVSpineAnimExt::setMixedTracks, &QVSpineAnimExt::getMixedTracks),
};

class NAQVSpineAnimExt : public NAGameNode<QVSpineAnimExt> {
public:
    NAQVSpineAnimExt() : NAGameNode(spineExtInfo, spineExtParams) {}
};
const GameNodeAdapter<NAQVSpineAnimExt> spineExtAdapter;

} // namespace
