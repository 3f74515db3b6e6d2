/*
 * Holds an effect's starting particles in a temporary file or a memory stream, depending on
 * whether getPathToTemp names a folder. The first IncReference sets up the store and fills it;
 * LoadParticles needs that to have happened.
 */
#include "corvel/particles/MP_Copy.h"

#include "corvel/particles/BMagicManager.h"
#include "engine/files/Files.h"
#include "engine/particles/ParticleKit.h"

MP_Copy::MP_Copy(BMagicManager& manager, int emitter) : manager_(manager), emitterID_(engine::Magic_GetEmitterID(emitter)) {}

void MP_Copy::IncReference(int emitter) {
    if (references_ > 0) {
        if (!manager_.isCopyMode()) ++references_;
        return;
    }
    references_ = 1;
    if (const std::string folder = manager_.getPathToTemp(); !folder.empty()) {
        static int files = 0;
        engine::Files::get().createFolder(folder);
        path_ = folder + std::to_string(files++);
        manager_.removeFile(path_); // an earlier run's
    } else {
        stream_ = engine::Magic_StreamOpenMemory(nullptr, 0, engine::Magic_StreamWrite);
    }
    LoadParticles(emitter);
}

void MP_Copy::LoadParticles(int emitter) {
    if (!stream_) {
        engine::Magic_EmitterToInterval1(emitter, path_.c_str(), 1);
        return;
    }
    // One stream serves several emitters, and the one before may have left it at any place.
    engine::Magic_StreamRewind(stream_);
    engine::Magic_EmitterToInterval1_Stream(emitter, stream_, 1);
}

void MP_Copy::DecReference() {
    // In copy mode nothing is counted down and the copy stays. Otherwise the last call destroys
    // this object, so nothing may follow deleteCopy.
    if (!manager_.isCopyMode() && --references_ == 0) manager_.deleteCopy(this);
}

void MP_Copy::Clear() {
    if (!path_.empty()) manager_.removeFile(path_);
    path_.clear();
    if (stream_) engine::Magic_StreamClose(std::exchange(stream_, 0));
    references_ = 0;
}
