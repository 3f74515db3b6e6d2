#include "corvel/view/adapters/CreationResource.h"
#include "corvel/view/adapters/NANode.h"
#include "engine/render/Scale9Sprite.h"

#include <algorithm>

using engine::BlendFunc;
using engine::BlendProtocol;
using engine::Rect;
using engine::RefPtr;
using engine::Scale9Sprite;
using engine::Size;
using engine::Sprite;

namespace {

// --- Blending

const ParamNames blendFactors{
    {"GL_ZERO", 0}, {"GL_DST_ALPHA", 772}, {"GL_ONE_MINUS_DST_ALPHA", 773}, {"GL_ONE_MINUS_SRC_ALPHA", 771}, {"GL_SRC_ALPHA", 770}, {"GL_ONE", 1},
};

NParam<BlendProtocol> blendParam(const char* key, int initial, unsigned BlendFunc::*factor) {
    NParam<BlendProtocol> made = partParam(key, initial, &BlendProtocol::setBlendFunc, &BlendProtocol::getBlendFunc, factor);
    made.kind = PK_INT_LIST;
    made.names = blendFactors;
    return made;
}

const NTypeInfo blendingInfo{
    .type = NT_BLENDING, .name = "Blending", .schema = {},
    .edit = {0, 1}, .save = {0, 1}, .crossTarget = {0, 1}, .canCreate = false,
};
const std::vector<NParam<BlendProtocol>> blendingParams{
    blendParam("blend_src", 1, &BlendFunc::source),
    blendParam("blend_dst", 771, &BlendFunc::destination),
};

// --- Sprites

using RectSide = float& (*)(Rect&);
float& left(Rect& rect) { return rect.origin.x; }
float& top(Rect& rect) { return rect.origin.y; }
float& width(Rect& rect) { return rect.size.width; }
float& height(Rect& rect) { return rect.size.height; }

// What is stored is in points, or a part of one of the texture's sides.
using TextureSide = float Size::*;
constexpr TextureSide inPoints = nullptr;

float unitOf(const Sprite& sprite, TextureSide whole) {
    if (whole == inPoints) return 1;
    return sprite.getTexture() ? sprite.getTexture()->getContentSize().*whole : 0;
}

float inUnits(float points, float unit) { return unit > 0 ? points / unit : 0; }

auto rectParam(const char* key, float initial, RectSide side, TextureSide whole = inPoints) {
    const auto set = [=](Sprite& sprite, float value) {
        Rect rect = sprite.getTextureRect();
        side(rect) = value * unitOf(sprite, whole);
        sprite.setVertexRect(rect);
    };
    const auto get = [=](Sprite& sprite) {
        Rect rect = sprite.getTextureRect();
        return inUnits(side(rect), unitOf(sprite, whole));
    };
    return param(key, initial, set, get);
}

auto untrimmedParam(const char* key, float initial, float Size::*side, TextureSide whole = inPoints) {
    const auto set = [=](Sprite& sprite, float value) {
        Size size = sprite.getUntrimmedSize();
        size.*side = value * unitOf(sprite, whole);
        sprite.setUntrimmedSize(size);
    };
    return param(key, initial, set, [=](Sprite& sprite) { return inUnits(sprite.getUntrimmedSize().*side, unitOf(sprite, whole)); });
}

// A size belongs to the picture, so that another node doesn't take it over.
const NTypeInfo spriteInfo{
    .type = NT_SPRITE, .name = "Sprite", .schema = {NT_SPRITE, NT_BLENDING, NT_NODE},
    .edit = {0, 1, 2, 3, 4}, .save = {0, 5, 6, 7, 8}, .crossTarget = {0},
    .hiddenInCrossTarget = {{NT_NODE, {NP_CS_HEIGHT, NP_CS_WIDTH}}},
    .defaults = heldAt(0.5f), .creation = {picturesOf("Texture", true)},
};
const std::vector<NParam<Sprite>> spriteParams{
    param("stretched", true, &Sprite::setStretched, &Sprite::isStretched),
    rectParam("tex_rect_x", 0, left),
    rectParam("tex_rect_y", 0, top),
    rectParam("tex_rect_w", 0, width),
    rectParam("tex_rect_h", 0, height),
    rectParam("rtex_rect_x", 0, left, &Size::width),
    rectParam("rtex_rect_y", 0, top, &Size::height),
    rectParam("rtex_rect_w", 1, width, &Size::width),
    rectParam("rtex_rect_h", 1, height, &Size::height),
    untrimmedParam("or_size_w", 0, &Size::width),
    untrimmedParam("or_size_h", 0, &Size::height),
    untrimmedParam("ror_size_w", 1, &Size::width, &Size::width),
    untrimmedParam("ror_size_h", 1, &Size::height, &Size::height),
    param("flip_x", false, &Sprite::setFlippedX, &Sprite::isFlippedX),
    param("flip_y", false, &Sprite::setFlippedY, &Sprite::isFlippedY),
};

// --- Nine-slice sprites

using S9 = Scale9Sprite;
using GetInset = float (S9::*)() const;
using SetInset = void (S9::*)(float);

// An inset leaves its opposite the room that it has.
auto insetParam(const char* key, SetInset set, GetInset get, GetInset opposite, float Size::*side, ParamIds bothInsets) {
    const auto setInRoom = [=](S9& sprite, float value) {
        const float room = std::max(0.0f, sprite.getUntrimmedSize().*side - (sprite.*opposite)());
        (sprite.*set)(std::clamp(value, 0.0f, room));
    };
    return param(key, 0.0f, setInRoom, get).refreshing({{NT_SCALE9_SPRITE, std::move(bothInsets)}});
}

auto relativeInsetParam(const char* key, SetInset set, GetInset get, float Size::*side) {
    return param(key, 0.0f, [=](S9& sprite, float part) { (sprite.*set)(part * sprite.getUntrimmedSize().*side); },
                 [=](S9& sprite) { return inUnits((sprite.*get)(), sprite.getUntrimmedSize().*side); });
}

const NTypeInfo scale9Info{
    .type = NT_SCALE9_SPRITE, .name = "Scale9Sprite", .schema = {NT_SCALE9_SPRITE, NT_BLENDING, NT_NODE},
    .edit = {0, 1, 2, 3, 8}, .save = {4, 5, 6, 7, 8}, .crossTarget = {4, 5, 6, 7, 8},
    .defaults = heldAt(0.5f), .creation = {picturesOf("Texture", true)},
};
const std::vector<NParam<S9>> scale9Params{
    insetParam("inset_left", &S9::setInsetLeft, &S9::getInsetLeft, &S9::getInsetRight, &Size::width, {0, 1}),
    insetParam("inset_right", &S9::setInsetRight, &S9::getInsetRight, &S9::getInsetLeft, &Size::width, {1, 0}),
    insetParam("inset_top", &S9::setInsetTop, &S9::getInsetTop, &S9::getInsetBottom, &Size::height, {2, 3}),
    insetParam("inset_bottom", &S9::setInsetBottom, &S9::getInsetBottom, &S9::getInsetTop, &Size::height, {3, 2}),
    relativeInsetParam("rinset_left", &S9::setInsetLeft, &S9::getInsetLeft, &Size::width),
    relativeInsetParam("rinset_right", &S9::setInsetRight, &S9::getInsetRight, &Size::width),
    relativeInsetParam("rinset_top", &S9::setInsetTop, &S9::getInsetTop, &Size::height),
    relativeInsetParam("rinset_bottom", &S9::setInsetBottom, &S9::getInsetBottom, &Size::height),
    param("s9_enable", true, &S9::setScale9Enabled, &S9::isScale9Enabled),
};

} // namespace

// Gives its blending to any node that has one.
class NABlendProtocol : public NTableAdapter<BlendProtocol> {
public:
    static NAdapter* create() { return createAdapter<NABlendProtocol>(); }
    NABlendProtocol() : NTableAdapter(blendingInfo, blendingParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue&) override { return nullptr; }
};

class NASprite : public NTableAdapter<Sprite> {
public:
    static NAdapter* create() { return createAdapter<NASprite>(); }
    NASprite() : NTableAdapter(spriteInfo, spriteParams) {}

private:
    // A sprite with an outline of its own has no plain rectangle.
    bool isListed(ParamList, int id, Sprite* sprite) override {
        return id == 0 || (sprite && sprite->getRenderMode() == Sprite::RenderMode::Quad);
    }
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto sprite = Sprite::create();
        return showCreationPicture(*sprite, creation) ? sprite : nullptr;
    }
};

class NAScale9Sprite : public NTableAdapter<Scale9Sprite> {
public:
    static NAdapter* create() { return createAdapter<NAScale9Sprite>(); }
    NAScale9Sprite() : NTableAdapter(scale9Info, scale9Params) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        if (!creation.checkType(BValue::STRING) && !creation.isStringMap()) return nullptr;
        const auto sprite = Scale9Sprite::create();
        return showCreationPicture(*sprite, creation) ? sprite : nullptr;
    }
};

static const BGDBuiltInAdapter blending(&NABlendProtocol::create), sprite(&NASprite::create), scale9(&NAScale9Sprite::create);
