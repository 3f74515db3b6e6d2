#pragma once

#include "engine/core/Color.h"
#include "engine/scene/Protocols.h"
#include "engine/text/FontAtlas.h"

#include <array>
#include <vector>

namespace engine {

class ProgramState;
class Renderer;

// What letters are drawn as, from the back to the front.
enum class TextPart { Glow, Shadow, Outline, Text };
using TextColors = std::array<Color4, 4>;

struct TextLayer {
    TextPart part;
    FontAtlas::Look look;
    Vec2 shift;
};

// The pictures of some letters, arranged once and drawn as often as wished.
class TextMesh {
public:
    void clear() { runs_.clear(); }
    // Layer by layer, so that no letter's outline covers its neighbour. Slanted about the line it stands on.
    void add(const TextLayer& layer, const FontAtlas::Glyph& glyph, const Vec2& pen, float slant);
    void addBar(const TextLayer& layer, FontAtlas& font, const Rect& bar);

    void draw(Renderer& renderer, float globalZ, const Mat4& transform, const TextColors& colors, const BlendFunc& blend, ProgramState* state) const;

private:
    struct Quad {
        Rect box, source;
        float leanBelow, leanAbove; // how far the lower and the upper edge are moved to the right
    };
    // Neighbours in one picture.
    struct Run {
        TextPart part;
        RefPtr<Texture> texture;
        bool multiplied;
        std::vector<Quad> quads;
    };
    void add(TextPart part, const FontAtlas::Picture& picture, const Quad& quad);

    std::vector<Run> runs_;
};

} // namespace engine
