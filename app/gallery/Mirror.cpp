/*
 * Draws the sibling named by mirrored_ into a texture on each visit, then shows that texture on a
 * sprite cut to an oval by a stencil. Setters store values or drop picture_, and the next visit
 * builds what fits the size and mode then in force. The lower part offers the node to views
 * through an adapter whose parameters call these setters.
 */
#include "app/gallery/Mirror.h"

#include "corvel/view/adapters/NANode.h"
#include "engine/render/ClippingNode.h"
#include "engine/render/DrawNode.h"
#include "engine/render/Program.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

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

} // namespace

Mirror::Mirror() = default;
Mirror::~Mirror() = default;

bool Mirror::init() {
    if (!Node::init()) return false;
    // A second call must not build and add another oval.
    if (oval_) return true;
    glass_ = Sprite::create();
    oval_ = ClippingNode::create();
    oval_->addChild(glass_);
    addChild(oval_, -1);
    return true;
}

void Mirror::setContentSize(const Size& size) {
    Node::setContentSize(size);
    // Texture, sprite and stencil all follow from the size, so dropping the picture makes the next
    // visit build them anew.
    picture_ = nullptr;
}

void Mirror::setReflecting(bool reflecting) {
    reflecting_ = reflecting;
    if (reflecting) {
        // Needs glass_, so init has to come before this.
        auto state = ProgramState::create(Program::create(ProgramCache::get().builtInVertexText(false), waves).get());
        state->setUniform("strength", 0.004f);
        glass_->setProgramState(state);
    }
    picture_ = nullptr;
}

// Only when it is first looked into: views set one thing after another.
void Mirror::makePicture() {
    const Size& size = getContentSize();
    // Leaves picture_ null for a size below one pixel; visit then skips the sibling and tries
    // again next time.
    if (size.width < 1 || size.height < 1) return;
    // Water shows twice as much as lies on it, pressed flat.
    const float height = reflecting_ ? size.height * 2 : size.height;
    picture_ = RenderTexture::create(static_cast<int>(size.width), static_cast<int>(height));
    glass_->setTexture(RefPtr<Texture>(picture_->getTexture()));
    glass_->setTextureRect({0, 0, size.width, height});
    // Its rows lie bottom up: shown as they are, they are a reflection.
    glass_->setFlippedY(!reflecting_);
    // Squeezes the doubled picture back into the node: 100 high and reflecting gives a texture 200
    // high and a scale of 0.5.
    glass_->setScaleY(size.height / height);
    glass_->setPosition(size.width / 2, size.height / 2);

    auto shape = DrawNode::create();
    // A circle of radius 1 stretched by half the size touches all four sides: 400 x 100 gives half
    // axes of 200 and 50.
    shape->drawSolidCircle({size.width / 2, size.height / 2}, 1, 0, 72, size.width / 2, size.height / 2, {1, 1, 1, 1});
    oval_->setStencil(shape);
}

void Mirror::visit(Renderer& renderer, const Mat4& parentTransform) {
    // Looked up by name each time, so the sibling may come, go or change. The node itself is ruled
    // out below, as visiting it from here would never end.
    Node* sibling = getParent() && isVisible() ? getParent()->getChildByName(mirrored_) : nullptr;
    if (sibling && sibling != this && !picture_) makePicture();
    if (sibling && sibling != this && picture_) {
        const Size& size = getContentSize();
        const Rect box = getBoundingBox();
        // The point of the parent's space that lands in the picture's corner. Enlarging 200 x 100
        // twice takes the 100 x 50 around the centre, so the corner lies (50, 25) before it.
        // Reflecting starts at the node's upper edge and goes up.
        const Vec2 corner = reflecting_ ? Vec2(box.minX(), box.maxY()) : box.center() - Vec2(size.width, size.height) * (0.5f / zoom_);
        picture_->begin({Color4F(0, 0, 0, 1), 1.0f, 0});
        sibling->visit(renderer, Mat4::scaling(zoom_, zoom_) * Mat4::translation(-corner.x, -corner.y));
        picture_->end();
    }
    Node::visit(renderer, parentTransform);
}

// --- In views

namespace {

constexpr int NT_MIRROR = NT_CUSTOM + 1;

const NTypeInfo info{
    .type = NT_CUSTOM, .name = "Mirror", .schema = {NT_MIRROR, NT_NODE},
    .edit = {0, 1, 2}, .save = {0, 1, 2}, .crossTarget = {0, 1, 2},
};
// The zoom is held at 0.1 or more because visit divides by it: 0 from a view becomes 0.1.
const std::vector<NParam<Mirror>> params{
    {"mirrors", PK_STRING, "", [](Mirror& m, const BValue& v) { m.setMirrored(v.getString()); return true; }, [](Mirror& m) { return BValue(m.getMirrored()); }},
    {"zoom", PK_FLOAT, 1.0f, [](Mirror& m, const BValue& v) { m.setZoom(std::max(0.1f, v.getFloat())); return true; }, [](Mirror& m) { return BValue(m.getZoom()); }},
    {"reflects", PK_BOOL, false, [](Mirror& m, const BValue& v) { m.setReflecting(v.getBool()); return true; }, [](Mirror& m) { return BValue(m.isReflecting()); }},
};

class NAMirror : public NTableAdapter<Mirror> {
public:
    static NAdapter* create() { return createAdapter<NAMirror>(); }
    NAMirror() : NTableAdapter(info, params) {}
    int getIntTypeID() const override { return NT_MIRROR; }

private:
    RefPtr<Node> createTargetInternal(const BValue&) override { return make<Mirror>(); }
};

// Stands after info and params, since objects of one file are built in the order written and
// create needs both.
const BGDBuiltInAdapter registered(&NAMirror::create);

} // namespace
