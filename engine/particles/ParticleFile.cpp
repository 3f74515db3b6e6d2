/*
 * Turns the bytes of a particle file into folders of recipes and a table of pictures, or gives
 * null with a line in the log. ParticleFile::read checks from the outside in: header, length,
 * checksum of the content, then the description's JSON. Pictures are read before folders, since
 * recipes are built with the finished table at hand. From there on a damaged picture costs just
 * that picture and no longer the whole file.
 */
#include "engine/particles/ParticleFile.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"

#include <zlib.h>

namespace engine {
namespace {

constexpr int largestPicture = 16384;

// The top byte is widened before its shift: as an int, 0x80 << 24 would reach the sign bit.
uint32_t numberAt(const uint8_t* bytes) { return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | uint32_t(bytes[3]) << 24; }
uint32_t checksum(std::span<const uint8_t> bytes) {
    return static_cast<uint32_t>(crc32_z(0, bytes.data(), bytes.size()));
}

// A picture either names a file of its own or takes a range of the stored bytes, where "at" counts
// from the end of the description: behind a description of 100 bytes, 0 means byte 120 of the
// file, after 16 of header and 4 of length.
std::shared_ptr<ParticlePicture> readPicture(const Value& source, std::string_view stored) {
    auto picture = std::make_shared<ParticlePicture>();
    picture->width = source["width"].asInt();
    picture->height = source["height"].asInt();
    if (std::min(picture->width, picture->height) < 1 || std::max(picture->width, picture->height) > largestPicture) return nullptr;

    picture->file = source["file"].asText();
    if (!picture->file.empty()) return picture;
    const int at = source["at"].asInt(-1), length = source["length"].asInt();
    if (at < 0 || length < 1 || stored.size() < size_t(at) + size_t(length)) return nullptr;
    picture->bytes = stored.substr(at, length);
    return picture;
}

std::shared_ptr<ParticlePicture> readPart(const Value::List& part, std::shared_ptr<ParticlePicture> sheet) {
    if (!sheet || part.size() != 4) return nullptr;
    auto picture = std::make_shared<ParticlePicture>();
    for (int i = 0; i < 4; ++i) picture->part[i] = part[i].asInt(-1);
    const auto [x, y, width, height] = picture->part;
    // Compared by subtraction, which can't overflow once x and y are not negative: at x = 200 in a
    // sheet 256 wide, a width of 56 fits and 57 doesn't.
    if (x < 0 || y < 0 || width < 1 || height < 1 || width > sheet->width - x || height > sheet->height - y) return nullptr;
    picture->width = width;
    picture->height = height;
    picture->sheet = std::move(sheet);
    return picture;
}

} // namespace

size_t ParticleFile::storedLength(std::span<const uint8_t, headerSize> header) {
    const bool sound = numberAt(header.data()) == 0x31435450 && numberAt(&header[12]) == checksum(header.first(12));
    return sound ? numberAt(&header[4]) : 0;
}

std::unique_ptr<ParticleFile> ParticleFile::read(std::span<const uint8_t> bytes, std::string_view name) {
    const auto refuse = [&](const char* why) {
        logError("[ParticleFile] %s: %s", name.empty() ? "bytes in memory" : std::string(name).c_str(), why);
        return nullptr;
    };
    if (bytes.size() < headerSize + 4) return refuse("too short");
    const size_t length = storedLength(bytes.first<headerSize>());
    if (length < headerSize + 4) return refuse("no particle file");
    if (bytes.size() < length) return refuse("cut off");
    const auto content = bytes.first(length).subspan(headerSize);
    if (checksum(content) != numberAt(&bytes[8])) return refuse("damaged");

    const std::string_view text(reinterpret_cast<const char*>(content.data()) + 4, content.size() - 4);
    const size_t described = numberAt(content.data());
    if (described > text.size()) return refuse("its description is cut off");
    const auto description = valueFromJson(text.substr(0, described));
    if (!description) return refuse("its description is no JSON");

    auto file = std::make_unique<ParticleFile>();
    file->name_ = name.empty() ? (*description)["name"].asText() : name;
    file->readPictures(*description, text.substr(described));
    file->readFolder(0, *description, checksum(content));
    return file;
}

void ParticleFile::readPictures(const Value& description, std::string_view stored) {
    std::map<std::string, std::shared_ptr<ParticlePicture>> sheets;
    for (const auto& [name, source] : description["atlases"].asMap())
        if (auto sheet = readPicture(source, stored)) sheets[name] = std::move(sheet);
    // Counted here because the lookup by sheets[...] below inserts an empty entry for a name it
    // doesn't find.
    finishedAtlases_ = static_cast<int>(sheets.size());

    for (const auto& [name, source] : description["pictures"].asMap()) {
        const Value& atlas = source["atlas"];
        auto picture = atlas.isNull() ? readPicture(source, stored) : readPart(source["part"].asList(), sheets[atlas.asText()]);
        if (picture) pictures_[name] = std::move(picture);
        else logError("[ParticleFile] %s: picture \"%s\" is damaged", name_.c_str(), name.c_str());
    }
}

// The outermost folder gets index 0 and is its own parent, so going up from it stays there.
size_t ParticleFile::readFolder(size_t parent, const Value& source, uint32_t fingerprint) {
    const size_t index = folders_.size();
    folders_.push_back({parent, {}, {}});
    for (const auto& [name, effect] : source["effects"].asMap())
        if (!name.empty()) folders_[index].effects[name] = readParticleRecipe(name, effect, pictures_, fingerprint);
    for (const auto& [name, inner] : source["folders"].asMap()) {
        // These two lead elsewhere: whoever walked into them would never come out.
        if (name.empty() || name == "..") continue;
        // The inner call grows folders_ and may move its elements, so the folder is looked up by
        // index again afterwards and no reference is held across the call.
        const size_t below = readFolder(index, inner, fingerprint);
        folders_[index].folders[name] = below;
    }
    return index;
}

} // namespace engine
