#include "Classes/Sessions/QAAChessBoard.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Nodes/GameAdapters.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/files/BTCacheWrapper.h"
#include "corvel/nodes/BDrawNode.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <array>
#include <numeric>

using namespace sessions;
using engine::Node;
using engine::RefPtr;
using engine::Vec2;

namespace {

constexpr std::array<std::string_view, 4> hideConditionNames{"CATCHER_CLICK", "TIMER", "DRAG_SUCCESS", "CUSTOM_ACTION"};

// Its path; empty where the game has no such pack.
std::string loadPack(const std::string& resourceID) {
    const std::string path = BGameManager::getInstance()->getResourceManager()->getResPath(resourceID);
    if (!path.empty()) BTCacheWrapper::getInstance()->loadTexturePackFile(path);
    return path;
}

Vec2 averageOf(const BGDPoly& points) { return points.empty() ? Vec2() : std::accumulate(points.begin(), points.end(), Vec2()) / float(points.size()); }

Vec2 centroidOf(const BGDPoly& points) {
    Vec2 sum;
    float doubleArea = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 a = points[i], b = points[(i + 1) % points.size()];
        doubleArea += a.cross(b);
        sum += (a + b) * a.cross(b);
    }
    return doubleArea == 0 ? averageOf(points) : sum / (3 * doubleArea);
}

Vec2 centerOfDrawing(const BValue& shape) {
    if (shape.checkType(BValue::INT_MAP)) {
        const BValue::IntMap& corners = shape.getValueIntMap();
        if (!std::ranges::all_of(std::array{0, 1, 2, 3}, [&](int key) { return corners.contains(key); })) return {};
        return Vec2(corners.at(0).getFloat() + corners.at(2).getFloat(), corners.at(1).getFloat() + corners.at(3).getFloat()) / 2;
    }
    if (!shape.checkType(BValue::VECTOR) || shape.getValueVector().size() % 2) return {};
    const BValue::Vector& numbers = shape.getValueVector();
    BGDPoly points;
    for (size_t i = 0; i < numbers.size(); i += 2) points.emplace_back(numbers[i].getFloat(), numbers[i + 1].getFloat());
    return centroidOf(points);
}

// The origin where it has no shape.
Vec2 centerOfShape(Node& node) {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(&node, false);
    if (polygons && polygons->isPolyExists("HINT")) return averageOf(polygons->getPoly("HINT"));
    if (const auto* drawing = dynamic_cast<BDrawNode*>(&node)) return centerOfDrawing(drawing->getDrawInfo());
    if (!polygons) return {};
    if (polygons->getPolyMap().empty()) polygons->convertPercentToOriginalPolyMap(false);
    return polygons->isPolyExists("POLY") ? centroidOf(polygons->getPoly("POLY")) : Vec2();
}

} // namespace

float QAAChessBoard::getDefaultShowTime() { return DataManager::getInstance().getGameMainInfo().qaaChessBoardDefaultShowTime; }

void QAAChessBoard::initWithDefaultParams() {
    setFrame("ch_tap");
    hideCondition_ = QHC_TIMER;
    showTime_ = getDefaultShowTime();
    setName("default_ch");
    setAnchorPoint(middle);
}

void QAAChessBoard::setFrame(std::string_view text) {
    const std::string pack = loadPack("UI_CHESS_BOARD_PLIST");
    if (pack.empty()) return;
    for (const std::string& name : BTCacheWrapper::getInstance()->getFramesNamesForFile(pack))
        if (name.find(text) != std::string::npos) return setSpriteFrame(name);
}

void QAAChessBoard::setupForParent(Node* parent) {
    if (!parent) return;
    initWithDefaultParams();
    parent->addChild(this);
    const Vec2 center = centerOfShape(*parent);
    setPosition(center == Vec2() ? middleOf(parent->getContentSize()) : center);
}

void QAAChessBoard::show() {
    setVisible(true);
    setOpacity(255);
    RefPtr<engine::FiniteTimeAction> showing;
    if (hideCondition_ == QHC_TIMER) showing = engine::delay(showTime_);
    if (hideCondition_ == QHC_CUSTOM_ACTION) showing = engine::refCast<engine::FiniteTimeAction>(views().createActionTrack(this, "show"));
    if (showing) runAction(engine::sequence(showing, engine::hide()));
}

eQAAHideCondition QAAChessBoard::getHideConditionFromString(std::string_view name) {
    const auto found = std::ranges::find(hideConditionNames, name);
    return found == hideConditionNames.end() ? QHC_CATCHER_CLICK : static_cast<eQAAHideCondition>(found - hideConditionNames.begin());
}

std::string QAAChessBoard::getStringFromHideCondition(eQAAHideCondition condition) {
    const auto index = static_cast<size_t>(condition);
    return std::string(index < hideConditionNames.size() ? hideConditionNames[index] : "UNDEFINED");
}

std::vector<std::string> QAAChessBoard::getStringListFromHideConditionEnum() { return {hideConditionNames.begin(), hideConditionNames.end()}; }

// --- In views

namespace {

const std::string boardTexture = "Chess Board Texture";

ParamNames hideConditions() {
    ParamNames names;
    for (const std::string& name : QAAChessBoard::getStringListFromHideConditionEnum())
        names.emplace_back(name, int(QAAChessBoard::getHideConditionFromString(name)));
    return names;
}

const NTypeInfo boardInfo{
    .type = NT_QAA_CHESS_BOARD, .name = "QAAChessBoard", .schema = {NT_QAA_CHESS_BOARD, NT_NODE},
    .edit = {0, 1}, .save = {0, 1}, .crossTarget = {0, 1},
    .defaults = {{NT_NODE, {{NP_ANC_X, 0.5f}, {NP_ANC_Y, 0.5f}}}},
    .creation = {{PK_RESOURCE, BValue::Vector{int(RT_TEX_PACK)}, boardTexture, true}},
};
const std::vector<NParam<QAAChessBoard>> boardParams{
    listParam("hide_condition", QHC_TIMER, &QAAChessBoard::setHideCondition, &QAAChessBoard::getHideCondition, hideConditions()),
    param("show_time", 1.0f, &QAAChessBoard::setShowTime, &QAAChessBoard::getShowTime),
};

class NAQAAChessBoard : public NAGameNode<QAAChessBoard> {
public:
    NAQAAChessBoard() : NAGameNode(boardInfo, boardParams) {}

private:
    RefPtr<Node> createTargetInternal(const BValue& creation) override {
        const BValue& texture = creation.at(boardTexture);
        if (loadPack(texture.at("res_id").getString()).empty()) return nullptr;
        engine::SpriteFrame* frame = engine::Stage::get().frames().find(texture.at("frame_id").getString());
        if (!frame) return nullptr;
        const auto board = QAAChessBoard::create();
        board->setSpriteFrame(frame);
        return board;
    }
};
const GameNodeAdapter<NAQAAChessBoard> boardAdapter;

} // namespace
