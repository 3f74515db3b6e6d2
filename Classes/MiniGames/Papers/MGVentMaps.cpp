#include "Classes/MiniGames/Papers/MGVentMaps.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"

using engine::Node;
using engine::Vec2;

namespace {

constexpr int upSounds = 3;

bool isNodeTouched(const Node& node, const engine::Touch& finger) {
    return engine::Rect({}, node.getContentSize()).contains(node.convertToNodeSpace(finger.location));
}

float areaOf(const engine::Rect& rect) { return rect.size.width * rect.size.height; }
int wholeDegreesOf(const Node& node) { return static_cast<int>(node.getRotation()) % 360; }

auto glideOnto(const Node& place, float seconds) {
    return engine::spawn(engine::moveTo(seconds, place.getPosition()), engine::rotateTo(seconds, place.getRotation()));
}

} // namespace

// --- The active page

void MGVentMaps::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    const auto page = std::ranges::find(pages_, catcher->getName(), &sPagePanel::catcher);
    if (page != pages_.end() && &*page != active_ && !page->isPlaced && !grip_ && rotationIcon_) activatePagePanel(*page);
}

void MGVentMaps::activatePagePanel(sPagePanel& page) {
    deactivatePagePanel();
    active_ = &page;
    act(page.page, "activate");
    act(page.panel, "activate");
    updatePageOnTableButNotFinList(page, true);
    BCommonHelper::changeParentNode(rotationIcon_, page.page);
    if (const Node* place = page.page->getChildByName("place_for_rotation_icon")) {
        rotationIcon_->setPosition(place->getPosition());
        rotationIcon_->setRotation(place->getRotation());
    }
    show(rotationIcon_);
    std::erase(touchOrder_, &page);
    touchOrder_.insert(touchOrder_.begin(), &page);
}

void MGVentMaps::deactivatePagePanel() {
    const sPagePanel* page = std::exchange(active_, nullptr);
    if (!page) return;
    grip_.reset();
    act(page->page, "disactivate");
    act(page->panel, "disactivate");
    hide(rotationIcon_);
}

void MGVentMaps::updatePageOnTableButNotFinList(sPagePanel& page, bool onTop) {
    std::erase(tableOrder_, &page);
    if (onTop) tableOrder_.push_back(&page);
    int z = data_.tableZOrder;
    for (const sPagePanel* lying : tableOrder_) lying->page->setLocalZ(z++);
}

// --- Gestures

void MGVentMaps::onFingerDown(const Touch& finger) {
    const bool onActive = active_ && isNodeTouched(*active_->page, finger);
    const bool onIcon = active_ && !onActive && isNodeTouched(*rotationIcon_, finger);
    const auto touched = std::ranges::find_if(touchOrder_, [&](const sPagePanel* page) { return !page->isPlaced && isNodeTouched(*page->page, finger); });
    if (!onActive && !onIcon && touched == touchOrder_.end()) return;
    sPagePanel& page = onActive || onIcon ? *active_ : **touched;
    page.page->stopAllActions();
    if (&page != active_) activatePagePanel(page);
    grip_ = Grip{.byIcon = onIcon};
    if (onIcon) return;
    stopSound("MG_VENT_MAPS_DOWN3");
    playAnySound("MG_VENT_MAPS_UP", 1, upSounds);
}

void MGVentMaps::onFingerMoved(const Touch& finger) {
    if (!grip_) return;
    Node& page = *active_->page;
    const Node& table = *page.getParent();
    if (!grip_->byIcon) page.setPosition(page.getPosition() + stepIn(table, finger));
    else turnActivePage(SceneHelper::getDegreeBetweenVecs(table.convertToWorldSpace(page.getPosition()), finger.previous, finger.location));
    checkBroughtToTable();
}

void MGVentMaps::onTwoFingersMoved(const Touch& first, const Touch& second, float degrees) {
    if (!grip_) return;
    Node& page = *active_->page;
    const Vec2 step = (stepIn(*page.getParent(), first) + stepIn(*page.getParent(), second)) / 2;
    if (std::abs(step.x - lastMoveStep_.x) > FLT_EPSILON && std::abs(step.y - lastMoveStep_.y) > FLT_EPSILON) {
        page.setPosition(page.getPosition() + step);
        lastMoveStep_ = step;
    }
    turnActivePage(degrees);
    checkBroughtToTable();
}

void MGVentMaps::turnActivePage(float degrees) {
    active_->page->setRotation(active_->page->getRotation() + degrees);
    clockwise_ = degrees >= FLT_EPSILON;
    active_->isTurned = true;
    if (std::exchange(grip_->hasRotated, true)) return;
    stopSound("MG_VENT_MAPS_ROTATE3");
    playSound("MG_VENT_MAPS_ROTATE3");
}

// The table holds one loose page at a time.
void MGVentMaps::checkBroughtToTable() {
    if (active_->isOnTable || active_->page->getPositionX() <= zone_->getBoundingBox().minX()) return;
    for (sPagePanel& other : pages_)
        if (other.isOnTable) returnPageToPanel(other);
    pagesBrought.set(pagesBrought + 1);
    active_->isOnTable = true;
}

void MGVentMaps::onFingerUp() {
    const std::optional<Grip> grip = std::exchange(grip_, std::nullopt);
    if (!grip) return;
    if (!grip->byIcon) {
        for (int variant = 1; variant <= upSounds; ++variant) stopSound("MG_VENT_MAPS_UP" + std::to_string(variant));
        playSound("MG_VENT_MAPS_DOWN3");
    }
    sPagePanel& page = *active_;
    const Vec2 place = page.page->getPosition(), allowed = pulledIntoZone(place);
    if (!isBeyondEnergyPoint(place) && place.x < zone_->getBoundingBox().minX()) {
        returnPageToPanel(page);
    } else if (allowed != place) {
        page.page->runAction(engine::sequence(engine::moveTo(data_.returnToTableTime, allowed), engine::call([this] { saveMGState(); })));
    } else {
        checkRotation(page);
        updatePageOnTableButNotFinList(page, true);
        saveMGState();
    }
}

// --- Coming to rest

Vec2 MGVentMaps::pulledIntoZone(Vec2 place) const {
    if (isBeyondEnergyPoint(place)) return *energyPoint_;
    const engine::Rect zone = zone_->getBoundingBox();
    if (place.x > zone.maxX()) place.x = zone.maxX() - 1;
    if (place.y > zone.maxY()) place.y = zone.maxY() - 1;
    else if (place.y < zone.minY()) place.y = zone.minY() + 1;
    return place;
}

void MGVentMaps::returnPageToPanel(sPagePanel& page) {
    page.isOnTable = false;
    page.isTurned = true; // should it be caught on its way
    updatePageOnTableButNotFinList(page, false);
    page.page->setRotation(static_cast<float>(wholeDegreesOf(*page.page)));
    const Node& table = *page.page->getParent();
    const float distance = table.convertToWorldSpace(page.page->getPosition()).distance(table.convertToWorldSpace(page.panel->getPosition()));
    const float seconds = std::max(data_.rotateToPanelTime * std::abs(page.panel->getRotation() - page.page->getRotation()) / 360,
                                   data_.returnToPanelTime * distance / sessions::screenSize().width);
    page.page->runAction(engine::sequence(glideOnto(*page.panel, seconds), engine::call([this, &page] {
        page.isTurned = false;
        saveMGState();
    })));
}

int MGVentMaps::snapAngle(int angle, bool clockwise, int step, int deviation) {
    if (step <= 0 || angle % step == 0) return angle;
    const int below = angle - (angle % step + step) % step, above = below + step;
    if (clockwise) return angle - below > deviation ? above : below;
    return above - angle > deviation ? below : above;
}

// A page that was only moved keeps the angle at which its maker laid it.
void MGVentMaps::checkRotation(sPagePanel& page) {
    if (!page.isTurned) return checkCorrectPosition(page);
    const int angle = wholeDegreesOf(*page.page), target = snapAngle(angle, clockwise_, data_.rotationDegree, data_.rotationDeviation);
    page.page->setRotation(static_cast<float>(angle));
    page.isTurned = target != angle;
    if (!page.isTurned) return checkCorrectPosition(page);
    const auto turn = engine::eased(engine::Ease::QuadraticOut, engine::rotateBy(data_.rotEaseTime, static_cast<float>(target - angle)));
    page.page->runAction(engine::sequence(turn, engine::call([this, &page, target] {
        page.page->setRotation(static_cast<float>(target)); // a hair short of it wouldn't count as upright
        page.isTurned = false;
        checkCorrectPosition(page);
    })));
}

void MGVentMaps::checkCorrectPosition(sPagePanel& page) {
    const engine::Rect box = page.page->getBoundingBox();
    const float surplus = areaOf(box.intersection(page.outline->getBoundingBox())) - areaOf(box) * data_.finPercent / 100;
    if (&page != active_ || surplus <= FLT_EPSILON || wholeDegreesOf(*page.page) != 0) return;
    lockTouches();
    page.page->runAction(engine::sequence(engine::moveTo(data_.positionCorrectionTime, page.outline->getPosition()),
                                          engine::call([this, &page] { onPagePlacedToCorrectPosition(page); })));
}

void MGVentMaps::takeOffPanel(sPagePanel& page) {
    page.isPlaced = true;
    page.isOnTable = false;
    updatePageOnTableButNotFinList(page, false);
    page.page->setLocalZ(page.outline->getLocalZ());
    act(page.panel, "destroy");
    disable(page.catcher);
}

void MGVentMaps::onPagePlacedToCorrectPosition(sPagePanel& page) {
    playSound("MG_VENT_MAPS_CORRECT");
    if (&page == active_) deactivatePagePanel();
    takeOffPanel(page);
    const float settling = act(page.page, "final_pos").seconds();
    const auto isCompleted = [&](const Pages& group) { return std::ranges::count(group, &page) && std::ranges::all_of(group, &sPagePanel::isPlaced); };
    for (const sFinActionNode& connection : connections_)
        if (std::ranges::any_of(connection.groups, isCompleted)) act(connection.name, data_.connectTrack);
    saveMGState();
    unlockTouches();
    if (isMGComplete() || !std::ranges::all_of(pages_, &sPagePanel::isPlaced)) return;
    MGCompleteFinishCondition();
    finishGame();
    runAfter(settling, [this] { runEndGameActionTrack(); });
}

// --- The end

void MGVentMaps::finishGame() {
    reportCount(eMetricType::MG_VENT_MAPS_LEVEL_FINISH, pagesBrought);
    lockMainGui();
}

void MGVentMaps::runEndGameActionTrack() {
    float seconds = 0;
    for (const sPagePanel& page : pages_) seconds = act(page.page, "end_game").seconds();
    const Sequel leave = [this] {
        unlockMainGui();
        unlockTouches();
        leaveMG();
    };
    runAfter(seconds, [this, leave] { say("MG_BB_37_09", [this, leave] { act("fin", "final").then(leave); }); });
}

void MGVentMaps::runMGSkipBehavior() {
    finishGame();
    lockTouches();
    deactivatePagePanel();
    playAnySound("MG_VENT_MAPS_UP", 1, upSounds);
    for (sPagePanel& page : pages_) {
        if (page.isPlaced) continue;
        takeOffPanel(page);
        page.page->stopAllActions();
        page.page->runAction(glideOnto(*page.outline, data_.skipMoveDuration));
    }
    runAfter(data_.skipMoveDuration, [this] {
        playSound("MG_VENT_MAPS_DOWN3");
        runEndGameActionTrack();
    });
}

const SceneLogic<MGVentMaps> ventMaps{"MG_VENT_MAPS", {"DEFAULT"}};
