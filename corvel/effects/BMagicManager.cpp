#include "corvel/effects/BMagicManager.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/host/MessageBox.h"
#include "engine/scene/Stage.h"

#include <algorithm>

using namespace engine;

namespace {
constexpr int atlasSize = 1024, atlasStep = 1;
constexpr float atlasScaleStep = 0.1f;
} // namespace

BMagicManager::BMagicManager() {
    Magic_SetAxis(4);
    Magic_SetStartingScaleForAtlas(1);
}

BMagicManager::~BMagicManager() {
    emitters_.clear();
    for (const MP_PTC& file : files_) close(file);
    for (const auto& [id, stream] : startingParticles_) Magic_StreamClose(stream);
    // The kit outlives this manager and must know that the atlases are gone.
    if (Stage::exists()) device_.refreshAtlases();
}

// --- Files

int BMagicManager::loadEmittersFromFile(const std::string& path) {
    std::string bytes = Files::get().readBytes(path);
    if (!bytes.empty()) return load(std::move(bytes), path);
    logError("[BMagicManager::loadEmittersFromFile] \"%s\" is missing", path.c_str());
    return 0;
}

int BMagicManager::load(std::string bytes, const std::string& path) {
    if (bytes.empty()) return 0;
    MP_PTC& opened = files_.emplace_back(0, 0, std::move(bytes));
    opened.stream = Magic_StreamOpenMemory(opened.bytes.data(), opened.bytes.size(), Magic_StreamRead);
    opened.file = Magic_OpenStream(opened.stream, path);
    if (opened.file > 0) {
        loadFolder(opened.file, "", path);
        return opened.file;
    }
    close(opened);
    files_.pop_back();
    return 0;
}

void BMagicManager::close(const MP_PTC& file) {
    Magic_CloseFile(file.file);
    Magic_StreamClose(file.stream);
}

void BMagicManager::loadFolder(int file, const std::string& folder, const std::string& path) {
    Magic_SetCurrentFolder(file, folder);
    MagicEntry entry;
    for (int found = Magic_FindFirst(file, entry, Magic_Folder | Magic_Emitter); found == Magic_Done; found = Magic_FindNext(file, entry)) {
        if (entry.kind == Magic_Folder) loadFolder(file, entry.name, path);
        else loadEmitter(file, entry.name, path);
    }
    Magic_SetCurrentFolder(file, "..");
}

void BMagicManager::loadEmitter(int file, const std::string& name, const std::string& path) {
    const int handle = Magic_LoadEmitter(file, name);
    if (!handle) return;
    Magic_SetInterpolationMode(handle, true);
    emitters_.push_back(std::make_unique<BMagicEmitter>(*this, handle, path));
    emitters_.back()->calculateBoundingSize();
    uses_[path][name] = 1;
    if (Magic_GetStaticAtlasCount(file) == 0) withoutAtlas_.push_back(handle);
}

void BMagicManager::loadAllEmitters(const std::vector<std::string>& paths) {
    for (const std::string& path : paths) loadEmittersFromFile(path);
    refreshAtlas();
}

bool BMagicManager::closeFile(int file) {
    refreshAtlas();
    const auto found = std::ranges::find(files_, file, &MP_PTC::file);
    if (found == files_.end()) return false;
    close(*found);
    files_.erase(found);
    return true;
}

void BMagicManager::closeFiles() {
    refreshAtlas();
    for (const MP_PTC& file : files_) close(file);
    files_.clear();
}

void BMagicManager::refreshAtlas() {
    const std::vector<int> emitters = std::exchange(withoutAtlas_, {});
    if (!emitters.empty()) {
        const int count = static_cast<int>(emitters.size());
        Magic_CreateAtlasesForEmitters(atlasSize, atlasSize, count, emitters.data(), atlasStep, atlasScaleStep);
    }
    device_.refreshAtlases();
}

void BMagicManager::restoreAtlas() {
    if (emitters_.empty()) return;
    withoutAtlas_.clear();
    Magic_CreateAtlases(atlasSize, atlasSize, atlasStep, atlasScaleStep);
    device_.refreshAtlases();
}

// --- Emitters

BMagicEmitter* BMagicManager::getEmitter(int handle) const {
    const auto found = std::ranges::find(emitters_, handle, &BMagicEmitter::getHandle);
    return found == emitters_.end() ? nullptr : found->get();
}

int BMagicManager::getFirstEmitter() const { return emitters_.empty() ? 0 : emitters_.front()->getHandle(); }

int BMagicManager::getNextEmitter(int handle) const {
    const auto found = std::ranges::find(emitters_, handle, &BMagicEmitter::getHandle);
    return found == emitters_.end() || found + 1 == emitters_.end() ? 0 : found[1]->getHandle();
}

BMagicEmitter* BMagicManager::getEmitterByName(const std::string& name, const std::string& path) const {
    for (const auto& emitter : emitters_)
        if (emitter->getEmitterName() == name && (path.empty() || emitter->getPtcPath() == path)) return emitter.get();
    return nullptr;
}

BMagicEmitter* BMagicManager::getFirstPtcEmitter(const std::string& path) const {
    const auto names = uses_.find(path);
    return names == uses_.end() || names->second.empty() ? nullptr : getEmitterByName(names->second.begin()->first, path);
}

std::vector<std::string> BMagicManager::getEmittersNamesForPtcFile(const std::string& path) const {
    std::vector<std::string> names;
    if (const auto found = uses_.find(path); found != uses_.end())
        for (const auto& [name, count] : found->second) names.push_back(name);
    return names;
}

int BMagicManager::getUseCount(const std::string& path, const std::string& name) const {
    const auto names = uses_.find(path);
    if (names == uses_.end()) return 0;
    const auto found = names->second.find(name);
    return found == names->second.end() ? 0 : found->second;
}

int BMagicManager::duplicateEmitter(int handle) {
    const BMagicEmitter* source = getEmitter(handle);
    const int duplicate = source ? Magic_DuplicateEmitter(handle) : 0;
    if (!duplicate) return 0;
    ++uses_[source->getPtcPath()][source->getEmitterName()];
    emitters_.push_back(std::make_unique<BMagicEmitter>(*this, duplicate, source->getPtcPath(), source->getBoundingSize()));
    return duplicate;
}

bool BMagicManager::deleteEmitter(int handle, bool skipCheck) {
    const auto found = std::ranges::find(emitters_, handle, &BMagicEmitter::getHandle);
    if (found == emitters_.end()) return false;
    const std::string path = (*found)->getPtcPath(), name = (*found)->getEmitterName();
    emitters_.erase(found);
    if (--uses_[path][name] < 1 && !skipCheck)
        showMessageBox("Emitters REF < 1 \nPTC_FILE: \"" + path + "\"\nEMITTER_NAME: \"" + name + "\" \n", "DeleteEmitter");
    return true;
}

void BMagicManager::removeUnusedEmitters() {
    const size_t removed = std::erase_if(uses_, [&](const auto& file) {
        const auto& [path, names] = file;
        if (std::ranges::any_of(names, [](const auto& name) { return name.second > 1; })) return false;
        std::erase_if(emitters_, [&](const auto& emitter) { return emitter->getPtcPath() == path; });
        return true;
    });
    if (removed > 0) refreshAtlas();
}

void BMagicManager::loadStartingParticles(int handle) {
    int& stream = startingParticles_[Magic_GetEmitterID(handle)];
    if (!stream) stream = Magic_StreamOpenMemory(nullptr, 0, Magic_StreamWrite);
    Magic_StreamRewind(stream);
    Magic_EmitterToInterval1_Stream(handle, stream, 1);
}

// --- All at once

void BMagicManager::update(double milliseconds) {
    for (const auto& emitter : emitters_) emitter->update(milliseconds);
    constexpr void (BMagicManager::*handlers[])(const MagicEvent&) = {
        &BMagicManager::EventCreation, &BMagicManager::EventDestruction, &BMagicManager::EventExistence,
        &BMagicManager::EventCollision, &BMagicManager::EventMagnetism};
    for (MagicEvent event; Magic_GetNextEvent(event) == Magic_Done;)
        if (event.type >= 0 && event.type < static_cast<int>(std::size(handlers))) (this->*handlers[event.type])(event);
}

int BMagicManager::updateByTimer() {
    using Milliseconds = std::chrono::duration<double, std::milli>;
    const auto now = std::chrono::steady_clock::now();
    update(getStep(Milliseconds(now - std::exchange(lastUpdate_, now)).count()));

    ++callsSinceRate_;
    const double window = Milliseconds(now - rateStart_).count();
    if (window > 1000) {
        rate_ = static_cast<int>(callsSinceRate_ * 1000 / window);
        rateStart_ = now;
        callsSinceRate_ = 0;
    }
    return rate_;
}

int BMagicManager::render(float globalZ, Renderer& renderer) {
    refreshAtlas();
    int particles = 0;
    for (const auto& emitter : emitters_) particles += emitter->render(globalZ, renderer);
    return particles;
}

void BMagicManager::stop() {
    for (const auto& emitter : emitters_) emitter->setState(MES_STOPPED);
}
