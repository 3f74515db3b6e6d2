#include "Classes/Phone/Map/PhoneMapScreen.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Nodes/QVMapLocationNode.h"
#include "Classes/Phone/PhoneViews.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/ui/Button.h"

using namespace engine;
using namespace phone;

namespace {

constexpr const char *havenPoint = "DLG_CH26_D01@END", *vaultPoint = "CS_SYSTEM_GOES_BEEP@END";
constexpr const char* levelNames[] = {"haven_level", "zero_level", "first_level", "second_level"};
constexpr float leastMoveTime = 0.35f;

bool isHavenLevelUnlocked() { return StoryLine::getInstance().isPointReached(havenPoint); }

// As a part of the phone, or the scene would take the catchers for its own.
RefPtr<Node> buildPart(std::vector<std::string> path, const char* name, Node* parent) {
    if (!parent) return nullptr;
    const sBGDNodeInfo* description = BGameManager::getInstance()->getBGDManager()->getNodeInfo(std::move(path), name, "");
    return build(description, GuiManager::getInstance().getGuiLayerByID("UI_PHONE"), parent);
}

float screensIn(const Vec2& way) { return way.length() / ofScreenHeight(1); }

const SessionNode<PhoneMapScreen> phoneMap{"PHONE_MAP"};

} // namespace

PhoneMapScreen::PhoneMapScreen() : AudioProvider(AudioManager::getInstance()), touches_(TouchListener::create()), zoomNode_(ZoomEventListenerNode::create()) {
    StoryLine::getInstance().addStoryLineListener(this);
}

PhoneMapScreen::~PhoneMapScreen() {
    zoomNode_->setZoomEventListenerNodeListener(nullptr);
    if (container_) container_->delNodeListener(this);
}

void PhoneMapScreen::onNodeSetup() {
    params_ = DataManager::getInstance().getPhoneMapParams();
    area_ = child(this, "map_screen");
    overlay_ = child(this, "map_ui");
    if (!area_ || !overlay_) return;
    areaSize_ = Size(area_->getContentSize().toVec() - overlay_->getContentSize().toVec());
    center_ = areaSize_.toVec() / 2;
    setupTouchListeners();
    legend_.setup(*overlay_);
}

// --- The drawing, which is built when it is first shown, and again when the story has changed it

void PhoneMapScreen::onStoryPointReached(const std::string& point) {
    if (point == havenPoint || point == vaultPoint) drawingOutdated_ = true;
}

void PhoneMapScreen::updateStoryDependentNodes() {
    if (!area_ || !overlay_ || !std::exchange(drawingOutdated_, false)) return;
    levels_.clear();
    for (const RefPtr<Node>& old : {container_, buttons_})
        if (old) old->removeFromParent();
    const bool haven = isHavenLevelUnlocked();
    container_ = buildPart({"UI_PHONE_MAP_SCREEN", "map_screen"}, haven ? "levels_container_2" : "levels_container", area_);
    buildPart({"UI_MAP_BASEMENT"}, haven ? "basement_new" : "basement", child(container_.get(), "zero_level"));
    buttons_ = buildPart({"UI_PHONE_MAP_SCREEN", "map_ui"}, haven ? "btn_container_n" : "btn_container", overlay_);
    buildPart({"UI_MAP_HAVEN"}, StoryLine::getInstance().isPointReached(vaultPoint) ? "haven_vault" : "haven", child(container_.get(), "haven_level"));
    if (container_) setupMapLevels();
}

void PhoneMapScreen::setupMapLevels() {
    container_->addNodeListener(this);
    for (const eLevel level : {HAVEN, ZERO, FIRST, SECOND}) {
        Node* drawing = child<BGDView>(container_.get(), levelNames[level]);
        if (!drawing) continue;
        sMapLevelData& data = levels_[level];
        data.drawing = drawing;
        drawing->setVisible(true);
        data.button = child<Widget>(buttons_.get(), levelNames[level]);
        if (data.button) {
            data.buttonRest = data.button->getPosition();
            data.button->setClickCallback([this, level](Widget&) { onLevelButtonClicked(level); });
        }
        for (const RefPtr<Node>& part : drawing->getChildren()) {
            if (auto* arrow = child<QVCatcherNode>(part.get(), "cr_arrow_touch"); arrow && part->getCustomID() == "TRANSITION_LINE") {
                arrow->setCatcherNodeListener(this);
                arrow->setIsTouchEnabled(false);
                arrow->setIsSwallowTouches(false);
                data.arrows.push_back(arrow);
            }
            for (const RefPtr<Node>& node : part->getChildren())
                if (auto* location = dynamic_cast<QVMapLocationNode*>(node.get()); location && !location->getLocationSceneID().empty())
                    data.locations[location->getLocationSceneID()] = location;
        }
    }
}

void PhoneMapScreen::updateSecretLocationsVisibility() {
    const QVMapLocationNode* tunnel = findLocation("SECRET_TUNNEL");
    const bool found = tunnel && tunnel->isLocationUnlocked();
    for (const char* sceneID : {"SECRET_TUNNEL", "CAVERN"})
        if (Node* location = findLocation(sceneID)) location->setVisible(found);
    for (const char* path : {"zero_level|cavern", "zero_level|secret_tunel", "zero_level|arrow_to_abandoned_house", "first_level|arrow_to_tunel"})
        show(container_.get(), path, found);
}

QVMapLocationNode* PhoneMapScreen::findLocation(const std::string& sceneID) const {
    for (const auto& [level, data] : levels_)
        if (const auto found = data.locations.find(sceneID); found != data.locations.end()) return found->second;
    return nullptr;
}

Node* PhoneMapScreen::getMapLocationNode(const std::string& locationID) { return findLocation(locationID); }

void PhoneMapScreen::selectLevel(eLevel selected) {
    level_ = selected;
    for (const auto& [level, data] : levels_) {
        const Color4F tint = level == selected ? Color4F() : params_.unselectedLevelModifier;
        data.drawing->setCascadeColor(true);
        data.drawing->setColor(Color4(tint).rgb());
        for (const auto& [sceneID, location] : data.locations) location->setLocationBackgroundColorModifier(tint);
        // In a button's normal look, or simply on it.
        const auto* button = dynamic_cast<const Button*>(data.button);
        Node* look = button ? button->getLook(Button::Normal) : nullptr;
        show(child(look, "overlay") ? look : data.button, "overlay", level != selected);
    }
}

void PhoneMapScreen::reportNavigation(eMapNavigationLevelControlID control) { report(eMetricType::PHONE_MAP_NAVIGATION_START, {{"control_id", int(control)}}); }

// --- Places

float PhoneMapScreen::getMinScale() const { return isHavenLevelUnlocked() ? params_.mapScaleMinAfterHavenUnlock : params_.mapScaleMin; }

Vec2 PhoneMapScreen::placeOf(const Node& node) const { return area_->convertToNodeSpace(node.getParent()->convertToWorldSpace(node.getPosition())); }

Vec2 PhoneMapScreen::placeOf(const QVMapLocationNode& location) const { return area_->convertToNodeSpace(location.getLocationWorldPos()); }

bool PhoneMapScreen::isWorldPointInMapScreen(const Vec2& world) const { return Rect({}, areaSize_).contains(area_->convertToNodeSpace(world)); }

bool PhoneMapScreen::isLocationVisibleOnMapScreen(const QVMapLocationNode* location) const {
    return location && location->isVisible() && isWorldPointInMapScreen(location->getLocationWorldPos());
}

bool PhoneMapScreen::isAnyLocationVisibleOnMapScreenInLevel(eLevel level) const {
    return levels_.contains(level) && std::ranges::any_of(levels_.at(level).locations, [this](const auto& each) { return isLocationVisibleOnMapScreen(each.second); });
}

Vec2 PhoneMapScreen::getMapLevelDefaultScalePos() const {
    if (!levels_.contains(level_)) return center_;
    const sMapLevelData& level = levels_.at(level_);
    const bool isPlayerOnIt = playersLocation_ && level.locations.contains(playersLocation_->getLocationSceneID());
    return isPlayerOnIt ? placeOf(*playersLocation_) : placeOf(*level.drawing);
}

Vec2 PhoneMapScreen::getDeltaFromLevelCenterToScreenCenter(eLevel level) const { return levels_.contains(level) ? center_ - placeOf(*levels_.at(level).drawing) : Vec2(); }

Vec2 PhoneMapScreen::getPositionCentering(const Vec2& place, float scale) const {
    return center_ + (container_->getPosition() - place) * (scale / container_->getScale());
}

Vec2 PhoneMapScreen::getOverviewPosition(eLevel level) const {
    return {center_.x, getPositionCentering(center_ - getDeltaFromLevelCenterToScreenCenter(level), getMinScale()).y};
}

Vec2 PhoneMapScreen::withinBoundaries(const Vec2& position, float scale) const {
    const Vec2 excess = (container_->getContentSize().toVec() * scale - areaSize_.toVec()) / 2, off = position - center_;
    return center_ + Vec2(std::min(std::max(off.x, -excess.x), excess.x), std::min(std::max(off.y, -excess.y), excess.y));
}

Vec2 PhoneMapScreen::clampMoveDeltaForLevelsContainerByBoundaries(const Vec2& move) const {
    return withinBoundaries(container_->getPosition() + move, container_->getScale()) - container_->getPosition();
}

// The current level is a little hard to leave.
PhoneMapScreen::eLevel PhoneMapScreen::getNearestLevelFromScreenCenter() const {
    const auto distance = [this](const auto& each) { return std::abs(getDeltaFromLevelCenterToScreenCenter(each.first).y) * (each.first == level_ ? 1 : 1.3f); };
    return levels_.empty() ? level_ : std::ranges::min_element(levels_, {}, distance)->first;
}

PhoneMapScreen::Nearest PhoneMapScreen::getNearestLocation(const Vec2& world, std::optional<eLevel> only) const {
    Nearest nearest;
    for (const auto& [level, data] : levels_)
        for (const auto& [sceneID, location] : data.locations) {
            const float distance = location->isVisible() && level == only.value_or(level) ? location->getDistToLocationFromPos(world) : INFINITY;
            if (distance < nearest.distance) nearest = {location, level, distance};
        }
    return nearest;
}

// --- Opening: close to the player first, then out to the whole level

void PhoneMapScreen::setScreenVisible(bool visible) {
    momentum_ = {};
    setMapScreenTouchesEnable(false);
    if (container_) container_->stopAllActions();
    if (visible) onMapScreenOpened();
    if (visible || isVisible()) zoomNode_->setZoomEventListenerNodeEnable(visible);
    setVisible(visible);
}

void PhoneMapScreen::onMapScreenOpened() {
    updateStoryDependentNodes();
    if (!container_) return;
    legend_.closeWithoutAnim();
    resetMapScreen();
    for (const auto& [level, data] : levels_)
        for (const auto& [sceneID, location] : data.locations) location->updateLocationView();
    updateSecretLocationsVisibility();

    tellPhoneListeners(&PhoneGuiListener::onMapStartOpeningAnimation);
    opening_ = true;
    after(*container_, fastOpening_ ? 0 : params_.delayBeforeButtonsAnimationStart, [this, fast = fastOpening_] {
        switchMapState(OVERVIEW, fast);
        if (action_ == NONE) setMapScreenTouchesEnable(true); // switching is locked
        runMapLevelUIDrivingOutAnimation();
    });
}

void PhoneMapScreen::resetMapScreen() {
    viewState_ = ZOOMED;
    action_ = NONE;
    scrolling_ = followingLevel_ = false;
    locationToZoom_ = nullptr;
    const std::string here = PlayerProfile::getInstance().loadLastVisitScene();
    for (const auto& [level, data] : levels_) {
        if (data.locations.contains(here)) {
            level_ = level;
            playersLocation_ = data.locations.at(here);
        }
        if (!data.button) continue;
        data.button->stopAllActions();
        data.button->setPosition(data.buttonRest);
    }
    selectLevel(level_);
    const float scale = params_.mapScaleDefault;
    container_->setPosition(withinBoundaries(getPositionCentering(getMapLevelDefaultScalePos(), scale), scale));
    container_->setScale(scale);
}

void PhoneMapScreen::runMapLevelUIDrivingOutAnimation() {
    for (const auto& [level, data] : levels_)
        if (const float floor = static_cast<float>(level - FIRST); data.button)
            data.button->runAction(eased(Ease::BackOut, moveBy(params_.buttonsAnimationDuration, {0, areaSize_.height * 0.065f * floor})));
}

// --- Moves of its own

void PhoneMapScreen::switchMapViewStateTo(int state, std::optional<float> seconds) {
    const eMapViewState wanted = state == ZOOMED ? ZOOMED : OVERVIEW;
    if (!container_ || switchingLocked_ || std::exchange(viewState_, wanted) == wanted) return;
    if (wanted == OVERVIEW && action_ != NONE) return;

    const float scale = wanted == ZOOMED ? params_.mapScaleDefault : getMinScale();
    Vec2 position = getOverviewPosition(level_);
    if (wanted == ZOOMED) {
        const QVMapLocationNode* location = std::exchange(locationToZoom_, nullptr).get();
        position = getPositionCentering(location ? placeOf(*location) : getMapLevelDefaultScalePos(), scale);
    }
    // By the way that the middle would go, in the smaller picture, if the map had no edges.
    const Vec2 way = (position - getPositionCentering(center_, scale)) * (getMinScale() / scale);
    if (wanted == ZOOMED) position = withinBoundaries(position, scale);
    const float time = seconds.value_or(std::max(screensIn(way), leastMoveTime));
    playSpecSound(SSG_GUI, wanted == ZOOMED ? "PHONE_MAP_ZOOM_IN" : "PHONE_MAP_ZOOM_OUT");
    followingLevel_ = false;
    runContainerAction(VIEW_SWITCHING, eased(Ease::PowerIn, spawn(moveTo(time, position), scaleTo(time, scale))));
    tellPhoneListeners(&PhoneGuiListener::onMapViewSwitchingStart);
}

void PhoneMapScreen::runMapLevelSelectAction(eLevel level) {
    viewState_ = OVERVIEW;
    followingLevel_ = false;
    selectLevel(level);
    const Vec2 position = getOverviewPosition(level);
    const float time = std::max(0.33f * screensIn(position - container_->getPosition()), leastMoveTime);
    runContainerAction(LEVEL_SELECT, sequence(eased(Ease::PowerInOut, spawn(moveTo(time, position), scaleTo(time, getMinScale()))), delay(0.15)));
}

void PhoneMapScreen::runMove(eActionTag tag, const Vec2& wanted, float timeFactor, float leastTime) {
    const Vec2 move = tag == ALIGN ? wanted : clampMoveDeltaForLevelsContainerByBoundaries(wanted);
    runContainerAction(tag, eased(tag == ALIGN ? Ease::BackOut : Ease::PowerInOut, moveBy(std::max(screensIn(move) * timeFactor, leastTime), move)));
}

// It takes the place of one that runs.
void PhoneMapScreen::runContainerAction(eActionTag tag, RefPtr<FiniteTimeAction> action) {
    container_->stopAllActionsByTag(std::exchange(action_, tag));
    setMapScreenTouchesEnable(false);
    momentum_.active = scrolling_ = false;
    isTouchSpent_ = true;
    container_->runAction(sequence(std::move(action), call([this, tag] { onMapContainerActionEnd(tag); })))->setTag(tag);
}

void PhoneMapScreen::onMapContainerActionEnd(eActionTag tag) {
    action_ = NONE;
    followingLevel_ = true;
    setMapScreenTouchesEnable(true);
    if (tag != VIEW_SWITCHING) return;
    tellPhoneListeners(&PhoneGuiListener::onMapViewSwitchingFinish);
    if (std::exchange(opening_, false)) tellPhoneListeners(&PhoneGuiListener::onMapFinishOpeningAnimation);
}

void PhoneMapScreen::scrollMapByOffset(const Vec2& offset, float seconds) {
    if (!container_) return;
    container_->runAction(sequence(eased(Ease::PowerIn, moveBy(seconds, offset)), call([this] { tellPhoneListeners(&PhoneGuiListener::onCustomMapScrollEnded); })));
}

void PhoneMapScreen::onNodePositionChanged(Node*, const Vec2&) {
    if (!followingLevel_) return;
    eLevel nearest = getNearestLevelFromScreenCenter();
    // From close by, the ground floor is only left for the head of a stair.
    if (viewState_ == ZOOMED && (nearest == ZERO || nearest == SECOND) && isAnyLocationVisibleOnMapScreenInLevel(FIRST)) {
        const auto stairs = nearest == ZERO ? std::array{"BASEMENT_HALL", "UNDERWATER", "SECRET_TUNNEL"} : std::array{"STUDY", "MASTER_SUITE", "LIGHTHOUSE"};
        if (std::ranges::none_of(stairs, [this](const char* sceneID) { return isLocationVisibleOnMapScreen(findLocation(sceneID)); })) nearest = FIRST;
    }
    if (nearest == level_) return;
    selectLevel(nearest);
    if (scrolling_) reportNavigation(SCROLL);
}
