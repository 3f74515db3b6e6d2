#include "Classes/MiniGames/Lab/MGBoathouse.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/Tapping.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"

#include <algorithm>
#include <utility>

using namespace sessions;

namespace {

const SceneLogic<MGBoathouse> boathouse{"MG_BOATHOUSE", {"DEFAULT"}};

bool checkIsPolyContainsPoint(engine::Node& photo, const engine::Vec2& point) {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(&photo, false);
    if (!polygons) return false;
    polygons->convertPercentToOriginalPolyMap(false);
    return polygons->isPointInPoly("PHOTO_TAP_ZONE", point);
}

} // namespace

std::string MGBoathouse::getObjectSaveID(Name object) { return NodeHelper::idFromName(object + "_found"); }

engine::Node* MGBoathouse::getUnmarkedObject() const {
    for (const auto& [name, object] : objects_)
        if (!isFound(name)) return object.mainNode;
    return nullptr;
}

// --- Opening

void MGBoathouse::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    photo_ = nodeOf("photo");
    if (!photo_) return;
    initParams();
    enable("cr_tapzone");
    photo_->setScale(photoScale_);
    initPhotoPositions();
    updatePhotoState();
    checkIsMGComplete();
}

void MGBoathouse::initParams() {
    const std::string screen = GameDirector::getInstance().getAdaptiveScreenRatio() ? "_long" : "_square";
    setting("photo_invisible_width_percent" + screen).into(invisiblePercent_);
    setting("photo_scale" + screen).into(photoScale_);
    setting("photo_move_speed").into(moveSpeed_);
    setting("photo_slide_duration").into(slideDuration_);
    if (setting("scene_move_touch_deadzone").into(deadZone_)) deadZone_ *= screenSize().height;

    const Setting searched = setting("searched_objects");
    if (!searched.is<BValue::Map>()) return;
    for (const auto& [name, value] : searched.value().getValueMap()) {
        if (!value.isStringMap() || value.getValueMap().empty()) continue;
        const auto part = [&](const char* key) { return getChildByPath(photo_, Setting(value)[key].valueOr<std::string>("")); };
        objects_[name] = {part("main_node"), part("mark_node")};
    }
}

void MGBoathouse::initPhotoPositions() {
    const Node* background = nodeOf("background");
    if (!background) return;
    const float width = photo_->getContentSize().width * photoScale_;
    const float reach = screenSize().width / getSession()->getScale() / 2 - width / 2 + width * invisiblePercent_ / 100;
    centreX_ = background->getContentSize().width / 2;
    minX_ = centreX_ - reach;
    maxX_ = centreX_ + reach;
    photo_->setPositionX(centreX_);
}

void MGBoathouse::updatePhotoState() {
    show(photo_);
    for (const auto& [name, object] : objects_) {
        show(object.mainNode);
        if (!object.markNode || !isFound(name)) continue;
        for (const auto& stroke : object.markNode->getChildren()) stroke->setOpacity(255);
    }
}

// --- Sliding and marking

void MGBoathouse::onCatcherMoved(QVCatcherNode*, Touch* touch, Event*) {
    if (!photo_ || (!dragging_ && std::abs(touch->location.x - touch->start.x) <= deadZone_)) return;
    photo_->stopAllActions();
    dragging_ = true;
    const float step = touch->delta().x, x = photo_->getPositionX() + step;
    if (std::abs(step) <= FLT_EPSILON) return;
    direction_ = step > 0 ? 1 : -1;
    if (step > 0 ? x < maxX_ : x > minX_) photo_->setPositionX(x);
}

void MGBoathouse::onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event*) {
    if (!photo_ || !catcher->checkCatcherName("cr_tapzone")) return;
    const Vec2 point = photo_->convertToNodeSpace(touch->location);
    // The photo doesn't follow a finger up and down, but that is no tap either.
    const bool isOnPhoto = checkIsPolyContainsPoint(*photo_, point), isTap = !dragging_ && tapping::isTap(*touch);
    if (!isOnPhoto && isTap) {
        showIdleBBT("BB_10_MG_2");
        reportMetric(eMetricType::MG_BOATHOUSE_LOCATION_TAP);
    } else if (isTap) {
        onPhotoTouched(point);
    } else if (direction_ != 0) {
        slideOn();
    }
    endDrag();
}

void MGBoathouse::endDrag() {
    dragging_ = false;
    direction_ = 0;
}

void MGBoathouse::slideOn() {
    const float x = photo_->getPositionX(), step = screenSize().width / 40;
    const float distance = step > maxX_ - x ? maxX_ - x : std::min(step, x - minX_);
    const Vec2 rest(x + distance * static_cast<float>(direction_), photo_->getPositionY());
    photo_->runAction(engine::eased({engine::Ease::PowerOut, 1.8}, engine::moveTo(slideDuration_, rest)));
}

void MGBoathouse::onPhotoTouched(const Vec2& point) {
    for (const auto& [name, object] : objects_) {
        if (!object.mainNode || !object.markNode || !object.mainNode->getBoundingBox().contains(point)) continue;
        if (!once({getObjectSaveID(name).c_str()})) continue;
        reportMetric(eMetricType::MG_BOATHOUSE_PHOTO_TAP, {{"item_id", name}});
        show(object.markNode);
        act(object.markNode, "show");
        checkIsMGComplete();
        playRandomDrawSound();
    }
}

// --- The end

void MGBoathouse::checkIsMGComplete() {
    if (!std::ranges::all_of(objects_, [](const auto& entry) { return isFound(entry.first); })) return;
    win();
    runAfter(1, [this] { runFinalSequence(); });
}

void MGBoathouse::runMGSkipBehavior() {
    win();
    runFinalSequence();
    playRandomDrawSound();
}

void MGBoathouse::win() {
    lockTouches();
    if (hud()) hud()->lockGuiElements();
    MGCompleteFinishCondition();
}

float MGBoathouse::getDockDuration(float from, float to) const { return moveSpeed_ > 0 ? std::abs(from - to) / moveSpeed_ / screenSize().width : 0; }

void MGBoathouse::runFinalSequence() {
    if (!photo_) return showClosingText();
    photo_->stopAllActions();
    photo_->runAction(engine::sequence(engine::moveTo(getDockDuration(photo_->getPositionX(), centreX_), {centreX_, photo_->getPositionY()}),
                                       engine::call([this] { onPhotoDockToCenterFinish(); })));
}

void MGBoathouse::onPhotoDockToCenterFinish() {
    bool isDrawing = false;
    for (const auto& [name, object] : objects_) {
        if (isFound(name)) continue;
        isDrawing = true;
        act(object.markNode, "show").then([this] { showClosingText(); });
    }
    if (!isDrawing) showClosingText();
}

void MGBoathouse::showClosingText() {
    if (std::exchange(closingTextShown_, true)) return;
    say("BB_10_MG_1", [this] {
        unlockTouches();
        if (hud()) hud()->unlockGuiElements();
        leaveMG();
    });
}
