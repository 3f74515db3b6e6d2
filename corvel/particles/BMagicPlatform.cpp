/*
 * Meets the particle kit's needs for time, text conversion and files with the engine's own
 * services. OpenPTC reads through LoadFile, so a platform that overrides LoadFile also changes
 * where particle files come from.
 */
#include "corvel/particles/BMagicPlatform.h"

#include "corvel/particles/BMagicManager.h"
#include "engine/files/Files.h"
#include "engine/particles/ParticleKit.h"

#include <chrono>

double BMagicPlatform::GetTick() const {
    // A steady clock doesn't jump when the system's time is set; only the difference between two
    // ticks means something.
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::string BMagicPlatform::wchar_to_utf8(std::u32string_view text) const { return engine::Magic_UTF32to8(text); }
std::u32string BMagicPlatform::utf8_to_wchar(std::string_view text) const { return engine::Magic_UTF8to32(text); }

int BMagicPlatform::OpenPTC(BMagicManager& manager, const std::string& path) {
    MP_FILE_DATA data;
    if (!LoadFile(path, data)) return 0;
    auto file = std::make_unique<MP_PTC>(std::move(data), path);
    const int handle = file->getFile();
    // A damaged file isn't handed over and goes when this returns.
    if (handle > 0) manager.addPTC(std::move(file));
    return handle;
}

bool BMagicPlatform::RemoveFile(const std::string& path) { return engine::Files::get().remove(path); }

bool BMagicPlatform::LoadFile(const std::string& path, MP_FILE_DATA& data) const {
    const engine::Files& files = engine::Files::get();
    if (!files.exists(path)) return false;
    data = files.readBytes(path);
    return true;
}
