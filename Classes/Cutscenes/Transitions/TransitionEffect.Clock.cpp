#include "Classes/Cutscenes/Transitions/TransitionEffect.h"

#include "Classes/Cutscenes/Transitions/ClockRoll.h"
#include "Classes/Gui/NodeHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/scene/Protocols.h"

using engine::Node;
using engine::RefPtr;

namespace {

// The three labels of a wheel take turns: each comes down from the top, passes the centre, and is carried back up unseen.
enum ePosType { PosTop, PosCenter, PosBottom };

std::string labelPath(ClockRoll::eTimeType wheel, int place) {
    constexpr const char *wheels[] = {"m_units", "m_dozens", "h_units", "h_dozens"}, *labels[] = {"time_top", "time_center", "time_bottom"};
    return std::string("small_header|") + wheels[wheel] + "|" + labels[place];
}

RefPtr<engine::FiniteTimeAction> showDigit(int digit) {
    return engine::callWithNode([digit](Node& node) {
        if (auto* label = dynamic_cast<engine::LabelProtocol*>(&node)) label->setString(std::to_string(digit));
    });
}

RefPtr<engine::IntervalAction> rollLabel(int startPlace, const std::array<engine::Vec2, 3>& places, const std::vector<int>& digits, float step, float firstStep) {
    engine::Sequence::Actions steps;
    int place = startPlace;
    for (const int digit : digits) {
        const float seconds = steps.empty() ? firstStep : step;
        if (place == PosTop) steps.push_back(engine::sequence(showDigit(digit), engine::moveTo(seconds, places[PosCenter])));
        if (place == PosCenter) steps.push_back(engine::sequence(engine::moveTo(seconds, places[PosBottom]), showDigit(digit)));
        if (place == PosBottom) steps.push_back(engine::sequence(showDigit(digit), engine::delay(seconds), engine::place(places[PosTop])));
        place = (place + 1) % 3;
    }
    return engine::eased(engine::Ease::SineInOut, engine::Sequence::create(steps));
}

} // namespace

void TransitionEffect::setUpClock() {
    const ClockRoll roll(info_.time, info_.increaseValue);
    for (const ClockRoll::eTimeType wheel : ClockRoll::wheels)
        for (const int place : {PosTop, PosCenter, PosBottom}) setLabelText(labelPath(wheel, place), std::to_string(roll.startDigit(wheel)));
}

void TransitionEffect::rollClock() {
    const ClockRoll roll(info_.time, info_.increaseValue);
    Node* rolling = nullptr;
    for (const ClockRoll::eTimeType wheel : ClockRoll::wheels) {
        const std::vector<int> digits = roll.digits(wheel, info_.animationDuration);
        std::array<Node*, 3> labels;
        for (const int place : {PosTop, PosCenter, PosBottom}) labels[place] = NodeHelper::getChild(labelPath(wheel, place), this);
        if (digits.empty() || std::ranges::count(labels, nullptr) > 0) continue;

        const std::array places{labels[PosTop]->getPosition(), labels[PosCenter]->getPosition(), labels[PosBottom]->getPosition()};
        const float step = info_.animationDuration / static_cast<float>(digits.size());
        // An hour before midnight the tens have little time left.
        const float firstStep = wheel == ClockRoll::HOUR_TENS && roll.startHour() == 23 ? step / 3 : step;
        for (const int place : {PosTop, PosCenter, PosBottom}) labels[place]->runAction(rollLabel(place, places, digits, step, firstStep));
        rolling = labels[PosCenter];
    }
    switchHeadersWithClock(roll);

    if (!rolling) return noticeAfter(0, "increase_time");
    // On a label, to stand still when the wheels do.
    rolling->runAction(engine::sequence(engine::delay(info_.animationDuration), engine::call([this] { onNodeExtActionTrackCompleted(this, "increase_time"); })));
}

void TransitionEffect::switchHeadersWithClock(const ClockRoll& roll) {
    engine::Spawn::Actions switches;
    const auto change = [&](float moment, const char* header, std::string& currentID, const std::string& nextID) {
        if (nextID.empty()) return;
        switches.push_back(engine::sequence(engine::delay(moment), engine::call([this, header, from = std::exchange(currentID, nextID), nextID] {
            switchHeader(header, from, nextID);
        })));
    };

    std::string day = info_.labelDayOfWeek, timeOfDay = info_.labelTimesOfDay;
    const std::vector<ClockRoll::Crossing> crossings = roll.crossings();
    for (size_t i = 0; i < std::min(crossings.size(), info_.switchValues.size()); ++i) {
        const float moment = crossings[i].progress * info_.animationDuration;
        change(moment, "mid_header", timeOfDay, info_.switchValues[i].labelTimesOfDay);
        if (crossings[i].isMidnight) change(moment, "big_header", day, info_.switchValues[i].labelDayOfWeek);
    }
    if (!switches.empty()) runAction(engine::eased(engine::Ease::SineInOut, engine::Spawn::create(std::move(switches))));
}

void TransitionEffect::switchHeader(const std::string& header, const std::string& fromID, const std::string& toID) {
    Node* conveyor = NodeHelper::getChild(header + "|clipper|convar", this);
    if (!conveyor) return;
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    views.stopActionTrack(getChildByName(header), "move_up");
    conveyor->stopAllActions();
    conveyor->setAnchorPoint({0, 0});
    setHeaderLabels(header, fromID, toID);
    views.playActionTrack(getChildByName(header), "move_up");
}
