/*
 * Turns pairs of shader names into programs. Source texts are held by name in two maps, filled
 * from the resource list, while finished programs live in the shared ProgramCache under a key made
 * from the names. getProgram() asks that cache first and reloads the sources only if the resource
 * version has changed; reloadProgram() rereads both sources and rebuilds.
 */
#include "corvel/view/BShaderManager.h"

#include "corvel/game/BGameManager.h"
#include "engine/files/Files.h"
#include "engine/render/Program.h"

using engine::Program;
using engine::ProgramCache;

namespace {

BResourceManager* resources() { return BGameManager::getInstance()->getResourceManager(); }

// Names "a" and "b" give "a:b", and variant "x" makes it "a:b:x". The variant separates cache
// entries but doesn't alter the source text.
std::string keyOf(const std::string& vertex, const std::string& fragment, const std::string& variant) {
    return vertex + ":" + fragment + (variant.empty() ? "" : ":" + variant);
}

const std::string& find(const BShaderManager::Sources& sources, const std::string& name) {
    const auto found = sources.find(name);
    return found == sources.end() ? BResourceManager::sEmptyString : found->second;
}

} // namespace

// --- Sources

std::string BShaderManager::fillStrCacheForResPath(const sResourceInfo& info) { return engine::Files::get().readText(info.path); }

bool BShaderManager::onResourceManagerEnumerate(const std::string& id, const sResourceInfo& info) {
    if (info.type == RT_SH_VERT) vertexSources_[id] = fillStrCacheForResPath(info);
    if (info.type == RT_SH_FRAG) fragmentSources_[id] = fillStrCacheForResPath(info);
    return true;
}

void BShaderManager::reloadManager() {
    vertexSources_.clear();
    fragmentSources_.clear();
    // Built-in texts go in before the enumeration, so a vertex resource with the same id replaces
    // them.
    fillDefaultValues();
    readVersion_ = resources() ? resources()->getVersion() : 0;
    if (resources()) resources()->enumerateResMap(this);
}

void BShaderManager::fillDefaultValues() {
    vertexSources_["PTC"] = ProgramCache::get().builtInVertexText(true);
    vertexSources_["PTC_nMVP"] = ProgramCache::get().builtInVertexText(false);
}

void BShaderManager::update(std::string& source, const std::string& name) {
    const sResourceInfo* info = resources() ? resources()->getResInfo(name) : nullptr;
    // A name without a resource keeps its text, which lets the built-in sources survive an update.
    if (info) source = fillStrCacheForResPath(*info);
}

void BShaderManager::updateStrCaches() {
    for (Sources* sources : {&vertexSources_, &fragmentSources_})
        for (auto& [name, source] : *sources) update(source, name);
}

// --- Programs

Program* BShaderManager::getProgram(const std::string& vertex, const std::string& fragment, const std::string& variant) {
    const std::string key = keyOf(vertex, fragment, variant);
    // A cached program is returned without looking at the resource version; changed sources reach
    // it through reloadProgram().
    if (Program* known = ProgramCache::get().find(key)) return known;
    if (readVersion_ != (resources() ? resources()->getVersion() : 0)) reloadManager();
    const std::string &vertexSource = find(vertexSources_, vertex), &fragmentSource = find(fragmentSources_, fragment);
    if (vertexSource.empty() || fragmentSource.empty()) return nullptr;
    return ProgramCache::get().add(key, Program::create(vertexSource, fragmentSource));
}

Program* BShaderManager::reloadProgram(const std::string& vertex, const std::string& fragment, const std::string& variant) {
    if (vertex.empty() || fragment.empty()) return nullptr;
    // An unknown name gets an empty entry here, which update() may fill; if it stays empty, the
    // check below returns null.
    std::string &vertexSource = vertexSources_[vertex], &fragmentSource = fragmentSources_[fragment];
    update(vertexSource, vertex);
    update(fragmentSource, fragment);
    if (vertexSource.empty() || fragmentSource.empty()) return nullptr;
    const std::string key = keyOf(vertex, fragment, variant);
    Program* known = ProgramCache::get().find(key);
    if (!known) return ProgramCache::get().add(key, Program::create(vertexSource, fragmentSource));
    // Rebuilding in place keeps the pointer the same for whoever already holds this program.
    known->rebuild(vertexSource, fragmentSource);
    return known;
}
