/*
 * Owns the emitters, open files, atlases and copies, and keeps them in step with the kit. Loading
 * walks a file's folders and makes an emitter for each effect; those whose file has no atlas wait
 * in a list until refreshAtlas has one built. The kit answers with a queue of atlas changes, which
 * changeAtlases carries out before the device learns new materials. In each frame update steps the
 * emitters and hands out events, and render brings atlases and device up to date before it draws.
 * A count of uses by path and name tells which files still have duplicates.
 */
#include "corvel/particles/BMagicManager.h"

#include "engine/core/Log.h"
#include "engine/host/MessageBox.h"
#include "engine/scene/Stage.h"

using namespace engine;

// Begins with the default platform and settings; another call of initialization replaces both.
BMagicManager::BMagicManager() : device_(*this) { initialization(std::make_unique<BMagicPlatform>(), {}); }

BMagicManager::~BMagicManager() { destroy(); }

void BMagicManager::initialization(std::unique_ptr<BMagicPlatform> platform, const sMagicSettings& settings) {
    platform_ = std::move(platform);
    settings_ = settings;
    Magic_SetRenderStateFilter(settings.renderStates, settings.optimisation);
    Magic_SetAxis(settings.axis);
    Magic_SetStartingScaleForAtlas(settings.startingScale);
}

void BMagicManager::destroy() {
    // Emitters go before the copies, since their destructors still give back references to them.
    emitters_.clear();
    uses_.clear();
    withoutAtlas_.clear();
    files_.clear();
    copies_.clear();
    // The kit outlives this manager and must know that the atlases are gone.
    if (Stage::exists()) changeAtlases();
    // Drops the atlases that the kit's changes have left.
    atlases_.clear();
}

// --- Files

int BMagicManager::loadEmittersFromFile(const std::string& path) {
    const int file = openPTC(path);
    // Only 0 is logged as missing. A negative answer loads nothing either, and the caller gets 0
    // for both.
    if (file == 0) logError("[BMagicManager::loadEmittersFromFile] \"%s\" is missing", path.c_str());
    if (file <= 0) return 0;
    loadFolder(file, "", path);
    return file;
}

int BMagicManager::loadEmittersFromFileInMemory(MP_FILE_DATA bytes) {
    auto opened = std::make_unique<MP_PTC>(std::move(bytes), "");
    // Read before the move below, after which opened is empty. A number that isn't above 0 is
    // handed on to the caller as it is, unlike when loading by path.
    const int file = opened->getFile();
    if (file <= 0) return file;
    addPTC(std::move(opened));
    // Effects from memory have an empty path, so those of several such files share one entry in
    // uses_.
    loadFolder(file, "", "");
    return file;
}

// Enters one folder, goes through its entries and calls itself for each folder among them. Each
// call leaves by "..", so that the one above it goes on in its own folder.
void BMagicManager::loadFolder(int file, const std::string& folder, const std::string& path) {
    Magic_SetCurrentFolder(file, folder);
    MagicEntry entry;
    for (int found = Magic_FindFirst(file, entry, Magic_Folder | Magic_Emitter); found == Magic_Done; found = Magic_FindNext(file, entry)) {
        if (entry.kind == Magic_Folder) loadFolder(file, entry.name, path);
        else loadEmitter(file, entry.name, path);
    }
    Magic_SetCurrentFolder(file, "..");
}

BMagicEmitter* BMagicManager::loadEmitter(int file, const std::string& name, const std::string& path) {
    const int handle = Magic_LoadEmitter(file, name);
    if (!handle) return nullptr;
    // The list holds pointers, so this reference stays good when the list grows.
    BMagicEmitter& emitter = *emitters_.emplace_back(std::make_unique<BMagicEmitter>(*this, handle));
    emitter.setPtcPath(path);
    // 0 leaves the effect as it was made, 1 turns interpolation on and other values turn it off.
    if (settings_.interpolation != 0) Magic_SetInterpolationMode(handle, settings_.interpolation == 1);
    // 1 lets living particles follow, 0 lets them stay; any other value keeps the modes of the
    // effect.
    if (const int mode = settings_.positionMode; mode == 0 || mode == 1) {
        emitter.setEmitterPositioningMode(mode == 1);
        emitter.setEmitterDirectionMode(mode == 1);
    }
    // One use is the loaded emitter itself; duplicateEmitter counts on from there.
    uses_[path][name] = 1;
    emitter.calculateBoundingSize();
    // A file that brings its own atlases needs none built. The others wait for refreshAtlas.
    if (Magic_GetStaticAtlasCount(file) == 0) withoutAtlas_.push_back(handle);
    return &emitter;
}

void BMagicManager::loadAllEmitters() {
    for (std::string path = getFirstFile(); !path.empty(); path = getNextFile()) loadEmittersFromFile(getPathToPTC() + path);
    // Called once after the last file, so that the effects still waiting are given to the kit
    // together.
    refreshAtlas();
}

bool BMagicManager::closeFile(int file) {
    // Effects that still wait get their atlas while the file is open.
    refreshAtlas();
    return std::erase_if(files_, [file](const auto& open) { return open->getFile() == file; }) > 0;
}

void BMagicManager::closeFiles() {
    refreshAtlas();
    files_.clear();
}

// --- What effects come to sight with

MP_Copy* BMagicManager::addCopy(int emitter) {
    MP_Copy* copy = copies_.emplace_back(std::make_unique<MP_Copy>(*this, emitter)).get();
    copy->IncReference(emitter);
    return copy;
}

MP_Copy* BMagicManager::findCopy(int emitterID) const {
    // With copy mode off nothing is shared, and restart makes a copy for each emitter that has
    // none.
    if (!isCopyMode()) return nullptr;
    const auto found = std::ranges::find(copies_, emitterID, &MP_Copy::getEmitterID);
    return found == copies_.end() ? nullptr : found->get();
}

void BMagicManager::deleteCopy(MP_Copy* copy) {
    std::erase_if(copies_, [copy](const auto& each) { return each.get() == copy; });
}

// --- Atlases

void BMagicManager::refreshAtlas() {
    // Taking the list over empties it, so no effect is handed to the kit twice.
    const std::vector<int> emitters = std::exchange(withoutAtlas_, {});
    if (!emitters.empty())
        Magic_CreateAtlasesForEmitters(settings_.atlasWidth, settings_.atlasHeight, static_cast<int>(emitters.size()), emitters.data(),
                                       settings_.atlasStep, settings_.scaleStep);
    // Needed even if no effect was waiting: the kit may have changes from elsewhere, as after
    // restoreAtlas, which empties the list itself.
    changeAtlases();
    device_.RefreshMaterials();
}

// Does what the kit wants done to them.
void BMagicManager::changeAtlases() {
    // Changes have to be carried out in the order they come, because change.atlas is a position in
    // atlases_: with three atlases, deleting 1 makes the former 2 the new 1.
    for (MagicAtlasChange change; Magic_GetNextAtlasChange(change) == Magic_Done;) {
        if (change.kind == Magic_AtlasCreate) {
            atlases_.push_back(std::make_unique<BMagicAtlas>(*this, change));
            continue;
        }
        BMagicAtlas* atlas = getAtlas(change.atlas);
        if (!atlas) continue;
        // The atlas pointer is dead after this. A change has one kind, so the lines below don't
        // touch it.
        if (change.kind == Magic_AtlasDelete) atlases_.erase(atlases_.begin() + change.atlas);
        if (change.kind == Magic_AtlasLoad) atlas->LoadTexture(change);
        if (change.kind == Magic_AtlasClean) atlas->CleanRectangle(change);
    }
}

// The kit keeps the pictures, so that no file has to be opened again.
void BMagicManager::restoreAtlas() {
    if (emitters_.empty()) return;
    // Magic_CreateAtlases takes no list of emitters, so those waiting needn't be asked for again.
    // refreshAtlas then only carries out the changes and learns the materials.
    withoutAtlas_.clear();
    Magic_CreateAtlases(settings_.atlasWidth, settings_.atlasHeight, settings_.atlasStep, settings_.scaleStep);
    refreshAtlas();
}

// --- Emitters

BMagicEmitter* BMagicManager::getEmitter(int handle) const {
    const auto found = find(handle);
    return found == emitters_.end() ? nullptr : found->get();
}

int BMagicManager::getFirstEmitter() const { return emitters_.empty() ? 0 : emitters_.front()->getHandle(); }

int BMagicManager::getNextEmitter(int handle) const {
    const auto found = find(handle);
    // 0 ends the walk, after the last emitter as well as for an unknown handle. Whoever deletes
    // emitters on the way has to ask for the next one before deleting.
    return found == emitters_.end() || found + 1 == emitters_.end() ? 0 : found[1]->getHandle();
}

BMagicEmitter* BMagicManager::getEmitterByName(const std::string& name, const std::string& path) const {
    // The first match in the list wins. Duplicates are added at the end, so a model that is still
    // there is found before them.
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
    BMagicEmitter* source = getEmitter(handle);
    if (!source) return 0;
    // What it comes to sight with is worked out now, for both.
    if (Magic_IsInterval1(handle) && source->getState() == MES_STOPPED) source->restart();
    // Counted under the model's path and name, where deleteEmitter looks again.
    ++uses_[source->getPtcPath()][source->getEmitterName()];
    // The source is a heap object of its own, so it stays where it is while the list grows.
    return emitters_.emplace_back(std::make_unique<BMagicEmitter>(*source))->getHandle();
}

bool BMagicManager::deleteEmitter(int handle, bool skipCheck) {
    const auto found = find(handle);
    if (found == emitters_.end()) return false;
    // Copied, because erasing destroys the emitter that holds them.
    const std::string path = (*found)->getPtcPath(), name = (*found)->getEmitterName();
    emitters_.erase(found);
    // The count goes down whether or not the check is skipped. From 2 to 1 nothing is said; from 1
    // to 0 the message appears.
    if (--uses_[path][name] < 1 && !skipCheck)
        showMessageBox("Emitters REF < 1 \nPTC_FILE: \"" + path + "\"\nEMITTER_NAME: \"" + name + "\" \n", "DeleteEmitter");
    return true;
}

void BMagicManager::removeUnusedEmitters() {
    const size_t removed = std::erase_if(uses_, [&](const auto& file) {
        const auto& [path, names] = file;
        // A file stays or goes as a whole: with counts of 1, 1 and 3 all its emitters stay, with
        // 1, 1 and 1 all of them go.
        if (std::ranges::any_of(names, [](const auto& name) { return name.second > 1; })) return false;
        std::erase_if(emitters_, [&](const auto& emitter) { return emitter->getPtcPath() == path; });
        return true;
    });
    // Carries out the atlas changes that the removal may have brought about.
    if (removed > 0) refreshAtlas();
}

// --- All at once

void BMagicManager::update(double milliseconds) {
    for (const auto& emitter : emitters_) emitter->update(milliseconds);
    // The event's type is the place in this table, so the order of the handlers matters. Types
    // outside it are fetched and dropped. Events wait until all emitters have been stepped.
    constexpr void (BMagicManager::*handlers[])(const MagicEvent&) = {
        &BMagicManager::EventCreation, &BMagicManager::EventDestruction, &BMagicManager::EventExistence,
        &BMagicManager::EventCollision, &BMagicManager::EventMagnetism};
    for (MagicEvent event; Magic_GetNextEvent(event) == Magic_Done;)
        if (event.type >= 0 && event.type < static_cast<int>(std::size(handlers))) (this->*handlers[event.type])(event);
}

int BMagicManager::updateByTimer() {
    const double now = getTick();
    // The exchange gives the time of the last call and stores this one, so each stretch of time is
    // counted once.
    update(getStep(now - std::exchange(lastUpdate_, now)));

    ++callsSinceRate_;
    const double window = now - rateStart_;
    if (window > 1000) {
        // Calls per second over the window: 75 calls in 1250 ms give 75 * 1000 / 1250 = 60. Until
        // a window is over, the last rate is answered.
        rate_ = static_cast<int>(callsSinceRate_ * 1000 / window);
        rateStart_ = now;
        callsSinceRate_ = 0;
    }
    return rate_;
}

int BMagicManager::render() {
    // New effects need their atlases and materials before they are drawn, and BeginScene then
    // checks whether GL still has the textures.
    refreshAtlas();
    device_.BeginScene();
    int particles = 0;
    for (const auto& emitter : emitters_) particles += emitter->render();
    return particles;
}

void BMagicManager::stop() {
    // Goes through setState, so an interrupted effect keeps its particles while the others are
    // stopped in the kit.
    for (const auto& emitter : emitters_) emitter->setState(MES_STOPPED);
}
