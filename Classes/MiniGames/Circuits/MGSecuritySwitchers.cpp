#include "Classes/MiniGames/Circuits/MGSecuritySwitchers.h"

#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Instants.h"
#include "engine/core/Text.h"

#include <algorithm>

using namespace sessions;

namespace {

const SceneLogic<MGSecuritySwitchers> securitySwitchers{"MG_SECURITY_SWITCHERS", {"DEFAULT"}};

float travelTime(float way, float speed) { return speed > 0 ? std::abs(way) / speed : 0; }

} // namespace

// --- Opening

void MGSecuritySwitchers::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    listenToTouches("background", {
        .began = [this](Touch& touch) { return onTouchBegan(touch); },
        .moved = [this](Touch& touch) { onTouchMoved(touch); },
        .ended = [this](Touch& touch) { onTouchEnded(touch); },
        .swallows = false,
    });
    initMGConfig();
    initSwitchers();
    initRelays();
    updateRelays(false);
}

void MGSecuritySwitchers::initMGConfig() {
    rotationSpeed_ = setting("rotation_degrees_per_second").value().getFloat();
    dragThreshold_ = setting("drag_threshold").value().getFloat() * screenSize().height;
    sliderMoveSpeed_ = setting("slider_move_speed").value().getFloat() * screenSize().height;
    if (const Setting quiet = setting("move_sound_break_time"); quiet.exists()) moveSoundBreakTime_ = quiet.value().getFloat();
}

void MGSecuritySwitchers::initSwitchers() {
    if (!param("switchers").is<BValue::Map>()) return;
    for (const auto& [key, value] : param("switchers").value().getValueMap()) {
        const Setting entry(value);
        sSwitcher& switcher = switchers_.emplace_back(sSwitcher{std::to_string(engine::toInt(key))});
        const std::string line = "line_" + switcher.id;
        switcher.lineNode = nodeOf(line);
        switcher.slider = nodeOf(line + "/slider");
        switcher.indLeft = nodeOf(line + "/ind_left");
        switcher.indRight = nodeOf(line + "/ind_right");
        if (const Node* bounds = nodeOf(line + "/slider_bounds"); bounds && switcher.slider) {
            const engine::Rect travel = bounds->getBoundingBox();
            const float half = switcher.slider->getContentSize().width / 2;
            switcher.leftX = travel.minX() + half;
            switcher.middleX = travel.midX();
            switcher.rightX = std::max(switcher.leftX, travel.maxX() - half);
        }
        entry["energy_amount"].into(switcher.energy);
        switcher.side = getSideByString(entry["start_side"].valueOr<std::string>(""));
        switcher.finalSide = getSideByString(entry["final_side"].valueOr<std::string>(""));
        const int saved = profile().getSessionInt("SWITCHER_" + switcher.id, switcher.side);
        switchSwitcher(switcher, saved == SIDE_LEFT ? SIDE_LEFT : saved == SIDE_RIGHT ? SIDE_RIGHT : SIDE_NONE, false, false);
    }
}

void MGSecuritySwitchers::initRelays() {
    for (const std::string side : {"left", "right"}) {
        const Setting entry = param("relays")[side];
        if (!entry.is<BValue::Map>()) continue;
        sRelay& relay = relays_[getSideByString(side)];
        relay.arrow = nodeOf("display_" + side + "/arrow");
        relay.mainIndicator = nodeOf("main_ind_" + side);
        Node *lowest = nodeOf("display_" + side + "/arrow_min"), *highest = nodeOf("display_" + side + "/arrow_max");
        float maxAngle = 0;
        if (relay.arrow && lowest && highest) {
            relay.minAngle = lowest->getRotation();
            maxAngle = highest->getRotation();
            lowest->removeFromParent();
            highest->removeFromParent();
        }
        if (int least = 0, most = 0; entry["min_energy"].into(least) && entry["max_energy"].into(most) && least != most)
            relay.anglePerEnergy = (maxAngle - relay.minAngle) / static_cast<float>(most - least);
        entry["final_energy"].into(relay.finalEnergy);
        if (entry["dead_zone_min"].into(relay.deadZoneMin)) relay.deadZoneMin += relay.finalEnergy;
        if (entry["dead_zone_max"].into(relay.deadZoneMax)) relay.deadZoneMax += relay.finalEnergy;
    }
}

// --- The switches

bool MGSecuritySwitchers::onTouchBegan(const Touch& touch) {
    const auto found = std::ranges::find_if(switchers_, [&](const sSwitcher& switcher) {
        return switcher.slider && switcher.slider->getBoundingBox().contains(switcher.lineNode->convertToNodeSpace(touch.location));
    });
    draggedSwitcher_ = found == switchers_.end() ? nullptr : &*found;
    dragging_ = false;
    return draggedSwitcher_;
}

void MGSecuritySwitchers::onTouchMoved(const Touch& touch) {
    if (!draggedSwitcher_) return;
    if (!dragging_) {
        dragging_ = touch.location.distance(touch.start) > dragThreshold_;
        return;
    }
    sSwitcher& switcher = *draggedSwitcher_;
    const float step = switcher.lineNode->convertToNodeSpace(touch.location).x - switcher.lineNode->convertToNodeSpace(touch.location - touch.delta()).x;
    const float x = std::clamp(switcher.slider->getPositionX() + step, switcher.leftX, switcher.rightX);
    switcher.slider->setPositionX(x);
    const eSide side = x <= switcher.leftX ? SIDE_LEFT : x >= switcher.rightX ? SIDE_RIGHT : SIDE_NONE;
    if (side != switcher.side) switchSwitcher(switcher, side, side != SIDE_NONE, true);
}

void MGSecuritySwitchers::onTouchEnded(const Touch& touch) {
    sSwitcher* switcher = std::exchange(draggedSwitcher_, nullptr);
    if (!switcher) return;
    const bool goesRight = dragging_ ? switcher->lineNode->convertToNodeSpace(touch.location).x > switcher->middleX : switcher->side == SIDE_LEFT;
    const eSide side = goesRight ? SIDE_RIGHT : SIDE_LEFT;
    switchSwitcher(*switcher, side, true, side != switcher->side);
    updateRelays(true);
}

void MGSecuritySwitchers::switchSwitcher(sSwitcher& switcher, eSide side, bool animate, bool animateLamps) {
    if (!switcher.slider || !switcher.indLeft || !switcher.indRight) return;
    if (side != SIDE_NONE) {
        if (animate) moveSlider(switcher, side);
        else switcher.slider->setPositionX(side == SIDE_LEFT ? switcher.leftX : switcher.rightX);
        const std::string manner = animateLamps ? "" : "set_";
        act(switcher.indLeft, manner + (side == SIDE_LEFT ? "green" : "red"));
        act(switcher.indRight, manner + (side == SIDE_RIGHT ? "green" : "red"));
    }
    if (animate && side != switcher.side) moveCount.set(moveCount + 1);
    switcher.side = side;
    profile().setSessionInt("SWITCHER_" + switcher.id, side);
}

void MGSecuritySwitchers::moveSlider(const sSwitcher& switcher, eSide side) {
    const Vec2 end(side == SIDE_LEFT ? switcher.leftX : switcher.rightX, switcher.slider->getPositionY());
    const std::string click = side == switcher.side ? "" : "MG_SECURITY_SWITCH_SWITCH" + switcher.id + (side == SIDE_LEFT ? "_L" : "_R");
    addTouchLock();
    switcher.slider->runAction(engine::sequence(engine::moveTo(travelTime(end.x - switcher.slider->getPositionX(), sliderMoveSpeed_), end), engine::call([this, click] {
        delTouchLock();
        if (!click.empty()) playMGSoundWithBreak(click);
    })));
}

// A skip throws many switches at once, and only one of them is heard.
void MGSecuritySwitchers::playMGSoundWithBreak(Name sound) {
    if (!std::exchange(soundsMuted_, isMGSkipping())) playSoundSparingly(sound, moveSoundBreakTime_);
}

// --- The relays

// Nearly right must not look right.
int MGSecuritySwitchers::sRelay::getShownEnergy(int energy) const {
    if (energy < deadZoneMin || energy > deadZoneMax || energy == finalEnergy) return energy;
    return energy - deadZoneMin < deadZoneMax - energy ? deadZoneMin : deadZoneMax;
}

void MGSecuritySwitchers::turnArrow(const sRelay& relay, int energy, bool animate) {
    const float angle = relay.minAngle + relay.anglePerEnergy * static_cast<float>(relay.getShownEnergy(energy));
    stop(relay.arrow, "idle");
    if (!animate) {
        relay.arrow->setRotation(angle);
        act(relay.arrow, "idle");
        return;
    }
    const float way = angle - relay.arrow->getRotation();
    addTouchLock();
    relay.arrow->runAction(engine::sequence(engine::rotateBy(travelTime(way, rotationSpeed_), way), engine::callWithNode([this](Node& arrow) {
        act(&arrow, "idle");
        delTouchLock();
    })));
}

void MGSecuritySwitchers::updateRelays(bool animate) {
    bool won = true;
    for (const auto& [side, relay] : relays_) {
        int energy = 0;
        for (const sSwitcher& switcher : switchers_) energy += switcher.side == side ? switcher.energy : 0;
        if (relay.arrow) turnArrow(relay, energy, animate);
        if (!relay.mainIndicator) continue;
        act(relay.mainIndicator, std::string(animate ? "" : "set_") + (energy == relay.finalEnergy ? "green" : "red"));
        won &= energy == relay.finalEnergy;
    }
    if (!won) return;
    MGCompleteFinishCondition();
    if (!isMGSkipping()) reportMoveCountMetric();
    runFinalSequence();
}

// --- The end

void MGSecuritySwitchers::runFinalSequence() {
    if (std::exchange(ending_, true)) return;
    lockTouches();
    act("background", "final").then([this] { showClosingText(); });
}

void MGSecuritySwitchers::onNodeCallStrAction(Node* node, const std::string& text) {
    if (node && node->getName() == "background" && text == "show_bbt") showClosingText();
}

void MGSecuritySwitchers::showClosingText() {
    if (!std::exchange(closingTextShown_, true)) say("BB_21_MG_1", [this] { runAfter(1, leaving()); });
}

void MGSecuritySwitchers::runMGSkipBehavior() {
    reportMoveCountMetric();
    for (sSwitcher& switcher : switchers_)
        if (switcher.side != switcher.finalSide) switchSwitcher(switcher, switcher.finalSide, true, true);
    updateRelays(true);
    runFinalSequence();
}
