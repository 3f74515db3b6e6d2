/*
 * Takes taps on an area between two story goals and passes its custom id to a listener.
 * checkTopicalityForStoryLine must run first, as it sets the touch state that onStoryPointReached
 * goes by.
 */
#include "Classes/Nodes/Story/QVStoryLineBBT.h"

#include "Classes/Nodes/Story/StoryNodeAdapters.h"

bool QVStoryLineBBT::init() {
    if (!QVCatcherNode::init()) return false;
    // The call names the base class because this class's own override ignores its argument.
    QVCatcherNode::setCatcherNodeListener(this);
    setAnchorPoint({0.5f, 0.5f});
    setDrawColor({1, 1, 0, 1});
    return true;
}

bool QVStoryLineBBT::checkTopicalityForStoryLine() {
    // Touches go off first, so a node refused below doesn't react to taps.
    setIsTouchEnabled(false);
    if (!hasEnableGoal() || hasGone()) return false;
    listenToStory(isWaiting());
    if (hasCome()) {
        setIsTouchEnabled(true);
    } else {
        setIsDrawVisible(false);
        setVisible(false);
    }
    return true;
}

void QVStoryLineBBT::onStoryPointReached(const std::string&) {
    // The touch state tells which goal is awaited: while off, the one that brings the node; while
    // on, the one that takes it away.
    if (!isTouchEnabled()) setIsTouchEnabled(isPresent());
    else if (hasGone()) finish();
}

void QVStoryLineBBT::onQVCatcherNodeTouchEnded(QVCatcherNode*, eQVCatcherType, engine::Touch*, engine::Event*) {
    if (showLock_) return;
    // The listener may release this node, which is still used afterwards.
    const engine::RefPtr alive(this);
    if (textListener_) textListener_->onQVStoryLineBBTTriggered(this, getCustomID());
    if (showOnce_) finish();
}

// Listening must end too, or the next story point could turn touches on again while the node still
// counts as present.
void QVStoryLineBBT::finish() {
    setIsTouchEnabled(false);
    setIsDrawVisible(false);
    setVisible(false);
    listenToStory(false);
}

namespace {

const ParamIdsByType outlineColor{{NT_DRAW_NODE, {3, 4, 5}}};
const NTypeInfo storyTextInfo{
    .type = NT_STORY_LINE_BBT, .name = "StoryLineBBT", .schema = {NT_STORY_LINE_BBT, NT_DRAW_NODE, NT_NODE},
    .edit = {2, 1, 0}, .save = {2, 1, 0}, .crossTarget = {2, 1, 0},
    .hiddenInEdit = outlineColor, .hiddenInSave = outlineColor, .hiddenInCrossTarget = outlineColor, .defaults = heldAt(0.5f),
};
const std::vector<NParam<QVStoryLineBBT>> storyTextParams{
    enableGoalParam(),
    disableGoalParam(),
    param("show_once", false, &QVStoryLineBBT::setIsShowOnce, &QVStoryLineBBT::isShowOnce),
};

class NAQVStoryLineBBT : public NAGameNode<QVStoryLineBBT> {
public:
    NAQVStoryLineBBT() : NAGameNode(storyTextInfo, storyTextParams) {}
};
const GameNodeAdapter<NAQVStoryLineBBT> storyTextAdapter;

} // namespace
