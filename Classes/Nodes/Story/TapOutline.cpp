/*
 * Answers whether a world point hits a node, by its polygon or its content rectangle; prepare has
 * to run before find or contains.
 */
#include "Classes/Nodes/Story/TapOutline.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/scene/Plane.h"

namespace tapOutline {

void prepare(engine::Node& node) {
    if (NModulePolygons* polygons = BGDHelper::getModulePolygons(&node, false)) polygons->convertPercentToOriginalPolyMap(true);
}

const BGDPoly* find(engine::Node& node) {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(&node, false);
    if (!polygons || !polygons->isPolyExists("POLY")) return nullptr;
    const BGDPoly& outline = polygons->getPoly("POLY");
    // Points into the module's own data, so it isn't for keeping.
    return outline.empty() ? nullptr : &outline;
}

bool contains(engine::Node& node, const engine::Vec2& world) {
    const auto place = engine::placeOn(node, world);
    if (!place) return false;
    const BGDPoly* outline = find(node);
    // For a node of 100 by 50 without a polygon, (30, 40) is inside and (30, 60) isn't.
    return outline ? BCommonHelper::pnpoly(*outline, *place) : engine::Rect({}, node.getContentSize()).contains(*place);
}

} // namespace tapOutline
