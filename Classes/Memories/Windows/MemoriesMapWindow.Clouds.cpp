/*
 * Moves the map's clouds and drives its first visit and its zoom. The bought zones decide which
 * animations a cloud gets; a state such as zooming in picks their names from the window's
 * parameters. Delayed steps run as tagged actions on the window, so a new zoom or cloud run can
 * cancel what the previous one still had pending. Locks taken at the start of a movement are
 * released by those steps, and cancelling the cloud steps therefore has to release their lock
 * itself.
 */
#include "Classes/Memories/Windows/MemoriesMapWindow.h"

#include "Classes/Memories/Windows/KeyButton.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Text.h"

using namespace memoryWindows;
using engine::Node;

namespace {

const std::string coveredKind = "default_anim", zoomedInClouds = "open_key_screen", zoomedOutClouds = "close_key_screen";
// Two tags, so that restarting the clouds doesn't cancel the end of a zoom, nor the other way
// round.
constexpr int zoomTag = 1, cloudsTag = 100;
constexpr float shortestIntro = 0.1f;

} // namespace

void MemoriesMapWindow::runTagged(int tag, double delay, std::function<void()> function) {
    runAction(engine::sequence(engine::delay(delay), engine::call(std::move(function))))->setTag(tag);
}

// --- What the clouds do

// Zones that are bought: any of "a|b", or all of "a&b".
bool MemoriesMapWindow::holds(Name condition) const {
    const auto isBought = [this](Name zone) { return isZoneBought(zone); };
    // For "a&b" both zones must be bought, for "a|b" one is enough. A single zone without a sign
    // passes as a list of one.
    const bool needsAll = condition.find('&') != std::string::npos && condition.find('|') == std::string::npos;
    return needsAll ? std::ranges::all_of(engine::split(condition, '&'), isBought) : std::ranges::any_of(engine::split(condition, '|'), isBought);
}

// The second condition counts only once the first holds: covered, then the first unlock animation,
// then the second.
std::string MemoriesMapWindow::getAnimationForStateAndZone(const sZoneInfo& zone) const {
    return !holds(zone.unlockCondition1) ? coveredKind : holds(zone.unlockCondition2) ? zone.unlockAnim2 : zone.unlockAnim1;
}

// A cloud that several zones share stays until it covers none of them.
std::map<BSpineAnimation*, std::vector<std::string>> MemoriesMapWindow::assignClouds(Name state) {
    std::map<BSpineAnimation*, std::vector<std::string>> assignedClouds;
    // Still covered zones go first, and emplace() keeps an entry that exists. So if one zone is
    // covered and another open, their shared cloud gets the covered animations.
    for (const bool covering : {true, false})
        for (const auto& [name, zone] : zones_) {
            const std::string kind = getAnimationForStateAndZone(zone);
            if ((kind == coveredKind) != covering) continue;
            for (Name cloudName : zone.clouds) {
                auto* cloud = NodeHelper::getChild<BSpineAnimation>(cloudName, part("main_scene|clouds_anim_new"));
                // The text must hold exactly two names, as in "x|y": one to play now and one to
                // follow. Otherwise the cloud is left out.
                const auto animations = engine::split(getWindowParams().at("cloud_animations").at(state).at(kind).at(cloudName).getString(), '|');
                if (cloud && animations.size() == 2) assignedClouds.emplace(cloud, animations);
            }
        }
    return assignedClouds;
}

float MemoriesMapWindow::runCloudSpineAnimation(BSpineAnimation& cloud, Name animation) {
    if (!cloud.findAnimation(animation)) return 0;
    // Touches track 0 alone, so the floating on track 1 goes on. A missing animation answers 0
    // before anything is cleared.
    cloud.clearTrack(0);
    cloud.setAnimation(0, animation, false);
    return cloud.getMaxTrackTime();
}

float MemoriesMapWindow::runCloudsAnimations(Name state) {
    // Drops the follow-ups of the last run, which would otherwise break into the new animations,
    // and frees its lock before a new one is taken.
    stopAllCloudAnimations();
    float longest = 0;
    for (const auto& [cloud, animations] : assignClouds(state)) {
        const float intro = runCloudSpineAnimation(*cloud, animations[0]);
        // The name is copied into the step, because the assigned clouds are gone when this method
        // returns. With first animations of 0.8, 1.5 and 0.05 seconds, the third cloud gets no
        // follow-up and the lock lasts 1.5.
        if (intro >= shortestIntro) runTagged(cloudsTag, intro, [cloud, loop = animations[1]] { runCloudSpineAnimation(*cloud, loop); });
        longest = std::max(longest, intro);
    }
    cloudsLock_.lockMainGui();
    runTagged(cloudsTag, longest, [this] { cloudsLock_.unlockMainGui(); });
    return longest;
}

void MemoriesMapWindow::stopAllCloudAnimations() {
    stopAllActionsByTag(cloudsTag);
    // The step that would have unlocked has just been cancelled with the others, so the lock would
    // stay without this.
    cloudsLock_.unlockMainGui();
}

void MemoriesMapWindow::setupCloudsFloatingAnim() {
    const Node* sky = part("main_scene|clouds_anim_new");
    if (!sky) return;
    for (const auto& child : sky->getChildren()) {
        auto* cloud = dynamic_cast<BSpineAnimation*>(child.get());
        if (!cloud) continue;
        cloud->clearTracks();
        cloud->setIsGlobalMixEnabled(true);
        cloud->setAnimation(1, "floating", true);
    }
    // On a first visit the starting sequence sets the clouds itself.
    if (!firstEntryPending_) updateUnlockedZones();
}

// Goes straight to the second animation of the zoomed-out state, with neither the first one nor a
// lock.
void MemoriesMapWindow::updateUnlockedZones() {
    for (const auto& [cloud, animations] : assignClouds(zoomedOutClouds)) runCloudSpineAnimation(*cloud, animations[1]);
}

// --- The first visit: a title, and the clouds part

void MemoriesMapWindow::firstEnterActions() {
    if (!firstEntryPending_) return;
    if (Node* title = part("memories_text")) {
        title->setVisible(true);
        title->setOpacity(0);
        title->runAction(engine::fadeIn(1));
    }
    // One second for the title to fade in, then its own track, and the clouds start when that has
    // ended.
    after(*this, 1, [this] { after(*this, playTrack(part("memories_text"), "start_1"), [this] { runStartingCloudAnimsSequence(); }); });
}

void MemoriesMapWindow::runStartingCloudAnimsSequence() {
    profile().setBoolToTag("STATIC_VAR", "show_cloud_action", false);
    runCloudsAnimations("idle_before_start_action");
    playTrack(part("main_scene|clouds_back_anim"), "action_center");
    after(*this, getWindowParams().at("cloud_animations").at("start_action_delay").getFloat(), [this] {
        // The clouds start when this argument is evaluated, and the duration it answers is the
        // wait before the map fades in.
        after(*this, runCloudsAnimations("start_action"), [this] { fadeInMap(); });
    });
}

void MemoriesMapWindow::fadeInMap() {
    const std::string track = "map_fade_in";
    if (hud()) hud()->runActionTrackForGuiElements(track);
    updateUINodesVisibility(track);
    updatePlayButton();
    updatePlayButtons(track);
    // From here on setupCloudsFloatingAnim() updates the zones, and firstEnterActions() does
    // nothing.
    firstEntryPending_ = false;
    if (hud()) hud()->showAnimMemoriesMapUI(false);
    tryRunHOTutorial();
}

// --- Zooming

std::string MemoriesMapWindow::getZoomOutTrackID() {
    const bool left = memories().areTemplatesPurchased({5, 6, 7, 9, 10, 11}, false), right = memories().areTemplatesPurchased({6, 7, 8, 10, 11, 12}, false);
    // With both sides bought, or neither, the zoom stays in the centre; otherwise it goes to the
    // side that is bought.
    return left == right ? "zoom_out_center" : left ? "zoom_out_left" : "zoom_out_right";
}

void MemoriesMapWindow::zoomMap(eMemMapState target) {
    Node* scene = part("main_scene");
    if (target == mapState_ || !scene || !hud()) return;
    const bool zoomsIn = target == ZOOMED_IN;
    // A zoom turned round midway must not run the unlocking of the one it replaces.
    stopAllActionsByTag(zoomTag);
    scene->stopAllActions();
    // Set at the start of the movement, so a second call for the same target returns above.
    mapState_ = target;

    if (!zoomsIn) updateKeyBtnNotification();
    else if (keyButton_) keyButton_->setNotificationActiveInside();
    if (zoomsIn) playTrack(zoneText(), "action");
    runCloudsAnimations(zoomsIn ? zoomedInClouds : zoomedOutClouds);
    setZoomControlsLocked(true);
    if (zoomsIn) setMainGuiNodesLocked(true);

    const std::string fade = zoomsIn ? "map_fade" : "zoom_fade_in";
    hud()->runActionTrackForGuiElements(fade);
    updateUINodesVisibility(fade);
    updatePlayButtons(fade);
    playSpecSound(SSG_GUI, zoomsIn ? "MEMORY_MAP_ZOOM_IN" : "MEMORY_MAP_ZOOM_OUT");
    // Zone buttons stay locked during the movement. Only the end of a zoom in frees them, at once
    // or, while the tutorial runs, as the tutorial decides.
    setUnlockZoneButtonsLocked(true);
    if (zoomsIn) updateUnlockZoneButtons();
    // Runs when the scene's track is over, judged by the duration playTrack() answers.
    runTagged(zoomTag, playTrack(scene, zoomsIn ? "zoom_in" : getZoomOutTrackID()), [this, zoomsIn] {
        zoomsIn ? unlockGuiElementsAfterZoomIn() : unlockGuiElementsAfterZoomOut();
        notifyZoneUnlockTutorialAction();
    });
}

void MemoriesMapWindow::unlockGuiElementsAfterZoomIn() {
    if (isTutorialRunning(zoneTutorial)) return; // which says itself what may be touched
    setUnlockZoneButtonsLocked(false);
    // The zoom controls wait a little longer than the zone buttons. Sharing the zoom's tag lets a
    // new zoom cancel this release, too.
    runTagged(zoomTag, getFloatValueFromWndParams("zoom_in_block"), [this] { setZoomControlsLocked(false); });
}

void MemoriesMapWindow::unlockGuiElementsAfterZoomOut() {
    updateUnlockZoneButtons();
    // Undoes the lock that zoomMap() took on the way in, which holds for the whole stay among the
    // zones.
    setMainGuiNodesLocked(false);
    MemoriesManager::checkNotReceivedPopups();
    runTagged(zoomTag, getFloatValueFromWndParams("zoom_out_block"), [this] {
        if (hud()) hud()->unlockGuiElements();
        setZoomControlsLocked(false);
    });
}
