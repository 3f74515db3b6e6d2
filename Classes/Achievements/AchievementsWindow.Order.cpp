#include "Classes/Achievements/AchievementsWindow.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Memories/MemoriesManager.h"

#include <algorithm>

namespace {

int memoryPriorityOf(const std::string& achievementID) {
    for (const auto& [id, memory] : MemoriesManager::getInstance().getMemoriesInfoMap())
        if (memory.achievementId == achievementID) return memory.priority;
    return -1;
}

} // namespace

// --- Records

std::string AchievementsWindow::buildPanelID(const sPanelInfo& info) { return info.listed ? info.id + "_" + std::to_string(info.stageIndex) : info.id; }

void AchievementsWindow::initPanelsInfo() {
    for (const AchievementObject* achievement : AchievementsManager::getInstance().getAllAchievements()) updatePanelForAchievementObject(achievement);
}

void AchievementsWindow::updatePanelForAchievementObject(const AchievementObject* achievement) {
    if (const auto* hidden = dynamic_cast<const HiddenAchievement*>(achievement))
        storePanelInfo({.id = hidden->getID(), .state = hidden->getVisibleState(), .subtype = hidden->getHiddenSubtype(), .ui = hidden->getUIInfo(),
                        .steps = hidden->getMaxSteps(), .progress = hidden->getAchievedSteps(), .reward = hidden->getReward(),
                        .timestamp = hidden->getLastStateChangeTS(), .due = hidden->isRevealed()});

    const auto* listed = dynamic_cast<const ListedAchievement*>(achievement);
    if (!listed) return;
    int index = 0;
    bool earlierAreCompleted = true;
    for (const sStageInfo& stage : listed->getStages()) {
        storePanelInfo({.id = listed->getID(), .state = stage.visible.state, .listed = true, .ui = stage.ui, .stageIndex = index++, .steps = stage.steps,
                        .progress = stage.visible.progress, .reward = stage.energyReward, .timestamp = stage.visible.timestamp, .due = earlierAreCompleted});
        earlierAreCompleted &= stage.visible.state == ACH_COMPLETED;
    }
}

void AchievementsWindow::storePanelInfo(sPanelInfo info) {
    constexpr const char* kinds[] = {"listed", "location", "mg", "choice", "mem_story_complete"};
    const auto kind = std::ranges::find(kindsOrder_, kinds[info.subtype]);
    info.sortOrder = kind == kindsOrder_.end() ? 0 : static_cast<int>(kind - kindsOrder_.begin());

    const auto [record, isNew] = records_.insert_or_assign(buildPanelID(info), info);
    if (isNew) panels_.push_back(&record->second);
}

void AchievementsWindow::onAchievementStateChanged(const AchievementObject* achievement) {
    updatePanelForAchievementObject(achievement);
    if (!isThisWindowOpened()) sortPanels();
}

void AchievementsWindow::onAchievementDirtyStateCleaned(const AchievementObject* achievement) {
    updatePanelForAchievementObject(achievement);
    isThisWindowOpened() ? updateScrollViewContent() : sortPanels();
}

// --- Their order

bool AchievementsWindow::visibleFirst(const sPanelInfo* a, const sPanelInfo* b) { return a->isVisible() != b->isVisible() ? a->isVisible() : a->id < b->id; }

bool AchievementsWindow::comparator(const sPanelInfo* a, const sPanelInfo* b) {
    const auto group = [](const sPanelInfo* panel) { return panel->state == ACH_FULFILLED ? 0 : panel->state == ACH_IN_PROGRESS ? 1 : 2; };
    const auto ratio = [](const sPanelInfo* panel) { return panel->steps > 0 ? static_cast<float>(panel->progress) / static_cast<float>(panel->steps) : 1.0f; };
    if (group(a) != group(b)) return group(a) < group(b);
    if (a->state == ACH_IN_PROGRESS && ratio(a) != ratio(b)) return ratio(a) > ratio(b);

    const int memories = (a->subtype == HAS_MEMORY) + (b->subtype == HAS_MEMORY);
    if (a->state == ACH_COMPLETED) {
        if (a->sortOrder != b->sortOrder) return a->sortOrder < b->sortOrder;
        if (a->listed) return a->id == b->id ? a->stageIndex > b->stageIndex : a->id < b->id;
    } else if (memories == 1) {
        return a->sortOrder < b->sortOrder;
    }
    if (memories == 2) return memoryPriorityOf(a->id) < memoryPriorityOf(b->id);
    return a->timestamp != b->timestamp ? a->timestamp > b->timestamp : a->id < b->id;
}

// The order isn't transitive where memories are among others, which a merging sort can bear.
void AchievementsWindow::sortPanels() {
    std::ranges::stable_sort(panels_, visibleFirst);
    visibleCount_ = static_cast<int>(std::ranges::count_if(panels_, &sPanelInfo::isVisible));
    std::stable_sort(panels_.begin(), panels_.begin() + visibleCount_, comparator);
}

void AchievementsWindow::updateScrollViewContent() {
    sortPanels();
    layOutPanels();
}

void AchievementsWindow::layOutPanels() {
    if (!blankPanel_ || !list_) return;
    list_->setupScrollWithPanelsCount(visibleCount_, getPanelHeight());
    list_->updateAllVisibleContent();
}

// The next stage takes the claimed one's place, and that goes to the end of the list, or to its earlier stages where they are out of view.
void AchievementsWindow::addCompletedPanel(sPanelInfo& next, sPanelInfo& claimed) {
    const auto slot = panels_.begin() + visibleCount_, oldPlace = std::find(panels_.begin(), slot, &claimed), waiting = std::find(slot, panels_.end(), &next);
    if (oldPlace == slot || waiting == panels_.end()) return;
    std::iter_swap(waiting, slot);
    std::iter_swap(oldPlace, slot);

    const auto earlier = std::find_if(panels_.begin(), slot, [&](const sPanelInfo* panel) {
        return panel->id == claimed.id && panel->state == ACH_COMPLETED && panel->stageIndex < claimed.stageIndex;
    });
    if (earlier > oldPlace && !list_->isIndexInVisibleBounds(static_cast<int>(earlier - panels_.begin()))) std::rotate(earlier, slot, slot + 1);
    ++visibleCount_;
    layOutPanels();
}
