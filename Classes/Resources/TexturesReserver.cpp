#include "Classes/Resources/TexturesReserver.h"

#include "Classes/Resources/TexturesReserverProvider.h"
#include "corvel/files/BTCacheWrapper.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <climits>

using engine::Stage;

namespace {

constexpr std::string_view releaseCheck = "TexturesReserver";
constexpr float secondsBetweenReleases = 10;

// Others may be waiting for the same file, under its plain name.
std::string loadKeyOf(const std::string& file) { return "reserved:" + file; }

} // namespace

TexturesReserver::TexturesReserver() = default;

TexturesReserver::~TexturesReserver() {
    providers_.each([](TexturesReserverProvider& provider) { provider.notifyReserverDestructed(); });
    if (!Stage::exists()) return;
    Stage::get().scheduler().unscheduleAll(this);
    for (const auto& [file, info] : files_)
        if (info.state == FileState::Loading) Stage::get().textures().unbindImageAsync(loadKeyOf(file));
}

void TexturesReserver::addProvide(TexturesReserverProvider* provider) {
    providers_.add(provider);
    // Not before, as the reserver itself may be made on the loading thread.
    engine::Scheduler& scheduler = Stage::get().scheduler();
    if (!scheduler.isScheduled(this, releaseCheck)) scheduler.schedule(this, releaseCheck, [this](float seconds) { checkUnusedTextures(seconds); });
}

// --- Groups

sTexturesGroupRequest TexturesReserver::addTexturesGroupForLoad(const std::vector<std::string>& files) {
    if (files.empty()) return {};
    const int id = nextGroupID_;
    nextGroupID_ = id == INT_MAX - 1 ? 0 : id + 1;
    removeTexturesGroup(id);

    sGroupTextureInfo& group = groups_[id];
    group.files = files;
    for (const std::string& file : files) {
        files_[file].groups.push_back(id);
        loadTexture(file);
    }
    group.state = isComplete(group) ? GroupState::Loaded : GroupState::Loading;
    return {id, group.state == GroupState::Loaded};
}

void TexturesReserver::removeTexturesGroup(int id) {
    const auto removed = groups_.extract(id);
    if (!removed) return;
    for (const std::string& file : removed.mapped().files) {
        std::vector<int>& groups = files_.at(file).groups;
        std::erase(groups, id);
        releaseRequested_ |= groups.empty();
        cancelUnwantedLoad(file);
    }
}

void TexturesReserver::stopTexturesGroupLoad(int id) {
    const auto group = groups_.find(id);
    if (group == groups_.end() || group->second.state != GroupState::Loading) return;
    group->second.state = GroupState::Stopped;
    for (const std::string& file : group->second.files) cancelUnwantedLoad(file);
}

void TexturesReserver::continueTexturesGroupLoad(int id) {
    const auto group = groups_.find(id);
    if (group == groups_.end() || group->second.state != GroupState::Stopped) return;
    group->second.state = GroupState::Loading;
    for (const std::string& file : group->second.files) loadTexture(file);
}

bool TexturesReserver::isTexturesGroupLoaded(int id) const {
    const auto group = groups_.find(id);
    return group == groups_.end() || group->second.state == GroupState::Loaded;
}

bool TexturesReserver::isComplete(const sGroupTextureInfo& group) const {
    return std::ranges::all_of(group.files, [this](const std::string& file) {
        const FileState state = files_.at(file).state;
        return state == FileState::Loaded || state == FileState::Failed;
    });
}

void TexturesReserver::removeAllGroups() {
    while (!groups_.empty()) removeTexturesGroup(groups_.begin()->first);
    files_.clear();
    removeUnusedTextures();
}

// --- Files

void TexturesReserver::loadTexture(const std::string& file) {
    sLoadedTextureInfo& info = files_.at(file);
    if (info.state != FileState::Idle) return;
    info.state = FileState::Loading;
    Stage::get().textures().addImageAsync(file, [this, file](engine::Texture* texture) { asyncTextureLoaded(file, texture); }, loadKeyOf(file));
}

void TexturesReserver::cancelUnwantedLoad(const std::string& file) {
    sLoadedTextureInfo& info = files_.at(file);
    const auto isLoading = [this](int id) { return groups_.at(id).state == GroupState::Loading; };
    if (info.state != FileState::Loading || std::ranges::any_of(info.groups, isLoading)) return;
    info.state = FileState::Idle;
    if (Stage::exists()) Stage::get().textures().unbindImageAsync(loadKeyOf(file));
}

void TexturesReserver::asyncTextureLoaded(const std::string& file, engine::Texture* texture) {
    sLoadedTextureInfo* info = findById(files_, file);
    if (!info || info->state != FileState::Loading) return;
    info->state = texture ? FileState::Loaded : FileState::Failed;
    info->texture = texture;

    // Whoever is told may add and remove groups.
    const std::vector<int> ids = info->groups;
    if (!texture) providers_.each([&](TexturesReserverProvider& provider) { provider.notifyAsyncTextureLoadFail(file, ids); });
    std::vector<int> completed;
    for (const int id : ids) {
        if (isTexturesGroupLoaded(id) || !isComplete(groups_.at(id))) continue;
        groups_.at(id).state = GroupState::Loaded;
        completed.push_back(id);
    }
    for (const int id : completed) providers_.each([id](TexturesReserverProvider& provider) { provider.notifyGroupLoaded(id); });
}

void TexturesReserver::checkUnusedTextures(float seconds) {
    untilRelease_ -= seconds;
    if (untilRelease_ > 0 && !releaseRequested_) return;
    untilRelease_ = secondsBetweenReleases;
    releaseRequested_ = false;
    std::erase_if(files_, [](const auto& file) { return file.second.groups.empty(); });
    removeUnusedTextures();
}

void TexturesReserver::removeUnusedTextures() {
    BTCacheWrapper::getInstance()->removeUnusedPacks();
    Stage::get().textures().removeUnusedTextures();
}
