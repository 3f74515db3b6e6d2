/*
 * Declares a node module that labels its target and draws over it. Each setter hands its own flag
 * to enableLabel or enableDrawing, which act only on a change, and the listener overrides keep the
 * result current while the overlay exists. Call setupVisNode before switching anything on, since
 * labels and drawing need the overlay.
 */
#pragma once

#include "corvel/view/BGDInfo.h"
#include "engine/core/Color.h"
#include "engine/scene/Node.h"

#include <unordered_map>

namespace engine {
class DrawNode;
class Label;
}

// Shows above a node what the view system knows of it: names, size, anchor, polygons and graphs. It follows the node.
class NModuleVisualization : public engine::NodeModule, public engine::NodeListener {
public:
    // The order counts: labels_ is sorted by it, and the labels take their places in that order.
    enum eLabelType { LT_NAME, LT_TYPE_ID, LT_CUSTOM_ID };

    ~NModuleVisualization() override;
    // Needs a target node; without one it does nothing and may be called again later.
    void setupVisNode();
    void cleanupVisNode();

    void setNameEnabled(bool enabled) { enableLabel(LT_NAME, nameShown_, enabled); }
    void setTypeIDEnabled(bool enabled) { enableLabel(LT_TYPE_ID, typeShown_, enabled); }
    void setCustomIDEnabled(bool enabled) { enableLabel(LT_CUSTOM_ID, customIdShown_, enabled); }
    void setContSizeEnabled(bool enabled) { enableDrawing(sizeShown_, enabled); }
    void setAnchorPointEnabled(bool enabled) { enableDrawing(anchorShown_, enabled); }
    void setPolyEnabled(bool enabled) { enableDrawing(polygonsShown_, enabled); }
    void setGraphEnabled(bool enabled) { enableDrawing(graphsShown_, enabled); }
    bool isNameEnabled() const { return nameShown_; }
    bool isTypeIDEnabled() const { return typeShown_; }
    bool isCustomIDEnabled() const { return customIdShown_; }
    bool isContSizeEnabled() const { return sizeShown_; }
    bool isAnchorPointEnabled() const { return anchorShown_; }
    bool isPolyEnabled() const { return polygonsShown_; }
    bool isGraphEnabled() const { return graphsShown_; }

    void setLabelsFontSize(float size);
    void setLabelsColor(const engine::Color3& color);
    // Empty texts and 0 stand for what the node says of itself.
    void updateName(const std::string& name);
    // The text comes from the adapter of the id's type, and is empty where no adapter of that type
    // is found.
    void updateTypeID(int id);
    void updateCustomID(const std::string& id);

    void createLabel(eLabelType type);
    void removeLabel(eLabelType type);
    void recalcLabelsPoses();
    void updateLabelsPoses();
    // Public because no callback here reports changed polygons or graphs: whoever changes them has
    // to ask for the redraw.
    void updateDrawRenderer();
    // Takes the positions of the graph's nodes as points, not as fractions like those of the
    // polygons. A null graph draws nothing.
    void drawGraph(const sGraphInfo* graph, const engine::Color4F& color);

    void onNodeContentSizeChanged(engine::Node* node, const engine::Size& size) override;
    void onNodeAnchorPointChanged(engine::Node* node, const engine::Vec2& anchor) override;
    void onNodeNameChanged(engine::Node* node, const std::string& name) override;
    void onNodeTypeIDChanged(engine::Node* node, int id) override;
    void onNodeCustomIDChanged(engine::Node* node, const std::string& id) override;

private:
    void enableLabel(eLabelType type, bool& shown, bool enabled);
    void enableDrawing(bool& shown, bool enabled);
    void setText(eLabelType type, const std::string& text);
    void drawPolygons(const engine::Color4F& color);

    bool nameShown_ = false, typeShown_ = false, customIdShown_ = false;
    bool sizeShown_ = false, anchorShown_ = false, polygonsShown_ = false, graphsShown_ = false;
    // A child of the target, until somebody removes them all; the others hang below it.
    engine::RefPtr<engine::Node> overlay_;
    // Not owned: the overlay holds it as a child, and cleanupVisNode resets it along with the
    // overlay.
    engine::DrawNode* drawing_ = nullptr;
    // Holds just the labels that are switched on, so its size picks the row of places_. The labels
    // belong to the overlay.
    std::map<eLabelType, engine::Label*> labels_;
    std::unordered_map<int, std::vector<engine::Vec2>> places_; // by how many labels there are, as fractions of the target's size
    float fontSize_ = 20, dotRadius_ = 12;
    engine::Color3 labelsColor_{255, 255, 255}, drawColor_{255, 255, 255};
};
