/*
 * Shows a skeleton between its two goals. The first check sets visibility and starts listening;
 * later story points show it, or pause and hide it for good.
 */
#include "Classes/Nodes/Story/QVStoryLineAnim.h"

#include "Classes/Nodes/Story/StoryNodeAdapters.h"

bool QVStoryLineAnim::checkTopicalityForStoryLine() {
    // A node already gone is left as it is, neither hidden nor listening.
    if (hasGone()) return false;
    listenToStory(isWaiting());
    setVisible(hasCome());
    return true;
}

void QVStoryLineAnim::onStoryPointReached(const std::string&) {
    // Without an enabling goal it has been visible since the first check.
    if (hasEnableGoal() && hasCome()) setVisible(true);
    if (!hasGone()) return;
    pauseAnimation();
    setVisible(false);
    listenToStory(false);
}

namespace {

const NTypeInfo storyAnimInfo{
    .type = NT_STORY_LINE_ANIM, .name = "StoryLineAnim", .schema = {NT_STORY_LINE_ANIM, NT_SPINE, NT_ANIMATION, NT_BLENDING, NT_NODE},
    .edit = {1, 0}, .save = {1, 0}, .crossTarget = {1, 0}, .defaults = heldAt(0.5f), .creation = skeletonFiles(),
};
const std::vector<NParam<QVStoryLineAnim>> storyAnimParams{enableGoalParam(), disableGoalParam()};

class NAQVStoryLineAnim : public NAStorySkeleton<QVStoryLineAnim> {
public:
    NAQVStoryLineAnim() : NAStorySkeleton(storyAnimInfo, storyAnimParams) {}
};
const GameNodeAdapter<NAQVStoryLineAnim> storyAnimAdapter;

} // namespace
