#include "Classes/MiniGames/Vents/MGGenie.h"
#include "engine/actions/Changes.h"

namespace {

constexpr int growthTag = 4;

engine::Vec2 worldPosOf(const engine::Node& node) { return node.getParent()->convertToWorldSpace(node.getPosition()); }

} // namespace

void MGGenie::Vent::showWind(bool shown) const {
    for (Node* part : {windNode, windBody, windTip}) part->setVisible(shown);
}

void MGGenie::Vent::setWindLength(float length) const {
    windBody->stopAllActionsByTag(growthTag);
    windBody->setContentSize({windBody->getContentSize().width, std::max(length, 0.0f)});
}

void MGGenie::updateFanState(int fan, eFanState state) {
    Vent& changed = vent(fan);
    changed.state = state;
    if (state == FAN_OFF && touchedFanID_ == fan) touchedFanID_ = -1;
    if (!changed.windNode) return;
    changed.showWind(state != FAN_OFF);
    if (state == FAN_TURNING_ON) createFanActionTurnOn(changed);
    else changed.setWindLength(state == FAN_ON ? maxWindLength_ - changed.tipHeight() : 0);
}

void MGGenie::createFanActionTurnOn(const Vent& growing) {
    if (growing.windBody->getActionByTag(growthTag)) return;
    const engine::Size full(growing.windBody->getContentSize().width, std::max(maxWindLength_ - growing.tipHeight(), 0.0f));
    growing.windBody->runAction(engine::resizeTo(getMovementTime(full.toVec().length()), full))->setTag(growthTag);
}

// The stream ends where its duct does, or is closed.
void MGGenie::updateWindNodeSize(int fan) {
    const VentNetwork::sFan& blowing = network_.fan(fan);
    const std::optional<int> end = network_.getWindEnd(blowing);
    if (!blowing.isOn || !vent(fan).windNode || !monkeyNode_ || !end) return;
    const float length = network_.positionOf(blowing.flowNodes.front()).distance(network_.positionOf(*end)) - vent(fan).tipHeight();
    if (length < maxWindLength_) vent(fan).setWindLength(length);
    else if (length > vent(fan).windBody->getContentSize().height) updateFanState(fan, FAN_TURNING_ON);
}

void MGGenie::updateWindNodes() {
    for (int fan = 0; network_.isFan(fan); ++fan) updateWindNodeSize(fan);
    isMonkeyTouchWind();
}

void MGGenie::onNodeContentSizeChanged(Node* node, const engine::Size&) {
    for (const Vent& each : vents_)
        if (each.windBody == node) each.windTip->setPositionY(node->getBoundingBox().minY());
}

void MGGenie::onNodePositionChanged(Node*, const Vec2&) {
    isMonkeyTouchWind();
    printDebugInfo();
}

// --- The monkey stands in the first wind that reaches her, and cuts it short.

void MGGenie::isMonkeyTouchWind() {
    if (!monkeyNode_) return;
    for (int fan = 0; network_.isFan(fan); ++fan) {
        if (!network_.fan(fan).isOn || !vent(fan).windNode || !network_.isMonkeyInFlow(network_.fan(fan), true)) continue;
        if (worldPosOf(*monkeyNode_).distance(worldPosOf(*vent(fan).windBody)) <= maxWindLength_) return onMonkeyTouchedWind(fan);
    }
    onMonkeyTouchWindEnded();
}

void MGGenie::onMonkeyTouchedWind(int fan) {
    if (touchedFanID_ != fan) onMonkeyTouchWindEnded();
    touchedFanID_ = fan;
    vent(fan).state = FAN_TURNING_ON;
    const float distance = network_.positionOf(network_.fan(fan).flowNodes.front()).distance(monkeyNode_->getPosition());
    vent(fan).setWindLength(std::min(distance - vent(fan).tipHeight(), maxWindLength_) + 0.01f);
}

void MGGenie::onMonkeyTouchWindEnded() {
    if (const int fan = std::exchange(touchedFanID_, -1); fan >= 0) updateWindNodeSize(fan);
}
