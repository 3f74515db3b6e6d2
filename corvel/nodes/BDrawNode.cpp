/*
 * Keeps one shape as a value, draws it through a child renderer and answers whether points lie
 * inside it. The setters change a field and then call redrawRenderer, which clears the renderer
 * and draws the shape for the current type. Hit tests read the same info_, not what was drawn, so
 * both follow one source. info_ holds lengths in the node's own space; the relative form exists
 * only on the way in and out, through scaleInfo. Info that doesn't fit the type is neither drawn
 * nor hit.
 */
#include "corvel/nodes/BDrawNode.h"

#include "corvel/game/BCommonHelper.h"
#include "engine/render/DrawNode.h"
#include "engine/scene/Plane.h"
#include "engine/scene/Stage.h"

#include <cmath>
#include <limits>

using engine::Color4F;
using engine::Size;
using engine::Vec2;

namespace {

constexpr int above = std::numeric_limits<int>::max(); // all other children

// Stands in for missing widths as well as heights, so the default rectangle of a node without a
// size is square: with a design height of 720, a part of 0.05 gives 36 by 36.
float designHeight() { return engine::Stage::get().screen().getDesignSize().height; }
// Shapes of nodes without a size would be nowhere to be seen.
float orPartOfScreen(float length, float part) { return length < 1 ? part * designHeight() : length; }

// Must pass before at is called, which expects an int map with the key in it.
bool holds(const BValue& info, std::initializer_list<int> keys) {
    if (!info.checkType(BValue::INT_MAP)) return false;
    return std::all_of(keys.begin(), keys.end(), [&](int key) { return info.getValueIntMap().contains(key); });
}

float at(const BValue& info, int key) { return info.getValueIntMap().at(key).getFloat(); }

} // namespace

BDrawNode::BDrawNode() = default;
BDrawNode::~BDrawNode() = default;

bool BDrawNode::init() {
    const bool sound = Node::init();
    if (renderer_) return sound;
    renderer_ = engine::DrawNode::create(2);
    renderer_->setCascadeOpacity(true);
    renderer_->setCascadeColor(true);
    Node::addChild(renderer_, above);
    return sound;
}

void BDrawNode::removeAllChildren(bool cleanup) {
    Node::removeAllChildren(cleanup);
    // The call above removed the renderer along with the rest. renderer_ holds a reference of its
    // own, so the same one can be put back with its drawing.
    Node::addChild(renderer_, above);
}

void BDrawNode::setDrawType(eDrawNodeType type) {
    // Returning early is what keeps an edited shape when the same type is set again.
    if (type_ == type) return;
    type_ = type;
    if (type == DNT_RECT) resetRect();
    if (type == DNT_CIRCLE) resetCircle();
    if (type == DNT_POLY) resetPoly();
    redrawRenderer();
}

void BDrawNode::setIsSolidDraw(bool solid) {
    solid_ = solid;
    redrawRenderer();
}

void BDrawNode::setIsDrawVisible(bool visible) {
    drawVisible_ = visible;
    redrawRenderer();
}

void BDrawNode::setDrawColor(const Color4F& color) {
    drawColor_ = color;
    redrawRenderer();
}

void BDrawNode::setDrawSegments(int segments) {
    segments_ = segments;
    // Only circles are drawn with segments.
    if (type_ == DNT_CIRCLE) redrawRenderer();
}

void BDrawNode::setDrawInfo(const BValue& info) {
    info_ = info;
    redrawRenderer();
}

// --- Shapes

void BDrawNode::resetRect() {
    // Like the other resets, this changes only the info; a caller from outside has to call
    // redrawRenderer to see it.
    const Size& size = getContentSize();
    info_ = BValue::IntMap{{0, 0.0f}, {1, 0.0f}, {2, orPartOfScreen(size.width, 0.05f)}, {3, orPartOfScreen(size.height, 0.05f)}};
}

void BDrawNode::resetCircle() {
    const Size& size = getContentSize();
    // The smaller side is the diameter: 200 by 100 gives the middle (100, 50) and a radius of 50.
    const float side = orPartOfScreen(std::min(size.width, size.height), 0.1f);
    info_ = BValue::IntMap{{0, size.width / 2}, {1, size.height / 2}, {4, side / 2}};
}

void BDrawNode::resetPoly() {
    const double w = orPartOfScreen(getContentSize().width, 0.05f), h = orPartOfScreen(getContentSize().height, 0.05f);
    // A rectangle set in by a twentieth on each side: 200 by 100 gives (10, 5), (10, 95), (190,
    // 95) and (190, 5).
    info_ = BValue::Vector{0.05 * w, 0.05 * h, 0.05 * w, 0.95 * h, 0.95 * w, 0.95 * h, 0.95 * w, 0.05 * h};
}

// Walks the numbers of a shape with the length that each is a part of.
template <class Change> void BDrawNode::scaleInfo(BValue& info, Change&& change) const {
    const Size& size = getContentSize();
    // Sides below 1 count as 1, so that the division in getRelativeDrawInfo has no zero to meet
    // here.
    const float w = std::max(size.width, 1.0f), h = std::max(size.height, 1.0f);
    if (type_ == DNT_POLY && info.checkType(BValue::VECTOR)) {
        auto& numbers = info.getValueVector();
        // Even places are x and go with the width, odd ones are y and go with the height: at 200
        // by 100, the parts 0.5, 0.5 become 100, 50.
        for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = change(numbers[i].getFloat(), i % 2 ? h : w);
    }
    if (!info.checkType(BValue::INT_MAP)) return;
    auto& numbers = info.getValueIntMap();
    if (type_ == DNT_RECT)
        for (const auto& [key, length] : {std::pair(0, w), {1, h}, {2, w}, {3, h}}) numbers[key] = change(numbers[key].getFloat(), length);
    // Both of a circle's coordinates are parts of the width: stored views were made so.
    if (type_ == DNT_CIRCLE)
        for (const auto& [key, length] : {std::pair(0, size.width), {1, size.width}, {4, std::max(1.0f, std::min(size.width, size.height))}}) numbers[key] = change(numbers[key].getFloat(), length);
}

void BDrawNode::setRelativeDrawInfo(const BValue& info) {
    info_ = info;
    // Reads the current type and content size, so both must be set before. The result is absolute,
    // and a later change of size doesn't rescale it.
    scaleInfo(info_, [](float part, float length) { return part * length; });
    redrawRenderer();
}

BValue BDrawNode::getRelativeDrawInfo() const {
    BValue info = info_;
    // The middle of a circle goes with the bare width, which may be 0; its numbers then come back
    // as they are.
    scaleInfo(info, [](float number, float length) { return length != 0 ? number / length : number; });
    return info;
}

// --- Drawing

Color4F BDrawNode::shownColor() const {
    Color4F color = drawColor_;
    // Only the alpha goes to zero; the shape is still drawn, which keeps it usable as a stencil.
    if (!drawVisible_) color.a = 0;
    return color;
}

void BDrawNode::redrawRenderer() {
    // Comes first so that the old shape doesn't remain below the new one; with DNT_NONE nothing
    // follows it.
    clearRenderer();
    if (type_ == DNT_RECT) redrawRect();
    if (type_ == DNT_CIRCLE) redrawCircle();
    if (type_ == DNT_POLY) redrawPoly();
}

void BDrawNode::clearRenderer() {
    if (renderer_) renderer_->clear();
}

void BDrawNode::redrawRect() {
    if (!renderer_ || !holds(info_, {0, 1, 2, 3})) return;
    const Vec2 corner(at(info_, 0), at(info_, 1)), opposite(at(info_, 2), at(info_, 3));
    if (solid_) renderer_->drawSolidRect(corner, opposite, shownColor());
    else renderer_->drawRect(corner, opposite, shownColor());
}

void BDrawNode::redrawCircle() {
    if (!renderer_ || !holds(info_, {0, 1, 4})) return;
    const Vec2 center(at(info_, 0), at(info_, 1));
    if (solid_) renderer_->drawSolidCircle(center, at(info_, 4), segments_, shownColor());
    else renderer_->drawCircle(center, at(info_, 4), segments_, shownColor());
}

std::vector<Vec2> BDrawNode::polygon() const {
    std::vector<Vec2> corners;
    // A list with an odd count has an x without a y and is refused whole, so callers see the same
    // empty result as for no polygon.
    if (!info_.checkType(BValue::VECTOR) || info_.getValueVector().size() % 2 != 0) return corners;
    const auto& numbers = info_.getValueVector();
    for (size_t i = 0; i < numbers.size(); i += 2) corners.emplace_back(numbers[i].getFloat(), numbers[i + 1].getFloat());
    return corners;
}

void BDrawNode::redrawPoly() {
    const std::vector<Vec2> points = polygon();
    if (!renderer_ || points.empty()) return;
    if (solid_) renderer_->drawSolidPolygon(points, shownColor());
    else renderer_->drawPolygon(points, true, shownColor());
}

// --- Hit tests

bool BDrawNode::checkTouchPos(const Vec2& point) const {
    switch (type_) {
    case DNT_RECT: return checkTouchInRect(point);
    case DNT_CIRCLE: return checkTouchInCircle(point);
    case DNT_POLY: return checkTouchInPoly(point);
    default: return false;
    }
}

bool BDrawNode::checkTouchWorldPos(const Vec2& point) const {
    // A point that has no place on this node is a miss.
    const auto place = engine::placeOn(*this, point);
    return place && checkTouchPos(*place);
}

bool BDrawNode::checkTouchInRect(const Vec2& point) const {
    if (!holds(info_, {0, 1, 2, 3})) return false;
    const float x0 = at(info_, 0), y0 = at(info_, 1), x1 = at(info_, 2), y1 = at(info_, 3);
    // The corners may come in either order, so the rectangle is built from the lesser ones: (50,
    // 40) and (10, 80) give the origin (10, 40) and a size of 40 by 40.
    return engine::Rect(std::min(x0, x1), std::min(y0, y1), std::fabs(x0 - x1), std::fabs(y0 - y1)).contains(point);
}

bool BDrawNode::checkTouchInCircle(const Vec2& point) const {
    // The edge is outside: with the middle (100, 50) and a radius of 50, (149, 50) hits and (150,
    // 50) misses.
    return holds(info_, {0, 1, 4}) && point.distance({at(info_, 0), at(info_, 1)}) < at(info_, 4);
}

bool BDrawNode::checkTouchInPoly(const Vec2& point) const {
    const auto corners = polygon();
    return !corners.empty() && BCommonHelper::pnpoly(corners, point);
}
