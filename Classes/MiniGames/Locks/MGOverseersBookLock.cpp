/*
 * Runs a sliding-block lock: each block moves along its own axis until the field reports itself
 * open. Opening reads the settings, then the saved field, then builds the sprites, and each stage
 * needs the one before. field_ holds the layout and sprites_ shares its block indices. While a
 * finger drags, only the sprite moves; the release writes a whole number of cells into field_.
 * Drags and the recorded solution both end in putBlockInNewPos, which saves the field and checks
 * whether the lock is open.
 */
#include "Classes/MiniGames/Locks/MGOverseersBookLock.h"

#include "Classes/Gui/Helper.h"
#include "Classes/MiniGames/ChapterEnd.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/render/Sprite.h"

using engine::Vec2;

namespace {

constexpr const char* nextChapter = "CH34";
// Tags the closing slide of a block, so that a finger which takes the block over can stop that
// action alone.
constexpr int snapTag = 1;
constexpr float snapTime = 0.2f;

} // namespace

// --- Opening

void MGOverseersBookLock::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initMGParams();
    loadMGState();
    initNodes();
    if (sprites_.empty()) engine::logError("[MGOverseersBookLock] %s has no field, or no pictures for it", sceneID.c_str());
    listenToTouches(fieldNode_, {.began = [this](Touch& touch) { return onTouchBegan(touch); },
                                 .moved = [this](Touch& touch) { onTouchMoved(touch); },
                                 .ended = [this](Touch&) { onTouchEnded(); }});
    enable("cr_reset");
}

void MGOverseersBookLock::onLeaveCurrentScene(const std::string& nextSceneID) {
    MGSessionLogic::onLeaveCurrentScene(nextSceneID);
    if (isMGSetUp()) saveMGState();
}

void MGOverseersBookLock::initMGParams() {
    using Texts = std::vector<std::string>;
    for (const std::string& row : setting("field").valueOr(Texts())) {
        // The rows are joined into one string and the width is taken from the last of them, so all
        // must be equally long.
        initialField_ += row;
        fieldWidth_ = static_cast<int>(row.size());
    }
    int sign = 1;
    // "Au2" becomes {'A', -2}: label, direction, one digit. Up and left are negative because
    // stepOf points down or right. Steps shorter than three characters are dropped.
    for (const std::string& step : setting("skip_info").valueOr(Texts())) {
        if (step.size() < 3) continue;
        if (step[1] == 'u' || step[1] == 'l') sign = -1;
        else if (step[1] == 'd' || step[1] == 'r') sign = 1;
        skipMoves_.push_back({step[0], sign * (step[2] - '0')});
    }
    setting("skip_time").into(skipTime_);
    setting("touch_sensitivity").into(touchSensitivity_);
    setting("move_sound_break").into(moveSoundBreak_);
}

void MGOverseersBookLock::loadMGState() {
    movesCount_ = savedMoves;
    resetsCount_ = savedResets;
    const BValue saved = loadValue("FIELD");
    const auto texts = Setting(saved).valueOr(std::vector<std::string>());
    field_ = BlockField(fieldWidth_, initialField_, texts.empty() ? "" : texts.front());
}

// Written as a list of one string, the form in which loadMGState reads it back.
void MGOverseersBookLock::saveMGState() const { saveValue("FIELD", BValue::Vector{field_.saveFieldToStr()}); }

void MGOverseersBookLock::initNodes() {
    Node *cell = nodeOf("cell_pref"), *tiles = nodeOf("tile_container"), *mainTile = nodeOf("main");
    if (!cell || !tiles || tiles->getChildren().empty() || !mainTile || cell->getContentSize().width <= 0 || cell->getContentSize().height <= 0) return;
    fieldNode_ = cell->getParent();
    cellOrigin_ = cell->getPosition();
    cellSize_ = cell->getContentSize().toVec();
    size_t tilesUsed = 0;
    for (const BlockField::sBlock& block : field_.getBlocks()) {
        // Tiles are dealt out in turn: with three of them, the fifth block that isn't the main one
        // gets index 4 % 3 = 1.
        Node* model = block.label == BlockField::mainBlock ? mainTile : tiles->getChildren()[tilesUsed++ % tiles->getChildren().size()].get();
        auto sprite = Helper::cloneSprite(dynamic_cast<engine::Sprite*>(model));
        if (!sprite) sprite = engine::Sprite::create();
        // Mirrored across the diagonal, so that the light still comes from the upper left.
        if (block.isVertical) {
            sprite->setRotation(90);
            sprite->setScaleY(-sprite->getScaleY());
        }
        sprite->setPosition(getBlockPos(sprites_.size()));
        sprite->setVisible(true);
        fieldNode_->addChild(sprite);
        sprites_.push_back(sprite.get());
    }
}

// --- Places

Vec2 MGOverseersBookLock::stepOf(size_t block) const { return field_.getBlocks()[block].isVertical ? Vec2(0, -cellSize_.y) : Vec2(cellSize_.x, 0); }

// Blocks start at cell (1, 1), and half a step more gives the middle of a block two cells long.
// With cells of 40 by 40, a horizontal block at (3, 2) lies at the origin plus (80, -40) plus (20,
// 0).
Vec2 MGOverseersBookLock::getBlockPos(size_t block) const {
    const auto [x, y] = field_.getBlocks()[block].start;
    return cellOrigin_ + Vec2(cellSize_.x * static_cast<float>(x - 1), -cellSize_.y * static_cast<float>(y - 1)) + stepOf(block) / 2;
}

Vec2 MGOverseersBookLock::getWorldPos(size_t block, int cells) const {
    return fieldNode_ ? fieldNode_->convertToWorldSpace(getBlockPos(block) + stepOf(block) * static_cast<float>(cells)) : Vec2();
}

// Projects the offset onto the block's axis, so sideways movement of the finger counts for
// nothing. With a step of (40, 0), an offset of (60, 15) gives 2400 / 1600 = 1.5 cells.
float MGOverseersBookLock::cellsFromRest(size_t block, const Vec2& position) const {
    const Vec2 step = stepOf(block);
    return (position - getBlockPos(block)).dot(step) / step.dot(step);
}

// --- Sliding

bool MGOverseersBookLock::onTouchBegan(Touch& touch) {
    if (resetting_ || isMGComplete()) return false;
    for (size_t block = 0; block < sprites_.size(); ++block) {
        if (!sprites_[block]->getBoundingBox().contains(fieldNode_->convertToNodeSpace(touch.location))) continue;
        grip_ = Grip{block};
        return true;
    }
    return false;
}

void MGOverseersBookLock::onTouchMoved(Touch& touch) {
    if (!grip_) return;
    Node& sprite = *sprites_[grip_->block];
    const Vec2 point = fieldNode_->convertToNodeSpace(touch.location);
    // Taken at the first move and kept, so that the block doesn't jump to put its middle under the
    // finger.
    if (!grip_->grabOffset) grip_->grabOffset = point - sprite.getPosition();
    // Once set it stays set, even if the finger returns to its start. With cells 40 wide and a
    // sensitivity of 0.25, dragging begins beyond 10.
    grip_->isDragging |= point.distance(fieldNode_->convertToNodeSpace(touch.start)) > cellSize_.x * touchSensitivity_;
    if (!grip_->isDragging) return;
    sprite.stopActionByTag(snapTag);
    moveCurBlock(point - *grip_->grabOffset);
}

void MGOverseersBookLock::moveCurBlock(const Vec2& position) {
    const size_t block = grip_->block;
    // The range counts from the block's place in field_, which doesn't change during the drag, so
    // both limits and wanted share one zero.
    const auto [least, most] = field_.getRange(block);
    const float wanted = cellsFromRest(block, position), allowed = std::clamp(wanted, static_cast<float>(least), static_cast<float>(most));
    const Vec2 place = getBlockPos(block) + stepOf(block) * allowed;
    // The stop sounds once for each time the block is pushed against a limit. A grip begins at
    // rest, so pushing a block that can't move stays silent.
    if (allowed != wanted && !grip_->atRest) {
        playSound("MG_OVER_BOOK_FIXATE");
        grip_->atRest = true;
    } else if (place.distance(sprites_[block]->getPosition()) > 0.001f) {
        // The timer does nothing when it fires; while it runs, it holds back the next sliding
        // sound.
        if (!isTimerRunning("SLIDE_BREAK")) {
            playAnySound("MG_OVER_BOOK_SLIDE", 1, 5);
            onceAfter("SLIDE_BREAK", moveSoundBreak_, [] {});
        }
        grip_->atRest = false;
    }
    sprites_[block]->setPosition(place);
}

void MGOverseersBookLock::onTouchEnded() {
    // The grip is released before anything else, and a touch that never became a drag leaves
    // field_ and the count of moves alone.
    const std::optional<Grip> grip = std::exchange(grip_, std::nullopt);
    if (!grip || !grip->isDragging) return;
    // Rounds to the nearest cell, with halves going up: 1.5 gives 2 and -1.5 gives -1. The
    // position was clamped between whole limits, so the result stays within them.
    putBlockInNewPos(grip->block, static_cast<int>(std::floor(cellsFromRest(grip->block, sprites_[grip->block]->getPosition()) + 0.5f)), snapTime);
}

void MGOverseersBookLock::putBlockInNewPos(size_t block, int cells, float seconds) {
    // field_ must change first: from here on getBlockPos gives the new resting place, to which the
    // sprite then slides.
    field_.slide(block, cells);
    if (!isMGSkipping()) savedMoves.set(++movesCount_);
    saveMGState();
    if (Node& sprite = *sprites_[block]; sprite.getPosition().distance(getBlockPos(block)) > 0.05f) {
        sprite.stopActionByTag(snapTag);
        sprite.runAction(engine::sequence(engine::moveTo(seconds, getBlockPos(block)), engine::call([this] { playSound("MG_OVER_BOOK_FIXATE"); })))
            ->setTag(snapTag);
    }
    updateGameState();
}

void MGOverseersBookLock::updateGameState() {
    // opened_ is set only once the field is open, and the exchange then lets the finish run a
    // single time.
    if (!field_.isOpen() || std::exchange(opened_, true)) return;
    play("anim_lock", "action_1").locked();
    MGCompleteFinishCondition();
    playSound("MG_OVER_BOOK_WIN");
    enterChapterOnce(nextChapter);
    lockTouches();
    runAfter(1, leaving());
    reportCount(eMetricType::MG_OVERSEERS_BOOK_LEVEL_FINISH, movesCount_);
    reportCount(eMetricType::MG_OVERSEERS_BOOK_LEVEL_RESTART, resetsCount_);
}

// --- Resetting and skipping

void MGOverseersBookLock::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() != "cr_reset") return;
    disable("cr_reset");
    act("reset_btn", "press").then([this] { enable("cr_reset"); });
    playSound("MG_OVER_BOOK_RESTART");
    // Refuses new touches from the click until the curtain's second callback, since resetField
    // replaces the sprites in between.
    resetting_ = true;
    runSceneCurtain("BOOK_LOCK_RESET", [this] { resetField(); }, [this] { resetting_ = false; });
    savedResets.set(++resetsCount_);
    savedMoves.set(movesCount_ = 0);
}

void MGOverseersBookLock::resetField() {
    saveValue("FIELD", BValue::Null);
    // The grip holds an index into sprites_, which is about to be rebuilt. sprites_ must be empty
    // before initNodes, which numbers the blocks by its size.
    grip_.reset();
    for (Node* sprite : std::exchange(sprites_, {})) sprite->removeFromParent();
    field_ = BlockField(fieldWidth_, initialField_);
    initNodes();
}

void MGOverseersBookLock::onBtnMGSkipConfirmClicked() {
    MGSessionLogic::onBtnMGSkipConfirmClicked();
    if (isMGSetUp() && isMGComplete()) enterChapterOnce(nextChapter);
}

void MGOverseersBookLock::runMGSkipBehavior() {
    lockTouches();
    // The recorded steps are relative slides, so they are played from the initial field and not
    // from where the player left the blocks.
    runSceneCurtain("BOOL_LOCK_SKIP", [this] { resetField(); });
    runAfter(0.8f, [this] { runSkipInfo(0); });
}

void MGOverseersBookLock::runSkipInfo(size_t step) {
    if (opened_) return;
    // This test also catches an empty solution, before the division by its size below.
    if (step >= skipMoves_.size()) {
        engine::logError("[MGOverseersBookLock] the recorded solution doesn't open the lock");
        return leaveMG();
    }
    // A skip time of 6 with 12 steps gives 0.5 seconds each: the slide lasts 0.499 and the next
    // step starts after 0.501, so two slides don't overlap.
    const float seconds = skipTime_ / static_cast<float>(skipMoves_.size());
    for (size_t block = 0; block < sprites_.size(); ++block)
        if (field_.getBlocks()[block].label == skipMoves_[step].block) putBlockInNewPos(block, skipMoves_[step].cells, std::max(seconds - 0.001f, 0.0f));
    runAfter(seconds + 0.001f, [this, step] { runSkipInfo(step + 1); });
}

const SceneLogic<MGOverseersBookLock> overseersBookLock{"MG_OVERSEERS_BOOK_LOCK", {"DEFAULT"}};
