#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"
#include "engine/render/Texture.h"

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

namespace engine {

// A shader program. Vertex shaders get
//     attribute vec4 a_position; attribute vec4 a_color; attribute vec2 a_texCoord;
//     uniform mat4 u_projection;          for corners already placed in the world, as sprites send them
//     uniform mat4 u_modelViewProjection; for corners in the node's own space
// and hand on, as the built-in ones do,
//     varying vec4 v_color; varying vec2 v_texCoord;
// Fragment shaders find the node's picture in
//     uniform sampler2D u_texture;
// and the time since the program's start, in seconds, in
//     uniform float u_time;
class Program : public RefCounted {
public:
    enum Attribute : unsigned { Position = 0, ColorAttribute = 1, TexCoord = 2 };

    struct Uniform {
        std::string name;
        int location;
        unsigned type; // as GL names it
    };

    // Null, with the compiler's words in the log, for texts that don't compile. The name tells them apart there.
    static RefPtr<Program> create(std::string_view vertexText, std::string_view fragmentText, std::string_view name = {});
    // Compiles other texts in place, for all that use the program. It stays as it is where they don't compile.
    bool rebuild(std::string_view vertexText, std::string_view fragmentText);

    unsigned getName() const { return name_; }
    // Those that the texts declare beyond the built-in ones.
    const std::vector<Uniform>& getUserUniforms() const { return userUniforms_; }
    const Uniform* findUniform(std::string_view name) const;

    // Makes it the current program and sets the built-in uniforms.
    void use(const Mat4& projection, const Mat4& modelView) const;

private:
    ~Program() override;
    void findUniforms();

    std::string label_;
    unsigned name_ = 0;
    int projection_ = -1, modelViewProjection_ = -1, texture_ = -1, time_ = -1;
    std::vector<Uniform> userUniforms_;
};

// The value of a uniform, of the kind that the shader declares: 0 or no texture until set.
// Kinds other than these four can't be set.
struct UniformValue {
    std::variant<std::monostate, int, float, Vec2, RefPtr<Texture>> value;
    std::string textureResourceID; // where the texture came from, kept for whoever set it
};

// A program with values for its uniforms. Nodes drawn with one state share them.
class ProgramState : public RefCounted {
public:
    // The one state that all asking for this program share.
    static RefPtr<ProgramState> getOrCreate(Program* program);
    // One for its maker alone.
    static RefPtr<ProgramState> create(Program* program);

    Program& getProgram() const { return *program_; }

    // Numbers take the kind that the shader declares. Names that it lacks change nothing.
    void setUniform(std::string_view name, int value);
    void setUniform(std::string_view name, float value);
    void setUniform(std::string_view name, const Vec2& value);
    void setUniform(std::string_view name, RefPtr<Texture> value, std::string_view resourceID = {});
    // Null for uniforms that the program lacks.
    const UniformValue* getUniform(std::string_view name) const { return find(name); }
    // As GL names it; 0 for uniforms that the program lacks.
    unsigned getUniformType(std::string_view name) const;

    // Makes the program current, with these values.
    void apply(const Mat4& projection, const Mat4& modelView = {}) const;

private:
    ~ProgramState() override;
    UniformValue* find(std::string_view name) const;
    template <class T> void set(std::string_view name, T value);

    RefPtr<Program> program_;
    mutable std::map<std::string, UniformValue, std::less<>> uniforms_;
    bool shared_ = false;
};

enum class BuiltInProgram {
    Textured,           // corners already in the world
    TexturedOwnSpace,   // corners in the node's space
    Plain,              // colour alone
    PlainOwnSpace,
    Grey,               // disabled widgets
    TexturedAlphaTest,  // own space, for vertex animations: colours not yet multiplied by their alpha
};

// Programs by key; the built-in ones are always there.
class ProgramCache {
public:
    static ProgramCache& get();
    Program* builtIn(BuiltInProgram kind);
    ProgramState* builtInState(BuiltInProgram kind);
    std::string_view builtInVertexText(bool ownSpace) const;

    Program* find(std::string_view key) const;
    Program* add(std::string_view key, RefPtr<Program> program);
    void remove(std::string_view key);
    // Forgets everything, before the GL context goes.
    void clear();

private:
    std::map<std::string, RefPtr<Program>, std::less<>> programs_;
    std::map<BuiltInProgram, RefPtr<ProgramState>> builtIn_;
};

} // namespace engine
