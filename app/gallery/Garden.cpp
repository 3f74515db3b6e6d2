/*
 * Draws a garden at night and its reflection in a pond. init stacks the pictures, lanterns, fog,
 * fireflies and puppets under world_, while the pond hangs on the garden itself. visit first draws
 * world_ into a texture, which the pond shows through a shader that makes waves, and then draws
 * everything as usual. addLayer and addLantern note a depth and a resting place for lean to work
 * from, and setWind starts the fog drifting afresh.
 */
#include "app/gallery/Garden.h"

#include "app/gallery/Puppet.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/particles/ParticleNode.h"
#include "engine/render/ClippingNode.h"
#include "engine/render/DrawNode.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

using namespace engine;

namespace {

constexpr int pondWidth = 1200, pondHeight = 150;
constexpr float shore = 150; // where the garden meets the water

// Waves that grow towards the onlooker.
constexpr std::string_view waves = R"(
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float u_time;
uniform float strength;
void main() {
    float near = 1.0 - v_texCoord.y;
    float wave = sin(v_texCoord.y * 60.0 + u_time * 2.2) + 0.5 * sin(v_texCoord.y * 113.0 - u_time * 3.1 + v_texCoord.x * 9.0);
    vec4 c = texture2D(u_texture, v_texCoord + vec2(wave * strength * (0.3 + near), 0.0));
    float glint = smoothstep(1.2, 1.5, wave) * 0.12;
    gl_FragColor = vec4(c.rgb * vec3(0.55, 0.66, 0.85) + glint, 1.0) * v_color;
})";

// One round takes 1.9 times the given seconds: down to low, up to high, then to halfway. With 90
// and 190 it ends at 140, where the next round begins.
RefPtr<IntervalAction> flicker(float seconds, uint8_t low, uint8_t high) {
    return sequence(eased(Ease::SineInOut, fadeTo(seconds, low)), eased(Ease::SineInOut, fadeTo(seconds * 0.6, high)), fadeTo(seconds * 0.3, static_cast<uint8_t>((low + high) / 2)));
}

} // namespace

Garden::Garden() = default;
Garden::~Garden() = default;

bool Garden::init() {
    if (!Node::init()) return false;
    const Size size = Stage::get().screen().getDesignSize();
    // Must come before addPond and setWind, which both read this size.
    setContentSize(size);
    const float middle = size.width / 2;
    world_ = Node::create();
    addChild(world_);

    addLayer("sky", {middle, 443}, 4);
    addLayer("hills", {middle, 443}, 12);
    Sprite* manor = addLayer("manor", {middle + 20, 392}, 22);
    manor->setScale(1.1f);
    // Places within the manor's picture, since each glow becomes its child and moves along with
    // it.
    for (const Vec2& window : {Vec2(100, 252), Vec2(375, 316), Vec2(663, 220), Vec2(223, 86), Vec2(543, 86)}) {
        auto glow = Sprite::create("gallery/glow.png");
        glow->setBlendFunc(BlendFunc::additive());
        glow->setPosition(window);
        glow->setScale(0.55f);
        // The place sets the pace, so the windows don't flicker together: about 1.21 seconds at x
        // 100 and 1.84 at x 663.
        glow->runAction(repeatForever(flicker(1.1f + window.x / 900, 90, 190)));
        manor->addChild(glow);
    }
    for (int i = 0; i < 3; ++i) {
        auto fog = Sprite::create("gallery/fog.png");
        fog->setPosition(middle - 900 + 800 * static_cast<float>(i), 230);
        fog->setScale(1.5f);
        fog->setOpacity(150);
        world_->addChild(fog);
        fog_.push_back(fog);
    }
    addLayer("garden", {middle, 443}, 40);
    // The two lanterns take different times for a swing, so they drift out of step.
    addLantern({middle - 620, 640}, 2.1f);
    addLantern({middle + 655, 600}, 2.6f);
    if (auto fireflies = ParticleNode::create("particles/fireflies.ptc")) {
        fireflies->setPosition(middle, 260);
        world_->addChild(fireflies);
    }

    raven_ = Puppet::create("raven", 0.34f);
    raven_->setPosition(middle + 255, 640);
    raven_->play("swing");
    world_->addChild(raven_);
    cat_ = Puppet::create("lantern-cat", 0.42f);
    cat_->setPosition(middle - 300, shore + 6);
    cat_->play("idle");
    world_->addChild(cat_);

    // Comes after world_ was added, so that the water lies over it, and creates the texture that
    // visit needs.
    addPond();
    // Has to follow the loop that fills fog_, or there would be nothing to move.
    setWind(0.4f);
    return true;
}

Sprite* Garden::addLayer(std::string_view picture, const Vec2& place, float depth) {
    auto sprite = Sprite::create("gallery/" + std::string(picture) + ".png");
    sprite->setPosition(place);
    world_->addChild(sprite);
    layers_.push_back({sprite, depth, place});
    // A plain pointer: world_ holds the sprite from here on.
    return sprite.get();
}

void Garden::addLantern(const Vec2& place, float seconds) {
    auto lantern = Sprite::create("gallery/lantern.png");
    // Hung by the middle of its top edge, so that it swings about that point. It starts at -5
    // degrees, where each round ends.
    lantern->setAnchorPoint({0.5f, 1});
    lantern->setPosition(place);
    lantern->setRotation(-5);
    lantern->runAction(repeatForever(sequence(eased(Ease::SineInOut, rotateTo(seconds, 5)), eased(Ease::SineInOut, rotateTo(seconds, -5)))));
    auto glow = Sprite::create("gallery/glow.png");
    glow->setBlendFunc(BlendFunc::additive());
    glow->setPosition(45, 62);
    glow->setScale(1.6f);
    glow->runAction(repeatForever(flicker(0.7f, 150, 230)));
    lantern->addChild(glow);
    world_->addChild(lantern);
    // The same depth as the garden picture, so lanterns and garden lean together.
    layers_.push_back({lantern, 40, place});
}

void Garden::addPond() {
    // Twice the pond's height, because the sprite shows it at half its height: 300 rows on 150
    // units.
    reflection_ = RenderTexture::create(pondWidth, pondHeight * 2);
    auto program = Program::create(ProgramCache::get().builtInVertexText(false), waves);
    auto state = ProgramState::create(program.get());
    // The shader's wave reaches at most 1.5 and its nearness factor 1.3, so a row shifts by up to
    // 1.5 * 0.004 * 1.3 = 0.0078 of the width, about 9 of 1200.
    state->setUniform("strength", 0.004f);

    auto water = Sprite::createWithTexture(RefPtr<Texture>(reflection_->getTexture()));
    water->setProgramState(state);
    water->setPosition(getContentSize().width / 2, 60);
    water->setScaleY(0.5f); // rows lie bottom up: shown as they are, the picture is a reflection

    auto shape = DrawNode::create();
    // 1200 * 0.46 is 552 to either side, less than the 600 of the water picture, so its straight
    // ends stay hidden.
    shape->drawSolidCircle({getContentSize().width / 2, 52}, 1, 0, 72, pondWidth * 0.46f, 62, {1, 1, 1, 1});
    auto pond = ClippingNode::create(shape);
    pond->addChild(water);
    addChild(pond);
}

void Garden::visit(Renderer& renderer, const Mat4& parentTransform) {
    // What stands on the shore, drawn once more for the water.
    reflection_->begin({Color4F(0, 0, 0, 1), 1.0f, 0});
    // At a width of 1920 this moves the world 360 left and 150 down: the middle 1200 units fill
    // the texture, and the shore lies on its lowest row. The pond isn't part of world_, so the
    // texture is never drawn into itself.
    world_->visit(renderer, Mat4::translation(-(getContentSize().width - pondWidth) / 2, -shore));
    reflection_->end();
    Node::visit(renderer, parentTransform);
}

void Garden::lean(float amount) {
    // Reckoned from the resting place, so repeated calls don't add up. At an amount of 1 the sky
    // shifts by 4 and the garden by 40, which makes the garden look nearer.
    for (const Layer& layer : layers_) layer.node->setPosition(layer.place - Vec2(layer.depth * amount, 0));
}

void Garden::greet() { cat_->play("idle", "wave"); }

void Garden::startle() { raven_->play("swing", "caw"); }

void Garden::setWind(float strength) {
    const float width = getContentSize().width;
    for (const auto& fog : fog_) {
        // The old drift has to end first, or both would push the fog at once. Without wind it then
        // rests where it is.
        fog->stopAllActions();
        if (strength <= 0) continue;
        const float half = 800, speed = 20 + 180 * strength;
        // The first stretch runs from where the fog is to 800 past the right edge, and the rounds
        // after it from 800 before the left edge. At strength 0.4 the speed is 92 units a second;
        // with a width of 1920, fog at 60 has 2660 units to go, about 29 seconds, and a full round
        // of 3520 takes about 38.
        fog->runAction(sequence(moveBy((width + half - fog->getPositionX()) / speed, {width + half - fog->getPositionX(), 0}),
                                repeatForever(sequence(place({-half, fog->getPositionY()}), moveBy((width + 2 * half) / speed, {width + 2 * half, 0})))));
    }
}

void Garden::celebrate(const Vec2& where) {
    auto confetti = ParticleNode::create("particles/confetti.ptc");
    if (!confetti) return;
    confetti->setPosition(where);
    confetti->runAction(sequence(delay(5), removeSelf()));
    // Added to the garden and not to world_, so the confetti isn't mirrored in the pond.
    addChild(confetti, 10);
}
