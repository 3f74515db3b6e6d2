#include "corvel/game/BCommonHelper.h"

#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/value/BValue.h"
#include "engine/files/Files.h"

#include <cstdio>

using engine::Color3;
using engine::Node;
using engine::Size;
using engine::Vec2;

namespace {

constexpr float smallest = 0x1p-23f;

const BConfiguration& configuration() { return *BGameManager::getInstance()->getConfiguration(); }

// A size of the reference's height and the ratio's shape, or of its width.
float widthOf(const Size& reference, const Size& shape) { return reference.height / shape.height * shape.width; }
float heightOf(const Size& reference, const Size& shape) { return reference.width / shape.width * shape.height; }

float divided(float value, float by) { return by > smallest ? value / by : value; }

float number(const std::string& text) { return BValue(text).getFloat(); }

// For sizes the design area counts when the flag is off, unlike for positions.
Size scaleOfSizes(const Size& reference, bool ears) {
    const BConfiguration& c = configuration();
    if (!ears && c.checkResolutionEarsPolicy(REP_SIDES)) return {widthOf(reference, c.getGameDesignSize()), reference.height};
    if (!ears && c.checkResolutionEarsPolicy(REP_TOP_BOTTOM)) return {reference.width, heightOf(reference, c.getGameDesignSize())};
    return reference;
}

float fontSide() {
    const BConfiguration& c = configuration();
    return c.checkResolutionEarsPolicy(REP_TOP_BOTTOM) ? c.getGLViewDesignSize().width : c.getGLViewDesignSize().height;
}

} // namespace

// --- Positions

Vec2 BCommonHelper::absolutePos(const Vec2& relative, const Size& reference, bool ears) {
    const BConfiguration& c = configuration();
    if (ears && c.checkResolutionEarsPolicy(REP_SIDES)) return {widthOf(reference, c.getGameDesignSize()) * relative.x, relative.y * reference.height};
    if (ears && c.checkResolutionEarsPolicy(REP_TOP_BOTTOM)) {
        const float height = heightOf(c.getGLViewDesignSize(), c.getGameDesignSize());
        return {relative.x * reference.width, height * relative.y - (height - reference.height) / 2};
    }
    return {relative.x * reference.width, relative.y * reference.height};
}

Vec2 BCommonHelper::percentPos(const Vec2& absolute, const Size& reference, bool) {
    const BConfiguration& c = configuration();
    Vec2 position = absolute;
    Size divisor = reference;
    if (c.checkResolutionEarsPolicy(REP_SIDES)) {
        divisor.width = widthOf(reference, c.getGameDesignRatio());
        position.x -= (reference.width - divisor.width) / 2;
    } else if (c.checkResolutionEarsPolicy(REP_TOP_BOTTOM)) {
        divisor.height = heightOf(reference, c.getGameDesignRatio());
        position.y -= (reference.height - divisor.height) / 2;
    }
    return {divided(position.x, divisor.width), divided(position.y, divisor.height)};
}

Vec2 BCommonHelper::absolutePos(const Vec2& relative, bool ears) { return absolutePos(relative, configuration().getGLViewDesignSize(), ears); }
Vec2 BCommonHelper::absolutePos(const Vec2& relative, const Node* reference, bool ears) {
    return reference ? absolutePos(relative, reference->getContentSize(), ears) : Vec2();
}
Vec2 BCommonHelper::percentPos(const Vec2& absolute, bool ears) { return percentPos(absolute, configuration().getGLViewDesignSize(), ears); }
Vec2 BCommonHelper::percentPos(const Vec2& absolute, const Node* reference, bool ears) {
    return reference ? percentPos(absolute, reference->getContentSize(), ears) : absolute;
}

// --- Sizes

Size BCommonHelper::absoluteSize(const Size& relative, const Size& reference, bool ears) {
    const Size scale = scaleOfSizes(reference, ears);
    return {relative.width * scale.width, relative.height * scale.height};
}

Size BCommonHelper::percentSize(const Size& absolute, const Size& reference, bool ears) {
    const Size scale = scaleOfSizes(reference, ears);
    return {divided(absolute.width, scale.width), divided(absolute.height, scale.height)};
}

Size BCommonHelper::absoluteSize(const Size& relative, bool ears) { return absoluteSize(relative, configuration().getGLViewDesignSize(), ears); }
Size BCommonHelper::absoluteSize(const Size& relative, const Node* reference, bool ears) {
    return reference ? absoluteSize(relative, reference->getContentSize(), ears) : Size();
}
Size BCommonHelper::percentSize(const Size& absolute, bool ears) { return percentSize(absolute, configuration().getGLViewDesignSize(), ears); }
Size BCommonHelper::percentSize(const Size& absolute, const Node* reference, bool ears) {
    return reference ? percentSize(absolute, reference->getContentSize(), ears) : Size();
}

float BCommonHelper::absoluteFontSize(float relative) { return fontSide() * relative / configuration().getFontScaleCoef(); }
float BCommonHelper::percentFontSize(float absolute) { return configuration().getFontScaleCoef() * absolute / fontSide(); }

// --- Texts

Vec2 BCommonHelper::vec2FromString(const std::string& text) {
    const size_t blank = text.find(' ');
    return blank == std::string::npos ? Vec2() : Vec2(number(text.substr(0, blank)), number(text.substr(blank)));
}

Size BCommonHelper::sizeFromString(const std::string& text) { return Size(vec2FromString(text)); }

std::string BCommonHelper::stringFromSize(const Size& size) {
    BValue text;
    text.initWithFormat("%4f %4f", size.width, size.height);
    return text.getString();
}

Color3 BCommonHelper::color3BFromString(const std::string& text) {
    const auto part = [](const std::string& piece) { return BValue(piece).getByte(); };
    const size_t first = text.find(' ');
    if (first == std::string::npos) return {0, 0, 0};
    const size_t second = text.find(' ', first + 1);
    if (second == std::string::npos) return {part(text.substr(0, first)), 0, 0};
    return {part(text.substr(0, first)), part(text.substr(first + 1, second - first - 1)), part(text.substr(second))};
}

BCommonHelper::Poly BCommonHelper::getPolyFromString(const std::string& text) {
    Poly poly;
    const auto tokens = getSplitStringsVecWithSeparator(text, ",");
    for (size_t i = 0; i < tokens.size(); i += 2) poly.emplace_back(number(tokens[i]), i + 1 < tokens.size() ? number(tokens[i + 1]) : 0);
    return poly;
}

std::string BCommonHelper::getStringFromPoly(const Poly& poly) {
    std::string text;
    for (const Vec2& point : poly) {
        BValue pair;
        pair.initWithFormat("%s%.4f,%.4f", text.empty() ? "" : ",", point.x, point.y);
        text += pair.getString();
    }
    return text;
}

bool BCommonHelper::pnpoly(const Poly& poly, const Vec2& point) {
    bool inside = false;
    for (size_t i = 0, j = poly.size() - 1; i < poly.size(); j = i++) {
        const Vec2 &a = poly[i], &b = poly[j];
        const bool spans = (a.y <= point.y && point.y < b.y) || (b.y <= point.y && point.y < a.y);
        if (spans && point.x > a.x + (point.y - a.y) * (b.x - a.x) / (b.y - a.y)) inside = !inside;
    }
    return inside;
}

bool BCommonHelper::pnpoly(const Poly* poly, float x, float y) { return poly && pnpoly(*poly, {x, y}); }

std::vector<std::string> BCommonHelper::getSplitStringsVecWithSeparator(const std::string& text, const std::string& separator, bool skipLast) {
    std::vector<std::string> pieces;
    size_t begin = 0;
    for (size_t end; !separator.empty() && (end = text.find(separator, begin)) != std::string::npos; begin = end + separator.size())
        pieces.push_back(text.substr(begin, end - begin));
    if (!skipLast) pieces.push_back(text.substr(begin));
    return pieces;
}

std::string BCommonHelper::replaceString(const std::string& text, const std::string& searched, const std::string& replacement) {
    std::string copy = text;
    replaceString(copy, searched, replacement);
    return copy;
}

void BCommonHelper::replaceString(std::string& text, const std::string& searched, const std::string& replacement) {
    if (searched.empty()) return;
    // What was put in is not searched again.
    for (size_t at = 0; (at = text.find(searched, at)) != std::string::npos; at += replacement.size()) text.replace(at, searched.size(), replacement);
}

std::string BCommonHelper::trimSearchPath(const std::string& path) {
    for (const std::string& searchPath : engine::Files::get().searchPaths())
        if (path.starts_with(searchPath)) return path.substr(searchPath.size());
    return path;
}

// --- Nodes

bool BCommonHelper::checkNodeType(const Node* node, int type) {
    constexpr int custom = 1000;
    return node && std::min(node->getTypeID(), custom) == type;
}

void BCommonHelper::changeParentNode(Node* node, Node* parent) {
    if (!node || !parent) return;
    const engine::RefPtr<Node> alive(node);
    node->removeFromParent(false);
    parent->addChild(alive, node->getLocalZ());
}

void BCommonHelper::adjustNodeToSize(Node* node, const Size& size) {
    if (!node) return;
    const auto [x, y] = getAdjustScaleToSize(node->getContentSize(), size);
    if (node->getContentSize().width > 0) node->setScaleX(x);
    if (node->getContentSize().height > 0) node->setScaleY(y);
}

void BCommonHelper::adjustNodeToSizeProportionally(Node* node, const Size& size, bool onlyShrink) {
    if (!node) return;
    const Size& content = node->getContentSize();
    if (content.width > 0 && content.height > 0) node->setScale(getAdjustScaleToSizeProportionally(content, size, onlyShrink));
}

// An object without a size can't be fitted: 0.
std::pair<float, float> BCommonHelper::getAdjustScaleToSize(const Size& size, const Size& target) {
    return {size.width > 0 ? target.width / size.width : 0, size.height > 0 ? target.height / size.height : 0};
}

float BCommonHelper::getAdjustScaleToSizeProportionally(const Size& size, const Size& target, bool onlyShrink) {
    const auto [x, y] = getAdjustScaleToSize(size, target);
    const float scale = std::min(x, y);
    return onlyShrink ? std::min(scale, 1.0f) : scale;
}
