#include "Classes/MiniGames/Lab/MGSynthesizer.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/scene/Protocols.h"

#include <utility>

using namespace sessions;
using engine::Node;
using enum Flasks::eFlaskType;

namespace {

const SceneLogic<MGSynthesizer> synthesizer{"MG_SYNTHESIZER", {"DEFAULT"}};

constexpr Flag flasksFilled{"FLASKS_FIRST_INIT"}, onceOverfilled{"CORRECT_VALUE_EXCEEDED"};
constexpr Saved<int> activeTaps{"ACTIVE_ARROWS_TAP_COUNT"}, inactiveTaps{"INACTIVE_ARROWS_TAP_COUNT"};

constexpr std::array flaskTypes{Left, Center, Right};
const struct {
    std::string side;
    Saved<int> level;
    const char* sound;
} flaskInfos[] = {{"left", {"WATER_LEVEL_LEFT"}, "SYNT_TO_LEFT"}, {"center", {"WATER_LEVEL_CENTER"}, "SYNT_TO_CENTRE"}, {"right", {"WATER_LEVEL_RIGHT"}, "SYNT_TO_RIGHT"}};

void writeNumber(Node* node, int number) {
    if (auto* label = dynamic_cast<engine::LabelProtocol*>(node)) label->setString(std::to_string(number));
}

} // namespace

std::string MGSynthesizer::getPourName(eFlaskType source, eFlaskType target) { return flaskInfos[source].side + "_to_" + flaskInfos[target].side; }

Node* MGSynthesizer::getFlaskPart(eFlaskType type, Name path) const { return nodeOf("flask_" + flaskInfos[type].side + "/" + path); }
Node* MGSynthesizer::getWater(eFlaskType type) const { return getFlaskPart(type, "water_clipper/anim_water_" + flaskInfos[type].side); }
Node* MGSynthesizer::getLevelMarker(eFlaskType type) const { return getFlaskPart(type, "water_clipper/" + std::to_string(flasks_.levels[type])); }

// --- Opening

void MGSynthesizer::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initParams();
    for (const eFlaskType source : flaskTypes)
        for (const eFlaskType target : flaskTypes)
            if (source != target) initArrow(source, target);
    if (Node* number = nodeOf("final_number")) {
        writeNumber(number, finalLevel_);
        number->setColor(finalColor_);
    }
    restoreState();
    for (const eFlaskType type : flaskTypes) initFlask(type);
    updateArrows();
    runEnvironmentalAnimations();
    if (checkWinCondition()) startFinalSequence();
}

void MGSynthesizer::initParams() {
    setting("final_water_level").into(finalLevel_);
    setting("water_level_animation_duration").into(levelDuration_);
    setting("final_delay").into(finalDelay_);
    setting("anim_fan_min_delay").into(fanMinDelay_);
    setting("anim_fan_max_delay").into(fanMaxDelay_);
    for (const auto& [key, color] : {std::pair("scale_base_color", &baseColor_), {"scale_water_color", &waterColor_}, {"scale_final_color", &finalColor_}})
        if (setting(key).is<std::string>()) *color = setting(key).value().getColor3B();
}

void MGSynthesizer::initArrow(eFlaskType source, eFlaskType target) {
    const std::string name = "arrow_" + getPourName(source, target);
    if (nodeOf(name) && nodeOf("cr_" + name)) arrows_.push_back({source, target, nodeOf(name)});
}

void MGSynthesizer::restoreState() {
    if (!once(flasksFilled)) {
        for (const eFlaskType type : flaskTypes) flasks_.levels[type] = flaskInfos[type].level;
        return;
    }
    for (const eFlaskType type : flaskTypes) setting("start_water_level_" + flaskInfos[type].side).into(flasks_.levels[type]);
    for (const sArrow& arrow : arrows_) enable("cr_" + arrow.node->getName());
    enable("cr_display_bbt", "cr_flask_center", "cr_flask_left", "cr_flask_right");
    saveFlasksState();
}

void MGSynthesizer::saveFlasksState() const {
    for (const eFlaskType type : flaskTypes) flaskInfos[type].level.set(flasks_.levels[type]);
}

void MGSynthesizer::initFlask(eFlaskType type) {
    if (const Node* scale = getFlaskPart(type, "scale")) {
        flasks_.capacities[type] = static_cast<int>(scale->getChildren().size());
        for (const auto& graduation : scale->getChildren())
            if (Node* line = graduation->getChildByName("scale")) line->setColor(baseColor_);
    }
    const std::string tube = "tube_" + flaskInfos[type].side;
    if (Node* tubeWater = getFlaskPart(type, tube + "/clipping/" + tube + "_water")) getSession()->listenToActionTracks(*tubeWater);
    if (type == Center)
        for (const char* part : {"/number", "/scale"})
            if (Node* node = getFlaskPart(type, "scale/" + std::to_string(finalLevel_) + part)) node->setColor(finalColor_);
    if (getWater(type) && getLevelMarker(type)) getWater(type)->setPositionY(getLevelMarker(type)->getPositionY());
    updateFlaskScaleState(type);
    loop(getWater(type), "idle");
}

void MGSynthesizer::runEnvironmentalAnimations() {
    act("anim_run", "glass_anim");
    for (const char* fan : {"anim_fan_1", "anim_fan_2"}) runFanAnimationAfterRandomDelay(fan);
}

void MGSynthesizer::runFanAnimationAfterRandomDelay(const char* fan) {
    loop(fan, "idle_ventilator");
    runAfter(engine::randomFloat(fanMinDelay_, std::max(fanMinDelay_, fanMaxDelay_)), [this, fan] {
        if (Playing gust = play(fan, "action_ventilator"); gust.seconds() > 0) gust.then([this, fan] { runFanAnimationAfterRandomDelay(fan); });
    });
}

// --- Arrows

void MGSynthesizer::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    for (sArrow& arrow : arrows_)
        if (catcher->checkCatcherName("cr_" + arrow.node->getName())) onArrowClickUp(arrow);
}

void MGSynthesizer::onArrowClickUp(sArrow& arrow) {
    if (arrow.state == Inactive) {
        switchArrowState(arrow, InactiveTapped);
        showIdleBBT("BB_11_MG_2");
        inactiveTaps.set(inactiveTaps + 1);
    } else if (arrow.state == Active) {
        switchArrowState(arrow, ActiveTapped);
        pourWater(arrow.source, arrow.target);
        activeTaps.set(activeTaps + 1);
    }
    playSound("SYNT_BUTTON");
}

void MGSynthesizer::switchArrowState(sArrow& arrow, eArrowState state) {
    constexpr const char* tracks[] = {"inactive", "inactive_tap", "active", "active_tap", "set_inactive"};
    arrow.state = state;
    arrow.node->stopAllActions();
    Playing playing = act(arrow.node, tracks[state]);
    if (state != InactiveTapped && state != ActiveTapped) return;
    playing.then([this, &arrow, state] {
        if (arrow.state == state) switchArrowState(arrow, state == ActiveTapped ? Active : Inactive);
    });
}

void MGSynthesizer::updateArrows() {
    for (sArrow& arrow : arrows_) {
        if (flasks_.canPour(arrow.source, arrow.target)) switchArrowState(arrow, Active);
        else if (arrow.state != InactiveTapped) switchArrowState(arrow, Inactive);
    }
    updateMainScale();
}

// --- Pouring. The source sinks at once; the target rises when the tubes say that the water has arrived.

void MGSynthesizer::pourWater(eFlaskType source, eFlaskType target) {
    if (!flasks_.pour(source, target)) return;
    saveFlasksState();
    if (!pourTarget_) runWaterTransitionAnim(source, target);
    if (checkWinCondition() && hud()) hud()->lockGuiElements();
}

void MGSynthesizer::runWaterTransitionAnim(eFlaskType source, eFlaskType target) {
    pourTarget_ = target;
    lockTouches();
    runFlaskWaterLevelChangeAnim(source);
    act("anim_run", getPourName(source, target));
}

void MGSynthesizer::onNodeCallStrAction(Node*, const std::string& text) {
    for (const eFlaskType type : flaskTypes)
        if (text == flaskInfos[type].side + "_water_rise") runFlaskWaterLevelChangeAnim(type);
}

void MGSynthesizer::runFlaskWaterLevelChangeAnim(eFlaskType type) {
    Node *water = getWater(type), *marker = getLevelMarker(type);
    if (!water || !marker || std::exchange(levelMoves_[type], true)) return;
    const auto move = engine::moveTo(levelDuration_, {water->getPositionX(), marker->getPositionY()});
    water->runAction(engine::sequence(engine::eased(engine::Ease::QuadraticOut, move), engine::call([this, type] { onFlaskWaterLevelChangeAnimFinished(type); })));
    play(water, "action").thenLoop("idle");
    playSound(flaskInfos[type].sound);
}

void MGSynthesizer::onFlaskWaterLevelChangeAnimFinished(eFlaskType type) {
    levelMoves_[type] = false;
    updateFlaskScaleState(type);
    if (type == Center) updateMainScale();
    if (type == pourTarget_) onWaterTransitionAnimFinished();
}

void MGSynthesizer::onWaterTransitionAnimFinished() {
    pourTarget_.reset();
    unlockTouches();
    updateArrows();
    if (checkWinCondition()) startFinalSequence();
}

// --- Scales

void MGSynthesizer::updateFlaskScaleState(eFlaskType type) {
    const Node* scale = getFlaskPart(type, "scale");
    if (!scale) return;
    for (const auto& graduation : scale->getChildren()) {
        Node *number = graduation->getChildByName("number"), *line = graduation->getChildByName("scale"), *highlight = graduation->getChildByName("scale_under");
        if (!number || !line || !highlight) continue;
        const int value = engine::toInt(graduation->getName());
        const bool isLevel = value == flasks_.levels[type], isTarget = type == Center && value == finalLevel_;
        highlight->setVisible(isLevel || isTarget);
        if (isTarget && !isLevel) continue;
        for (Node* part : {number, line}) part->setColor(isLevel ? waterColor_ : baseColor_);
    }
}

void MGSynthesizer::updateMainScale() {
    const int level = flasks_.levels[Center], side = (level > finalLevel_) - (level < finalLevel_);
    if (side > 0) onceOverfilled.set();
    if (std::exchange(shownSide_, side) != side) updatePointers();

    Node *label = nodeOf("progress_label"), *water = nodeOf("progress_clipper/water"), *marker = nodeOf("progress_clipper/" + std::to_string(level));
    writeNumber(label, level);
    if (label && side == 0) label->setColor(finalColor_);
    if (water && marker) water->setPosition(marker->getPosition());
}

void MGSynthesizer::updatePointers() {
    for (const auto& [which, side] : {std::pair<std::string, int>("upper", 1), {"lower", -1}}) {
        const std::string name = "progress_arrow_" + which;
        Node *pointer = nodeOf(name), *place = nodeOf("arrow_" + which + "_pos");
        if (!pointer || !place) continue;
        stop(name, "action");
        pointer->setOpacity(255);
        pointer->setPosition(place->getPosition());
        pointer->setVisible(side == shownSide_);
        if (side == shownSide_) act(name, "action");
    }
}

// --- The end

void MGSynthesizer::runMGSkipBehavior() {
    if (checkWinCondition()) return;
    if (hud()) hud()->lockGuiElements();
    bool poured = false;
    for (const eFlaskType other : {Left, Right}) {
        const int need = finalLevel_ - flasks_.levels[Center];
        const eFlaskType source = need > 0 ? other : Center, target = need > 0 ? Center : other;
        if (!flasks_.pour(source, target, std::abs(need))) continue;
        runWaterTransitionAnim(source, target);
        poured = true;
    }
    if (!poured || !checkWinCondition()) startFinalSequence();
}

void MGSynthesizer::startFinalSequence() {
    lockTouches();
    if (std::exchange(finishing_, true)) return;
    lockMainGui();
    show("open");
    act("open", "action");
    for (sArrow& arrow : arrows_) switchArrowState(arrow, SwitchedOff);
    act("anim_run", "buttons_completed");
    playSound("SYNT_COMPLETE");
    runAfter(finalDelay_, [this] { onFinalDelayFinished(); });
}

void MGSynthesizer::onFinalDelayFinished() {
    if (!isMGSkipping() && !onceOverfilled) achieve("ACH_LAB_ASSISTANT");
    playSound("SYNT_FINISH");
    for (const char* fasteners : {"fasteners_left", "fasteners_right"}) act(fasteners, "move");
    MGCompleteFinishCondition();
    say("BB_11_MG_4", [this] {
        unlockTouches();
        if (hud()) hud()->unlockGuiElements();
        leaveMG();
    });
    reportMetric(eMetricType::MG_SYNTHESIZER_TAP_COUNT, {{"tap_type", "ARROWENABLED"}, {"count", activeTaps.get()}});
    reportMetric(eMetricType::MG_SYNTHESIZER_TAP_COUNT, {{"tap_type", "ARROWDISABLED"}, {"count", inactiveTaps.get()}});
}
