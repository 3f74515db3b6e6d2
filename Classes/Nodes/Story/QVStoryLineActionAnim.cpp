/*
 * Takes a skeleton through three phases: start animations from setup, action animations on a tap,
 * and final ones once an action animation completes. The tap clears ready_, which refuses touches
 * that begin afterwards; finishAction sets it again where the sequence is looped. Names listed in
 * infinite_ are exempt from this: they keep looping across the phases and don't end the action.
 * Visibility and listening follow the goals of StoryGate, while the start and finish points are
 * reported to StoryLine. The outline child decides what counts as a hit, so its shape must be
 * filled before taps can land.
 */
#include "Classes/Nodes/Story/QVStoryLineActionAnim.h"

#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Nodes/Story/StoryNodeAdapters.h"
#include "Classes/Nodes/Story/TapOutline.h"
#include "Classes/SceneTools/AnimTrackedLockModule.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Text.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <limits>

namespace {

// Whole names are compared: "wave|nod" holds "nod" but not "no".
bool namesAnimation(const std::string& phase, const std::string& name) {
    const std::vector<std::string> names = engine::split(phase, '|');
    return std::ranges::find(names, name) != names.end();
}

// The position in the phase is the track number, and an empty name still counts as one:
// "idle||blink" calls with 0 and "idle", then with 2 and "blink".
template <class Call> void eachTrack(const std::string& phase, Call&& call) {
    int track = 0;
    for (const std::string& name : engine::split(phase, '|')) {
        if (!name.empty()) call(track, name);
        ++track;
    }
}

// Several tracks of one phase, or a repeated action, may ask for the same point; the check keeps
// it from being notified again.
void reportOnce(const std::string& point) {
    if (!StoryLine::getInstance().isPointReached(point)) StoryLine::getInstance().notifyStoryPointReached(point);
}

} // namespace

QVStoryLineActionAnim::QVStoryLineActionAnim() : outline_(engine::make<BDrawNode>()) {
    outline_->setDrawColor({1, 1, 0, 1});
    outline_->setCascadeOpacity(true);
    outline_->setCascadeColor(true);
    outline_->setVisible(false);
    addChild(outline_, std::numeric_limits<int>::max());

    const auto touches = engine::TouchListener::create();
    // Presence in the story isn't asked here but when the touch ends.
    touches->onBegan = [this](engine::Touch& touch, engine::Event&) { return ready_ && checkTouchPos(touch.location); };
    touches->onEnded = [this](engine::Touch& touch, engine::Event& event) { onTouchEnded(touch, event); };
    engine::Stage::get().events().add(touches, *this);
}

// The polygon must be converted first, because redrawRenderer copies its corners into the outline
// as plain numbers.
void QVStoryLineActionAnim::onNodeSetup() {
    tapOutline::prepare(*this);
    onStoryPointReached({});
    eachTrack(start_, [this](int track, const std::string& name) {
        if (name != "_") setAnimation(track, name, true);
    });
    redrawRenderer();
}

// Which point was reached doesn't matter, as both goals are asked anew; setup therefore passes an
// empty one. With the first goal reached and no second one, isWaiting is false: the node stays
// visible and stops listening.
void QVStoryLineActionAnim::onStoryPointReached(const std::string&) {
    listenToStory(isWaiting());
    setVisible(isPresent());
}

// --- The outline

void QVStoryLineActionAnim::setContentSize(const engine::Size& size) {
    BSpineAnimation::setContentSize(size);
    outline_->setContentSize(size);
}

void QVStoryLineActionAnim::setDrawType(eDrawNodeType type) {
    drawType_ = type;
    outline_->setDrawType(type == RECT ? DNT_RECT : type == POLY ? DNT_POLY : DNT_NONE);
    redrawRenderer();
}

void QVStoryLineActionAnim::setRelativeDrawInfo(const BValue& info) {
    // Numbers that come while the type isn't RECT are dropped, so the type has to be set before
    // them.
    if (drawType_ == RECT) outline_->setRelativeDrawInfo(info);
}

// Corners (1, 2) and (3, 4) become 1, 2, 3, 4. Without a polygon the list is empty and replaces
// what the outline had.
void QVStoryLineActionAnim::redrawRenderer() {
    if (drawType_ != POLY) return;
    BValue::Vector numbers;
    if (const BGDPoly* corners = tapOutline::find(*this))
        for (const engine::Vec2& corner : *corners) numbers.insert(numbers.end(), {corner.x, corner.y});
    outline_->setDrawInfo(numbers);
}

// --- The action

void QVStoryLineActionAnim::onTouchEnded(engine::Touch& touch, engine::Event& event) {
    // The finger may have left the outline since the touch began.
    if (!isPresent() || !checkTouchPos(touch.location)) return;
    // Story listeners and the teleport's listener run below and may release this node; the
    // reference keeps it until the handler returns.
    const engine::RefPtr alive(this);
    // With "breathe" infinite, start "breathe|idle" and action "breathe|wave", track 0 is left
    // running and track 1 changes from "idle" to a single "wave". An infinite name that the start
    // phase lacks begins its loop here.
    eachTrack(action_, [this](int track, const std::string& name) {
        if (!namesAnimation(infinite_, name)) playInstead(track, name, false);
        else if (!namesAnimation(start_, name)) setAnimation(track, name, true);
        reportOnce(startPoint_);
    });
    ready_ = false;

    if (sceneTeleport_.empty() || !getParent()) return;
    // The teleport is searched among the siblings at each tap; a missing node or one of another
    // type is passed over.
    auto* teleport = dynamic_cast<QVSceneTeleport*>(getParent()->getChildByName(sceneTeleport_));
    if (QVCatcherNodeListener* listener = teleport ? teleport->getCatcherNodeListener() : nullptr)
        listener->onQVCatcherNodeTouchEnded(teleport, eQVCatcherType::CLICK, &touch, &event);
}

// Clearing comes first, so that "_" leaves the track empty.
void QVStoryLineActionAnim::playInstead(int track, const std::string& name, bool looped) {
    clearTrack(track);
    if (name != "_") setAnimation(track, name, looped);
}

void QVStoryLineActionAnim::onAnimationStateEvent(engine::TrackEventKind kind, engine::TrackEntry* entry, const engine::SkeletonEvent* event) {
    const bool starts = kind == engine::TrackEventKind::Start, ends = kind == engine::TrackEventKind::End;
    if (!entry || (!starts && !ends && kind != engine::TrackEventKind::Complete)) return;
    const engine::RefPtr alive(this);
    // Copied, since the calls below may replace what plays on the track.
    const std::string name = entry->getAnimation().name;

    if (auto* lock = AnimTrackedLockModule::of(this, GNM_SPINE_TRACK_LOCK)) {
        // Complete takes the second branch as well as End, so a looping animation counts as ended
        // after each round.
        if (starts) lock->onTrackStart(name);
        else lock->onTrackEnd(name);
    }
    // The next phase may cut a longer animation short, which then never completes.
    if (ends) return;
    // A looped animation completes once a round, so its action track is played at the start and
    // again after each round; for a single run it is played at the start alone.
    if ((starts || entry->isLooped()) && getNodeModule(GNM_SPINE_EXTENDED)) BGameManager::getInstance()->getBGDManager()->playActionTrack(this, name);
    if (starts) return;

    // Infinite animations complete too, round after round, and must not end the action.
    if (namesAnimation(action_, name) && !namesAnimation(infinite_, name)) finishAction();
    // The base class gets Complete events only; the other kinds have returned above.
    BSpineAnimation::onAnimationStateEvent(kind, entry, event);
}

// The first action animation to complete brings the final phase to every track named there, even
// if another track is still acting. Infinite names are skipped so that their loops don't start
// over.
void QVStoryLineActionAnim::finishAction() {
    eachTrack(final_, [this](int track, const std::string& name) {
        if (!namesAnimation(infinite_, name)) playInstead(track, name, true);
    });
    if (sequenceLooped_) ready_ = true;
    reportOnce(finishPoint_);
}

namespace {

using ActionAnim = QVStoryLineActionAnim;

// The numbers are positions in actionAnimParams, so reordering that table changes their meaning:
// 10 is "dinfo", which is saved but not in the edit list.
const NTypeInfo actionAnimInfo{
    .type = NT_STORY_LINE_ACTION_ANIM, .name = "StoryLineActionAnim",
    .schema = {NT_STORY_LINE_ACTION_ANIM, NT_SPINE, NT_ANIMATION, NT_BLENDING, NT_NODE},
    .edit = {12, 8, 4, 5, 6, 7, 13, 3, 2, 1, 0, 9, 11}, .save = {12, 8, 4, 5, 6, 7, 13, 3, 2, 1, 0, 10, 9, 11},
    .crossTarget = {12, 8, 1, 0, 10, 9, 11, 3, 2, 4, 5, 6, 7, 13},
    .defaults = heldAt(0.5f), .creation = skeletonFiles(),
};
const std::vector<NParam<ActionAnim>> actionAnimParams{
    enableGoalParam(),
    disableGoalParam(),
    param("start_sp", "", &ActionAnim::setStartSP, &ActionAnim::getStartSP),
    param("finish_sp", "", &ActionAnim::setFinishSP, &ActionAnim::getFinishSP),
    param("infinite_track", "", &ActionAnim::setInfiniteTrack, &ActionAnim::getInfiniteTrack),
    param("start_track", "", &ActionAnim::setStartTrack, &ActionAnim::getStartTrack),
    param("action_track", "", &ActionAnim::setActionTrack, &ActionAnim::getActionTrack),
    param("final_track", "", &ActionAnim::setFinalTrack, &ActionAnim::getFinalTrack),
    param("loop_anim_seq", true, &ActionAnim::setIsAnimSequenceLooped, &ActionAnim::isAnimSequenceLooped),
    listParam("dtype", ActionAnim::NONE, &ActionAnim::setDrawType, &ActionAnim::getDrawType, {{"NONE", 0}, {"RECT", 1}, {"POLY", 2}}),
    {"dinfo", PK_NONE, {}, [](ActionAnim& n, const BValue& v) { n.setRelativeDrawInfo(v); return true; }, &ActionAnim::getRelativeDrawInfo},
    param("dvisible", true, &ActionAnim::setIsDrawVisible, &ActionAnim::isDrawVisible),
    param("swallow_touches", true, &ActionAnim::setSwallowTouches, &ActionAnim::isSwallowTouches),
    param("scene_teleport", "", &ActionAnim::setSceneTeleport, &ActionAnim::getSceneTeleport),
};

class NAQVStoryLineActionAnim : public NAStorySkeleton<ActionAnim> {
public:
    NAQVStoryLineActionAnim() : NAStorySkeleton(actionAnimInfo, actionAnimParams) {}
};
const GameNodeAdapter<NAQVStoryLineActionAnim> actionAnimAdapter;

} // namespace
