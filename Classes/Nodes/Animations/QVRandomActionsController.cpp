#include "Classes/Nodes/Animations/QVRandomActionsController.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Nodes/GameAdapters.h"
#include "Classes/Nodes/QVRandomHelper.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

#include <cfloat>
#include <cmath>

using engine::Rect;
using engine::Vec2;

namespace {

constexpr int nextPickTag = 1, mostAttempts = 300;

bool isActionTrack(const std::string& track) { return track.find("action") != std::string::npos; }

float anyBetween(float from, float to) { return std::lerp(from, to, engine::randomFloat()); }

template <class Item> Item& anyOf(std::vector<Item>& items) { return items[engine::randomInt(0, static_cast<int>(items.size()) - 1)]; }

float getPolyArea(const BGDPoly& poly) {
    double twice = 0;
    for (size_t i = 0; i < poly.size(); ++i) twice += poly[i].cross(poly[(i + 1) % poly.size()]);
    return static_cast<float>(std::abs(twice) / 2);
}

Rect boxAround(const BGDPoly& poly) {
    Rect box(poly.front(), {});
    for (const Vec2& point : poly) box = box.unionWith({point, {}});
    return box;
}

} // namespace

QVRandomActionsController::QVRandomActionsController() {
    for (Goal* goal : {&enableGoal_, &disableGoal_}) goal->setConditionsChecker(&StoryLine::getInstance());
}

QVRandomActionsController::~QVRandomActionsController() {
    for (const sRandomActionNodeInfo& actor : actors_) actor.node->clearNodeExtListener();
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->delMainGuiListener(this);
}

void QVRandomActionsController::setMinDelay(float seconds) {
    if (seconds > FLT_EPSILON) minDelay_ = seconds;
}

void QVRandomActionsController::setMaxDelay(float seconds) {
    if (seconds > FLT_EPSILON) maxDelay_ = seconds;
}

void QVRandomActionsController::onNodeSetup() {
    for (const auto& child : getChildren()) {
        const NModuleActionTracks* module = BGDHelper::getModuleActionTracks(child.get(), false);
        if (!module) continue;
        sRandomActionNodeInfo actor{child, {}, {}, {child->getScaleX(), child->getScaleY()}};
        for (const auto& [name, track] : module->getActionsTracksMap())
            if (isActionTrack(name)) actor.tracks.push_back(name);
        if (actor.tracks.empty()) continue;
        actors_.push_back(std::move(actor));
        child->setNodeExtListener(this);
    }
    initPolies();

    if (isActiveInStory()) return runRandomTrackAfterDelay(startDelay_);
    IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    if (hud && MemoriesManager::getInstance().isMemTransitionRunning()) hud->addMainGuiListener(this);
}

void QVRandomActionsController::initPolies() {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(this, false);
    hasPolygons_ = polygons;
    if (!polygons) return;
    polygons->convertPercentToOriginalPolyMap(true);
    for (const auto& [name, poly] : polygons->getPolyMap()) {
        if (poly.empty()) continue;
        const Rect box = boxAround(poly);
        if (name == "POLY_START") {
            startBox_ = box;
            continue;
        }
        areas_.push_back({poly, box});
        areaWeights_.push_back(randomX_ && randomY_ ? getPolyArea(poly) : randomX_ ? box.size.width : box.size.height);
    }
}

// --- The story

bool QVRandomActionsController::isActiveInStory() const {
    if (!hasBegun()) return false;
    return getDisableGoalExpression().empty() || (!disableGoal_.isReached() && !MemoriesManager::getInstance().isMemTransitionRunning());
}

bool QVRandomActionsController::checkTopicalityForStoryLine() {
    if (disableGoal_.isReached()) return false;
    setVisible(hasBegun());
    if (!hasBegun() || !getDisableGoalExpression().empty()) StoryLine::getInstance().addStoryLineListener(this);
    return true;
}

void QVRandomActionsController::onStoryPointReached(const std::string& point) {
    if (point != getEnableGoalExpression() && point != getDisableGoalExpression()) return;
    if (hasBegun() && (getDisableGoalExpression().empty() || disableGoal_.isReached())) {
        StoryLine::getInstance().delStoryLineListener(this);
        if (current_) BGameManager::getInstance()->getBGDManager()->stopActionTrack(current_->node.get(), std::exchange(current_->runningTrack, {}));
        stopAllActionsByTag(nextPickTag);
    }
    setVisible(isActiveInStory());
    if (isVisible()) runRandomTrackAfterDelay(startDelay_);
}

void QVRandomActionsController::onTransitionEffectHideBegin(const std::string& transitionID) {
    if (transitionID == "TT_MEM_START" || transitionID == "TT_MEM_END") runRandomTrackAfterDelay(startDelay_);
}

// --- Acting

void QVRandomActionsController::stopRandomActionsLogic() {
    current_ = nullptr;
    stopAllActionsByTag(nextPickTag);
}

void QVRandomActionsController::resumeRandomActionsLogic() {
    if (!current_ && hasBegun() && !disableGoal_.isReached()) runRandomTrackAfterDelay(anyBetween(minDelay_, maxDelay_));
}

void QVRandomActionsController::setFixedActionNode(const std::string& name) {
    const auto found = std::ranges::find(actors_, name, [](const sRandomActionNodeInfo& actor) { return actor.node->getName(); });
    if (found != actors_.end()) fixed_ = &*found;
}

void QVRandomActionsController::runRandomTrackAfterDelay(float seconds) {
    stopAllActionsByTag(nextPickTag);
    runAction(engine::sequence(engine::delay(seconds), engine::call([this] { runRandomTrack(); })))->setTag(nextPickTag);
}

QVRandomActionsController::sRandomActionNodeInfo* QVRandomActionsController::pickActor() {
    if (fixed_ || actors_.empty()) return fixed_;
    if (actors_.size() <= 2) return &actors_.front();
    sRandomActionNodeInfo* picked = nullptr;
    do picked = &anyOf(actors_);
    while (picked == current_);
    return picked;
}

void QVRandomActionsController::runRandomTrack() {
    sRandomActionNodeInfo* actor = pickActor();
    if (!actor || !hasPolygons_) return;
    current_ = actor;
    setupRandomPosition(*actor->node);
    setupRandomScale(*actor);
    actor->runningTrack = anyOf(actor->tracks);
    BGameManager::getInstance()->getBGDManager()->playActionTrack(actor->node.get(), actor->runningTrack);
}

void QVRandomActionsController::onNodeExtActionTrackCompleted(NodeExt* node, const std::string& track) {
    if (!current_ || current_->node.get() != node || !isActionTrack(track)) return;
    current_->runningTrack.clear();
    if (isActiveInStory()) runRandomTrackAfterDelay(anyBetween(minDelay_, maxDelay_));
}

Vec2 QVRandomActionsController::randomPlaceIn(const Rect& box, Vec2 place) const {
    if (randomX_) place.x = anyBetween(box.minX(), box.maxX());
    if (randomY_) place.y = anyBetween(box.minY(), box.maxY());
    return place;
}

void QVRandomActionsController::setupRandomPosition(Node& actor) {
    if (!randomX_ && !randomY_) return;
    if (startBox_) return actor.setPosition(randomPlaceIn(*std::exchange(startBox_, std::nullopt), actor.getPosition()));
    if (areas_.empty()) return;
    const Area& area = areas_[QVRandomHelper::getRandomDiscrete(areaWeights_.begin(), areaWeights_.end())];
    Vec2 place;
    for (int attempt = 0; attempt < mostAttempts; ++attempt) {
        place = randomPlaceIn(area.box, actor.getPosition());
        if (BCommonHelper::pnpoly(area.poly, place)) break;
    }
    actor.setPosition(place);
}

void QVRandomActionsController::setupRandomScale(const sRandomActionNodeInfo& actor) {
    if (scaleMode_ == RSM_NONE) return;
    Vec2 factor;
    for (int attempt = 1; attempt < mostAttempts; ++attempt) {
        factor = {anyBetween(minScale_, maxScale_), anyBetween(minScale_, maxScale_)};
        if (std::abs(factor.x - lastScale_.x) >= scaleOffset_ && std::abs(factor.y - lastScale_.y) >= scaleOffset_) break;
    }
    if (scaleMode_ == RSM_BOTH_PROPORTIONALLY) factor.x = factor.y;
    if (scaleMode_ != RSM_Y_ONLY) actor.node->setScaleX((lastScale_.x = factor.x) * actor.initialScale.x);
    if (scaleMode_ != RSM_X_ONLY) actor.node->setScaleY((lastScale_.y = factor.y) * actor.initialScale.y);
}

// --- In views

namespace {

using Controller = QVRandomActionsController;

const ParamIds allControllerParams{8, 7, 6, 5, 4, 3, 2, 1, 0, 9, 10, 11};
const NTypeInfo controllerInfo{
    .type = NT_RANDOM_ACTIONS_CONTROLLER, .name = "QVRandomActionsController", .schema = {NT_RANDOM_ACTIONS_CONTROLLER, NT_NODE},
    .edit = allControllerParams, .save = allControllerParams, .crossTarget = allControllerParams,
};
const std::vector<NParam<Controller>> controllerParams{
    param("start_delay", 0.0f, &Controller::setStartDelay, &Controller::getStartDelay),
    param("min_delay", 0.0f, &Controller::setMinDelay, &Controller::getMinDelay),
    param("max_delay", 0.0f, &Controller::setMaxDelay, &Controller::getMaxDelay),
    param("rand_pos_x", true, &Controller::setIsRandomX, &Controller::isRandomX),
    param("rand_pos_y", true, &Controller::setIsRandomY, &Controller::isRandomY),
    listParam("rand_scale_mode", Controller::RSM_NONE, &Controller::setRandomScaleMode, &Controller::getRandomScaleMode,
              {{"NONE", 0}, {"X_ONLY", 1}, {"Y_ONLY", 2}, {"BOTH", 3}, {"BOTH_PROPORTIONALLY", 4}}),
    param("min_random_scale", 0.0f, &Controller::setMinRandomScale, &Controller::getMinRandomScale),
    param("max_random_scale", 0.0f, &Controller::setMaxRandomScale, &Controller::getMaxRandomScale),
    param("scale_offset", 0.0f, &Controller::setScaleOffset, &Controller::getScaleOffset),
    param("enable_sp", "", &Controller::setEnableGoalExpression, &Controller::getEnableGoalExpression),
    param("disable_sp", "", &Controller::setDisableGoalExpression, &Controller::getDisableGoalExpression),
    param("stop_on_cs", true, &Controller::setStopOnCS, &Controller::isStopOnCS),
};

class NAQVRandomActionsController : public NAGameNode<Controller> {
public:
    NAQVRandomActionsController() : NAGameNode(controllerInfo, controllerParams) {}
};
const GameNodeAdapter<NAQVRandomActionsController> controllerAdapter;

} // namespace
