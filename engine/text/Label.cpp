/*
 * Lays out a text in lines and draws it with its effects from a font atlas. Setters that change
 * measures call layOut(), which breaks the lines, sets the content size and moves the letters
 * handed out as sprites. Setters that change only the look reset arrangedAt_, and draw() then has
 * arrange() rebuild the meshes, layer by layer and line by line. Measuring, positions and meshes
 * rest on the same spacing(), lineStart() and walk(), so a change to one of these must suit them
 * all.
 */
#include "engine/text/Label.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/scene/Stage.h"
#include "engine/text/FontCache.h"
#include "engine/text/Letter.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Parts of the font's size.
constexpr float boldness = 1 / 48.0f, ownOutline = 1 / 14.0f, glowThickness = 1 / 14.0f, glowSoftness = 1 / 6.0f;
constexpr float barThickness = 1 / 15.0f, underlineDepth = 1 / 9.0f, strikeHeight = 0.27f;
// How far an italic letter leans for each unit of its height.
constexpr float lean = 0.21f;

// The share of the free room that lies before the text: a value of 1 gives 0.5 and so centres it.
float partFor(HorizontalAlign align) { return static_cast<float>(align) / 2; }
float partFor(VerticalAlign align) { return static_cast<float>(align) / 2; }

// Calls a function with each letter's index, its glyph, and where on the line the pen stands.
template <class Visit> float walk(std::u32string_view text, const TextLine& line, uint32_t end, FontAtlas& font, float spacing, Visit&& visit) {
    // With advances of 10 and 8, a kerning of -1 and a spacing of 2, the letters stand at 0 and 11
    // and the result is 21, the last spacing included. A letter that no font has takes no room and
    // breaks the kerning between its neighbours.
    float x = 0;
    const FontAtlas::Glyph* before = nullptr;
    for (uint32_t i = line.first; i < end; ++i) {
        const auto* glyph = font.find(text[i]);
        if (glyph) {
            if (before) x += static_cast<float>(font.kerning(*before, *glyph));
            visit(static_cast<int>(i), *glyph, x);
            x += static_cast<float>(glyph->advance) + spacing;
        }
        before = glyph;
    }
    return x;
}

template <class Font> RefPtr<Label> createWith(const std::string& text, const Font& font, const std::string& file) {
    if (file.empty()) return nullptr;
    if (!Files::get().exists(file)) {
        logError("[Label::create] \"%s\" is missing", file.c_str());
        return nullptr;
    }
    auto label = Label::create();
    // The result is not looked at: a file that exists but is damaged gives a label without an
    // atlas, which draws nothing.
    label->setFont(font);
    label->setString(text);
    return label;
}

} // namespace

// --- Making

RefPtr<Label> Label::create(const std::string& text, const TrueTypeFont& font) { return createWith(text, font, font.file); }

RefPtr<Label> Label::create(const std::string& text, const BitmapFont& font) { return createWith(text, font, font.file); }

RefPtr<Label> Label::create(const std::string& text, const SystemFont& font) {
    auto label = create();
    label->setFont(font);
    label->setString(text);
    return label;
}

Label::Label() = default;
Label::~Label() = default;

bool Label::init() {
    if (!Node::init()) return false;
    setAnchorPoint({0.5f, 0.5f});
    return true;
}

// --- Font

bool Label::setFont(const TrueTypeFont& font) {
    TrueTypeFont wished = font;
    // An empty name means the file in use, so that size or outline can change alone.
    if (wished.file.empty()) wished.file = trueType_.file;
    if (!wished.file.empty() && !useFont(Kind::TrueType, Stage::get().fonts().getTrueType(wished.file, wished.size))) return false;
    // Has to follow useFont(), which clears the names of all three kinds.
    trueType_ = wished;
    outline_ = std::max(0, wished.outline);
    return true;
}

bool Label::setFont(const BitmapFont& font) {
    BitmapFont wished = font;
    if (wished.file.empty()) wished.file = bitmap_.file;
    if (!wished.file.empty() && !useFont(Kind::Bitmap, Stage::get().fonts().getBitmap(wished.file, wished.size, wished.imageOffset))) return false;
    bitmap_ = wished;
    // A wished size of 0 gives way to the one the atlas settled on. For another kind, atlas_ has
    // nothing to do with this font.
    if (kind_ == Kind::Bitmap) bitmap_.size = atlas_->getSize();
    return true;
}

bool Label::setFont(const SystemFont& font) {
    SystemFont wished = font;
    if (wished.family.empty()) wished.family = system_.family;
    // A label without any font takes even an empty family, for which fileOfFamily() finds the
    // ordinary font.
    const bool used = !wished.family.empty() || kind_ == Kind::None;
    if (used && !useFont(Kind::System, Stage::get().fonts().getTrueType(FontCache::fileOfFamily(wished.family), wished.size))) return false;
    system_ = wished;
    return true;
}

bool Label::useFont(Kind kind, FontAtlas* atlas) {
    if (!atlas) return false;
    kind_ = kind;
    trueType_.file.clear();
    bitmap_.file.clear();
    system_.family.clear();
    // A line height set by hand was meant for the old atlas; 0 goes back to the font's own.
    if (atlas_ != atlas) lineHeight_ = 0;
    // The reference is taken before layOut(), because looking up letters may bring in fallbacks,
    // and the cache may then sweep atlases that nobody holds.
    atlas_ = RefPtr<FontAtlas>(atlas);
    layOut();
    return true;
}

const std::string& Label::getFontName() const {
    return kind_ == Kind::System ? system_.family : kind_ == Kind::Bitmap ? bitmap_.file : trueType_.file;
}

float Label::getFontSize() const {
    return kind_ == Kind::System ? system_.size : kind_ == Kind::Bitmap ? bitmap_.size : trueType_.size;
}

const BlendFunc& Label::getBlendFunc() const {
    static constexpr BlendFunc straight = BlendFunc::straight(), premultiplied = BlendFunc::premultiplied();
    return blend_ ? *blend_ : kind_ == Kind::TrueType ? straight : premultiplied;
}

// --- Text

void Label::setString(const std::string& text) {
    if (text == string_) return;
    string_ = text;
    text_ = utf32FromUtf8(text);
    layOut();
}

void Label::setAlignment(HorizontalAlign horizontal, VerticalAlign vertical) {
    horizontal_ = std::clamp(horizontal, HorizontalAlign::Left, HorizontalAlign::Right);
    vertical_ = std::clamp(vertical, VerticalAlign::Top, VerticalAlign::Bottom);
    layOut();
}

void Label::setDimensions(const Size& size) {
    dimensions_ = size;
    layOut();
}

void Label::setMaxLineWidth(float width) {
    maxLineWidth_ = width;
    layOut();
}

void Label::setLetterSpacing(float spacing) {
    letterSpacing_ = spacing;
    layOut();
}

void Label::setLineHeight(float height) {
    lineHeight_ = height;
    layOut();
}

float Label::getLineHeight() const { return lineHeight_ > 0 || !atlas_ ? lineHeight_ : atlas_->getLineHeight(); }

// Bold letters grow by 1/48 of the size on both sides, hence twice that: 2 points more at size 48.
float Label::spacing() const { return letterSpacing_ + (isThickened() ? std::round(atlas_->getSize() * boldness * 2) : 0); }

void Label::layOut() {
    // The cache's scale is never below 0.25, so 0 can't match it and the next draw() arranges
    // anew.
    arrangedAt_ = 0;
    Size size;
    if (atlas_ && !text_.empty()) {
        const bool bothLimits = maxLineWidth_ > 0 && dimensions_.width > 0;
        // Of two limits the narrower counts. With one set, the larger value is that one: 0 and 200
        // give 200.
        const float limit = bothLimits ? std::min(maxLineWidth_, dimensions_.width) : std::max(maxLineWidth_, dimensions_.width);
        breakLines(text_, *atlas_, spacing(), limit, lines_);
        for (const TextLine& line : lines_) size.width = std::max(size.width, line.width);
        size.height = getLineHeight() * static_cast<float>(lines_.size());
    } else {
        // One empty line stays, since getLetterPosition() counts on a first line.
        lines_.assign(1, {});
    }
    setContentSize({dimensions_.width > 0 ? dimensions_.width : size.width, dimensions_.height > 0 ? dimensions_.height : size.height});
    // Comes last, because lineStart() reads the new lines and the new content size.
    if (!letters_.empty()) placeLetters();
}

Vec2 Label::lineStart(const TextLine& line) const {
    const Size& size = getContentSize();
    const float height = getLineHeight(), free = size.height - height * static_cast<float>(lines_.size());
    // The line's number comes from its address, so it must be an element of lines_ and not a copy.
    // In a height of 100 with two lines of 40, centred, the second has its top at 100 - 10 - 40 =
    // 50.
    const float top = size.height - free * partFor(vertical_) - height * static_cast<float>(&line - lines_.data());
    const float gap = height - atlas_->getLineHeight(); // half of it above the letters, half below
    return {std::floor((size.width - line.width) * partFor(horizontal_)), std::floor(top - gap / 2 - atlas_->getAscent())};
}

// --- Letters

Vec2 Label::getLetterPosition(int index) const {
    if (!atlas_) return {};
    const auto wanted = static_cast<uint32_t>(std::clamp(index, 0, getLetterCount()));
    // The letter's line is the one before the first that starts beyond it: with starts at 0, 6 and
    // 12, letter 7 lies in the second. Skipping the first line in the search keeps the step back
    // within the list.
    const auto after = std::find_if(lines_.begin() + 1, lines_.end(), [&](const TextLine& line) { return line.first > wanted; });
    const TextLine& line = *(after - 1);
    const float x = walk(text_, line, wanted, *atlas_, spacing(), [](int, const auto&, float) {});
    // From the baseline up to the line's top and down by its height, which is the lower left
    // corner of the letter's cell.
    return lineStart(line) + Vec2(x, atlas_->getAscent() - atlas_->getLineHeight());
}

Sprite* Label::getLetter(int index) {
    if (!atlas_ || index < 0 || index >= getLetterCount()) return nullptr;
    if (const auto known = letters_.find(index); known != letters_.end()) return known->second.get();
    auto letter = Letter::create(*this, index);
    // Spaces and missing letters have no picture and give no sprite; nothing has been stored for
    // them yet.
    if (!place(*letter)) return nullptr;
    letters_[index] = letter;
    // The letter is still in the label's own mesh and must move to the sprite's at the next draw.
    arrangedAt_ = 0;
    addChild(letter);
    return letter.get();
}

bool Label::place(Letter& letter) {
    const auto index = static_cast<size_t>(letter.getIndex());
    // The text may have become shorter since the sprite was made; placeLetters() then drops it.
    const auto* glyph = atlas_ && index < text_.size() ? atlas_->find(text_[index]) : nullptr;
    if (!glyph) return false;
    const auto& picture = FontAtlas::picture(*glyph, {});
    if (!picture.texture) return false;
    const Size whole = picture.texture->getContentSizeInPixels();
    const Rect& source = picture.source;
    letter.setTexture(picture.texture);
    // The picture's source is in parts of the texture, while the sprite wants pixels: 0.25 of a
    // page 256 wide is 64.
    letter.setTextureRect({source.minX() * whole.width, source.minY() * whole.height, source.size.width * whole.width, source.size.height * whole.height},
                          false, {static_cast<float>(glyph->advance), atlas_->getLineHeight()});
    letter.setPosition(getLetterPosition(letter.getIndex()) + letter.getAnchorInPoints());
    return true;
}

void Label::placeLetters() {
    for (auto next = letters_.begin(); next != letters_.end();) {
        const auto entry = next++;
        // Keeps the letter alive after its entry is erased, as it is still needed to leave its
        // parent. One that was moved to another parent is only forgotten here.
        const RefPtr<Letter> letter = entry->second;
        if (letter->getParent() == this && place(*letter)) continue;
        letters_.erase(entry);
        if (letter->getParent() == this) removeChild(letter.get());
    }
}

// --- Look

void Label::setBold(bool bold) {
    bold_ = bold;
    layOut(); // thicker letters stand further apart
}

void Label::setItalic(bool italic) {
    italic_ = italic;
    // Leaning moves no pen, so new meshes do without a new layout.
    arrangedAt_ = 0;
}

void Label::setUnderline(bool underline) {
    underline_ = underline;
    arrangedAt_ = 0;
}

void Label::setStrikeThrough(bool strike) {
    strikeThrough_ = strike;
    arrangedAt_ = 0;
}

void Label::setOutline(const Color4& color, int thickness) {
    outlineColor_ = color;
    // A negative thickness asks for one that suits the font, 3 at size 42, and at least 1 for tiny
    // letters.
    outline_ = thickness >= 0 ? thickness : std::max(1, static_cast<int>(std::lround(getFontSize() * ownOutline)));
    trueType_.outline = outline_;
    arrangedAt_ = 0;
}

void Label::setShadow(const Color4& color, const Size& offset, int blur) {
    shadow_ = {color, offset, blur};
    arrangedAt_ = 0;
}

void Label::setGlow(const Color4& color) {
    glow_ = color;
    arrangedAt_ = 0;
}

void Label::clearEffects() {
    outline_ = trueType_.outline = 0;
    shadow_.reset();
    glow_.reset();
    arrangedAt_ = 0;
}

// --- Drawing

std::vector<TextLayer> Label::layers() const {
    const float size = atlas_->getSize();
    // Outline and shadow start from the bold shape, or it would cover them: at size 48, an outline
    // of 2 around bold letters thickens by 1 + 2 = 3.
    const float bold = isThickened() ? size * boldness : 0, outlined = bold + static_cast<float>(outline_);
    std::vector<TextLayer> layers;
    if (glow_) layers.push_back({TextPart::Glow, {outlined + size * glowThickness, size * glowSoftness}, {}});
    if (shadow_) layers.push_back({TextPart::Shadow, {outlined, static_cast<float>(std::max(0, shadow_->blur))}, shadow_->offset.toVec()});
    if (outline_ > 0) layers.push_back({TextPart::Outline, {outlined, 0}, {}});
    layers.push_back({TextPart::Text, {bold, 0}, {}});
    return layers;
}

TextColors Label::colors(const Color3& tint, uint8_t opacity) const {
    // Opacity fades all four colours, but the tint reaches the text's own colour alone.
    const auto faded = [&](const Color4& c) { return Color4(c.rgb(), Color4::scale(c.a, opacity)); };
    const Color4 text(Color4::scale(textColor_.r, tint.r), Color4::scale(textColor_.g, tint.g), Color4::scale(textColor_.b, tint.b), textColor_.a);
    return {faded(glow_.value_or(Color4())), faded(shadow_ ? shadow_->color : Color4()), faded(outlineColor_), faded(text)};
}

void Label::arrange() {
    mesh_.clear();
    // The sprites' meshes are filled below together with the label's, so they must start empty
    // too.
    for (const auto& [index, letter] : letters_) letter->mesh_.clear();
    const float slant = italic_ ? lean : 0;
    // Sprites have their origin at the cell's lower left corner, so the pen stands above it by
    // what the line height exceeds the ascent.
    const Vec2 inCell(0, atlas_->getLineHeight() - atlas_->getAscent());
    // Layers go outside and lines inside, so that the glow or shadow of one letter is added before
    // the text of any other and can't land on top of it.
    for (const TextLayer& layer : layers()) {
        for (const TextLine& line : lines_) {
            const Vec2 start = lineStart(line);
            walk(text_, line, line.end, *atlas_, spacing(), [&](int index, const FontAtlas::Glyph& glyph, float x) {
                const auto free = letters_.find(index);
                if (free == letters_.end()) mesh_.add(layer, glyph, start + Vec2(x, 0), slant);
                else free->second->mesh_.add(layer, glyph, inCell, slant);
            });
            addBars(layer, start, line.width);
        }
    }
}

void Label::addBars(const TextLayer& layer, const Vec2& start, float width) {
    if (width <= 0 || (!underline_ && !strikeThrough_)) return;
    const float size = atlas_->getSize(), thickness = std::max(1.0f, std::round(size * barThickness));
    const auto bar = [&](float y) { mesh_.addBar(layer, *atlas_, {start.x, start.y + std::round(y), width, thickness}); };
    // At size 30 the bar is 2 thick and its lower edge lies at -3.33 - 2, rounded to -5.
    if (underline_) bar(-size * underlineDepth - thickness);
    if (strikeThrough_) bar(size * strikeHeight - thickness / 2);
}

Vec2 Label::toWholePoints() const {
    const Vec2 anchor = getAnchorInPoints();
    // A centred label 101 wide has its anchor at 50.5, which would put letters between whole
    // points; the shift of 0.5 makes up for it.
    return {anchor.x - std::floor(anchor.x), anchor.y - std::floor(anchor.y)};
}

void Label::draw(Renderer& renderer, const Mat4& transform) {
    if (!atlas_ || text_.empty()) return;
    // Meshes last until a setter resets arrangedAt_ or the window's scale moves to another step,
    // when the atlas draws its pictures afresh.
    if (const float pixels = Stage::get().fonts().pixelsPerPoint(); arrangedAt_ != pixels) {
        arrange();
        arrangedAt_ = pixels;
    }
    const Vec2 shift = toWholePoints();
    // Colours are worked out at each draw, so fading or tinting needs no new meshes.
    mesh_.draw(renderer, getGlobalZ(), transform.placing(Mat4::translation(shift.x, shift.y)), colors(getDisplayedColor(), getDisplayedOpacity()),
               getBlendFunc(), getProgramState());
}

} // namespace engine
