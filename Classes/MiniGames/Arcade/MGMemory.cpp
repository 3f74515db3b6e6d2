#include "Classes/MiniGames/Arcade/MGMemory.h"

#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/input/Events.h"
#include "engine/render/Sprite.h"

using engine::Sprite;
using engine::Vec2;
using sessions::profile;
using std::to_string;

// --- Dealing

int MGMemory::columnsFor(int pairs, int mostInRow) {
    for (int columns = std::min(pairs, mostInRow); columns > 0 && pairs > 1; --columns)
        if (2 * pairs % columns == 0) return columns;
    return 0;
}

std::vector<int> MGMemory::deal(int pairs, int columns) {
    const auto width = static_cast<size_t>(columns);
    std::vector<int> pictures;
    for (int i = 0; i < 2 * pairs; ++i) pictures.push_back(i / 2);
    const auto hasNeighbours = [&] {
        for (size_t i = 0; i < pictures.size(); ++i)
            if ((i % width > 0 && pictures[i] == pictures[i - 1]) || (i >= width && pictures[i] == pictures[i - width])) return true;
        return false;
    };
    // About one shuffle in five will do, whatever the size.
    do std::ranges::shuffle(pictures, engine::randomEngine());
    while (hasNeighbours());
    return pictures;
}

// Not where the settings have changed since it was saved.
bool MGMemory::canBeWon() const {
    const auto isPaired = [this](const sCell& cell) { return cell.picture == removed || std::ranges::count(cells_, cell.picture, &sCell::picture) == 2; };
    return pairsLeft() > 0 && std::ranges::all_of(cells_, isPaired);
}

void MGMemory::initNewMG() {
    gameInited.set(false);
    const std::vector<int> pictures = deal(pairsAmount_, columns_);
    for (size_t i = 0; i < cells_.size(); ++i) profile().setSessionInt(keyOf(cells_[i]), cells_[i].picture = pictures[i]);
}

std::string MGMemory::keyOf(const sCell& cell) const {
    const auto index = &cell - cells_.data();
    return "CELL" + to_string(index / columns_) + to_string(index % columns_);
}

int MGMemory::pairsLeft() const { return pairsAmount_ - static_cast<int>(std::ranges::count(cells_, removed, &sCell::picture)) / 2; }

// --- Opening

void MGMemory::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    param("pairs_amount").into(pairsAmount_);
    param("moves_max").into(movesMax_);
    columns_ = columnsFor(pairsAmount_, param("rows_max").valueOr(0));
    if (columns_ == 0 || movesMax_ < pairsAmount_ || !nodeOf("tile")) return engine::logError("[MGMemory] %s can't be dealt or won", sceneID.c_str());

    Node& table = *getContainer()->getContainerNode();
    lockMainGui();
    lockTouches();
    initCounters(table); // below the tiles
    fillPlayfield(table);
    if (gameInited)
        for (sCell& cell : cells_) cell.picture = profile().getSessionInt(keyOf(cell), removed);
    if (!gameInited || !canBeWon()) initNewMG();
    showFaces();
    listenToTouches(&table, {.began = [this](Touch&) { return isAwaitingTap(); }, .ended = [this](Touch& touch) { onTouchEnded(touch); }});
}

void MGMemory::fillPlayfield(Node& table) {
    const float size = nodeOf("tile")->getContentSize().width;
    const auto pitchBy = [&](const char* ratio) { return size + std::trunc(size * param(ratio).valueOr(0.0f)); };
    const Vec2 pitch(pitchBy("indent_X_ratio"), pitchBy("indent_Y_ratio")), middle = getNodePos("area");
    const int rows = 2 * pairsAmount_ / columns_;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns_; ++column) {
            Node* tile = cells_.emplace_back(sCell{build("tile", &table)}).tile;
            if (!tile) continue;
            tile->setPosition(middle + Vec2(pitch.x * static_cast<float>(2 * column + 1 - columns_), pitch.y * static_cast<float>(2 * row + 1 - rows)) / 2);
            tile->setVisible(true);
            tile->setOpacity(0);
        }
    }
}

void MGMemory::showFaces() {
    for (const sCell& cell : cells_) {
        auto* icon = dynamic_cast<Sprite*>(getChildByPath(cell.tile, "icon"));
        if (!icon) continue;
        icon->setOpacity(0);
        if (const auto* face = nodeOf<Sprite>("icons/" + to_string(cell.picture))) icon->setSpriteFrame(face->getSpriteFrame());
    }
}

void MGMemory::initCounters(Node& table) {
    for (size_t place = 0; place < digits_.size(); ++place)
        for (size_t digit = 0; digit < 10; ++digit)
            if (Node* node = digits_[place][digit] = build("digits/count_" + to_string(digit), &table))
                node->setPosition(getNodePos(place == 0 ? "left_counter" : "right_counter"));
    setCounter(std::nullopt);
    hide("attempts_label");
}

void MGMemory::setCounter(std::optional<int> value) {
    for (int digit = 0; digit < 10; ++digit) {
        setShown(digits_[0][static_cast<size_t>(digit)], value && *value / 10 % 10 == digit);
        setShown(digits_[1][static_cast<size_t>(digit)], value && *value % 10 == digit);
    }
}

// A tile may be tapped again while it still turns back.
Playing MGMemory::turn(sCell& cell, Name track) {
    if (cell.tile) cell.tile->stopAllActions();
    return act(cell.tile, track);
}

// Those that are still in the game. Answers how long it takes.
float MGMemory::turnAll(Name track, bool butOpened) {
    float seconds = 0;
    for (sCell& cell : cells_)
        if (cell.picture != removed && !(butOpened && cell.opened)) seconds = turn(cell, track).seconds();
    return seconds;
}

// --- The show

void MGMemory::onAnimateSceneAppearanceEnded() {
    MGSessionLogic::onAnimateSceneAppearanceEnded();
    if (!cells_.empty()) runAfter(param("game_delay").valueOr(1.0f), [this] { appear(); });
}

void MGMemory::appear() {
    playSound("MG_MEMORY_APPEAR");
    runAfter(turnAll("fade_in"), [this] {
        if (gameInited) startPlay();
        else say("BB_26_MG_1", [this] { showAll(); });
    });
}

void MGMemory::showAll() {
    playSound("MG_MEMORY_START");
    runAfter(turnAll("open"), [this] { countDown(param("count_down_start").valueOr(3)); });
}

void MGMemory::countDown(int number) {
    if (number >= 0) {
        setCounter(number);
        return runAfter(param("countdown_delay").valueOr(1.0f), [this, number] { countDown(number - 1); });
    }
    gameInited.set();
    movesLeft.set(movesMax_);
    runAfter(turnAll("close"), [this] { startPlay(); });
}

void MGMemory::startPlay() {
    show("attempts_label");
    setCounter(movesLeft.get());
    unlockMainGui();
    unlockTouches();
    playing_ = true;
}

// --- Moves

void MGMemory::onTouchEnded(Touch& touch) {
    const Node& table = *getContainer()->getContainerNode();
    const Vec2 pressed = table.convertToNodeSpace(touch.start), lifted = table.convertToNodeSpace(touch.location);
    const auto cell = std::ranges::find_if(cells_, [&](const sCell& each) {
        if (each.opened || each.picture == removed || !each.tile) return false;
        const engine::Rect area = each.tile->getBoundingBox();
        return area.contains(pressed) && area.contains(lifted);
    });
    if (cell == cells_.end() || !isAwaitingTap()) return;
    cell->opened = true;
    playAnySound("MG_MEMORY_FLIP", 1, 4);
    Playing opening = turn(*cell, "open");
    if (!firstOpened_) {
        firstOpened_ = &*cell;
        return;
    }
    secondOpened_ = &*cell;
    if (pairsLeft() == 1) {
        MGCompleteFinishCondition();
        if (!isMGSkipping() && !gameReseted) achieve("ACH_SMRTR_THAN_MONKEY", movesMax_ - movesLeft + 1);
    } else if (movesLeft <= 1) {
        lockMainGui();
        lockTouches();
    }
    opening.then([this] { checkTiles(); });
}

void MGMemory::checkTiles() {
    movesLeft.set(movesLeft - 1);
    movesCount.set(movesCount + 1);
    setCounter(movesLeft.get());
    const bool matched = firstOpened_->picture == secondOpened_->picture, isLost = movesLeft <= 0 && pairsLeft() > 1;
    if (isLost) fail();
    if (!matched || !isLost) playSound(matched ? "MG_MEMORY_CORRECT" : "MG_MEMORY_WRONG");
    float seconds = 0;
    for (sCell* cell : {std::exchange(firstOpened_, nullptr), std::exchange(secondOpened_, nullptr)}) {
        cell->opened = false;
        seconds = turn(*cell, isLost ? (matched ? "correct" : "wrong") : (matched ? "correct_remove" : "wrong_close")).seconds();
        if (matched && !isLost) profile().setSessionInt(keyOf(*cell), cell->picture = removed);
    }
    if (pairsLeft() == 0) runAfter(seconds, [this] { winMG(); });
}

void MGMemory::fail() {
    playing_ = false;
    gameInited.set(false);
    // Those that had been found turn with the others: "reset" puts every tile back into its first pose.
    for (sCell& cell : cells_)
        if (cell.picture == removed) cell.picture = 0;
    runAfter(turnAll("wrong_open", true), [this] {
        playSound("MG_MEMORY_FAIL");
        runAfter(turnAll("reset"), [this] { resetGame(); });
    });
}

void MGMemory::resetGame() {
    gameReseted.set();
    hide("attempts_label");
    setCounter(std::nullopt);
    initNewMG();
    showFaces();
    appear();
}

void MGMemory::runMGSkipBehavior() {
    if (firstOpened_) turn(*firstOpened_, "correct");
    playAnySound("MG_MEMORY_FLIP", 1, 4);
    runAfter(param("delay_between_skip_sounds").valueOr(0.0f), [this] { playSound("MG_MEMORY_CORRECT"); });
    runAfter(turnAll("correct_open", true), [this] { runAfter(turnAll("fade_out"), [this] { winMG(); }); });
}

void MGMemory::winMG() {
    playSound("MG_MEMORY_WIN");
    reportCount(eMetricType::MG_MEMORY_MOVE_COUNT, movesCount);
    runAfter(act("gift", "run").seconds() + 1, leaving());
}

const SceneLogic<MGMemory> memory{"MG_MEMORY", {"DEFAULT"}};
