#pragma once

#include "engine/core/Color.h"
#include "engine/scene/Node.h"
#include "engine/scene/Protocols.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextMesh.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace engine {

class Letter;
class Sprite;

// The three kinds of font. A label's is copied, changed and set back.
struct TrueTypeFont {
    std::string file;
    float size = 25;
    int outline = 0; // thickness; the colour comes with setOutline
    bool operator==(const TrueTypeFont&) const = default;
};

struct BitmapFont {
    std::string file;  // a text .fnt
    float size = 0;    // 0: as drawn
    Vec2 imageOffset;  // where the font's picture begins in that of its page
    bool operator==(const BitmapFont&) const = default;
};

struct SystemFont {
    std::string family; // an unknown one gives the device's ordinary font
    float size = 25;
    bool operator==(const SystemFont&) const = default;
};

// Shows a text. Its content size follows the text and is right at once after every change.
class Label : public Node, public LabelProtocol, public BlendProtocol {
public:
    // Without a font it shows nothing.
    static RefPtr<Label> create() { return make<Label>(); }
    // Null where there is no such file; an empty label, and a line in the log, where it is damaged.
    static RefPtr<Label> create(const std::string& text, const TrueTypeFont& font);
    static RefPtr<Label> create(const std::string& text, const BitmapFont& font);
    static RefPtr<Label> create(const std::string& text, const SystemFont& font);

    Label();
    bool init() override;

    // --- Font. Each setter may change the label's kind; it answers false, and the label keeps the font it has,
    // where the new one can't be read. Without a file only the numbers are taken over.
    enum class Kind { None, TrueType, Bitmap, System };
    Kind getKind() const { return kind_; }
    bool setFont(const TrueTypeFont& font);
    bool setFont(const BitmapFont& font);
    bool setFont(const SystemFont& font);
    const TrueTypeFont& getTrueTypeFont() const { return trueType_; }
    // Its size is the one drawn, also where none was set.
    const BitmapFont& getBitmapFont() const { return bitmap_; }
    const SystemFont& getSystemFont() const { return system_; }
    // Of whatever kind the label is: the file or family, and the size.
    const std::string& getFontName() const;
    float getFontSize() const;
    // Knows every letter's advance; null without a font.
    FontAtlas* getFontAtlas() const { return atlas_.get(); }

    // --- Text and its lines
    void setString(const std::string& text) override;
    const std::string& getString() const override { return string_; }
    // Code points, spaces and line feeds included.
    int getLetterCount() const { return static_cast<int>(text_.size()); }
    int getLineCount() const { return static_cast<int>(lines_.size()); }

    void setAlignment(HorizontalAlign horizontal, VerticalAlign vertical);
    void setHorizontalAlignment(HorizontalAlign align) { setAlignment(align, vertical_); }
    void setVerticalAlignment(VerticalAlign align) { setAlignment(horizontal_, align); }
    HorizontalAlign getHorizontalAlignment() const { return horizontal_; }
    VerticalAlign getVerticalAlignment() const { return vertical_; }
    // The content size's width and height, each free where it is 0. Text wraps at the width.
    void setDimensions(const Size& size);
    const Size& getDimensions() const { return dimensions_; }
    // Where text wraps without the content size growing to that width; 0 for nowhere.
    void setMaxLineWidth(float width);
    // Added after every letter.
    void setLetterSpacing(float spacing);
    float getLetterSpacing() const { return letterSpacing_; }
    // From line to line; the font's own until set, and again after a change of font.
    void setLineHeight(float height);
    float getLineHeight() const;
    // Every change does this by itself; here for whoever changed the font's letters.
    void layOut();

    // Where a letter begins: the bottom left corner of its cell. One past the last gives the end of the text.
    Vec2 getLetterPosition(int index) const;
    // A letter as a child of its own, made when first asked for; null where there is nothing to see.
    // Its content size is its cell: as wide as its advance and as high as the font's line.
    // When the text changes, it becomes the new letter at its index, and goes where there is none.
    Sprite* getLetter(int index);

    // --- Look. The node's colour tints the text, not the effects; its opacity fades both.
    void setTextColor(const Color4& color) { textColor_ = color; }
    const Color4& getTextColor() const { return textColor_; }
    void setBold(bool bold);
    void setItalic(bool italic);
    void setUnderline(bool underline);
    void setStrikeThrough(bool strike);
    bool isBold() const { return bold_; }
    bool isItalic() const { return italic_; }
    bool isUnderline() const { return underline_; }
    bool isStrikeThrough() const { return strikeThrough_; }

    // A negative thickness chooses one that suits the font, 0 takes the outline away.
    void setOutline(const Color4& color, int thickness = -1);
    void setShadow(const Color4& color, const Size& offset = {2, -2}, int blur = 0);
    void setGlow(const Color4& color);
    int getOutline() const { return outline_; }
    const Color4& getOutlineColor() const { return outlineColor_; }
    bool hasShadow() const { return shadow_.has_value(); }
    bool hasGlow() const { return glow_.has_value(); }
    // Outline, shadow and glow off.
    void clearEffects();

    // Until set, what suits the kind of font.
    void setBlendFunc(const BlendFunc& blend) override { blend_ = blend; }
    const BlendFunc& getBlendFunc() const override;

    void draw(Renderer& renderer, const Mat4& transform) override;

protected:
    ~Label() override;

private:
    friend class Letter;

    struct Shadow {
        Color4 color;
        Size offset;
        int blur;
    };

    bool useFont(Kind kind, FontAtlas* atlas);
    // Letters that come as pictures stay as they are.
    bool isThickened() const { return bold_ && atlas_ && kind_ != Kind::Bitmap; }
    // All that is added after every letter.
    float spacing() const;
    // Where a line's first letter stands.
    Vec2 lineStart(const TextLine& line) const;

    std::vector<TextLayer> layers() const;
    TextColors colors(const Color3& tint, uint8_t opacity) const;
    void arrange();
    void addBars(const TextLayer& layer, const Vec2& start, float width);
    // A label held by its middle would else lie between the pixels whenever its size is odd.
    Vec2 toWholePoints() const;
    // False where there is nothing to see at the letter's index.
    bool place(Letter& letter);
    void placeLetters();

    Kind kind_ = Kind::None;
    TrueTypeFont trueType_;
    BitmapFont bitmap_;
    SystemFont system_;
    RefPtr<FontAtlas> atlas_;

    std::string string_;
    std::u32string text_;
    std::vector<TextLine> lines_ = std::vector<TextLine>(1);
    HorizontalAlign horizontal_ = HorizontalAlign::Left;
    VerticalAlign vertical_ = VerticalAlign::Top;
    Size dimensions_;
    float maxLineWidth_ = 0, letterSpacing_ = 0, lineHeight_ = 0;

    Color4 textColor_, outlineColor_{0, 0, 0};
    int outline_ = 0;
    std::optional<Shadow> shadow_;
    std::optional<Color4> glow_;
    bool bold_ = false, italic_ = false, underline_ = false, strikeThrough_ = false;
    std::optional<BlendFunc> blend_;

    TextMesh mesh_;
    float arrangedAt_ = 0; // pixels a point; 0 after any change
    std::map<int, RefPtr<Letter>> letters_; // those that are nodes
};

} // namespace engine
