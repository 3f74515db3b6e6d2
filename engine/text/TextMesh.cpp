/*
 * Collects textured quads in runs, each holding one part and one texture, and hands every visible
 * run to the renderer in a single call. Drawing only reads the runs, so colours, blending and
 * transform can change between frames without arranging the text again. Runs are drawn in the
 * order they were opened, so layers have to be added from back to front.
 */
#include "engine/text/TextMesh.h"

#include "engine/render/Renderer.h"

#include <algorithm>

namespace engine {

namespace {
// As many letters as one call of the renderer takes; a page of licences has more.
constexpr size_t longestRun = 16384;
} // namespace

void TextMesh::add(const TextLayer& layer, const FontAtlas::Glyph& glyph, const Vec2& pen, float slant) {
    const auto& picture = FontAtlas::picture(glyph, layer.look);
    if (!picture.texture) return;
    const Rect& box = picture.box;
    // The lean comes from the box before pen and shift are added, so the baseline stays put: with
    // a slant of 0.2, edges at -5 and 20 move by -1 and 4.
    add(layer.part, picture, {{box.origin + pen + layer.shift, box.size}, picture.source, box.minY() * slant, box.maxY() * slant});
}

void TextMesh::addBar(const TextLayer& layer, FontAtlas& font, const Rect& bar) {
    // Grows on all four sides: a bar of 100 by 2 with 3 more becomes 106 by 8.
    const float more = layer.look.thicker;
    const Rect box(bar.origin + layer.shift - Vec2(more, more), {bar.size.width + 2 * more, bar.size.height + 2 * more});
    const auto& picture = font.block();
    add(layer.part, picture, {box, picture.source, 0, 0});
}

void TextMesh::add(TextPart part, const FontAtlas::Picture& picture, const Quad& quad) {
    // A full run no longer matches, so the next quad opens another at the end.
    auto run = std::find_if(runs_.begin(), runs_.end(), [&](const Run& r) { return r.part == part && r.texture == picture.texture && r.quads.size() < longestRun; });
    if (run == runs_.end()) run = runs_.insert(run, {part, picture.texture, picture.multiplied, {}});
    run->quads.push_back(quad);
}

void TextMesh::draw(Renderer& renderer, float globalZ, const Mat4& transform, const TextColors& colors, const BlendFunc& blend, ProgramState* state) const {
    for (const Run& run : runs_) {
        Color4 color = colors[static_cast<size_t>(run.part)];
        // A part with no alpha is skipped but keeps its quads, ready for a later colour.
        if (color.a == 0) continue;
        // Letters drawn here are white with an alpha of their own: blending must multiply by it where a picture from
        // a file has done so already.
        BlendFunc suited = blend;
        // Only the premultiplied source factor is swapped; any other the caller chose stays.
        if (run.multiplied) color = color.premultiplied();
        else if (blend.source == BlendFunc::premultiplied().source) suited.source = BlendFunc::straight().source;

        // Four vertices a quad: bottom left, bottom right, top left, top right. The source's maxY
        // goes with the lower edge, as picture rows run downwards.
        Vertex* corner = renderer.quads(globalZ, {run.texture.get(), state, suited}, run.quads.size()).data();
        for (const auto& [box, source, leanBelow, leanAbove] : run.quads) {
            *corner++ = {transform.apply(Vec3{box.minX() + leanBelow, box.minY(), 0}), color, {source.minX(), source.maxY()}};
            *corner++ = {transform.apply(Vec3{box.maxX() + leanBelow, box.minY(), 0}), color, {source.maxX(), source.maxY()}};
            *corner++ = {transform.apply(Vec3{box.minX() + leanAbove, box.maxY(), 0}), color, {source.minX(), source.minY()}};
            *corner++ = {transform.apply(Vec3{box.maxX() + leanAbove, box.maxY(), 0}), color, {source.maxX(), source.minY()}};
        }
    }
}

} // namespace engine
