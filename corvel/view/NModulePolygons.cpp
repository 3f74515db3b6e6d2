/*
 * Parses, tests and converts a node's named polygons. Hit tests use only the polygons in points,
 * so fractions must be converted before they count. Both conversions read the node's current size
 * and do nothing without a node.
 */
#include "corvel/view/NModulePolygons.h"

#include "corvel/game/BCommonHelper.h"

using engine::Size;
using engine::Vec2;

void NModulePolygons::addPoly(const std::string& name, const std::string& text) { polies_[name] = BCommonHelper::getPolyFromString(text); }
void NModulePolygons::addPercentPoly(const std::string& name, const std::string& text) { percentPolies_[name] = BCommonHelper::getPolyFromString(text); }

bool NModulePolygons::isPointInPoly(const std::string& name, const Vec2& point) const {
    const auto found = polies_.find(name);
    // An unknown name counts as not hit.
    return found != polies_.end() && BCommonHelper::pnpoly(found->second, point);
}

// Overlapping polygons are all reported, in the order of their names.
std::vector<std::string> NModulePolygons::getPolyIDsForPoint(const Vec2& point) const {
    std::vector<std::string> names;
    for (const auto& [name, poly] : polies_)
        if (BCommonHelper::pnpoly(poly, point)) names.push_back(name);
    return names;
}

void NModulePolygons::clearPolyMaps() {
    polies_.clear();
    percentPolies_.clear();
}

void NModulePolygons::convertPercentToOriginalPolyMap(bool clear) {
    if (!getTargetNode()) return;
    const Size& size = getTargetNode()->getContentSize();
    for (const auto& [name, percent] : percentPolies_) {
        BGDPoly poly;
        for (const Vec2& point : percent) poly.emplace_back(point.x * size.width, point.y * size.height);
        // Replaces the polygon of the same name and leaves others alone. On a node of 200 by 100
        // the fraction (0.5, 0.25) becomes (100, 25).
        polies_[name] = std::move(poly);
    }
    // Once cleared, a later change of size has no fractions to convert from.
    if (clear) percentPolies_.clear();
}

void NModulePolygons::convertOriginalToPercentPolyMap() {
    if (!getTargetNode()) return;
    const Size& size = getTargetNode()->getContentSize();
    constexpr float smallest = 0x1p-23f;
    // Stops before the division, so the stored fractions survive a node without size.
    if (size.width <= smallest || size.height <= smallest) return;
    for (const auto& [name, poly] : polies_) {
        BGDPoly percent;
        for (const Vec2& point : poly) percent.emplace_back(point.x / size.width, point.y / size.height);
        percentPolies_[name] = std::move(percent);
    }
}
