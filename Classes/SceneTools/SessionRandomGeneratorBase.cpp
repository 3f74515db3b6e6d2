#include "Classes/SceneTools/SessionRandomGeneratorBase.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Random.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Plane.h"
#include "engine/scene/Stage.h"

#include <cfloat>

using engine::Node;

namespace {

void readCondition(const BValue::Map& params, std::string_view key, Goal& goal) {
    const BValue* expression = valueOf(params, key, BValue::STRING);
    if (!expression) return;
    goal.setConditionsChecker(&StoryLine::getInstance());
    goal.setupCheckedExpression(expression->getString());
}

} // namespace

SessionRandomGeneratorBase::~SessionRandomGeneratorBase() {
    if (BSpineAnimation* animation = getActiveAnimation()) animation->setBSpineAnimationListener(nullptr);
    clearTouchListener();
}

void SessionRandomGeneratorBase::init(GameSession* session, std::vector<sRandomNodeInfo> candidates, const BValue::Map& params) {
    session_ = session;
    candidates_ = std::move(candidates);
    readNumber(params, "start_probability", startProbability_);
    readCondition(params, "enable_sp", enableCondition_);
    readCondition(params, "disable_sp", disableCondition_);
    initInternal(params);
}

void SessionRandomGeneratorBase::readNumber(const BValue::Map& params, std::string_view key, float& number) {
    if (const auto found = params.find(key); found != params.end()) number = found->second.getFloat();
}

void SessionRandomGeneratorBase::startLogic() {
    if (checkStoryCondition()) startLogicInternal();
}

bool SessionRandomGeneratorBase::checkStoryCondition() const {
    return (enableCondition_.getGoalExpression().empty() || enableCondition_.isReached()) && !disableCondition_.isReached();
}

bool SessionRandomGeneratorBase::randomStartProbability() const { return engine::randomFloat() - startProbability_ < FLT_EPSILON; }

void SessionRandomGeneratorBase::callAfter(float seconds, std::function<void()> function) {
    if (!session_) return;
    session_->runAction(engine::sequence(engine::delay(seconds), engine::call([alive = std::weak_ptr(alive_), function = std::move(function)] {
        if (!alive.expired()) function();
    })));
}

// --- Candidates

SessionRandomGeneratorBase::sRandomNodeInfo* SessionRandomGeneratorBase::getRandomNodeInfo() {
    if (candidates_.empty() || !session_) return nullptr;
    sRandomNodeInfo& candidate = candidates_[static_cast<size_t>(engine::randomInt(0, static_cast<int>(candidates_.size()) - 1))];
    // Without a name it stands for a node that the view doesn't have.
    if (!candidate.node && !candidate.nodeInfo.name.empty()) {
        candidate.node = SceneHelper::createNodeWithInfo(candidate.nodeInfo, session_);
        // Its layer has moved along if the room has panned since.
        if (auto* parallaxer = session_->getSessionParallaxer()) parallaxer->actualizePositionForChild(candidate.node.get());
    }
    return &candidate;
}

Node* SessionRandomGeneratorBase::showRandomNode() {
    setActiveNodeInfo(getRandomNodeInfo());
    Node* node = active_ ? active_->node.get() : nullptr;
    if (node) node->setVisible(true);
    return node;
}

void SessionRandomGeneratorBase::setActiveNodeInfo(sRandomNodeInfo* candidate) {
    clearTouchListener();
    active_ = candidate;
    initTouchListener();
}

BSpineAnimation* SessionRandomGeneratorBase::getActiveAnimation() const { return active_ ? dynamic_cast<BSpineAnimation*>(active_->node.get()) : nullptr; }

// --- Taps

void SessionRandomGeneratorBase::initTouchListener() {
    if (!active_ || !active_->node) return;
    touches_ = engine::TouchListener::create();
    touches_->setSwallowing(true);
    touches_->onBegan = [this](engine::Touch& touch, engine::Event&) { return checkTouchPosition(touch.location); };
    touches_->onEnded = touches_->onCancelled = [this](engine::Touch& touch, engine::Event&) {
        if (checkTouchPosition(touch.location)) onActiveNodeTouched(active_, &touch);
    };
    engine::Stage::get().events().add(touches_, *active_->node);
}

void SessionRandomGeneratorBase::clearTouchListener() {
    if (const auto touches = std::exchange(touches_, nullptr); touches && touches->isRegistered()) engine::Stage::get().events().remove(touches.get());
}

bool SessionRandomGeneratorBase::checkTouchPosition(const engine::Vec2& world) const {
    Node* node = active_ ? active_->node.get() : nullptr;
    const auto place = node && node->isVisibleWithAncestors() ? engine::placeOn(*node, world) : std::nullopt;
    if (!place) return false;
    const NModulePolygons* polygons = BGDHelper::getModulePolygons(node, false);
    if (polygons && polygons->isPolyExists("POLY")) return polygons->isPointInPoly("POLY", *place);
    return engine::Rect({}, node->getContentSize()).contains(*place);
}
