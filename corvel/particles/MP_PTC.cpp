/*
 * Opens a particle file through the kit from bytes in memory, and closes the file before the
 * stream beneath it.
 */
#include "corvel/particles/MP_PTC.h"

#include "engine/particles/ParticleKit.h"

// Relies on the order of the members: bytes, then stream, then file.
MP_PTC::MP_PTC(MP_FILE_DATA bytes, const std::string& name)
    : bytes_(std::move(bytes)),
      stream_(bytes_.empty() ? 0 : engine::Magic_StreamOpenMemory(bytes_.data(), bytes_.size(), engine::Magic_StreamRead)),
      file_(engine::Magic_OpenStream(stream_, name)) {}

MP_PTC::~MP_PTC() {
    engine::Magic_CloseFile(file_);
    engine::Magic_StreamClose(stream_);
}
