/*
 * Ties a letter to its label by a weak pointer and an index, and draws it with the label's
 * colours, blending and pixel offset but under its own transform.
 */
#include "engine/text/Letter.h"

#include "engine/text/Label.h"

namespace engine {

RefPtr<Letter> Letter::create(Label& label, int index) {
    auto letter = make<Letter>();
    letter->label_ = WeakPtr<Label>(&label);
    letter->index_ = index;
    return letter;
}

void Letter::draw(Renderer& renderer, const Mat4& transform) {
    // A letter that outlives its label draws nothing.
    if (!label_) return;
    // What the label passes down is in the letter's own already.
    const bool tinted = label_->isCascadeColor(), faded = label_->isCascadeOpacity();
    // Without the done flag, a label at half opacity that cascades would fade its letters to a
    // quarter.
    const auto multiply = [](uint8_t own, uint8_t above, bool done) { return done ? own : Color4::scale(own, above); };
    const Color3 &own = getDisplayedColor(), &above = label_->getDisplayedColor();
    const Color3 tint{multiply(own.r, above.r, tinted), multiply(own.g, above.g, tinted), multiply(own.b, above.b, tinted)};
    const uint8_t opacity = multiply(getDisplayedOpacity(), label_->getDisplayedOpacity(), faded);
    // The letter takes the label's own offset, so both shift alike.
    const Vec2 shift = label_->toWholePoints();
    mesh_.draw(renderer, getGlobalZ(), transform.placing(Mat4::translation(shift.x, shift.y)), label_->colors(tint, opacity), label_->getBlendFunc(), getProgramState());
}

} // namespace engine
