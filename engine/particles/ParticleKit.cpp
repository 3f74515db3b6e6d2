/*
 * Plays particle effects for a caller that holds nothing but integers: a handle is looked up in
 * the one shared Kit, and the work is done on the object behind it. Data flows from a stream to a
 * file, from there to a loaded emitter, and on to the caller's buffers. Drawing has a fixed order:
 * prepare, set both arrays, fill them, then take each batch and its render states. There is one
 * Drawing for all emitters, so preparing another drops the one before. Nothing here locks the Kit,
 * so calls must not overlap across threads.
 */
#include "engine/particles/ParticleKit.h"

#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/particles/ParticleAtlases.h"
#include "engine/particles/ParticleEffect.h"
#include "engine/particles/ParticleFile.h"

#include <zlib.h>

#include <cstring>
#include <optional>

namespace engine {
namespace {

// Objects by small positive numbers, which are given again once they are free.
template <class T> class Handles {
public:
    // Takes the lowest free slot and answers its index plus one, which leaves 0 to mean no object.
    // With 1, 2 and 3 in use, removing 2 makes the next object 2 again, so whoever removes one
    // must forget its handle.
    int add(T object) {
        size_t slot = 0;
        while (slot < slots_.size() && slots_[slot]) ++slot;
        if (slot == slots_.size()) slots_.emplace_back();
        slots_[slot] = std::make_unique<T>(std::move(object));
        return static_cast<int>(slot) + 1;
    }
    T* find(int handle) const {
        return handle > 0 && handle <= static_cast<int>(slots_.size()) ? slots_[handle - 1].get() : nullptr;
    }
    int remove(int handle) {
        if (!find(handle)) return Magic_Nothing;
        slots_[handle - 1].reset();
        return Magic_Done;
    }
    template <class Call> void each(Call&& call) const {
        for (const auto& slot : slots_) if (slot) call(*slot);
    }

private:
    // Held by pointer, so that what find() gave stays valid when the vector grows; it dies with
    // remove().
    std::vector<std::unique_ptr<T>> slots_;
};

// A readable stream only views the caller's memory, which must still be there when
// Magic_OpenStream reads it; a writable one owns its bytes in written. The position matters to
// writable ones alone, as opening a file reads given from its start.
struct Stream {
    std::span<const uint8_t> given;
    std::string written;
    bool writable;
    size_t position = 0;
};

struct OpenFile {
    std::unique_ptr<ParticleFile> content;
    size_t folder = 0;
};

// The id is given at loading and passed on to duplicates, which only their handles tell apart. The
// box stays empty until Magic_RecalcBBox has run.
struct Emitter {
    ParticleEffect effect;
    int id;
    std::optional<Rect> box;
};

// An emitter's way to the screen, from preparing it to its last batch.
struct Drawing {
    int emitter = 0;
    int particles = 0;
    struct Array {
        std::byte* to = nullptr;
        int stride = 0;
    };
    std::array<Array, 2> arrays;
    std::vector<ParticleBatch> batches;
    size_t nextBatch = 0;
    std::array<MagicRenderState, 7> states;
    size_t nextState = 0, stateCount = 0;
    // The value last told of each kind in this drawing. Empty equals no value, so the first batch
    // tells all that the filter lets through.
    std::array<std::optional<int>, Magic_StateKinds> told;
};

struct Kit {
    Handles<Stream> streams;
    Handles<OpenFile> files;
    Handles<Emitter> emitters;
    int lastId = 0;

    ParticleAtlases atlases;
    float startScale = 1;
    std::shared_ptr<const ParticlePicture> picture; // of the atlas change told last

    Drawing drawing;
    std::array<bool, Magic_StateKinds> statesTold;
    bool onlyChangedStates = true;

    Kit() { statesTold.fill(true); }
};

Kit& kit() {
    static Kit kit;
    return kit;
}

// The picture in the particle's colour, as bright as the emitter's light has it.
constexpr MagicTextureStage tinted{0, 0, 3, 2, 1, 3, 2, 1}, tintedTwice{0, 0, 4, 2, 1, 3, 2, 1}, tintedFourTimes{0, 0, 5, 2, 1, 3, 2, 1};
// Indexed by ParticleLight, whose number Magic_GetVertices hands out as the material, so the order
// here must follow that enum.
constexpr MagicMaterial materials[] = {{1, &tinted, 0, 1, 1}, {1, &tintedTwice, 0, 1, 1}, {1, &tintedFourTimes, 0, 1, 1}};

// The lowest 20 bits of a handle are the effect's, above them stands the emitter within it, from 1.
constexpr int innerShift = 20;

Emitter* find(int emitter) { return kit().emitters.find(emitter); }

// For emitter 2 of effect 5 the handle is 2 << 20 | 5 = 2097157: the low bits give 5 and the shift
// gives 2, which is index 1. An effect's own handle shifts to 0 and finds nothing here; a negative
// one turns into a huge size_t and fails the upper bound.
ParticleEmitter* findInner(int handle) {
    Emitter* outer = find(handle & ((1 << innerShift) - 1));
    const size_t inner = handle >> innerShift;
    return outer && inner > 0 && inner <= outer->effect.emitters().size() ? &outer->effect.emitters()[inner - 1] : nullptr;
}

template <class Answer, class Ask> Answer ask(int emitter, Answer otherwise, Ask&& question) {
    Emitter* found = find(emitter);
    return found ? static_cast<Answer>(question(found->effect)) : otherwise;
}

template <class Change> int change(int emitter, Change&& how) {
    Emitter* found = find(emitter);
    if (!found) return Magic_Nothing;
    how(found->effect);
    return Magic_Done;
}

// A mode of following is a flag of each emitter inside; one for all holds when each has it.
bool getMode(int emitter, bool ParticleEmitter::*mode) {
    if (const ParticleEmitter* inner = findInner(emitter)) return inner->*mode;
    return ask(emitter, false, [&](ParticleEffect& effect) {
        const auto& all = effect.emitters();
        // all_of holds for an empty list, so an effect without emitters is ruled out first.
        return !all.empty() && std::all_of(all.begin(), all.end(), [&](const ParticleEmitter& inner) { return inner.*mode; });
    });
}

int setMode(int emitter, bool ParticleEmitter::*mode, bool value) {
    if (ParticleEmitter* inner = findInner(emitter)) {
        inner->*mode = value;
        return Magic_Done;
    }
    return change(emitter, [&](ParticleEffect& effect) {
        for (ParticleEmitter& inner : effect.emitters()) inner.*mode = value;
    });
}

void addPictures(const ParticleEffect& effect, const ParticleAtlases::Plan& plan) {
    for (const auto& emitter : effect.recipe().emitters)
        for (const auto& picture : emitter.pictures) kit().atlases.add(picture, plan);
}

// Copied as raw bytes to the front of a kept state, in the machine's own byte order, so the fields
// and their order are the stored format.
struct KeptHeader {
    uint32_t fingerprint;
    float speed;
    uint32_t checksum;
};

enum class Kept { Used, Anew };

// Takes up the kept state if it is one of this effect, else plays the effect there and keeps that.
Kept toInterval1(ParticleEffect& effect, std::string& kept, float speed) {
    const auto checksum = [](std::string_view state) {
        return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(state.data()), state.size()));
    };
    KeptHeader header{};
    if (kept.size() > sizeof header) {
        std::memcpy(&header, kept.data(), sizeof header);
        const std::string_view state = std::string_view(kept).substr(sizeof header);
        // The state must carry the recipe's fingerprint, be made at exactly the same speed, and be
        // whole; the checksum is compared before restore() gets to see a byte. If restore() still
        // turns it down, the effect is played as if nothing had been kept.
        const bool fits = header.fingerprint == effect.recipe().fingerprint && header.speed == speed
            && header.checksum == checksum(state);
        if (fits && effect.restore(state)) return Kept::Used;
    }
    effect.restartAtStart(speed);
    const std::string state = effect.state();
    header = {effect.recipe().fingerprint, speed, checksum(state)};
    kept.assign(reinterpret_cast<const char*>(&header), sizeof header);
    kept += state;
    return Kept::Anew;
}

// The handle of the arrays is that of the emitter they were prepared for. It holds until another
// is prepared, and the emitter is looked up again since it may have been unloaded meanwhile.
Drawing* findDrawing(int arrays) {
    Drawing& drawing = kit().drawing;
    return arrays > 0 && arrays == drawing.emitter && find(arrays) ? &drawing : nullptr;
}

} // namespace

int Magic_StreamOpenMemory(const void* bytes, size_t length, int mode) {
    if (mode == Magic_StreamWrite) return kit().streams.add({{}, {}, true});
    const auto* first = static_cast<const uint8_t*>(bytes);
    if (mode != Magic_StreamRead || !first) return 0;
    // Length 0 asks the file itself: its header is read, so at least 16 bytes must be there, and
    // one that isn't sound gives 0 and no stream.
    if (length == 0) length = ParticleFile::storedLength(std::span(first, ParticleFile::headerSize).first<ParticleFile::headerSize>());
    return length > 0 ? kit().streams.add({{first, length}, {}, false}) : 0;
}

int Magic_StreamRewind(int stream) {
    Stream* found = kit().streams.find(stream);
    if (!found) return Magic_Nothing;
    found->position = 0;
    return Magic_Done;
}

int Magic_StreamClose(int stream) { return kit().streams.remove(stream); }

int Magic_OpenStream(int stream, std::string_view name) {
    const Stream* found = kit().streams.find(stream);
    if (!found || found->writable) return Magic_Nothing;
    auto content = ParticleFile::read(found->given, name);
    return content ? kit().files.add({std::move(content)}) : Magic_Nothing;
}

int Magic_CloseFile(int file) { return kit().files.remove(file); }

std::string Magic_GetFileName(int file) {
    const OpenFile* found = kit().files.find(file);
    return found ? found->content->name() : std::string();
}

bool Magic_HasTextures(int file) {
    const OpenFile* found = kit().files.find(file);
    return found && !found->content->pictures().empty();
}

int Magic_GetStaticAtlasCount(int file) {
    const OpenFile* found = kit().files.find(file);
    return found ? found->content->finishedAtlases() : 0;
}

int Magic_SetCurrentFolder(int file, std::string_view name) {
    OpenFile* found = kit().files.find(file);
    if (!found) return Magic_Nothing;
    if (name.empty()) return Magic_Done;
    const ParticleFile::Folder& current = found->content->folders()[found->folder];
    const auto below = current.folders.find(name);
    // From the outermost folder ".." leads back to folder 0. The search finds nothing for "..", as
    // ParticleFile leaves such folders out, so below is used just for other names.
    if (name != ".." && below == current.folders.end()) return Magic_Nothing;
    found->folder = name == ".." ? current.parent : below->second;
    return Magic_Done;
}

int Magic_FindFirst(int file, MagicEntry& entry, int kinds) {
    const OpenFile* found = kit().files.find(file);
    if (!found) return Magic_Nothing;
    // The folder is noted in the entry, so a walk goes on in it even if the current folder changes
    // on the way.
    entry = {Magic_Folder, {}, found->folder, kinds};
    return Magic_FindNext(file, entry);
}

// Folders come first, then effects, each by name. With folders a and b and effect c, the calls
// give a, b, c, then Magic_Nothing. The entry is the whole memory of the walk, and upper_bound
// asks only for what sorts after its name. Stop at Magic_Nothing: by then the name is cleared, and
// a further call would start the effects again.
int Magic_FindNext(int file, MagicEntry& entry) {
    const OpenFile* found = kit().files.find(file);
    if (!found || entry.folder >= found->content->folders().size()) return Magic_Nothing;
    const ParticleFile::Folder& folder = found->content->folders()[entry.folder];
    // Names are never empty, so the first comes after none.
    const auto next = [&](const auto& entries, int kind) {
        if (entry.kind != kind) return false;
        const auto after = entries.upper_bound(entry.name);
        if (entry.kinds & kind && after != entries.end()) {
            entry.name = after->first;
            return true;
        }
        entry.kind = Magic_Emitter;
        entry.name.clear();
        return false;
    };
    return next(folder.folders, Magic_Folder) || next(folder.effects, Magic_Emitter) ? Magic_Done : Magic_Nothing;
}

int Magic_LoadEmitter(int file, std::string_view name) {
    const OpenFile* found = kit().files.find(file);
    if (!found) return 0;
    const auto& effects = found->content->folders()[found->folder].effects;
    const auto recipe = effects.find(name);
    if (recipe == effects.end()) return 0;
    ParticleEffect effect(recipe->second);
    if (found->content->finishedAtlases() > 0) addPictures(effect, {}); // also those that lie beside the atlases
    // The id counts up with each load and is not given again, unlike the handle.
    return kit().emitters.add({std::move(effect), ++kit().lastId, {}});
}

int Magic_DuplicateEmitter(int emitter) {
    const Emitter* original = find(emitter);
    return original ? kit().emitters.add({original->effect.duplicate(), original->id, original->box}) : 0;
}

int Magic_UnloadEmitter(int emitter) { return kit().emitters.remove(emitter); }

std::string Magic_GetEmitterName(int emitter) {
    return ask(emitter, std::string(), [](ParticleEffect& effect) { return effect.recipe().name; });
}

int Magic_GetEmitterID(int emitter) {
    const Emitter* found = find(emitter);
    return found ? found->id : 0;
}

int Magic_GetEmitterCount(int emitter) {
    return ask(emitter, 0, [](ParticleEffect& effect) { return effect.emitters().size(); });
}

// The index counts from 0 but is stored from 1, so that the result differs from the effect's own
// handle. Only the functions for the two modes of following take such a handle; the others look it
// up as an effect's and find none, as long as there are fewer than 2^20 effects.
int Magic_GetEmitter(int emitter, int index) {
    return index >= 0 && index < Magic_GetEmitterCount(emitter) ? emitter | (index + 1) << innerShift : 0;
}

int Magic_GetEmitterPosition(int emitter, Vec2& position) {
    return change(emitter, [&](ParticleEffect& effect) { position = effect.position(); });
}

int Magic_SetEmitterPosition(int emitter, Vec2 position) {
    if (!std::isfinite(position.x) || !std::isfinite(position.y)) return Magic_Nothing;
    return change(emitter, [&](ParticleEffect& effect) { effect.setPosition(position); });
}

int Magic_GetEmitterDirection(int emitter, float& angle) {
    return change(emitter, [&](ParticleEffect& effect) { angle = effect.direction(); });
}

int Magic_SetEmitterDirection(int emitter, float angle) {
    if (!std::isfinite(angle)) return Magic_Nothing;
    return change(emitter, [&](ParticleEffect& effect) { effect.setDirection(angle); });
}

float Magic_GetScale(int emitter) {
    return ask(emitter, 1.0f, [](ParticleEffect& effect) { return effect.scale(); });
}

int Magic_SetScale(int emitter, float scale) {
    if (!std::isfinite(scale)) return Magic_Nothing;
    return change(emitter, [&](ParticleEffect& effect) { effect.setScale(scale); });
}

bool Magic_GetEmitterPositionMode(int emitter) { return getMode(emitter, &ParticleEmitter::followsPosition); }
int Magic_SetEmitterPositionMode(int emitter, bool follow) { return setMode(emitter, &ParticleEmitter::followsPosition, follow); }
bool Magic_GetEmitterDirectionMode(int emitter) { return getMode(emitter, &ParticleEmitter::followsDirection); }
int Magic_SetEmitterDirectionMode(int emitter, bool follow) { return setMode(emitter, &ParticleEmitter::followsDirection, follow); }

double Magic_GetDuration(int emitter) {
    return ask(emitter, 0.0, [](ParticleEffect& effect) { return effect.recipe().duration * 1000.0; });
}

double Magic_GetUpdateTime(int emitter) {
    return ask(emitter, 0.0, [](ParticleEffect& effect) { return effect.recipe().step * 1000.0; });
}

// Time comes in milliseconds while effects count in seconds: 16 advances by 0.016.
bool Magic_Update(int emitter, double time) {
    return ask(emitter, false, [&](ParticleEffect& effect) { return effect.advance(static_cast<float>(time / 1000)); });
}

int Magic_Restart(int emitter) {
    return change(emitter, [](ParticleEffect& effect) { effect.restart(); });
}

int Magic_Stop(int emitter) {
    return change(emitter, [](ParticleEffect& effect) { effect.stop(); });
}

int Magic_GetLoopMode(int emitter) {
    return ask(emitter, 0, [](ParticleEffect& effect) { return effect.looped; });
}

int Magic_SetLoopMode(int emitter, bool looped) {
    return change(emitter, [&](ParticleEffect& effect) { effect.looped = looped; });
}

bool Magic_IsInterrupt(int emitter) {
    return ask(emitter, false, [](ParticleEffect& effect) { return effect.interrupted; });
}

int Magic_SetInterrupt(int emitter, bool interrupt) {
    return change(emitter, [&](ParticleEffect& effect) { effect.interrupted = interrupt; });
}

bool Magic_IsInterpolationMode(int emitter) {
    return ask(emitter, false, [](ParticleEffect& effect) { return effect.smooth; });
}

int Magic_SetInterpolationMode(int emitter, bool interpolate) {
    return change(emitter, [&](ParticleEffect& effect) { effect.smooth = interpolate; });
}

bool Magic_InInterval(int emitter) {
    return ask(emitter, false, [](ParticleEffect& effect) { return effect.playing(); });
}

bool Magic_IsInterval1(int emitter) {
    return ask(emitter, false, [](ParticleEffect& effect) { return effect.recipe().start > 0; });
}

// Without a path the state is made and dropped, and the effect is played each time. With one, the
// file is written only when its state didn't fit, so a later call with the same effect and speed
// can take up what the first one left.
int Magic_EmitterToInterval1(int emitter, const char* path, float speed) {
    Emitter* found = find(emitter);
    if (!found) return Magic_Nothing;
    std::string kept;
    if (!path || !*path) {
        toInterval1(found->effect, kept, speed);
        return Magic_Done;
    }
    Files& files = Files::get();
    if (files.exists(path)) kept = files.readBytes(path);
    if (toInterval1(found->effect, kept, speed) == Kept::Anew) files.write(kept, path);
    return Magic_Done;
}

// All bytes from the position to the end count as one state. On a new stream the first call plays
// the effect and writes; after Magic_StreamRewind the next call finds that state and can take it
// up. Without the rewind the rest is empty, so the call plays again and appends.
int Magic_EmitterToInterval1_Stream(int emitter, int stream, float speed) {
    Emitter* found = find(emitter);
    Stream* bytes = kit().streams.find(stream);
    if (!found || !bytes || !bytes->writable) return Magic_Nothing;
    std::string kept = bytes->written.substr(bytes->position);
    if (toInterval1(found->effect, kept, speed) == Kept::Anew) bytes->written.replace(bytes->position, std::string::npos, kept);
    bytes->position = bytes->written.size();
    return Magic_Done;
}

int Magic_RecalcBBox(int emitter) {
    Emitter* found = find(emitter);
    if (!found) return Magic_Nothing;
    found->box = found->effect.box();
    return Magic_Done;
}

// Answers with the box of the last Magic_RecalcBBox, even if the effect has moved since, turned
// from origin and size into two opposite corners.
int Magic_GetBBox(int emitter, MagicBox& box) {
    const Emitter* found = find(emitter);
    if (!found || !found->box) return Magic_Nothing;
    box = {found->box->origin, found->box->origin + found->box->size.toVec()};
    return Magic_Done;
}

int Magic_SetStartingScaleForAtlas(float scale) {
    // Written as a negation so that NaN, which fails both comparisons, is refused too.
    if (!(scale > 0 && scale <= 1)) return Magic_Nothing;
    kit().startScale = scale;
    return Magic_Done;
}

int Magic_CreateAtlasesForEmitters(int width, int height, int count, const int* emitters, int step, float scaleStep) {
    if (width < 1 || height < 1) return Magic_Nothing;
    for (int i = 0; i < count; ++i)
        if (const Emitter* found = find(emitters[i])) addPictures(found->effect, {width, height, step, kit().startScale, scaleStep});
    return Magic_Done;
}

int Magic_CreateAtlases(int width, int height, int step, float scaleStep) {
    if (width < 1 || height < 1) return Magic_Nothing;
    const ParticleAtlases::Plan plan{width, height, step, kit().startScale, scaleStep};
    // Rebuilt before anything is added, so that the pictures of all loaded emitters go in under
    // the new plan.
    kit().atlases.rebuild(plan);
    kit().emitters.each([&](const Emitter& emitter) { addPictures(emitter.effect, plan); });
    return Magic_Done;
}

// change.picture points into the bytes of the picture, which kit().picture keeps alive. The next
// call lets go of it, so the caller must have used the bytes by then. A change without a picture
// leaves file and bytes empty.
int Magic_GetNextAtlasChange(MagicAtlasChange& change) {
    auto next = kit().atlases.nextChange();
    kit().picture = next ? std::move(next->picture) : nullptr;
    if (!next) return Magic_Nothing;
    change = {next->kind, next->atlas, next->x, next->y, next->width, next->height, {}, {}};
    if (const auto& picture = kit().picture) {
        change.file = picture->file;
        change.picture = {reinterpret_cast<const uint8_t*>(picture->bytes.data()), picture->bytes.size()};
    }
    return Magic_Done;
}

int Magic_GetMaterialCount() { return static_cast<int>(std::size(materials)); }

int Magic_GetMaterial(int index, MagicMaterial& material) {
    if (index < 0 || index >= Magic_GetMaterialCount()) return Magic_Nothing;
    material = materials[index];
    return Magic_Done;
}

int Magic_SetRenderStateFilter(std::span<const bool, Magic_StateKinds> told, bool optimisation) {
    std::copy(told.begin(), told.end(), kit().statesTold.begin());
    kit().onlyChangedStates = optimisation;
    return Magic_Done;
}

int Magic_SetAxis(int axis) { return axis == 4 ? Magic_Done : Magic_Nothing; }

int Magic_PrepareRenderArrays(int emitter, MagicRenderingStart& start, int limit, int colorMode, bool countOnly) {
    start = {};
    const Emitter* found = find(emitter);
    if (!found || colorMode != 1) return Magic_Nothing;
    // Indices have 16 bits and a particle has four corners: the last of 16384 particles ends at
    // corner 16383 * 4 + 3 = 65535. With 20000 living, a limit of 500 gives 500, and a limit of 0
    // or less gives 16384.
    constexpr int mostIndexed = 65536 / 4;
    const int living = std::min(static_cast<int>(found->effect.living()), limit > 0 ? std::min(limit, mostIndexed) : mostIndexed);
    if (living == 0 || !found->effect.recipe().isInAtlases()) return Magic_Nothing;
    start = {countOnly ? 0 : emitter, living, 1, {1, 1}};
    if (countOnly) return Magic_Done;

    Drawing& drawing = kit().drawing;
    drawing.emitter = emitter;
    drawing.particles = living;
    // Buffers of the drawing before are forgotten, so both must be set again after each
    // preparation.
    drawing.arrays = {};
    drawing.batches.clear();
    drawing.nextBatch = drawing.nextState = drawing.stateCount = 0;
    drawing.told = {};
    return Magic_Done;
}

int Magic_GetRenderArrayData(int arrays, int index, MagicRenderArray& data) {
    const Drawing* drawing = findDrawing(arrays);
    if (!drawing || index < 0 || index > 1) return Magic_Nothing;
    data = index == 0 ? MagicRenderArray{drawing->particles * 4, sizeof(ParticleVertex)}
                      : MagicRenderArray{drawing->particles * 6, sizeof(uint16_t)};
    return Magic_Done;
}

int Magic_SetRenderArrayData(int arrays, int index, void* buffer, int offset, int stride) {
    MagicRenderArray needed;
    if (Magic_GetRenderArrayData(arrays, index, needed) != Magic_Done || !buffer || stride < needed.elementSize) return Magic_Nothing;
    std::byte* to = static_cast<std::byte*>(buffer) + offset;
    constexpr size_t alignment = alignof(ParticleVertex);
    // Vertices need their own alignment at the start and at each step; indices are copied with
    // memcpy and need none.
    if (index == 0 && (reinterpret_cast<uintptr_t>(to) % alignment != 0 || stride % alignment != 0)) return Magic_Nothing;
    kit().drawing.arrays[index] = {to, stride};
    return Magic_Done;
}

int Magic_FillRenderArrays(int arrays) {
    Drawing* drawing = findDrawing(arrays);
    if (!drawing || !drawing->arrays[0].to || !drawing->arrays[1].to) return Magic_Nothing;
    drawing->batches.clear();
    const auto [vertices, stride] = drawing->arrays[0];
    // The prepared count is the room, as the caller sized the buffers by it and more particles may
    // live by now. If fewer are written, indices are made just for those. find() can't give null
    // here, since findDrawing() has just found the emitter.
    const size_t written = find(drawing->emitter)->effect.write(vertices, stride, drawing->particles, drawing->batches);
    auto [to, step] = drawing->arrays[1];
    // Two triangles a particle, sharing corners 0 and 2: the third particle starts at 8 and gets
    // 8, 9, 10, 8, 10, 11.
    for (size_t first = 0; first < written * 4; first += 4)
        for (const size_t corner : {0, 1, 2, 0, 2, 3}) {
            const auto index = static_cast<uint16_t>(first + corner);
            std::memcpy(to, &index, sizeof index);
            to += step;
        }
    return Magic_Done;
}

// Particles become indices: a batch of 5 from particle 10 on starts at index 60 and has 30. Fetch
// all states of a batch before asking for the next, because the list starts over here, and a state
// noted as told isn't repeated while only changes are wanted.
int Magic_GetVertices(int arrays, MagicVertices& vertices) {
    Drawing* drawing = findDrawing(arrays);
    if (!drawing || drawing->nextBatch >= drawing->batches.size()) return Magic_Nothing;
    const ParticleBatch& batch = drawing->batches[drawing->nextBatch++];
    vertices = {static_cast<int>(batch.light), batch.first * 6, batch.count * 6};

    // Must not outgrow drawing.states, which has room for seven, and each kind must be below
    // Magic_StateKinds, as it indexes told.
    const MagicRenderState states[] = {
        {Magic_StateBlending, 0, static_cast<int>(batch.blend)}, {Magic_StateTextureCount, 0, 1}, {Magic_StateTexture, 0, batch.atlas},
        {Magic_StateAddressU, 0, 2}, {Magic_StateAddressV, 0, 2}, {Magic_StateDepthTest, 0, 0}, {Magic_StateDepthWrite, 0, 0},
    };
    drawing->nextState = drawing->stateCount = 0;
    for (const MagicRenderState& state : states) {
        auto& told = drawing->told[state.kind];
        // If only changes are wanted and the second batch differs from the first in its atlas
        // alone, Magic_StateTexture is the single state left to tell.
        if (!kit().statesTold[state.kind] || (kit().onlyChangedStates && told == state.value)) continue;
        told = state.value;
        drawing->states[drawing->stateCount++] = state;
    }
    return Magic_Done;
}

int Magic_GetNextRenderState(int arrays, MagicRenderState& state) {
    Drawing* drawing = findDrawing(arrays);
    if (!drawing || drawing->nextState >= drawing->stateCount) return Magic_Nothing;
    state = drawing->states[drawing->nextState++];
    return Magic_Done;
}

// There are no events, so a caller's loop over them ends at once.
int Magic_GetNextEvent(MagicEvent&) { return Magic_Nothing; }

std::string Magic_UTF32to8(std::u32string_view text) { return utf8FromUtf32(text); }
std::u32string Magic_UTF8to32(std::string_view text) { return utf32FromUtf8(text); }

} // namespace engine
