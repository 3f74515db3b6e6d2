#include "Classes/MiniGames/Arrangement/MGWordDrops.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"

#include <algorithm>

using namespace sessions;
using engine::Vec2;

namespace {

// A mode for each language.
const SceneLogic<MGWordDrops> wordDrops{"MG_WORD_DROPS", {"DEFAULT", "DE", "ES", "FR", "IT", "RU", "JP", "KO"}};

void growTile(engine::Node& node, float factor) {
    node.setScaleX(node.getScaleX() * factor);
    node.setScaleY(node.getScaleY() * factor);
}

Vec2 getRandomPointFromPoly(const std::vector<Vec2>& polygon) {
    if (polygon.empty()) return {};
    engine::Rect box(polygon.front(), {});
    for (const Vec2& corner : polygon) box = box.unionWith({corner, {}});
    for (int attempt = 0; attempt < 1000; ++attempt) {
        const Vec2 point(std::round(box.minX() + engine::randomFloat() * box.size.width), std::round(box.minY() + engine::randomFloat() * box.size.height));
        if (BCommonHelper::pnpoly(polygon, point)) return point;
    }
    return box.center();
}

} // namespace

// --- Opening and saving

void MGWordDrops::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    loadSettings();
    initNodes();
    if (tiles_.empty()) return engine::logError("[MGWordDrops] the sheet has no tiles");
    initTouchListeners();
    if (once(tilesRandomized)) randomizeTiles();
    else loadMGState();
    for (sTile& tile : tiles_) {
        if (!tile.isInFinalPos()) continue;
        act(tile.node, "set_green");
        tile.locked = true;
    }
    if (std::ranges::all_of(tiles_, &sTile::isInFinalPos)) win();
}

void MGWordDrops::loadSettings() {
    if (const float scale = param("tile_scale").valueOr(0.0f); scale > 0) dragScale_ = scale;
    param("anim_duration").into(animDuration_);
    minRotation_ = std::abs(param("min_tile_abs_rotation").valueOr(0));
    maxRotation_ = std::max(minRotation_, param("max_tile_abs_rotation").valueOr(0));
    fingerOffset_ = Vec2(static_cast<float>(param("tile_offset_x").valueOr(0)), static_cast<float>(param("tile_offset_y").valueOr(0)));
    param("words").into(words_);
}

void MGWordDrops::initNodes() {
    sheet_ = nodeOf("sheet");
    for (int number = 1; sheet_ && number <= std::ssize(sheet_->getChildren()); ++number) {
        Node *node = sheet_->getChildByName("tile_paper_" + std::to_string(number)), *target = sheet_->getChildByName("fin_pos_" + std::to_string(number));
        if (!node || !target) continue;
        const engine::Rect area = target->getBoundingBox();
        const auto point = NodeHelper::getGraphPoint(target, "GRAPH");
        tiles_.push_back({node, number, point ? convertPoint(*point, *target, *sheet_) : area.center(), area, node->getCustomID() == "FIXED"});
    }
}

void MGWordDrops::initTouchListeners() {
    for (sTile& tile : tiles_) {
        if (tile.fixed) continue;
        listenToTouches(tile.node, {
            .began = [this, &tile](Touch& touch) { return onTouchBegan(tile, touch); },
            .moved = [this, &tile](Touch& touch) { follow(tile, touch); },
            .ended = [this, &tile](Touch&) { onTouchEnded(tile); },
        });
    }
    enable("cr_bbt");
}

void MGWordDrops::loadMGState() {
    for (const sTile& tile : tiles_) {
        if (tile.fixed) continue;
        const std::string number = std::to_string(tile.number);
        if (const int layer = profile().getSessionInt("TILE_LAYER_" + number, 0); layer >= 1) tile.node->setLocalZ(layer);
        tile.node->setPosition(loadPoint("TILE_POS_X_" + number, "TILE_POS_Y_" + number));
        tile.node->setRotation(static_cast<float>(profile().getSessionInt("TILE_ANGLE_" + number, 0)));
    }
    normalizeLayers();
}

void MGWordDrops::saveMGState() const {
    for (const sTile& tile : tiles_) {
        const std::string number = std::to_string(tile.number);
        const bool isStuck = tile.isInFinalPos() && isTileInCompletedWord(tile);
        profile().setSessionInt("TILE_LAYER_" + number, tile.node->getLocalZ());
        savePoint("TILE_POS_X_" + number, "TILE_POS_Y_" + number, isStuck ? tile.finalPoint : tile.node->getPosition());
        profile().setSessionInt("TILE_ANGLE_" + number, static_cast<int>(tile.node->getRotation()));
    }
}

void MGWordDrops::normalizeLayers() {
    std::vector<Node*> stack;
    for (const sTile& tile : tiles_) stack.push_back(tile.node);
    std::ranges::stable_sort(stack, {}, &Node::getLocalZ);
    layerCounter_ = lowestLayer;
    for (Node* node : stack) node->setLocalZ(layerCounter_++);
}

void MGWordDrops::randomizeTiles() {
    Node* tray = sheet_->getChildByName("tray");
    std::vector<std::vector<Vec2>> heaps;
    if (NModulePolygons* polygons = BGDHelper::getModulePolygons(tray, false)) {
        polygons->convertPercentToOriginalPolyMap(false);
        for (const auto& [name, polygon] : polygons->getPolyMap()) heaps.push_back(polygon);
    }
    for (const sTile& tile : tiles_) {
        if (tile.fixed || heaps.empty()) continue;
        const auto& heap = heaps[static_cast<size_t>(engine::randomInt(0, static_cast<int>(heaps.size()) - 1))];
        const int slant = engine::randomInt(minRotation_, maxRotation_);
        tile.node->setPosition(convertPoint(getRandomPointFromPoly(heap), *tray, *sheet_));
        tile.node->setRotation(static_cast<float>(engine::randomInt(-slant, slant)));
    }
    normalizeLayers();
    saveMGState();
}

void MGWordDrops::onLeaveCurrentScene(const std::string& nextSceneID) {
    MGSessionLogic::onLeaveCurrentScene(nextSceneID);
    saveMGState();
    if (isMGSetUp() && isMGComplete()) reportCount(eMetricType::MG_WORD_DROPS_WORDS_MOVE, dragCounter);
}

// --- Dragging

// One that is caught in flight is large already.
void MGWordDrops::lift(const sTile& tile) const {
    if (tile.node->getActionByTag(flightTag)) tile.node->stopActionByTag(flightTag);
    else growTile(*tile.node, dragScale_);
    tile.node->setRotation(0);
}

bool MGWordDrops::onTouchBegan(sTile& tile, const Touch& touch) {
    if (tile.locked || !tile.node->getBoundingBox().contains(sheet_->convertToNodeSpace(touch.location))) return false;
    if (!tile.node->getActionByTag(flightTag)) tile.origin = tile.node->getPosition();
    lift(tile);
    tile.node->setLocalZ(layerCounter_);
    if (layerCounter_++ > 999) normalizeLayers();
    playAnySound("MG_WORD_DROPS_UP", 1, 4);
    follow(tile, touch);
    dragCounter.set(dragCounter + 1);
    return true;
}

void MGWordDrops::onTouchEnded(sTile& tile) {
    if (!isDragTileInSheetBoundaries(*tile.node)) {
        runAfter(animDuration_, [this] { playDropSound(); });
        return flyNodeTo(*tile.node, tile.origin);
    }
    growTile(*tile.node, 1 / dragScale_);
    playDropSound();
    updateGameState();
    saveMGState();
}

void MGWordDrops::flyNodeTo(Node& node, const Vec2& place) const {
    const auto shrink = engine::callWithNode([scale = dragScale_](Node& landed) { growTile(landed, 1 / scale); });
    node.runAction(engine::sequence(engine::moveTo(animDuration_, place), shrink))->setTag(flightTag);
}

bool MGWordDrops::isDragTileInSheetBoundaries(const Node& tile) const {
    if (!BGDHelper::getModulePolygons(sheet_, false)) return true;
    const std::vector<Vec2> paper = getPolygon(sheet_, "POLY");
    const Vec2 reach = tile.getAnchorInPoints();
    return std::ranges::all_of(std::array{reach, -reach, Vec2(reach.x, -reach.y), Vec2(-reach.x, reach.y)},
                               [&](const Vec2& corner) { return BCommonHelper::pnpoly(paper, tile.getPosition() + corner); });
}

void MGWordDrops::onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event*) {
    if (!sheet_ || !catcher->checkCatcherName("cr_bbt")) return;
    const Vec2 place = sheet_->convertToNodeSpace(touch->location);
    if (std::ranges::none_of(tiles_, [&](const sTile& tile) { return tile.isInFinalPos() && tile.node->getBoundingBox().contains(place); })) return;
    disable("cr_bbt");
    say("BB_22_MG_1", [this] { enable("cr_bbt"); });
}

// --- Words, and the end

bool MGWordDrops::isTileInCompletedWord(const sTile& tile) const {
    const auto word = std::ranges::find_if(words_, [&](const std::vector<int>& numbers) { return std::ranges::count(numbers, tile.number) > 0; });
    return word == words_.end() || std::ranges::all_of(tiles_, [&](const sTile& other) { return other.isInFinalPos() || std::ranges::count(*word, other.number) == 0; });
}

void MGWordDrops::updateGameState() {
    for (sTile& tile : tiles_) {
        if (tile.done || !tile.isInFinalPos() || !isTileInCompletedWord(tile)) continue;
        tile.done = tile.locked = true;
        act(tile.node, "green");
        if (!tile.fixed) tile.node->runAction(engine::moveTo(animDuration_, tile.finalPoint));
    }
    if (std::ranges::all_of(tiles_, [](const sTile& tile) { return tile.done || tile.isInFinalPos(); })) win();
}

void MGWordDrops::win() {
    MGCompleteFinishCondition();
    lockTouches();
    act(sheet_, "win_sound");
    act(sheet_, "final_action").then(leaving());
}

void MGWordDrops::runMGSkipBehavior() {
    playAnySound("MG_WORD_DROPS_UP", 1, 4);
    for (const sTile& tile : tiles_) {
        if (tile.isInFinalPos()) continue;
        lift(tile);
        flyNodeTo(*tile.node, tile.finalPoint);
    }
    lockTouches();
    runAfter(animDuration_, [this] {
        playDropSound();
        win();
    });
}
