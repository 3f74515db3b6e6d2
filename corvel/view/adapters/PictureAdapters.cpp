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

const std::vector<std::pair<std::string, BValue>> blendFactors{
    {"GL_ZERO", 0}, {"GL_DST_ALPHA", 772}, {"GL_ONE_MINUS_DST_ALPHA", 773}, {"GL_ONE_MINUS_SRC_ALPHA", 771}, {"GL_SRC_ALPHA", 770}, {"GL_ONE", 1},
};

bool setBlend(BlendProtocol& node, unsigned BlendFunc::*factor, const BValue& value) {
    BlendFunc blend = node.getBlendFunc();
    blend.*factor = static_cast<unsigned>(value.getInt());
    node.setBlendFunc(blend);
    return true;
}

const NTypeInfo blendingInfo{
    .type = NT_BLENDING, .name = "Blending", .schema = {},
    .edit = {0, 1}, .save = {0, 1}, .crossTarget = {0, 1}, .canCreate = false,
};
const std::vector<NParam<BlendProtocol>> blendingParams{
    {"blend_src", PK_INT_LIST, 1, [](BlendProtocol& n, const BValue& v) { return setBlend(n, &BlendFunc::source, v); },
     [](BlendProtocol& n) { return BValue(int(n.getBlendFunc().source)); }, {}, blendFactors},
    {"blend_dst", PK_INT_LIST, 771, [](BlendProtocol& n, const BValue& v) { return setBlend(n, &BlendFunc::destination, v); },
     [](BlendProtocol& n) { return BValue(int(n.getBlendFunc().destination)); }, {}, blendFactors},
};

// --- Sprites

Size textureSize(const Sprite& sprite) { return sprite.getTexture() ? sprite.getTexture()->getContentSize() : Size(); }

using RectSide = float& (*)(Rect&);
float& left(Rect& rect) { return rect.origin.x; }
float& top(Rect& rect) { return rect.origin.y; }
float& width(Rect& rect) { return rect.size.width; }
float& height(Rect& rect) { return rect.size.height; }

bool setRect(Sprite& sprite, RectSide side, float value) {
    Rect rect = sprite.getTextureRect();
    side(rect) = value;
    sprite.setVertexRect(rect);
    return true;
}

BValue getRect(Sprite& sprite, RectSide side, float unit = 1) {
    Rect rect = sprite.getTextureRect();
    return unit > 0 ? side(rect) / unit : 0.0f;
}

bool setUntrimmed(Sprite& sprite, float Size::*side, float value) {
    Size size = sprite.getUntrimmedSize();
    size.*side = value;
    sprite.setTextureRect(sprite.getTextureRect(), false, size);
    return true;
}

BValue getUntrimmed(Sprite& sprite, float Size::*side, float unit = 1) { return unit > 0 ? sprite.getUntrimmedSize().*side / unit : 0.0f; }

// A size belongs to the picture, so that another node doesn't take it over.
const NTypeInfo spriteInfo{
    .type = NT_SPRITE, .name = "Sprite", .schema = {NT_SPRITE, NT_BLENDING, NT_NODE},
    .edit = {0, 1, 2, 3, 4}, .save = {0, 5, 6, 7, 8}, .crossTarget = {0},
    .hiddenInCrossTarget = {{NT_NODE, {NP_CS_HEIGHT, NP_CS_WIDTH}}},
    .defaults = heldAt(0.5f), .creation = {picturesOf("Texture", true)},
};
const std::vector<NParam<Sprite>> spriteParams{
    {"stretched", PK_BOOL, true, [](Sprite& s, const BValue& v) { s.setStretched(v.getBool()); return true; }, [](Sprite& s) { return BValue(s.isStretched()); }},
    {"tex_rect_x", PK_FLOAT, 0.0f, [](Sprite& s, const BValue& v) { return setRect(s, left, v.getFloat()); }, [](Sprite& s) { return getRect(s, left); }},
    {"tex_rect_y", PK_FLOAT, 0.0f, [](Sprite& s, const BValue& v) { return setRect(s, top, v.getFloat()); }, [](Sprite& s) { return getRect(s, top); }},
    {"tex_rect_w", PK_FLOAT, 0.0f, [](Sprite& s, const BValue& v) { return setRect(s, width, v.getFloat()); }, [](Sprite& s) { return getRect(s, width); }},
    {"tex_rect_h", PK_FLOAT, 0.0f, [](Sprite& s, const BValue& v) { return setRect(s, height, v.getFloat()); }, [](Sprite& s) { return getRect(s, height); }},
    {"rtex_rect_x", PK_FLOAT, 0.0f, [](Sprite& s, const BValue& v) { return setRect(s, left, v.getFloat() * textureSize(s).width); }, [](Sprite& s) { return getRect(s, left, textureSize(s).width); }},
    {"rtex_rect_y", PK_FLOAT, 0.0f, [](Sprite& s, const BValue& v) { return setRect(s, top, v.getFloat() * textureSize(s).height); }, [](Sprite& s) { return getRect(s, top, textureSize(s).height); }},
    {"rtex_rect_w", PK_FLOAT, 1.0f, [](Sprite& s, const BValue& v) { return setRect(s, width, v.getFloat() * textureSize(s).width); }, [](Sprite& s) { return getRect(s, width, textureSize(s).width); }},
    {"rtex_rect_h", PK_FLOAT, 1.0f, [](Sprite& s, const BValue& v) { return setRect(s, height, v.getFloat() * textureSize(s).height); }, [](Sprite& s) { return getRect(s, height, textureSize(s).height); }},
    {"or_size_w", PK_FLOAT, 0.0f, [](Sprite& s, const BValue& v) { return setUntrimmed(s, &Size::width, v.getFloat()); }, [](Sprite& s) { return getUntrimmed(s, &Size::width); }},
    {"or_size_h", PK_FLOAT, 0.0f, [](Sprite& s, const BValue& v) { return setUntrimmed(s, &Size::height, v.getFloat()); }, [](Sprite& s) { return getUntrimmed(s, &Size::height); }},
    {"ror_size_w", PK_FLOAT, 1.0f, [](Sprite& s, const BValue& v) { return setUntrimmed(s, &Size::width, v.getFloat() * textureSize(s).width); }, [](Sprite& s) { return getUntrimmed(s, &Size::width, textureSize(s).width); }},
    {"ror_size_h", PK_FLOAT, 1.0f, [](Sprite& s, const BValue& v) { return setUntrimmed(s, &Size::height, v.getFloat() * textureSize(s).height); }, [](Sprite& s) { return getUntrimmed(s, &Size::height, textureSize(s).height); }},
    {"flip_x", PK_BOOL, false, [](Sprite& s, const BValue& v) { s.setFlippedX(v.getBool()); return true; }, [](Sprite& s) { return BValue(s.isFlippedX()); }},
    {"flip_y", PK_BOOL, false, [](Sprite& s, const BValue& v) { s.setFlippedY(v.getBool()); return true; }, [](Sprite& s) { return BValue(s.isFlippedY()); }},
};

// --- Nine-slice sprites

using GetInset = float (Scale9Sprite::*)() const;
using SetInset = void (Scale9Sprite::*)(float);

// An inset leaves its opposite the room that it has.
bool setInset(Scale9Sprite& sprite, SetInset set, GetInset opposite, float Size::*side, const BValue& value) {
    const float room = std::max(0.0f, sprite.getUntrimmedSize().*side - (sprite.*opposite)());
    (sprite.*set)(std::clamp(value.getFloat(), 0.0f, room));
    return true;
}

bool setRelativeInset(Scale9Sprite& sprite, SetInset set, float Size::*side, const BValue& value) {
    (sprite.*set)(value.getFloat() * sprite.getUntrimmedSize().*side);
    return true;
}

BValue getRelativeInset(Scale9Sprite& sprite, GetInset get, float Size::*side) {
    const float whole = sprite.getUntrimmedSize().*side;
    return whole > 0 ? (sprite.*get)() / whole : 0.0f;
}

const NTypeInfo scale9Info{
    .type = NT_SCALE9_SPRITE, .name = "Scale9Sprite", .schema = {NT_SCALE9_SPRITE, NT_BLENDING, NT_NODE},
    .edit = {0, 1, 2, 3, 8}, .save = {4, 5, 6, 7, 8}, .crossTarget = {4, 5, 6, 7, 8},
    .defaults = heldAt(0.5f), .creation = {picturesOf("Texture", true)},
};
using S9 = Scale9Sprite;
const std::vector<NParam<S9>> scale9Params{
    {"inset_left", PK_FLOAT, 0.0f, [](S9& s, const BValue& v) { return setInset(s, &S9::setInsetLeft, &S9::getInsetRight, &Size::width, v); }, [](S9& s) { return BValue(s.getInsetLeft()); }, {}, {}, {{NT_SCALE9_SPRITE, {0, 1}}}},
    {"inset_right", PK_FLOAT, 0.0f, [](S9& s, const BValue& v) { return setInset(s, &S9::setInsetRight, &S9::getInsetLeft, &Size::width, v); }, [](S9& s) { return BValue(s.getInsetRight()); }, {}, {}, {{NT_SCALE9_SPRITE, {1, 0}}}},
    {"inset_top", PK_FLOAT, 0.0f, [](S9& s, const BValue& v) { return setInset(s, &S9::setInsetTop, &S9::getInsetBottom, &Size::height, v); }, [](S9& s) { return BValue(s.getInsetTop()); }, {}, {}, {{NT_SCALE9_SPRITE, {2, 3}}}},
    {"inset_bottom", PK_FLOAT, 0.0f, [](S9& s, const BValue& v) { return setInset(s, &S9::setInsetBottom, &S9::getInsetTop, &Size::height, v); }, [](S9& s) { return BValue(s.getInsetBottom()); }, {}, {}, {{NT_SCALE9_SPRITE, {3, 2}}}},
    {"rinset_left", PK_FLOAT, 0.0f, [](S9& s, const BValue& v) { return setRelativeInset(s, &S9::setInsetLeft, &Size::width, v); }, [](S9& s) { return getRelativeInset(s, &S9::getInsetLeft, &Size::width); }},
    {"rinset_right", PK_FLOAT, 0.0f, [](S9& s, const BValue& v) { return setRelativeInset(s, &S9::setInsetRight, &Size::width, v); }, [](S9& s) { return getRelativeInset(s, &S9::getInsetRight, &Size::width); }},
    {"rinset_top", PK_FLOAT, 0.0f, [](S9& s, const BValue& v) { return setRelativeInset(s, &S9::setInsetTop, &Size::height, v); }, [](S9& s) { return getRelativeInset(s, &S9::getInsetTop, &Size::height); }},
    {"rinset_bottom", PK_FLOAT, 0.0f, [](S9& s, const BValue& v) { return setRelativeInset(s, &S9::setInsetBottom, &Size::height, v); }, [](S9& s) { return getRelativeInset(s, &S9::getInsetBottom, &Size::height); }},
    {"s9_enable", PK_BOOL, true, [](S9& s, const BValue& v) { s.setScale9Enabled(v.getBool()); return true; }, [](S9& s) { return BValue(s.isScale9Enabled()); }},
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
