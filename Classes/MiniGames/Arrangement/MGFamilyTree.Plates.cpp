/*
 * Measures the frame, cuts the picture into plates and draws the borders of each plate. The
 * parameters must be read first, because the cell size and grid origin found there place
 * everything else. The table of plate numbers then gives each plate its target cells, and the
 * sprites of those cells are moved into layers that travel together. Each outer side gets its
 * possible edges once, at setup; later moves only switch them on or off. An edge remembers the
 * index of its piece, so the order of a plate's cells must stay the same wherever the plate lies.
 */
#include "Classes/MiniGames/Arrangement/MGFamilyTree.h"
#include "Classes/Nodes/QVDragItemExt.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/render/Sprite.h"

#include <algorithm>

using namespace sessions;
using engine::Node;
using engine::Vec2;

// --- The frame. The first cell's picture gives the size of all.

void MGFamilyTree::initMGParams() {
    param("rows_max").into(rowsMax_);
    param("cols_max").into(colsMax_);
    param("template_return_speed").into(returnSpeed_);
    if (const auto* offset = nodeOf<QVDragItemExt>("offset")) dragOffset_ = offset->getOffsets();
    if (const auto* first = nodeOf<engine::Sprite>("0_0")) cellSize_ = first->getCenterRect().size;
    // Both thresholds are shares of the cell's width, the vertical one too, so the size must be
    // known by now: a width of 80 and a ratio of 0.5 give 40.
    if (float ratio = 0; param("delta_y_ratio").into(ratio)) verticalDragThreshold_ = cellSize_.width * ratio;
    if (float ratio = 0; param("delta_x_ratio").into(ratio)) horizontalSwipeThreshold_ = cellSize_.width * ratio;
    boxCenters_ = {getNodePos("left_box_center"), getNodePos("right_box_center")};

    // On whole points, or the seams between the pieces would show.
    const auto steps = static_cast<float>(std::max(1, param("aligment_sensitivity").valueOr(1)));
    // With 2 steps to a point, 10.3 becomes round(20.6) / 2 = 10.5. Steps are at least 1, which
    // also rules out a division by zero.
    const Vec2 place = Vec2(std::round(tapZone_->getPositionX() * steps), std::round(tapZone_->getPositionY() * steps)) / steps;
    for (Node* node : {tapZone_, nodeOf("empty_canvas")})
        if (node) node->setContentSize({cellSize_.width * static_cast<float>(colsMax_), cellSize_.height * static_cast<float>(rowsMax_)});
    for (Node* node : {tapZone_, nodeOf("empty_canvas"), nodeOf("anim_lines")})
        if (node) node->setPosition(place);
    // Read last, since the bounding box depends on the size and position set just above.
    gridOrigin_ = tapZone_->getBoundingBox().origin;
}

// The mean of the cells' centres, which for an uneven shape is not the middle of its box. The list
// must not be empty, as the sum is divided by its size. With cells of 100 by 100, {0,0} and {0,1}
// give (100, 50) from the origin.
Vec2 MGFamilyTree::centerOf(const Cells& cells) const {
    Vec2 sum;
    for (const Square cell : cells) sum += {cellSize_.width * (static_cast<float>(cell.col) + 0.5f), cellSize_.height * (static_cast<float>(cell.row) + 0.5f)};
    return gridOrigin_ + sum / static_cast<float>(cells.size());
}

// The reverse of dragging, where a held plate lies at the touch plus dragOffset_: for a centre of
// (100, 50) and an offset of (0, 30) the touch has to be at (100, 20).
Vec2 MGFamilyTree::getGrip(const Cells& cells) const { return root_->convertToWorldSpace(centerOf(cells) - dragOffset_); }

void MGFamilyTree::initPlayfield() {
    const auto numbers = param("plates").valueOr(std::vector<std::vector<int>>()); // the top row first
    // Leaving here keeps the list of plates empty, which the opening code takes as a failure. The
    // check on the row count also keeps the index into numbers in range.
    if (std::ssize(numbers) != rowsMax_ || cellSize_.width <= 0 || cellSize_.height <= 0) return;
    for (int row = 0; row < rowsMax_; ++row)
        for (int col = 0; col < colsMax_; ++col) {
            const Square cell{row, col};
            auto* sprite = nodeOf<engine::Sprite>(cell.name());
            // A cell without a sprite joins no plate, so setUpPlate can count on a node for each
            // of its cells.
            if (!sprite) continue;
            sprite->setStretched(true);
            sprite->setContentSize(cellSize_);
            sprite->setPosition(centerOf({cell}));
            if (Node* background = sprite->getChildByName("background")) background->setContentSize(cellSize_);
            // Rows here count from the origin's side, so with three rows, row 0 reads numbers[2].
            const std::vector<int>& line = numbers[static_cast<size_t>(rowsMax_ - 1 - row)];
            // The number 0 means no plate, and a line of the wrong length counts as all zeros.
            // Cells are added row by row, the order in which loadMGState gathers them too.
            if (const int id = std::ssize(line) == colsMax_ ? line[static_cast<size_t>(col)] : 0) stack_.plates[id].targetCells.push_back(cell);
        }
    // The first cell's decorations are only the models for all.
    for (const auto& child : nodeOf("0_0")->getChildren())
        if (child->getName().find("light") != std::string::npos || child->getName().find("shadow") != std::string::npos) child->setVisible(false);
    for (const auto& [id, plate] : stack_.plates) setUpPlate(id, plate.targetCells);
}

// Each plate is five layers, so that one's shadow never lies on another's picture.
void MGFamilyTree::setUpPlate(int id, const Cells& cells) {
    // The boxes are read before the sprites change parents, while they are still in the same space
    // as centerOf.
    engine::Rect bounds = nodeOf(cells.front().name())->getBoundingBox();
    for (const Square cell : cells) bounds = bounds.unionWith(nodeOf(cell.name())->getBoundingBox());
    const auto addLayer = [&](Name name) {
        const auto layer = Node::create();
        layer->setContentSize(bounds.size);
        // Held at the middle of its pieces, it still has their box.
        const Vec2 anchor = centerOf(cells) - bounds.origin;
        // The anchor is a fraction of the size. Three cells of 100 in an L, {0,0}, {0,1} and
        // {1,0}, have their centre at 83.3 in a box of 200, so both fractions are about 0.417.
        layer->setAnchorPoint({anchor.x / bounds.size.width, anchor.y / bounds.size.height});
        layer->setCascadeOpacity(true);
        layer->setCascadeColor(true);
        root_->addChild(layer, 0, name);
        return layer.get();
    };
    Node *backgrounds = addLayer("background"), *lights = addLayer("light"), *shadows = addLayer("shadow");
    PlateNodes& nodes = plateNodes_[id];
    nodes.pieces = addLayer("plate");
    // The animation is chosen by the number of pieces, so three pieces ask for "anim_lines_3". If
    // there is none, an empty layer stands in, and the code that moves or plays the highlight
    // still has a node.
    nodes.highlight = build("anim_lines_" + std::to_string(cells.size()), root_);
    if (nodes.highlight) nodes.highlight->setName("highlight_anim");
    else nodes.highlight = addLayer("highlight_anim");
    nodes.layers = CompositeNode({backgrounds, shadows, nodes.pieces, lights, nodes.highlight});
    // The anchors were set for this very point, so the layers now cover the cells, and the pieces
    // can be moved into them without a shift.
    nodes.layers.setPosition(centerOf(cells));
    nodes.layers.setLocalZOrder(placedZOrder);

    for (size_t piece = 0; piece < cells.size(); ++piece) {
        Node* sprite = nodeOf(cells[piece].name());
        createEdges(id, piece, *sprite, *lights, *shadows);
        SceneHelper::changeParentNodeWithPositionRecalc(sprite->getChildByName("background"), backgrounds);
        SceneHelper::changeParentNodeWithPositionRecalc(sprite, nodes.pieces);
    }
}

// --- Edges

void MGFamilyTree::createEdges(int id, size_t piece, Node& sprite, Node& lights, Node& shadows) {
    const Cells& cells = stack_.plates[id].targetCells;
    for (const squares::Way side : squares::ways) {
        // A side shared by two pieces of one plate gets no edge: for {0,0} and {0,1} that is the
        // border between them, seen from either cell.
        if (std::ranges::count(cells, cells[piece].next(side)) > 0) continue;
        for (const auto& [kind, stem] : {std::pair(Edge::Light, "light_"), {Edge::ThickLight, "thick_light_"}, {Edge::Shadow, "shadow_"}}) {
            Node* edge = build("0_0/" + (stem + squares::sideName(side)), &sprite);
            if (!edge) continue;
            // Edges of several cells share a layer, so the cell's name goes in front to tell them
            // apart.
            edge->setName(sprite.getName() + "_" + edge->getName());
            lendTracks("0_0/light_top", edge);
            SceneHelper::changeParentNodeWithPositionRecalc(edge, kind == Edge::Shadow ? &shadows : &lights);
            plateNodes_[id].edges.push_back({kind, edge, piece, side});
        }
    }
}

// A shadow towards an empty cell; a light one towards a plate and a thick one along the frame, until the picture is whole there.
void MGFamilyTree::updatePlateBorders() {
    // Currentcells is indexed by piece, so a plate listed here must have its cells. A plate in the
    // hand has none, and its old neighbours get shadows towards the gap.
    for (const int id : stack_.fromTheBottom()) {
        const PlateStack::Plate& plate = stack_.plates[id];
        for (const Edge& edge : plateNodes_[id].edges) {
            const Square beyond = plate.currentCells[edge.piece].next(edge.side);
            if (!beyond.isWithin(rowsMax_, colsMax_)) switchEdge(edge, edge.kind == Edge::ThickLight && !plate.isInPlace());
            else if (const int other = stack_.occupant(beyond)) switchEdge(edge, edge.kind == Edge::Light && !(plate.isInPlace() && stack_.plates[other].isInPlace()));
            else switchEdge(edge, edge.kind == Edge::Shadow);
        }
    }
}

// Looks at no cells, so it also works for a plate that is held or in the rolodex. Once the plate
// lies in the frame, updatePlateBorders has to choose its edges again.
void MGFamilyTree::setPlateActive(int id, bool active) {
    for (const Edge& edge : plateNodes_[id].edges) switchEdge(edge, active && edge.kind == Edge::ThickLight);
}

void MGFamilyTree::switchEdge(const Edge& edge, bool on) {
    // The tag holds the last state, 1 for on and 0 for off, so repeated updates don't restart an
    // animation.
    if (edge.node->getTag() == on) return;
    edge.node->setTag(on);
    edge.node->stopAllActions();
    act(edge.node, on ? "show" : "hide");
}
