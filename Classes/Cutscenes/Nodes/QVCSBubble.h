#pragma once

#include "corvel/text/BStringManager.h"
#include "engine/render/Scale9Sprite.h"
#include "engine/text/Label.h"

#include <array>

// What somebody says in a comic: a body that takes the size of its text, and a tail on one of its sides. The text wraps at the
// width of the design rectangle, and where it is too long for that, the bubble may grow into the offsets around it.
// It is laid out when it is set up, and when the language changes. It fades where its view lets opacity through, but takes no tint.
class QVCSBubble : public engine::Node, private BStringManagerListener {
public:
    // Numbered as views store them.
    enum eSide : int { LEFT, RIGHT, BOTTOM, TOP };

    bool init() override;
    void onNodeSetup() override;
    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) override;

    // Null changes nothing. Of the tail, the back lies under the body and the front covers the body's outline.
    void setBubbleSprite(engine::RefPtr<engine::Scale9Sprite> sprite);
    void setTailFrontSprite(engine::RefPtr<engine::Sprite> sprite);
    void setTailBackSprite(engine::RefPtr<engine::Sprite> sprite);
    // In the bubble's own space.
    engine::Rect getBodyBox() const { return body_ ? body_->getBoundingBox() : engine::Rect(); }

    void setBubbleDesignSize(const engine::Size& size) { designSize_ = size; }
    const engine::Size& getBubbleDesignSize() const { return designSize_; }
    void setMaximalBoxOffset(eSide side, float offset) { offsets_[side] = offset; }
    float getMaximalBoxOffset(eSide side) const { return offsets_[side]; }

    void setLabelConfigID(const std::string& id);
    const std::string& getLabelConfigID() const { return labelConfigID_; }
    void setLabelAlignment(engine::HorizontalAlign alignment);
    engine::HorizontalAlign getLabelAlignment() const { return alignment_; }
    void setLabelFontSize(float size);
    float getLabelFontSize() const { return fontSize_; }

    // Where along its top edge the tail's picture is held.
    void setTailAnchorPoint(float anchor) { tailAnchor_ = anchor; }
    float getTailAnchorPoint() const { return tailAnchor_; }
    void setTailBindingSide(eSide side) { tailSide_ = side; }
    eSide getTailBindingSide() const { return tailSide_; }
    // Along the side, as a part of it; and inwards, as a part of the height of the body's picture.
    void setTailPosition(const engine::Vec2& position) { tailPosition_ = position; }
    const engine::Vec2& getTailPosition() const { return tailPosition_; }
    void setTailRotate(float degrees) { tailRotation_ = std::clamp(degrees, -90.0f, 90.0f); }
    float getTailRotate() const { return tailRotation_; }
    void setTailFlip(bool flipped) { tailFlipped_ = flipped; }
    bool isTailFlipped() const { return tailFlipped_; }
    // At the design rectangle, wherever the body ends up.
    void setTailFixed(bool fixed) { tailFixed_ = fixed; }
    bool isTailFixed() const { return tailFixed_; }

    void showBounds(bool) {}
    bool isBoundsShowed() const { return false; }

    // After so many seconds the next bubble of the frame comes by itself.
    void setCustomDurationEnabled(bool enabled) { hasDuration_ = enabled; }
    bool isCustomDurationEnabled() const { return hasDuration_; }
    void setCustomDuration(float seconds) { duration_ = seconds; }
    float getCustomDuration() const { return duration_; }

protected:
    ~QVCSBubble() override;

private:
    void onBStringManagerLanguageChanged(LanguageType, const std::string&) override { layOut(); }

    template <class Part> void replacePart(engine::RefPtr<Part>& part, engine::RefPtr<Part> next, int localZ);
    engine::Rect designRect() const;
    engine::Rect limitsBox() const;
    void styleLabel();
    void layOut();
    void wrapText(const engine::Size& room, float startWidth);
    void placeBody();
    void composeTail();
    void flatten(engine::Renderer& renderer);

    engine::RefPtr<engine::Node> layer_, parts_;
    engine::RefPtr<engine::Scale9Sprite> body_;
    engine::RefPtr<engine::Sprite> tailFront_, tailBack_;
    engine::RefPtr<engine::Label> label_;
    // Stands in for the parts while the bubble fades, or they would shine through each other.
    engine::RefPtr<engine::Sprite> flatPicture_;

    engine::Size designSize_{500, 200};
    std::array<float, 4> offsets_{50, 50, 50, 50};
    std::string labelConfigID_;
    engine::HorizontalAlign alignment_ = engine::HorizontalAlign::Center;
    float fontSize_ = 60;
    eSide tailSide_ = BOTTOM;
    engine::Vec2 tailPosition_{0.5f, 0.1059f};
    float tailAnchor_ = 0.19f, tailRotation_ = 0, duration_ = 0;
    bool tailFlipped_ = false, tailFixed_ = false, hasDuration_ = false;
};
