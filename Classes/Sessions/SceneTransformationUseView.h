#pragma once

#include "Classes/Gui/UIAdaptiveView.h"

// A view that stays where it is on the screen however its parent pans and zooms, yet is drawn in its place among its siblings.
class SceneTransformationUseView : public UIAdaptiveView {
public:
    // The only way to move it.
    void setFixedPosition(const engine::Vec2& position) { UIAdaptiveView::setPosition(position); }
    void setPosition(const engine::Vec2&) override {}
    void setPosition(float, float) override {}

    engine::Node* getParent() override;
    const engine::Node* getParent() const override;
    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) override;
};
