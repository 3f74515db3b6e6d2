#include "Classes/MiniGames/Arrangement/MGPhotoSlides.h"

#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/input/Events.h"
#include "engine/ui/Button.h"

#include <algorithm>
#include <climits>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::Vec2;

namespace {

const SceneLogic<MGPhotoSlides> photoSlides{"MG_PHOTO_SLIDES", {"DEFAULT"}};

// The library shows the photos that are done.
constexpr Saved<int> currentLevel{"MG_PHOTOSLIDES_CURRENT_LEVEL", 0, "GLOBAL"};
constexpr int noFrame = -1, selectedLayer = 100, closingUpTag = 1;
constexpr float touchCooldownDelay = 0.05f, leaveDelay = 1, nextLevelDelay = 0.5f;

std::string cellKey(size_t slot) { return "CELL_" + std::to_string(slot); }

} // namespace

// --- Opening

void MGPhotoSlides::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initCells();
    initFrames();
    if (!initCurrentLevel()) return;
    runLevelFramesShowAnim();

    if (auto* button = nodeOf<engine::Button>("btn_play_main")) {
        button->setEnabled(true);
        button->setTouchEnabled(true);
        button->setTouchCallback([this](engine::Widget& sender, engine::TouchPhase phase) {
            if (phase == engine::TouchPhase::Ended) onPlayPressed(sender);
        });
    }
    listenToTouches(cellsNode_, {.began = [this](Touch& touch) { return onTouchBegan(touch); },
                                 .moved = [this](Touch& touch) { onTouchMoved(touch); },
                                 .ended = [this](Touch&) { onTouchEnded(); },
                                 .swallows = false});
}

void MGPhotoSlides::initCells() {
    cellsNode_ = nodeOf("cells");
    while (Node* slot = getChildByPath(cellsNode_, std::to_string(cells_.size()))) cells_.push_back({slot});
}

void MGPhotoSlides::initFrames() {
    framesNode_ = nodeOf("frames");
    for (int index = 0; framesNode_ && index < std::ssize(framesNode_->getChildren()); ++index) {
        Node *small = framesNode_->getChildByName(std::to_string(index)), *large = nodeOf("frame_" + std::to_string(index));
        if (!small) continue;
        lendTracks("frame_template_ui", small);
        lendTracks("frame_template_main", large);
        frames_[index] = {index, small, large, createHalo("correct_halo", *small), createHalo("wrong_halo", *small)};
        createHalo("halo", *small); // for the frame's own tracks to show
    }
}

Node* MGPhotoSlides::createHalo(Name name, Node& frame) {
    Node* halo = build(name, &frame);
    if (halo) halo->setPosition(middleOf(frame.getContentSize()));
    hide(halo);
    return halo;
}

Vec2 MGPhotoSlides::getWorldPosition(const Node* node) const { return node ? node->getParent()->convertToWorldSpace(node->getPosition()) : Vec2(); }

// --- Levels

// Lines its photos up below their slots. False where one is missing.
bool MGPhotoSlides::initCurrentLevel() {
    const int levelIndex = currentLevel;
    const std::vector<Setting> levels = setting("levels").entries();
    const Setting level = levelIndex >= 0 && levelIndex < std::ssize(levels) ? levels[static_cast<size_t>(levelIndex)] : Setting(BValue::Null);
    const auto list = [&](std::string_view key) { return level[key].valueOr(std::vector<int>()); };
    const std::vector<int> start = list(isMGSkipping() ? "correct_frames" : "start_frames"), fixed = list("fixed_frames");
    correctFrames_ = list("correct_frames");

    pendingShow_.clear();
    for (size_t slot = 0; slot < std::min({correctFrames_.size(), start.size(), cells_.size()}); ++slot) {
        const int saved = profile().getSessionInt(cellKey(slot), noFrame);
        if (const auto frame = frames_.find(saved == noFrame ? start[slot] : saved); frame != frames_.end()) pendingShow_.push_back(&frame->second);
    }
    if (pendingShow_.empty() || pendingShow_.size() != correctFrames_.size()) {
        engine::logError("[MGPhotoSlides] level %d can't be laid out", levelIndex);
        correctFrames_.clear();
        pendingShow_.clear();
        return false;
    }

    const bool isNew = once(Flag{("LEVEL_INIT_" + std::to_string(levelIndex)).c_str()});
    for (size_t slot = 0; const sFrame* frame : pendingShow_) {
        cells_[slot].fixed = std::ranges::count(fixed, frame->index) > 0;
        if (isNew) profile().setSessionInt(cellKey(slot), frame->index);
        show(frame->uiNode);
        frame->uiNode->setPosition(framesNode_->convertToNodeSpace({getWorldPosition(cells_[slot++].node).x, getWorldPosition(nodeOf("frame_start_pos")).y}));
    }
    return true;
}

void MGPhotoSlides::resetLevelSave() const {
    for (size_t slot = 0; slot < cells_.size(); ++slot) profile().setSessionInt(cellKey(slot), noFrame);
}

void MGPhotoSlides::saveCellsAndFramesState() const {
    for (size_t slot = 0; slot < correctFrames_.size(); ++slot) profile().setSessionInt(cellKey(slot), cells_[slot].frame->index);
}

void MGPhotoSlides::runLevelFramesShowAnim() {
    playSound("MG_PHOTO_SLIDES_APPEAR");
    for (size_t slot = 0; sFrame* frame : std::exchange(pendingShow_, {})) {
        sCell& cell = cells_[slot];
        const Vec2 way = framesNode_->convertToNodeSpace(getWorldPosition(cell.node)) - frame->uiNode->getPosition();
        fly(*frame->uiNode, static_cast<int>(slot++), engine::eased(engine::Ease::ElasticOut, engine::moveBy(number("frames_show_duration") * timeScale_, way)),
            [this, frame, &cell] { placeFrameIntoCell(*frame, cell); }, [this] { isMGSkipping() ? showSequence() : selectCell(0); });
    }
}

void MGPhotoSlides::runLevelFramesHideAnim() {
    playSound("MG_PHOTO_SLIDES_DISAPPEAR");
    const auto bringNextLevel = [this] {
        if (isMGSkipping()) {
            resetLevelSave();
            if (!initCurrentLevel()) return leaveMG();
        }
        runLevelFramesShowAnim();
    };
    for (int place = 0; sCell& cell : cells_) {
        if (!cell.frame) continue;
        Node* photo = cell.frame->uiNode;
        photo->stopActionByTag(closingUpTag);
        placeFrameIntoCell(*cell.frame, cell);
        const float rise = cell.node->convertToNodeSpace(getWorldPosition(nodeOf("frame_final_pos"))).y - photo->getPositionY();
        const auto putAway = [this, photo, &cell] {
            BCommonHelper::changeParentNode(photo, framesNode_);
            hide(photo);
            cell.frame = nullptr;
        };
        fly(*photo, place++, engine::eased(engine::Ease::QuadraticIn, engine::moveBy(number("frames_hide_duration") * timeScale_, {0, rise})), putAway, bringNextLevel);
    }
}

// The photos go one after the other, and everything is locked until the last has arrived.
void MGPhotoSlides::fly(Node& frame, int place, engine::RefPtr<engine::IntervalAction> flight, Sequel arrived, Sequel allArrived) {
    if (flights_++ == 0) lockMainGui();
    addTouchLock();
    const float wait = static_cast<float>(place) * number("delay_between_frames_show_hide") * timeScale_;
    frame.runAction(engine::sequence(engine::delay(wait), flight, engine::call([this, arrived, allArrived] {
        arrived();
        delTouchLock();
        if (--flights_ > 0) return;
        unlockMainGui();
        allArrived();
    })));
}

void MGPhotoSlides::placeFrameIntoCell(sFrame& frame, sCell& cell) {
    BCommonHelper::changeParentNode(frame.uiNode, cell.node);
    frame.uiNode->setPosition(middleOf(cell.node->getContentSize()));
    frame.uiNode->setLocalZ(0);
    cell.frame = &frame;
}

void MGPhotoSlides::runMGSkipBehavior() {
    if (correctFrames_.empty()) return leaveMG();
    addUniqueTouchLock("MG_SKIP_SEQUENCE");
    deselectCurrentCell();
    timeScale_ = number("skip_speed_coef");
    runAfter(hideProjection() + number("frames_place_duration"), [this] { runLevelFramesHideAnim(); });
}

// --- Arranging

bool MGPhotoSlides::onTouchBegan(const Touch& touch) {
    const Vec2 finger = cellsNode_->convertToNodeSpace(touch.location);
    const auto cell = std::ranges::find_if(cells_, [&](const sCell& slot) { return slot.frame && slot.node->getBoundingBox().contains(finger); });
    if (cell == cells_.end() || cell->fixed) return false;

    onceAfter("TOUCH_COOLDOWN", touchCooldownDelay, [] {});
    if (projected_) setWrongHaloEnabled(*projected_, false);
    if (const auto slot = static_cast<size_t>(cell - cells_.begin()); slot != selectedCell_) {
        deselectCurrentCell();
        selectCell(slot);
        playAnySound("MG_PHOTO_SLIDES_UP", 1, 3);
    }
    return true;
}

void MGPhotoSlides::onTouchMoved(const Touch& touch) {
    if (!selectedCell_ || isTimerRunning("TOUCH_COOLDOWN")) return;
    Node *photo = cells_[*selectedCell_].frame->uiNode, *scene = getContainer()->getContainerNode();
    if (!dragging_) {
        if (touch.start.distance(touch.location) <= number("swipe_dead_zone") * screenSize().height) return;
        dragging_ = true;
        BCommonHelper::changeParentNode(photo, scene);
        photo->setLocalZ(INT_MAX);
        slideCellsWhenDragStartedOrFinished(-1);
    }
    photo->setPosition(scene->convertToNodeSpace(touch.location));
    updateFrameUIRangeState();
}

void MGPhotoSlides::onTouchEnded() {
    if (!std::exchange(dragging_, false) || !selectedCell_) return;
    slideCellsWhenDragStartedOrFinished(+1);
    saveCellsAndFramesState();

    sCell& cell = cells_[*selectedCell_];
    Node& photo = *cell.frame->uiNode;
    addTouchLock();
    photo.runAction(engine::sequence(engine::moveTo(number("frames_place_duration"), photo.getParent()->convertToNodeSpace(getWorldPosition(cell.node))),
                                     engine::call([this, &cell] {
                                         playAnySound("MG_PHOTO_SLIDES_DOWN", 1, 3);
                                         placeFrameIntoCell(*cell.frame, cell);
                                         delTouchLock();
                                     })));
}

void MGPhotoSlides::selectCell(size_t index) {
    selectedCell_ = index;
    playSingleFrameUINodeAction(*cells_[index].frame, "select");
    cells_[index].node->setLocalZ(selectedLayer);
    project(*cells_[index].frame);
}

void MGPhotoSlides::deselectCurrentCell() {
    if (!selectedCell_) return;
    const sCell& cell = cells_[*std::exchange(selectedCell_, {})];
    playSingleFrameUINodeAction(*cell.frame, "deselect");
    cell.node->setLocalZ(0);
}

float MGPhotoSlides::slideDistance() const { return number("frames_slide_distance_coef") * cells_.back().node->getContentSize().width; }

// The slots behind a dragged photo stand a little to the left.
void MGPhotoSlides::slideCellsWhenDragStartedOrFinished(float sign) {
    for (size_t slot = *selectedCell_ + 1; slot < cells_.size(); ++slot)
        cells_[slot].node->runAction(engine::moveBy(number("frames_slide_duration"), {sign * slideDistance(), 0}));
}

void MGPhotoSlides::updateFrameUIRangeState() {
    const float x = cellsNode_->convertToNodeSpace(getWorldPosition(cells_[*selectedCell_].frame->uiNode)).x;
    const auto xOf = [this](size_t slot) { return cells_[slot].node->getPositionX(); };
    const size_t& slot = *selectedCell_;
    // A photo that is pinned at either end doesn't give way, if it belongs there.
    const auto rests = [this](size_t cell) { return cells_[cell].fixed && cells_[cell].frame->index == correctFrames_[cell]; };
    const size_t first = rests(0) ? 1 : 0, rest = rests(correctFrames_.size() - 1) ? 2 : 1;
    while (slot > first && x < std::min(xOf(slot), xOf(slot - 1))) swapFramesAndSlide(slot - 1);
    while (slot + rest < correctFrames_.size() && x > std::max(xOf(slot), xOf(slot + 1))) swapFramesAndSlide(slot + 1);
}

void MGPhotoSlides::swapFramesAndSlide(size_t neighbour) {
    sCell &vacated = cells_[*selectedCell_], &entered = cells_[neighbour];
    const bool goesLeft = neighbour < *selectedCell_;
    Node* passed = entered.frame->uiNode;

    if (goesLeft) vacated.node->setPositionX(vacated.node->getPositionX() - slideDistance());
    passed->stopActionByTag(closingUpTag);
    SceneHelper::changeParentNodeWithPositionRecalc(passed, vacated.node);
    if (!goesLeft) entered.node->setPositionX(entered.node->getPositionX() + slideDistance());
    passed->runAction(engine::moveTo(number("frames_slide_duration"), middleOf(vacated.node->getContentSize())))->setTag(closingUpTag);

    std::swap(vacated.frame, entered.frame);
    vacated.node->setLocalZ(0);
    entered.node->setLocalZ(selectedLayer);
    selectedCell_ = neighbour;
}

// --- The projector

void MGPhotoSlides::onPlayPressed(Node& button) {
    if (correctFrames_.empty()) return;
    const float hiding = selectedCell_ ? hideProjection() : 0; // while the button sinks; a wrong slide stays until the show begins
    deselectCurrentCell();
    lockTouches();
    lockMainGui();
    playSound("MG_PHOTO_SLIDES_PLAY_BUTTON");
    runAfter(std::max(hiding, act(&button, "press").seconds()), [this] { showSequence(); });
}

void MGPhotoSlides::showSequence() {
    runAfter(hideProjection(), [this] {
        for (const sCell& cell : cells_)
            if (cell.frame) playSingleFrameUINodeAction(*cell.frame, "unhighlight");
        showFrame(0);
    });
    recheckWinCondition();
}

// A level counts as solved before its show is seen.
void MGPhotoSlides::recheckWinCondition() {
    for (size_t slot = 0; slot < correctFrames_.size(); ++slot)
        if (cells_[slot].frame->index != correctFrames_[slot]) return;
    currentLevel.set(currentLevel + 1);
    currentLevel == std::ssize(setting("levels").entries()) ? MGCompleteFinishCondition() : resetLevelSave();
}

void MGPhotoSlides::showFrame(size_t slot) {
    const sFrame& frame = *cells_[slot].frame;
    if (frame.index == correctFrames_[slot]) playSound("MG_PHOTO_SLIDES_NOTE_" + (slot + 1 == correctFrames_.size() ? "LAST" : std::to_string(slot + 1)));
    playSingleFrameUINodeAction(frame, "highlight");
    show(frame.correctHalo);
    runAfter(playSingleFrameMainNodeAction(frame, "show", timeScale_), [this, slot] { onFrameShown(slot); });
}

void MGPhotoSlides::onFrameShown(size_t slot) {
    sFrame& frame = *cells_[slot].frame;
    const bool isCorrect = frame.index == correctFrames_[slot];
    if (isCorrect && slot + 1 < correctFrames_.size())
        return runAfter(playSingleFrameMainNodeAction(frame, "hide", timeScale_), [this, &frame, slot] {
            playSingleFrameUINodeAction(frame, "unhighlight");
            hide(frame.correctHalo);
            showFrame(slot + 1);
        });

    hide(frame.correctHalo);
    for (const sCell& cell : cells_)
        if (cell.frame) playSingleFrameUINodeAction(*cell.frame, "default");
    const auto unlock = [this] {
        unlockTouches();
        if (!isMGSkipping()) unlockMainGui();
    };
    if (!isCorrect) {
        projected_ = &frame;
        setWrongHaloEnabled(frame, true);
        return unlock();
    }
    if (currentLevel == std::ssize(setting("levels").entries())) return runAfter(leaveDelay * timeScale_, leaving());
    playSingleFrameMainNodeAction(frame, "hide", timeScale_);
    runAfter(nextLevelDelay * timeScale_, [this, unlock] {
        unlock();
        runLevelFramesHideAnim();
        initCurrentLevel(); // its photos wait at their start meanwhile
    });
}

void MGPhotoSlides::project(sFrame& frame) {
    if (projected_ == &frame) return;
    onceAfter("PROJECTION", hideProjection(), [this, &frame] { playSingleFrameMainNodeAction(frame, "show_fast"); });
    projected_ = &frame;
}

float MGPhotoSlides::hideProjection() {
    stopTimer("PROJECTION");
    const sFrame* frame = std::exchange(projected_, nullptr);
    if (!frame) return 0;
    setWrongHaloEnabled(*frame, false);
    return playSingleFrameMainNodeAction(*frame, "hide_fast");
}

void MGPhotoSlides::setWrongHaloEnabled(const sFrame& frame, bool enabled) {
    setShown(frame.wrongHalo, enabled);
    if (!enabled) stop(frame.uiNode, "tint_wrong");
    act(frame.uiNode, enabled ? "tint_wrong" : "tint_default");
    if (enabled) playSound("MG_PHOTO_SLIDES_WRONG");
}

void MGPhotoSlides::playSingleFrameUINodeAction(const sFrame& frame, Name track) {
    stop(frame.uiNode, "highlight", "unhighlight", "default", "select", "deselect", "tint_wrong");
    act(frame.uiNode, track);
}

float MGPhotoSlides::playSingleFrameMainNodeAction(const sFrame& frame, Name track, float timeScale) {
    if (frame.mainNode) frame.mainNode->stopAllActions();
    engine::Action* action = playActionTrack(frame.mainNode, track);
    if (!action || !isDelay(timeScale)) return durationOf(action);
    action->setTimeScale(1 / timeScale);
    return durationOf(action) * timeScale;
}
