/*
 * Animates a button whose "visual" child is drawn through a cloner: the press, the reload gauge
 * and the shine. attach has to come first, since it finds the nodes and the resting position that
 * the rest works from. Parts are looked up by path at each call, and a missing one is skipped. The
 * nodes are held weakly, so the button's tree decides how long they live. Presses and shines run
 * as tagged actions, so that a new one can replace the one under way.
 */
#include "Classes/Hud/Buttons/ButtonVisual.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/SceneTools/NodeCloner.h"
#include "corvel/nodes/BDrawNode.h"
#include "corvel/particles/BMagicParticle.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <cfloat>

using engine::Node;

namespace {

constexpr int shineTag = 1, tapTag = 2;

} // namespace

void ButtonVisual::attach(Node& button, const std::string& shine) {
    Node* visual = button.getChildByName("visual");
    if (!visual) return;
    visual_ = visual;
    cloner_ = NodeCloner::create(visual, false).get();
    restingPosition_ = visual->getPosition();

    // The strong reference keeps the light alive between leaving the visual and joining the
    // cloner.
    const engine::RefPtr<Node> light = shine.empty() ? nullptr : visual->getChildByName(shine);
    if (!light || !cloner_) return;
    light->removeFromParent(false);
    cloner_->addChild(light, visual->getLocalZ() + 1);
    shine_ = light;
}

Node* ButtonVisual::find(std::string_view path) const { return NodeHelper::getChild(path, visual_.get()); }

void ButtonVisual::setPartVisible(std::string_view path, bool visible) const {
    if (Node* part = find(path)) part->setVisible(visible);
}

void ButtonVisual::raisePart(std::string_view path) const {
    // Meant to lie above the cloner, whose picture would cover it otherwise.
    if (Node* part = find(path); part && cloner_) part->setLocalZ(cloner_->getLocalZ() + 1);
}

// The visual is held by its corner, and so has to move as it shrinks.
void ButtonVisual::setTapped(bool tapped) {
    constexpr float pressedScale = 0.925f, seconds = 0.02f;
    // Without a visual the state isn't changed either, as the exchange is skipped.
    if (!visual_ || std::exchange(tapped_, tapped) == tapped) return;
    const float scale = tapped ? pressedScale : 1;
    // Half of the lost size on each side keeps the centre still: 200 by 80 at 0.925 moves by 7.5
    // and 3. Counting from the resting position rather than the current one keeps interrupted
    // presses from adding up.
    const engine::Vec2 place = restingPosition_ + visual_->getContentSize().toVec() * ((1 - scale) / 2);
    visual_->stopAllActionsByTag(tapTag);
    visual_->runAction(engine::spawn(engine::moveTo(seconds, place), engine::scaleTo(seconds, scale)))->setTag(tapTag);

    // attach stores nothing but a NodeCloner here, which is what makes the static cast valid.
    auto* cloner = static_cast<NodeCloner*>(cloner_.get());
    engine::Sprite* picture = cloner ? cloner->getDisplayedSprite() : nullptr;
    if (!picture) return;
    picture->stopAllActions();
    picture->runAction(engine::fadeTo(seconds, tapped ? 200 : 255));
}

// --- The gauge

// It runs empty in the first tenth of the time.
std::optional<float> ButtonVisual::fillAt(float remainingPercent) {
    // 100 percent left gives 1, 95 gives 0.5, about 90 gives 0, 45 gives 0.5 again, and close to 0
    // it is nearly full.
    const float remaining = remainingPercent / 100;
    if (remaining <= FLT_EPSILON) return {};
    return remaining > 0.9f ? (remaining - 0.9f) / 0.1f : (0.9f - remaining) / 0.9f;
}

void ButtonVisual::showGauge() const {
    // Cancels a delayed hide that hideGauge may have left pending, which would blank the new
    // gauge.
    if (Node* fill = find("clip|fill_clip")) fill->stopAllActions();
    for (const char* part : {"clip|fill_clip", "clip|stroke"}) setPartVisible(part, true);
}

void ButtonVisual::setFillPercent(float fill) const {
    auto* shape = dynamic_cast<BDrawNode*>(find("clip|fill_clip"));
    if (!shape) return;
    // No check on "clip" is needed, as the shape was found inside it. The height stays at 1 or
    // more, even for an empty gauge.
    shape->setContentSize({shape->getContentSize().width, std::max(find("clip")->getContentSize().height * fill, 1.0f)});
    shape->resetRect();
    shape->redrawRenderer();
    // Read after the resize, so that the stroke sits on the new upper edge.
    const engine::Rect box = shape->getBoundingBox();
    if (Node* stroke = find("clip|stroke")) stroke->setPosition(box.midX(), box.maxY());
}

void ButtonVisual::hideGauge(float delay) const {
    if (Node* fill = find("clip|fill_clip")) fill->runAction(engine::sequence(engine::delay(delay), engine::hide()));
    setPartVisible("clip|stroke", false);
}

// --- The shine

float ButtonVisual::shine(float show, float fadeIn, float fadeOut, std::function<void()> onFadedIn, std::function<void()> onHeld) const {
    // The small extra keeps the total above zero even if all the times are zero.
    const float total = show + 2 * fadeOut + 0.001f;
    // Neither callback runs in this case, so a caller that depends on them has to do their work
    // itself.
    if (!shine_) return total;
    const auto light = [shine = shine_.get(), onFadedIn = std::move(onFadedIn)] {
        if (auto* sparks = NodeHelper::getChild<BMagicParticle>("ptc_full", shine)) sparks->play();
        if (onFadedIn) onFadedIn();
    };
    const auto held = [onHeld = std::move(onHeld)] {
        if (onHeld) onHeld();
    };
    shine_->setVisible(true);
    shine_->setCascadeOpacity(true);
    shine_->setOpacity(0);
    // A shine cut short here doesn't get to run the callbacks it still had ahead.
    shine_->stopAllActionsByTag(shineTag);
    const auto steps = engine::sequence(engine::fadeIn(fadeIn), engine::call(light), engine::delay(show), engine::call(held), engine::fadeOut(fadeOut));
    const auto own = static_cast<float>(steps->getDuration());
    // The steps last fadeIn + show + fadeOut, and the factor fits them to the total. With 0.2, 1
    // and 0.3 that is 1.601 / 1.5, about 1.07.
    shine_->runAction(engine::TimeStretch::create(own > 0 ? total / own : 1, steps))->setTag(shineTag);
    return total;
}

// Stays true through the fade-out, as the tag belongs to the whole sequence.
bool ButtonVisual::isShining() const { return shine_ && shine_->getActionByTag(shineTag); }
