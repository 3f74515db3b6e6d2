/*
 * Keeps the unfinished steps of the active interest points and turns the one that matters now into
 * visual components. A request picks the nearest point, then its first step that can't be skipped,
 * and shows either the exit towards that step's scene or the step itself. Finished steps are left
 * out when a point is added and erased when they are completed later. The links inherited from
 * LocationLinks have to be loaded first, or points in other scenes count as unreachable.
 */
#include "Classes/Hints/StoryHintsService.h"

#include "Classes/Hints/ComponentsCompositeHint.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Hints/SceneLogicHint.h"
#include "Classes/Hints/TeleportHighlightComp.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"

using sessions::profile;

std::unique_ptr<HintBase> StoryHintsService::createHint(const sHintInfo& info) {
    std::unique_ptr<HintBase> hint;
    if (info.type == HT_COMPONENTS_COMPOSITE) hint = std::make_unique<ComponentsCompositeHint>();
    if (info.type == HT_SCENE_LOGIC) hint = std::make_unique<SceneLogicHint>();
    if (hint) hint->initWithParams(info.params);
    return hint;
}

void StoryHintsService::addActiveInterestPoint(const sInterestPoint& point) {
    // Adding a point whose ID is active already replaces its entry, and the old hints go with it.
    sInterestPointInfo& active = points_[point.id] = {point.sceneID, point.metricID, point.closeupID};
    for (const sHintInfo& step : point.hints) {
        auto hint = profile().getHintCompleteProgress(point.id, step.id) ? nullptr : createHint(step);
        if (!hint) continue;
        // setHintCompleted and the check against the running hint build the same name from point
        // and step, so the three have to agree.
        hint->setHintName(point.id + "_" + step.id);
        hint->setMetricID(step.metricID);
        active.hints.push_back(std::move(hint));
    }
}

void StoryHintsService::setHintCompleted(const std::string& pointID, const std::string& hintID) {
    // Saved even if the point isn't active, so that addActiveInterestPoint leaves the step out
    // later.
    profile().saveHintCompleteProgress(pointID, hintID);
    sInterestPointInfo* point = findById(points_, pointID);
    if (!point) return;
    const std::string name = pointID + "_" + hintID;
    std::erase_if(point->hints, [&](const auto& hint) { return hint->getName() == name; });
    // The step is erased first, so that nothing the interruption sets off can pick it again.
    if (getProcessingHintID() == name) interruptProcessingHint();
}

std::string StoryHintsService::getNearestInterestPointID() const {
    const std::string here = profile().loadLastVisitScene();
    const bool inMemories = MemoriesManager::getInstance().isSceneModeFromMemories(profile().getSceneMode(here));
    std::string nearest;
    size_t shortest = SIZE_MAX;
    for (const auto& [id, point] : points_) {
        const bool isHere = point.sceneID == here;
        // A shortest distance of 0 means that a point in this scene was found already. This one
        // ties with it and would lose the distance test below, so the open close-up has to be
        // compared here.
        if (isHere && shortest == 0 && point.closeupID == HintBase::getUpperContainerName()) nearest = id;
        if (inMemories && !InterestPointsManager::getInstance().isMemoriesPoint(id)) continue;
        const size_t distance = getPath(here, point.sceneID).size();
        // An empty path means either the same scene or no way at all, and isHere tells the two
        // apart. On equal distances the earlier point stays.
        if ((distance == 0 && !isHere) || distance >= shortest) continue;
        nearest = id;
        shortest = distance;
    }
    return nearest;
}

void StoryHintsService::directToHintExecutionPlace(const HintBase& hint, HintComponents& components) const {
    const std::vector<std::string> path = getPath(profile().loadLastVisitScene(), hint.getExecutingSceneName());
    if (!path.empty()) components.push_back(TeleportHighlightComp::create(path.front()));
}

void StoryHintsService::generateHintIDAndVisualComponents(std::string& hintID, HintComponents& components) {
    const sInterestPointInfo* point = findById(points_, getNearestInterestPointID());
    if (!point) return;
    // Steps are tried in the order they were added. If all can be skipped, nothing is shown; the
    // next nearest point isn't tried.
    const auto found = std::ranges::find_if(point->hints, [](const auto& hint) { return !hint->isSkipableHint() || !hint->isSkipConditionsComplete(); });
    if (found == point->hints.end()) return;
    HintBase& hint = **found;
    hintID = hint.getName();

    directToHintExecutionPlace(hint, components);
    // Relies on the list being empty on entry, as anything in it already would pass for a
    // direction.
    const bool isElsewhere = !components.empty();
    const std::string here = profile().loadLastVisitScene();
    // Point "07" with step "03" gives 10703, or 10700 when only the way is shown. The leading 1
    // keeps the zero of "07" from getting lost in the number.
    BValue::Map report{{"scene_id", here}, {"hint_code", engine::toInt("1" + point->metricID + (isElsewhere ? "00" : hint.getMetricID()))}};
    if (!isElsewhere) {
        const GameSession* session = HintBase::getSession();
        report["cu_id"] = session && session->isCloseupOpened() ? here + "|" + HintBase::getUpperContainerName() : "NONE";
        hint.generateComponents(components);
    }
    MetricEventsManager::getInstance().reportEvent(isElsewhere ? eMetricType::DIRECTION_HINT : eMetricType::POINTER_HINT, report);
}
