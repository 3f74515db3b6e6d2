/*
 * Finds the places for items in a zone made of up to one template per quarter, and tells where
 * each lies and what it touches. Places are read from the node tree of the view, by skin, group,
 * parent and node, and keep pointers into it, so the view must outlive them. Positions are shares
 * of the enclosing node, and the helpers turn them step by step into the space of the zone. The
 * tests for dead zones and collisions work on the places gathered this way.
 */
#include "Classes/Memories/Spawning/ZoneLayout.h"

#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/BGDTypes.h"
#include "corvel/view/adapters/NANode.h"

#include <algorithm>

using engine::Rect;
using engine::Size;
using engine::Vec2;

namespace {

constexpr int viewWidthParam = 2, viewHeightParam = 3;

// By eMemoryTemplatePos, less one. The last is the HUD's, which a square screen has elsewhere.
constexpr const char* deadZones[][3] = {{"cr_ds_up", "cr_ds_left", "cr_ds_pause"},
                                        {"cr_ds_up", "cr_ds_right", "cr_ds_energy"},
                                        {"cr_ds_down", "cr_ds_left", "cr_ds_ui_right"},
                                        {"cr_ds_down", "cr_ds_right", "cr_ds_ui_left"}};

const sBGDNodeInfo* childOf(const sBGDChildrenInfo& children, const std::string& name) {
    const auto found = children.nodes.find(name);
    return found != children.nodes.end() ? &found->second : nullptr;
}

// A missing adapter or parameter counts as 0, so callers can't tell it from a real 0.
float paramOf(const sBGDNodeInfo& node, int adapter, int param) {
    const auto group = node.params.find(adapter);
    return group != node.params.end() && group->second.contains(param) ? group->second.at(param).getFloat() : 0;
}

Vec2 scaled(const Vec2& share, const Size& size) { return {share.x * size.width, share.y * size.height}; }
Rect around(const Vec2& middle, const Size& size) { return {middle - size.toVec() / 2, size}; }

// Of a node that lies in another, which is held by its middle; in the space of that one's parent.
Vec2 positionIn(const sBGDNodeInfo& outer, const sBGDNodeInfo& inner) {
    // Shares run from the corner, but the outer node is placed by its middle, hence the half. With
    // the outer node at 0.5 and 0.4 wide, an inner one at 0.75 lies at 0.5 + 0.25 * 0.4 = 0.6.
    const Vec2 fromMiddle = ZoneLayout::getPercPositionFromBGDInfo(inner) - Vec2(0.5f, 0.5f);
    return ZoneLayout::getPercPositionFromBGDInfo(outer) + scaled(fromMiddle, ZoneLayout::getSizeFromNodeBGDInfo(outer));
}

bool isRight(eMemoryTemplatePos cell) { return cell == MTP_TOP_RIGHT || cell == MTP_BOTTOM_RIGHT; }
bool isTop(eMemoryTemplatePos cell) { return cell == MTP_TOP_LEFT || cell == MTP_TOP_RIGHT; }
eMemoryTemplatePos cellAt(bool right, bool top) { return top ? (right ? MTP_TOP_RIGHT : MTP_TOP_LEFT) : (right ? MTP_BOTTOM_RIGHT : MTP_BOTTOM_LEFT); }

} // namespace

ZoneLayout::ZoneLayout(const sBGDNodeInfo* view, std::vector<sMemoriesHOTemplateInfo> templates) : view_(view), templates_(std::move(templates)) {
    // There is one cell per quarter, so further templates are dropped.
    if (templates_.size() > std::size(quarters)) templates_.resize(std::size(quarters));
}

Size ZoneLayout::getSizeFromNodeBGDInfo(const sBGDNodeInfo& node) {
    // A node with its own node parameters is measured by them, any other by those of its view.
    if (node.params.contains(NT_NODE)) return {paramOf(node, NT_NODE, NP_RCS_WIDTH), paramOf(node, NT_NODE, NP_RCS_HEIGHT)};
    return {paramOf(node, NT_BGD_VIEW, viewWidthParam), paramOf(node, NT_BGD_VIEW, viewHeightParam)};
}

Vec2 ZoneLayout::getPercPositionFromBGDInfo(const sBGDNodeInfo& node) { return {paramOf(node, NT_NODE, NP_RPOS_X), paramOf(node, NT_NODE, NP_RPOS_Y)}; }
int ZoneLayout::getLayerFromBgdInfo(const sBGDNodeInfo& node) { return static_cast<int>(paramOf(node, NT_NODE, NP_LAYER)); }

// --- Templates

eHOTemplateID ZoneLayout::getTemplateID() const {
    // The first template with an id other than 0 speaks for the zone. 0 means that there is none.
    const auto found = std::ranges::find_if(templates_, &sMemoriesHOTemplateInfo::templateId);
    return found != templates_.end() ? found->templateId : 0;
}

const sBGDChildrenInfo* ZoneLayout::findSkin(const std::string& skin) const { return view_ && view_->skins.contains(skin) ? &view_->skins.at(skin) : nullptr; }

const sBGDNodeInfo* ZoneLayout::findBackground(const std::string& skin) const {
    if (const sBGDChildrenInfo* children = findSkin(skin))
        for (const auto& [name, node] : children->nodes)
            if (name.find("back") != std::string::npos) return &node;
    return nullptr;
}

eMemoryTemplatePos ZoneLayout::cellOf(const sMemoriesHOTemplateInfo& info) const {
    const Vec2& own = info.backgroundPosition;
    // Found by comparing backgrounds: right if any other lies further left, top if none lies
    // higher. A template on its own is therefore top left.
    return cellAt(std::ranges::any_of(templates_, [&](const auto& other) { return other.backgroundPosition.x < own.x; }),
                  std::ranges::none_of(templates_, [&](const auto& other) { return other.backgroundPosition.y > own.y; }));
}

Vec2 ZoneLayout::offsetOf(eMemoryTemplatePos cell) const {
    // A view without this skin keeps them among its own children.
    const auto partOf = [](const sBGDNodeInfo* whole, const char* name) {
        return whole ? childOf(BGDManagerHelper::getChildrenInfo(*whole, "DEFAULT"), name) : nullptr;
    };
    // Cells count from 1 and the table from 0. If a part isn't found, null is passed along and the
    // offset becomes zero.
    const sBGDNodeInfo *zone = partOf(view_, quarters[cell - 1].zone), *background = partOf(zone, quarters[cell - 1].background);
    return background ? positionIn(*zone, *background) : Vec2();
}

std::optional<Vec2> ZoneLayout::getAnimationPosition(const std::string& skin, eMemoryTemplatePos cell) const {
    const sBGDNodeInfo* background = findBackground(skin);
    const sBGDNodeInfo* mark = background ? childOf(background->children, "anim_scn") : nullptr;
    if (!mark) return {};
    // The offset already holds the position of the quarter's background, so that of the skin's own
    // background is taken off, or it would count twice.
    return offsetOf(cell) + positionIn(*background, *mark) - getPercPositionFromBGDInfo(*background);
}

// --- Places

SpawnPlaces ZoneLayout::getAllPossibleItems(float low, float high) const {
    SpawnPlaces places;
    for (const sMemoriesHOTemplateInfo& info : templates_) {
        const std::string skin = info.getSkinStr(), suffix = "_" + std::to_string(info.templateId);
        for (const char* groupName : {"single", "multiple"}) {
            const sBGDNodeInfo* group = findSkin(skin) ? childOf(*findSkin(skin), groupName) : nullptr;
            if (!group) continue;
            const Size whole = getSizeFromNodeBGDInfo(*group);
            for (const auto& [parentName, parent] : group->children.nodes)
                for (const auto& [id, node] : parent.children.nodes) {
                    // For template 7, "vase_7" gives the name "vase", while "vase_17" and
                    // "vase_7_top" are passed over. The check of the length rules out an empty
                    // name and keeps the subtraction from wrapping around.
                    if (id.size() <= suffix.size() || id.find(suffix) != id.size() - suffix.size()) continue;
                    sHOSpawnInfo& place = places.emplace_back(sHOSpawnInfo{id.substr(0, id.size() - suffix.size()), skin, {id}, &node, group});
                    const Size size = getSizeFromNodeBGDInfo(node);
                    const float area = size.width * size.height, wholeArea = whole.width * whole.height;
                    // Both bounds belong to the outer classes. In a group with an area of 10000,
                    // and with 0.02 and 0.08, an area up to 200 is small, one from 800 on is
                    // large, and the rest is medium.
                    place.sizeClass = area <= low * wholeArea ? "small" : area >= high * wholeArea ? "large" : "medium";
                    // Must be set before positionOf, which reads the cell to find the offset.
                    place.cell = cellOf(info);
                    place.zonePosition = positionOf(place, node);
                }
        }
    }
    return places;
}

// A mirrored scene is turned over as a whole, so nothing in it changes places.
Vec2 ZoneLayout::positionOf(const sHOSpawnInfo& place, const sBGDNodeInfo& itemOrPiece) const {
    const sBGDNodeInfo* background = findBackground(place.skin);
    // From the group's space to that of the zone: the skin's own background is taken away and the
    // one of the quarter put in its place.
    return positionIn(*place.group, itemOrPiece) + offsetOf(place.cell) - (background ? getPercPositionFromBGDInfo(*background) : Vec2());
}

const sBGDNodeInfo* ZoneLayout::getPiece(const sHOSpawnInfo& place, const std::string& suffix) {
    // A piece is named after its place with a suffix added, and may lie under any parent of the
    // same group.
    const std::string name = place.id() + suffix;
    for (const auto& [parentName, parent] : place.group->children.nodes)
        if (const sBGDNodeInfo* piece = childOf(parent.children, name)) return piece;
    return nullptr;
}

// Where a skin doesn't say what is covered, all of it may be.
bool ZoneLayout::isInDeadZone(const sHOSpawnInfo& place, bool mirrored, bool squareScreen) const {
    const Rect item = around(positionIn(*place.group, *place.nodeInfo), getSizeFromNodeBGDInfo(*place.nodeInfo));
    // The scene is turned over but the screen's parts are not, so a mirrored top left place is
    // checked against the zones of the top right.
    const auto& names = deadZones[cellAt(isRight(place.cell) != mirrored, isTop(place.cell)) - 1];
    for (const char* const& name : names) {
        // The third name is told from the others by its address, so the loop has to go by
        // reference. The skin must be one of this view, as it is used without a check.
        const sBGDNodeInfo* node = childOf(*findSkin(place.skin), squareScreen && &name == &names[2] ? name + std::string("_sq") : name);
        if (!node) return true;
        const Vec2 middle = getPercPositionFromBGDInfo(*node);
        // The zone is mirrored instead of the item: one with its middle at 0.9 is tested at 0.1.
        if (item.intersects(around({mirrored ? 1 - middle.x : middle.x, middle.y}, getSizeFromNodeBGDInfo(*node)))) return true;
    }
    return false;
}

bool ZoneLayout::checkItemsCollision(const sHOSpawnInfo& one, const sHOSpawnInfo& other, float factor) {
    const auto boxOf = [factor](const sHOSpawnInfo& place) {
        const Size whole = getSizeFromNodeBGDInfo(*place.group), size = getSizeFromNodeBGDInfo(*place.nodeInfo) * factor;
        // Adds 1 for a right or a top quarter, so that equal shares in different quarters don't
        // meet: 0.1 in a left one stays 0.1, in a right one it becomes 1.1.
        const Vec2 quarter(isRight(place.cell), isTop(place.cell));
        return Rect(scaled(getPercPositionFromBGDInfo(*place.nodeInfo) + quarter, whole), {size.width / whole.width, size.height / whole.height});
    };
    return boxOf(one).intersects(boxOf(other));
}
