/*
 * Works out how far the room must scroll to show a set of points, and runs that scroll as a hint
 * component. World positions are turned into the room's space and kept as a left and a right
 * border, from which calcShift gets the distance. The borders have to be in before the start,
 * which reads them once. The parallaxer reports the end of the move through its listener call, and
 * onCleanup takes back the lock and the listener.
 */
#include "Classes/Hints/SceneAlignmentComp.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Hints/CloseOpenedCUComp.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"

using engine::Vec2;

SessionParallaxerNode* SceneAlignmentComp::getParallaxer() { return getGameSession() ? getGameSession()->getSessionParallaxer() : nullptr; }

HintVisualComponentBase::Ptr SceneAlignmentComp::bringIntoView(const GameContainer& container, std::vector<Vec2> points, float middleX) {
    const Ptr closing = container.isCloseupOpened() ? CloseOpenedCUComp::create(container) : nullptr;
    const SessionParallaxerNode* parallaxer = getParallaxer();
    if (!parallaxer) return closing;

    const float offset = DataManager::getInstance().getGameMainInfo().hintZoneHorizontalOffset;
    for (Vec2& point : points) {
        // The one middle decides for all the points: left of the view's centre they are pushed
        // further left, otherwise further right, so that the scroll goes past them by the offset.
        // The clamp then keeps them within the session's bounds.
        point.x += middleX < parallaxer->getSessionVisibleRect().midX() ? -offset : offset;
        getGameSession()->clampWorldPositionToSessionBounds(point);
    }
    const auto alignment = create();
    alignment->addAlignmentPoints(points);
    // Behind a close-up the room leans towards the player: what is in view shows only afterwards.
    if (!closing && !alignment->isNeedAlignment()) return nullptr;
    alignment->addPrecedingComponent(closing);
    return alignment;
}

// With 0 to 1000 visible, 1100 to 1200 gives -200, since the right edge is nearer than the left
// one at -1100. 200 to 1400 is too wide and gives 500 - 800 = -300.
float SceneAlignmentComp::calcShift(const engine::Rect& visible, float left, float right) {
    if (left >= visible.minX() && right <= visible.maxX()) return 0;
    if (right - left > visible.size.width) return visible.midX() - (left + right) / 2;
    const float toRightEdge = visible.maxX() - right, toLeftEdge = visible.minX() - left;
    return std::abs(toRightEdge) < std::abs(toLeftEdge) ? toRightEdge : toLeftEdge;
}

void SceneAlignmentComp::addAlignmentPointXPos(float worldX) {
    if (const GameSession* session = getGameSession()) addBorder(session->convertToNodeSpace({worldX, 0}).x);
}

void SceneAlignmentComp::addAlignmentPoints(std::span<const Vec2> worldPoints) {
    for (const Vec2& point : worldPoints) addAlignmentPointXPos(point.x);
}

void SceneAlignmentComp::addAlignmentOf(const SceneAlignmentComp& other) {
    // These are in the room's space already and must not be converted again.
    for (const float x : other.getBorederPointsXPos()) addBorder(x);
}

void SceneAlignmentComp::addBorder(float x) {
    // Holds nothing, a single value, or the lowest and the highest in that order, so front and
    // back are the two borders in either filled case.
    borders_ = borders_.empty() ? std::vector{x} : std::vector{std::min(borders_.front(), x), std::max(borders_.back(), x)};
}

float SceneAlignmentComp::calcSceneAlignmentShift() const {
    const SessionParallaxerNode* parallaxer = getParallaxer();
    return parallaxer && !borders_.empty() ? calcShift(parallaxer->getSessionVisibleRect(), borders_.front(), borders_.back()) : 0;
}

void SceneAlignmentComp::onStartExecuting() {
    moving_ = getParallaxer();
    if (!moving_) return onFinishExecuting();
    lockMainGui();
    moving_->stopParallaxMove();
    // Comes after the stop, so that nothing the old move reports can finish this component, and
    // before the new move, which may end within the call.
    moving_->addSessionParallaxerNodeListener(this);
    moving_->sessionParallaxMoveWithDelta(calcSceneAlignmentShift());
    if (!moving_) return; // a very short move is over already
    moving_->setInterpolationType(SessionParallaxerNode::LINEAR);
    // Stays empty if the move ended at once; onCleanup then leaves the time scale alone.
    savedTimeScale_ = moving_->getParallaxerTimeScale();
    moving_->setParallaxerTimeScale(6);
}

void SceneAlignmentComp::onCleanup() {
    unlockMainGui();
    // Emptying moving_ is also how onStartExecuting learns that the move is over.
    const auto parallaxer = std::exchange(moving_, nullptr);
    if (!parallaxer) return;
    parallaxer->delSessionParallaxerNodeListener(this);
    parallaxer->setInterpolationType(SessionParallaxerNode::EASE_OUT);
    if (savedTimeScale_) parallaxer->setParallaxerTimeScale(*savedTimeScale_);
}
