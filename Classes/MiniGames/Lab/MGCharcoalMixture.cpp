#include "Classes/MiniGames/Lab/MGCharcoalMixture.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/Events.h"

#include <algorithm>

using engine::Node;
using Place = MGCharcoalMixture::Place;

namespace {

const SceneLogic<MGCharcoalMixture> charcoalMixture{"MG_CHARCOAL_MIXTURE", {"DEFAULT", "BACK_2"}};

constexpr Flag allWeighed{"ALL_WEIGHTS_DETECTED"};
constexpr Deed pouringBlue{"BLUE_BAG_EMPTY_STARTED", "BLUE_BAG_EMPTY_FINISHED"}, pouringRed{"RED_BAG_EMPTY_STARTED", "RED_BAG_EMPTY_FINISHED"};
constexpr Deed puttingPestle{"PUT_PESTLE_STARTED", "PUT_PESTLE_FINISHED"}, crushing{"MORTAR_CHOP_STARTED", "MORTAR_CHOP_FINISHED"};
constexpr Deed tipping{"MORTAR_EMPTY_STARTED", "MORTAR_EMPTY_FINISHED"}, stirring{"MIX_WATER_STARTED", "MIX_WATER_FINISHED"};

// In the order in which they must be found. Either total, in both bowls, tells a bag's weight.
constexpr struct Weighing {
    Flag detected;
    std::array<float, 2> totals;
    const char *label, *bagSize;
} weighings[] = {{{"FIRST_WEIGHT_DETECTED"}, {40, 40}, "label_1", "SMALL"},
                 {{"SECOND_WEIGHT_DETECTED"}, {70, 70}, "label_2", "MEDIUM"},
                 {{"THIRD_WEIGHT_DETECTED"}, {100, 120}, "label_3", "LARGE"}};

constexpr struct RestingPlace {
    Place place;
    const char *polygon, *parent, *suffix;
} restingPlaces[] = {{Place::Table, "TABLE", "", ""}, {Place::Left, "LEFT", "libra/left/", "_left"}, {Place::Right, "RIGHT", "libra/right/", "_right"}};

constexpr float tiltTime = 0.5f, shadowTime = 0.15f, degreesPerGram = 0.06458333f;

bool isBowl(Place place) { return place == Place::Left || place == Place::Right; }
bool isResting(Place place) { return place == Place::Table || isBowl(place); }
const RestingPlace& infoOf(Place place) { return restingPlaces[static_cast<int>(place)]; }

void runAlone(Node* node, engine::RefPtr<engine::Action> action) {
    if (!node) return;
    node->stopAllActions();
    node->runAction(std::move(action));
}

} // namespace

int MGCharcoalMixture::countDetectedWeights() const {
    return static_cast<int>(std::ranges::count_if(weighings, [](const Weighing& weighing) -> bool { return weighing.detected; }));
}

// --- Opening

void MGCharcoalMixture::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    if (const BValue& factor = getSessionParam("pointer_factor"); factor.getFloat() != 0) pointerFactor_ = factor.getFloat();
    for (sItemState& item : items_) {
        item.weight = Saved<float>{(item.name + "_WEIGHT").c_str(), item.weight};
        item.place = item.origin = Saved<Place>{(item.name + "_STATE").c_str()};
        updateItem(item);
        for (const RestingPlace& at : restingPlaces) setShown(getVisual(item, at.place, "_shadow"), item.place == at.place);
    }
    restoreLogics();
    restoreLibra();
    restoreStatic();
    updateMortar(savedMortar);
    loop("anim_mixture", {{glass == Glass::Charcoal, "idle_2"}, {glass == Glass::Stirred, "idle_3"}});
}

void MGCharcoalMixture::restoreLogics() {
    if ((repair(pouringBlue, pouringRed) && savedMortar == Mortar::BothBags) || isUnfinished(puttingPestle)) onPestlePuted();
    if (isUnfinished(crushing)) onPowdersChoped();
    if (isUnfinished(tipping)) onMortarEmptied();
    if (repair(stirring)) leaveMG();
}

void MGCharcoalMixture::restoreLibra() {
    customizeLight();
    const float angle = getRotation();
    for (const auto& [name, turn] : {std::pair("arrow", angle / pointerFactor_), {"libra", angle}, {"libra/left", -angle}, {"libra/right", -angle}})
        if (Node* node = nodeOf(name)) node->setRotation(turn);
}

void MGCharcoalMixture::restoreStatic() {
    const auto reveal = [this](const char* name, bool due) {
        if (Node* node = due ? shown(name) : nullptr) node->setOpacity(255);
    };
    for (const Weighing& weighing : weighings) reveal(weighing.label, weighing.detected);
    reveal("sign_1", true);
    reveal("sign_2", crushing.started);
    reveal("sign_3", stirring.started);
}

// --- Taps and drags

void MGCharcoalMixture::onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event*) {
    if (!isDraggerEmpty()) return;
    if (catcher->checkCatcherName("mortar_cr")) return dragMortar(touch->location, catcher);
    if (sItemState* item = findItem(*catcher)) dragItem(touch->location, catcher, *item);
}

void MGCharcoalMixture::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->checkCatcherName("mortar_tap")) chopPowders();
    else if (catcher->checkCatcherName("glass_tap")) mixWater();
}

void MGCharcoalMixture::onMultipleDraggerSuccessDragNodeToDestPoly(Node* node, const std::string& polygon) {
    if (polygon == "GLASS") {
        updateMortar(Mortar::Tipped);
        return emptyMortar();
    }
    sItemState* item = findItem(*node);
    if (!item) return;
    for (const RestingPlace& at : restingPlaces)
        if (polygon == at.polygon) return dragItemFinished(*item, at.place);
    emptyBag(*item);
    dragItemFinished(*item, Place::Mortar);
}

void MGCharcoalMixture::onMultipleDraggerFakedDrag(Node* node, const std::string&) {
    const sItemState* item = node ? findItem(*node) : nullptr;
    showIdleBBT(allWeighed && item && item->name == "coal_2" ? "BB_5_MG_01" : "BB_5_MG_00");
}

void MGCharcoalMixture::onDraggerReturnDragNodeToOrigin(Node* node) {
    if (sItemState* item = findItem(*node)) return dragItemFinished(*item, item->origin);
    show("anim_mortar");
    updateMortar(Mortar::Crushed);
    playSound("MORTAR_BACK");
}

// --- Bags and weights

std::string MGCharcoalMixture::getCatcherName(const sItemState& item, Place place) { return item.name + "_cr" + infoOf(place).suffix; }

MGCharcoalMixture::sItemState* MGCharcoalMixture::findItem(const Node& node) {
    for (sItemState& item : items_)
        if (node.getName().starts_with(item.name + "_cr") || node.getName() == item.name + "_drag") return &item;
    return nullptr;
}

Node* MGCharcoalMixture::getVisual(const sItemState& item, Place place, Name kind) const {
    return isResting(place) ? nodeOf(infoOf(place).parent + item.name + kind + infoOf(place).suffix) : nullptr;
}

void MGCharcoalMixture::dragItem(const Vec2& finger, QVCatcherNode* catcher, sItemState& item) {
    Node *dragged = nodeOf(item.name + "_drag"), *resting = getVisual(item, item.place);
    if (!dragged || !resting) return;
    dragged->setPosition(convertPoint(resting->getPosition(), *resting->getParent(), *dragged->getParent()));
    item.place = Place::Hand;
    runAlone(getVisual(item, item.origin, "_shadow"), engine::sequence(engine::fadeOut(shadowTime), engine::hide()));
    updateItem(item);
    if (isBowl(item.origin)) rotateLibra();

    std::vector<std::string> destinations, fakes;
    for (const RestingPlace& at : restingPlaces)
        if (at.place != item.origin) destinations.push_back(at.polygon);
    if (item.isCoalItem()) (allWeighed && item.name != "coal_2" ? destinations : fakes).push_back("MORTAR");
    startMultipleDestDragger(finger, dragged, catcher, destinations, fakes, eDragTrackingType::NODE_ANCHOR_OR_TOUCH);
    playSound(item.sound + "_UP");
    if (!allWeighed) ++dragCount_;
}

void MGCharcoalMixture::dragItemFinished(sItemState& item, Place place) {
    item.place = item.origin = place;
    if (Node* shadow = getVisual(item, place, "_shadow")) {
        shadow->setOpacity(0);
        runAlone(shadow, engine::sequence(engine::show(), engine::fadeIn(shadowTime)));
    }
    updateItem(item);
    if (place != Place::Table) rotateLibra();
    for (const char* key : {"_STATE", "_SAVED_STATE"}) Saved<Place>{(item.name + key).c_str()}.set(place);
    playSound(item.sound + "_DOWN");
}

void MGCharcoalMixture::updateItem(const sItemState& item) {
    setShown(item.name + "_drag", item.place == Place::Hand);
    for (const RestingPlace& at : restingPlaces) {
        setShown(getVisual(item, at.place), item.place == at.place);
        // The catcher that was touched must hear the rest of the drag.
        if (item.place != Place::Hand) setEnabled(getCatcherName(item, at.place), item.place == at.place && !crushing.started);
    }
}

// --- The scale

float MGCharcoalMixture::weightOn(Place bowl) const {
    float total = 0;
    for (const sItemState& item : items_)
        if (item.place == bowl) total += item.weight;
    return total;
}

float MGCharcoalMixture::getRotation() const { return (weightOn(Place::Right) - weightOn(Place::Left)) * degreesPerGram; }

void MGCharcoalMixture::customizeLight() { setShown("red_lm", getRotation() != 0); }

void MGCharcoalMixture::rotateLibra() {
    const float angle = getRotation();
    if (Node* arrow = nodeOf("arrow")) {
        const char* sound = arrow->getRotation() > angle / pointerFactor_ ? "SCALES_RIGHT" : "SCALES_LEFT";
        runAlone(arrow, engine::sequence(engine::rotateTo(tiltTime, angle / pointerFactor_), engine::call([this, sound] { playSound(sound); })));
    }
    runAlone(nodeOf("libra"), engine::sequence(engine::rotateTo(tiltTime, angle), engine::call([this] { checkWeights(); })));
    for (const char* bowl : {"libra/left", "libra/right"}) runAlone(nodeOf(bowl), engine::rotateTo(tiltTime, -angle));
    runAfter(angle == 0 ? tiltTime : 0, [this] { customizeLight(); });
}

void MGCharcoalMixture::checkWeights() {
    const float total = weightOn(Place::Left);
    const Weighing* found = std::ranges::find_if(weighings, [&](const Weighing& weighing) { return std::ranges::count(weighing.totals, total) > 0; });
    if (total != weightOn(Place::Right) || found == std::end(weighings) || found->detected) return;
    if (found != weighings && !std::prev(found)->detected) {
        showIdleBBT("BB_5_MG_06");
        return reportMetric(eMetricType::MG_CHARCOAL_INIT);
    }
    found->detected.set();
    if (std::next(found) == std::end(weighings)) {
        allWeighed.set();
        showIdleBBT("BB_5_MG_05");
    }
    act(found->label, "show");
    playSound("WRITE_WEIGHT");
    reportMetric(eMetricType::MG_CHARCOAL_FOUND, {{"bag_size", found->bagSize}});
}

// --- Mortar and glass

void MGCharcoalMixture::emptyBag(const sItemState& bag) {
    const bool isBlue = bag.name == "coal_1", isSecond = savedMortar == Mortar::OneBag;
    begin(isBlue ? pouringBlue : pouringRed);
    savedMortar.set(isSecond ? Mortar::BothBags : Mortar::OneBag);
    play("anim_bags", isBlue ? "action_blue" : "action_red");
    playSound(isBlue ? "MORTAR_SMALL_FILL" : "MORTAR_BIG_FILL");
    play("anim_mortar", isSecond ? "action_2" : "action_1").then([this, isSecond] {
        repair(pouringBlue, pouringRed); // the second bag may have cut the first one short
        if (isSecond) putPestle();
    });
}

void MGCharcoalMixture::putPestle() {
    begin(puttingPestle);
    play("anim_mortar", "action_3").then([this] { onPestlePuted(); });
}

void MGCharcoalMixture::onPestlePuted() {
    finish(puttingPestle);
    enable("mortar_tap");
}

void MGCharcoalMixture::chopPowders() {
    begin(crushing);
    savedMortar.set(Mortar::Crushed);
    act("sign_2", "show");
    disable("mortar_tap");
    for (const sItemState& item : items_) updateItem(item);
    playSound("MORTAR_MIX");
    playSound("MARK_V");
    play("anim_mortar", "action_4").then([this] { onPowdersChoped(); });
}

void MGCharcoalMixture::onPowdersChoped() {
    finish(crushing);
    enable("mortar_cr");
}

void MGCharcoalMixture::dragMortar(const Vec2& finger, QVCatcherNode* catcher) {
    Node* dragged = nodeOf("mortar_drag");
    if (!dragged) return;
    dragged->setPosition(getNodePos("anim_mortar"));
    updateMortar(Mortar::InHand);
    startMultipleDestDragger(finger, dragged, catcher, {"GLASS"}, {}, eDragTrackingType::NODE_ANCHOR_OR_TOUCH);
    playSound("MORTAR_UP");
}

void MGCharcoalMixture::updateMortar(Mortar state) {
    if (state > Mortar::Crushed) hide("anim_mortar", "anim_bags");
    setShown("mortar_drag", state == Mortar::InHand);
    loop("anim_mortar", {{state == Mortar::OneBag, "idle_2"}, {state == Mortar::BothBags, "idle_3"}, {state == Mortar::Crushed, "idle_5"}});
}

void MGCharcoalMixture::emptyMortar() {
    begin(tipping);
    disable("mortar_cr");
    savedMortar.set(Mortar::Emptied);
    glass.set(Glass::Charcoal);
    playSound("CHARCOAL_TO_WATER");
    play("anim_mixture", "action_1").then([this] { skipRunning_ ? mixWater() : onMortarEmptied(); });
}

void MGCharcoalMixture::onMortarEmptied() {
    finish(tipping);
    enable("glass_tap");
}

void MGCharcoalMixture::mixWater() {
    begin(stirring);
    glass.set(Glass::Stirred);
    MGCompleteFinishCondition();
    act("sign_3", "show");
    disable("glass_tap");
    playSound("MARK_V");
    playSound("CHARCOAL_MIX");
    play("anim_mixture", "action_2").then([this] {
        if (skipRunning_) unlockTouches();
        else finish(stirring);
        reportMetric(eMetricType::MG_CHARCOAL_END, {{"count", dragCount_}});
        leaveMG();
    });
}

void MGCharcoalMixture::runMGSkipBehavior() {
    lockTouches();
    MGCompleteFinishCondition();
    skipRunning_ = true;
    if (tipping.finished) mixWater();
    else emptyMortar();
    act("background", "skip");
}
