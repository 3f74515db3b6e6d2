/*
 * Writes GLSL text for a material's vertex and pixel shaders and has GL compile it. Lines fills in
 * templates, addStage turns one texture stage into statements, and the constructors put these
 * together and end with compile. The two shaders meet through colorVarying and the numbered
 * textureCoordinate varyings, so these names must stay alike in both. IsEqual has to compare
 * whatever the constructor reads, because a shader is reused for materials it calls equal.
 */
#include "corvel/particles/MP_ELEMENT_SHADER.h"

#include "corvel/particles/BMagicDevice.h"
#include "corvel/particles/BMagicManager.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/render/Gl.h"

#include <array>
#include <tuple>

using engine::MagicMaterial, engine::MagicTextureStage;

namespace {

// Writes lines in which $ stands for the number of a texture, and @ for the part of a colour that is meant.
class Lines {
public:
    explicit Lines(std::string& text) : text_(text) {}

    void add(std::string_view line, int texture = 0, std::string_view part = {}) {
        for (const char letter : line) {
            // This makes a single digit, so textures must be numbered 0 to 9.
            if (letter == '$') text_ += static_cast<char>('0' + texture);
            else if (letter == '@') text_ += part;
            else text_ += letter;
        }
        text_ += "\r\n";
    }
    void addEach(int textures, std::string_view line) {
        for (int i = 0; i < textures; ++i) add(line, i);
    }
    // What is chosen for colour and alpha, in one line if that is the same.
    template <class Line> void addParts(int forColor, int forAlpha, const Line& line) {
        // Operation 3 for both gives "color = arg1 * arg2;". With 3 for colour and 1 for alpha it
        // becomes "color.xyz = arg1.xyz * arg2.xyz;" followed by "color.w = arg1.w + arg2.w;".
        if (forColor == forAlpha) return add(line(forColor));
        add(line(forColor), 0, ".xyz");
        add(line(forAlpha), 0, ".w");
    }

private:
    std::string& text_;
};

// 0 is the result so far, 1 the colour from the vertex, and another number means the stage's
// texture.
bool isTexture(int source) { return source != 0 && source != 1; }

std::string argument(int number, int source) {
    const char* from = isTexture(source) ? "colorTex" : source == 0 ? "color" : "colorVarying";
    return "arg" + std::to_string(number) + "@ = " + from + "@;";
}

const char* operation(int number) {
    constexpr const char* operations[] = {
        "color@ = arg1@;",
        "color@ = arg1@ + arg2@;",
        "color@ = arg1@ - arg2@;",
        "color@ = arg1@ * arg2@;",
        "color@ = arg1@ * arg2@;\r\ncolor@ = color@ + color@;",
        "color@ = arg1@ * arg2@;\r\ncolor@ = color@ * 4.0;",
    };
    // Numbers outside the table take its nearest end, so 7 acts as 5 and multiplies the product by
    // four.
    return operations[std::clamp(number, 0, 5)];
}

void addStage(Lines& lines, int texture, const MagicTextureStage& stage) {
    // Operation 0 reads arg1 alone, so a second argument counts only where the operation is
    // another one.
    const bool two = stage.colorOperation != 0, twoAlphas = stage.alphaOperation != 0; // arguments
    lines.add("");
    if (isTexture(stage.colorArgument1) || isTexture(stage.alphaArgument1) || (two && isTexture(stage.colorArgument2)) ||
        (twoAlphas && isTexture(stage.alphaArgument2)))
        lines.add("colorTex = texture2D(texture$, textureCoordinate$);", texture);

    // Arguments are copied out before the operation runs, as color may be both a source and the
    // target.
    lines.addParts(stage.colorArgument1, stage.alphaArgument1, [](int source) { return argument(1, source); });
    if (two && twoAlphas) lines.addParts(stage.colorArgument2, stage.alphaArgument2, [](int source) { return argument(2, source); });
    else if (two) lines.add(argument(2, stage.colorArgument2), 0, ".xyz");
    else if (twoAlphas) lines.add(argument(2, stage.alphaArgument2), 0, ".w");
    lines.addParts(stage.colorOperation, stage.alphaOperation, operation);
}

bool hasColor(const MagicMaterial& material) { return material.vertexFlags & 1; }
bool dropsTransparent(const MagicMaterial& material) { return material.flags & 1; }

// Which texture and which of its places a stage takes is told while drawing.
auto asDrawn(const MagicTextureStage& stage) {
    return std::tuple(stage.colorOperation, stage.colorArgument1, stage.colorArgument2,
                      stage.alphaOperation, stage.alphaArgument1, stage.alphaArgument2);
}

} // namespace

MP_ELEMENT_SHADER::~MP_ELEMENT_SHADER() {
    if (name_) glDeleteShader(name_);
}

bool MP_ELEMENT_SHADER::Save(BMagicManager& manager, const std::string& path) const { return manager.saveFile(path, text_); }

void MP_ELEMENT_SHADER::compile(unsigned kind, BMagicDevice& device) {
    name_ = glCreateShader(kind);
    const char* source = text_.c_str();
    // GL takes its own copy of the text, so text_ may change afterwards.
    glShaderSource(name_, 1, &source, nullptr);
    glCompileShader(name_);
    int sound = 0;
    glGetShaderiv(name_, GL_COMPILE_STATUS, &sound);
    if (sound) return;

    std::array<char, 1024> reason{};
    glGetShaderInfoLog(name_, reason.size(), nullptr, reason.data());
    engine::logError("[BMagicDevice] particles of one material stay unseen: %s", std::string(engine::trimmed(reason.data())).c_str());
    // The name becomes 0 but the object remains usable for IsEqual, so a list that keeps it won't
    // compile the same text again. From the next line on, getText also ends with GL's reason.
    glDeleteShader(std::exchange(name_, 0));
    text_ += reason.data();
    Save(device.getManager(), "bad_shader.txt");
}

MP_VERTEX_SHADER::MP_VERTEX_SHADER(const MagicMaterial& material, BMagicDevice& device) : MP_ELEMENT_SHADER(material) {
    const int sets = material.coordinateSets;
    Lines lines(text_);
    lines.add("attribute vec2 position;");
    if (hasColor(material)) lines.add("attribute vec4 color;");
    lines.addEach(sets, "attribute vec2 inputTextureCoordinate$;");
    lines.add("uniform vec2 screenScale;");
    if (hasColor(material)) lines.add("varying vec4 colorVarying;");
    lines.addEach(sets, "varying vec2 textureCoordinate$;");
    lines.add("void main()");
    lines.add("{");
    // With a screenScale of 0.0025 the places 0, 400 and 800 become -1, 0 and 1: one edge, the
    // middle and the other edge of what GL shows.
    lines.add("gl_Position=vec4((position*screenScale-1.0), 0.0, 1.0);");
    if (hasColor(material)) lines.add("colorVarying = color;");
    lines.addEach(sets, "textureCoordinate$ = inputTextureCoordinate$;");
    lines.add("}");
    compile(GL_VERTEX_SHADER, device);
}

bool MP_VERTEX_SHADER::IsEqual(const MagicMaterial& material) const {
    return material.coordinateSets == material_.coordinateSets && material.vertexFlags == material_.vertexFlags;
}

MP_PIXEL_SHADER::MP_PIXEL_SHADER(const MagicMaterial& material, BMagicDevice& device) : MP_ELEMENT_SHADER(material) {
    const int stages = material.stageCount;
    Lines lines(text_);
    // GLSL ES has no default float precision in fragment shaders, so floats without one are
    // refused there. Desktop GLSL may not know such qualifiers, hence the two forms of the
    // varyings below.
    for (const char* line : {"#ifdef GL_ES", "// define default precision for float, vec, mat.", "precision lowp float;", "#endif"}) lines.add(line);
    if (hasColor(material)) lines.add("varying vec4 colorVarying;");
    lines.add("#ifdef GL_ES");
    lines.addEach(stages, "varying lowp vec2 textureCoordinate$;");
    lines.add("#else");
    // The vertex shader writes one of these per coordinate set, so a stage that samples its
    // texture needs a set with its own number.
    lines.addEach(stages, "varying vec2 textureCoordinate$;");
    lines.add("#endif");
    lines.addEach(stages, "uniform sampler2D texture$;");
    lines.add("void main()");
    lines.add("{");
    if (stages > 0) {
        for (const char* line : {"vec4 color;", "vec4 arg1;", "vec4 arg2;", "vec4 colorTex;"}) lines.add(line);
        for (int i = 0; i < stages; ++i) addStage(lines, i, material.stages[i]);
    }
    // Without stages the vertex colour is all there is to show, so such a material must have its
    // colour flag set.
    lines.add(stages > 0 ? "gl_FragColor = color;" : "gl_FragColor = colorVarying;");
    if (dropsTransparent(material))
        for (const char* line : {"#ifndef GL_ES", "if (gl_FragColor.w==0.0)", "discard;", "#endif"}) lines.add(line);
    lines.add("}");
    compile(GL_FRAGMENT_SHADER, device);
}

bool MP_PIXEL_SHADER::IsEqual(const MagicMaterial& material) const {
    // Given both ends, std::equal compares lengths as well: two stages don't match three that
    // begin alike.
    return dropsTransparent(material) == dropsTransparent(material_) && hasColor(material) == hasColor(material_) &&
           std::equal(material.stages, material.stages + material.stageCount, material_.stages, material_.stages + material_.stageCount,
                      [](const auto& one, const auto& other) { return asDrawn(one) == asDrawn(other); });
}
