#pragma once

#include "Classes/Hints/HintTail.h"
#include "Classes/Hints/HintVisualComponentBase.h"

// Circles a part of the HUD, after a spark has flown there from the hint button.
class HighlightElementComp : public HintVisualComponentBase, public HintTailListener {
public:
    void setShowTail(bool show) { showTail_ = show; }
    bool isShowTail() const { return showTail_; }

protected:
    explicit HighlightElementComp(eHintComponentType type) : HintVisualComponentBase(type) {}

    // Only asked while there is a HUD.
    virtual engine::Vec2 getElementWorldPos() const = 0;
    void onStartExecuting() override;

private:
    void onTailReachEndPos() override { runCircleOverElement(); }
    void runCircleOverElement();
    // During a pause it lies under the menu, and stands still.
    void onPauseTurnOn() override { moveHintNode(getComponentParentOverSession(), &engine::Node::pause); }
    void onPauseTurnOff() override { moveHintNode(getComponentParentOverGUI(), &engine::Node::resume); }
    void moveHintNode(engine::Node* parent, void (engine::Node::*change)());

    bool showTail_ = true;
    engine::WeakPtr<engine::Node> hintNode_; // holds the spark and the circle
};
