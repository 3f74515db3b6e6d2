#pragma once

#include "engine/core/Geometry.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Particle effects behind handles: files, their emitters, and what a device needs to draw them. No GL in here.
//
// Handles are positive, 0 is none. Operations that can fail answer Magic_Done or Magic_Nothing. Times are milliseconds,
// places design points with y up, angles radians. Main thread only.
namespace engine {

constexpr int Magic_Done = -1;
constexpr int Magic_Nothing = -2; // unknown handle, nothing there, or nothing left

// Streams of bytes in memory

enum MagicStreamMode { Magic_StreamRead, Magic_StreamWrite };
// Read: over the caller's bytes, which must stay until the stream is closed. With length 0 the particle file there tells
// its own length. Write: empty and growing; the bytes aren't looked at. 0 on failure.
int Magic_StreamOpenMemory(const void* bytes, size_t length, int mode);
int Magic_StreamRewind(int stream);
int Magic_StreamClose(int stream);

// Files

int Magic_OpenStream(int stream, std::string_view name = {}); // a file, or Magic_Nothing; the name is for the log
int Magic_CloseFile(int file);    // its emitters stay
std::string Magic_GetFileName(int file);
bool Magic_HasTextures(int file);
int Magic_GetStaticAtlasCount(int file);

enum MagicEntryKind { Magic_Folder = 1, Magic_Emitter = 2 };
struct MagicEntry {
    int kind = 0;
    std::string name;
    // Where the search goes on, whichever folder is the current one by then.
    size_t folder = 0;
    int kinds = 0;
};
int Magic_SetCurrentFolder(int file, std::string_view name); // "" stays, ".." goes up
// The current folder's entries in ascending order, folders first; kinds is a sum of MagicEntryKind.
int Magic_FindFirst(int file, MagicEntry& entry, int kinds);
int Magic_FindNext(int file, MagicEntry& entry);

// Emitters. Those inside an emitter have handles of their own, for the four modes of following.

int Magic_LoadEmitter(int file, std::string_view name); // of the current folder
int Magic_DuplicateEmitter(int emitter);                // stopped, with the same settings and the same id
int Magic_UnloadEmitter(int emitter);
std::string Magic_GetEmitterName(int emitter);
int Magic_GetEmitterID(int emitter);
int Magic_GetEmitterCount(int emitter);
int Magic_GetEmitter(int emitter, int index);

int Magic_GetEmitterPosition(int emitter, Vec2& position);
int Magic_SetEmitterPosition(int emitter, Vec2 position);
int Magic_GetEmitterDirection(int emitter, float& angle); // 0 as drawn, anticlockwise
int Magic_SetEmitterDirection(int emitter, float angle);
float Magic_GetScale(int emitter);
int Magic_SetScale(int emitter, float scale);
// Whether living particles follow when the emitter moves, or turns.
bool Magic_GetEmitterPositionMode(int emitter);
int Magic_SetEmitterPositionMode(int emitter, bool follow);
bool Magic_GetEmitterDirectionMode(int emitter);
int Magic_SetEmitterDirectionMode(int emitter, bool follow);

double Magic_GetDuration(int emitter);
double Magic_GetUpdateTime(int emitter); // the step it was made for
bool Magic_Update(int emitter, double time); // false once it has ended; the next call begins anew
int Magic_Restart(int emitter);
int Magic_Stop(int emitter);
int Magic_GetLoopMode(int emitter); // 1 or 0
int Magic_SetLoopMode(int emitter, bool looped);
bool Magic_IsInterrupt(int emitter);
int Magic_SetInterrupt(int emitter, bool interrupt); // no new particles; outlasts a restart, not a stop
// On: any step will do, and particles are born all along the way of a moving emitter. Off: where each update finds it.
bool Magic_IsInterpolationMode(int emitter);
int Magic_SetInterpolationMode(int emitter, bool interpolate);
bool Magic_InInterval(int emitter); // between its begin and its end

// Interval 1: an effect that has been playing for a while when it comes to sight, like falling snow.
bool Magic_IsInterval1(int emitter);
// Brings it there, at this speed. What a former call kept in the file or stream is used again, if it fits.
int Magic_EmitterToInterval1(int emitter, const char* path, float speed); // path may be null or empty
int Magic_EmitterToInterval1_Stream(int emitter, int stream, float speed);

struct MagicBox {
    Vec2 nearCorner, farCorner;
};
int Magic_RecalcBBox(int emitter); // around all that one play shows
int Magic_GetBBox(int emitter, MagicBox& box);

// Atlases. Sizes are pixels, pictures begin in the top left corner.

int Magic_SetStartingScaleForAtlas(float scale);
// For emitters whose pictures lie in none yet. Step: pixels between pictures; a picture too large for an atlas shrinks
// by the scale step until it fits.
int Magic_CreateAtlasesForEmitters(int width, int height, int count, const int* emitters, int step, float scaleStep);
int Magic_CreateAtlases(int width, int height, int step, float scaleStep); // all of them anew

enum MagicAtlasChangeKind { Magic_AtlasCreate, Magic_AtlasDelete, Magic_AtlasLoad, Magic_AtlasClean };
struct MagicAtlasChange {
    int kind = 0;
    int atlas = 0; // those after a deleted one move down
    int x = 0, y = 0, width = 0, height = 0;
    std::string file; // to create or load from, unless empty
    std::span<const uint8_t> picture; // to load from, PNG or JPG; valid until the next change is asked for
};
int Magic_GetNextAtlasChange(MagicAtlasChange& change);

// Materials. Once told of, they stay.

// Arguments: 0 the result so far, 1 the vertex colour, 2 the texture. Operations: 0 the first argument alone, 1 the sum, 2 the
// difference, 3 the product, 4 and 5 the product two and four times.
struct MagicTextureStage {
    int texture, coordinates;
    int colorOperation, colorArgument1, colorArgument2;
    int alphaOperation, alphaArgument1, alphaArgument2;
};
struct MagicMaterial {
    int stageCount;
    const MagicTextureStage* stages; // stay where they are
    int flags;       // 1: fully transparent fragments are dropped
    int vertexFlags; // 1: vertices carry a colour
    int coordinateSets;
};
static_assert(sizeof(void*) != 8 || sizeof(MagicMaterial) == 32);
int Magic_GetMaterialCount();
int Magic_GetMaterial(int index, MagicMaterial& material);

// Drawing: prepare, say where the arrays are, fill them, then take batch after batch, each after its state changes.

enum MagicRenderStateKind {
    Magic_StateBlending, // 0 normal, 1 additive, 2 opaque
    Magic_StateTextureCount,
    Magic_StateTexture, // value: an atlas
    Magic_StateAddressU, // 0 repeat, 1 mirror, 2 clamp
    Magic_StateAddressV,
    Magic_StateDepthTest = 11,
    Magic_StateDepthWrite,
    Magic_StateKinds = 15
};
struct MagicRenderState {
    int kind = 0, stage = 0, value = 0;
};
// Which states are told, by kind; with optimisation only when they change within an emitter's drawing.
int Magic_SetRenderStateFilter(std::span<const bool, Magic_StateKinds> told, bool optimisation);
int Magic_SetAxis(int axis); // 4, y up, is the only one

struct MagicVertexFormat {
    int flags = 0; // 1: with colour
    int coordinateSets = 0;
};
constexpr bool MAGIC_VERTEX_FORMAT_IsEqual(MagicVertexFormat a, MagicVertexFormat b) {
    return a.flags == b.flags && a.coordinateSets == b.coordinateSets;
}
struct MagicRenderingStart {
    int arrays = 0; // handle for the calls below; 0 if there is nothing to draw
    int particles = 0;
    int textureStages = 0;
    MagicVertexFormat format;
};
// Limit: the most particles to draw, 0 for all. Colour mode 1, bytes in the order RGBA, is the only one. With countOnly the
// figures come without arrays.
int Magic_PrepareRenderArrays(int emitter, MagicRenderingStart& start, int limit, int colorMode, bool countOnly);

struct MagicRenderArray {
    int length = 0, elementSize = 0;
};
// Array 0: vertices of two floats position, four bytes colour, two floats texture place. Array 1: 16-bit indices.
int Magic_GetRenderArrayData(int arrays, int index, MagicRenderArray& data);
int Magic_SetRenderArrayData(int arrays, int index, void* buffer, int offset, int stride);
int Magic_FillRenderArrays(int arrays);

struct MagicVertices {
    int material = 0, firstIndex = 0, indexCount = 0;
};
int Magic_GetVertices(int arrays, MagicVertices& vertices);
int Magic_GetNextRenderState(int arrays, MagicRenderState& state);

// Others

struct MagicEvent {
    int type = 0; // creation, destruction, existence, collision, magnetism
};
int Magic_GetNextEvent(MagicEvent& event); // particles here have nothing to tell

std::string Magic_UTF32to8(std::u32string_view text);
std::u32string Magic_UTF8to32(std::string_view text);

} // namespace engine
