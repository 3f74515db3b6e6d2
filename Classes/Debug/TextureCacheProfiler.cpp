/*
 * A debug overlay that lists the cached textures and the loaded packs with their reference counts
 * and highlights those with few. init builds a strip of buttons and a base panel with two lists,
 * then hides the panel while the strip remains. Clicks arrive in onButtonClick, which shows, hides
 * or refreshes. The lists are filled afresh from the two caches at each refresh, and only while
 * the panel is shown.
 */
#include "Classes/Debug/TextureCacheProfiler.h"

#include "Classes/Resources/TexturesReserver.h"
#include "corvel/files/BTCacheWrapper.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/toolkit/HTEdPanel.h"
#include "corvel/toolkit/HTEditHelper.h"
#include "engine/files/Files.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <climits>

using engine::Size;

namespace {

constexpr engine::Color4F transparent{0, 0, 0, 0};

// The text between the first two quotes of a line that begins with one.
std::optional<std::string> keyOf(const std::string& line) {
    const size_t end = line.starts_with('"') ? line.find('"', 1) : std::string::npos;
    // For a line "a.png" 12 the second quote is at 6, and substr(1, 5) gives a.png without its
    // quotes.
    return end == std::string::npos ? std::nullopt : std::optional(line.substr(1, end - 1));
}

void addLine(HTEdSelectorView& list, const std::string& line, bool unused) {
    HTEdSelectorView::Element* element = list.addElement(line, false);
    if (unused) list.selectElement(element);
}

} // namespace

bool TextureCacheProfiler::init() {
    if (!Node::init()) return false;
    const Size screen = HTEditHelper::designSize();
    setName("profiler");
    setContentSize(screen);
    // The divisor grows with the screen, which keeps the size much the same: 600 / 30 = 20, 1200 /
    // 50 = 24, 2000 / 100 = 20.
    buttonFontSize_ = screen.height / (screen.height <= 641 ? 30 : screen.height <= 1200 ? 50 : 100);

    const auto base = HTEdPanel::create("BASE", this, screen);
    base->setGridSize(51, 35);
    base->redrawBase(false, {0.5f, 0.5f, 0.5f}, transparent, false);
    addChild(base);
    basePanel_ = base.get();
    setupButtonsPanel();
    setupBasePanel();
    // Comes last, because setShown looks up buttons that setupButtonsPanel has made.
    hideProfiler();
    return true;
}

void TextureCacheProfiler::setupButtonsPanel() {
    buttonsPanel_ = basePanel_->createPanel("BUTTONS", {getContentSize().width * 0.98f, getContentSize().height * 0.03f});
    buttonsPanel_->setIsLockTouches(false);
    buttonsPanel_->setAnchorPoint({0, 0});
    buttonsPanel_->setGridSize(51, 1);
    buttonsPanel_->redrawBase(false, {0.5f, 0.5f, 0.5f, 0.2f}, transparent, true);
    // Placed by the grid of the base panel, so this has to happen while the strip is still its
    // child.
    basePanel_->setPanelPos("BUTTONS", {0, 33});
    BCommonHelper::changeParentNode(buttonsPanel_, this); // it stays when the base panel goes
    // The base panel is as large as the screen; the highest order keeps it behind the buttons.
    buttonsPanel_->setLocalZ(INT_MAX);

    // Columns of a grid 51 wide: near the left edge, in the middle and near the right edge.
    for (const auto& [name, column] : {std::pair{"TCPROFILER", 3.0f}, {"UPDATE_INFO", 25.0f}, {"TCCLEANUP", 47.0f}})
        buttonsPanel_->setElementPos(buttonsPanel_->createButton(name, buttonFontSize_), {column, 0});
}

void TextureCacheProfiler::setupBasePanel() {
    // The ids given here are those by which updateTexturesList finds the lists again.
    const auto addList = [this](const char* id, float widthShare, float heightShare, float row) {
        HTEdSelectorView* list = basePanel_->createSelectorView(id, {getContentSize().width * widthShare, getContentSize().height * heightShare});
        basePanel_->setElementPos(list, {25, row});
        list->setMultiSelect(true); // the selection is only the highlight
        list->setTouchSelectEnabled(false);
        list->setElementsFontSize(buttonFontSize_ * elemFontScale_);
    };
    addList("TEX_ITEMS", 1, 0.55f, 23);
    addList("PACK_ITEMS", 0.7f, 0.35f, 6);
}

void TextureCacheProfiler::showProfiler() {
    // Has to come first: updateTexturesList returns at once while isShown_ is false.
    setShown(true);
    updateTexturesList();
}

void TextureCacheProfiler::hideProfiler() { setShown(false); }

void TextureCacheProfiler::setShown(bool shown) {
    isShown_ = shown;
    basePanel_->setVisible(shown);
    basePanel_->setPosition(shown ? engine::Vec2() : getContentSize().toVec()); // a panel takes touches also while it is invisible
    // TCPROFILER isn't among them, as it is the button that brings the panel back.
    for (const char* button : {"TCCLEANUP", "UPDATE_INFO"}) buttonsPanel_->getButton(button)->setVisible(shown);
}

void TextureCacheProfiler::onButtonClick(ID id, ID, engine::Text*) {
    if (id == "TCPROFILER") return isShown_ ? hideProfiler() : showProfiler();
    // The lists are refreshed after the removal, so they show what is left. Any other id but
    // TCPROFILER only refreshes.
    if (id == "TCCLEANUP") {
        TexturesReserver::removeUnusedTextures();
    }
    updateTexturesList();
}

// --- The lists

void TextureCacheProfiler::updateTexturesList() {
    if (!isShown_) return;
    // Each list goes with the method that fills it. It is emptied first, or every refresh would
    // add the same lines again.
    for (const auto& [id, fill] : {std::pair{"TEX_ITEMS", &TextureCacheProfiler::listTextures}, {"PACK_ITEMS", &TextureCacheProfiler::listPacks}}) {
        HTEdSelectorView& list = *basePanel_->getSelectorView(id);
        list.clearElements();
        (this->*fill)(list);
        list.updateElementsPos();
        list.updateElementSelection();
    }
}

void TextureCacheProfiler::listTextures(HTEdSelectorView& list) {
    const engine::TextureCache& cache = engine::Stage::get().textures();
    std::vector<std::pair<std::string, std::optional<std::string>>> lines;
    for (const std::string& line : HTEditHelper::splitByDelimiter(cache.getDescription(), '\n')) {
        const size_t resources = line.find("Resources");
        // The key comes from the whole line, since the cut drops the opening quote:
        // "/app/Resources/a.png" is shown from Resources on, while its key stays
        // /app/Resources/a.png.
        lines.emplace_back(resources == std::string::npos ? line : line.substr(resources), keyOf(line));
    }
    std::ranges::sort(lines);
    for (const auto& [line, key] : lines) {
        const engine::Texture* texture = key ? cache.find(*key) : nullptr;
        // -1 marks a key that the cache doesn't find. Being below 2, it is highlighted like 0 and
        // 1; a line without a key gets neither count nor highlight.
        const int references = texture ? texture->referenceCount() : -1;
        addLine(list, key ? "[Refs: " + std::to_string(references) + "] " + clearSearchPath(line) : line, key && references < 2);
    }
}

void TextureCacheProfiler::listPacks(HTEdSelectorView& list) {
    const BTCacheWrapper& cache = *BTCacheWrapper::getInstance();
    std::vector<std::string> packs = cache.getLoadedPacksVec();
    std::ranges::sort(packs);
    for (const std::string& pack : packs) {
        const int references = cache.getTextureRefCount(pack), frames = cache.getPackFramesCount(pack);
        // One reference for each frame and one more don't count as use: a pack of 10 frames is
        // highlighted up to 11 references, not at 12.
        addLine(list, "[Refs: " + std::to_string(references) + "] [Frames: " + std::to_string(frames) + "] \"" + pack + "\"", references <= frames + 1);
    }
}

std::string TextureCacheProfiler::clearSearchPath(const std::string& line) {
    if (!line.starts_with('"')) return line;
    // The first search path found in the line wins, and all up to its end goes, the opening quote
    // too: with res/ the line "res/a.png" becomes a.png and the closing quote. An empty path would
    // match at once and cut only the quote, so it is passed over.
    for (const std::string& path : engine::Files::get().searchPaths())
        if (const size_t found = line.find(path, 1); !path.empty() && found != std::string::npos) return line.substr(found + path.size());
    return line;
}
