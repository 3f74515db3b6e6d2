/*
 * Compiles pairs of shader texts into programs, finds their uniforms and keeps the values to set
 * before a draw. Program::rebuild links the texts, then separates the uniforms that Program::use
 * fills from those left to the user. A ProgramState stores values for the latter by name, and its
 * apply makes the program current and writes them all. ProgramCache builds the built-in programs
 * on first request and holds others under keys that callers choose. Building, applying and
 * deleting need a current context.
 */
#include "engine/render/Program.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Stage.h"

#include <array>

namespace engine {

namespace {

// Phones compute quickest in half precision, which a software renderer has to convert back and forth.
#ifdef __ANDROID__
constexpr std::string_view precision = "precision mediump float;\n";
#else
constexpr std::string_view precision = "precision highp float;\nprecision highp sampler2D;\n";
#endif

// Of several complaints the first says most.
void complain(const std::string& label, const char* part, std::string_view reason) {
    const std::string first(trimmed(reason.substr(0, reason.find('\n'))));
    logError("[Program::create] \"%s\", %s: %s", label.c_str(), part, first.c_str());
}

unsigned compile(unsigned kind, std::string_view text, const std::string& label) {
    const unsigned shader = glCreateShader(kind);
    // GLSL ES gives floats in fragment shaders no default precision, so one is put in front. Hence
    // such a text can't open with #version, and line numbers in its log run one higher on Android
    // and two higher elsewhere.
    const std::string whole = std::string(kind == GL_FRAGMENT_SHADER ? precision : "") + std::string(text);
    const char* source = whole.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int sound = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &sound);
    if (sound) return shader;
    std::array<char, 1024> reason{};
    glGetShaderInfoLog(shader, reason.size(), nullptr, reason.data());
    complain(label, kind == GL_VERTEX_SHADER ? "vertex shader" : "fragment shader", reason.data());
    glDeleteShader(shader);
    return 0;
}

// These are set by Program::use; among the user uniforms, ProgramState::apply would write its own
// values over them.
constexpr std::string_view builtInUniforms[] = {"u_projection", "u_modelViewProjection", "u_texture", "u_time"};

// Zero, with the reason in the log, for texts that don't compile.
unsigned link(std::string_view vertexText, std::string_view fragmentText, const std::string& label) {
    const unsigned vertex = compile(GL_VERTEX_SHADER, vertexText, label);
    // Zero passes down the chain: after a failed shader nothing further is built, and
    // glDeleteShader ignores zero.
    const unsigned fragment = vertex ? compile(GL_FRAGMENT_SHADER, fragmentText, label) : 0;
    unsigned program = fragment ? glCreateProgram() : 0;
    int linked = 0;
    if (program) {
        glAttachShader(program, vertex);
        glAttachShader(program, fragment);
        // Locations take effect at linking, so they must be bound before it. Being the same in
        // every program built here, they let one vertex layout serve them all.
        glBindAttribLocation(program, Program::Position, "a_position");
        glBindAttribLocation(program, Program::ColorAttribute, "a_color");
        glBindAttribLocation(program, Program::TexCoord, "a_texCoord");
        glLinkProgram(program);
        glGetProgramiv(program, GL_LINK_STATUS, &linked);
    }
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    // Zero here means that a shader failed, which compile has already reported.
    if (linked || !program) return program;

    std::array<char, 1024> reason{};
    glGetProgramInfoLog(program, reason.size(), nullptr, reason.data());
    complain(label, "both shaders", reason.data());
    glDeleteProgram(program);
    return 0;
}

} // namespace

RefPtr<Program> Program::create(std::string_view vertexText, std::string_view fragmentText, std::string_view name) {
    auto program = RefPtr<Program>::adopt(new Program);
    program->label_ = name;
    return program->rebuild(vertexText, fragmentText) ? program : nullptr;
}

Program::~Program() {
    if (name_) glDeleteProgram(name_);
}

// Builds first and replaces after, so texts that fail leave the old program working. The object
// stays the same, so states that hold it go on using it, but pointers from findUniform lapse.
bool Program::rebuild(std::string_view vertexText, std::string_view fragmentText) {
    const unsigned built = link(vertexText, fragmentText, label_);
    if (!built) return false;
    if (name_) glDeleteProgram(name_);
    name_ = built;
    findUniforms();
    return true;
}

void Program::findUniforms() {
    // A uniform that the program lacks, or that was dropped as unused, gets -1, which use skips.
    projection_ = glGetUniformLocation(name_, "u_projection");
    modelViewProjection_ = glGetUniformLocation(name_, "u_modelViewProjection");
    texture_ = glGetUniformLocation(name_, "u_texture");
    time_ = glGetUniformLocation(name_, "u_time");

    userUniforms_.clear();
    int count = 0;
    glGetProgramiv(name_, GL_ACTIVE_UNIFORMS, &count);
    for (int i = 0; i < count; ++i) {
        std::array<char, 256> name{};
        int size = 0;
        unsigned type = 0;
        glGetActiveUniform(name_, static_cast<unsigned>(i), name.size(), nullptr, &size, &type, name.data());
        if (std::find(std::begin(builtInUniforms), std::end(builtInUniforms), name.data()) != std::end(builtInUniforms)) continue;
        userUniforms_.push_back({name.data(), glGetUniformLocation(name_, name.data()), type});
    }
}

const Program::Uniform* Program::findUniform(std::string_view name) const {
    for (const Uniform& uniform : userUniforms_)
        if (uniform.name == name) return &uniform;
    return nullptr;
}

void Program::use(const Mat4& projection, const Mat4& modelView) const {
    glUseProgram(name_);
    if (projection_ >= 0) glUniformMatrix4fv(projection_, 1, GL_FALSE, projection.m.data());
    // The product applies modelView to a corner first and projection second.
    if (modelViewProjection_ >= 0) glUniformMatrix4fv(modelViewProjection_, 1, GL_FALSE, (projection * modelView).m.data());
    if (texture_ >= 0) glUniform1i(texture_, 0);
    if (time_ >= 0) glUniform1f(time_, static_cast<float>(Stage::get().time()));
}

// --- Values

namespace {
// One state a program, as long as anybody uses it.
std::unordered_map<const Program*, ProgramState*>& sharedStates() {
    // The pointers are bare, so an entry doesn't keep its state alive; the state takes itself out
    // in its destructor. Until then it holds its program, so the address used as key can't pass to
    // another program.
    static std::unordered_map<const Program*, ProgramState*> states;
    return states;
}
} // namespace

RefPtr<ProgramState> ProgramState::create(Program* program) {
    if (!program) return nullptr;
    auto state = RefPtr<ProgramState>::adopt(new ProgramState);
    state->program_ = RefPtr<Program>(program);
    return state;
}

RefPtr<ProgramState> ProgramState::getOrCreate(Program* program) {
    if (!program) return nullptr;
    if (const auto found = sharedStates().find(program); found != sharedStates().end()) return RefPtr<ProgramState>(found->second);
    auto state = create(program);
    state->shared_ = true;
    sharedStates()[program] = state.get();
    return state;
}

ProgramState::~ProgramState() {
    if (shared_) sharedStates().erase(program_.get());
}

// Null for a name that the program doesn't declare. A declared one gets its starting value on
// first request, although the method is const, so apply finds a value even for what nobody has
// set.
UniformValue* ProgramState::find(std::string_view name) const {
    const auto* declared = program_->findUniform(name);
    if (!declared) return nullptr;
    if (const auto found = uniforms_.find(name); found != uniforms_.end()) return &found->second;
    UniformValue initial;
    switch (declared->type) {
    case GL_INT: initial.value = 0; break;
    case GL_FLOAT: initial.value = 0.0f; break;
    case GL_FLOAT_VEC2: initial.value = Vec2(); break;
    case GL_SAMPLER_2D: initial.value = RefPtr<Texture>(); break;
    default: break;
    }
    return &uniforms_.emplace(name, std::move(initial)).first->second;
}

// The stored type wins. Numbers are converted, so 2 set on a float becomes 2.0 and 2.7 on an int
// becomes 2; any other mismatch, such as a Vec2 for a float, is dropped without a word.
template <class T> void ProgramState::set(std::string_view name, T value) {
    UniformValue* uniform = find(name);
    if (!uniform) return;
    if (auto* same = std::get_if<T>(&uniform->value)) *same = std::move(value);
    else if constexpr (std::is_arithmetic_v<T>) {
        if (auto* whole = std::get_if<int>(&uniform->value)) *whole = static_cast<int>(value);
        if (auto* number = std::get_if<float>(&uniform->value)) *number = static_cast<float>(value);
    }
}

void ProgramState::setUniform(std::string_view name, int value) { set(name, value); }
void ProgramState::setUniform(std::string_view name, float value) { set(name, value); }
void ProgramState::setUniform(std::string_view name, const Vec2& value) { set(name, value); }

void ProgramState::setUniform(std::string_view name, RefPtr<Texture> value, std::string_view resourceID) {
    set(name, std::move(value));
    if (UniformValue* uniform = find(name)) uniform->textureResourceID = resourceID;
}

unsigned ProgramState::getUniformType(std::string_view name) const {
    const auto* uniform = program_->findUniform(name);
    return uniform ? uniform->type : 0;
}

void ProgramState::apply(const Mat4& projection, const Mat4& modelView) const {
    // Must come first, since glUniform calls write to the program in use.
    program_->use(projection, modelView);
    unsigned unit = 1; // 0 holds the node's own picture
    // All of them: other states of the program have left their values in it.
    for (const auto& [name, location, type] : program_->getUserUniforms()) {
        const auto& value = find(name)->value;
        if (const auto* whole = std::get_if<int>(&value)) glUniform1i(location, *whole);
        else if (const auto* number = std::get_if<float>(&value)) glUniform1f(location, *number);
        else if (const auto* pair = std::get_if<Vec2>(&value)) glUniform2f(location, pair->x, pair->y);
        else if (const auto* texture = std::get_if<RefPtr<Texture>>(&value)) {
            // Each sampler takes the next unit, so two of them get 1 and 2. Units are handed out
            // afresh in every call, and the uniform is told which one it got.
            Stage::get().renderer().bindTexture(texture->get(), unit);
            glUniform1i(location, static_cast<int>(unit++));
        }
    }
}

// --- Built-in programs

namespace {

// For corners already in world space, so one draw call can span nodes with different transforms.
constexpr std::string_view worldVertex = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 u_projection;
varying vec4 v_color;
varying vec2 v_texCoord;
void main() {
    gl_Position = u_projection * a_position;
    v_color = a_color;
    v_texCoord = a_texCoord;
})";

// For corners in the node's own space: the graphics chip moves them, with one transform for the
// whole draw call.
constexpr std::string_view ownSpaceVertex = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 u_modelViewProjection;
varying vec4 v_color;
varying vec2 v_texCoord;
void main() {
    gl_Position = u_modelViewProjection * a_position;
    v_color = a_color;
    v_texCoord = a_texCoord;
})";

// The colour multiplies the texture as it is; for a premultiplied picture it must come multiplied
// by its alpha.
constexpr std::string_view textured = R"(
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
void main() { gl_FragColor = v_color * texture2D(u_texture, v_texCoord); })";

constexpr std::string_view plain = R"(
varying vec4 v_color;
void main() { gl_FragColor = v_color; })";

// The weights add up to 1, so white stays white, while pure red turns to 0.299. The sum can't
// exceed the largest channel, so premultiplied colours stay within their alpha.
constexpr std::string_view grey = R"(
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
void main() {
    vec4 c = v_color * texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), c.a);
})";

// A discarded pixel leaves depth and stencil untouched as well. Unlike in the other texts, the
// corner colour is multiplied by its alpha here, so it must come unmultiplied.
constexpr std::string_view alphaTest = R"(
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
void main() {
    vec4 c = texture2D(u_texture, v_texCoord);
    if (c.a <= 0.0) discard;
    gl_FragColor = c * vec4(v_color.rgb * v_color.a, v_color.a);
})";

struct BuiltIn {
    bool ownSpace;
    std::string_view fragment;
};

BuiltIn textsOf(BuiltInProgram kind) {
    switch (kind) {
    case BuiltInProgram::Textured: return {false, textured};
    case BuiltInProgram::TexturedOwnSpace: return {true, textured};
    case BuiltInProgram::Plain: return {false, plain};
    case BuiltInProgram::PlainOwnSpace: return {true, plain};
    case BuiltInProgram::Grey: return {false, grey};
    case BuiltInProgram::TexturedAlphaTest: return {true, alphaTest};
    }
    // Reached only by a value that is none of the enumerators above.
    return {false, textured};
}

} // namespace

ProgramCache& ProgramCache::get() {
    static ProgramCache cache;
    return cache;
}

// Everyone who asks for a kind gets the same state, so a uniform set on it shows in all their
// drawing. The cache holds the state, and the state its program.
ProgramState* ProgramCache::builtInState(BuiltInProgram kind) {
    auto& state = builtIn_[kind];
    if (!state) {
        const BuiltIn texts = textsOf(kind);
        // A temporary holds the new program until the statement ends; by then the state has its
        // own reference.
        state = ProgramState::create(Program::create(builtInVertexText(texts.ownSpace), texts.fragment).get());
    }
    return state.get();
}

Program* ProgramCache::builtIn(BuiltInProgram kind) { return &builtInState(kind)->getProgram(); }

std::string_view ProgramCache::builtInVertexText(bool ownSpace) const { return ownSpace ? ownSpaceVertex : worldVertex; }

Program* ProgramCache::find(std::string_view key) const {
    const auto found = programs_.find(key);
    return found == programs_.end() ? nullptr : found->second.get();
}

// The cache holds a reference, so the bare pointer is good at least until the key is removed or
// reused, or the cache cleared. A null program is refused and leaves an older entry in place.
Program* ProgramCache::add(std::string_view key, RefPtr<Program> program) {
    if (!program) return nullptr;
    return (programs_[std::string(key)] = std::move(program)).get();
}

void ProgramCache::remove(std::string_view key) {
    if (const auto found = programs_.find(key); found != programs_.end()) programs_.erase(found);
}

// Programs are deleted with their last reference, so one still held elsewhere lives on. Built-in
// ones are built again on the next request.
void ProgramCache::clear() {
    programs_.clear();
    builtIn_.clear();
}

} // namespace engine
