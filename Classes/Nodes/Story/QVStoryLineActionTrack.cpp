/*
 * Starts an action track of the sprite on a tap and refuses further touches until that track has
 * completed. Setup and each story point go through the same method, which sets visibility and
 * decides whether to go on listening. A hit is tested against the view's polygons where the node
 * has them, otherwise against its bounding box.
 */
#include "Classes/Nodes/Story/QVStoryLineActionTrack.h"

#include "Classes/Nodes/Story/StoryNodeAdapters.h"
#include "Classes/Nodes/Story/TapOutline.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Plane.h"
#include "engine/scene/Stage.h"

QVStoryLineActionTrack::QVStoryLineActionTrack() {
    // The same default as "swallow_touches" has in the table below.
    touches_->setSwallowing(true);
    // What the story doesn't show must not keep taps from what lies below.
    touches_->onBegan = [this](engine::Touch& touch, engine::Event&) { return ready_ && checkTouchPos(touch.location) && isPresent(); };
    touches_->onEnded = [this](engine::Touch& touch, engine::Event&) { onTouchEnded(touch); };
    engine::Stage::get().events().add(touches_, *this);
}

void QVStoryLineActionTrack::onNodeSetup() {
    tapOutline::prepare(*this);
    onStoryPointReached({});
}

// The point's name is unused: setup calls this with an empty one to get the first state.
void QVStoryLineActionTrack::onStoryPointReached(const std::string&) {
    listenToStory(isWaiting());
    setVisible(isPresent());
}

// The polygon test works in the node's own space, but the bounding box lies in the parent's, so
// the point is placed on the parent. Without a parent there is no hit.
bool QVStoryLineActionTrack::checkTouchPos(const engine::Vec2& world) {
    if (BGDHelper::getModulePolygons(this, false)) return tapOutline::contains(*this, world);
    const auto place = getParent() ? engine::placeOn(*getParent(), world) : std::nullopt;
    return place && getBoundingBox().contains(*place);
}

void QVStoryLineActionTrack::onTouchEnded(const engine::Touch& touch) {
    // The story or the finger may have moved on since the touch began.
    if (!isPresent() || !checkTouchPos(touch.location)) return;
    BGameManager::getInstance()->getBGDManager()->playActionTrack(this, actionTrackID_);
    setNodeExtListener(this);
    ready_ = false;
}

// Other tracks of this node may complete as well; they must not make it ready while its own is
// running.
void QVStoryLineActionTrack::onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) {
    if (track == actionTrackID_) ready_ = true;
}

namespace {

using ActionTrack = QVStoryLineActionTrack;

// Positions in actionTrackParams, with one list for all three uses: 4 is "swallow_touches", 2 is
// "action_track".
const ParamIds actionTrackListed{4, 3, 1, 0, 2};
const NTypeInfo actionTrackInfo{
    .type = NT_STORY_LINE_ACTION_TRACK, .name = "StoryLineActionTrack", .schema = {NT_STORY_LINE_ACTION_TRACK, NT_SPRITE, NT_BLENDING, NT_NODE},
    .edit = actionTrackListed, .save = actionTrackListed, .crossTarget = actionTrackListed,
    .defaults = heldAt(0.5f), .creation = {picturesOf("Texture", true)},
};
const std::vector<NParam<ActionTrack>> actionTrackParams{
    enableGoalParam(),
    disableGoalParam(),
    param("action_track", "", &ActionTrack::setActionTrackID, &ActionTrack::getActionTrackID),
    param("loop_anim_seq", true, &ActionTrack::setIsAnimSequenceLooped, &ActionTrack::isAnimSequenceLooped),
    param("swallow_touches", true, &ActionTrack::setSwallowTouches, &ActionTrack::isSwallowTouches),
};

class NAQVStoryLineActionTrack : public NAStoryPicture<ActionTrack> {
public:
    NAQVStoryLineActionTrack() : NAStoryPicture(actionTrackInfo, actionTrackParams) {}
};
const GameNodeAdapter<NAQVStoryLineActionTrack> actionTrackAdapter;

} // namespace
