#pragma once

#include "corvel/value/BValue.h"
#include "engine/scene/Node.h"

namespace engine {
class DrawNode;
}

enum eDrawNodeType : int { DNT_NONE = 0, DNT_RECT = 1, DNT_CIRCLE = 2, DNT_POLY = 3 };

// Shows one shape, and lends it to hit tests and masks. The shape is a value: for a rectangle an int map of two
// opposite corners (0, 1 and 2, 3), for a circle one of its middle (0, 1) and radius (4), for a polygon a list of x and y in turn.
class BDrawNode : public engine::Node {
public:
    BDrawNode();
    bool init() override;
    virtual void redrawRenderer();
    // The shape stays.
    void removeAllChildren(bool cleanup = true) override;

    // A new type starts with its default shape; the same type keeps the shape it has.
    void setDrawType(eDrawNodeType type);
    eDrawNodeType getDrawType() const { return type_; }
    bool checkDrawType(eDrawNodeType type) const { return type_ == type; }
    void setIsSolidDraw(bool solid);
    bool isSolidDraw() const { return solid_; }
    // Unseen, the shape is still there for whoever clips by it.
    void setIsDrawVisible(bool visible);
    bool isDrawVisible() const { return drawVisible_; }
    void setDrawColor(const engine::Color4F& color);
    const engine::Color4F& getDrawColor() const { return drawColor_; }
    void setDrawSegments(int segments);
    int getDrawSegments() const { return segments_; }

    void setDrawInfo(const BValue& info);
    const BValue& getDrawInfo() const { return info_; }
    BValue& getEditableDrawInfo() { return info_; }
    // As fractions of the content size.
    void setRelativeDrawInfo(const BValue& info);
    BValue getRelativeDrawInfo() const;
    void resetRect();
    void resetCircle();
    void resetPoly();

    // Whether a point lies inside the shape: in the node's own space, or on the screen.
    bool checkTouchPos(const engine::Vec2& point) const;
    bool checkTouchWorldPos(const engine::Vec2& point) const;
    bool checkTouchInRect(const engine::Vec2& point) const;
    bool checkTouchInCircle(const engine::Vec2& point) const;
    bool checkTouchInPoly(const engine::Vec2& point) const;

    void redrawRect();
    void redrawCircle();
    void redrawPoly();
    void clearRenderer();
    engine::DrawNode* getDrawRenderer() const { return renderer_.get(); }

protected:
    ~BDrawNode() override;
    // Empty where the shape is none.
    std::vector<engine::Vec2> polygon() const;

private:
    template <class Change> void scaleInfo(BValue& info, Change&& change) const;
    engine::Color4F shownColor() const;

    engine::RefPtr<engine::DrawNode> renderer_; // a child
    eDrawNodeType type_ = DNT_NONE;
    bool solid_ = false;
    engine::Color4F drawColor_{1, 1, 1, 0.75f};
    BValue info_;
    int segments_ = 20;
    bool drawVisible_ = true;
};
