#include "engine/render/Sprite.h"

#include "engine/core/Log.h"
#include "engine/render/Polygon.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

#include <array>

namespace engine {

namespace {

// Where a picture's two edges and the two cuts between them lie along one side: in the node, and in what is left
// of the picture after trimming, from 0 to 1.
struct Cuts {
    std::array<float, 4> place, part;
};

// The borders keep their width as long as there is room for both, in the picture and in the node.
Cuts cut(float picture, float node, float firstShown, float shown, double before, double after) {
    float near = std::clamp(static_cast<float>(before * picture), 0.0f, picture);
    float far = std::clamp(static_cast<float>(after * picture), 0.0f, picture);
    if (near + far > picture) {
        const float fit = picture / (near + far);
        near *= fit;
        far *= fit;
    }
    const float border = near + far > node ? node / (near + far) : 1;
    const float center = near + far < picture ? (node - (near + far) * border) / (picture - near - far) : 0;

    const float end = firstShown + shown;
    const float places[] = {firstShown, std::clamp(near, firstShown, end), std::clamp(picture - far, firstShown, end), end};
    Cuts cuts;
    for (size_t i = 0; i < 4; ++i) {
        const float place = places[i];
        cuts.part[i] = (place - firstShown) / shown;
        const bool isFar = place >= picture - far;
        // Where the two borders meet in the picture, each still keeps to its own side.
        if (place <= near && (i < 2 || !isFar)) cuts.place[i] = place * border;
        else if (isFar) cuts.place[i] = node - (picture - place) * border;
        else cuts.place[i] = near * border + (place - near) * center;
    }
    return cuts;
}

} // namespace

RefPtr<Sprite> Sprite::create(std::string_view path) {
    return createWithTexture(RefPtr<Texture>(Stage::get().textures().addImage(path)));
}

RefPtr<Sprite> Sprite::create(std::string_view path, const Rect& rect) {
    return createWithTexture(RefPtr<Texture>(Stage::get().textures().addImage(path)), rect);
}

RefPtr<Sprite> Sprite::createWithTexture(RefPtr<Texture> texture) {
    if (!texture) return nullptr;
    const Rect whole({}, texture->getContentSize());
    return createWithTexture(std::move(texture), whole);
}

RefPtr<Sprite> Sprite::createWithTexture(RefPtr<Texture> texture, const Rect& rect, bool rotated) {
    auto sprite = create();
    return texture && sprite->initWithTexture(std::move(texture), rect, rotated) ? sprite : nullptr;
}

RefPtr<Sprite> Sprite::createWithFrame(RefPtr<SpriteFrame> frame) {
    if (!frame) return nullptr;
    auto sprite = create();
    sprite->setSpriteFrame(std::move(frame));
    return sprite;
}

RefPtr<Sprite> Sprite::createWithFrameName(std::string_view name) {
    return createWithFrame(RefPtr<SpriteFrame>(Stage::get().frames().find(name)));
}

bool Sprite::init() {
    if (!Node::init()) return false;
    setAnchorPoint({0.5f, 0.5f});
    setOpacityModifiesColor(true);
    return true;
}

bool Sprite::initWithTexture(RefPtr<Texture> texture, const Rect& rect, bool rotated) {
    setTexture(std::move(texture));
    setTextureRect(rect, rotated, rect.size);
    return true;
}

// --- What is shown

void Sprite::setTexture(RefPtr<Texture> texture) {
    if (texture_ == texture) return;
    texture_ = std::move(texture);
    placedFor_ = {-1, -1};
    if (texture_ && rect_.size == Size()) setTextureRect(Rect({}, texture_->getContentSize()));
}

void Sprite::setTexture(std::string_view path) {
    setTexture(RefPtr<Texture>(Stage::get().textures().addImage(path)));
    if (texture_) setTextureRect(Rect({}, texture_->getContentSize()));
}

void Sprite::setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize) {
    rect_ = rect;
    rotated_ = rotated;
    untrimmedSize_ = untrimmedSize;
    offset_ = {};
    placedFor_ = {-1, -1};
    setContentSize(untrimmedSize);
}

void Sprite::setUntrimmedSize(const Size& size) {
    untrimmedSize_ = size;
    placedFor_ = {-1, -1};
    setContentSize(size);
}

void Sprite::setVertexRect(const Rect& rect) {
    rect_ = rect;
    placedFor_ = {-1, -1};
}

void Sprite::setSpriteFrame(RefPtr<SpriteFrame> frame) {
    if (!frame) return;
    setTexture(RefPtr<Texture>(frame->getTexture()));
    setTextureRect(frame->getRect(), frame->isRotated(), frame->getOriginalSize());
    offset_ = frame->getOffset();
}

void Sprite::setSpriteFrame(const std::string& name) {
    if (SpriteFrame* frame = Stage::get().frames().find(name)) return setSpriteFrame(RefPtr<SpriteFrame>(frame));
    logError("[Sprite::setSpriteFrame] no frame \"%s\"", name.c_str());
}

void Sprite::copyPicture(const Sprite& other) {
    setSpriteFrame(other.getSpriteFrame());
    setStretched(other.stretched_);
    setFlippedX(other.flippedX_);
    setFlippedY(other.flippedY_);
    setInsets(other.insets_);
    setSlicing(other.slicing_);
    setBlendFunc(other.blend_);
    setGrey(other.grey_);
}

// --- How it is spread

void Sprite::setStretched(bool stretched) {
    stretched_ = stretched;
    placedFor_ = {-1, -1};
}

void Sprite::setFlippedX(bool flipped) {
    flippedX_ = flipped;
    placedFor_ = {-1, -1};
}

void Sprite::setFlippedY(bool flipped) {
    flippedY_ = flipped;
    placedFor_ = {-1, -1};
}

void Sprite::setInsets(const Insets& insets) {
    if (!std::isfinite(insets.left + insets.right + insets.top + insets.bottom)) return;
    insets_ = insets;
    sliced_ = slicing_ && insets != Insets();
}

void Sprite::setSlicing(bool slicing) {
    slicing_ = slicing;
    setInsets(insets_);
}

void Sprite::setCenterRect(const Rect& rect) {
    const double width = untrimmedSize_.width, height = untrimmedSize_.height;
    if (width <= 0 || height <= 0) return;
    const double left = rect.origin.x / width, top = rect.origin.y / height;
    setInsets({left, 1 - left - rect.size.width / width, top, 1 - top - rect.size.height / height});
}

Rect Sprite::getCenterRect() const {
    const double width = untrimmedSize_.width, height = untrimmedSize_.height;
    return {static_cast<float>(insets_.left * width), static_cast<float>(insets_.top * height),
            static_cast<float>((1 - insets_.left - insets_.right) * width), static_cast<float>((1 - insets_.top - insets_.bottom) * height)};
}

void Sprite::setOutline(std::vector<Vec2> outline) {
    outline_ = nullptr;
    if (outline.size() < 3) return;
    outline_ = std::make_unique<Outline>();
    outline_->triangles = triangulate(outline);
    outline_->points = std::move(outline);
}

// The shown part's bottom left corner in the untrimmed picture.
Vec2 Sprite::trimmedOrigin() const {
    return Vec2(untrimmedSize_.width - rect_.size.width, untrimmedSize_.height - rect_.size.height) / 2 + offset_;
}

void Sprite::place() {
    const Size content = placedFor_ = getContentSize();
    Vec2 scale(1, 1);
    if (stretched_ && untrimmedSize_.width > 0) scale.x = content.width / untrimmedSize_.width;
    if (stretched_ && untrimmedSize_.height > 0) scale.y = content.height / untrimmedSize_.height;
    const Vec2 corner = trimmedOrigin();
    placed_.size = {rect_.size.width * scale.x, rect_.size.height * scale.y};
    placed_.origin = {(content.width - untrimmedSize_.width * scale.x) / 2 + corner.x * scale.x,
                      (content.height - untrimmedSize_.height * scale.y) / 2 + corner.y * scale.y};
    if (flippedX_) {
        placed_.origin.x = content.width - placed_.origin.x;
        placed_.size.x = -placed_.size.x;
    }
    if (flippedY_) {
        placed_.origin.y = content.height - placed_.origin.y;
        placed_.size.y = -placed_.size.y;
    }

    if (!texture_) return;
    // Rows of a picture run down, the world's up. A rotated frame lies on its right side.
    const Size whole = texture_->getContentSizeInPixels();
    const float x = rect_.minX() / whole.width, y = rect_.minY() / whole.height;
    if (rotated_) {
        placed_.texOrigin = {x, y};
        placed_.texRight = {0, rect_.size.width / whole.height};
        placed_.texUp = {rect_.size.height / whole.width, 0};
    } else {
        placed_.texOrigin = {x, rect_.maxY() / whole.height};
        placed_.texRight = {rect_.size.width / whole.width, 0};
        placed_.texUp = {0, -rect_.size.height / whole.height};
    }
}

// --- Drawing

Color4 Sprite::drawnColor() const {
    const Color4 color(getDisplayedColor(), getDisplayedOpacity());
    return isOpacityModifiesColor() ? color.premultiplied() : color;
}

void Sprite::draw(Renderer& renderer, const Mat4& transform) {
    if (!texture_) return;
    if (placedFor_ != getContentSize()) place();
    ProgramState* state = getProgramState();
    if (!state && grey_) state = ProgramCache::get().builtInState(BuiltInProgram::Grey);
    const Material material{texture_.get(), state, blend_};
    if (outline_) return drawOutline(renderer, transform, material);
    if (sliced_ && stretched_) return drawSlices(renderer, transform, material);

    const auto corners = renderer.quads(getGlobalZ(), material);
    const Color4 color = drawnColor();
    const auto& m = transform.m;
    const Placed& p = placed_;
    const Vec3 origin = transform.apply(Vec3{p.origin.x, p.origin.y, 0});
    const Vec3 right{m[0] * p.size.x, m[1] * p.size.x, m[2] * p.size.x}, up{m[4] * p.size.y, m[5] * p.size.y, m[6] * p.size.y};
    const Vec3 above{origin.x + up.x, origin.y + up.y, origin.z + up.z};
    corners[0] = {origin, color, p.texOrigin};
    corners[1] = {{origin.x + right.x, origin.y + right.y, origin.z + right.z}, color, p.texOrigin + p.texRight};
    corners[2] = {above, color, p.texOrigin + p.texUp};
    corners[3] = {{above.x + right.x, above.y + right.y, above.z + right.z}, color, p.texOrigin + p.texRight + p.texUp};
}

void Sprite::drawSlices(Renderer& renderer, const Mat4& transform, const Material& material) {
    if (rect_.size.width <= 0 || rect_.size.height <= 0) return;
    const Size& node = getContentSize();
    const Vec2 shown = trimmedOrigin();
    const Cuts x = cut(untrimmedSize_.width, node.width, shown.x, rect_.size.width, insets_.left, insets_.right);
    const Cuts y = cut(untrimmedSize_.height, node.height, shown.y, rect_.size.height, insets_.bottom, insets_.top);
    const Color4 color = drawnColor();
    Vertex corners[4][4];
    for (size_t row = 0; row < 4; ++row) {
        for (size_t column = 0; column < 4; ++column) {
            const Vec3 at{flippedX_ ? node.width - x.place[column] : x.place[column], flippedY_ ? node.height - y.place[row] : y.place[row], 0};
            corners[row][column] = {transform.apply(at), color, placed_.texAt({x.part[column], y.part[row]})};
        }
    }
    Vertex* corner = renderer.quads(getGlobalZ(), material, 9).data();
    for (size_t row = 0; row < 3; ++row)
        for (size_t column = 0; column < 3; ++column)
            for (size_t i = 0; i < 4; ++i) *corner++ = corners[row + i / 2][column + i % 2];
}

void Sprite::drawOutline(Renderer& renderer, const Mat4& transform, const Material& material) {
    const Vec2 shown = trimmedOrigin();
    const Color4 color = drawnColor();
    const auto mesh = renderer.triangles(getGlobalZ(), material, outline_->points.size(), outline_->triangles.size());
    for (size_t i = 0; i < mesh.vertices.size(); ++i) {
        const Vec2 from = outline_->points[i] - shown, part(from.x / rect_.size.width, from.y / rect_.size.height);
        const Vec2 at = placed_.at(part);
        mesh.vertices[i] = {transform.apply(Vec3{at.x, at.y, 0}), color, placed_.texAt(part)};
    }
    std::copy(outline_->triangles.begin(), outline_->triangles.begin() + mesh.indices.size(), mesh.indices.begin());
}

} // namespace engine
