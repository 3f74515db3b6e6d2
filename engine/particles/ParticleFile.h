#pragma once

#include "engine/particles/ParticleRecipe.h"

#include <span>
#include <string_view>

namespace engine {

// What a .ptc file holds: effects in folders, and the pictures they show. The bytes it was read from may go.
//
// The file: "PTC1"; its whole length; a checksum of all after the header; a checksum of the twelve bytes so far;
// the length of the description; the description, in JSON; the pictures. Numbers have four bytes, the lowest first.
class ParticleFile {
public:
    struct Folder {
        size_t parent = 0;
        std::map<std::string, size_t, std::less<>> folders;
        std::map<std::string, std::shared_ptr<const ParticleRecipe>, std::less<>> effects;
    };

    static constexpr size_t headerSize = 16;
    // The length that a sound header tells, else 0.
    static size_t storedLength(std::span<const uint8_t, headerSize> header);

    // Null, and one line in the log, where the file is damaged. Without a name it is called by the one it holds.
    static std::unique_ptr<ParticleFile> read(std::span<const uint8_t> bytes, std::string_view name = {});

    const std::string& name() const { return name_; }
    // The first is the outermost; the others are found through it.
    const std::vector<Folder>& folders() const { return folders_; }
    const ParticlePictures& pictures() const { return pictures_; }
    int finishedAtlases() const { return finishedAtlases_; }

private:
    void readPictures(const Value& description, std::string_view stored);
    size_t readFolder(size_t parent, const Value& source, uint32_t fingerprint);

    std::string name_;
    std::vector<Folder> folders_;
    ParticlePictures pictures_;
    int finishedAtlases_ = 0;
};

} // namespace engine
