#include "Classes/MiniGames/Arrangement/MGMusicalVault.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVDragItemExt.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/input/Events.h"

#include <algorithm>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::Vec2;
using squares::Square;

namespace {

const SceneLogic<MGMusicalVault> musicalVault{"MG_MUSICAL_VAULT", {"DEFAULT", "SMALL"}};

constexpr Saved<MGMusicalVault::Stage> savedStage{"GAME_STATE"};
constexpr Flag firstNotePlaced{"NOTE_FIRST_POS_INITED"};
constexpr Saved<int> noteMoves{"LEVEL_ONE_FINISH"};
constexpr int gridRows = 11; // however many of them take a note
constexpr int restingLayer = 3, draggedLayer = 100;
constexpr std::pair<int, const char*> tones[] = {
    {1, "MG_MUSIC_VAULT_D"}, {3, "MG_MUSIC_VAULT_F"}, {4, "MG_MUSIC_VAULT_G"}, {5, "MG_MUSIC_VAULT_A"}, {8, "MG_MUSIC_VAULT_D_OCT"}};

// The column of a frame's note, and the row of a column's.
std::string frameKey(int frame) { return "FRAME_" + std::to_string(frame); }
std::string columnKey(int column) { return "STAVE_PART_" + std::to_string(column); }

} // namespace

// --- Both stages

void MGMusicalVault::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    if (const auto* offset = nodeOf<QVDragItemExt>("offset")) dragOffset_ = offset->getOffsets();
    const auto onScreen = [this](const Touch& touch) { return monitor_->convertToNodeSpace(touch.location); };
    listenToTouches(getContainer()->getContainerNode(), {.began = [=, this](Touch& touch) { return monitor_ && onTouchBegan(onScreen(touch)); },
                                                         .moved = [=, this](Touch& touch) { onTouchMoved(onScreen(touch)); },
                                                         .ended = [=, this](Touch& touch) { onTouchEnded(onScreen(touch)); }});
    stage_ = savedStage;
    if (stage_ == Stage::Tiles) {
        reportOnce("MG_MUSIC_LOCK1@END"); // the game may have stopped while the melody was played
        createSecondStage();
        return loadSecondStageData();
    }
    muteNextPlacement_ = stage_ == Stage::Unopened;
    createFirstStage();
    loadFirstStageData();
}

void MGMusicalVault::setStage(Stage stage) { savedStage.set(stage_ = stage); }

void MGMusicalVault::setMelodyHelpShown(bool shown) {
    for (const char* catcher : {"cr_note_stave_bbt", "cr_arm_bbt"}) setEnabled(catcher, shown);
    setShown("hand", shown);
    stop("hand", "show");
    if (shown) act("hand", "show");
}

bool MGMusicalVault::onTouchBegan(const Vec2& point) {
    // A note that another touch has left in the air would be lost for good.
    if (draggedNote_) dropNote();
    if (isBusy() || isMGComplete()) return false;
    if (stage_ == Stage::Tiles) return proccessLookingPuzzleCellOnPlayfield(point);
    noteTouched_ = proccessLookingForNoteInFrames(point) || proccessLookingForNoteInStave(point);
    if (noteTouched_) playSound("MG_MUSIC_VAULT_NOTE_UP");
    return noteTouched_;
}

void MGMusicalVault::onTouchMoved(const Vec2& point) { draggedNote_ ? dragNote(point) : proccessPuzzleMove(point); }

void MGMusicalVault::onTouchEnded(const Vec2& point) {
    if (draggedNote_) return dropNote();
    proccessPuzzleMove(point);
    releaseTile();
}

void MGMusicalVault::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() == "cr_note_stave_bbt" && !noteTouched_) showIdleBBT("BB_30_MG_1");
}

void MGMusicalVault::runMGSkipBehavior() {
    lockMainGui();
    lockTouches();
    if (stage_ == Stage::Tiles) return skipSecondStage();
    noteSkipLogic();
    finishMelody(real("note_skip_move_duration"));
}

// --- Building the melody's screen

void MGMusicalVault::createFirstStage() {
    setMelodyHelpShown(true);
    monitor_ = nodeOf("monitor/monitor_1");
    show(monitor_);
    hide("monitor/monitor_2");
    staveNode_ = getChildByPath(monitor_, "cr_note_stave");
    staveRows_ = param("stave_rows").valueOr(0);
    setStage(Stage::Melody);

    const auto melody = param("final_notes_row").valueOr(std::vector<int>());
    if (!staveNode_ || melody.empty() || std::ssize(melody) != param("stave_cols").valueOr(0)) return engine::logError("[MGMusicalVault] the melody doesn't fit its stave");
    for (int index = 0; index < std::ssize(melody); ++index) {
        const auto part = [&](Name stem) { return monitor_->getChildByName(stem + std::to_string(index)); };
        Node *note = part("note_"), *frame = part("frame_");
        lendTracks("NOTE_FOR_ACTIONS", note);
        lendTracks("LETTER_FOR_ACTIONS", part("letter_"));
        resetStavePartColor(staveParts_.emplace_back(sStavePart{melody[static_cast<size_t>(index)], part("letter_"), part("stave_")}));
        if (!note || !frame) continue;
        frames_.push_back({index, note, frame, note->getCustomID() == "ROTATED"});
        note->setPosition(frame->getPosition());
    }
    if (once(firstNotePlaced)) placeFirstNote();
}

// As an example.
void MGMusicalVault::placeFirstNote() {
    const Node* note = getChildByPath(monitor_, param("first_note_on_stave_name").valueOr(std::string()));
    if (!note || !proccessLookingForNoteInFrames(note->getPosition())) return;
    if (!placeNoteInStave({param("first_note_on_stave_row").valueOr(0), param("first_note_on_stave_col").valueOr(0)})) returnNoteToFrame();
}

void MGMusicalVault::loadFirstStageData() {
    for (sNoteFrame& note : frames_) {
        const int column = profile().getSessionInt(frameKey(note.index), -1);
        const Square cell{profile().getSessionInt(columnKey(column), -1), column};
        if (note.holdsNote && cell.isWithin(staveRows_, static_cast<int>(staveParts_.size())) && !columnOf(cell).note) putNote(note, cell);
    }
}

Vec2 MGMusicalVault::getStavePosition(Square cell) const {
    const engine::Rect stave = staveNode_->getBoundingBox();
    return stave.origin + Vec2((static_cast<float>(cell.col) + 0.5f) * stave.size.width / static_cast<float>(staveParts_.size()),
                               (static_cast<float>(cell.row) + 0.5f) * stave.size.height / gridRows);
}

std::optional<Square> MGMusicalVault::getStaveLocation(const Vec2& point) const {
    const engine::Rect stave = staveNode_ ? staveNode_->getBoundingBox() : engine::Rect();
    const Vec2 inside = point - stave.origin;
    if (inside.x < 0 || inside.y < 0 || inside.x >= stave.size.width || inside.y >= stave.size.height) return std::nullopt;
    const Square cell{static_cast<int>(inside.y / stave.size.height * gridRows), static_cast<int>(inside.x / stave.size.width * static_cast<float>(staveParts_.size()))};
    return cell.col < std::ssize(staveParts_) ? std::optional(cell) : std::nullopt;
}

// --- Moving a note

bool MGMusicalVault::proccessLookingForNoteInFrames(const Vec2& point) {
    const auto found = std::ranges::find_if(frames_, [&](const sNoteFrame& note) { return note.holdsNote && note.frame->getBoundingBox().contains(point); });
    if (found != frames_.end()) pickUp(*found, Source::Frame, point);
    return found != frames_.end();
}

// A wrong note is taken by a touch anywhere in its column; a right one stays for good.
bool MGMusicalVault::proccessLookingForNoteInStave(const Vec2& point) {
    auto column = staveParts_.end();
    if (const auto cell = getStaveLocation(point); cell && columnOf(*cell).note && !columnOf(*cell).isCorrect) column = staveParts_.begin() + cell->col;
    else column = std::ranges::find_if(staveParts_, [&](const sStavePart& part) { return part.note && part.note->note->getBoundingBox().contains(point); });
    if (column == staveParts_.end() || column->isCorrect) return false;

    pickUp(*std::exchange(column->note, nullptr), Source::Stave, point);
    resetStavePartColor(*column);
    profile().setSessionInt(frameKey(draggedNote_->index), -1);
    profile().setSessionInt(columnKey(static_cast<int>(column - staveParts_.begin())), 0);
    return true;
}

void MGMusicalVault::pickUp(sNoteFrame& note, Source source, const Vec2& point) {
    draggedNote_ = &note;
    dragSource_ = source;
    note.holdsNote = false;
    note.note->setLocalZ(draggedLayer);
    note.note->setPosition(point + dragOffset_);
}

void MGMusicalVault::dragNote(const Vec2& point) {
    draggedNote_->note->setPosition(point + dragOffset_);
    Node* preview = monitor_->getChildByName("pref_str");
    const auto cell = getStaveLocation(point + dragOffset_);
    setShown(preview, cell && !columnOf(*cell).note);
    if (preview && cell) preview->setPosition(getStavePosition(*cell));
}

void MGMusicalVault::dropNote() {
    hide(monitor_->getChildByName("pref_str"));
    const auto cell = getStaveLocation(draggedNote_->note->getPosition());
    if (!cell || !placeNoteInStave(*cell)) return returnNoteToFrame();
    if (!std::ranges::all_of(staveParts_, &sStavePart::isCorrect)) return;

    lockMainGui();
    lockTouches();
    tilesDue.set();
    setStage(Stage::Tiles);
    finishMelody(0);
}

bool MGMusicalVault::placeNoteInStave(Square cell) {
    if (!cell.isWithin(staveRows_, static_cast<int>(staveParts_.size())) || columnOf(cell).note) return false;
    sNoteFrame& note = *std::exchange(draggedNote_, nullptr);
    putNote(note, cell);
    playSoundWhenNotePlacedInStave(columnOf(cell));
    if (dragSource_ == Source::Frame) noteMoves.set(noteMoves + 1);
    profile().setSessionInt(frameKey(note.index), cell.col);
    profile().setSessionInt(columnKey(cell.col), cell.row);
    return true;
}

void MGMusicalVault::putNote(sNoteFrame& note, Square cell) {
    sStavePart& column = columnOf(cell);
    note.holdsNote = false;
    note.note->setPosition(getStavePosition(cell));
    note.note->setLocalZ(restingLayer);
    column.note = &note;
    column.isCorrect = cell.row + 1 == column.targetRow && column.takes(note);
    column.isCorrect ? showCorrect(column) : showMistake(column, cell.row);
}

void MGMusicalVault::returnNoteToFrame() {
    sNoteFrame& note = *std::exchange(draggedNote_, nullptr);
    note.holdsNote = true;
    if (dragSource_ == Source::Stave) noteMoves.set(noteMoves + 1);

    const float seconds = real("note_return_speed", 0.3f) * note.note->getPosition().distance(note.frame->getPosition()) / screenSize().height;
    note.note->runAction(engine::moveTo(seconds, note.frame->getPosition()));
    onceAfter("BUSY", seconds, [this, &note] {
        playSound("MG_MUSIC_VAULT_NOTE_BACK");
        note.note->setLocalZ(restingLayer);
    });
}

// --- Right and wrong

void MGMusicalVault::showCorrect(const sStavePart& column) {
    act(column.letter, "green");
    act(column.note->note, "green");
}

void MGMusicalVault::showMistake(const sStavePart& column, int row) {
    if (!std::exchange(forgiveNextMistake_, false)) mistakeMade.set();
    act(column.letter, "red");
    // One indicator for a note on a line, one for a note between two.
    Node* indicator = getChildByPath(column.stave, row % 2 == 1 ? "pref_note" : "pref_note_2");
    if (indicator) indicator->setPositionY(convertPoint(column.note->note->getPosition(), *monitor_, *column.stave).y);
    show(indicator);
}

void MGMusicalVault::resetStavePartColor(const sStavePart& column) {
    act(column.letter, "blue");
    if (column.stave)
        for (const auto& indicator : column.stave->getChildren()) indicator->setVisible(false);
}

void MGMusicalVault::playSoundWhenNotePlacedInStave(const sStavePart& column) {
    if (std::exchange(muteNextPlacement_, false)) return;
    if (!column.isCorrect) return playSound("MG_MUSICAL_VAULT_WRONG");
    for (const auto& [row, tone] : tones)
        if (row == column.targetRow) playSound(tone);
}

// --- The end of the melody

// Notes of the right kind stay in their columns; the other columns take what is left.
void MGMusicalVault::noteSkipLogic() {
    playSound("MG_MUSIC_VAULT_NOTE_UP");
    for (sStavePart& column : staveParts_)
        if (column.note && !column.takes(*column.note)) std::exchange(column.note, nullptr)->holdsNote = true;

    for (int index = 0; sStavePart& column : staveParts_) {
        const Square cell{column.targetRow - 1, index++};
        for (sNoteFrame& spare : frames_)
            if (!column.note && spare.holdsNote && column.takes(spare)) (column.note = &spare)->holdsNote = false;
        if (!column.note || std::exchange(column.isCorrect, true)) continue;
        resetStavePartColor(column);
        column.note->note->stopAllActions();
        column.note->note->runAction(
            engine::sequence(engine::moveTo(real("note_skip_move_duration"), getStavePosition(cell)), engine::call([this, &column] { showCorrect(column); })));
    }
}

void MGMusicalVault::finishMelody(float delay) {
    runAfter(delay + real("delay_before_note_final_seq"), [this] { noteFinalSequence(0); });
    reportCount(eMetricType::MG_MUSICLOCK_LEVEL_ONE_FINISH, noteMoves - 1); // without the example
}

void MGMusicalVault::noteFinalSequence(size_t column) {
    if (column == staveParts_.size() || !staveParts_[column].note) return runAfter(real("delay_after_note_final_seq"), [this] { actionsBeforeMonitorSwitching(); });
    playSoundWhenNotePlacedInStave(staveParts_[column]);
    const float seconds = real("note_scale_duration");
    staveParts_[column].note->note->runAction(engine::sequence(engine::scaleTo(seconds, real("note_scale_up_size")), engine::delay(real("delay_between_scale")),
                                                               engine::scaleTo(seconds, real("note_scale_down_size")),
                                                               engine::call([this, column] { noteFinalSequence(column + 1); })));
}

void MGMusicalVault::actionsBeforeMonitorSwitching() {
    act("hand", "hide");
    const float scale = real("monitor_scale_up_size"), seconds = real("monitor_scale_up_duration");
    const auto zoom = [&](Node& node, float rise) {
        node.runAction(engine::eased(engine::Ease::SineOut, engine::spawn(engine::scaleTo(seconds, scale), engine::moveBy(seconds, {0, rise}))));
    };
    if (Node* monitor = nodeOf("monitor")) zoom(*monitor, 0);
    if (Node *above = nodeOf("back_up"), *below = nodeOf("back_bottom"), *background = nodeOf("background"); above && below && background) {
        const float growth = background->getBoundingBox().size.height * (scale - 1) / 2;
        zoom(*above, growth);
        zoom(*below, -growth);
        zoom(*background, 0);
    }
    runAfter(seconds, [this] { switchToSecondStage(); });
}

void MGMusicalVault::switchToSecondStage() {
    tilesDue.set(false);
    report("MG_MUSIC_LOCK1@END");
    act("monitor/monitor_2", "show");
    createSecondStage();
    if (isMGSkipping()) return runAfter(real("delay_before_puzzle_skip_sequence_if_note_skipped"), [this] { movePuzzleToSkipPosition(0); });
    unlockMainGui();
    unlockTouches();
}
