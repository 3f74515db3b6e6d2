/*
 * Runs a sliding puzzle from its settings to the end of the chapter. Opening the scene builds the
 * board from the saved or the starting layout; then tiles glide by script on the first visit, or
 * touches are taken at once. Player, opening and skip all move tiles through swipeTile, which
 * changes board_ immediately and lets the nodes follow. The last action of each glide calls
 * updateGameState, which saves the layout or starts the win. takesTouches_ holds the player off
 * while a script moves the tiles.
 */
#include "Classes/MiniGames/Arrangement/MGAntiqueBox.h"

#include "Classes/Data/DataManager.h"
#include "Classes/MiniGames/ChapterEnd.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/input/Events.h"

#include <algorithm>

using namespace sessions;
using engine::Node;
using engine::Vec2;
using squares::Way;

namespace {

const SceneLogic<MGAntiqueBox> antiqueBox{"MG_ANTIQUE_BOX", {"DEFAULT"}}, secondAntiqueBox{"MG_ANTIQUE_BOX_TPL1", {"DEFAULT"}};

constexpr Flag gameInited{"GAME_INITED"}, tutorialShown{"TUTORIAL_SHOWN"};
constexpr Saved<int> movesCount{"ANTIQUE_BOX_MOVES_COUNT"}, resetsCount{"ANTIQUE_BOX_RESETS_COUNT"};
// Serves both as the chapter to enter and as the mode to look for in the scene that follows.
constexpr const char* nextChapter = "CH33";
constexpr char tutorialTile = '2';

bool isTutorialRunning() { return !TutorialsSystem::getInstance().getRunningTutorialID().empty(); }

bool isTouchInNodePoly(const engine::Touch& touch, Node& node) {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(&node, false);
    // A node without polygons counts as not hit.
    if (!polygons) return false;
    polygons->convertPercentToOriginalPolyMap(false);
    return polygons->isPointInPoly("POLY", node.convertToNodeSpace(touch.location));
}

} // namespace

// --- The lid

void MGAntiqueBox::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    // Returning here leaves the touch listener unset, so a board that failed to build can't be
    // played.
    if (!buildField()) return engine::logError("[MGAntiqueBox] the tiles of %s don't fit their field", sceneID.c_str());
    // On the first visit the button stays off until runStartTrack has finished the opening.
    setEnabled("cr_reset", gameInited);
    listenToTouches(getContainer()->getContainerNode(), {.began = [this](Touch& touch) { return onTouchBegan(touch); },
                                                         .ended = [this](Touch& touch) { onTouchEnded(touch); }});
    updateGameState();
}

void MGAntiqueBox::onAnimateSceneAppearanceEnded() {
    MGSessionLogic::onAnimateSceneAppearanceEnded();
    if (tiles_.empty() || isMGComplete()) return;
    if (once(gameInited)) startOpening();
    else takesTouches_ = true;
}

std::string MGAntiqueBox::getFieldString(std::string_view key) const {
    std::string joined;
    // Rows join without a separator, so "o#" and "*x" become "o#*x". A missing setting gives an
    // empty text.
    for (Name row : setting(key).valueOr(std::vector<std::string>())) joined += row;
    return joined;
}

bool MGAntiqueBox::buildField() {
    const size_t rows = setting("field").entries().size();
    const std::string field = getFieldString("field"), start = getFieldString("tiles");
    // The empty test must come first: without rows the field is empty, and the remainder would
    // divide by zero.
    if (field.empty() || field.size() % rows != 0 || start.size() != field.size()) return false;

    const BValue saved = loadValue("TILES");
    const auto layouts = Setting(saved).valueOr(std::vector<std::string>());
    // 20 letters in 4 rows make 5 columns. A saved layout counts only if it is as long as the
    // field, because both texts are read with the same cell index; otherwise the starting layout
    // is used.
    board_ = {field.size() / rows, field, !layouts.empty() && layouts[0].size() == field.size() ? layouts[0] : start};
    for (size_t cell = 0; cell < field.size(); ++cell)
        if (board_.tiles[cell] != GlidingTiles::none) buildTile(cell);
    return !tiles_.empty();
}

void MGAntiqueBox::buildTile(size_t cell) {
    // A reference into the board, so that clearing it below takes a tile without nodes off the
    // board. Otherwise glide would stop at something nobody can see.
    char& id = board_.tiles[cell];
    // A letter already built, or one beyond tiles_amount, gets no parent node.
    Node* field = std::ssize(tiles_) < setting("tiles_amount").valueOr(0) && !tiles_.contains(id) ? nodeOf("field") : nullptr;
    Node *bottom = build("prefabs/bottom", field), *top = build("prefabs/top", field);
    if (!top || !bottom) {
        id = GlidingTiles::none;
        return;
    }
    tiles_[id] = {top, bottom};
    for (Node* node : {top, bottom}) node->setPosition(getCellPosition(cell));
    for (const std::string look : {"active", "inactive"}) {
        show(getChildByPath(top, look + (id == 'x' ? "/x" : "/o")));
        // A tile that starts at home looks lit from the beginning, without the lighting track.
        if (Node* node = top->getChildByName(look); node && board_.isHome(cell)) node->setOpacity(look == "active" ? 255 : 0);
    }
}

Vec2 MGAntiqueBox::getCellPosition(size_t cell) const {
    const Vec2 first = getNodePos("field/first_tile");
    // Spreads the cells evenly between two marker nodes. With the first at x 100, the last at 500
    // and 5 columns, column 2 lies at 100 + 400 * 2 / 4 = 300. Index 0 returns early, so a single
    // row or column never divides by zero.
    const auto along = [&](Name last, size_t index, size_t count) {
        return index == 0 ? Vec2() : (getNodePos(last) - first) * static_cast<float>(index) / static_cast<float>(count - 1);
    };
    return first + along("field/last_tile_x", cell % board_.cols, board_.cols) + along("field/last_tile_y", cell / board_.cols, board_.field.size() / board_.cols);
}

void MGAntiqueBox::stopEverything() {
    takesTouches_ = false;
    stopTimer("OPENING");
    // This also cuts off the updateGameState call at the end of a glide, so an interrupted move
    // neither saves nor wins.
    for (const auto& [id, tile] : tiles_)
        for (Node* node : {tile.top, tile.bottom}) node->stopAllActions();
}

void MGAntiqueBox::resetField(std::string_view layoutKey) {
    const std::string layout = getFieldString(layoutKey);
    for (size_t cell = 0; cell < board_.tiles.size(); ++cell) {
        // A letter without a built tile, or a cell beyond the end of the layout, becomes empty.
        // Nothing is saved here; the next landing does that.
        const auto tile = cell < layout.size() ? tiles_.find(layout[cell]) : tiles_.end();
        board_.tiles[cell] = tile == tiles_.end() ? GlidingTiles::none : tile->first;
        if (tile == tiles_.end()) continue;
        for (Node* node : {tile->second.top, tile->second.bottom}) node->setPosition(getCellPosition(cell));
        act(tile->second.top, "inactive");
    }
}

// The tiles glide to the left one by one, which shows how they move.
void MGAntiqueBox::startOpening() {
    runStartTrack(0);
    playSound("MG_ANTIQUE_BOX_START");
}

// Moves one tile of the order, then calls itself for the next through a timer. The timer's name
// lets stopEverything break the chain. Touches and the reset button come back only when the order
// is used up, or at once if it is empty.
void MGAntiqueBox::runStartTrack(size_t position) {
    const std::string order = setting("start_order").valueOr(std::string());
    if (position >= order.size()) {
        takesTouches_ = true;
        return enable("cr_reset");
    }
    // A tile that can't move takes no time, so only the delay passes before the next one.
    const float seconds = swipeTile(Way::Left, order[position], Mover::Opening).value_or(0);
    onceAfter("OPENING", seconds + setting("start_anim_delay").valueOr(0.0f), [this, position] { runStartTrack(position + 1); });
}

// --- Moves

bool MGAntiqueBox::onTouchBegan(const Touch& touch) {
    if (!takesTouches_) return false;
    // During the tutorial only its own tile answers. The contains test comes first because the
    // index operator would insert an empty entry for an unknown letter.
    if (isTutorialRunning()) return tiles_.contains(selectedTile_) && isTouchInNodePoly(touch, *tiles_[selectedTile_].top);
    for (const auto& [id, tile] : tiles_)
        if (isTouchInNodePoly(touch, *tile.top) && tile.bottom->getNumberOfRunningActions() == 0) {
            selectedTile_ = id;
            return true;
        }
    if (!tutorialShown) showTutorial();
    return false;
}

void MGAntiqueBox::onTouchEnded(const Touch& touch) {
    if (!takesTouches_) return;
    const Vec2 swipe = touch.location - touch.start;
    // A higher sensitivity accepts a shorter swipe: a tile 100 wide needs 50 at 0.5, but only 20
    // at 0.8.
    if (swipe.length() < tiles_[selectedTile_].top->getContentSize().width * (1 - setting("swipe_sensitivity").valueOr(0.5f))) {
        if (!tutorialShown) showTutorial();
        return;
    }
    // Read before the move, since showTutorial below may start a tutorial, and the end event must
    // go only to one that was already running.
    const bool wasTaught = isTutorialRunning();
    if (swipeTile(squares::wayOf(swipe), selectedTile_, Mover::Player)) {
        tutorialShown.set();
        // The box is won when the tile has landed. Whoever left before that would come into a room of the old chapter.
        if (board_.isSolved()) lockMainGui();
    } else if (!wasTaught) {
        showTutorial();
    }
    if (wasTaught) sendUniformEventFromSessionLogic("MG_ANTIQUE_BOX_TUTORIAL_END");
}

std::optional<float> MGAntiqueBox::swipeTile(Way way, char id, Mover mover) {
    // Both values must be read before glide, which moves the letter to its new cell.
    const size_t from = board_.tiles.find(id);
    const bool wasHome = from != std::string::npos && board_.isHome(from);
    const auto to = board_.glide(id, way);
    if (!to) return std::nullopt;
    const sTile& tile = tiles_.at(id);
    // The top may still be lighting up from its last landing, which would work against the
    // "inactive" track. Stopping it also drops the pending updateGameState call, but the new glide
    // brings its own.
    if (wasHome) {
        tile.top->stopAllActions();
        act(tile.top, "inactive");
    }

    // Counts the cells passed. With 5 columns, going up from 17 to 2 is 15 / 5 = 3 cells, which at
    // 0.1 seconds each takes 0.3. The larger index comes first because the type is unsigned.
    const size_t distance = (std::max(from, *to) - std::min(from, *to)) / (way == Way::Up || way == Way::Down ? board_.cols : 1);
    const float seconds = static_cast<float>(distance) * setting(mover == Mover::Skip ? "anim_duration_skip" : "anim_duration").valueOr(0.1f);
    // Makes a new action on each call, since top and bottom each need one of their own.
    const auto glide = [&] { return engine::eased(engine::Ease::CubicInOut, engine::moveTo(seconds, getCellPosition(*to))); };
    engine::Sequence::Actions steps{glide()};
    if (const auto lighting = engine::refCast<engine::FiniteTimeAction>(views().createActionTrack(tile.top, "active")); lighting && board_.isHome(*to))
        steps.push_back(lighting);
    // Comes after the lighting, so a win waits until the last tile has landed and lit up.
    steps.push_back(engine::call([this] { updateGameState(); }));
    tile.bottom->runAction(glide());

    if (mover != Mover::Opening) playAnySound("MG_ANTIQUE_BOX_SLIDE", 1, 4);
    if (mover == Mover::Player) movesCount.set(movesCount + 1);
    // The answer covers the whole sequence of the top, lighting included, and the scripted moves
    // wait that long.
    return durationOf(tile.top->runAction(engine::Sequence::create(steps)));
}

void MGAntiqueBox::showTutorial() {
    Node* mark = nodeOf("field/attention_tile");
    if (!mark || !tiles_.contains(tutorialTile)) return;
    // Preselected because onTouchBegan doesn't choose a tile while the tutorial runs.
    selectedTile_ = tutorialTile;
    tutorialShown.set();
    mark->setPosition(tiles_[tutorialTile].bottom->getPosition());
    TutorialsSystem::getInstance().runTutorial("MG_ANTIQUE_BOX");
}

// --- Reset

void MGAntiqueBox::onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() != "cr_reset") return;
    act("field/reset", "fade_out");
    act("field/reset_dest", "fade_in");
}

void MGAntiqueBox::onCatcherClickCanceled(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() != "cr_reset") return;
    act("field/reset", "fade_in");
    act("field/reset_dest", "fade_out");
}

void MGAntiqueBox::onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) {
    // The button gets its resting look back first, whether or not a reset follows.
    onCatcherClickCanceled(catcher, touch, event);
    if (catcher->getName() == "cr_reset") onResetBtnPressed();
}

void MGAntiqueBox::onResetBtnPressed() {
    act("reset_btn", "press");
    playSound("MG_ANTIQUE_BOX_RESTART");
    disable("cr_reset");
    // Must come before the curtain, or a running glide would go on moving tiles that resetField
    // has already placed.
    stopEverything();
    runSceneCurtain("ANTIQUE_BOX_RESET", [this] { resetField("tiles"); }, [this] { startOpening(); });
    resetsCount.set(resetsCount + 1);
    // Moves are counted from the last reset, so the figure reported at the win covers the final
    // attempt only.
    movesCount.set(0);
}

// --- The end

void MGAntiqueBox::updateGameState() {
    // Several tiles can be gliding when the board is solved. Once the game is complete, later
    // landings must not save or win again.
    if (isMGComplete()) return;
    if (board_.isSolved()) winMG();
    else saveValue("TILES", BValue::Vector{BValue(board_.tiles)});
}

void MGAntiqueBox::onBtnMGSkipConfirmClicked() {
    MGSessionLogic::onBtnMGSkipConfirmClicked();
    if (isMGSetUp() && isMGComplete()) enterChapterOnce(nextChapter);
}

void MGAntiqueBox::runMGSkipBehavior() {
    lockTouches();
    stopEverything();
    // The recorded moves fit the "tiles_skip" layout only, so the board is set to it whatever the
    // player had reached.
    runSceneCurtain("ANTIQUE_BOX_RESET", [this] { resetField("tiles_skip"); }, [this] { runSkipSequence(0); });
}

// A step is a tile and a way: "2l".
void MGAntiqueBox::runSkipSequence(size_t step) {
    const auto steps = setting("skip_info").valueOr(std::vector<std::string>());
    if (step >= steps.size()) {
        // A wrong recording is logged, but the win still follows, so the player isn't held up.
        if (!board_.isSolved()) engine::logError("[MGAntiqueBox] the recorded moves don't open %s", getSessionSceneID().c_str());
        return winMG();
    }
    // The place of the letter in "lrud" is the index into squares::ways, so both must keep the
    // same order. In "2l", l gives 0. A malformed step moves nothing and costs only the delay.
    const size_t way = steps[step].size() == 2 ? std::string_view("lrud").find(steps[step][1]) : std::string::npos;
    const float seconds = way == std::string::npos ? 0 : swipeTile(squares::ways[way], steps[step][0], Mover::Skip).value_or(0);
    runAfter(seconds + setting("skip_anim_delay").valueOr(0.0f), [this, step] { runSkipSequence(step + 1); });
}

void MGAntiqueBox::winMG() {
    lockTouches();
    // The chapter changes before the final sequence leaves the scene, because
    // onBeforeTeleportToScene compares the current chapter with nextChapter.
    enterChapterOnce(nextChapter);
    MGCompleteFinishCondition();
    reportCount(eMetricType::MG_ANTIQUE_BOX_LEVEL_FINISH, movesCount);
    reportCount(eMetricType::MG_ANTIQUE_BOX_LEVEL_RESTART, resetsCount);
    runFinalSequence(0);
}

// Plays one named step, then calls itself after that step's length plus its delay. An unknown name
// takes no time and is passed over; the end of the list leaves the game.
void MGAntiqueBox::runFinalSequence(size_t step) {
    const auto steps = setting("final_sequence_order").valueOr(std::vector<std::string>());
    if (step >= steps.size()) return leaveMG();
    float seconds = 0;
    if (steps[step] == "lock") {
        show("field/field_3");
        playSound("MG_ANTIQUE_BOX_WIN");
        // Each pass overwrites seconds, so the wait follows the last tile's track, not the sum of
        // them all.
        for (const auto& [id, tile] : tiles_)
            for (Node* node : {tile.top, tile.bottom}) seconds = act(node, "lock").seconds();
        seconds += setting("delay_after_lock_in").valueOr(0.0f);
    } else if (steps[step] == "light") {
        for (const auto& [id, tile] : tiles_) seconds = act(tile.top, "disable").seconds();
        seconds += setting("delay_after_light_off").valueOr(0.0f);
    } else if (steps[step] == "open") {
        seconds = act("field", "action").seconds() + setting("delay_after_box_open").valueOr(0.0f);
    }
    runAfter(seconds, [this, step] { runFinalSequence(step + 1); });
}

void MGAntiqueBox::onBeforeTeleportToScene(std::string& sceneID, std::string& modeID) {
    // The base call comes first because it gets both IDs by reference; the lookup below then uses
    // the scene it settled on.
    MGSessionLogic::onBeforeTeleportToScene(sceneID, modeID);
    // A mode that the scene lacks would keep the player here for good.
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID);
    if (profile().getCurrentChapterID() == nextChapter && scene && findById(scene->modes, nextChapter)) modeID = nextChapter;
}
