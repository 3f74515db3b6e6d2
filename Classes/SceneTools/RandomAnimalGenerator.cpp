/*
 * Shows one animal in a looping pose and lets taps lead it through the table of stirrings. A tap
 * finds its row by the pose now playing and starts the action; the end of the action finds the row
 * again by the action's name and starts the next pose. The animation's listener is set from the
 * tap until the action ends.
 */
#include "Classes/SceneTools/RandomAnimalGenerator.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Nodes/GameTypes.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/NModulePolygons.h"

#include <cfloat>

namespace {

using AnimType = RandomAnimalGenerator::AnimType;

// What a tap does to an animal in a pose, and how it sits afterwards.
struct Stirring {
    AnimType type;
    const char *pose, *action, *nextPose;
    const char* nextPolygon; // null: it is touched where it was
};

// InfiniteDouble goes from idle_1 through action_1 to idle_2, and through action_2 back to idle_1.
// Single ends in idle_2, for which it has no row, so further taps do nothing. None has no row at
// all.
constexpr Stirring stirrings[] = {
    {AnimType::Single, "idle_1", "action_1", "idle_2", nullptr},
    {AnimType::InfiniteSingle, "idle_1", "action_1", "idle_1", nullptr},
    {AnimType::InfiniteDouble, "idle_1", "action_1", "idle_2", "POLY2"},
    {AnimType::InfiniteDouble, "idle_2", "action_2", "idle_1", "POLY1"},
};

// The column is a pointer to a member, so one search serves both the pose and the action. The
// result points into the constant table and stays valid; it is null when no row fits.
const Stirring* findStirring(AnimType type, const char* Stirring::*column, const std::string& track) {
    const auto found = std::ranges::find_if(stirrings, [&](const Stirring& row) { return row.type == type && row.*column == track; });
    return found == std::end(stirrings) ? nullptr : found;
}

} // namespace

// Names must match exactly, case included; anything else, an empty name too, gives None.
AnimType RandomAnimalGenerator::getAnimalAnimTypeFromString(std::string_view name) {
    if (name == "SINGLE") return AnimType::Single;
    if (name == "INFINITE_SINGLE") return AnimType::InfiniteSingle;
    return name == "INFINITE_DOUBLE" ? AnimType::InfiniteDouble : AnimType::None;
}

AnimType RandomAnimalGenerator::getAnimalAnimTypeFromParams(const BValue::Map& params) {
    std::string name;
    readValue(params, "anim_type", name);
    return getAnimalAnimTypeFromString(name);
}

void RandomAnimalGenerator::startLogicInternal() {
    if (!randomStartProbability()) return;
    // showRandomNode makes the choice that getActiveAnimation asks for below, so it has to run
    // first. The polygons are converted before one of them is made the active one.
    if (auto* polygons = BGDHelper::getModulePolygons(showRandomNode(), false)) polygons->convertPercentToOriginalPolyMap(true);
    BSpineAnimation* animal = getActiveAnimation();
    if (!animal) return;
    runAnim(*animal, "idle_1", true);
    setActivePolyForAnimalNode(*animal, "POLY1");
}

void RandomAnimalGenerator::onActiveNodeTouched(sRandomNodeInfo* candidate, engine::Touch*) {
    BSpineAnimation* animal = getActiveAnimation();
    // busy_ covers just the pause after an action. While the action itself plays, its name matches
    // no pose, so a tap finds no row and can't start it again.
    if (busy_ || !animal) return;
    const Stirring* stirring = findStirring(getAnimalAnimTypeFromParams(candidate->params), &Stirring::pose, animal->getCurTrackName());
    if (!stirring) return;
    runAnim(*animal, stirring->action, false);
    animal->setBSpineAnimationListener(this);
}

void RandomAnimalGenerator::onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) {
    BSpineAnimation* animal = getActiveAnimation();
    // The pose's loop may complete once more while the action fades in.
    const Stirring* stirring = animal ? findStirring(getAnimalAnimTypeFromParams(getActiveNodeInfo()->params), &Stirring::action, track) : nullptr;
    if (!stirring) return;
    // The listener goes before the pose starts to loop, so the rounds of that loop are not
    // reported here.
    animal->setBSpineAnimationListener(nullptr);
    runAnim(*animal, stirring->nextPose, true);
    if (stirring->nextPolygon) setActivePolyForAnimalNode(*animal, stirring->nextPolygon);
    // With a delay of 2, taps are ignored until the callback comes 2 after the end of the action.
    // Without a delay the animal can be tapped again at once and no callback is set.
    busy_ = delayBetweenAnimations_ > FLT_EPSILON;
    if (busy_) callAfter(delayBetweenAnimations_, [this] { busy_ = false; });
}

void RandomAnimalGenerator::runAnim(BSpineAnimation& animal, const std::string& track, bool looped) {
    animal.playTrack(track, looped ? SLM_LOOP : SLM_ONCE);
    // Nodes with this module also get the action track of the same name.
    if (animal.getNodeModule(GNM_SPINE_EXTENDED)) BGameManager::getInstance()->getBGDManager()->playActionTrack(&animal, track);
}

// The chosen polygon is filed under the fixed name POLY, whatever the pose. If the module or the
// named polygon is missing, nothing changes.
void RandomAnimalGenerator::setActivePolyForAnimalNode(engine::Node& animal, const std::string& polygon) {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(&animal, false);
    if (polygons && polygons->isPolyExists(polygon)) polygons->addPoly("POLY", polygons->getPoly(polygon));
}
