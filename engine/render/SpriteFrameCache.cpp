#include "engine/render/SpriteFrameCache.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

#include <array>
#include <cmath>
#include <optional>

namespace engine {

namespace {

// So many finite numbers; nothing where there are fewer or others.
template <size_t count> std::optional<std::array<float, count>> numbers(const Value& list) {
    if (list.asList().size() != count) return std::nullopt;
    std::array<float, count> read;
    for (size_t i = 0; i < count; ++i) {
        read[i] = static_cast<float>(list.asList()[i].asDouble(NAN));
        if (!std::isfinite(read[i])) return std::nullopt;
    }
    return read;
}

RefPtr<SpriteFrame> readFrame(const Value& fields, const RefPtr<Texture>& texture) {
    const auto rect = numbers<4>(fields["rect"]);
    if (!rect || (*rect)[2] < 0 || (*rect)[3] < 0) return nullptr;
    const auto offset = numbers<2>(fields["offset"]).value_or(std::array<float, 2>{});
    const auto size = numbers<2>(fields["size"]).value_or(std::array<float, 2>{});
    return SpriteFrame::create(texture, {(*rect)[0], (*rect)[1], (*rect)[2], (*rect)[3]}, fields["rotated"].asBool(),
                               {offset[0], offset[1]}, {size[0], size[1]});
}

} // namespace

bool SpriteFrameCache::addFromFile(std::string_view packPath, RefPtr<Texture> texture) {
    const std::string path(packPath);
    const Value pack = Files::get().readPropertyList(path);
    if (pack.asMap().empty()) return false;
    if (!texture) {
        const std::string name = pack["metadata"]["textureFileName"].asText(), picture = Files::get().besideFile(name, path);
        if (picture.empty()) logError("[SpriteFrameCache::addFromFile] the picture \"%s\" of \"%s\" is missing", name.c_str(), path.c_str());
        else texture = RefPtr<Texture>(Stage::get().textures().addImage(picture));
    }
    if (!texture) return false;

    int damaged = 0;
    for (const auto& [name, fields] : pack["frames"].asMap()) {
        auto frame = readFrame(fields, texture);
        if (frame) frames_.insert_or_assign(name, Entry{std::move(frame), path});
        else ++damaged;
    }
    if (damaged > 0) logError("[SpriteFrameCache::addFromFile] %d damaged frames in \"%s\"", damaged, path.c_str());
    return true;
}

void SpriteFrameCache::add(std::string_view name, RefPtr<SpriteFrame> frame) {
    if (frame) frames_.insert_or_assign(std::string(name), Entry{std::move(frame), {}});
}

SpriteFrame* SpriteFrameCache::find(std::string_view name) const {
    const auto found = frames_.find(name);
    return found == frames_.end() ? nullptr : found->second.frame.get();
}

void SpriteFrameCache::removeFile(std::string_view packPath) {
    std::erase_if(frames_, [&](const auto& entry) { return entry.second.pack == packPath; });
}

} // namespace engine
