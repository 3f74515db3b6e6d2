/*
 * Holds the helpers that mini-game logics share: settings, saved values, timers, sounds, touches,
 * node building and reports. Timers belong to this object and are told apart by name, and the
 * sound helpers use them as flags for what has played lately. Nodes are built from descriptions
 * that describe finds by path, in the views or among the nodes the factory skipped. Most lookups
 * that fail give an empty result or do nothing, so callers must check where it matters.
 */
#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Data/MinigameInfo.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/MiniGames/MGSessionLogic.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleGraphs.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/input/EventDispatcher.h"
#include "engine/input/EventListenerTouchesMaster.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

using namespace sessions;
using engine::Node;
using engine::Vec2;

namespace {

engine::Scheduler& scheduler() { return engine::Stage::get().scheduler(); }

} // namespace

// --- Settings and saved values

Setting MGSessionLogic::setting(std::string_view key) const { return Setting(info_ ? info_->config : BValue::Null)[key]; }

// A value of another type is treated like a missing one and comes back empty.
BValue MGSessionLogic::getMGInfoValue(std::string_view name, BValue::Type type) const {
    const BValue& value = setting(name).value();
    return value.checkType(type) ? value : BValue();
}

// The settings hold shares of the screen's height, one for each ratio: 0.25 on a height of 1080
// gives 270. The fallback is returned as it stands, so it must be a length and not a share.
float MGSessionLogic::lengthForScreen(Setting lengths, float otherwise) {
    const std::string ratio = GuiManager::getUISkinByRatio();
    float share = 0;
    return lengths[ratio.empty() ? "RATIO19_5X9" : ratio].into(share) ? share * screenSize().height : otherwise;
}

BValue MGSessionLogic::loadValue(Name key) { return profile().getSessionValue(key, BValue::Null); }
void MGSessionLogic::saveValue(Name key, const BValue& value) { profile().setSessionValue(key, value); }

Vec2 MGSessionLogic::loadPoint(Name keyX, Name keyY) {
    return Vec2(profile().getSessionFloat(keyX, 0), profile().getSessionFloat(keyY, 0)) * screenSize().height;
}

// Both axes are divided by the height, so a saved shape keeps its proportions on another screen.
// At a height of 1000, (300, 500) is stored as 0.3 and 0.5, and at 1500 loadPoint returns (450,
// 750).
void MGSessionLogic::savePoint(Name keyX, Name keyY, const Vec2& point) {
    profile().setSessionFloat(keyX, point.x / screenSize().height);
    profile().setSessionFloat(keyY, point.y / screenSize().height);
}

bool MGSessionLogic::isOpenedByButtons(Name window) { return window == "WND_PAUSE" || window == "WND_MG_INFO" || window == "WND_QUESTION_DIALOG"; }

// --- Time

void MGSessionLogic::every(std::string_view timer, float interval, std::function<void(float)> tick) {
    scheduler().schedule(this, timer, std::move(tick), {.interval = interval});
}

void MGSessionLogic::onceAfter(std::string_view timer, float delay, Sequel sequel) {
    // The timer's own argument is dropped, as a sequel takes none.
    scheduler().schedule(this, timer, [sequel = std::move(sequel)](float) { sequel(); }, {.times = 1, .delay = delay});
}

void MGSessionLogic::stopTimer(std::string_view timer) { scheduler().unschedule(this, timer); }
bool MGSessionLogic::isTimerRunning(std::string_view timer) const { return scheduler().isScheduled(this, timer); }

// --- Sounds

std::string MGSessionLogic::playAnySound(Name stem, int first, int last) {
    // A new stem starts just below the range, so its first draw can't be refused as a repeat. The
    // reference points into the map, so the draw below is remembered for the next call.
    int& variant = lastVariants_.try_emplace(stem, first - 1).first->second;
    const int previous = variant;
    do variant = engine::randomInt(first, last);
    while (variant == previous && first < last);
    const std::string sound = stem + std::to_string(variant);
    playSound(sound);
    return sound;
}

void MGSessionLogic::playSoundSparingly(Name sound, float interval) {
    if (isTimerRunning("QUIET_" + sound)) return;
    playSound(sound);
    // The empty timer only marks the quiet time, during which further calls return at once.
    onceAfter("QUIET_" + sound, interval, [] {});
}

// Meant to be called again and again: while the timer runs the sound isn't started a second time,
// but the stop is scheduled anew.
void MGSessionLogic::keepSounding(Name sound, float seconds) {
    if (!isTimerRunning("SOUNDING_" + sound)) playSound(sound);
    onceAfter("SOUNDING_" + sound, seconds, [this, sound] { stopSound(sound); });
}

// --- Touches and nodes

void MGSessionLogic::listenToTouches(const Thing& thing, Finger finger) {
    Node* node = nodeOf(thing);
    if (!node) return;
    // Wraps a callback that may be left out; an empty one is skipped when the touch comes.
    const auto handler = [](std::function<void(Touch&)> handle) {
        return [handle = std::move(handle)](Touch& touch, Event&) {
            if (handle) handle(touch);
        };
    };
    const auto listener = engine::TouchListener::create();
    listener->setSwallowing(finger.swallows);
    // Called without a check, unlike the others, so began must be given.
    listener->onBegan = [began = std::move(finger.began)](Touch& touch, Event&) { return began(touch); };
    listener->onMoved = handler(finger.moved);
    listener->onEnded = handler(finger.ended);
    // A cancelled touch ends like a lifted one unless it has its own callback. That is why ended
    // is copied above and not moved.
    listener->onCancelled = handler(finger.cancelled ? finger.cancelled : finger.ended);
    engine::Stage::get().events().add(listener, *node);
}

void MGSessionLogic::listenToAllFingers(engine::EventListenerTouchesMasterListener& listener) {
    if (!getContainer()) return;
    const auto master = engine::EventListenerTouchesMaster::create(getContainer()->getContainerNode(), &listener);
    // Ties the two together: the master is given the listener's address, and the listener is given
    // the master.
    listener.setEventListenerTouchesMaster(master.get());
    engine::Stage::get().events().setEventListenerTouchesMaster(master.get());
}

// Keeps a pointer and not a copy, so the description must outlive this entry. For a repeated name
// the first one stays.
void MGSessionLogic::onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) { leftOut_.emplace(info.name, &info); }

const sBGDNodeInfo* MGSessionLogic::describe(Name path) const {
    const sSceneModeInfo* mode = getSceneModeInfo();
    if (!mode || path.empty()) return nullptr;
    // For the view "V" and the path "a/b", the parents are V and a, and the name is b.
    std::vector<std::string> parents = engine::split(mode->viewID + "/" + path, '/');
    const std::string name = std::move(parents.back());
    parents.pop_back();
    if (const sBGDNodeInfo* info = views().getNodeInfo(parents, name, mode->skinID)) return info;
    // These are stored under the node's own name but searched by the whole path, so this helps
    // only for a path of one name.
    const auto leftOut = leftOut_.find(path);
    return leftOut != leftOut_.end() ? leftOut->second : nullptr;
}

// Gives null without a parent or a description. The pointer returned doesn't own the node.
Node* MGSessionLogic::build(Name path, Node* parent) const {
    const sBGDNodeInfo* info = parent ? describe(path) : nullptr;
    return info ? SceneHelper::createNodeWithInfo(*info, parent).get() : nullptr;
}

// Applies the actions described for one path to a node that may have been made in another way.
void MGSessionLogic::lendTracks(Name path, Node* node) const {
    if (const sBGDNodeInfo* info = node ? describe(path) : nullptr) SceneHelper::setupNodeActionsFromInfoRecursively(node, *info);
}

void MGSessionLogic::setLabel(const Thing& label, Name text) const {
    if (auto* node = nodeOf<engine::Label>(label)) node->setString(text);
}

// The points come in the order in which the graph stores its nodes. A missing module or graph
// gives an empty list.
std::vector<Vec2> MGSessionLogic::getGraphPoints(Node* node, Name graph) {
    NModuleGraphs* graphs = BGDHelper::getModuleGraphs(node, false);
    std::vector<Vec2> points;
    if (const sGraphInfo* info = graphs ? graphs->getGraphInfo(graph) : nullptr)
        for (const auto& [id, point] : info->nodes) points.push_back(point.pos);
    return points;
}

std::vector<Vec2> MGSessionLogic::getPolygon(Node* node, Name polygon) {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(node, false);
    if (!polygons) return {};
    // Must run before getPoly, so that the points read are the converted ones.
    polygons->convertPercentToOriginalPolyMap(false);
    return polygons->isPolyExists(polygon) ? polygons->getPoly(polygon) : std::vector<Vec2>();
}

// Goes through world space, so the two nodes need not share a parent.
Vec2 MGSessionLogic::convertPoint(const Vec2& point, const Node& from, const Node& to) { return to.convertToNodeSpace(from.convertToWorldSpace(point)); }

// --- Reports

void MGSessionLogic::reportMetric(eMetricType type, const BValue::Map& params) { MetricEventsManager::getInstance().reportEvent(type, params); }
void MGSessionLogic::achieve(Name achievement, int steps) { AchievementsManager::getInstance().achieve(achievement, steps); }
