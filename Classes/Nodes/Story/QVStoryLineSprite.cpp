/*
 * Shows a picture between its two goals: the first check sets its state, and story points then
 * change it until it has gone.
 */
#include "Classes/Nodes/Story/QVStoryLineSprite.h"

#include "Classes/Nodes/Story/StoryNodeAdapters.h"

bool QVStoryLineSprite::checkTopicalityForStoryLine() {
    // False comes before anything is changed, so a refused node neither listens nor is hidden
    // here.
    if (!hasEnableGoal() || hasGone()) return false;
    listenToStory(isWaiting());
    setVisible(hasCome());
    return true;
}

void QVStoryLineSprite::onStoryPointReached(const std::string&) {
    // One point may reach both goals; the picture is then shown and hidden again within this call.
    if (hasCome()) setVisible(true);
    if (!hasGone()) return;
    setVisible(false);
    listenToStory(false);
}

namespace {

const NTypeInfo storySpriteInfo{
    .type = NT_STORY_LINE_SPRITE, .name = "StoryLineSprite", .schema = {NT_STORY_LINE_SPRITE, NT_SPRITE, NT_BLENDING, NT_NODE},
    .edit = {1, 0}, .save = {1, 0}, .crossTarget = {1, 0}, .defaults = heldAt(0.5f), .creation = {picturesOf("Texture", true)},
};
const std::vector<NParam<QVStoryLineSprite>> storySpriteParams{enableGoalParam(), disableGoalParam()};

class NAQVStoryLineSprite : public NAStoryPicture<QVStoryLineSprite> {
public:
    NAQVStoryLineSprite() : NAStoryPicture(storySpriteInfo, storySpriteParams) {}
};
const GameNodeAdapter<NAQVStoryLineSprite> storySpriteAdapter;

} // namespace
