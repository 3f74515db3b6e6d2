/*
 * Hangs an overlay node below the target and keeps its labels and its drawing in step with that
 * target. setupVisNode has to come first: it creates the overlay and the drawing and starts
 * listening, and without them no label is made and nothing is drawn. The setters in the header
 * then switch parts on and off through enableLabel and enableDrawing, and the listener callbacks
 * at the end feed later changes into the same update methods. Labels are handled one by one, while
 * the drawing is cleared and redrawn as a whole.
 */
#include "corvel/view/NModuleVisualization.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/NModuleGraphs.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/render/DrawNode.h"
#include "engine/text/Label.h"

#include <set>

using engine::Color4F;
using engine::Node;
using engine::Size;
using engine::Vec2;

namespace {

// Above all that a view may put into its node, with the lines over the texts.
constexpr int overlayLayer = 2147483646, drawingLayer = 2147483647;

// Turns fractions of a size into points: (0.5, 0.66) within 200 x 100 becomes (100, 66).
Vec2 scaled(const Vec2& fraction, const Size& size) { return {fraction.x * size.width, fraction.y * size.height}; }

} // namespace

NModuleVisualization::~NModuleVisualization() {
    // A set overlay_ means that this object is registered with the target, which must not call it
    // after its end.
    if (overlay_ && getTargetNode()) getTargetNode()->delNodeListener(this);
}

void NModuleVisualization::setupVisNode() {
    Node* target = getTargetNode();
    // A second call does nothing while there is an overlay, so the target gets neither a second
    // listener nor a second overlay.
    if (!target || overlay_) return;
    target->addNodeListener(this);

    overlay_ = Node::create();
    target->addChild(overlay_, overlayLayer);
    const auto drawing = engine::DrawNode::create(2);
    // Only a raw pointer is kept. The overlay holds the drawing from the next line on, so drawing_
    // must not be used longer than overlay_.
    drawing_ = drawing.get();
    overlay_->addChild(drawing, drawingLayer);
    recalcLabelsPoses();
}

void NModuleVisualization::cleanupVisNode() {
    if (!overlay_) return;
    if (Node* target = getTargetNode()) target->delNodeListener(this);
    overlay_->removeFromParent();
    // The drawing and the labels hang below the overlay and may go with it, so the raw pointers to
    // them are dropped at the same time.
    overlay_ = nullptr;
    drawing_ = nullptr;
    labels_.clear();
}

// The flag comes by reference from the setter, so one method serves all three labels. Nothing
// happens unless the flag really changes.
void NModuleVisualization::enableLabel(eLabelType type, bool& shown, bool enabled) {
    if (shown == enabled) return;
    shown = enabled;
    if (enabled) {
        createLabel(type);
        // An empty text or 0 makes the update methods ask the node itself for its present value.
        if (type == LT_NAME) updateName("");
        else if (type == LT_TYPE_ID) updateTypeID(0);
        else updateCustomID("");
    } else {
        removeLabel(type);
    }
    // Places depend on how many labels there are, so the labels that stay have to move as well.
    updateLabelsPoses();
}

void NModuleVisualization::enableDrawing(bool& shown, bool enabled) {
    if (shown == enabled) return;
    shown = enabled;
    // All parts share one DrawNode, so switching one off means clearing it and drawing the others
    // again.
    updateDrawRenderer();
}

// --- Labels

void NModuleVisualization::createLabel(eLabelType type) {
    // There is at most one label of a type, and none without an overlay to hang it on.
    if (!overlay_ || labels_.contains(type)) return;
    const auto label = engine::Label::create("", engine::SystemFont{"Helvetica", fontSize_});
    label->setAnchorPoint({0.5f, 0.5f});
    label->setColor(labelsColor_);
    label->setShadow({0, 0, 0, 255}, {1, -1});
    overlay_->addChild(label);
    labels_[type] = label.get();
}

void NModuleVisualization::removeLabel(eLabelType type) {
    const auto found = labels_.find(type);
    if (found == labels_.end()) return;
    found->second->removeFromParent();
    labels_.erase(found);
}

void NModuleVisualization::setLabelsFontSize(float size) {
    // Kept for labels that are created later; the loop reaches only those that exist now.
    fontSize_ = size;
    for (const auto& [type, label] : labels_) label->setFont(engine::SystemFont{"Helvetica", size});
}

void NModuleVisualization::setLabelsColor(const engine::Color3& color) {
    labelsColor_ = color;
    for (const auto& [type, label] : labels_) label->setColor(color);
}

void NModuleVisualization::setText(eLabelType type, const std::string& text) {
    // A type without a label is passed over, so the callbacks can pass on names and ids whose
    // label is switched off.
    if (const auto found = labels_.find(type); found != labels_.end()) found->second->setString(text);
}

void NModuleVisualization::updateName(const std::string& name) {
    setText(LT_NAME, name.empty() && getTargetNode() ? getTargetNode()->getName() : name);
}

void NModuleVisualization::updateTypeID(int id) {
    if (id == 0 && getTargetNode()) id = getTargetNode()->getTypeID();
    const BGDManager& manager = *BGameManager::getInstance()->getBGDManager();
    const eNodeType type = BGDHelper::getNodeTypeID(id);
    const NAdapter* adapter = manager.getAdapter(type, id);
    // Types that nobody knows are built by the adapter for errors.
    const bool known = adapter && adapter->getTypeID() == type;
    // The adapter must be of the very type that the id was mapped to; otherwise the label stays
    // blank.
    setText(LT_TYPE_ID, known ? adapter->getStringTypeID() : "");
}

void NModuleVisualization::updateCustomID(const std::string& id) {
    setText(LT_CUSTOM_ID, id.empty() && getTargetNode() ? getTargetNode()->getCustomID() : id);
}

void NModuleVisualization::recalcLabelsPoses() {
    places_ = {
        {1, {{0.5f, 0.5f}}},
        {2, {{0.5f, 0.66f}, {0.5f, 0.33f}}},
        {3, {{0.5f, 0.8f}, {0.5f, 0.5f}, {0.5f, 0.2f}}},
    };
}

void NModuleVisualization::updateLabelsPoses() {
    const Node* target = getTargetNode();
    if (!target) return;
    // labels_ is ordered by eLabelType. With a name and a custom id on a target of 100 x 50, the
    // name goes to (50, 33) and the custom id to (50, 16.5). Without labels the lookup adds an
    // empty list and the loop does nothing.
    const std::vector<Vec2>& places = places_[static_cast<int>(labels_.size())];
    auto place = places.begin();
    for (const auto& [type, label] : labels_)
        if (place != places.end()) label->setPosition(scaled(*place++, target->getContentSize()));
}

// --- Lines and dots

void NModuleVisualization::updateDrawRenderer() {
    Node* target = getTargetNode();
    if (!target || !drawing_) return;
    const Color4F color{drawColor_};
    const Size& size = target->getContentSize();
    // Everything is drawn anew from the node's present state, so the order of earlier calls leaves
    // no trace.
    drawing_->clear();
    if (sizeShown_) drawing_->drawRect({0, 0}, {size.width, size.height}, color);
    if (anchorShown_) drawing_->drawDot(target->getAnchorInPoints(), dotRadius_, color);
    if (polygonsShown_) drawPolygons(color);
    NModuleGraphs* graphs = graphsShown_ ? BGDHelper::getModuleGraphs(target, false) : nullptr;
    if (!graphs) return;
    for (const auto& [name, graph] : graphs->getGraphsMap()) drawGraph(&graph, color);
}

void NModuleVisualization::drawPolygons(const Color4F& color) {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(getTargetNode(), false);
    if (!polygons) return;
    for (const auto& [name, poly] : polygons->getPercentPolyMap()) {
        // A copy, because the stored points are fractions and must stay so; only the copy is
        // scaled to the target's size.
        BGDPoly points = poly;
        for (Vec2& point : points) point = scaled(point, getTargetNode()->getContentSize());
        if (!points.empty()) drawing_->drawPolygon(points, true, color);
    }
}

void NModuleVisualization::drawGraph(const sGraphInfo* graph, const Color4F& color) {
    if (!graph || !drawing_) return;
    std::set<std::pair<int, int>> drawn;
    for (const auto& [id, node] : graph->nodes)
        for (const int linked : node.links) {
            // A link that both ends name is drawn once: node 1 linking to 2 notes {1, 2}, and node
            // 2 linking back finds that pair and skips. A link named by one end only is still
            // drawn, and one to an id that the graph lacks gets no line.
            if (drawn.contains({linked, id})) continue;
            drawn.insert({id, linked});
            const auto other = graph->nodes.find(linked);
            if (other != graph->nodes.end()) drawing_->drawLine(node.pos, other->second.pos, color);
        }
    for (const auto& [id, node] : graph->nodes) drawing_->drawDot(node.pos, dotRadius_, color);
}

// --- What the node tells

void NModuleVisualization::onNodeContentSizeChanged(Node*, const Size&) {
    if (!labels_.empty()) updateLabelsPoses();
    // The anchor dot is placed in points and the polygons in fractions, so both move when the size
    // changes.
    if (sizeShown_ || anchorShown_ || polygonsShown_ || graphsShown_) updateDrawRenderer();
}

void NModuleVisualization::onNodeAnchorPointChanged(Node*, const Vec2&) {
    if (anchorShown_) updateDrawRenderer();
}

void NModuleVisualization::onNodeNameChanged(Node*, const std::string& name) { updateName(name); }
void NModuleVisualization::onNodeTypeIDChanged(Node*, int id) { updateTypeID(id); }
void NModuleVisualization::onNodeCustomIDChanged(Node*, const std::string& id) { updateCustomID(id); }
