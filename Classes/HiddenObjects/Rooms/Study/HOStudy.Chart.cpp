#include "Classes/HiddenObjects/Rooms/Study/HOStudy.h"

#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Hints/HintBoards.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/Sessions/GameSession.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/nodes/BDrawNode.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

using engine::Node;
using engine::Rect;
using engine::Vec2;

namespace {

const std::string loupePath = "clipping_stencil/loupe", lensPath = loupePath + "/loupe_whole/loupe_eye", zoomedPath = lensPath + "/map_zoomed";
// The treasures are too small to be taken without the loupe; the others lie both on the chart and in the lens.
const std::vector<std::string> treasures{"hidden_treasures", "lighthouse", "octopus", "ship", "whale"}, twins{"flag", "tarot_card_x3"};

constexpr Flag introduced{"LOUPE_MOVED"}, everGrabbed{"LOUPE_DRAGGED"}, placeSaved{"LOUPE_POS_INITED_FIRST_TIME"}, rangeSaved{"CU_MAP_DRAG_RECT_CALCULATED"};
constexpr Saved<float> loupeX{"CU_MAP_LOUPE_POS_X"}, loupeY{"CU_MAP_LOUPE_POS_Y"}; // in the loupe's own widths and heights
constexpr Saved<float> rangeX{"CU_MAP_DRAG_RECT_ORGN_X"}, rangeY{"CU_MAP_DRAG_RECT_ORGN_Y"};
constexpr Saved<float> rangeWidth{"CU_MAP_DRAG_RECT_SIZE_WIDTH"}, rangeHeight{"CU_MAP_DRAG_RECT_SIZE_HEIGHT"};

BGDPoly getPoly(Node& node, const std::string& name) {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(&node, false);
    if (polygons) polygons->convertPercentToOriginalPolyMap(true);
    return polygons && polygons->isPolyExists(name) ? polygons->getPoly(name) : BGDPoly();
}

Vec2 middleOf(const Node& node) { return node.getContentSize().toVec() / 2; }

void savePlace(const Node& loupe) {
    loupeX.set(loupe.getPosition().x / loupe.getContentSize().width);
    loupeY.set(loupe.getPosition().y / loupe.getContentSize().height);
}

// With more than two of its corners.
bool checkItemInLoupeBounds(Node* object, const Node* lensNode) {
    const auto* lens = dynamic_cast<const BDrawNode*>(lensNode);
    if (!object || !lens || !lens->checkDrawType(DNT_POLY)) return false;
    BGDPoly corners = getPoly(*object, "POLY");
    const auto [width, height] = object->getContentSize();
    if (corners.empty()) corners = {{0, 0}, {0, height}, {width, height}, {width, 0}};
    return std::ranges::count_if(corners, [&](const Vec2& corner) { return lens->checkTouchWorldPos(object->convertToWorldSpace(corner)); }) > 2;
}

} // namespace

void HOStudy::prepareChart(Node& closeup) {
    Node* loupe = nodeOf(cu(loupePath));
    if (!loupe || loupe->getContentSize().width <= 0 || loupe->getContentSize().height <= 0) return;
    addLoupeTouchListener(*loupe);

    // It is still tiny as it begins to appear, and can't be measured so.
    const float scale = closeup.getScale();
    closeup.setScale(1);
    if (once(placeSaved)) savePlace(*loupe);
    loupe->setPosition({loupeX * loupe->getContentSize().width, loupeY * loupe->getContentSize().height});
    initCUMapLoupeDragField(*loupe);
    updateCUMapZoomedMap();
    closeup.setScale(scale);
    if (introduced && !everGrabbed) act(cu("clipping_stencil"), "teleport_loupe").then([this] { updateCUMapZoomedMap(); });
}

void HOStudy::introduceLoupe() {
    Node* stencil = nodeOf(cu("clipping_stencil"));
    if (!stencil || !once(introduced)) return;
    stencil->schedule("UPD_LOUPE", [this](float) { updateCUMapZoomedMap(); });
    act(stencil, "move_loupe").locked().hudLocked().then([this, stencil = engine::WeakPtr<Node>(stencil)] {
        if (stencil) stencil->unschedule("UPD_LOUPE");
        updateCUMapZoomedMap();
    });
}

// The loupe may go wherever its limits stay on the chart.
void HOStudy::initCUMapLoupeDragField(Node& loupe) {
    const Node* chart = nodeOf(cu("background"));
    const BGDPoly limits = getPoly(loupe, "MOVEMENT_LIMITS");
    if (chart && !limits.empty() && once(rangeSaved)) {
        const auto onChart = [&](const Vec2& corner) { return Rect(chart->convertToNodeSpace(loupe.convertToWorldSpace(corner)), {}); };
        Rect box = onChart(limits.front());
        for (const Vec2& corner : limits) box = box.unionWith(onChart(corner));
        rangeX.set(loupe.getPosition().x - box.minX());
        rangeY.set(loupe.getPosition().y - box.minY());
        rangeWidth.set(std::max(0.0f, chart->getContentSize().width - box.size.width));
        rangeHeight.set(std::max(0.0f, chart->getContentSize().height - box.size.height));
    }
    loupeRange_ = Rect({rangeX, rangeY}, {rangeWidth, rangeHeight});
}

// Centred while the lens is; at the end of the loupe's way it has moved by half of what it is larger than the chart.
void HOStudy::updateCUMapZoomedMap() {
    const Node *chart = nodeOf(cu("background")), *lens = nodeOf(cu(lensPath)), *bounds = nodeOf(cu(lensPath + "/map_bounds"));
    Node* zoomed = nodeOf(cu(zoomedPath));
    if (!chart || !bounds || !zoomed || loupeRange_.size.width <= 0 || loupeRange_.size.height <= 0) return;
    const Vec2 offCentre = chart->convertToNodeSpace(lens->getParent()->convertToWorldSpace(middleOf(*lens))) - middleOf(*chart);
    const Vec2 surplus = bounds->getContentSize().toVec() * bounds->getScale() - chart->getContentSize().toVec();
    const Vec2 shift(offCentre.x * surplus.x / loupeRange_.size.width, offCentre.y * surplus.y / loupeRange_.size.height);
    zoomed->setPosition(lens->convertToNodeSpace(chart->convertToWorldSpace(middleOf(*chart))) - shift);
}

// --- Dragging the loupe

// The listener goes with the loupe.
void HOStudy::addLoupeTouchListener(Node& loupe) {
    const auto listener = engine::TouchListener::create();
    listener->setSwallowing(true);
    listener->onBegan = [this, &loupe](Touch& touch, Event&) { return onLoupeTouchBegan(loupe, touch); };
    listener->onMoved = [this, &loupe](Touch& touch, Event&) { onLoupeTouchMoved(loupe, touch); };
    listener->onEnded = listener->onCancelled = [this](Touch& touch, Event& event) { onLoupeTouchAnyEnd(touch, event); };
    engine::Stage::get().events().add(listener, loupe);
}

bool HOStudy::onLoupeTouchBegan(Node& loupe, const Touch& touch) {
    if (!BCommonHelper::pnpoly(getPoly(loupe, "DRAG_FIELD"), loupe.convertToNodeSpace(touch.location))) return false;
    loupeGrabOffset_ = loupe.convertToNodeSpace(touch.location) - loupe.getAnchorInPoints();
    everGrabbed.set();
    return true;
}

void HOStudy::onLoupeTouchMoved(Node& loupe, const Touch& touch) {
    const Node* chart = nodeOf(cu("background"));
    if (!chart) return;
    const Vec2 place = chart->convertToNodeSpace(touch.location) - loupeGrabOffset_;
    loupe.setPosition({std::clamp(place.x, loupeRange_.minX(), loupeRange_.maxX()), std::clamp(place.y, loupeRange_.minY(), loupeRange_.maxY())});
    savePlace(loupe);
    updateCUMapZoomedMap();
    updateChestBoardPosForNode(nodeOf(cu(lensPath)));
}

void HOStudy::onLoupeTouchAnyEnd(const Touch& touch, Event& event) {
    if (touch.location != touch.start) {
        if (SessionFreezer* freezer = getSession() ? getSession()->getSessionFreezer() : nullptr) freezer->clearMissclickingCount();
        event.stop();
    }
    static constexpr std::pair<const char*, int> steps[]{{"lighthouse", 2}, {"ship", 3}, {"octopus", 2}, {"hidden_treasures", 3}, {"whale", 4}};
    const auto* seen = std::ranges::find_if(steps, [this](const auto& step) {
        return isHOCanBeTaken(step.first) && checkItemInLoupeBounds(nodeOf(cu(step.first)), nodeOf(cu(lensPath)));
    });
    reportCustomHOInteractionMetric("MAPMAGNIFIER", seen != std::end(steps) ? seen->second : 1);
}

void HOStudy::updateChestBoardPosForNode(const Node* node) {
    Node* board = node && getSession() ? getSession()->getLastContainer()->getCreatedChessBoardNode(node->getName()) : nullptr;
    if (board && board->getParent()) board->setPosition(board->getParent()->convertToNodeSpace(node->convertToWorldSpace(middleOf(*node))));
}

// --- What is on it

void HOStudy::updateCUMapBBTCatchers() {
    if (!checkCUName("cu_map")) return;
    for (Name treasure : treasures) setEnabled(cu("cr_" + treasure), isAnyListed({treasure}));
}

void HOStudy::onFoundOnChart(const HiddenObject& found) {
    const std::string name = found.getObjectName();
    updateCUMapBBTCatchers();
    stopHint(cu(name));
    if (std::ranges::count(twins, name) == 0) return;
    setHOGatherable(name, false);
    for (Node* twin : {nodeOf(cu(name)), nodeOf(cu(zoomedPath + "/" + name))})
        if (twin != found.getVisualNode()) hide(twin);
}

void HOStudy::generateHintsDataForCUInteractiveObjBeforeAutoGenerateHint(Name closeup, Hints& hints) {
    if (closeup != "cu_map") return;
    Strings wanted = treasures;
    wanted.insert(wanted.end(), twins.begin(), twins.end());
    std::erase_if(wanted, [this](Name object) { return !nodeOf(cu(object)) || !isAnyListed({object}); });
    if (wanted.empty()) return;

    // A test robot is shown where to drag the loupe, and then what to tap in it.
    Name object = wanted.front();
    const bool isForRobot = hintBoards::areShown() && std::ranges::count(treasures, object) > 0;
    if (isForRobot && nodeOf(cu(lensPath)) && !checkItemInLoupeBounds(nodeOf(cu(object)), nodeOf(cu(lensPath))))
        return follow({{true, {"cr_" + object, lensPath}}}, closeup, hints);
    if (Node* node = nodeOf(cu(isForRobot ? zoomedPath + "/" + object : object))) addObjectHint(object, node, hints);
}
