#include "Classes/Cutscenes/CSResourcesPreloader.h"

#include "Classes/Resources/ResourcesAnalyzer.h"
#include "Classes/Resources/ResourcesManageToolset.h"

#include <algorithm>
#include <ranges>

CSResourcesPreloader::~CSResourcesPreloader() {
    preloaderListeners_.each([](auto& listener) { listener.onCSResourcesPreloaderDestructed(); });
}

bool CSResourcesPreloader::setupCSID(const std::string& cutsceneID) {
    if (cutsceneID == preloadedCSID_) return false;
    removeAllProviderGroups();
    preloadedPages_.clear();
    preloadedCSID_ = cutsceneID;

    const CSPagesRes* pages = cutsceneID.empty() ? nullptr : ResourcesManageToolset::getInstance().getResAnalyzer().getCSPagesRes(cutsceneID);
    if (!pages || pages->empty()) return false;
    for (const auto& [page, textures] : *pages) preloadedPages_[page].textures = textures;
    preloadCSResForPage("page_1");
    return true;
}

bool CSResourcesPreloader::isPageLoaded(const sPageResGroupState& page) const {
    return page.textures.empty() || (page.groupID >= 0 && isTexturesGroupLoaded(page.groupID));
}

bool CSResourcesPreloader::isCSResForPagePreloaded(const std::string& page) const {
    const sPageResGroupState* state = findById(preloadedPages_, page);
    return !state || isPageLoaded(*state);
}

bool CSResourcesPreloader::preloadCSResForPage(const std::string& page) {
    sPageResGroupState* state = findById(preloadedPages_, page);
    if (state && state->groupID < 0) state->groupID = addTexturesGroupForLoad(state->textures).id;
    return isCSResForPagePreloaded(page);
}

bool CSResourcesPreloader::isAllPagesResLoaded() const {
    return std::ranges::all_of(preloadedPages_ | std::views::values, [this](const auto& page) { return isTexturesGroupLoaded(page.groupID); });
}

void CSResourcesPreloader::onGroupLoaded(int id) {
    const auto loaded = std::ranges::find(preloadedPages_, id, [](const auto& page) { return page.second.groupID; });
    if (loaded != preloadedPages_.end())
        preloaderListeners_.each([page = loaded->first](auto& listener) { listener.onResForPagePreloaded(page); });
    preloadNextPage();
}

void CSResourcesPreloader::preloadNextPage() {
    for (const auto& [page, state] : preloadedPages_)
        if (!preloadCSResForPage(page)) return;
    preloaderListeners_.each([](auto& listener) { listener.onResForAllCSPagesPreloaded(); });
}
