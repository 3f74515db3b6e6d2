/*
 * Runs the turns and rounds of four in a row, with processCurrentTurnState() as the hub. It has a
 * dropped piece judged, or else hands the move to the player or, after a pause, to Kat. Both kinds
 * of move meet in dropPiece(), and the landing leads back to the hub. Owners, counts and the turn
 * state are saved as they change, so loading rebuilds the board and re-enters the same hub.
 * Figures of a round must be reported before switchRound() or clearGameSave() resets them.
 */
#include "Classes/MiniGames/Arcade/MGFourInARow.h"

#include "Classes/Gui/Helper.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"
#include "engine/input/Events.h"

using sessions::profile;
using std::to_string;

namespace {

constexpr float thinkingTime = 0.5f, skipTokenInterval = 0.4f;

// Cell 5 of row 3 is saved as "3_5". Loading and saving share this form, so changing it would lose
// boards already stored.
std::string keyOf(FourBoard::sCellPosition at) { return to_string(at.row) + "_" + to_string(at.cell); }

} // namespace

// --- Building

void MGFourInARow::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initMGWithConfig();
    // Needs the settings read before it, as the highlight takes its opacity from them.
    initPlayers();
    // The speeds are divisors for the flight times, so neither may be zero. Leaving here means the
    // drag catcher isn't enabled and no turn begins.
    if (!initField() || !dragPieceNode_ || victoriesToWin_ < 1 || bezierSpeed_ <= 0 || pieceFallSpeed_ <= 0)
        return engine::logError("[MGFourInARow] %s lacks its board, its pieces or its settings", sceneID.c_str());

    Node* field = nodeOf("field");
    const auto isOnBoard = [field](const Touch& touch) { return field->getBoundingBox().contains(field->getParent()->convertToNodeSpace(touch.location)); };
    listenToTouches(field, {.began = [this, isOnBoard](Touch& touch) { return isHintDue() && isOnBoard(touch); },
                            .ended = [this](Touch&) { showIdleBBT("BB_27_01"); },
                            .swallows = false});
    enable("cr_tile_drag");
    // Must come before the first turn: a piece that was falling when the game closed is judged on
    // the loaded board.
    loadMGState();
    updateRoundsCounter();
    processCurrentTurnState();
}

void MGFourInARow::initMGWithConfig() {
    const auto number = [this](const char* key) { return static_cast<float>(setting("mg_params")[key].value().getDouble()); };
    // Speeds are given in screen heights: 1.5 on a screen 1080 high makes 1620 a second.
    bezierSpeed_ = number("bezier_speed") * sessions::screenSize().height;
    bezierMinDuration_ = number("bezier_min_duration");
    bezierMaxDuration_ = number("bezier_max_duration");
    pieceFallSpeed_ = number("piece_fall_speed") * sessions::screenSize().height;
    // Kept within a byte, to which it is converted when the highlight gets its opacity.
    lightNodeOpacity_ = std::clamp(number("light_node_opacity"), 0.0f, 255.0f);
    // There is one kind of template, whatever its name.
    if (!setting("templates").is<BValue::Map>()) return;
    for (const auto& [name, value] : setting("templates").value().getValueMap()) {
        Setting(value)["victories_count"].into(victoriesToWin_);
        const auto first = Setting(value)["first_player"].valueOr(std::string());
        // Any other text leaves the first player as it was.
        if (first == "RADOZ" || first == "AI") firstPlayer_ = first == "AI" ? AI : RADOZ;
    }
}

bool MGFourInARow::initField() {
    // The size is found by trying nodes until one is missing, with the cells counted along row 0
    // alone.
    int rows = 0, cells = 0;
    while (cellNode({rows, 0})) ++rows;
    while (cellNode({0, cells})) ++cells;
    board_ = FourBoard(rows, cells);
    // One place for each cell, reached by board_.indexOf(). The board must have its size first,
    // since allCells() reads it.
    pieces_.resize(allCells().size());
    // Having counted just one row of cells, this makes sure that no other row has a gap.
    return rows >= 4 && std::ranges::all_of(allCells(), [this](sCellPosition cell) { return cellNode(cell) != nullptr; });
}

void MGFourInARow::initPlayers() {
    const bool playsBlue = after("BLUE_GAME@CHOICE");
    radoz_.colour = playsBlue ? "blue" : "red";
    kat_.colour = playsBlue ? "red" : "blue";
    for (const sPlayerInfo* player : {&radoz_, &kat_})
        if (Node* stack = shown(player->name + "_" + player->colour))
            for (const auto& piece : stack->getChildren()) {
                Helper::cloneActions(nodeOf("action_sample"), piece.get());
                // The opacity is noted while no piece has faded, so that updatePlayerStack() can
                // restore it.
                stackOpacities_[piece.get()] = piece->getOpacity();
            }
    highlightNode_ = createPiece("prefab_" + radoz_.colour);
    dragPieceNode_ = createPiece("prefab_" + radoz_.colour);
    hide(highlightNode_, dragPieceNode_);
    if (highlightNode_) highlightNode_->setOpacity(static_cast<uint8_t>(lightNodeOpacity_));
}

void MGFourInARow::loadMGState() {
    for (const sCellPosition cell : allCells()) {
        const int owner = profile().getSessionInt(keyOf(cell), NONE);
        // A stored number that stands for neither side counts as an empty cell.
        if (owner != RADOZ && owner != AI) continue;
        board_.setOwner(cell, static_cast<ePlayerType>(owner));
        Node* piece = pieces_[board_.indexOf(cell)] = build("prefab_" + infoOf(board_.ownerOf(cell)).colour, cellNode(cell));
        if (piece) piece->setPosition(sessions::middleOf(cellNode(cell)->getContentSize()));
        show(piece);
    }
    for (const ePlayerType side : {RADOZ, AI}) {
        // The limit keeps a saved count from asking for more tokens than a match can bring.
        for (int slot = 1; slot <= std::min(infoOf(side).victoriesCount.get(), victoriesToWin_); ++slot) addWinTokenToPlayer(side, slot, false);
        updatePlayerStack(side);
    }
}

std::vector<FourBoard::sCellPosition> MGFourInARow::allCells() const {
    std::vector<sCellPosition> cells;
    for (int row = 0; row < board_.rows(); ++row)
        for (int cell = 0; cell < board_.cellsInRow(); ++cell) cells.push_back({row, cell});
    return cells;
}

// --- Turns

void MGFourInARow::processCurrentTurnState() {
    if (isMGComplete()) return;
    // A landed piece is judged before anyone moves. The check changes the state and then calls
    // this method again for the next turn.
    if (turnState == TURN_PIECE_DROP) return recheckCurrentWinConditions();
    updateRoundsCounter();
    playersTurn_ = activePlayer() == RADOZ;
    if (playersTurn_) {
        unlockTouches();
        if (isHintDue()) showIdleBBT("BB_27_01");
    } else {
        lockTouches();
        // If the game closes during the pause, the active side is still Kat after loading, and she
        // thinks again.
        turnState.set(TURN_AI_MOVE);
        runAfter(thinkingTime, [this] { playAITurn(); });
    }
}

// Kat lets up while she leads. A level is easy unless it is called hard, and the last of a kind counts.
void MGFourInARow::playAITurn() {
    if (isMGComplete()) return;
    std::optional<sCellPosition> cell = board_.getCellForAIFirstTurn();
    if (kat_.turnsCount > 0) {
        // An equal score counts as hard: 1 to 1 is hard, while 2 to 1 for Kat is easy.
        const bool isHard = kat_.victoriesCount <= radoz_.victoriesCount;
        std::string difficulty;
        float randomProbability = 0;
        if (const Setting levels = setting("difficulty_levels"); levels.is<BValue::Map>())
            for (const auto& [name, level] : levels.value().getValueMap()) {
                if ((name == "HARD") != isHard || !Setting(level).is<BValue::Map>()) continue;
                difficulty = name;
                Setting(level)["random_pattern_probability"].numberInto(randomProbability);
            }
        setLabel("lbl_difficulty", difficulty);
        // From her second turn on this replaces the opening cell. Without a matching level the
        // probability stays 0.
        cell = board_.getCellForAIPieceDrop(randomProbability);
    }
    // With no cell to play, the check for a win or a draw takes over the turn.
    if (!cell) return recheckCurrentWinConditions();
    dropPiece(*cell);
    playSound("MG_FOURINROW_CHIP_UP_KAT");
}

void MGFourInARow::selectRow(int row) {
    if (currentRound % 2 == 0) hintOff.set();
    // Counts the player's pieces alone, as Kat's moves don't pass through here.
    piecesDropped.set(piecesDropped + 1);
    // The row must have an empty cell; getClosestFreeRow() offers no other.
    dropPiece(*board_.getLowestEmptyCell(row));
}

void MGFourInARow::dropPiece(sCellPosition cell) {
    const ePlayerType side = activePlayer();
    // The owner and the state are saved before the flight. If the game closes in mid-air, loading
    // shows the piece in its cell and judges it.
    setCellOwner(cell, side);
    turnState.set(TURN_PIECE_DROP);
    playersTurn_ = false;
    lockTouches();
    hide(dragPieceNode_, highlightNode_);
    // Without a piece there is no landing to continue the game, so the turn is carried on
    // directly.
    if (Node* piece = pieces_[board_.indexOf(cell)] = createPiece("prefab_" + infoOf(side).colour)) runPieceDropAnim(*piece, cell, side);
    else processCurrentTurnState();
}

void MGFourInARow::setCellOwner(sCellPosition cell, ePlayerType side) {
    board_.setOwner(cell, side);
    profile().setSessionInt(keyOf(cell), side);
}

void MGFourInARow::recheckCurrentWinConditions() {
    const ePlayerType side = activePlayer();
    // A win is looked for before a draw, so a last piece that fills the board and completes a line
    // still wins.
    if (const auto line = board_.getBestCombination(side); line.isWinning()) return winRound(side, line);
    if (board_.checkForDraw()) {
        // Reported first, because switchRound() raises the round number and clears the count of
        // pieces.
        reportRound(eMetricType::MG_FOUR_IN_A_ROW_ROUND_DRAW);
        switchRound();
        runPiecesHideAnim();
    } else {
        // The turn counts only now that the piece has landed; until then the stack's top is still
        // the piece that was taken.
        infoOf(side).turnsCount.set(infoOf(side).turnsCount + 1);
        activePlayer().set(FourBoard::opponentOf(side));
        turnState.set(TURN_WAIT);
    }
    processCurrentTurnState();
}

// --- Rounds

void MGFourInARow::winRound(ePlayerType side, const FourBoard::sCombinationInfo& line) {
    const int victories = infoOf(side).victoriesCount + 1;
    infoOf(side).victoriesCount.set(victories);
    lockTouches();
    // The winning pieces are animated while pieces_ still holds them; switchRound() empties it.
    for (int i = 0; i < line.size; ++i) act(pieces_[board_.indexOf(line.first.along(line.axis, i))], side == RADOZ ? "win" : "losing");
    const float flight = addWinTokenToPlayer(side, victories, true);
    reportRound(side == RADOZ ? eMetricType::MG_FOUR_IN_A_ROW_ROUND_WIN : eMetricType::MG_FOUR_IN_A_ROW_ROUND_LOSE);
    if (victories < victoriesToWin_) {
        // The next round is saved at once, though the old pieces stay in view until the token has
        // landed. Touches remain locked until then.
        switchRound();
        return runAfter(flight, [this] {
            runPiecesHideAnim();
            processCurrentTurnState();
        });
    }
    MGCompleteFinishCondition();
    if (side == RADOZ) {
        report("MG_FOUR_IN_A_ROW_WIN");
        achieve("ACH_BOARD_GAME_FAN");
    }
    clearGameSave();
    runAfter(flight, leaving());
}

// The sides take turns to open.
void MGFourInARow::switchRound() {
    for (const sCellPosition cell : allCells()) setCellOwner(cell, NONE);
    // The nodes are moved to a waiting list and stay on screen until runPiecesHideAnim() takes
    // them away.
    for (Node*& piece : pieces_)
        if (piece) piecesToHide_.push_back(std::exchange(piece, nullptr));
    piecesDropped.set(0);
    turnState.set(TURN_WAIT);
    currentRound.set(currentRound + 1);
    // Uses the number just raised: if Kat opens round 1, the player opens round 2 and Kat round 3.
    activePlayer().set(currentRound % 2 == 1 ? firstPlayer_ : FourBoard::opponentOf(firstPlayer_));
    for (const ePlayerType side : {RADOZ, AI}) {
        // Reset before the stack is redrawn, as the redrawing reads this count.
        infoOf(side).turnsCount.set(0);
        updatePlayerStack(side);
    }
}

// The story may offer another match.
void MGFourInARow::clearGameSave() {
    // Clears what is stored but leaves the nodes alone, so the final board stays in view while the
    // scene closes.
    for (const sCellPosition cell : allCells()) setCellOwner(cell, NONE);
    for (const Saved<int>& count : {radoz_.victoriesCount, radoz_.turnsCount, kat_.victoriesCount, kat_.turnsCount, piecesDropped}) count.set(0);
    currentRound.set(1);
    activePlayer().set(firstPlayer_);
    turnState.set(TURN_WAIT);
}

void MGFourInARow::updateRoundsCounter() const {
    // Draws don't move the counter, as it goes by won rounds. With 3 victories needed and a score
    // of 2 to 1 it shows "4/5", since five decided rounds always settle a match.
    setLabel("lbl_rounds_counter", to_string(radoz_.victoriesCount + kat_.victoriesCount + 1) + "/" + to_string(2 * victoriesToWin_ - 1));
}

void MGFourInARow::reportRound(eMetricType type) const { reportMetric(type, {{"number", to_string(currentRound.get())}, {"count", piecesDropped.get()}}); }

void MGFourInARow::runMGSkipBehavior() {
    lockTouches();
    report("MG_FOUR_IN_A_ROW_WIN");
    // Read before clearGameSave() sets the count to zero. With 1 of 3 victories, token 2 flies at
    // once and token 3 after 0.4 seconds.
    const int first = radoz_.victoriesCount + 1;
    const float flight = first <= victoriesToWin_ ? addWinTokenToPlayer(RADOZ, first, true) : 0;
    float start = skipTokenInterval;
    for (int slot = first + 1; slot <= victoriesToWin_; ++slot, start += skipTokenInterval)
        runAfter(start, [this, slot] { addWinTokenToPlayer(RADOZ, slot, true); });
    clearGameSave();
    // By now start lies one interval past the last token, 0.8 seconds in that example, and the
    // flight time is added so that the last one can land.
    runAfter(flight + start, leaving());
}

const SceneLogic<MGFourInARow> fourInARow{"MG_FOUR_IN_A_ROW", {"DEFAULT"}};
