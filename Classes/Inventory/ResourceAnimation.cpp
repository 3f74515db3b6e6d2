/*
 * Carries one gain from its start to its counter, or just lights the counter. run() gets a node
 * for each part from the controller, then one of the run methods works out start and end, writes
 * them into params_ and hands the rest to engine actions. Those actions call back through step(),
 * which goes quiet once finished_ is set. Each path leads to onResAnimFinished(), by a last
 * action, by forceStop(), or at once when nothing could be started. That method leaves the
 * controller, restores the HUD, removes the nodes and tells the listener, in this order.
 */
#include "Classes/Inventory/ResourceAnimation.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Inventory/IResourceAnimationController.h"
#include "Classes/Inventory/ResourceAnimationListener.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/Windows/KeyButton.h"
#include "Classes/Memories/Windows/MemoriesMapWindow.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OffersPanel.h"
#include "Classes/Offers/StoreWindow.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/particles/BMagicParticle.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/NModuleGraphs.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Random.h"

#include <algorithm>
#include <cstdlib>

using engine::delay;
using engine::Ease;
using engine::eased;
using engine::Node;
using engine::sequence;
using engine::Vec2;
using enum eGivenResourceType;

namespace {

// What the icons of a kind have in common.
struct FlightRoute {
    // Null: placeAtStart() looks for no graph and keeps the start it has.
    const char* startGraph;
    eMainGuiElementID counter;
    Vec2 (IMainSessionGui::*end)() const; // null: the caller knows
};

// Pairs aren't listed and fall to the default; ask for each of their parts instead, as partsOf()
// gives them.
FlightRoute routeOf(eGivenResourceType type) {
    switch (type) {
    case ENERGY: return {"ENG_START_FLY_POINT", MGE_BTN_ENERGY, &IMainSessionGui::getEnergyLabelWorldPos};
    case ENERGY_BURST: return {"ENG_START_FLY_POINT", MGE_NONE, &IMainSessionGui::getEnergyLabelWorldPos};
    case HINTS:
    case HINTS_LEVEL: return {"HINT_START_FLY_POINT", MGE_BTN_HINT, &IMainSessionGui::getHintBtnWorldPos};
    case BOOSTER:
    case BOOSTER_LEVEL: return {"TIME_START_FLY_POINT", MGE_BTN_TIME_BOOST, &IMainSessionGui::getTimeBoosterBtnWorldPos};
    case TICKETS:
    case TICKETS_LEVEL: return {"TIC_START_FLY_POINT", MGE_BTN_TICKET, &IMainSessionGui::getTicketsBtnWorldPos};
    case SHARDS:
    case SHARDS_LEVEL: {
        const bool maxLevel = MemoriesManager::getInstance().getMemoriesProgress().isMaxLevel();
        return {maxLevel ? "SHAN_START_FLY_POINT" : "SHA_START_FLY_POINT", MGE_BTN_SHARDS, &IMainSessionGui::getShardsIconWorldPos};
    }
    case XP: return {"XP_START_FLY_POINT", MGE_NONE, nullptr};
    case TOKEN:
    case TOKEN_BOOST: return {"TOKEN_START_POINT", MGE_NONE, nullptr};
    default: return {nullptr, MGE_NONE, nullptr};
    }
}

// Of a pair, the first ends the flight.
std::vector<eGivenResourceType> partsOf(eGivenResourceType type) {
    if (type == ENERGY_AND_HINTS) return {ENERGY, HINTS};
    if (type == BOOSTER_AND_TICKETS) return {BOOSTER, TICKETS};
    return {type};
}

// Their counters wait for the first icon, and their callers may bend the way.
bool isGenericFlight(eGivenResourceType type) { return type == ENERGY || type >= XP; }

IMainSessionGui* hud() { return GuiManager::getInstance().getMainGui(); }

const sGameMainInfo& tuning() { return DataManager::getInstance().getGameMainInfo(); }

float designHeight() { return BGameManager::getInstance()->getConfiguration()->getGLViewDesignSize().height; }

KeyButton* findKeyButton() {
    auto* map = GuiManager::getInstance().getWindowAs<MemoriesMapWindow>("WND_MEMORIES_MAP");
    return map ? map->getKeyButton() : nullptr;
}

OffersPanel* findOffersPanel() {
    auto* store = GuiManager::getInstance().getWindowAs<StoreWindow>("WND_STORE");
    return store ? store->getOffersPanel() : nullptr;
}

// Hints need somewhere to fly to, even before the story has given the player their button.
void lendHintButton(bool shown) {
    Node* button = hud() ? hud()->getHintBtnNode() : nullptr;
    if (!button || StoryLine::getInstance().isPointReached("HINT_BTN_UNLOCK")) return;
    button->setVisible(shown);
    button->setOpacity(shown ? 255 : 0);
}

// The children that are named by a prefix and a number, in the order of these.
std::vector<Node*> numberedIcons(Node& node, std::string_view prefix) {
    std::vector<Node*> icons;
    for (const auto& child : node.getChildren())
        if (child->getName().starts_with(prefix)) icons.push_back(child.get());
    // By value, not by spelling: icon_energy_2 comes before icon_energy_10. A name without a
    // number counts as 0, and equals keep the order of the children.
    std::ranges::stable_sort(icons, {}, [prefix](const Node* icon) { return std::atoi(icon->getName().c_str() + prefix.size()); });
    return icons;
}

} // namespace

eMainGuiElementID ResourceAnimation::getTargetGuiElementID() const { return routeOf(params_.type).counter; }

void ResourceAnimation::run() {
    // Ending makes the controller drop its reference, and that may happen before this method is
    // done.
    const auto alive = shared_from_this();
    for (const eGivenResourceType part : partsOf(params_.type)) nodes_[part] = controller_.createAnimNode(part, params_.parent.get());
    const bool runs = params_.fly ? runResFlyAnim() : runUIAnim();
    // The start may already have been overtaken by a stop. If nothing runs, the listener still
    // hears the start first and the end right after it.
    if (params_.listener && !finished_) params_.listener->onResAnimStarted(params_.type);
    if (!runs) onResAnimFinished();
}

bool ResourceAnimation::runResFlyAnim() {
    if (params_.type == ENERGY_BURST) return runEnergyBurstAnim();
    if (params_.type == COLLECTIBLE) return runCollectibleFlyAnim();
    // Holds until onResAnimFinished() unlocks it. Bursts and collectibles have returned above and
    // fly without the lock.
    lockMainGui();
    if (params_.type == TOKEN || params_.type == TOKEN_BOOST) return runTokenFlyAnim();

    if (isGenericFlight(params_.type)) setResourceCountUpdateEnabled(false);
    bool runs = false;
    // The call stands before the "or", so that a second part flies even when the first already
    // does. Only the first part that gets going is told to end the flight: if the energy of
    // ENERGY_AND_HINTS has no node, the hints end it.
    for (const eGivenResourceType part : partsOf(params_.type)) runs = runFlyAnimation(part, !runs) || runs;
    return runs;
}

bool ResourceAnimation::runUIAnim() {
    // The node flies nowhere here; it only carries the timer. Of a pair, the part with the lowest
    // enumerator does so.
    Node* node = nodes_.begin()->second.get();
    if (!node) return false;
    // Lights at once, so the listener hears of the lighting before run() reports the start.
    if (params_.type < XP)
        for (const eGivenResourceType part : partsOf(params_.type)) lightCounter(part);
    if (params_.type != ENERGY) lendHintButton(true);
    node->runAction(sequence(delay(0.3), endStep()));
    return true;
}

// --- From where, to where

Node* ResourceAnimation::placeAtStart(eGivenResourceType type) {
    Node* node = nodes_[type].get();
    if (!node || !node->getParent()) return nullptr;
    // In a pair the energy prefers a point of its own. Without that graph, the usual one is tried
    // next.
    const bool besideHints = params_.type == ENERGY_AND_HINTS && type == ENERGY && recalcPositionConsideringStartPointNode("ENG_START_FLY_POINT2");
    if (const char* graph = routeOf(type).startGraph; graph && !besideHints) recalcPositionConsideringStartPointNode(graph);
    // params_.start is in the world, while a node's position is relative to its parent.
    node->setPosition(node->getParent()->convertToNodeSpace(params_.start));
    return node;
}

// True only if the graph gave the point. Otherwise the start becomes the position of the start
// node itself, and without a start node the caller's point stays.
bool ResourceAnimation::recalcPositionConsideringStartPointNode(const std::string& graph) {
    Node* source = params_.startNode.get();
    if (!source) return false;
    NModuleGraphs* graphs = BGDHelper::getModuleGraphs(source, false);
    if (const sGraphInfo* points = graphs ? graphs->getGraphInfo(graph) : nullptr; points && !points->nodes.empty()) {
        graphs->calculateAbsolutePosesForGraphs();
        params_.start = source->convertToWorldSpace(points->nodes.begin()->second.pos);
        return true;
    }
    if (source->getParent()) params_.start = source->getParent()->convertToWorldSpace(source->getPosition());
    return false;
}

// Overwrites the caller's end wherever the route knows better and there is a HUD. In a pair each
// part does this in turn, so the icons of one must have read params_.end before the next one aims;
// sendIcons() does so while it builds their moves.
void ResourceAnimation::aimAtCounter(eGivenResourceType type) {
    if (const auto end = routeOf(type).end; end && hud()) params_.end = (hud()->*end)();
}

// --- A handful of icons

bool ResourceAnimation::runFlyAnimation(eGivenResourceType type, bool endsFlight) {
    Node* node = placeAtStart(type);
    if (!node) return false;
    aimAtCounter(type);
    if (type == HINTS || type == HINTS_LEVEL) lendHintButton(true);
    return sendIcons(numberedIcons(*node, ""), type, endsFlight);
}

bool ResourceAnimation::sendIcons(std::vector<Node*> icons, eGivenResourceType type, bool endsFlight) {
    // The check matters: resizing an empty list to 1 would add a null icon. A single icon is both
    // first and last, so it lights the counter and may also end the flight.
    if (params_.single && !icons.empty()) icons.resize(1);
    const bool burst = params_.type == ENERGY_BURST;
    const float shortestDelay = burst ? tuning().burstEnergyFlyDelayMin : tuning().energyFlyDelayMin;
    const float longestDelay = burst ? tuning().burstEnergyFlyDelayMax : tuning().energyFlyDelayMax;
    const auto arrive = [this, type] {
        // Asks for the type of the whole flight, as runResFlyAnim() did when it held the counter
        // back; the lighting is for the part.
        if (isGenericFlight(params_.type)) setResourceCountUpdateEnabled(true);
        lightCounter(type);
    };

    float wait = 0;
    for (Node* icon : icons) {
        const bool first = icon == icons.front();
        // The pauses add up, but the first icon skips its own. With 0.1 s drawn each time, the
        // icons leave at 0, 0.2 and 0.3 s. All fly equally long, so the last to leave is the one
        // that can end the flight.
        wait += std::lerp(shortestDelay, longestDelay, engine::randomFloat());
        engine::Sequence::Actions steps = {delay(first ? 0 : wait), engine::fadeIn(0.1), createIconMove(*icon)};
        if (first) steps.push_back(step(arrive));
        steps.push_back(engine::fadeOut(0.1));
        if (endsFlight && icon == icons.back()) steps.push_back(endStep());
        icon->runAction(engine::Sequence::create(steps));
    }
    return !icons.empty();
}

engine::RefPtr<engine::IntervalAction> ResourceAnimation::createIconMove(const Node& icon) const {
    const Node& space = *icon.getParent();
    const Vec2 start = icon.getPosition(), end = space.convertToNodeSpace(params_.end), way = end - start;
    // At right angles to the way, of length 1, so that the sideways bend doesn't depend on the
    // distance.
    const Vec2 across = Vec2(way.y, -way.x).normalized();
    // A control point of the caller is in the world and must be converted; the origin means there
    // is none. Otherwise, for a way of (100, 0) and a design height of 1000, the point lies 75 to
    // 120 along the way and up to 300 to either side.
    const Vec2 control = isGenericFlight(params_.type) && params_.control != Vec2()
                             ? space.convertToNodeSpace(params_.control)
                             : start + way * engine::randomFloat(0.75f, 1.2f) + across * (engine::randomFloat(-0.3f, 0.3f) * designHeight());
    if (params_.type != ENERGY_BURST)
        return eased({Ease::PowerInOut, tuning().energyFlyEasingFactor}, engine::bezierTo(tuning().energyFlyDuration, start, control, end));
    const float seconds = tuning().burstEnergyFlyDuration;
    // Turns the icon back to 0 degrees while it flies.
    return eased({Ease::PowerOut, tuning().burstEnergyFlyEasingFactor}, engine::spawn(engine::bezierTo(seconds, start, control, end), engine::rotateTo(seconds, 0)));
}

// --- Energy that bursts out first

bool ResourceAnimation::runEnergyBurstAnim() {
    Node* node = placeAtStart(ENERGY_BURST);
    if (!node) return false;
    node->setVisible(true);
    // Null if there is no such track or it has no finite length; then the flight ends at once,
    // since nothing would tell when to send the icons.
    const auto* burst = dynamic_cast<engine::FiniteTimeAction*>(BGameManager::getInstance()->getBGDManager()->playActionTrack(node, "burst"));
    if (!burst) return false;
    // The icons leave 0.15 s before the burst is over: a track of 0.6 s gives 0.45 s. One shorter
    // than 0.15 s would give a negative wait and gets 0.1 s.
    const double wait = burst->getDuration() - 0.15;
    node->runAction(sequence(delay(wait < 0 ? 0.1 : wait), step([this] { onBurstAnimFinished(); })));
    return true;
}

void ResourceAnimation::onBurstAnimFinished() {
    aimAtCounter(ENERGY_BURST);
    // Sent as ENERGY, because the route of ENERGY_BURST has no counter to light. run() has long
    // returned by now, so a burst without icons must be ended here.
    if (!sendIcons(numberedIcons(*nodes_[ENERGY_BURST], "icon_energy_"), ENERGY, true)) onResAnimFinished();
}

// --- The token for a watched ad, to its place on the offer's card

bool ResourceAnimation::runTokenFlyAnim() {
    Node* token = placeAtStart(params_.type);
    if (!token) return false;
    if (OffersPanel* panel = findOffersPanel()) {
        const AdsManager& ads = AdsManager::getInstance();
        const int watched = params_.type == TOKEN ? ads.getWatchedHintAdsAmount() : ads.getWatchedTimeBoosterAdsAmount();
        // The count starts anew with the last of three.
        if (const Node* place = panel->getOfferAdWatchedTokenNode(watched != 0 ? watched : 3, params_.type)) params_.end = place->convertToWorldSpaceFromAnchor({});
    }

    const sGameMainInfo& info = tuning();
    const Vec2 start = token->getPosition(), end = token->getParent()->convertToNodeSpace(params_.end), half = (end - start) / 2;
    // Beside the middle of the way: from (0, 0) to (200, 0) with a factor of 0.5 it is (100, -50).
    // The bend grows with the distance.
    const Vec2 control = start + half + Vec2(half.y, -half.x) * info.tokenFlyCurvatureFactor;
    const auto wobble = [](float scale, float angle) { return engine::spawn(engine::scaleTo(0.1, scale), engine::rotateTo(0.1, angle)); };
    const auto arrive = [type = params_.type] {
        // Looked up again, as the store may have closed during the flight.
        if (OffersPanel* panel = findOffersPanel()) panel->onTokenFlyAnimEnd(type);
    };
    token->runAction(sequence(engine::fadeIn(info.tokenFadeDuration),
                              eased({Ease::PowerIn, info.tokenFlyEasingFactor}, engine::bezierTo(info.tokenFlyDuration, start, control, end)),
                              wobble(1.1f, 20), wobble(0.9f, -15), wobble(1, 0), step(arrive), engine::fadeOut(info.tokenFadeDuration), endStep()));
    return true;
}

// --- A collectible's trail of sparks, to the menu button

bool ResourceAnimation::runCollectibleFlyAnim() {
    // Skips placeAtStart(), so the start and end are taken just as the caller gave them.
    Node* node = nodes_[COLLECTIBLE].get();
    const auto trail = hud() && node ? BMagicParticle::createWithEmitterName("ho_fly") : nullptr;
    if (!trail) return false;
    node->addChild(trail, 0, "collectible_tail");
    trail->setAnchorPoint({0.5f, 0.5f});
    trail->setScale(SceneHelper::getContentScaleFactor());
    trail->setPosition(node->convertToNodeSpace(params_.start));

    const sGameMainInfo& info = tuning();
    const Vec2 way = node->convertToNodeSpace(params_.end) - trail->getPosition();
    const float speed = designHeight() * info.collectibleParticlesMoveSpeed;
    // Time follows distance within limits: 1000 units at 500 per second ask for 2 s, which a
    // maximum of 1.5 s cuts to 1.5 s. A speed of zero gives the minimum, which also wins if it
    // exceeds the maximum.
    const float seconds = std::max(info.collectibleParticlesMinFlyDuration, std::min(speed > 0 ? way.length() / speed : 0, info.collectibleParticlesMaxFlyDuration));
    constexpr float upscaleTime = 0.25f;
    const auto arrive = [] {
        if (hud()) hud()->runMenuBtnUpscale(upscaleTime);
    };
    trail->play();
    // The added delay keeps the flight alive until the button has had its time to grow.
    trail->runAction(sequence(engine::moveBy(seconds, way), step(arrive), delay(upscaleTime), endStep()));
    return true;
}

// --- The counters

void ResourceAnimation::setResourceCountUpdateEnabled(bool enabled) const {
    // The key's counter sits in the map window, not in the HUD, and its route has MGE_NONE, so the
    // next line leaves it alone.
    PointsLblAnimator* counter = params_.type == KEY ? findKeyButton() : nullptr;
    if (hud() && getTargetGuiElementID() != MGE_NONE) counter = dynamic_cast<PointsLblAnimator*>(hud()->getGuiElement(getTargetGuiElementID()));
    if (!counter) return;
    counter->setPointsUpdateEnabled(enabled);
    // Right for both cases: counts that were held back start now, and after disabling the call
    // does nothing.
    counter->resumePointsUpdating();
}

void ResourceAnimation::lightCounter(eGivenResourceType type) const {
    // Its empty hooks take the calls when there is no listener, which spares a check in each case.
    ResourceAnimationListener nobody;
    ResourceAnimationListener& listener = params_.listener ? *params_.listener : nobody;
    // These two need no HUD and are reported without one; the others return silently if it is
    // gone.
    if (type == KEY) return listener.onKeysBtnAnimationStarted();
    if (type == XP) return listener.onLevelBtnAnimationStarted();
    IMainSessionGui* gui = hud();
    if (!gui) return;
    switch (routeOf(type).counter) {
    case MGE_BTN_ENERGY:
        gui->runEnergyBarLighting();
        gui->setupCountActionTimeForEnergyBar(0.5f);
        return listener.onEnergyBarLightingStarted();
    case MGE_BTN_HINT:
        gui->runHintsBtnAnimation();
        return listener.onHintsBtnAnimationStarted();
    case MGE_BTN_TIME_BOOST:
        gui->runBoosterBtnAnimation();
        return listener.onBoosterBtnAnimationStarted();
    case MGE_BTN_TICKET:
        gui->runTicketsBtnAnimation();
        return listener.onTicketsBtnAnimationStarted();
    case MGE_BTN_SHARDS:
        gui->runShardsBtnAnimation();
        return listener.onShardsBtnAnimationStarted();
    default: return;
    }
}

// --- The end

ResourceAnimation::Step ResourceAnimation::step(std::function<void()> function) {
    // Holds the flight weakly, since an action may outlive it. The lock then keeps it alive while
    // the function runs, even if that function ends it.
    return engine::call([flight = weak_from_this(), function = std::move(function)] {
        if (const auto alive = flight.lock(); alive && !alive->finished_) function();
    });
}

void ResourceAnimation::onResAnimFinished() {
    // The last icon, forceStop() and a failed start may all come here; only the first call does
    // anything.
    if (std::exchange(finished_, true)) return;
    const auto alive = shared_from_this();
    controller_.onResourceAnimationFinished(this); // first, for the listener may stop all flights
    unlockMainGui();
    setupResAnimFinishState();
    for (const auto& [type, node] : nodes_)
        if (node) node->removeFromParent();
    if (params_.listener) params_.listener->onResAnimFinished(params_.type);
}

void ResourceAnimation::setupResAnimFinishState() const {
    const eGivenResourceType type = params_.type;
    if (params_.fly && isGenericFlight(type)) setResourceCountUpdateEnabled(true); // it may have been stopped before an icon arrived
    IMainSessionGui* gui = hud();
    if (!gui) return;
    const bool hints = type == HINTS || type == ENERGY_AND_HINTS || type == HINTS_LEVEL;
    if (type == ENERGY || type == ENERGY_BURST || type == ENERGY_AND_HINTS) gui->stopEnergyBarLighting();
    if (type == SHARDS || type == SHARDS_LEVEL) gui->stopShardsBtnAnimation();
    if (hints) gui->stopHintsBtnAnimation();
    // Mirrors the places that lend the button: flights with hints, and anything but ENERGY that
    // only lights its counter. While the store is open the button stays.
    if ((hints || (!params_.fly && type != ENERGY)) && !GuiManager::getInstance().isWindowOpen("WND_STORE")) lendHintButton(false);
}
