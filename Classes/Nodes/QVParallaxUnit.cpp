#include "Classes/Nodes/QVParallaxUnit.h"

#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/scenes/BScene.h"

#include <cmath>

QVParallaxUnit::eLimitSide QVParallaxUnit::getLimitSideFromString(std::string_view name) { return name == "LEFT" ? LEFT : name == "RIGHT" ? RIGHT : NO_LIMIT; }

std::string QVParallaxUnit::getStringFromLimitSide(eLimitSide side) {
    switch (side) {
    case NO_LIMIT: return "NO_LIMIT";
    case LEFT: return "LEFT";
    case RIGHT: return "RIGHT";
    }
    return {};
}

void QVParallaxUnit::setSmoothStartRelativeZone(float zone) {
    if (zone >= 0 && zone <= 1) smoothZone_ = zone;
}

std::optional<float> QVParallaxUnit::screenEdge() const {
    const BScene* scene = SceneHelper::getCurrentScene();
    if (!scene || !node_.getParent()) return std::nullopt;
    const float edge = scene->convertToWorldSpace({side_ == RIGHT ? scene->getContentSize().width : 0, 0}).x;
    return node_.getParent()->convertToNodeSpace({edge, 0}).x;
}

// As if it weren't scaled: layers were laid out by that.
float QVParallaxUnit::distanceToOwnEdge() const { return ((side_ == RIGHT ? 1 : 0) - node_.getAnchorPoint().x) * node_.getContentSize().width; }

void QVParallaxUnit::initUnit(float factor, float limitDistance) {
    if (!screenEdge() || initialised_) return;
    initialised_ = true;
    factor_ = factor;
    nodeStartX_ = node_.getPositionX();
    parentStartX_ = node_.getParent()->getPositionX();
    if (side_ == NO_LIMIT) return;

    // On the screen the node moves with the room and within it.
    const float pace = factor + 1;
    const float smoothWay = direction() * node_.getContentSize().width * smoothZone_;
    parentLimitX_ = parentStartX_ + direction() * limitDistance;
    magnetStartX_ = parentStartX_ + direction() * std::fabs(nodeStartX_ - calcMagenticPosXByScenePos()) / pace;
    smoothStartX_ = magnetStartX_ - smoothWay;
    smoothAmplitude_ = smoothWay * pace;
}

void QVParallaxUnit::setParallaxNodePosX(float x) {
    if (side_ != NO_LIMIT && initialised_) x = smooth_ ? calcPosXWithSmoothEffect() : calcPosXWithMagnitEffect();
    node_.setPositionX(x);
}

bool QVParallaxUnit::hasPassed(float parentX) const { return node_.getParent() && direction() * (node_.getParent()->getPositionX() - parentX) >= 0; }

float QVParallaxUnit::calcPosXByParentOffset() const {
    return node_.getParent() ? nodeStartX_ + factor_ * (node_.getParent()->getPositionX() - parentStartX_) : 0;
}

float QVParallaxUnit::calcMagenticPosXByScenePos() const {
    const auto edge = screenEdge();
    return edge && side_ != NO_LIMIT ? *edge - distanceToOwnEdge() - direction() * juggleShift_ * node_.getContentSize().width : 0;
}

float QVParallaxUnit::calcSmoothOffsetByParentPos() const {
    const float way = parentLimitX_ - smoothStartX_;
    return node_.getParent() && way != 0 ? smoothAmplitude_ * (parentLimitX_ - node_.getParent()->getPositionX()) / way : 0;
}

float QVParallaxUnit::calcPosXWithMagnitEffect() const { return hasPassed(magnetStartX_) ? calcMagenticPosXByScenePos() : calcPosXByParentOffset(); }

float QVParallaxUnit::calcPosXWithSmoothEffect() const {
    return hasPassed(smoothStartX_) ? calcMagenticPosXByScenePos() - calcSmoothOffsetByParentPos() : calcPosXByParentOffset();
}
