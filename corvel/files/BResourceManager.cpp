/*
 * Keeps a table of resources by ID, filled from JSON lists that may include other lists, and
 * writes such lists back while editing. resources_ holds path, type and parameters; files_
 * remembers which lists were read and, with editing_ on, which IDs and includes belong to each.
 * Editing therefore has to be on before a list is loaded if it is to be saved or removed with its
 * resources. Changes to resources_ raise version_. Lookups answer an unknown ID with null, an
 * empty value or RT_UNDEFINED.
 */
#include "corvel/files/BResourceManager.h"

#include "corvel/effects/BVertexAnimationParams.h"
#include "corvel/value/BJsonHelper.h"
#include "corvel/view/BGDManagerHelper.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"

#include <algorithm>
#include <string_view>

using engine::Files;

// The getters return references, so an unknown ID needs something lasting to refer to.
const std::string BResourceManager::sEmptyString;
const BValue BResourceManager::sEmptyValue;

namespace {

// In the order of the types.
constexpr const char* typeTexts[] = {"UNDEFINED", "TEX", "TEX_PACK", "BMFONT", "TTFFONT", "M_PARTICLE", "VAO", "VIDEO", "OGG_SOUND",
                                     "SP_SKEL", "SP_ATLAS", "SH_FRAG", "SH_VERT"};

// Extensions are in lower case and without the point, the form in which detecteResourceType
// compares them.
constexpr struct {
    std::string_view extension;
    eResourceType type;
} extensions[] = {
    {"png", RT_TEX}, {"jpg", RT_TEX}, {"webp", RT_TEX}, {"plist", RT_TEX_PACK}, {"fnt", RT_BMFONT}, {"ttf", RT_TTFFONT}, {"ptc", RT_M_PARTICLE},
    {"vao", RT_VAO}, {"ogv", RT_VIDEO}, {"ogg", RT_OGG_SOUND}, {"skel", RT_SP_SKEL}, {"atlas", RT_SP_ATLAS}, {"fsh", RT_SH_FRAG},
    {"frag", RT_SH_FRAG}, {"vsh", RT_SH_VERT}, {"vert", RT_SH_VERT},
};

bool contains(const std::vector<std::string>& list, const std::string& text) { return std::find(list.begin(), list.end(), text) != list.end(); }

} // namespace

// --- Types

eResourceType BResourceManager::getResourceTypeFromString(const std::string& text) {
    // The position is the type's number: "M_PARTICLE" stands at 5 and becomes type 5. Case
    // matters, and an unknown text gives RT_UNDEFINED.
    const auto found = std::find(std::begin(typeTexts), std::end(typeTexts), text);
    return found == std::end(typeTexts) ? RT_UNDEFINED : static_cast<eResourceType>(found - std::begin(typeTexts));
}

std::string BResourceManager::getStringFromResourceType(eResourceType type) {
    // As size_t a negative number becomes huge, so one comparison covers both ends.
    const auto index = static_cast<size_t>(type);
    return index < std::size(typeTexts) ? typeTexts[index] : "";
}

eResourceType BResourceManager::detecteResourceType(const std::string& path) {
    // The last point counts even if it is in a folder: "v1.2/readme" gives "2/readme", which no
    // entry matches.
    const size_t point = path.rfind('.');
    if (point == std::string::npos) return RT_UNDEFINED;
    const std::string extension = engine::lowerCase(std::string_view(path).substr(point + 1));
    // Has to come before the table, where "plist" means RT_TEX_PACK. "fx/ptc_smoke.PLIST" ends
    // here, "ui/icons.plist" goes on to the table. The whole path is searched, folders included,
    // and "ptc" must be in lower case.
    if (extension == "plist" && path.find("ptc") != std::string::npos) return RT_PTC_PLIST;
    // The extension alone doesn't settle it for xml, so isXmlVao decides.
    if (extension == "xml") return BVertexAnimationParams::isXmlVao(path) ? RT_VAO : RT_UNDEFINED;
    for (const auto& known : extensions)
        if (known.extension == extension) return known.type;
    return RT_UNDEFINED;
}

// --- Looking up

const sResourceInfo* BResourceManager::getResInfo(const std::string& id) const {
    // The pointer leads into the table: it is good until the entry is erased, and a later list
    // that has the same ID changes what it shows.
    const auto found = resources_.find(id);
    return found == resources_.end() ? nullptr : &found->second;
}

const std::string& BResourceManager::getResPath(const std::string& id) const {
    const sResourceInfo* info = getResInfo(id);
    return info ? info->path : sEmptyString;
}

eResourceType BResourceManager::getResType(const std::string& id) const {
    const sResourceInfo* info = getResInfo(id);
    return info ? info->type : RT_UNDEFINED;
}

const BValue& BResourceManager::getResParams(const std::string& id) const {
    const sResourceInfo* info = getResInfo(id);
    return info ? info->params : sEmptyValue;
}

bool BResourceManager::isResIDFileExists(const std::string& id) const {
    const std::string& path = getResPath(id);
    return !path.empty() && Files::get().exists(path);
}

std::string BResourceManager::getResIDByResPathSlow(const std::string& path) const {
    // Walks the whole table; if several IDs share the path, the first one met is returned.
    for (const auto& [id, info] : resources_)
        if (info.path == path) return id;
    return {};
}

void BResourceManager::enumerateResMap(BResourceManagerEnumerator* enumerator) const {
    if (!enumerator) return;
    // Runs on the table itself, so the enumerator must not add or delete resources. It returns
    // false to stop the walk.
    for (const auto& [id, info] : resources_)
        if (!enumerator->onResourceManagerEnumerate(id, info)) return;
}

void BResourceManager::fillResIDVecForType(eResourceType type, std::vector<std::string>& ids) const {
    // Adds to what the caller's vector already holds; nothing is cleared first.
    for (const auto& [id, info] : resources_)
        if (info.type == type) ids.push_back(id);
}

void BResourceManager::fillResInfoVecForType(eResourceType type, std::vector<const sResourceInfo*>& infos) const {
    for (const auto& [id, info] : resources_)
        if (info.type == type) infos.push_back(&info);
}

const BResourceManager::sResourceFileMeta* BResourceManager::getResFileMeta(const std::string& path) const {
    const auto found = files_.find(path);
    return found == files_.end() ? nullptr : &found->second;
}

// --- Reading lists

void BResourceManager::loadResFile(const std::string& path) {
    // Applies to the list asked for, not to its includes: load reads those again even if they are
    // known.
    if (files_.contains(path)) return;
    std::vector<std::string> expanded;
    load(path, expanded);
}

void BResourceManager::load(const std::string& path, std::vector<std::string>& expanded) {
    if (contains(expanded, path)) return;
    const std::string text = Files::get().readText(path);
    // Neither a missing list nor a malformed one gets into files_, so a later call tries it again.
    // Only the malformed one is logged.
    if (text.empty()) return;
    rapidjson::Document document;
    const bool sound = BGDManagerHelper::parseText(text, document);
    const auto *about = sound ? BGDManagerHelper::find(document, "meta") : nullptr, *keys = sound ? BGDManagerHelper::find(document, "keys") : nullptr;
    if (!about || !about->IsObject() || !keys || !keys->IsObject()) {
        engine::logError("[BResourceManager::loadResFile] \"%s\" is no resource list", path.c_str());
        return;
    }
    ++version_;
    // A list that is read again starts with an empty record, so its IDs aren't noted twice.
    sResourceFileMeta& file = files_[path] = {path, {}, {}};

    int damaged = 0;
    for (const auto& key : keys->GetObject()) {
        const std::string id = BJsonHelper::getText(key.name);
        const auto *place = BGDManagerHelper::find(key.value, "path"), *type = BGDManagerHelper::find(key.value, "type"), *params = BGDManagerHelper::find(key.value, "params");
        if (!place || !place->IsString()) {
            ++damaged;
            continue;
        }
        if (editing_) file.resources.push_back(id);
        // An ID that is already known is overwritten in place. The path is replaced, but type and
        // parameters stay if this list doesn't give them: "hero" with type TEX remains a TEX after
        // a later entry that has just a path.
        sResourceInfo& info = resources_[id];
        info.path = BJsonHelper::getText(*place);
        if (type && type->IsString()) info.type = getResourceTypeFromString(BJsonHelper::getText(*type));
        if (params) BJsonHelper::parseBValueFromJsonValue(*params, info.params);
    }
    if (damaged > 0) engine::logError("[BResourceManager::loadResFile] %d resources without a path in \"%s\"", damaged, path.c_str());

    std::vector<std::string> includes;
    const auto* listed = BGDManagerHelper::find(*about, "includes");
    if (!listed || !listed->IsArray()) return;
    for (const auto& include : listed->GetArray())
        if (include.IsString()) includes.push_back(BJsonHelper::getText(include));
    if (editing_) file.includes = includes;
    // Noted before its includes are read, which ends circles: if A includes B and B includes A,
    // the second call for A returns at once.
    expanded.push_back(path);
    // Includes come after the list's own keys, so for an ID that is in both, the included list
    // wins.
    for (const std::string& include : includes) load(include, expanded);
}

// --- Changing them

bool BResourceManager::forget(const std::string& path) {
    const auto found = files_.find(path);
    if (found == files_.end()) return false;
    ++version_;
    // The record has IDs only if editing was on when they came in; otherwise the resources stay
    // and just the list is forgotten, so that loadResFile can read it again.
    for (const std::string& id : found->second.resources) resources_.erase(id);
    for (auto& [other, file] : files_) std::erase(file.includes, path);
    files_.erase(found); // last: the caller may have taken the path from it
    return true;
}

bool BResourceManager::clearResMetaByPath(const std::string& path) { return forget(path); }

void BResourceManager::addRes(const std::string& id, const sResourceInfo& info, const std::string& owner) {
    ++version_;
    resources_[id] = info;
    const auto file = files_.find(owner);
    // An owner that isn't loaded is no error: the resource is in the table but in no list, and so
    // isn't saved. The check keeps an ID from being listed twice.
    if (editing_ && file != files_.end() && !contains(file->second.resources, id)) file->second.resources.push_back(id);
}

void BResourceManager::delRes(const std::string& id, const std::string& owner) {
    if (!isResIDExists(id)) return;
    const std::string gone = id; // the caller may have taken it from the entry
    ++version_;
    resources_.erase(gone);
    if (!editing_) return;
    // An empty owner means every list. The entry leaves the table in either case, even if other
    // lists still name it.
    for (auto& [path, file] : files_)
        if (owner.empty() || owner == path) std::erase(file.resources, gone);
}

bool BResourceManager::addIncludes(const std::string& list, const std::string& include) {
    const auto file = files_.find(list);
    if (file == files_.end() || contains(file->second.includes, include)) return false;
    // Just notes the include for saving; the included list isn't loaded.
    file->second.includes.push_back(include);
    return true;
}

void BResourceManager::setSaveFolderPath(const std::string& folder) {
    saveFolder_ = folder;
    // "out" becomes "out/". An empty folder stays empty, which makes getSaveFolderPath fall back
    // on the writable folder.
    if (!saveFolder_.empty() && !saveFolder_.ends_with('/')) saveFolder_ += '/';
}

const std::string& BResourceManager::getSaveFolderPath() {
    if (saveFolder_.empty()) setSaveFolderPath(Files::get().writableFolder());
    return saveFolder_;
}

void BResourceManager::createResFile(const std::string& path, bool keep) {
    if (!editing_ || files_.contains(path)) return;
    // saveResFile looks the list up in files_, so it has to be entered before it is written, even
    // if it isn't kept.
    files_[path].path = path;
    saveResFile(path);
    if (!keep) files_.erase(path);
}

bool BResourceManager::saveResFile(const std::string& path) {
    // Without editing, the records lack their IDs, and writing one would empty the list.
    const sResourceFileMeta* file = editing_ ? getResFileMeta(path) : nullptr;
    if (!file) return false;
    rapidjson::Document document;
    document.SetObject();
    auto& allocator = document.GetAllocator();
    rapidjson::Value about(rapidjson::kObjectType), keys(rapidjson::kObjectType), includes(rapidjson::kArrayType);
    for (const std::string& include : file->includes) includes.PushBack(BJsonHelper::makeText(include, allocator), allocator);
    if (!includes.Empty()) about.AddMember("includes", includes, allocator);
    for (const std::string& id : file->resources) {
        const sResourceInfo* info = getResInfo(id);
        // delRes with one owner leaves the ID in the records of other lists; such leftovers are
        // skipped here.
        if (!info) continue;
        rapidjson::Value key(rapidjson::kObjectType), params;
        key.AddMember("path", BJsonHelper::makeText(info->path, allocator), allocator);
        key.AddMember("type", BJsonHelper::makeText(getStringFromResourceType(info->type), allocator), allocator);
        if (BJsonHelper::saveBValueToJsonValue(params, info->params, allocator)) key.AddMember("params", params, allocator);
        keys.AddMember(BJsonHelper::makeText(id, allocator), key, allocator);
    }
    // Added even when empty, because load refuses a list without a "meta" object.
    document.AddMember("meta", about, allocator);
    document.AddMember("keys", keys, allocator);

    const std::string target = getSaveFolderPath() + path;
    // With "out/" and "lists/ui.json", the folder "out/lists" is made first.
    Files::get().createFolder(target.substr(0, target.rfind('/')));
    return Files::get().write(BGDManagerHelper::fileTextOf(document), target);
}

void BResourceManager::saveAllResFiles() {
    // A list that can't be written doesn't stop the others, and the caller isn't told.
    for (const auto& [path, file] : files_) saveResFile(path);
}

bool BResourceManager::removeResFile(const std::string& path, bool deleteFile, bool recursive, bool deleteIncludedFiles) {
    const sResourceFileMeta* file = editing_ ? getResFileMeta(path) : nullptr;
    if (!file) return false;
    // Both are copied because forget destroys the record, and path itself may come from it.
    const std::string removed = path;
    const std::vector<std::string> includes = file->includes;
    // Forgotten first, so that lists that include each other come to an end.
    forget(removed);
    // For included lists deleteIncludedFiles takes the place of deleteFile, all the way down. With
    // deleteFile true and deleteIncludedFiles false, the first list's file is deleted and the
    // included ones are only forgotten.
    if (recursive)
        for (const std::string& include : includes) removeResFile(include, deleteIncludedFiles, true, deleteIncludedFiles);
    // Files in archives and in the app package stay.
    const std::string place = deleteFile ? Files::get().fullPath(removed) : std::string();
    // Without deleteFile the place is empty and fails this test.
    if (place.starts_with('/')) Files::get().remove(place);
    return true;
}

void BResourceManager::changeResOwner(const std::string& id, const std::string& newOwner, const std::string& oldOwner) {
    const sResourceInfo* info = editing_ ? getResInfo(id) : nullptr;
    if (!info) return;
    // Copies, since delRes erases the entry that info points to and that id may come from.
    const std::string moved = id;
    const sResourceInfo copy = *info;
    // Removed and added again rather than relabelled, so version_ rises by two. An empty oldOwner
    // takes the ID out of all lists before the new one gets it.
    delRes(moved, oldOwner);
    addRes(moved, copy, newOwner);
}
