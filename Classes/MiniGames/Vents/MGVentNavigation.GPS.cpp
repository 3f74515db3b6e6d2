#include "Classes/Director/GameDirector.h"
#include "Classes/MiniGames/Vents/MGVentNavigation.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/skeleton/SkeletonAnimation.h"

using engine::Node;
using engine::Vec2;
using sessions::profile;

namespace {

const std::string clipPath = "phone/clip_map", mapPath = clipPath + "/map", playerPath = mapPath + "/player";

bool isSkeleton(const Node* node) { return dynamic_cast<const engine::SkeletonAnimation*>(node); }
Vec2 anchorAt(const Node& map, const Vec2& place) { return {place.x / map.getContentSize().width, place.y / map.getContentSize().height}; }
float degreesOf(VentGrid::eDirections facing) { return static_cast<float>(facing) * 90; }
auto smooth(engine::RefPtr<engine::IntervalAction> action) { return engine::eased(engine::Ease::CubicInOut, std::move(action)); }

} // namespace

void MGVentNavigation::initPhone() {
    if (Node* frame = nodeOf(GameDirector::getInstance().getAdaptiveScreenRatio() ? "phone_long" : "phone_square"))
        for (const auto& part : Node::Children(frame->getChildren())) SceneHelper::changeParentNodeWithPositionRecalc(part.get(), frame->getParent());
    Node* clip = nodeOf(clipPath);
    if (!clip) return;
    listenToTouches(clip, {.began = [clip](Touch& touch) { return clip->getBoundingBox().contains(clip->getParent()->convertToNodeSpace(touch.location)); }});
    Node* map = nodeOf(mapPath);
    if (!map) return;
    map->setPosition(sessions::middleOf(clip->getContentSize()));
    // Whoever plays its tracks, they go on for ever.
    getContainer()->listenToActionTracks(*map);
}

void MGVentNavigation::initGPS() {
    Node* locations = nodeOf(mapPath + "/locations");
    hideAllChildNodes(locations);
    Node* layout = locations ? locations->getChildByName(std::to_string(layoutIndex_)) : nullptr;
    if (!layout) return;
    layout->setVisible(true);
    for (const auto& location : layout->getChildren()) {
        const bool discovered = profile().getSessionBool("DISCOVERED_" + location->getName(), false);
        if (isSkeleton(location.get())) loop(location.get(), discovered ? "idle_2" : "idle_1");
        else if (!discovered) location->setOpacity(0);
    }
}

// Nothing without a map, a player on it, or a mark for this cell.
std::optional<Vec2> MGVentNavigation::getPlaceOnMap() const {
    const bool isOtherSide = currentCell_->type == VentGrid::FAN && stand_.rotation == LEFT;
    const Node* mark = nodeOf(mapPath + "/locations_positions/" + std::to_string(layoutIndex_) + "/p" + stand_.position.key() + (isOtherSide ? "b" : ""));
    const Node* map = nodeOf(mapPath);
    if (!mark || !nodeOf(playerPath) || map->getContentSize().width <= 0 || map->getContentSize().height <= 0) return std::nullopt;
    return convertPoint(mark->getPosition(), *mark->getParent(), *map);
}

// The map hangs by the player's place, and turns so that their heading points up.
void MGVentNavigation::placeGPS() {
    const std::optional<Vec2> place = getPlaceOnMap();
    if (!place) return;
    Node &map = *nodeOf(mapPath), &player = *nodeOf(playerPath);
    player.setPosition(*place);
    player.setRotation(degreesOf(stand_.rotation));
    map.setAnchorPoint(anchorAt(map, *place));
    map.setRotation(-degreesOf(stand_.rotation));
    map.setScale(zoomLevel_);
}

void MGVentNavigation::updateGPS(eDirections direction) {
    const std::optional<Vec2> target = getPlaceOnMap();
    if (!target) return;
    Node &map = *nodeOf(mapPath), &player = *nodeOf(playerPath);
    float firstLeg = gpsMoveDurationBeforeRotation_, secondLeg = gpsMoveDurationAfterRotation_;
    if (previousRotation_ == stand_.rotation) {
        const float seconds = firstLeg + gpsRotationDuration_ + secondLeg;
        player.runAction(smooth(engine::moveTo(seconds, *target)));
        map.runAction(smooth(engine::anchorTo(seconds, anchorAt(map, *target))));
        return;
    }
    if (direction == BOTTOM) std::swap(firstLeg, secondLeg);
    const bool cameAcross = previousRotation_ == RIGHT || previousRotation_ == LEFT;
    const Vec2 corner = cameAcross ? Vec2(target->x, player.getPositionY()) : Vec2(player.getPositionX(), target->y);
    player.runAction(engine::sequence(smooth(engine::moveTo(firstLeg, corner)), smooth(engine::rotateTo(gpsRotationDuration_, degreesOf(stand_.rotation))),
                                      smooth(engine::moveTo(secondLeg, *target))));
    map.runAction(engine::sequence(smooth(engine::anchorTo(firstLeg, anchorAt(map, corner))),
                                   smooth(engine::rotateTo(gpsRotationDuration_, -degreesOf(stand_.rotation))),
                                   smooth(engine::anchorTo(secondLeg, anchorAt(map, *target)))));
}

void MGVentNavigation::updateGPSVisualNodes() {
    const std::string key = stand_.position.key();
    Node* location = nodeOf(mapPath + "/locations/" + std::to_string(layoutIndex_) + "/" + key);
    if (!location || profile().getSessionBool("DISCOVERED_" + key, false)) return;
    if (isSkeleton(location)) play(location, "action");
    else location->runAction(engine::fadeIn(gpsFadeDuration_));
    profile().setSessionBool("DISCOVERED_" + key, true);
}

void MGVentNavigation::onNodeActionTrackCompleted(Node* node, const std::string& track) {
    if (node && node->getName() == "map") act(node, track);
}
