#pragma once

#include <string>
#include <string_view>

class BMagicManager;

using MP_FILE_DATA = std::string; // bytes of a file

// Files, the time and texts, as the particle effects need them.
class BMagicPlatform {
public:
    virtual ~BMagicPlatform() = default;

    virtual double GetTick() const; // milliseconds, from anywhere on
    // A folder for the particles that effects come to sight with. Without one they stay in memory, which spares
    // running scenes from reading files.
    virtual std::string GetPathToTemp() const { return {}; }

    // Particle files to load all at once; empty at their end.
    virtual std::string GetFirstFile() { return {}; }
    virtual std::string GetNextFile() { return {}; }

    virtual std::string wchar_to_utf8(std::u32string_view text) const;
    virtual std::u32string utf8_to_wchar(std::string_view text) const;

    // Opens a particle file for the manager. Answers its handle, 0 or less where there is none or it is damaged.
    virtual int OpenPTC(BMagicManager& manager, const std::string& path);
    virtual bool RemoveFile(const std::string& path);
    virtual bool LoadFile(const std::string& path, MP_FILE_DATA& data) const;
    // Nothing is worth keeping here.
    virtual bool SaveFile(const std::string&, std::string_view) { return false; }
};
