#include "Classes/Resources/ResourcesAnalyzer.h"

#include "Classes/Data/ContentFiles.h"
#include "Classes/Data/JsonFields.h"
#include "corvel/view/BGDManagerHelper.h"
#include "engine/files/Files.h"

using engine::Files;

namespace {

// --- The binary form: numbers of four bytes, the lowest first; texts, lists and maps after their lengths.

class MapWriter {
public:
    explicit MapWriter(const sResourcesMap& map) {
        put(map.cutscenes.size());
        put(map.scenes.size());
        putEntries(map.cutscenes);
        putEntries(map.scenes);
    }
    const std::string& bytes() const { return bytes_; }

private:
    void put(size_t number) {
        for (int shift = 0; shift < 32; shift += 8) bytes_ += static_cast<char>(number >> shift);
    }
    void put(const std::string& text) {
        put(text.size());
        bytes_ += text;
    }
    void put(const TextureFiles& files) {
        put(files.size());
        for (const std::string& file : files) put(file);
    }
    void put(const sContainerRes& container) {
        put(container.packsTextures);
        put(container.spineTextures);
        put(container.spritesTextures);
        put(container.charactersStates);
    }
    void put(const sSceneModeRes& mode) {
        put(mode.scene);
        put(mode.closeups);
    }
    template <class Entry> void put(const ById<Entry>& entries) {
        put(entries.size());
        putEntries(entries);
    }
    template <class Entry> void putEntries(const ById<Entry>& entries) {
        for (const auto& [id, entry] : entries) {
            put(id);
            put(entry);
        }
    }

    std::string bytes_;
};

// Past the end it reads nothing, and remembers that.
class MapReader {
public:
    explicit MapReader(std::string_view bytes) : left_(bytes) {}

    bool read(sResourcesMap& map) {
        const size_t cutscenes = number(), scenes = number();
        takeEntries(map.cutscenes, cutscenes);
        takeEntries(map.scenes, scenes);
        return whole_ && left_.empty();
    }

private:
    std::string_view next(size_t count) {
        whole_ &= count <= left_.size();
        const std::string_view taken = left_.substr(0, whole_ ? count : 0);
        left_.remove_prefix(taken.size());
        return taken;
    }
    size_t number() {
        const std::string_view bytes = next(4);
        size_t value = 0;
        for (size_t i = 0; i < bytes.size(); ++i) value |= size_t{static_cast<unsigned char>(bytes[i])} << 8 * i;
        return value;
    }
    std::string text() { return std::string(next(number())); }

    void take(TextureFiles& files) {
        for (size_t count = number(); count > 0 && whole_; --count) files.push_back(text());
    }
    void take(sContainerRes& container) {
        take(container.packsTextures);
        take(container.spineTextures);
        take(container.spritesTextures);
        take(container.charactersStates);
    }
    void take(sSceneModeRes& mode) {
        take(mode.scene);
        take(mode.closeups);
    }
    template <class Entry> void take(ById<Entry>& entries) { takeEntries(entries, number()); }
    template <class Entry> void takeEntries(ById<Entry>& entries, size_t count) {
        for (; count > 0 && whole_; --count) take(entries[text()]);
    }

    std::string_view left_;
    bool whole_ = true;
};

// --- As JSON, for people. What is empty is left out, but for modes.

struct MapAsValue {
    static void add(BValue::Map& members, const std::string& key, BValue value) {
        if (!value.checkType(BValue::NONE)) members[key] = std::move(value);
    }
    static BValue unlessEmpty(BValue::Map members) { return members.empty() ? BValue() : BValue(std::move(members)); }

    static BValue of(const TextureFiles& files) { return files.empty() ? BValue() : BValue(BValue::Vector(files.begin(), files.end())); }
    static BValue of(const sContainerRes& container) {
        BValue::Map members;
        add(members, "sprites_textures", of(container.spritesTextures));
        add(members, "packs_textures", of(container.packsTextures));
        add(members, "spine_anims_textures", of(container.spineTextures));
        add(members, "characters_states_res_info", of(container.charactersStates));
        return unlessEmpty(std::move(members));
    }
    static BValue of(const sSceneModeRes& mode) {
        BValue::Map members;
        add(members, "scene_container_res", of(mode.scene));
        add(members, "cu_containers_res", of(mode.closeups));
        return members;
    }
    template <class Entry> static BValue of(const ById<Entry>& entries) {
        BValue::Map members;
        for (const auto& [id, entry] : entries) add(members, id, of(entry));
        return unlessEmpty(std::move(members));
    }
};

struct MapFromJson {
    using Json = rapidjson::Value;

    static void read(const Json* json, TextureFiles& files) {
        if (json) readJson(*json, files);
    }
    static void read(const Json* json, sContainerRes& container) {
        if (!json) return;
        read(memberOf(*json, "sprites_textures"), container.spritesTextures);
        read(memberOf(*json, "packs_textures"), container.packsTextures);
        read(memberOf(*json, "spine_anims_textures"), container.spineTextures);
        read(memberOf(*json, "characters_states_res_info"), container.charactersStates);
    }
    static void read(const Json* json, sSceneModeRes& mode) {
        read(memberOf(*json, "scene_container_res"), mode.scene);
        read(memberOf(*json, "cu_containers_res"), mode.closeups);
    }
    template <class Entry> static void read(const Json* json, ById<Entry>& entries) {
        if (!json || !json->IsObject()) return;
        entries.clear();
        for (const auto& member : json->GetObject())
            if (std::is_same_v<Entry, TextureFiles> ? member.value.IsArray() : member.value.IsObject()) read(&member.value, entries[nameOf(member)]);
    }
};

} // namespace

std::string ResourcesAnalyzer::ownMapPath() { return Files::get().writableFolder() + "scenes_resource_map"; }

// A new version of the game, and a content pack that comes or goes, changes which of these files there are or how long they are.
std::string ResourcesAnalyzer::contentStamp() {
    std::string listing;
    for (const char* folder : {"data/views", "data/resdb", "data/scenes"})
        for (const std::string& path : filesBelow(folder)) listing += path + ' ' + std::to_string(Files::get().size(path)) + '\n';
    return std::to_string(std::hash<std::string>()(listing));
}

void ResourcesAnalyzer::saveScenesResourcesMapToFile() const {
    if (Files::get().write(MapWriter(map_).bytes(), ownMapPath())) Files::get().write(contentStamp(), ownMapPath() + ".stamp");
}

bool ResourcesAnalyzer::loadScenesResourcesMapFromFile(const std::string& path) {
    map_ = {};
    if (Files::get().exists(path) && MapReader(Files::get().readBytes(path)).read(map_)) return true;
    map_ = {};
    return false;
}

void ResourcesAnalyzer::saveResourcesMapToJson(const std::string& path) const {
    BValue::Map map;
    MapAsValue::add(map, "scenes_res", MapAsValue::of(map_.scenes));
    MapAsValue::add(map, "cs_pages_res", MapAsValue::of(map_.cutscenes));
    if (map.empty()) return;
    rapidjson::Document document;
    BJsonHelper::saveBValueToJsonValue(document, BValue::Map{{"resources_map", std::move(map)}}, document.GetAllocator());
    Files::get().write(BGDManagerHelper::fileTextOf(document), path);
}

void ResourcesAnalyzer::loadResourcesMapFromJson(const std::string& path) {
    const rapidjson::Document document = readJsonFile(path);
    const rapidjson::Value* map = memberOf(document, "resources_map");
    if (!map) return;
    MapFromJson::read(memberOf(*map, "cs_pages_res"), map_.cutscenes);
    MapFromJson::read(memberOf(*map, "scenes_res"), map_.scenes);
}
